/*
 * Keeps the callbacks of purchases and logins in the base's fields; a login then goes through the
 * base, which answers at once.
 */
#include "game/pf/EX_QZ88.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_QZ88>("EX_QZ88");

}

EX_QZ88::EX_QZ88()
    : EX_LOCAL(PlatformFactory::PF_QZ88)
{
}

void EX_QZ88::buy(const Value&, PayCall fun, Callback<void()> com)
{
    payCall = std::move(fun);
    comCall = std::move(com);
}

void EX_QZ88::login(Callback<void()> fun)
{
    // Copied here, because the next line moves it away.
    call = fun;
    EX_LOCAL::login(std::move(fun));
}
