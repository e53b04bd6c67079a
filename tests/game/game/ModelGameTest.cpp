/*
 * Checks the game model's rules on plain tables, without a stage. Tables come in through
 * applyConfig or are set on the model directly, and the tests then read the derived lists, names
 * and flags. Zones take two steps: setZones fills the pages and returns the flat list, which the
 * caller stores as zoneConfig. The later tests cover state that changes from call to call, such as
 * waiting requests, hints, the thief and the textures in use, so the order of their calls matters.
 */
#include "game/base/PanelAccess.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/utils/Tools.h"
#include "platform/file/Assets.h"
#include "tests/game/GameTest.h"

namespace {

Value reply(std::initializer_list<Value::Field> tables)
{
    return Value::record({ { "cfg", Value::record(tables) } });
}

// An entry holds the name, the opening date in milliseconds and the status, in that order.
Value zone(double openingMs, int status = 1) { return Value::list({ "灯", Value::date(openingMs), status }); }

// Joins the ids in the order they stand in, so one comparison checks both which entries are there
// and how they are sorted.
String idsOf(const Value& entries)
{
    String ids;
    for (const Value& entry : entries.items())
        ids += (ids.empty() ? "" : " ") + entry["id"].toText();
    return ids;
}

}

// A table in the reply replaces the old one as a whole: one vip row leaves a size of 1, with
// nothing merged. A null table leaves the old object in place, and an unknown key does not make
// the reply fail.
TEST_F(GameTest, configReplacesOnlyTheTablesThatItHolds)
{
    const Value vip = game.cfg_Vip;
    const Value heroes = game.cfg_Avatar;
    EXPECT_TRUE(game.applyConfig(
        reply({ { "vip", Value::record({ { "1", 5 } }) }, { "avatar", nullptr }, { "other", 1 } })));
    EXPECT_EQ(game.cfg_Vip.size(), 1);
    EXPECT_TRUE(game.cfg_Avatar.isSame(heroes));

    EXPECT_TRUE(game.applyConfig(World::sample().configReply()));
    EXPECT_EQ(game.cfgVersion, "1");
    EXPECT_EQ(game.cfg_Vip.size(), vip.size());
}

// Nothing, a text, empty bytes and bytes that do not unpack are all refused. The version has to
// stay at "7" too, or the model would claim tables that it never took in.
TEST_F(GameTest, configOfNoUseChangesNothing)
{
    const Value heroes = game.cfg_Avatar;
    game.cfgVersion = "7";
    for (const Value& cfg : { Value(), Value("text"), Value::bytes(), Value::bytes({ 0x78, 0x9C, 1, 2, 3 }) })
        EXPECT_FALSE(game.applyConfig(Value::record({ { "cfg", cfg }, { "cfg_version", "8" } })));
    EXPECT_EQ(game.cfgVersion, "7");
    EXPECT_TRUE(game.cfg_Avatar.isSame(heroes));
}

TEST_F(GameTest, configSwitchesTestMode)
{
    game.isTest = true;
    // The cases build on each other: 0 keeps whatever mode is set, so it gives true at first and
    // false after -1. Only -1 and 1 switch.
    const std::pair<int, bool> cases[] { { 0, true }, { -1, false }, { 0, false }, { 1, true } };
    for (const auto& [allTest, isTest] : cases) {
        game.applyConfig(reply({ { "system_simple", Value::record({ { "all_test", allTest } }) } }));
        EXPECT_EQ(game.isTest, isTest);
    }
}

TEST_F(GameTest, configPicksTheZoneOfAnOnlinePlayer)
{
    const Value tables
        = reply({ { "zone_config", Value::record({ { "1-01", zone(0) }, { "1-02", zone(0) } }) } });
    user.zone = "mine";
    // Offline, the player's zone is left alone even though the table does not hold it.
    game.applyConfig(tables);
    EXPECT_EQ(user.zone, "mine");
    game.onLine = true;
    game.applyConfig(tables);
    // Online and with nothing stored, the choice falls on 1-02, the higher of two zones with the
    // same date. A stored zone goes before that, as the last step shows.
    EXPECT_EQ(user.zone, "1-02");
    LocalStore::setString(LocalStore::ZONE, "1-01", false);
    game.applyConfig(tables);
    EXPECT_EQ(user.zone, "1-01");
}

TEST_F(GameTest, zonesOpenEightHoursBeforeTheirDate)
{
    // 8 × 3600 × 1000 milliseconds. A date exactly that far ahead is open already, one millisecond
    // more is not.
    constexpr double kAhead = 28'800'000;
    game.cfg_Zone = Value::record({ { "1-01", zone(kNow + kAhead) }, { "1-02", zone(kNow + kAhead + 1) },
        { "1-03", Value::list({ "灯", 5 }) } });
    // 1-03 has a plain number where the date belongs and no status, and is left out as well.
    EXPECT_EQ(idsOf(game.setZones()), "1-01");
}

TEST_F(GameTest, zonesStandInPagesByNumberAndInAListByDate)
{
    game.cfg_Zone = Value::record();
    // The zones are put in backwards, so the expected order can't come from the order of
    // insertion. Zone 5 gets a later date than the others and zone 7 the status 2.
    for (int i = 12; i >= 1; --i)
        game.cfg_Zone.set("1-" + Tools::fillString(i, 2), zone(i == 5 ? 1 : 0, i == 7 ? 2 : 1));
    game.zoneConfig = game.setZones();
    // A page takes ten zones, so twelve make two pages. Date and status have no say here: 5 and 7
    // stand in their usual places.
    ASSERT_EQ(game.zoneList.size(), 2);
    EXPECT_EQ(idsOf(game.zoneList[0]), "1-01 1-02 1-03 1-04 1-05 1-06 1-07 1-08 1-09 1-10");
    EXPECT_EQ(idsOf(game.zoneList[1]), "1-11 1-12");
    // In the flat list the zone with status 2 leads, the later date goes last, and the rest keep
    // the order of their numbers.
    EXPECT_EQ(idsOf(game.zoneConfig), "1-07 1-01 1-02 1-03 1-04 1-06 1-08 1-09 1-10 1-11 1-12 1-05");

    game.cfg_Zone = Value::record({ { "1-07", zone(0) }, { "2-05", zone(0) } });
    game.setZones();
    EXPECT_EQ(game.zoneLength, 2);
    // The part after the dash decides: 05 comes before 07, although the prefixes 2 and 1 run the
    // other way.
    EXPECT_EQ(idsOf(game.zoneList[0]), "2-05 1-07");
}

// A name may be a plain text or a record by language, from which the Chinese one is taken here.
// The first flag puts it into the frame for new zones, the second sets the number before it. For
// 1-02 the number is 2, while s12s-03 gives the 12 between the letters. An unknown or empty id
// gives an empty name.
TEST_F(GameTest, zoneNamesTellTheNumber)
{
    const Value names = Value::record({ { "cn", "暮河" }, { "en", "Dusk River" } });
    game.cfg_Zone
        = Value::record({ { "1-02", Value::list({ names, Value::date(0), 0 }) }, { "s12s-03", zone(0) } });
    game.returnMsg = Value::record({ { "30002", "新 @0" }, { "30003", "@0" }, { "30236", "@0区" } });
    game.zoneConfig = game.setZones();
    const std::pair<String, String> cases[] {
        { game.getZoneNameByNumber("1-02"), "新 暮河" },
        { game.getZoneNameByNumber("1-02", false), "暮河" },
        { game.getZoneNameByNumber("1-02", false, true), "2区   暮河" },
        { game.getZoneNameByNumber("s12s-03", false, true), "12区   灯" },
        { game.getZoneNameByNumber("9-99"), "" },
        { game.getZoneNameByNumber(""), "" },
    };
    for (const auto& [name, expected] : cases)
        EXPECT_EQ(name, expected);
}

TEST_F(GameTest, productsFollowCardsLevelsAndFirstPurchases)
{
    user.attrs = Value::record({ { "pay_first_type", Value::list({ "p2" }) } });
    // Each product is written as its id, then + if its pay is 1 or - if not, then ! if it is hot.
    // Only p2 is in pay_first_type, so it alone among the packs has + and no !.
    String products;
    for (const Value& product : game.getPay().items())
        products += product["id"].toText() + (product["pay"] == 1 ? "+" : "-")
            + (product["ishot"].toBool() ? "! " : " ");
    EXPECT_EQ(products, "mon+! p6-! p5-! p4-! p3-! p2+ p1-! ");
    // The card goes away for either of two reasons: a level that is too low, or the switch
    // is_mon_card at 0, even at level 50.
    user.lv = 0;
    EXPECT_EQ(idsOf(game.getPay()), "p6 p5 p4 p3 p2 p1");
    game.cfg_SystemSimple.set("is_mon_card", 0);
    user.lv = 50;
    EXPECT_EQ(idsOf(game.getPay()), "p6 p5 p4 p3 p2 p1");
    EXPECT_EQ(game.getMoney("6"), 60);
}

TEST_F(GameTest, benefitsShowWhatALevelAdds)
{
    game.returnMsg = Value::record();
    // Each message becomes its last two digits and the value, so a line such as "5:6" tells both
    // which message was used and with what number.
    for (const int id : { 65003, 65004, 65005, 65014, 65025, 65029, 65031, 65035, 65041, 65043 })
        game.returnMsg.set(id, std::to_string(id % 100) + ":@0");
    // A level lists what differs from the level before. At level 2 gold_buy is still 5 and gets no
    // line, while shop_dog is new and horcrux_wash rises from 1 to 2. At level 3 the 0.28 is shown
    // as 28. Levels without a row, here 0 and 4, give an empty text.
    const auto level = [](std::initializer_list<Value::Field> fields) { return Value::record(fields); };
    game.cfg_Vip
        = Value::record({ { "1", level({ { "need_exp", 1 }, { "gold_buy", 5 }, { "horcrux_wash", 1 } }) },
            { "2",
                level({ { "need_exp", 5 }, { "shop_dog", 1 }, { "gold_buy", 5 }, { "horcrux_wash", 2 } }) },
            { "3",
                level({ { "need_exp", 9 }, { "shop_dog", 1 }, { "gold_buy", 6 }, { "energy_buy", 2 },
                    { "hell_double", 4 }, { "grave_standard", 0.28 } }) } });
    const std::pair<int, const char*> cases[] {
        { 0, "" },
        { 1, "5:5\n" },
        { 2, "25:1\n3:2\n" },
        { 3, "4:2\n5:6\n35:4\n43:28\n" },
        { 4, "" },
    };
    for (const auto& [lv, info] : cases)
        EXPECT_EQ(game.getVipInfo(lv, false), info) << lv;
    // Without the second argument, further lines come before the ones that the table gives.
    EXPECT_EQ(game.getVipInfo(1), "41:8\n5:5\n");
    EXPECT_EQ(game.getVipInfo(3), "31:90\n29:2\n4:2\n5:6\n35:4\n43:28\n");
}

TEST_F(GameTest, cityHintsComeWithTheirLevelAndAreKept)
{
    game.cfg_SystemSimple.set("unlock",
        Value::record({ { "2", Value::list({ 3, 1, 61002, 1 }) }, { "3", Value::list({ 5, 1, 61003, 1 }) },
            { "4", Value::list({ 9, 1, 61004, 0 }) }, { "5", Value::list({ 1, 1, 61005, 1 }) } }));
    game.checkSceneGuide(false);
    // Entry 4 has 0 in its last place and entry 5 asks for level 1; neither becomes a hint.
    EXPECT_EQ(idsOf(game.sceneGuide), "2 3");
    user.lv = 4;
    // Level 4 has reached the 3 of hint 2 but not the 5 of hint 3, so one tag is set.
    game.checkSceneGuide(true);
    EXPECT_TRUE(game.getSceneGuide(2)["tag"].toBool());
    EXPECT_FALSE(game.getSceneGuide(3)["tag"].toBool());
    game.setSceneGuide("2");
    // Taking the same hint away twice must not take another one with it.
    game.setSceneGuide("2");
    EXPECT_EQ(idsOf(game.getSceneGuides()), "3");
}

TEST_F(GameTest, thiefComesAfterItsTimeAndIsKeptOverALogout)
{
    const Value thief = Value::record({ { "num", 0 }, { "t", Value::date(kNow + 5000) } });
    user.attrs = Value::record({ { "thief", thief } });
    game.getLocalSneak();
    game.checkSneak();
    // The time is now less the thief's: five seconds too early gives -5000, and once the time has
    // passed it is 0.
    EXPECT_EQ(game.sneakTime, -5000);
    // The handle shares its record with user.attrs, so the model sees this change.
    thief.set("t", Value::date(kNow - 5000));
    game.checkSneak();
    EXPECT_EQ(game.sneakTime, 0);
    game.sneakPoint = { 3, 4 };
    game.setLocalSneak();
    EXPECT_FALSE(game.sneakPoint);
    // The point is already empty by now, and saving that would overwrite the one stored by the
    // first logout.
    game.setLocalSneak(); // A second logout, before the city was entered.
    // Reads the store back as a new login would, before the thief is restored from it.
    game.localThief = LocalStore::getObject(LocalStore::THIEF);
    game.getLocalSneak();
    EXPECT_EQ(game.sneakPoint, (Point { 3, 4 }));
    EXPECT_EQ(game.sneakTime, 0);
    thief.set("num", 3);
    game.checkSneak();
    EXPECT_EQ(game.sneakTime, -1);
    game.setLocalSneak(true);
    EXPECT_TRUE(LocalStore::getObject(LocalStore::THIEF).isNone());
}

TEST_F(GameTest, busyPanelShowsWhileAnythingWaits)
{
    // Stands in for the real panels with a single flag, whatever name is asked for.
    struct Panels final : PanelAccess {
        bool isPanelOpen(std::string_view) const override { return isOpen; }
        void openPanel(std::string_view, const Value&) override { isOpen = true; }
        void closePanel(std::string_view) override { isOpen = false; }
        bool isOpen = false;
    } panels;
    const auto before = std::exchange(PanelAccess::current, &panels);
    int updates = 0;
    const BusListener count([&](const Value&) { ++updates; });
    DispatchManager::instance().registerListener(MainEvent::UPDATE_WAIT, count);

    game.addWait("a");
    // A name waits once, however often it is added. A single deleteWait("a") is therefore enough
    // later on.
    game.addWait("a");
    // The first wait opens the panel; an update is sent when another name joins while it is open.
    EXPECT_EQ(updates, 0);
    game.addWait("b");
    EXPECT_EQ(updates, 1);
    game.deleteWait("a");
    EXPECT_TRUE(panels.isOpen);
    game.deleteWait("b");
    EXPECT_FALSE(panels.isOpen);

    // The listener and the panels live on this stack frame, so both have to be taken out of the
    // shared places before it ends.
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_WAIT, count);
    PanelAccess::current = before;
}

TEST_F(GameTest, keepsTheEightTexturesUsedLast)
{
    game.bitmaps = { "a", "b", "c", "d", "e", "f", "g", "h", "i", "j" };
    game.clearBitmap();
    // Before there is an asset manager nothing is dropped, and all ten names stay.
    EXPECT_EQ(game.bitmaps.size(), 10u);
    game.assetManager = make<AssetManager>();
    // Using a texture moves it to the front, so the ones to drop are found at the end.
    game.checkBitmapIndex("j");
    // With false nine names remain and "i" is the one that goes. The plain call cuts to eight, so
    // "h" goes too and "g" is last.
    game.clearBitmap(false);
    EXPECT_EQ(game.bitmaps, (std::vector<String> { "j", "a", "b", "c", "d", "e", "f", "g", "h" }));
    game.clearBitmap();
    EXPECT_EQ(game.bitmaps.back(), "g");
}
