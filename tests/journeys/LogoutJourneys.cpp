/*
 * Logs a well-equipped player out at many places and moments, and checks that the next player
 * finds no trace. Before each test a beginner is signed in and out, and heldState(), the layers
 * and the red dots are kept as a model. The former player then signs in, goes to a stop of the
 * tour and leaves, by choice or because the server demands it. Afterwards another beginner has to
 * find exactly what the first one found, and kMark may not stand in any text on the screen.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "game/view/panel/chat/ChatSession.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/rank/ModelRank.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/shop/ModelShop.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"
#include "platform/value/Json.h"
#include "tests/journeys/Tour.h"

// Whenever a player leaves, the next one finds the game as if nobody had been there.

using namespace steps;

namespace {

// The stops are dealt out to this many tests, which can then run side by side.
constexpr int kLegs = 12;
constexpr int kLoginAgain = 100000, kSend = 21615, kOpenChest = 21102, kExchange = 20086;
constexpr const char* kMark = "前任"; // In whatever the former player is called or has written.

// What the game holds of its player, beyond what a login replaces.
Value heldState()
{
    // All fields of a session, so that a new one does not compile until it is looked at too.
    const auto& [isUp, isVipUp, isQuestVipUp, reportTime, seenTime, isRobbed, place, team, teamMode]
        = static_cast<const UserSession&>(userModel());
    // A binding has to name all fields, so mailTime stands here too, although it is not put into
    // the record below.
    const auto& [channel, isMenuNew, isCityNew, isCityGone, isCityCleared, isCheckInDue, isBattleLoading,
        mailTime, shop, payPage, board, goods, title, rewards, bought, sells, hints]
        = static_cast<const GameSession&>(gameModel());
    const auto& tower = model<ModelHellScene>();
    const auto& campaign = model<ModelPVE>();
    const auto& mines = model<ModelGraveOre>();
    const auto& artifacts = model<ModelGodMain>();
    const auto& merchants = model<ModelRandomShop>();
    const auto all = [](std::initializer_list<Value> values) { return Value::list(values); };
    // Sizes are turned into int for Value. Pointers in the record are only compared with null, as
    // their addresses would differ from one player to the next.
    const auto count = [](const auto& things) { return static_cast<int>(things.size()); };
    // Each key becomes the name that a failing comparison prints, so the groups tell which part of
    // the game kept something.
    return Value::record({
        { "player",
            all({ isUp, isVipUp, isQuestVipUp, reportTime, seenTime, isRobbed, place.x, place.y, team,
                teamMode }) },
        { "session",
            all({ channel, isMenuNew, isCityNew, isCityGone, isCityCleared, isCheckInDue, isBattleLoading,
                shop, payPage, board, goods, title, rewards, bought, sells, hints }) },
        { "tutorial", all({ model<ModelGuide>().isGuide(), model<ModelGuide>().isWaiting() }) },
        { "battle",
            all({ model<ModelFight>().isFight, model<ModelFight>().teams, model<ModelFight>().rewards,
                CommandFight::instance != nullptr }) },
        { "campaign",
            all({ campaign.select["id"], campaign.battleId, campaign.sweepReward, campaign.m_playStarMc }) },
        { "arena", all({ campaign.pvpList, campaign.pvpTeam, campaign.pvpFight }) },
        { "tower",
            all({ tower.currentFloor, tower.eventsArr, tower.avatars, tower.isJump, tower.isFightFail }) },
        { "mines", all({ mines.playFindMc, mines.beRobberyNum, mines.robberyType, mines.currentId }) },
        { "heroes", all({ model<ModelRole>().select != nullptr, count(model<ModelRole>().list) }) },
        { "bag", all({ model<ModelBag>().select != nullptr, model<ModelBag>().description.isNone() }) },
        { "dragons", all({ model<ModelDragon>().SkillInfoObject, model<ModelDragon>().lockMC }) },
        { "artifacts", all({ artifacts.playingGet_mc, artifacts.showBag_tag, artifacts.tableIndex }) },
        { "summons", all({ model<ModelOpenAward>().myAward, model<ModelOpenAward>().currentAvatar }) },
        { "cards", all({ model<ModelBingo>().score, model<ModelBingo>().myRank }) },
        { "shops",
            all({ model<ModelShop>().list, merchants.isShowRandomShop, count(merchants.durationSecDic) }) },
        { "ranking", model<ModelRank>().currentRankData },
        { "chat", ChatSession::instance().isLoggedIn() },
        { "comments", count(BarrageManager::instance()._barrageList) },
        { "zones", model<ModelServiceList>().myService },
    });
}

// Holds the model of an untouched game and compares with it after a logout. The constructor builds
// the model before the former player comes, since anything left behind would otherwise be taken
// for normal.
class LogoutJourney : public Tour {
protected:
    // A beginner sees the game before the former player does, and another one after each logout.
    LogoutJourney()
    {
        startToLogin();
        m_loginLayers = layers();
        m_untouched = whatABeginnerFinds();
    }

    void signIn(const std::function<void(Player&)>& make)
    {
        // The number rises with each call, so nobody signs in twice during a test and nothing can
        // be explained by an earlier visit.
        const String account = "player" + std::to_string(++m_accounts) + "@example.com";
        // The login screen finds the account here, which is why a single tap on the enter button
        // is enough.
        LocalStore::setString(LocalStore::LOGIN_ID, account, false);
        server.withPlayer([&](Player& player) {
            player.begin(account, "1-12");
            make(player);
            player.syn();
        });
        ASSERT_TRUE(take(Steps { kEnterText }) && goHome());
    }

    void signInAsFormer()
    {
        signIn([](Player& player) {
            player.grow();
            prepare(player);
            // The name carries the mark, so a text left over from this player can be recognised
            // wherever it is shown.
            player.record().set("name", kMark);
        });
    }

    void expectNoTrace()
    {
        app.walk([](Node& node) {
            EXPECT_THAT(String(node.shownText()), testing::Not(testing::HasSubstr(kMark)));
        });
        EXPECT_TRUE(TextInput::shown().empty() && WebView::live().empty());
    }

    // Signs a fresh beginner in, notes what the game holds, and logs out again. It has to be
    // called at the login screen and leaves the app there. The states are kept as JSON text, so
    // they can be compared without knowing their types and read in a failure message.
    std::map<String, String> whatABeginnerFinds()
    {
        signIn([](Player& player) {
            player.createRole("阿灯", "A900");
            player.attrs()["guide"].erase("A");
        });
        std::map<String, String> found { { "layers", layers() } };
        for (const auto& [name, state] : heldState().entries())
            found[name.toText()] = writeJson(state);
        // Joins the names of the icons that have a tag. A dot too many or one missing changes the
        // text.
        for (const auto& icon : app.findAll<ItemMenu>())
            found["red dots"] += icon->tag() ? icon->name : "";
        expectNoTrace();
        std::ignore = take(Steps { logOut });
        return found;
    }

    void expectAllForgotten()
    {
        rest();
        // Answers that were held back reach the game only now, after the logout. The rest before
        // lets the logout finish, and the one after gives late answers time to do harm.
        server.http().releaseAnswers();
        rest();
        ASSERT_TRUE(isAtLogin()) << layers();
        EXPECT_EQ(layers(), m_loginLayers);
        expectNoTrace();
        // A name that the model lacks is looked up as an empty text and so counts as a difference
        // too.
        for (const auto& [name, state] : whatABeginnerFinds())
            EXPECT_EQ(state, m_untouched[name]) << name;
    }

private:
    int m_accounts = 0;
    String m_loginLayers;
    std::map<String, String> m_untouched;
};

// The parameter is the stop with which a leg begins.
class LogoutAtStops : public LogoutJourney, public testing::WithParamInterface<int> { };

// One way to leave in the middle of something: the stop to visit, the steps that prepare it, the
// step that sets it going, and what then ends the session, a refusal by the server or the player's
// own logout.
struct Moment {
    const char* name;
    const char* at;
    Tour::Steps before;
    Tour::Step last; // The server answers what it asks, or something later, by sending the player out.
    const char* method = nullptr; // Without one the player leaves so many seconds after the last step.
    double seconds = 0;
};

// GoogleTest names each test with this, so a name may hold only letters, digits and underscores
// and must occur once.
void PrintTo(const Moment& moment, std::ostream* stream) { *stream << moment.name; }

// Leaves a lesson both set and waiting, the two states that heldState() reads from the tutorial.
void startLesson(Tour&)
{
    gameModel().cfg_Guide.set(
        "HEROES", readJson(R"([[{"mask": {"x": 9, "y": 9, "w": 9, "h": 9}}]])").value());
    model<ModelGuide>().guide = model<ModelGuide>().newGuide("HEROES");
    model<ModelGuide>().wait();
}

void writeComment(Tour&)
{
    // Puts the mark into the places where comments and notices are kept: the player's own line,
    // nine lines of others, a toast and an effect.
    BarrageManager::instance().addMyBarrage({ kMark });
    BarrageManager::instance().ready(BarrageManager::Lines(9, { kMark }), {});
    toast(kMark);
    EffectManager::instance().addBarrage(kMark);
}

// They are asked for as the exchange above them closes.
void refuseDailyQuests(Tour& tour) { tour.server.refuse("user.everyday_task_info", { kLoginAgain }); }

// Has to stand before the step that sends the request. The answer stays with the server until
// expectAllForgotten() releases it, long after the player has gone.
Tour::Step holdBack(const char* method)
{
    return { method, [method](Tour& tour) {
                tour.server.http().expect({ .fault = Fault::HoldBack, .at = method });
                return true;
            } };
}

std::vector<Moment> moments()
{
    // Two rows show the difference. "insteadOfAResult" has a method, so the server refuses
    // user.pk_combat_main and the player leaves by answering the message. "whileABattleIsSettled"
    // has none: the same answer is held back, the player logs out at once, and the result arrives
    // too late.
    return {
        { "whileABattleLoads", "Stage", {}, "start", nullptr, 0.03 },
        { "inAPausedBattle", "Battle", { untilFighting }, "pause", nullptr, 0.5 },
        { "whileABattleIsSettled", "Battle", { untilFighting, holdBack("user.pk_combat_main") }, win },
        { "insteadOfAResult", "Battle", { untilFighting }, win, "user.pk_combat_main" },
        { "whileHeroesAreDrawn", "Summons", {}, "w3_ten", nullptr, 1 },
        { "whileAnArtifactIsSummoned", "Artifacts", {}, "god_summon", nullptr, 1 },
        { "whileADieRolls", "Board", {}, "roll", nullptr, 1 },
        { "whileAStarIsGiven", "StarQuestion", {}, kConfirm, nullptr, 0.3 },
        { "whileAChestOpens", "TowerRoom", { pause(3) }, kOpenChest, nullptr, 0.2 },
        { "whileAGiftIsOnItsWay", "Calendar", { holdBack("user.check_in") }, "day_0", nullptr, 0.2 },
        { "insteadOfAJump", "TowerJump", {}, "hell_jump", "user.hell_jump" },
        { "insteadOfATarget", "Mines", {}, "grave_left", "user.grave_search" },
        { "fromAboveTheDailyQuests", "DailyQuests", { raise(MainEvent::BREAK_GOLD), refuseDailyQuests },
            kExchange, "user.gold_buy" },
        { "withAStanding", "Cards", {}, +[](Tour&) { model<ModelBingo>().score = 5; } },
        { "afterChatting", "Chat", { type(kMark) }, kSend, nullptr, 1 },
        { "afterCommenting", "Summons", {}, writeComment, nullptr, 0.2 },
        { "inATutorial", "Hero", {}, startLesson, nullptr, 0.2 },
    };
}

class LogoutAtMoments : public LogoutJourney, public testing::WithParamInterface<Moment> { };

}

TEST_P(LogoutAtStops, leavesNothing)
{
    // A leg takes every twelfth stop: parameter 3 visits 3, 15, 27 and so on. It ends at the first
    // failure, since what is left behind there would spoil the stops after it.
    for (size_t index = GetParam(); index < stops().size() && !HasFailure(); index += kLegs) {
        SCOPED_TRACE(stops()[index].name);
        signInAsFormer();
        ASSERT_TRUE(visit(stops()[index]) && take(logOut));
        expectAllForgotten();
    }
}

// The range runs from 0 to 11, so the legs together visit each stop once.
INSTANTIATE_TEST_SUITE_P(, LogoutAtStops, testing::Range(0, kLegs));

TEST_P(LogoutAtMoments, leavesNothing)
{
    const Moment& moment = GetParam();
    signInAsFormer();
    ASSERT_TRUE(visit(stop(moment.at)) && take(moment.before));
    // Set only after the preparing steps, so that none of them can use up the refusal meant for
    // the last one.
    if (moment.method)
        server.refuse(moment.method, { kLoginAgain });
    ASSERT_TRUE(take(moment.last));
    app.run(moment.seconds);
    // After a refusal the way out is the message that asks for a new login. Otherwise the player
    // logs out after the given seconds, which decide how far an animation or a request has come.
    ASSERT_TRUE(take(moment.method ? Step("the message", &Tour::answerMessage) : logOut));
    expectAllForgotten();
}

INSTANTIATE_TEST_SUITE_P(, LogoutAtMoments, testing::ValuesIn(moments()), testing::PrintToStringParamName());
