/*
 * Takes purchases through the store and holds each paid transaction until the game finishes it.
 * buy stores the callbacks and asks the store; purchased records the transaction and answers
 * through payCall; finish drops the record and tells the store, whose confirmation then runs
 * comCall. offerUnfinished repeats the answer for the records still held, so crediting can be
 * tried again within the same run.
 */
#include "game/pf/EX_IOS.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_IOS>("EX_IOS");

}

EX_IOS::EX_IOS()
    : EX_LOCAL(PlatformFactory::PF_IOS)
{
}

void EX_IOS::init()
{
    isChangeId = true;
    instance = findService("service");
    if (!instance)
        return;
    instance->on(kDetailsReceived, this, &EX_IOS::detailsReceived);
    instance->on(kPurchased, this, &EX_IOS::purchased);
    instance->on(kCancelled, this, &EX_IOS::notPurchased);
    instance->on(kFailed, this, &EX_IOS::notPurchased);
    instance->on(kFinished, this, &EX_IOS::finished);
    for (const std::string_view event : { kDetailsFailed, kRestored, kRestoreFailed, kRestoreComplete })
        instance->on(event, this, &EX_IOS::passOver);
}

void EX_IOS::showList(const Value& productIds, Callback<void()> fun)
{
    call = std::move(fun);
    // The product ids travel as one argument: a list inside the list of arguments.
    if (instance)
        instance->call("requestProductsDetails", Value::list(std::vector { productIds }));
}

void EX_IOS::buy(const Value& id, PayCall fun, Callback<void()> com)
{
    payCall = std::move(fun);
    comCall = std::move(com);
    if (instance)
        instance->call("makePurchaseTransaction", Value::list({ id.toText(), 1 }));
}

void EX_IOS::purchased(Event& event)
{
    for (const Value& transaction : event.data["transactions"].items()) {
        const String identifier = transaction["identifier"].toText();
        // The identifier is the key of the record and what finish sends, so a transaction without
        // one could not be completed.
        if (identifier.empty())
            continue;
        const Value purchase
            = Value::record({ { "identifier", identifier }, { "receipt", transaction["receipt"] },
                { "pid", transaction["productId"] }, { "count", transaction["quantity"] },
                { "date", transaction["date"] }, { "error", transaction["error"] } });
        // Stored before the answer, because the receiver may call finish at once, and that has to
        // find the record.
        m_unfinished.set(identifier, purchase);
        payCall(String(SUCCESS), purchase);
    }
}

void EX_IOS::offerUnfinished(PayCall fun, Callback<void()> com)
{
    payCall = std::move(fun);
    comCall = std::move(com);
    for (const auto& [identifier, purchase] : m_unfinished.entries())
        payCall(String(SUCCESS), purchase);
}

void EX_IOS::finish(const Value& id)
{
    if (!instance)
        return;
    m_unfinished.erase(id);
    // Counted before the call, so that a confirmation arriving during it is not ignored.
    ++m_finishing;
    instance->call("finishTransaction", Value::list({ id.toText() }));
}

void EX_IOS::finished(Event&)
{
    // Confirmations that no finish asked for are dropped: after two calls of finish, two events
    // run comCall and a third does nothing.
    if (m_finishing == 0)
        return;
    --m_finishing;
    comCall();
}
