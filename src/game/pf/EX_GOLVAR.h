#pragma once

#include "game/pf/SdkChannel.h"

// Its service answers each call with a record {code}. It takes its data in objects that it makes, and gives
// a login as one, under "loginInfo".
class EX_GOLVAR final : public SdkChannel {
public:
    EX_GOLVAR();

    void init() override;
    void setData(const Value& role) override;
    void callUserCenter() override;
    void callChangeId(Callback<void()> fun) override;
    void exitFun(const Value& texts) override;
    void enterExit() override;

private:
    void initAnswered(Value result);
    void askLogin() override;
    void loginAnswered(Value result);
    void pay(const Value& list) override;
    void payAnswered(Value result);
    void logoutAnswered(Value result);

    Value m_payInfo; // Filled anew for each purchase.
};
