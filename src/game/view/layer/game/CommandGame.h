#pragma once

#include "game/base/CommandBase.h"
#include "game/base/Component.h"
#include "game/view/layer/game/ServerGame.h"
#include "platform/value/Callback.h"

#include <functional>
#include <span>

class FightData;
class Game;
class ModelFight;
class ModelGame;
class ModelGuide;
class ModelPVE;
class ModelRandomShop;
class ModelTask;
class ModelUser;

// The central command, of the game's root: start and login, battles, purchases, and whatever screens anywhere
// ask for on the bus. One source file for each of these topics.
class CommandGame final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& data) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    using Handler = void (CommandGame::*)(const Value& data);
    struct Route {
        std::string_view name;
        Handler handle;
    };
    // Of one topic. A reply's handler gets the whole reply.
    using Routes = std::span<const Route>;
    static Routes listeners();
    static Routes viewActions();
    static Routes startReplies();
    static Routes battleReplies();
    static Routes itemReplies();
    static Routes payReplies();

    Ref<Game> root() const;
    // False once the root has gone; the models have gone with it then.
    bool isLive() const { return static_cast<bool>(view()); }
    void send(ServerGame::Sender sender, const String& action, const Value& data = {});
    void later(std::function<void()> task); // After the calls under way, unless the root has gone by then.
    // For the button of a message box that is the only way on: also runs when another box takes its place.
    Callback<void()> wayOn(std::function<void()> task);
    // For screens that nobody has asked for: at once or, as they would cover what a tutorial points at, when
    // none runs any more.
    void afterTutorial(std::function<void()> task);
    void tutorialClosed(const Value& = {});

    // Configuration, login, polls: CommandGame.cpp
    void getconfig(const Value& = {});
    void configReceived(const Value& reply);
    void configFailed();
    void getzone(const Value& = {});
    void init_login(const Value&);
    void SHOW_WEB(const Value& data);
    void SHOW_WEB_CLOSE(const Value&);
    bool checkLogin();
    void check_login(const Value&) { checkLogin(); }
    void login(const Value&);
    void loginReceived(const Value& reply);
    void ENTER_GAME(const Value&);
    void CHECK_GET_MSG(const Value&);
    void messagesReceived(const Value& reply);
    void UPDATE_VIEW_OPENCLOSE(const Value& data);
    void checkSign(const Value& = {});
    bool isSignDue() const;
    void checkDay(); // Polls once a new day has begun.

    // Battles: CommandGameBattles.cpp
    void START_FIGHT(const Value& data);
    void START_FIGHT_SERVER(const Value& data);
    void CLOSE_FIGHT(const Value& data);
    bool readyServerFight(const Value& description);
    void startFight();
    void preload(const Ref<FightData>& battle);
    void showFight();
    void clearCity();
    void closeFight();
    void quitFight(const Value& = {});
    void leaveFight();
    void leaveLostFight();
    void rankUpClosed();
    bool refused(const Value& reply);

    void normalStarted(const Value& reply);
    void advancedStarted(const Value& reply);
    void simpleStarted(const Value& reply);
    void pvpStarted(const Value& reply);
    void hellStarted(const Value& reply);
    void graveStarted(const Value& reply);
    void takeStart(const Value& data);
    void normalSettled(const Value& reply);
    void advancedSettled(const Value& reply);
    void cycleSettled(const Value& reply);
    void rankUpSettled(const Value& reply);
    void pvpSettled(const Value& reply);
    void hellSettled(const Value& reply);
    void graveSettled(const Value& reply);
    void takeGains(const Value& delta);
    void settled();
    void moveFrontier(const Value& reply, std::string_view progress);
    void chapterOpened(const Value& battleId);
    void selectChapter(const String& battleId);
    void merchantsArrive(const Value& data);
    void dragonsJoin(const Value& data);

    // Shared screens, rewards, items: CommandGameScreens.cpp
    void BREAK_ROLEINFO(const Value& data);
    void UPDATE_LVUP(const Value&);
    void UPDATE_VIPLEVELUP(const Value&);
    void SHOW_AVATAR(const Value& data);
    void BREAK_PAY(const Value&);
    void BREAK_GOLD(const Value&);
    void SHOW_REWARD(const Value& data);
    void SHOW_REWARD_COMPLETE(const Value&);
    void SHOW_GIFTS(const Value& data);
    void SHOW_SHOPINFO(const Value& data);
    void SHOW_SHOP(const Value& data);
    void SHOW_READ(const Value&);
    void SHOW_TEAMINFO(const Value& data);
    void SHOW_EMBATTLE(const Value& data);
    void CHECK_SHOP_ISOPEN(const Value&);
    void PVE_COMBAT_ADVANCED_BUY(const Value& data);
    void PVE_COMBAT_SWEEP(const Value& data);
    void PVE_GET_GIFT(const Value& data);
    void SHOP_BUY(const Value& data);
    void SELL_ITEM(const Value& data);
    void GET_THIEF(const Value&);
    void SAVE_TEAM(const Value& data);
    void attemptsBought(const Value& reply);
    void swept(const Value& reply);
    void bought(const Value& reply);
    void sold(const Value& reply);
    void thiefCaught(const Value& reply);
    void giftTaken(const Value& reply);
    void pvpTeamSaved(const Value&);
    void mineTeamSaved(const Value& reply);

    // Purchases: CommandGamePay.cpp
    void PAY(const Value& data);
    void PAY_GETCOIN(const Value&);
    void BREAK_ENERGY(const Value&);
    void confirmEnergy(int price);
    void buyEnergy(const Value& data) { send(&ServerGame::buy_Energy, "buy_energy", data); }
    void pay_Complete(const String& kind, const Value& data);
    void sendReceipt();
    void receiptEnded();
    void resumePurchases();
    void pay_Finish();
    void payShow();
    void payUpdate(const Value& data);
    void localOrdered(const Value&);
    void pageReceived(const Value& reply);
    void credited(const Value& reply);
    void energyBought(const Value& reply);
    static bool isPayAction(std::string_view action);
    Value orderOf(const Value& data) const;

    // They live as long as the root.
    ModelGame* m_game = nullptr;
    ModelUser* m_user = nullptr;
    ModelFight* m_fight = nullptr;
    ModelPVE* m_pve = nullptr;
    ModelGuide* m_guide = nullptr;
    ModelTask* m_task = nullptr;
    ModelRandomShop* m_merchants = nullptr;
    bool m_isAskingConfig = false;
    std::vector<std::function<void()>> m_afterTutorial;
    const Value m_receipts = Value::record(); // Purchases in the store of iOS that wait for their credit,
    String m_sentReceipt; // and the identifier of the one that is under way.
};
