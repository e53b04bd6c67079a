#pragma once

#include "game/pf/EX_LOCAL.h"

// The edition for iOS: the game's own accounts, and purchases in the system's store. A paid transaction is
// kept until the server has credited it, so that none is lost.
class EX_IOS : public EX_LOCAL {
public:
    // Events of the store. That of a purchase carries {transactions: [{identifier, receipt, productId,
    // quantity, date, error}]}.
    static constexpr std::string_view kDetailsReceived = "productDetailsReceived";
    static constexpr std::string_view kDetailsFailed = "productDetailsFailed";
    static constexpr std::string_view kPurchased = "purchaseSucceeded";
    static constexpr std::string_view kCancelled = "purchaseCancelled";
    static constexpr std::string_view kFailed = "purchaseFailed";
    static constexpr std::string_view kFinished = "transactionFinished";
    static constexpr std::string_view kRestored = "restoreSucceeded";
    static constexpr std::string_view kRestoreFailed = "restoreFailed";
    static constexpr std::string_view kRestoreComplete = "restoreComplete";

    EX_IOS();

    void init() override;
    void showList(const Value& productIds, Callback<void()> fun); // Calls back with every report of details.
    void buy(const Value& id, PayCall fun, Callback<void()> com) override;
    void finish(const Value& id) override;
    void offerUnfinished(PayCall fun, Callback<void()> com) override;

protected:
    explicit EX_IOS(std::string_view channel)
        : EX_LOCAL(channel)
    {
    }

private:
    void detailsReceived(Event&) { call(); }
    void purchased(Event& event);
    void notPurchased(Event&) { payCall(String(CANCEL), {}); }
    void finished(Event&);
    void passOver(Event&) { }

    const Value m_unfinished = Value::record(); // Purchase records by identifier.
    int m_finishing = 0; // Transactions that the store has yet to confirm.
};
