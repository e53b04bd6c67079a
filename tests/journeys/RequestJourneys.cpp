/*
 * Takes each method in a table through two courses: the server refuses it, or leaves it without an
 * answer. For either course a test begins a tour with the player in the condition the row needs,
 * goes to the row's stop, sets the trouble and takes the steps that make the client ask. Then the
 * method has to be asked a second time, and the city reached. Calls are counted from just before
 * the trouble, so those made on the way there are left out. A separate test compares the table
 * with the methods that the server offers, so a method without a row is noticed.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/pf/EX_IOS.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/scene/PanelHellSceneOperate.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/read/Bookmark.h"
#include "platform/app/Clock.h"
#include "platform/native/HostService.h"
#include "platform/native/NativeClip.h"
#include "standin/Feature.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Tour.h"

// Every method that the client sends, refused and never answered: its screen can still be used, and left.

using namespace steps;

namespace {

using Step = Tour::Step;
using Steps = Tour::Steps;

constexpr int kLogIn = 20017, kToRegister = 20018, kRegister = 20020, kQuickStart = 20329;
constexpr int kWear = 20191, kBuyPoints = 20098, kClaim = 20047, kBuyGoods = 20337, kRestock = 20082;
constexpr int kSweep = 20173, kMoreTries = 20571, kMoreChallenges = 20701, kDefence = 20698;
constexpr int kOpenChest = 21102, kResetTower = 21004, kCollectMine = 22720, kExchange = 20086;
constexpr int kDeal = 20857, kCollectCards = 21521, kSend = 21615, kZoneTab = 20934, kWhisper = 21607;
constexpr int kMainTab = 20042, kDailyTab = 20043;
constexpr double kHourMs = 3'600'000;

// The first list is taken by value, so lists such as tower and room can be extended in many rows
// without being changed themselves.
Steps operator+(Steps first, const Steps& second)
{
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

void home(Tour& tour) { std::ignore = tour.goHome(); }

// From wherever to a stop, which may not open then.
Steps opening(const char* name)
{
    // approach leads up to the stop, and the last step of its way is the one that opens it and so
    // sends the request. Whether the stop has opened is not asked, as a refusal may keep it shut.
    // Because the list begins with the way home, it can be taken again from wherever that refusal
    // leaves the player.
    const Step goThere { name, [name](Tour& tour) {
                            const Tour::Stop& stop = Tour::stop(name);
                            std::ignore = tour.approach(stop) && tour.take(stop.way.back());
                            return true; // A failure has been told; trying again would not help.
                        } };
    return { home, goThere };
}

// Conditions

void withoutTries(Player& player) { player.attrs()["combat_info"]["B01"][1]["count"].set(0, 3); }
void withoutChallenges(Player& player) { player.attrs().set("pvp_count", 6); }
void coolingDown(Player& player) { player.attrs().set("pvp_cd_time", Value::date(Clock::now())); }
void withoutSkillPoints(Player& player)
{
    // The time is set to now along with the count, so that no point counts as regained since an
    // earlier moment.
    player.attrs().set("skill_point_add", Value::record({ { "n", 0 }, { "t", Value::date(Clock::now()) } }));
}
void tired(Player& player) { player.spendEnergy(player.energy()); }
// Goes through the server's own handler instead of writing the slots, so the player is in the
// state that the real request leaves behind.
void fullyEquipped(Player& player) { Feature::find("user.equip_up_all")(player, json(R"({"aid": "A900"})")); }
// With the bar at 80 the button act asks for user.dragon_lv_up. In the row for user.dragon_feed,
// without this condition, the same button follows the choice of a food.
void withFullDragonBar(Player& player) { player.attrs()["dragon"]["D01"][0].set("exp", 80); }
void withWashToDecide(Player& player)
{
    // The result in wash_save is still undecided, which is what the buttons save and reject need:
    // one row accepts it, the other turns it down.
    player.attrs()["horcrux"].set(
        "H01", json(R"({"lv": 7, "wash_add": {"hp0": 9}, "wash_save": {"hp0": 15}})"));
}
void withArtifactQuestDone(Player& player)
{
    player.attrs().set("god", json(R"({"G0008": 0})"));
    player.record().set("god_task", Value::record());
}
void withHighVip(Player& player) { player.record().set("vip_lv", 12); }
// With an empty hand the stop offers the deal. Its counterpart withCards puts three cards there,
// for the rows that use or collect them.
void withoutCards(Player& player) { player.attrs().set("universe", json("[0, 0, [], 0]")); }
void withCards(Player& player)
{
    player.attrs().set("universe", json(R"([1, 0, [{"gold": 2000}, {"soul": 20}, {"I2008": 1}], 0])"));
}
void afterExchanges(Player& player) { player.attrs().set("gold_buy_count", 11); }
void owedTheDouble(Player& player)
{
    // The order matters: the check-in happens first and the level rises after it, so the extra
    // part of that day is still to be claimed. As n is 18, the row for user.check_in_vip taps
    // day_18.
    player.attrs()["check_in"].set("n", 18);
    Feature::find("user.check_in")(player, Value::record());
    withHighVip(player);
}
void withBookmark(Player& player) { player.attrs().set("bookmark", json(R"([["10000002", "二"]])")); }

// In the tower's first floor, so many rooms before its battle.
void standBeforeBattle(Player& player, int rooms, bool isOver)
{
    // Changes made through tower reach the player's record, so nothing has to be written back. The
    // finished battle set up here is the state from which the handler below is asked for the next
    // floor, and that handler lays out its events.
    const Value tower = player.record()["hell"];
    tower["stage"].set(0, 0);
    tower.set("events", Value::list({ "battle" }));
    tower.set("event_over", true);
    Feature::find("user.hell_change_stage")(player, json(R"({"pos": "504#202#1,2,3,7"})"));
    // The battle is the last event, so the place is counted back from the end. With 12 events and
    // 4 rooms it is 12 - 1 - 4 = 7, and with 0 rooms it is 11, the battle itself. This has to
    // follow the stage change, which makes the list whose size is used.
    tower["stage"].set(1, tower["events"].size() - 1 - rooms);
    tower.set("event_over", isOver);
}
void atTheChest(Player& player) { standBeforeBattle(player, 4, /*isOver*/ false); }
void afterARoom(Player& player) { standBeforeBattle(player, 1, /*isOver*/ true); }
void atTheBattle(Player& player) { standBeforeBattle(player, 0, /*isOver*/ false); }
void afterTheBattle(Player& player) { standBeforeBattle(player, 0, /*isOver*/ true); }

void mineSince(Player& player, double hours)
{
    // The handler starts the work now, and the next line moves that start into the past. For half
    // an hour it goes back by 1,800,000 ms and the work is still under way; for two hours it is
    // done and can be collected.
    Feature::find("user.grave_hang")(player, json(R"({"type": "60", "teams": [[["A001"], []]]})"));
    player.attrs()["grave"].set("t", Value::date(Clock::now() - hours * kHourMs));
}
void mining(Player& player) { mineSince(player, 0.5); }
void mined(Player& player) { mineSince(player, 2); }

// Steps

void loseRole(Tour& tour)
{
    tour.server.withPlayer([](Player& player) {
        // Has to be off before begin, which would otherwise make a grown player with a role again.
        player.beginsGrown = false;
        player.begin("lin@example.com", "1-12");
    });
}

void useChannel(const char* id)
{
    gameModel().pf = id;
    // The extension of the earlier channel has to be dropped after the id has changed, so that
    // getExtension gives the one for the new id. That one has not logged in yet.
    PlatformFactory::instance().clear();
    PlatformFactory::instance().getExtension()->login();
}
void useLocalStore(Tour&) { useChannel("local"); }
void useStoreOfIos(Tour&)
{
    // The service is added before the channel is changed, so that it is there when the extension
    // logs in. deliverReceipt reports its purchase through the same service and needs this step
    // before it.
    HostService::add(make<HostService>("qzios", Value::record()));
    useChannel("qzios");
}
void deliverReceipt(Tour&)
{
    const Value bought = json(R"({"transactions": [{"receipt": "$", "productId": "p6"}]})");
    // The time makes the identifier a new one at each delivery, so that the second asking is
    // another purchase and not a repeat of the refused one.
    bought["transactions"][0].set("identifier", numberToText(Clock::now()));
    HostService::find("qzios")->report(EX_IOS::kPurchased, bought);
}

void openFinishedChapter(Tour&)
{
    model<ModelPVE>().pveFrom = ModelPVE::FROM_DROP;
    showPanel("PanelPVECombat", model<ModelPVE>().getCombatInfoByID("C1008", ModelPVE::NORMAL));
}

// No screen leads to it.
void startTrial(Tour&)
{
    // The fight is described in two places, the model and the data of the event. The model has to
    // be filled before the event goes out.
    ModelPVE& campaign = model<ModelPVE>();
    campaign.select = campaign.getCombatInfoByID("C1003", ModelPVE::NORMAL);
    campaign.type = ModelPVE::DEVIL;
    campaign.aid = "A900";
    announce(MainEvent::START_FIGHT, json(R"({"aid": "A900", "myteam": [["A900"], []]})"));
}

void saveTutorial(Tour&)
{
    // One past the code the client holds now, so that there is a step to save.
    const int code = userModel().attrs["guide"]["A"].toInt() + 1;
    announce(MainEvent::SAVE_GUIDE, Value::record({ { "gid", "A" }, { "code", code } }));
}
// Takes the tutorial entry out of the client's copy before the way home; the server's player is
// not touched.
void endTutorial(Tour&) { userModel().attrs["guide"].erase("A"); }

void pollAgain(Tour&)
{
    // Without this, a second check soon after the first need not send anything.
    gameModel().mailTime = -1;
    announce(MainEvent::CHECK_GET_MSG);
}

void tireThief(Tour&)
{
    // With a power of 1 left the thief is soon beaten, which keeps the chase in the row short.
    gameModel().sneakTime = 0;
    gameModel().sneakPower = 1;
}
// Walks to a spot 50 beside the thief and returns false while there is no thief or it still lives.
// A step that returns false is tried again, so the chase follows the thief until it is dead.
const Step chaseThief { "the thief's box", [](Tour& tour) {
                           const Ref<RoleScene> scene = tour.app.findAll<RoleScene>().at(0);
                           const Ref<ItemRole> thief = scene->sneak();
                           if (thief && !thief->isDead)
                               scene->moveTo(thief->x() + 50, thief->y(), RoleScene::Marker::Hidden);
                           return thief && thief->isDead;
                       } };
void tapThief(Tour& tour)
{
    // Taps 40 above the thief's origin. It does not look whether there is a thief, so it has to
    // come after chaseThief.
    tour.app.tap(tour.app.findAll<RoleScene>().at(0)->sneak()->toGlobal({ 0, -40 }));
}

const Step walkOn { "an arrow", [](Tour& tour) {
                       // Stops at the first arrow that takes the tap, so one try walks through one
                       // door. It returns false while none is there, and is then tried again.
                       return std::ranges::any_of(PanelHellSceneOperate::kWaysOut,
                           [&](std::string_view way) { return tour.app.tapName(way); });
                   } };

// Where that is covered by its own parts, or half out of the screen.
Step tapAt(const char* name, Point point)
{
    // The point is in the node's own coordinates and is turned into a place on the screen just
    // before the tap. Name and point are captured by value, because the step is taken long after
    // this function has returned.
    return { name, [name, point](Tour& tour) {
                const Node* const node = tour.app.findName(name);
                if (node)
                    tour.app.tap(node->toGlobal(point));
                return node != nullptr;
            } };
}

void openCommentBar(Tour& tour)
{
    const Node& button = *tour.app.findAll<BarrageLayer>().at(0)->_barrageBtn;
    // Taps the middle of the part inside the 640 wide stage. For a box from 620 to 660 that part
    // ends at 640, and the tap goes to 630, where the middle of the whole box would lie on the
    // edge.
    const Rect box = button.bounds(Stage::current()).intersection({ 0, 0, 640, 2000 });
    tour.app.tap({ box.x + box.width / 2, box.y + box.height / 2 });
}

const Step deleteBookmark { "a bookmark", [](Tour& tour) {
                               const auto rows = tour.app.findAll<BookmarkItem>();
                               return !rows.empty() && tour.app.tap(*rows[0]->delete_btn);
                           } };

Step tapText(const char* shown)
{
    return { shown, [shown](Tour& tour) { return tour.app.tapText(shown); } };
}

// One row of the table. The steps in ask have to work twice: at the stop, and again from where a
// refusal leaves the player. When ask is empty, the steps in first bring the call themselves and
// are taken after the trouble is set; the second call then comes from the button of the message.
struct Request {
    const char* method;
    const char* at; // The stop where it is asked; null is the city.
    Steps ask; // Also after a refusal.
    void (*condition)(Player&) = nullptr; // What the player needs for it.
    Steps first = {}; // At the stop, only before the first asking.
    Steps onward = {}; // Where the way home leads through a success.
};

// In the row for user.buy_pvp_count the player begins with a pvp_count of 6, the tour goes to the
// Arena, and the taps on kMoreChallenges and kConfirm send the request. After the refusal is
// closed, the same two taps send it again. Rows without a stop start in the city and find their
// way by their own steps.
const std::vector<Request>& requests()
{
    // Lists that begin with home or with opening can be taken from any screen, so they can stand
    // in ask for a row without a stop. The others, such as seatAndGo, fight, comment and say, go
    // on from where the player is.
    const Steps seatAndGo { fillSeats, "enter", agreeIfAsked }, fight { untilFighting, win };
    const Steps tower { home, unfoldMenu, "menu_23" }, room = tower + Steps { "hell_door" };
    const Steps mines { home, unfoldMenu, "menu_25" };
    const Steps comment { pause(10), openCommentBar, type("灯"), "send_comment" };
    const Steps say { pause(5), type("灯"), kSend };
    const Steps dungeon = opening("DungeonStage") + Steps { "formation" } + seatAndGo;
    const Steps challenge = opening("Arena") + Steps { "challenge" } + seatAndGo;
    const Steps assault = room + Steps { "hell_fight" } + seatAndGo;
    const Steps robbery = opening("RobberyTeams") + Steps { "rob_btn" } + seatAndGo;

    // Built at the first call and kept, so the comparison and both courses read the same rows.
    static const std::vector<Request> kRequests {
        // Before the city
        { "sys.get_config", nullptr, {}, nullptr, { logOut } }, // The message's button asks again.
        { "sys.get_user_zone", nullptr, opening("Zones") },
        { "user.llogin", "Account", { kLogIn } },
        { "user.register", "Account", { kRegister }, nullptr,
            { kToRegister, type("new@example.com"), type("lamp22", 1) } },
        { "user.default_register", "Account", { kQuickStart } },
        { "user.login", nullptr, { kEnterText }, nullptr, { logOut } },
        { "user.init_user", nullptr, { kConfirm }, nullptr, { logOut, loseRole, kEnterText, "skip", "sex0" },
            { kConfirm } },

        // The city and the player
        { "user.syn_red_point", nullptr, { pollAgain } },
        { "user.do_guide", nullptr, { saveTutorial }, nullptr, {}, { endTutorial } },
        { "user.energy_buy", nullptr, { raise(MainEvent::BREAK_ENERGY), kConfirm }, tired },
        { "user.thief_gift", nullptr,
            opening("Bag") + Steps { home, chaseThief, pause(2), tapThief, pause(2) }, nullptr,
            { tireThief } },
        { "user.change_name", "Rename", { type("新名字"), kConfirm, agreeIfAsked } },
        { "user.change_portrait", "Portraits", { "A002" } },
        { "user.change_border", "Borders", { "vip" } },
        { "user.get_reward_by_code", "GiftCode", { type("LANTERN"), kConfirm } },

        // Heroes
        { "user.avatar_unlock", "Heroes", { "heroA015", kConfirm } },
        { "user.avatar_star_up", "Hero", { "starBar", kConfirm } },
        { "user.equip_up", "Hero", { "slot2", kWear } },
        { "user.equip_up_all", "Hero", { "equipAll" } },
        { "user.rank_up", "Hero", { "equipAll", kConfirm }, fullyEquipped },
        { "user.skill_point_use", "HeroSkills", { "raise1" } },
        { "user.skill_point_buy", "HeroSkills", { kBuyPoints, kConfirm }, withoutSkillPoints },
        { "user.consumables_add_exp", "HeroLevel", { "useI4001" } },

        // Companions
        { "user.dragon_unlock", "Dragons", { "slot2", "act", kConfirm } },
        { "user.dragon_feed", "DragonSlot", { "foodI4401", "act", kConfirm } },
        { "user.dragon_lv_up", "DragonSlot", { "act" }, withFullDragonBar },
        { "user.horcrux_level_up", "RaiseRelic", { "attempt" } },
        { "user.horcrux_wash", "WashRelic", { "roll" } },
        { "user.horcrux_wash_vip", "WashRelic", { "vip_roll" }, withHighVip },
        { "user.horcrux_wash_agree", "WashRelic", { "save" }, withWashToDecide },
        { "user.horcrux_wash_disagree", "WashRelic", { "reject" }, withWashToDecide },
        { "user.god_buy", "Artifacts", { "god_summon" } },
        { "user.god_up", "ArtifactStars", { "god_star" } },
        { "user.god_recast", "ArtifactRecast", { "god_recast", kConfirm } },
        { "user.god_task_info", nullptr, opening("Artifacts") },
        { "user.god_task_done", "ArtifactQuests", { tapAt("god_quest_G0008", { 220, 70 }) },
            withArtifactQuestDone },

        // The campaign
        { "user.pk_combat_main_init", "Stage", { "start" } },
        { "user.pk_combat_main", nullptr, opening("Stage") + Steps { "start" } + fight },
        { "user.pk_combat_out", "Stage", { "start", untilFighting, "pause", "quit" } },
        { "user.pk_combat_advanced_init", "EliteStage", { "start" } },
        { "user.pk_combat_advanced", nullptr, opening("EliteStage") + Steps { "start" } + fight },
        { "user.combat_advanced_buy", "EliteStage", { kMoreTries, kConfirm }, withoutTries },
        { "user.combat_sweep", "Stage", { kSweep } },
        { "user.combat_star_reward", nullptr, { "chest" }, nullptr, { openFinishedChapter } },
        { "user.pk_combat_cycle_init", nullptr, dungeon },
        { "user.pk_combat_cycle", nullptr, dungeon + fight },
        { "user.pk_rank_init", nullptr, { startTrial } },

        // The arena
        { "user.get_pk_list", nullptr, opening("Arena") },
        { "user.get_rank_list", nullptr, opening("ArenaRanking") },
        { "user.get_pvp_records", nullptr, opening("ArenaRecords") },
        { "user.buy_pvp_count", "Arena", { kMoreChallenges, kConfirm }, withoutChallenges },
        { "user.reset_pvp_time", "Arena", { "challenge", kConfirm }, coolingDown },
        { "user.pvp_change_team", "Arena", { "enter", agreeIfAsked }, nullptr, { kDefence },
            { "enter", agreeIfAsked } },
        { "user.pk_combat_pvp_init", "Arena", seatAndGo, nullptr, { "challenge" } },
        { "user.pk_combat_pvp", nullptr, challenge + fight },

        // The tower
        { "user.hell_info", nullptr, tower },
        { "user.hell_jump", nullptr, room + Steps { "hell_jump" } },
        { "user.hell_reset", nullptr, { kResetTower, kConfirm }, atTheChest, tower },
        { "user.hell_event_action", nullptr, { kOpenChest }, atTheChest, room },
        { "user.hell_change_event", nullptr, { walkOn, pause(2) }, afterARoom, room },
        { "user.hell_change_stage", nullptr, { walkOn, pause(2) }, afterTheBattle, room },
        { "user.pk_combat_hell_init", nullptr, seatAndGo, atTheBattle, room + Steps { "hell_fight" } },
        { "user.pk_combat_hell", nullptr, assault + fight, atTheBattle },

        // The mines
        { "user.grave_hang", "MineDurations", seatAndGo, nullptr, { "duration 60" } },
        { "user.grave_info", nullptr, mines + Steps { "grave_right" }, mining },
        { "user.grave_hang_over", nullptr, { kCollectMine }, mined, mines + Steps { "grave_right" } },
        { "user.grave_report", nullptr, opening("MineReports") },
        { "user.grave_search", nullptr, opening("Robbery") },
        { "user.pk_combat_grave_init", "RobberyTeams", seatAndGo, nullptr, { "rob_btn" } },
        { "user.pk_combat_grave", nullptr, robbery + fight },

        // Summons, cards, shops and money
        { "user.wager", "Summons", { "w3_ten" } },
        { "user.universe_info", nullptr, opening("Cards") },
        { "user.universe_rank", nullptr, opening("CardRanking") },
        { "user.universe_use", "Cards", { kDeal }, withoutCards },
        { "user.universe_use_one", "Cards", { pause(1), tapAt("0", { 100, 270 }), agreeIfAsked }, withCards },
        { "user.universe_reward", "Cards", { pause(1), kCollectCards }, withCards },
        { "user.shop_info", nullptr, opening("Shop") },
        { "user.shop_refresh", "Shop", { kRestock, kConfirm } },
        { "user.shop_buy", "Shop", { "goods1", kBuyGoods } },
        { "user.item_sell", "Junk", { kConfirm } },
        { "user.gold_buy", "GoldExchange", { kExchange } },
        { "user.gold_buy_reward", "GoldExchange", { "box5" }, afterExchanges },
        { "user.zfb_pay", "Recharge", { "buy_p6" } },
        { "user.get_coin", "Recharge", { "buy_p6", *Tour::stop("PaymentPage").out } },
        { "user.local_pay_test", "Recharge", { "buy_p6" }, nullptr, { useLocalStore } },
        { "user.appstore_pay", nullptr, { deliverReceipt }, nullptr, { logOut, useStoreOfIos, home } },

        // Quests and activities
        { "user.task_info", nullptr, opening("Quests") },
        { "user.task_done", "Quests", { "combat_main" } },
        { "user.everyday_task_info", "Quests", { kMainTab, kDailyTab } },
        { "user.everyday_task_done", "DailyQuests", { pause(1), "vip_sweep" } },
        { "user.check_in", "Calendar", { "day_0" } },
        { "user.check_in_vip", nullptr, { "day_18" }, owedTheDouble, { "menu_30" } },
        { "user.rank_info", nullptr, opening("Activities") },
        { "user.amass_cost_info", nullptr, opening("Activities") },
        { "user.amass_login_reward", "Activities", { "claim" }, nullptr, { tapActivity("amass_login") } },
        { "user.amass_buy_cost_reward", "Activities", { "claim" }, nullptr, { tapActivity("amass_buy") } },
        { "user.spend_gift", "Activities", { "claim" }, nullptr, { tapActivity("spend_gift") } },
        { "user.rank_reward", "Activities", { "box_500" }, nullptr, { tapActivity("consume_cost") } },
        { "user.chess", "Board", { "roll" } },

        // Letters
        { "user.get_msg_info", nullptr, opening("Mails") },
        { "user.read_msg", nullptr, opening("Mails") + Steps { "mail_m1" } },
        { "user.get_gift_msg", "Mail", { kClaim } },
        { "user.chat_record", nullptr, opening("Chat") },
        { "user.chat_all_zone", "Chat", say },
        { "user.chat_zone", "Chat", say, nullptr, { kZoneTab } },
        { "user.chat_private", "Chat", say, nullptr, { kZoneTab, pause(1), "head_900064", kWhisper } },
        { "user.barrage_get_msg", nullptr, opening("Summons") },
        { "user.barrage_set_msg", "Summons", comment },
        { "sys.barrage_login_msg", nullptr, { home, logOut } },
        { "sys.barrage_login_msg_save", nullptr, comment, nullptr, { logOut } },
        { "user.add_bookmark", nullptr, opening("Reader") + Steps { tapMiddle, "bookmark_btn" } },
        { "user.del_bookmark", nullptr,
            opening("Reader") + Steps { tapText("书签"), deleteBookmark, "yes_btn" }, withBookmark },
    };
    return kRequests;
}

// GoogleTest finds this through the namespace of Request, so it has to stay beside the type.
// Without it, a failing case would be printed as raw bytes.
void PrintTo(const Request& request, std::ostream* stream) { *stream << request.method; }

class RequestJourney : public Tour, public testing::WithParamInterface<Request> {
protected:
    static String method() { return GetParam().method; }
    // Relies on the mark that askWith takes; before that, calls made on the way to the stop would
    // count too.
    size_t calls() const { return server.received(method()).size() - m_earlierCalls; }

    // The trouble is set before the step that may bring the first call.
    bool askWith(const std::function<void()>& trouble)
    {
        const Request& request = GetParam();
        startTour(request.condition);
        // With an empty ask, the steps in first must wait until the trouble is set, or their call
        // would get an ordinary answer.
        if ((request.at && !visit(stop(request.at))) || (!request.ask.empty() && !take(request.first)))
            return false;
        // Taken after the way to the stop and before the trouble. Opening a stop may send the same
        // method already, and such a call must not pass for the one that is asked for here.
        m_earlierCalls = server.received(method()).size();
        trouble();
        // The steps may end before the request has gone out, so the call itself is waited for.
        return take(request.ask.empty() ? request.first : request.ask) && waitForCalls(1);
    }

    bool waitForCalls(size_t count)
    {
        // As a step, the count is looked at again and again until it is reached or take gives up.
        // More calls than asked for are accepted.
        return take(Step("call " + std::to_string(count), [this, count](Tour&) { return calls() >= count; }));
    }

    bool closeRefusal()
    {
        // One message may follow another, so they are answered until none is left, with a rest
        // before each look to let the next one come.
        rest();
        while (answerMessage())
            rest();
        // What is still listed here could not be answered by answerMessage.
        EXPECT_THAT(ViewManager::instance().alerts(), testing::IsEmpty()) << "Its button cannot be reached.";
        EXPECT_FALSE(isOpen("PanelWait"));
        // The expectations above do not end the test by themselves, so their failures are turned
        // into the result. An earlier failure in the same test makes it false as well.
        return !HasFailure();
    }

private:
    size_t m_earlierCalls = 0;
};

}

TEST(Requests, areAllThatTheStandinServes)
{
    std::vector<String> served = Feature::methods(), tried;
    // Not among the methods of the features, so it is added by hand to match its row.
    served.push_back("sys.get_config");
    std::erase(served, "page.pay"); // A web page's.
    for (const Request& request : requests())
        tried.push_back(request.method);
    // set_difference needs both lists sorted. It counts repeats too: a method with two rows but
    // served once would be left over in unknown, so a second row for the same method fails the
    // test.
    std::ranges::sort(served);
    std::ranges::sort(tried);
    std::vector<String> missing, unknown;
    std::ranges::set_difference(served, tried, std::back_inserter(missing));
    std::ranges::set_difference(tried, served, std::back_inserter(unknown));
    EXPECT_THAT(missing, testing::IsEmpty());
    EXPECT_THAT(unknown, testing::IsEmpty());
}

TEST_P(RequestJourney, refused)
{
    // The refusal holds for two calls, so the second asking is refused like the first. After that
    // the server answers again, which the steps in onward and the way home rely on.
    ASSERT_TRUE(askWith([this] { server.refuse(method(), { 10000, "不行" }, 2); }));
    ASSERT_TRUE(closeRefusal());
    // With an empty ask nothing is tapped here: the second call has come from answering the
    // message in closeRefusal, and is just waited for.
    ASSERT_TRUE(take(GetParam().ask) && waitForCalls(2));
    ASSERT_TRUE(closeRefusal());
    // For user.init_user the player still has no role after two refusals, so onward confirms once
    // more and gets through before the city can be reached.
    ASSERT_TRUE(take(GetParam().onward) && goHome());
}

TEST_P(RequestJourney, neverAnswered)
{
    // Holds back one answer, that of the first call. The second call further down is answered as
    // usual.
    ASSERT_TRUE(askWith([this] { server.http().expect({ .fault = Fault::HoldBack, .at = method() }); }));
    // Goes past the time after which the client stops waiting. With an isResend of 10 the loop
    // runs from 0 to 11 and lets 12 seconds pass, after which the waiting panel has to be gone.
    for (int second = 0; second <= gameModel().isResend + 1; ++second)
        app.step(1);
    EXPECT_FALSE(isOpen("PanelWait"));
    // Background calls end without a word; the others offer to be sent again.
    if (answerMessage() || app.tapText("重试")) {
        // The button of the message sends the request again, so the steps of the row are not
        // needed a second time.
        ASSERT_TRUE(waitForCalls(2));
    } else {
        ASSERT_TRUE(take(GetParam().ask) && waitForCalls(2));
    }
    // Gives the second answer time to arrive and to show what it brings, before the way home is
    // taken.
    rest();
    ASSERT_TRUE(goHome());
}

INSTANTIATE_TEST_SUITE_P(
    , RequestJourney, testing::ValuesIn(requests()), [](const testing::TestParamInfo<Request>& info) {
        // GoogleTest takes only letters, digits and underscores in the name of a case, and each
        // name once. The dot has to go: user.equip_up becomes user_equip_up.
        String name = info.param.method;
        std::ranges::replace(name, '.', '_');
        return name;
    });
