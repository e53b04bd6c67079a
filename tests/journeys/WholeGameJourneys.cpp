/*
 * Plays a new game in a loop: claim quests, use the features that have unlocked, fight the next
 * stage, and after a defeat gather materials and grow the team. The player's record steers it, as
 * frontier() derives the next stage from the stored progress. A table joins each feature to its
 * unlock number, the method that plays it and the server call that proves it was used; features
 * without that proof get another turn in the next pass. Once the story is over a last pass plays
 * what had to wait, and the test then checks that nothing in the table was left out. Limits on
 * defeats, gold and energy make the run fail when the balance shifts.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/PanelHellScene.h"
#include "game/view/panel/hell/scene/PanelHellSceneOperate.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Clock.h"
#include "platform/native/WebView.h"
#include "platform/net/Http.h"
#include "tests/journeys/PlayingJourney.h"

#include <ranges>
#include <set>

// From an empty storage to the end of the story, by touches alone. It also holds the sample world's balance.
namespace {

constexpr int kBoy = 1;
constexpr int kClaim = 20047, kBuy = 20337, kExchange = 20086, kSend = 21615, kSweep = 20173, kClose = 20081;
constexpr int kOpenChest = 21102, kHeal = 21104, kCharge = 21106, kRefresh = 20082;
// How many of the leading heroes get materials: three after the first defeat at a stage, five
// after any further one.
constexpr int kFrontRow = 3, kTeam = 5;
constexpr int kEnergyKept = 30, kGoldToSpare = 20'000;
constexpr double kHourMs = 3'600'000;
// The count starts again with each victory. Five defeats in a row are allowed, and the sixth fails
// the test.
constexpr int kMostDefeats = 5; // At one stage.

// Reads the selection in the PVE model, so openStage() must have run for the stage in question.
bool hasAllStars() { return model<ModelPVE>().select["star"] == ModelPVE::kAllStars; } // The stage on show.

class WholeGame : public PlayingJourney {
protected:
    static String frontier(); // Empty after the last stage.
    bool attack(const String& stage, int mode = ModelPVE::NORMAL);
    void useWhatHasOpened();
    void gatherMaterials(int heroes);
    void report(const String& event); // A line for whoever changes the balance.

    struct Use {
        int function; // Of the unlock table.
        const char* method; // It shows that the feature was used.
        void (WholeGame::*play)();
    };
    static const std::vector<Use> kUses;
    // Unlock numbers of the features whose server call has been seen. A feature that was played
    // without that call is left out, and so is tried again.
    std::set<int> tried;

private:
    void replay(const String& stage); // By a sweep, where it has all stars.

    void readMail();
    void checkIn();
    void visitActivities();
    void summon();
    void redeemCode();
    void readBook();
    void shop();
    void sell();
    void exchangeGold();
    void catchThief();
    void chat();
    void fightElite();
    void openStarChest();
    void fightInArena();
    void playCards();
    void wakeDragon();
    void runDungeon();
    void visitMerchant();
    void climbTower();
    void raiseRelic();
    void mine();
    void visitArtifacts();
    void recharge();
    void buyEnergy();
};

// A pass goes through the rows from top to bottom. Each unlock number may stand in one row only,
// because tried is keyed by it and a second row with the same number would be skipped.
const std::vector<WholeGame::Use> WholeGame::kUses {
    { 32, "user.get_gift_msg", &WholeGame::readMail },
    { 30, "user.check_in", &WholeGame::checkIn },
    { 33, "user.amass_login_reward", &WholeGame::visitActivities },
    { 2, "user.barrage_set_msg", &WholeGame::summon },
    { 35, "user.get_reward_by_code", &WholeGame::redeemCode },
    { 18, "user.add_bookmark", &WholeGame::readBook },
    { 3, "user.shop_buy", &WholeGame::shop },
    { 11, "user.item_sell", &WholeGame::sell },
    { 38, "user.gold_buy", &WholeGame::exchangeGold },
    { 34, "user.thief_gift", &WholeGame::catchThief },
    { 50, "user.chat_all_zone", &WholeGame::chat },
    { 104, "user.pk_combat_advanced", &WholeGame::fightElite },
    { 109, "user.combat_star_reward", &WholeGame::openStarChest },
    { 20, "user.pk_combat_pvp", &WholeGame::fightInArena },
    { 13, "user.dragon_unlock", &WholeGame::wakeDragon },
    { 21, "user.universe_reward", &WholeGame::playCards },
    { 24, "user.pk_combat_cycle", &WholeGame::runDungeon },
    { 101, "user.shop_refresh", &WholeGame::visitMerchant },
    { 23, "user.pk_combat_hell", &WholeGame::climbTower },
    { 14, "user.horcrux_level_up", &WholeGame::raiseRelic },
    { 25, "user.grave_hang", &WholeGame::mine },
    { 5, "user.god_up", &WholeGame::visitArtifacts },
    { 31, "user.get_coin", &WholeGame::recharge },
    { 1, "user.energy_buy", &WholeGame::buyEnergy },
};

String WholeGame::frontier()
{
    // Progress is a pair of chapter and index: { "B02", 0 } means the first entry in the "combat"
    // list of chapter B02. An index with no stage behind it gives a Value that tests false, which
    // becomes the empty String that ends the main loop.
    const Value place = userModel().attrs["combat"];
    const Value stage = gameModel().cfg_Battle[place[0]]["combat"][place[1]];
    return stage ? stage.toText() : String();
}

void WholeGame::report(const String& event)
{
    String team;
    for (const auto& hero : userModel().getAvatars() | std::views::take(kTeam))
        team += " " + hero->id + "/" + std::to_string(hero->lv) + "/" + std::to_string(hero->rank);
    // The clock counts milliseconds, so 5,400,000 since the start prints as 90 min. Each hero is
    // shown as id/level/rank.
    std::printf("%3.0f min  level %2d  energy %3d  gold %6d  %-24s%s\n", (Clock::now() - kNow) / 60'000,
        userModel().lv, userModel().getEnergy(), userModel().gold, event.c_str(), team.c_str());
    // A long run may be watched through a pipe, or abort; without the flush its last lines could
    // stay in the buffer.
    std::fflush(stdout);
}

bool WholeGame::attack(const String& stage, int mode)
{
    openStage(stage, mode);
    // A fatal failure inside openStage() returns only from that helper, so it has to be asked for
    // here. False therefore means a lost battle or a stage that did not open, and HasFailure()
    // tells them apart.
    if (HasFailure())
        return false;
    tapName("start");
    const bool isWon = fight();
    report(stage + (isWon ? " won" : " lost"));
    return isWon;
}

void WholeGame::useWhatHasOpened()
{
    for (const Use& use : kUses) {
        if (HasFailure() || tried.contains(use.function) || !userModel().getUnlock(use.function))
            continue;
        SCOPED_TRACE(use.method);
        (this->*use.play)();
        // A play method may return without acting, for example while the story is unfinished or
        // there is no dragon yet. The server's log decides, and not the fact that the method ran.
        if (server.received(use.method).empty())
            continue; // Its moment has not come.
        tried.insert(use.function);
        report(use.method);
        see(use.method);
    }
}

// Sweeps the stages that drop what the team's equipment lacks, and keeps energy for the next battles.
void WholeGame::gatherMaterials(int heroes)
{
    constexpr int kMostRounds = 6;
    // Adds up the needs of the slots that are not worn, over the chosen heroes. Two slots that ask
    // for 2 and 3 of one item give a single entry of 5.
    std::map<String, int> needed;
    for (const auto& hero : userModel().getAvatars() | std::views::take(heroes))
        for (const auto& slot : hero->getEquips("role"))
            if (slot->state != EquipData::kWorn)
                for (const auto& [id, count] : slot->config->need.entries())
                    needed[id.toText()] += count.toInt();
    for (const auto& [id, count] : needed) {
        const String stage = EquipData::getConfig(id)->need_cid;
        // The count in the bag is read anew before each round, so drops end the loop early: with 5
        // needed and 1 owned it goes on until 5 are there. Otherwise it ends after six rounds, at
        // 30 energy or less, on a failure, or at once if the stage has not been passed. Energy is
        // checked before a round, so at 31 one more still begins.
        for (int round = 0; round < kMostRounds && userModel().getItemCountById(id) < count && !HasFailure()
             && userModel().getEnergy() > kEnergyKept
             && model<ModelPVE>().checkCombatIdIsPass(stage, ModelPVE::NORMAL);
             ++round)
            replay(stage);
    }
}

void WholeGame::replay(const String& stage)
{
    ASSERT_NO_FATAL_FAILURE(openStage(stage, ModelPVE::NORMAL));
    // Without all stars the stage is fought by hand. A good victory can earn the missing stars,
    // and then the next round may sweep. attack() opens the stage again for itself.
    if (!hasAllStars()) {
        attack(stage);
        return;
    }
    tap(kSweep);
    if (!ViewManager::instance().alerts().empty()) // A coin in place of a ticket.
        confirm();
    ASSERT_TRUE(waitFor(kClose));
    app.run(1);
    settle();
    tap(kClose);
    settle();
}

// The features

void WholeGame::readMail()
{
    // Features such as this one end with their screen still open, so the next one cannot rely on
    // where it starts and goes home first.
    goHome();
    tapName("menu_32");
    app.run(1);
    tapName("mail_m2");
    tap(kClaim);
}

void WholeGame::checkIn()
{
    goHome();
    tapName("menu_30");
    app.run(1);
    tapName("day_0");
}

void WholeGame::visitActivities()
{
    goHome();
    tapName("menu_33");
    settle(); // Its tutorial claims the first gift.
}

// With every lantern in the bag, and a comment for luck.
void WholeGame::summon()
{
    enterBuilding(2);
    // If a tap fails the number of lanterns may never drop, and HasFailure() is then what ends the
    // loop.
    while (userModel().getItemCountById("I4201") > 0 && !HasFailure()) {
        tapInList("w3_one");
        settle();
    }
    app.tap(Point { 14, app.findName("comment")->toGlobal({ 0, 35 }).y }); // It peeps in from the edge.
    app.run(1);
    write(0, "借点好运");
    tapName("send_comment");
}

void WholeGame::redeemCode()
{
    goHome();
    tapName("portrait");
    tapName("settingBtn");
    tapName("number");
    write(0, "LANTERN");
    tap(kConfirm);
}

void WholeGame::readBook()
{
    goHome();
    tapName("menu_18");
    tap("目录");
    Node* const chapter = app.findText("第一章　借火的人");
    ASSERT_TRUE(chapter);
    // The box is measured in the coordinates of the topmost node, as app.tap() works on the whole
    // screen. Its centre is tapped: x 100 and width 200 give 200.
    const Rect box = chapter->bounds(&chapter->topmost());
    app.tap({ box.x + box.width / 2, box.y + box.height / 2 });
    app.run(1);
    app.tap(Point { 320, 480 });
    tapName("bookmark_btn");
    tapName("close_btn");
}

void WholeGame::shop()
{
    enterBuilding(3);
    // An offer to sell things from the bag can come up before the shop, and has to be answered
    // before the goods can be reached.
    if (shows("PanelSell"))
        confirm();
    tapName("goods1");
    tap(kBuy);
}

void WholeGame::sell()
{
    constexpr int kGoodsTab = 20053, kSell = 20057;
    openFromMenu("menu_11");
    tap(kGoodsTab);
    for (const auto& cell : app.findAll<ItemEquip>()) {
        if (const auto item = cell->data().as<EquipData>(); item && item->id == "I4001") {
            tap(*cell);
            tap(kSell);
            // Selling takes two taps on the same label. The method then returns at once, because
            // the cells collected above may no longer match the bag. If the item is not in the bag
            // nothing is tapped, and the feature waits for a later pass.
            return tap(kSell);
        }
    }
}

void WholeGame::exchangeGold()
{
    goHome();
    tapName("add_gold");
    app.run(0.5);
    tap(kExchange);
    app.run(2);
}

// He is there only now and then.
void WholeGame::catchThief()
{
    constexpr double kChaseSeconds = 90;
    goHome();
    const Ref<RoleScene> scene = app.findAll<RoleScene>().at(0);
    // The scene is asked again every 0.3 seconds, as he moves and can vanish between two taps. If
    // he is not there at all the loop is skipped and the feature stays untried.
    for (const double start = Clock::now(); scene->sneak() && !HasFailure(); app.run(0.3)) {
        ASSERT_LT(Clock::now() - start, kChaseSeconds * 1000);
        const Point thief = scene->sneak()->toGlobal({ 0, -80 }); // Above the menu's button.
        // On screen he is tapped directly. Beyond it the tap goes to the ground on his side, to
        // walk towards him: a thief at x 900 gives 550, one at -50 gives 90.
        if (thief.x > 0 && thief.x < 640) // At the city's edges the scene cannot bring him nearer.
            app.tap(thief);
        else
            app.tap({ std::clamp(thief.x, 90.0, 550.0), scene->toGlobal({ 0, 150 }).y });
        // The tap opened some other screen. Returning leaves the feature untried unless the server
        // has had its call, so a later pass can chase him again.
        if (ViewManager::instance().checkScene()) // A building or a visitor was in the way.
            return;
    }
    app.run(1);
}

void WholeGame::chat()
{
    goHome();
    tapName("chat");
    ASSERT_TRUE(waitFor(kSend));
    app.run(1);
    write(0, "街坊们晚上好");
    tap(kSend);
}

void WholeGame::fightElite()
{
    // The unlock number alone does not suffice, so the battle waits for this second condition.
    // Once it is fought, a defeat counts as a failure of the test.
    if (userModel().isAdvancedBattleOpen()) {
        EXPECT_TRUE(attack("C1003", ModelPVE::ADVANCED));
    }
}

// That of the first chapter, when the team has outgrown it.
void WholeGame::openStarChest()
{
    // Compares the chapter ids as text, which follows their order while they have the same length:
    // "B02" returns here, "B03" goes on.
    if (userModel().attrs["combat"][0].toText() < "B03")
        return;
    for (const char* stage : { "C1003", "C1006", "C1004", "C1007", "C1008" }) {
        ASSERT_NO_FATAL_FAILURE(openStage(stage, ModelPVE::NORMAL));
        if (!hasAllStars())
            attack(stage);
    }
    tapName("chest");
}

void WholeGame::fightInArena()
{
    openFromMenu("menu_20");
    app.run(1);
    tapName("challenge");
    EXPECT_TRUE(fightFromFormation());
}

void WholeGame::playCards()
{
    goHome();
    tapName("menu");
    settle(); // Its tutorial plays a hand.
}

void WholeGame::wakeDragon()
{
    // The unlock can come before there is a dragon to wake; the feature is then left for another
    // pass.
    if (userModel().attrs["dragon"].isEmpty())
        return;
    openFromMenu("menu_13");
    tapName("slot0");
    tapName("act");
    confirm();
    app.run(2.5);
}

void WholeGame::runDungeon()
{
    enterBuilding(24);
    // app.tapName() reports whether it found its target, so the second entrance is tried only if
    // the first is absent.
    ASSERT_TRUE(app.tapName("enter P01") || app.tapName("enter P02")); // They take turns by the day.
    app.run(1);
    tapName("formation");
    EXPECT_TRUE(fightFromFormation());
}

// He comes after some battles.
void WholeGame::visitMerchant()
{
    if (!userModel().isCanShowRandomShop("shop_dog"))
        return;
    enterBuilding(101);
    if (shows("PanelSell"))
        confirm();
    tap(kRefresh);
    confirm();
}

// Through the first floor.
void WholeGame::climbTower()
{
    using State = PanelHellScene::State;
    // A reference to the live model, so each turn of the loop reads the current event from it.
    const ModelHellScene& run = model<ModelHellScene>();
    openFromMenu("menu_23");
    tapName("hell_door");
    for (String event; event != "battle" && !HasFailure();) {
        State state {};
        // The lambda leaves the state that ended the wait in the outer variable, and the branches
        // below act on it. While there is no scene yet, Placing stands in and the wait goes on. A
        // reward panel ends the wait in any state.
        ASSERT_TRUE(app.runUntil([&] {
            const auto scenes = app.findAll<PanelHellScene>();
            state = scenes.empty() ? State::Placing : scenes[0]->state();
            return state == State::AtEvent || state == State::Choosing || shows("PanelReward");
        }));
        app.run(0.6);
        // Empty while a way is being chosen, so the loop ends only after a turn whose event was
        // "battle".
        event = state == State::AtEvent ? run.currentEventType() : String();
        if (shows("PanelReward")) {
            settle();
        } else if (state == State::Choosing) {
            const auto isOffered = [this](std::string_view way) { return app.findName(way)->visible(); };
            // Takes the first way in the order of kWaysOut whose button is visible.
            tapName(*std::ranges::find_if(PanelHellSceneOperate::kWaysOut, isOffered));
        } else if (event == "battle") {
            tapName("hell_fight");
            EXPECT_TRUE(fightFromFormation());
        } else if (event == "gold" || event == "item") {
            tap(kOpenChest);
        } else if (event == "recover") {
            tap(run.spring()[0] == "hp" ? kHeal : kCharge);
        } else {
            // Whatever is none of the events above is handled as a quiz. The model knows the right
            // hero, so "A001" there would mean tapping "answer A001".
            tapName("answer " + run.quizHero());
        }
        app.run(1);
    }
}

void WholeGame::raiseRelic()
{
    openFromMenu("menu_14");
    tapName("levelup");
    tapName("attempt");
    app.run(5);
}

void WholeGame::mine()
{
    openFromMenu("menu_25");
    tapName("grave_right");
    tapName("duration 60");
    fillSeats();
    tapName("enter");
    app.run(1);
    tapName("btn_name_know");
}

// Its tutorials summon the first one, and raise it.
void WholeGame::visitArtifacts() { enterBuilding(5); }

// This and the next come after the story, which must do without them.
void WholeGame::recharge()
{
    if (!frontier().empty())
        return;
    const int coins = userModel().coin;
    goHome();
    tapName("menu_31");
    app.run(1);
    tapName("buy_mon");
    ASSERT_NO_FATAL_FAILURE(loadPage());
    const Ref<WebView> page = WebView::live().back(); // No page is drawn here; this is what its button does.
    // Sends the payment request with the page's own query: substr() starts at the question mark
    // and keeps it. The page is then told the return address, as if the browser had gone there,
    // and the coins must have grown.
    httpGet(server.address("/do/pay") + page->address().substr(page->address().find('?')), [](HttpReply&) {});
    app.run(0.2);
    page->tellLocation(server.address("/pay/?return_game=1"));
    app.run(2);
    EXPECT_GT(userModel().coin, coins);
}

void WholeGame::buyEnergy()
{
    if (!frontier().empty())
        return;
    // Uses up energy at C1003 until it is below entry 6 of energy_config. With a limit of 100, a
    // player at 100 replays once more and one at 99 goes on to buy.
    while (userModel().getEnergy() >= systemConstant("energy_config")[6].toInt() && !HasFailure())
        replay("C1003");
    goHome();
    tapName("add_energy");
    confirm();
}

}

TEST_F(WholeGame, isPlayedFromTheFirstLogoToTheLastStage)
{
    startAsNewcomer(kBoy);
    // Both must hold: no guide is running and no step is left, or the main loop would start
    // tapping in the middle of the tutorial.
    ASSERT_TRUE(followUntil([] { return !model<ModelGuide>().hasAGuide() && step().empty(); }));
    report("tutorial");

    // Heroes are grown only after a defeat.
    String firstDefeat;
    // Helpers record fatal failures without leaving this test, so the loop has to ask HasFailure()
    // itself.
    for (int losses = 0; !frontier().empty() && !HasFailure();) {
        claimQuests();
        useWhatHasOpened();
        if (HasFailure())
            break;
        const String stage = frontier();
        SCOPED_TRACE(stage);
        if (attack(stage)) {
            losses = 0;
        } else {
            ASSERT_LE(++losses, kMostDefeats);
            // Only the first defeat is kept, for the check of the chapter after the loop.
            if (firstDefeat.empty())
                firstDefeat = model<ModelPVE>().battleId;
            gatherMaterials(losses == 1 ? kFrontRow : kTeam);
            growTeam();
            report("grown");
            // The floors on gold and energy apply only within the first hour of game time, and are
            // checked after the team has been grown, when the spending is done.
            if (Clock::now() - kNow < kHourMs) {
                EXPECT_GT(userModel().gold, kGoldToSpare);
                EXPECT_GT(userModel().getEnergy(), kEnergyKept);
            }
        }
    }
    ASSERT_FALSE(HasFailure());
    claimQuests();
    // The frontier is empty by now, so recharge() and buyEnergy() no longer return early and can
    // be marked as tried.
    useWhatHasOpened();
    report(std::to_string(battles) + " battles, " + std::to_string(defeats) + " lost");
    goHome();
    EXPECT_EQ(firstDefeat, "B02") << "What the tutorial gives carries the first chapter, and not the second.";
    for (const Use& use : kUses)
        EXPECT_TRUE(tried.contains(use.function)) << use.method;
    // These calls belong to no row of the table. They come from sweeping, growing heroes and
    // claiming quests, and are checked separately.
    for (const char* method : { "user.combat_sweep", "user.consumables_add_exp", "user.everyday_task_done" })
        EXPECT_FALSE(server.received(method).empty()) << method;
    // A group that still has a guide here means that its tutorial was not finished during the run.
    for (const char* group : { "ADVANCED", "ACTIVITY", "PVP", "DRAGON", "UNIVERSE", "HELL", "HORCRUX",
             "GRAVE", "GODWEAPON1", "GODWEAPON2", "GODWEAPON3" })
        EXPECT_FALSE(model<ModelGuide>().hasGuide(group)) << group;
}
