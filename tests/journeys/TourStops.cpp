/*
 * Holds the table of stops that the tour follows, the small deeds that its ways are made of, and
 * the list of panels left out. A stop's way is taken after that of the stop named in its from,
 * back to one that starts in the city. Many deeds first put the server's player and the client's
 * model into a known state, because a stop is visited repeatedly and earlier visits use things up.
 * Others open or close a panel directly, where no tap would do it at a chosen moment.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "platform/native/WebView.h"
#include "tests/journeys/Tour.h"

using namespace steps;

namespace {

// Numbers of texts, down to kPrivileges. As an int, each makes a Step that taps the node showing
// that text, so these buttons need no name.
constexpr int kGoodsTab = 20053, kFragmentsTab = 20051, kSell = 20057, kUse = 20086, kSources = 20488;
constexpr int kDetailTab = 20054, kSkillTab = 20055, kLevelTab = 20190, kDailyTab = 20043, kCancel = 20060;
constexpr int kSweep = 20173, kClose = 20081, kBack = 20019, kRules = 20101;
constexpr int kArenaRanking = 20566, kArenaRecords = 20568, kCardRanking = 20853, kReports = 22700;
constexpr int kAccountButton = 20011, kAgreement = 20231, kLeaveTower = 21026, kPrivileges = 20324;
constexpr int kPlenty = 5000;
// Where walkToGate() puts the role before building 1 is tapped.
constexpr Point kGate { 925, 150 };

// A way out without a touch, for panels that the table closes by code. The pointer itself is
// captured, so the name must outlive the table, as a literal does.
Tour::Step closing(const char* panel)
{
    return { panel, [panel](Tour&) {
                closePanel(panel);
                return true;
            } };
}

// Opens a stage from the city without passing through the map, so these stops do not depend on how
// far the campaign has got. The model's pveFrom is no argument of showPanel(), so it is set first.
void openStage(const char* id, int mode)
{
    model<ModelPVE>().pveFrom = ModelPVE::FROM_DROP;
    showPanel("PanelPVECombat", model<ModelPVE>().getCombatInfoByID(id, mode));
}

// Formation, Sweep and Battle start from the stop that this opens, and Result from Battle, so
// another id here changes what all of them find.
void openSweptStage(Tour&) { openStage("C1010", ModelPVE::NORMAL); }
void openEliteStage(Tour&) { openStage("C1003", ModelPVE::ADVANCED); }

// So that it never runs out, and no new level is announced on the way.
void refillEnergy(Tour& tour)
{
    tour.server.withPlayer([](Player& player) {
        // The assignment inside sets the client's value and hands the same 0 to the server's
        // record.
        player.record().set("exp", userModel().exp = 0);
        // Tops up to 100 and takes nothing away: 30 gains 70, while 120 gains 0 and stays.
        player.gain("energy", std::max(0, 100 - player.energy()));
        // Comes last, so that the client learns the energy just gained on the server.
        userModel().setData(player.syn().copyValues());
    });
}

// Makes the chosen hero look newly raised, for the panels that show a new star or rank. It needs
// heroes.select, which is why both stops start from Hero.
void recallLesserHero(Tour&)
{
    ModelRole& heroes = model<ModelRole>();
    const Value record = userModel().avatars[heroes.select->id];
    const auto shift = [&](int by) {
        for (const char* key : { "star", "rank" })
            record.set(key, record[key].toInt() + by);
    };
    // The record is lowered just while selectOld is taken, then put back. A hero of star 3 and
    // rank 2 is read as 2 and 1, and is 3 and 2 again afterwards.
    shift(-1);
    heroes.selectOld = userModel().getAvatarById(heroes.select->id);
    shift(1);
}

// Sets the remembered levels one below the present ones, so level 30 appears to follow 29. Only
// the client's model changes, and both pairs are set, since the two stops for new levels share
// this step.
void recallLesserLevels(Tour&)
{
    userModel().lvOld = userModel().lv - 1;
    userModel().vip_lv_old = userModel().vip_Lv - 1;
}

// PanelDescription is shown by its class alone, so what it describes and where it stands must be
// in the bag's model before that step.
void chooseTooltip(Tour&)
{
    model<ModelBag>().description = Value::owning(userModel().getLeader());
    model<ModelBag>().descPoint = { 320, 600 };
}

void announceMerchant(Tour&)
{
    // Opens the alert by itself, so it is the whole way to its stop.
    model<ModelRandomShop>().showShopAlert(ModelRandomShop::kDragon, msg(kConfirm), "D01");
}

// Neither a run in the tower nor a robbery has begun.
void forgetAssaults(Tour& tour)
{
    tour.server.withPlayer([](Player& player) {
        // The first call notes the state and each later one restores it. So the first call must
        // come before any run or robbery, or a begun one would be noted as the fresh state. The
        // note lies with the player, so a new player gets a note of its own.
        if (!player.notes.has("before assaults"))
            player.notes.set("before assaults",
                Value::list({ player.record()["hell"], player.attrs()["grave_battle"] }).copyValues());
        const Value before = player.notes["before assaults"];
        // Server and client each get a separate copy, and the note keeps its own. Shared values
        // would let a run begun later alter the state that is restored from here.
        player.record().set("hell", before[0].copyValues());
        player.attrs().set("grave_battle", before[1].copyValues());
        player.attrs().set("grave_search_count", 0);
        userModel().hell = before[0].copyValues();
        userModel().attrs.set("grave_battle", before[1].copyValues());
        userModel().attrs.set("grave_search_count", 0);
    });
}

// Sets the role down at the gate at once instead of letting it walk. It takes the first RoleScene,
// so it can be used only where the city's scene exists.
void walkToGate(Tour& tour) { tour.app.findAll<RoleScene>().at(0)->setRolePosition(kGate.x, kGate.y); }

void forgetCheckIns(Tour& tour)
{
    tour.server.withPlayer([](Player& player) {
        // The server's and the client's records are reset alike, so that they do not disagree
        // about the day. Calendar runs this first, and the stops behind it therefore start from
        // zero on each visit, although CheckIn may have changed the count.
        for (const Value& record : { player.attrs()["check_in"], userModel().attrs["check_in"] }) {
            record.set("n", 0);
            record.set("had_normal", false);
            record.set("had_vip", false);
        }
    });
}

// With it every shop first asks to sell it.
Tour::Step holdJunk(int count)
{
    // The count decides what building 3 opens: the Junk stop holds 2 of each and meets PanelSell,
    // the Shop stop holds 0 and meets PanelShop. The amount is set and not gained, so a second
    // visit has 2 again and not 4.
    return { "junk", [count](Tour& tour) {
                tour.server.withPlayer([count](Player& player) {
                    for (const char* junk : { "I4101", "I4102", "I4103" }) {
                        player.record()["bag"].set(junk, count);
                        userModel().setBagItem(junk, count);
                    }
                });
                return true;
            } };
}

void leavePaymentPage(Tour& tour)
{
    // Plays the page's part: each live page is told that it has reached the address on the test
    // server that leads back to the game. No button is tapped.
    for (const Ref<WebView>& page : WebView::live())
        page->tellLocation(tour.server.address("/pay/?return_game=1"));
}

bool leavePage(Tour& tour)
{
    for (const Ref<WebView>& page : WebView::live())
        page->tellCompleted();
    // False until the button with this text is there, so the step is not done yet and completion
    // is told again at the next try.
    return tour.app.tapText(tour.text(kConfirm));
}

// Their touches go to what lies around them.
void tapZone(Tour& tour) { tour.app.tap(tour.app.findName("zone")->toGlobal({ 260, 35 })); }
void tapAgreement(Tour& tour)
{
    tour.app.tap(tour.app.findText(tour.text(kAgreement))->toGlobal({ 20, 20 }));
}

// By its menu where that is open; else it is won.
bool leaveBattle(Tour& tour)
{
    // With the result or the settings above it the battle is not left here; those panels are stops
    // with their own ways out.
    if (tour.isOpen("PanelFightEnd") || tour.isOpen("PanelSysSetting"))
        return false;
    // Tries the menu's quit, then its continue. Only when neither can be tapped is the menu taken
    // as closed, and the battle is won instead.
    if (!tour.app.tapName("quit") && !tour.app.tapName("continue"))
        win.attempt(tour);
    return true;
}

}

// Changes the server's player only. What is set here replaces the old value, while what is gained
// is added to it, so calling it twice doubles the supplies and leaves the rest as it is.
void Tour::prepare(Player& player)
{
    player.beginsGrown = true; // In a new account or zone too.
    player.attrs().set("hell_max_stage", 5);
    player.attrs().set("god", Value::record({ { "G0002", 1 }, { "G0005", 0 } }));
    for (const char* id : { "I4200", "I2001" })
        player.gain(id, kPlenty);
    // 20 times 5000, so 100000 coins.
    player.gain("coin", 20 * kPlenty);
}

const std::vector<Tour::Stop>& Tour::stops()
{
    // Built at the first call and not at start-up, because entries copy global steps such as
    // unfoldMenu, and the order in which globals of different files are set up is not fixed. A
    // from names a stop higher up: GiftCode comes from Settings, that from Card, and that from the
    // city, so its way is portrait, settingBtn, number. Names must be unique, but panels need not
    // be: PanelGodFunc stands for five stops, one for each of its tabs. Steps that prepare
    // something stand before the one that opens the panel, since the last step is taken apart from
    // the others by approach().
    static const std::vector<Stop> kStops {
        // The player
        { "Card", "PanelSetting", nullptr, { "portrait" } },
        { "Rename", "PanelModifyName", "Card", { "changeUsrBtn" } },
        { "Portraits", "PanelModifyHead", "Card", { "changeHeadBtn" } },
        { "Borders", "PanelModifyBorder", "Card", { "changeBorderBtn" } },
        { "Settings", "PanelSysSetting", "Card", { "settingBtn" } },
        { "GiftCode", "PanelExchange", "Settings", { "number" } },
        { "NewLevel", "PanelRoleLvUp", nullptr, { recallLesserLevels, show("PanelRoleLvUp") }, tapMiddle },
        { "NewVipLevel", "PanelVipLevelUp", nullptr, { recallLesserLevels, show("PanelVipLevelUp") } },
        { "Reward", "PanelReward", nullptr,
            { raise(MainEvent::SHOW_REWARD,
                R"({"data": [{"id": "gold", "count": 9}, {"id": "I2001", "count": 2}]})") },
            kConfirm },
        { "Tooltip", "PanelDescription", nullptr, { chooseTooltip, show("PanelDescription") },
            closing("PanelDescription") },

        // Heroes
        { "Heroes", "PanelRoleList", nullptr, { unfoldMenu, "menu_10" } },
        { "Hero", "PanelRoleInfo", "Heroes", { "heroA900" } },
        { "HeroDetails", "PanelRoleDetail", "Hero", { kDetailTab } },
        { "HeroSkills", "PanelRoleSkill", "Hero", { kSkillTab } },
        { "HeroLevel", "PanelRoleLevelUp", "Hero", { kLevelTab } },
        { "Slot", "PanelEquipInfo", "Hero", { "slot0" } },
        { "StarQuestion", "PanelRoleStarRankUp", "Hero", { "starBar" }, kCancel },
        { "NewStar", "PanelRoleStarUp", "Hero", { recallLesserHero, show("PanelRoleStarUp") }, tapMiddle },
        { "NewRank", "PanelRoleRankUp", "Hero", { recallLesserHero, show("PanelRoleRankUp") }, tapMiddle },
        { "HeroArtifacts", "PanelGodMain", "Hero", { "menu_itemmenu_god" } },

        // The bag
        { "Bag", "PanelBag", nullptr, { unfoldMenu, "menu_11" } },
        { "Item", "PanelBagInfo", "Bag", { kGoodsTab, tapItem("I4002") } },
        { "SellItem", "PanelBagSell", "Item", { kSell } },
        { "FeedHeroes", "PanelBaglRoleListExp", "Item", { kUse } },
        { "Sources", "PanelEquipDetail", "Bag", { kFragmentsTab, tapItem("I2001"), kSources }, kBack },

        // Companions
        { "Dragons", "PanelDragon", nullptr, { unfoldMenu, "menu_13" } },
        { "DragonSlot", "PanelDragonInfo", "Dragons", { "slot0" } },
        { "Relics", "PanelHorcrux", nullptr, { unfoldMenu, "menu_14" } },
        { "RaiseRelic", "PanelHorcruxLevelup", "Relics", { "levelup" } },
        { "WashRelic", "PanelHorcruxWash", "Relics", { "wash" } },
        { "Artifacts", "PanelGodFunc", nullptr, { walkTo(5), tapBuilding(5) } },
        { "ArtifactStars", "PanelGodFunc", "Artifacts", { tapTab("PanelGodFunc", 1) } },
        { "ArtifactRecast", "PanelGodFunc", "Artifacts", { tapTab("PanelGodFunc", 2) } },
        { "ArtifactBag", "PanelGodFunc", "Artifacts", { tapTab("PanelGodFunc", 3) } },
        { "ArtifactQuests", "PanelGodFunc", "Artifacts", { tapTab("PanelGodFunc", 4) } },

        // The campaign
        { "Map", "PanelPVE", nullptr, { walkToGate, tapBuilding(1) } },
        { "Stage", "PanelPVECombat", nullptr, { refillEnergy, openSweptStage } },
        { "EliteStage", "PanelPVECombat", nullptr, { refillEnergy, openEliteStage } },
        { "Formation", "PanelEmbattle", "Stage", { "formation" } },
        { "Sweep", "PanelSweepReward", "Stage", { kSweep }, kClose },
        { "Battle", "PanelFight", "Stage", { "start" }, Step("the battle", leaveBattle) },
        { "Result", "PanelFightEnd", "Battle", { untilFighting, win }, "return" },
        { "Dungeons", "PanelGrave", nullptr, { walkTo(24), tapBuilding(24) } },
        { "DungeonInfo", "PanelCycleInfo", "Dungeons", { "P01" } },
        { "DungeonStage", "PanelGraveCombat", "Dungeons", { "enter P02" } },

        // Arena, tower and mines
        { "Arena", "PanelPVP", nullptr, { unfoldMenu, "menu_20" } },
        { "ArenaRanking", "PanelPVP", "Arena", { kArenaRanking } },
        { "ArenaRecords", "PanelPVP", "Arena", { kArenaRecords } },
        { "Rival", "PanelTeamInfo", "Arena", { "rival" } },
        { "Tower", "PanelHellMain", nullptr, { forgetAssaults, unfoldMenu, "menu_23" } },
        { "TowerJump", "PanelHellClean", "Tower", { "hell_door" } },
        { "TowerRoom", "PanelHellScene", "TowerJump", { "hell_walk" } },
        { "TowerDefeat", "PanelHellFightFail", "TowerRoom", { show("PanelHellFightFail") }, kLeaveTower },
        { "Mines", "PanelGraveOre", nullptr, { forgetAssaults, unfoldMenu, "menu_25" } },
        { "MineDurations", "PanelGraveOreSelectType", "Mines", { "grave_right" } },
        { "MineReports", "PanelBattleInfo", "Mines", { kReports } },
        { "Robbery", "PanelGraveOreRobberyInfo", "Mines", { "grave_left" } },
        { "RobberyTeams", "PanelGraveOreRobberyTeam", "Robbery", { pause(3), "look_btn" } },

        // Summons, cards, shops and money
        { "Summons", "PanelOpenAward", nullptr, { walkTo(2), tapBuilding(2) }, "back" },
        { "Draw", "panelGetReward", "Summons", { "w1_one" }, kConfirm },
        { "NewHero", "PanelOpenAwardAvatar", nullptr, { raise(MainEvent::SHOW_AVATAR, R"({"id": "A003"})") },
            tapMiddle },
        { "Cards", "PanelBingo", nullptr, { unfoldMenu, "menu_21" } },
        { "CardRanking", "PanelBingoRank", "Cards", { kCardRanking } },
        { "Junk", "PanelSell", nullptr, { holdJunk(2), walkTo(3), tapBuilding(3) } },
        { "Shop", "PanelShop", nullptr, { holdJunk(0), walkTo(3), tapBuilding(3) } },
        { "Goods", "PanelGoodsInfo", "Shop", { "goods1" } },
        { "Merchant", "PanelRandomShopAlert", nullptr, { announceMerchant }, tapMiddle },
        { "Recharge", "PanelPay", nullptr, { "menu_31" } },
        { "Privileges", "PanelPay", "Recharge", { kPrivileges } },
        { "PaymentPage", "PanelWebPay", "Recharge", { "buy_p6" }, leavePaymentPage },
        { "GoldExchange", "PanelGoldBuy", nullptr, { raise(MainEvent::BREAK_GOLD) } },
        { "GiftPreview", "PanelShowGifts", "GoldExchange", { "box20" } },

        // Quests and activities
        { "Quests", "PanelTask", nullptr, { unfoldMenu, "menu_12" } },
        { "DailyQuests", "PanelEverydayTask", "Quests", { kDailyTab } },
        { "Calendar", "PanelSign", nullptr, { forgetCheckIns, "menu_30" } },
        { "CalendarRules", "PanelSignState", "Calendar", { kRules } },
        { "CheckIn", "PanelSignInfo", "Calendar", { "day_0" }, kConfirm },
        { "CalendarItem", "PanelSignData", "Calendar", { "day_2" } },
        { "Activities", "PanelActivity", nullptr, { "menu_33" } },
        { "ActivityTiers", "PanelAmassLogin", "Activities", { tapActivity("amass_login"), "tiers" } },
        { "ActivityRanking", "PanelRank", "Activities", { tapActivity("consume_cost"), "ranking" } },
        { "Board", "PanelChess", "Activities", { tapActivity("chess"), "board" } },

        // Letters
        { "Mails", "PanelMail", nullptr, { "menu_32" } },
        { "Mail", "PanelMailInfo", "Mails", { "mail_m3" } },
        { "Chat", "PanelChat", nullptr, { "chat" } },
        { "Reader", "PanelRead", nullptr, { "menu_18" }, "close_btn" },
        { "ReaderDownload", "PanelBookDown", nullptr, { show("PanelBookDown") } },

        // Before the city
        { "Account", "PanelLogin", nullptr, { logOut, kAccountButton } },
        { "Zones", "PanelServiceList", nullptr, { logOut, tapZone } },
        { "Agreement", "PanelWeb", nullptr, { logOut, tapAgreement }, Step("the page", leavePage) },
        { "Intro", "PanelMoive", nullptr, { show("PanelMoive") }, closing("PanelMoive") },
        { "Role", "PanelSelectName", nullptr, { show("PanelSelectName") }, closing("PanelSelectName") },
        { "RoleName", "PanelSelectNameInput", "Role", { "sex0" }, closing("PanelSelectNameInput") },
    };
    return kStops;
}

const std::map<String, const char*>& Tour::passedOver()
{
    // The test of the table looks only at the names; the reasons are for the reader. A panel that
    // becomes a stop must leave this list, or that test fails.
    static const std::map<String, const char*> kReasons {
        { "PanelBottom", "Part of the city." },
        { "PanelCenter", "Part of the city." },
        { "PanelMask", "Part of the city." },
        { "PanelTop", "Part of the city." },
        { "PanelRoleEquip", "Opens with the hero." },
        { "PanelRoleSkin", "Opens with the hero." },
        { "PanelEquipCom", "Opens with the slot." },
        { "PanelWait", "Shows with every request." },
    };
    return kReasons;
}
