#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/BusListeners.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Bar.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/PanelHorcrux.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "standin/Battle.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr int kLackingMaterials = 20255;

class CompanionJourney : public Journey {
protected:
    // Returned by value, so a snapshot taken before a change keeps the old numbers for the
    // comparison afterwards.
    static Attributes leaderStats() { return userModel().getLeader()->attributes; }

    void enterByMenu(const char* entry)
    {
        tapName("menu");
        app.run(0.3);
        tapName(entry);
    }
    void goHome()
    {
        app.tap(Point { 53, usualHeight() - 57 });
        app.run(0.6);
    }
    void confirm()
    {
        app.run(0.3);
        tap(kConfirm);
    }
    size_t calls(const char* method) const { return server.received(method).size(); }
    // Fights the last stage of the first chapter; gives the stats with which the leader entered.
    Attributes leaderInBattle()
    {
        model<ModelPVE>().pveFrom = ModelPVE::FROM_DROP;
        const String stage = gameModel().cfg_Battle["B01"]["combat"][7].toText();
        open("PanelPVECombat", model<ModelPVE>().getCombatInfoByID(stage, 0));
        tapName("start");
        EXPECT_TRUE(waitForFight());
        Attributes stats;
        // The stats are copied before the fight is played to its end, while its units are still at
        // hand. If A900 were not among them, the result would keep its default values.
        for (const auto& unit : CommandFight::instance->init1List)
            if (unit->id() == "A900")
                stats = unit->initAttrs;
        fightToEnd(Outcome::Victory);
        app.run(5);
        return stats;
    }
    void leaveBattle()
    {
        // Takes down what leaderInBattle leaves open, starting with the alert, so that the next
        // panel or fight begins from a clear screen.
        closePanel("PanelRandomShopAlert");
        tapName("return");
        closePanel("PanelPVECombat");
        app.run(0.5);
    }
};

class DragonJourney : public CompanionJourney {
protected:
    // Reads the client's record and not the server's, so it shows what a reply has actually
    // brought back.
    static Value slot(int index) { return userModel().attrs["dragon"]["D01"][index]; }
};

class RelicJourney : public CompanionJourney {
protected:
    // The value refers to the stored state rather than to a copy: later journeys write through it,
    // as in lamp().set("lv", 4).
    static Value lamp() { return ModelHorcrux::stateOf("H01"); }
};

TEST_F(DragonJourney, feedsAndUnlocksSlots)
{
    startGrown();
    enterByMenu("menu_13");
    see("dragon");
    tapName("slot0");
    // Nothing has been chosen yet, so the button answers with a toast instead of a request.
    tapName("act");
    EXPECT_EQ(lastToast(), text(20640));

    // A held tile gives its second unit after a second, and one more when it is let go.
    app.touch(0, TouchPhase::Began, middleOfName(app, "foodI4401"));
    app.run(1.05);
    app.touch(0, TouchPhase::Ended, middleOfName(app, "foodI4401"));
    app.run(0.3);
    // Two units from holding and one from letting go make 3 of the 40. The tap on "less" takes one
    // back, which gives the 2/40 further down and the 38 left after feeding.
    EXPECT_TRUE(showsText(app, "3/40"));
    tapName("lessI4401");
    for (int i = 0; i < 3; ++i)
        tapName("foodI4403");
    EXPECT_EQ(lastToast(), text(20642));
    app.run(2);
    see("preview");
    const int gold = userModel().gold, fee = model<ModelDragon>().getPayMoney();
    server.refuse("user.dragon_feed", { kLackingMaterials });
    tapName("act");
    see("question");
    confirm();
    // The first confirmation answers the question and sends the request, the second closes the
    // message of the refusal. The chosen food must survive this, so that the next tap can send it
    // again.
    confirm();
    EXPECT_TRUE(showsText(app, "2/40"));
    tapName("act");
    confirm();
    see("fed");
    EXPECT_EQ(slot(0)["lv"], 4);
    EXPECT_EQ(userModel().gold, gold - fee);
    EXPECT_TRUE(showsText(app, "38"));
    EXPECT_FALSE(app.findName("foodI4403"));

    tapName("slot2");
    app.run(1.5);
    see("locked");
    const int coins = userModel().coin;
    tapName("act");
    const String question = alertText();
    confirm();
    see("unlocking");
    // The price is derived from the coins that are gone, and must be the sum that the question
    // named. The question was read before it was confirmed, since it is closed by then.
    EXPECT_EQ(question, msg(30233, { coins - userModel().coin }));
    EXPECT_EQ(slot(2)["is_unlock"], 1);
    tapName("slot1");
    // A tap on another slot has no effect while the unlocking is still being shown, so slot 2
    // stays selected; after the wait slot 1 can be chosen.
    EXPECT_EQ(model<ModelDragon>().preListIndex, 2);
    app.run(2.5);
    // Holding a slot opens its description, and letting go still selects it, as the index checked
    // below shows.
    app.touch(0, TouchPhase::Began, middleOfName(app, "slot1"));
    app.run(0.8);
    EXPECT_TRUE(isOpen("PanelDescription"));
    see("described");
    app.touch(0, TouchPhase::Ended, middleOfName(app, "slot1"));
    app.run(0.3);
    EXPECT_EQ(model<ModelDragon>().preListIndex, 1);

    tapName("D04");
    see("unknown");
    confirm();
    tapName("D03");
    tapName("slot1");
    tapName("act");
    EXPECT_TRUE(showsText(app, text(20641)));
    confirm();
    see("third");
    goHome();
    EXPECT_TRUE(isInCity());
}

TEST_F(DragonJourney, raisesAFullBarWithoutFoodAndStoresLateRepliesWhereTheyBelong)
{
    startGrown([](Player& player) {
        // Level 1 needs 80, so this bar is full from the start.
        player.attrs()["dragon"]["D01"][0].set("exp", 80);
        // A deep copy is needed: if D04 shared its slots with D02, unlocking one would unlock the
        // other, and the check at the end could not tell them apart.
        player.attrs()["dragon"].set("D04", player.attrs()["dragon"]["D02"].copyValues());
        // Paying the whole count of each food leaves none of them, so only the stored experience
        // can raise the level.
        for (const char* food : { "I4401", "I4402", "I4403" })
            player.pay(food, player.count(food));
    });
    gameModel().cfg_Dragon["D01"]["attr"][1].set("lhp", json(R"({"ap1": 10})"));
    open("PanelDragon");
    EXPECT_TRUE(showsText(app, msg(30239, { "30%" }) + text(20241) + msg(20532, { 12 })));
    tapName("slot0");
    see("no-food");
    tapName("act");
    // The stored 80 pays for level 2 without food. The second tap has neither experience nor food
    // to use and ends in a toast.
    EXPECT_EQ(slot(0)["lv"], 2);
    tapName("act");
    EXPECT_EQ(lastToast(), text(20646));

    tapName("D04");
    tapName("slot0");
    // Asks for D02 while slot 0 of D04 is on screen, as if the user had moved on before the reply
    // came. The reply must unlock D02 and leave both D04 and the shown slot locked.
    announce(MainEvent::DRAGON_OPEN, json(R"({"did": "D02", "index": 0})"));
    app.run(1);
    EXPECT_EQ(userModel().attrs["dragon"]["D02"][0]["is_unlock"], 1);
    EXPECT_EQ(userModel().attrs["dragon"]["D04"][0]["is_unlock"], 0);
    EXPECT_EQ(model<ModelDragon>().SkillInfoObject["is_unlock"], 0);
    see("giant");
}

TEST_F(DragonJourney, aHeldTileGivesEverFasterAndOneRequestCarriesAll)
{
    startGrown();
    open("PanelDragon");
    tapName("slot0");
    app.touch(0, TouchPhase::Began, middleOfName(app, "foodI4401"));
    double held = 0;
    // Pairs of time since the touch began and units given by then. The pace grows: one unit comes
    // between 0.8 and 1.1 seconds, but eight between 1.1 and 2.01.
    for (const auto& [seconds, units] : { std::pair(0.55, 0), { 0.8, 1 }, { 1.1, 2 }, { 2.01, 10 } }) {
        // The exchange returns the previous mark and stores the new one, so the app runs only the
        // difference: 0.55, 0.25, 0.3 and 0.91 seconds.
        app.run(seconds - std::exchange(held, seconds));
        EXPECT_EQ(model<ModelDragon>().stuffNum, units) << seconds;
    }
    app.touch(0, TouchPhase::Ended, middleOfName(app, "foodI4401")); // One more.
    tapName("act");
    confirm();
    ASSERT_EQ(calls("user.dragon_feed"), 1u);
    // The 10 units of the held tile and the one of its release arrive as a single amount.
    EXPECT_EQ(server.received("user.dragon_feed")[0]["params"]["items"]["I4401"], 11);
}

TEST_F(DragonJourney, theBarAgreesWithItsText)
{
    // With 60 of the 80 that level 1 needs, the bar stands at 60 / 80 = 0.75, which is the value
    // checked at the end; one I4401 brings the missing 20.
    startGrown([](Player& player) { player.attrs()["dragon"]["D01"][0].set("exp", 60); });
    open("PanelDragon");
    tapName("slot0");
    // Takes the last bar that is found, so a bar added behind it in the panel would be measured in
    // its place.
    const auto fill = [this] { return app.findAll<C_Bar>().back()->shownPercent(); };
    tapName("foodI4401"); // Just what the level lacks.
    app.run(1);
    see("level-reached");
    EXPECT_EQ(model<ModelDragon>().addLv, 1);
    // 60 + 20 reaches the level exactly with nothing left over, so the bar shows the empty start
    // of the next level and not a full one.
    EXPECT_NEAR(fill(), 0, 0.01);
    tapName("lessI4401");
    app.run(1);
    EXPECT_NEAR(fill(), 0.75, 0.01);
}

TEST_F(DragonJourney, joinsAfterItsStageAndStrengthensHeroesOnceFed)
{
    // The player starts without dragons, so both snapshots below are free of their bonuses and D01
    // has to be won first.
    startGrown([](Player& player) { player.attrs().set("dragon", Value::record()); });
    gameModel().cfg_Dragon["D01"].set("add_index", gameModel().cfg_Avatar["A900"]["tl"][1]);
    const Attributes before = leaderStats(), inBattle = leaderInBattle();
    EXPECT_TRUE(isOpen("PanelRandomShopAlert"));
    see("joined");
    leaveBattle();

    open("PanelDragon");
    tapName("slot0");
    tapName("act");
    confirm();
    app.run(2.5);
    // Unlocking the slot alone gives 12. Feeding raises that to 14 in all, not by another 14, and
    // the battle at the end must show the same 14 over its own earlier value.
    EXPECT_EQ(leaderStats().ap1, before.ap1 + 12);
    tapName("foodI4402");
    tapName("act");
    confirm();
    EXPECT_EQ(leaderStats().ap1, before.ap1 + 14);
    closePanel("PanelDragon");
    EXPECT_EQ(leaderInBattle().ap1, inBattle.ap1 + 14);
}

TEST_F(RelicJourney, raisesARelicForEveryHero)
{
    startGrown();
    // Panel and battle stats are kept apart because they need not be equal; each is later compared
    // with its own earlier value.
    const Attributes before = leaderStats(), inBattle = leaderInBattle();
    leaveBattle();
    enterByMenu("menu_14");
    see("relics");
    app.touch(0, TouchPhase::Began, middleOfName(app, "total"));
    app.run(0.4);
    see("total");
    app.touch(0, TouchPhase::Ended, middleOfName(app, "total"));
    app.run(0.2);
    EXPECT_FALSE(isOpen("PanelDescription"));
    tap("河泪");
    EXPECT_EQ(lastToast(), msg(22510, { "河泪", 50 }));
    app.run(2);

    tapName("levelup");
    tapName("previous");
    see("by-hand");
    // The previous relic has no automatic attempts, so the button is missing there; "next" leads
    // back to H01, whose luck is checked below.
    EXPECT_FALSE(app.findName("auto"));
    tapName("next");
    tapName("attempt");
    EXPECT_GT(lamp()["lv_luck"].toInt(), 0);
    see("luck");
    tapName("auto");
    tapName("next");
    // Changing the relic is refused while the automatic attempts run, so they go on for the relic
    // they were started for.
    EXPECT_EQ(lastToast(), text(22558));
    see("automatic");
    ASSERT_TRUE(app.runUntil([] { return lamp()["lv"] == 3; }));
    // Reaching the level closes the pop-up for the celebration, and during that time the tap on
    // "wash" only brings a toast.
    EXPECT_FALSE(isOpen("PanelHorcruxLevelup"));
    tapName("wash");
    see("celebration");
    EXPECT_EQ(lastToast(), text(22550));
    const size_t attempts = calls("user.horcrux_level_up");
    app.run(4);
    EXPECT_TRUE(isOpen("PanelHorcruxLevelup"));
    // The pop-up has come back by itself, but the automatic attempts have not gone on: the count
    // is the same as at the moment the level was reached.
    EXPECT_EQ(calls("user.horcrux_level_up"), attempts);

    // Only the client's copy of the level is lowered, so it is the client that must hold the
    // request back. The number of calls therefore stays the same, both by hand and with "auto".
    userModel().lv = 23;
    tapName("attempt");
    EXPECT_EQ(lastToast(), msg(22529, { 24 }));
    tapName("auto");
    app.run(1);
    EXPECT_TRUE(isShown(app.findName("auto"))) << "It ends by itself.";
    EXPECT_EQ(calls("user.horcrux_level_up"), attempts);
    server.withPlayer([](Player& player) {
        EXPECT_GT(player.attrs()["everyday_task"]["horcrux_exp"][0].toInt(), 0) << "The quest of the day.";
    });
    userModel().lv = 45;
    closePanel("PanelHorcruxLevelup");
    goHome();
    EXPECT_TRUE(isInCity());
    EXPECT_EQ(leaderStats().hp0, before.hp0 + 40);
    EXPECT_EQ(leaderInBattle().hp0, inBattle.hp0 + 40);
}

TEST_F(RelicJourney, showsTheEmblemOfItsLevelAfterSeveralAtOnce)
{
    startGrown([](Player& player) { player.attrs()["horcrux"]["H01"].set("lv", 2); });
    open("PanelHorcrux");
    // Looks through the skeletons on screen for one whose id starts with "relic", and gives an
    // empty text when there is none.
    const auto emblem = [this] {
        for (const auto& effect : app.findAll<SkeletonSprite>())
            if (const String id = effect->attrs["id"].toText(); id.starts_with("relic"))
                return id;
        return String();
    };
    ASSERT_EQ(emblem(), "relic1");
    // The level jumps from 2 to 4 with no drawing at 3, so updateEffect has to work from the level
    // itself and not from the step before.
    lamp().set("lv", 4);
    refCast<PanelHorcrux>(ViewManager::instance().checkExisit("PanelHorcrux"))->updateEffect();
    EXPECT_EQ(emblem(), "relic2");
}

TEST_F(RelicJourney, washesSavesAndRejects)
{
    startGrown([](Player& player) {
        // The values are chosen to meet both limits: 390 + 15 is cut to 400, and 10 - 20 is raised
        // to 0. The panel still shows the full changes of +15 and -20 next to them.
        player.attrs()["horcrux"].set("H01", json(R"({"lv": 7, "lv_luck": 0,
            "wash_add": {"hp0": 390, "hp1": 10, "dp0": 20}, "wash_save": {"hp0": 15, "hp1": -20}})"));
    });
    open("PanelHorcrux");
    see("washed");
    tapName("wash");
    see("pending");
    EXPECT_TRUE(showsText(app, "400(+15)") && showsText(app, "0(-20)"));
    EXPECT_FALSE(showsText(app, msg(22533, { 2 })));
    tapName("save");
    app.run(0.5);
    EXPECT_EQ(lamp()["wash_add"]["hp0"], 400);
    // Saving must reach both the relic panel and the pop-up over it, which also marks the value as
    // full.
    EXPECT_THAT(textsOn(app, "PanelHorcrux"), testing::Contains(testing::HasSubstr("+400")));
    EXPECT_THAT(textsOn(app, "PanelHorcruxWash"), testing::Contains(testing::HasSubstr("400（已满）")));
    EXPECT_FALSE(app.findName("vip_roll"));
    // A roll costs two of these items, so one is too few and no request may be sent; with 60 the
    // roll leaves 58.
    userModel().setBagItem("I4609", 1);
    tapName("roll");
    EXPECT_EQ(lastToast(), msg(22541, { 2 }));
    EXPECT_EQ(calls("user.horcrux_wash"), 0u);
    userModel().setBagItem("I4609", 60);
    tapName("roll");
    EXPECT_TRUE(showsText(app, msg(22519, { 58 })));
    tapName("reject");
    // Still the 0 that was saved before the roll: rejecting throws away only the pending values.
    EXPECT_EQ(lamp()["wash_add"]["hp1"], 0);

    userModel().vip_Lv = 7;
    tapName("next");
    see("vip-locked");
    tapName("vip_roll");
    EXPECT_EQ(lastToast(), msg(22539, { 10 }));
    // No level grants the VIP roll any longer, as it takes a 2 in the row of the user's level, set
    // for level 7 further down. The pop-up is opened again before the tap, which must send
    // nothing.
    for (const auto& [level, row] : gameModel().cfg_Vip.entries())
        row.set("horcrux_wash", 1);
    closePanel("PanelHorcruxWash");
    tapName("wash");
    tapName("vip_roll");
    EXPECT_EQ(calls("user.horcrux_wash_vip"), 0u);

    // The client stays at level 7 and gets the right through its table row, while the server's
    // player is given level 10, the one that the toast above asked for.
    server.withPlayer([](Player& player) { player.record().set("vip_lv", 10); });
    gameModel().cfg_Vip[7].set("horcrux_wash", 2);
    closePanel("PanelHorcruxWash");
    tapName("wash");
    const int coin = userModel().coin;
    tapName("vip_roll");
    EXPECT_EQ(userModel().coin, coin - 20);
    // "next" had moved on to H11, and closing and opening the pop-up must keep that choice.
    EXPECT_EQ(server.received("user.horcrux_wash_vip").at(0)["params"]["hid"], "H11");

    // Now hp0 at 400, hp1 at 20 and dp0 at 20 have all reached their limits for level 7, so a roll
    // could gain nothing and is refused with a toast.
    lamp()["wash_add"].set("hp1", 20);
    tapName("previous");
    tapName("roll");
    EXPECT_EQ(lastToast(), text(22557));
    ModelHorcrux::setState("H01", json(R"({"lv": 10, "wash_add": {"hp0": 999, "hp1": 99, "dp0": 99}})"));
    // Going to the neighbour and back makes the pop-up take up the state that was just set behind
    // its back.
    tapName("next");
    tapName("previous");
    tapName("roll");
    EXPECT_EQ(lastToast(), text(22556));
}

TEST_F(RelicJourney, storesALateReplyUnderTheRelicThatWasAskedAbout)
{
    startGrown();
    open("PanelHorcrux");
    tapName("levelup");
    tapName("next");
    BusListeners listeners;
    bool isWashTold = false;
    listeners.add(MainEvent::HORCRUX_WASH_CHANGE, [&](const Value&) { isWashTold = true; });
    const auto pop = ViewManager::instance().checkExisit("PanelHorcruxLevelup");
    // Sends the request for H01 while the pop-up already shows H11. The luck in the reply must go
    // to H01, leave H11 untouched and not be announced as a wash.
    pop->command()->viewDispatch("HORCRUX_LEVEL_UP", gameModel().getHorcrux("H01"));
    app.run(1);
    EXPECT_FALSE(isWashTold);
    EXPECT_GT(lamp()["lv_luck"].toInt(), 0);
    EXPECT_EQ(ModelHorcrux::levelOf("H11"), 1);
    EXPECT_EQ(ModelHorcrux::stateOf("H11")["lv_luck"], 0);
}

TEST_F(RelicJourney, neverLeavesATutorialHeld)
{
    startGrown();
    // The nine steps are more than the journey uses, so the tutorial does not end early and its
    // waiting state can be checked throughout.
    const Value steps = Value::list();
    while (steps.size() < 9)
        steps.push(json(R"({"mask": {"x": 320, "y": 480, "w": 640, "h": 960}})")); // Every control.
    gameModel().cfg_Guide.set("HORCRUX", Value::list({ steps }));
    ModelGuide& tutorial = model<ModelGuide>();
    tutorial.guide = tutorial.newGuide("HORCRUX");
    open("PanelHorcrux");
    tapName("levelup");
    EXPECT_EQ(tutorial.guide->step, 2);

    tapName("attempt"); // Only luck.
    EXPECT_EQ(lamp()["lv"], 2);
    // An attempt that brings no new level has no celebration to wait for, so the tutorial must not
    // stay held; the same goes for the refused attempt below.
    EXPECT_FALSE(tutorial.isWaiting());
    server.refuse("user.horcrux_level_up", { kLackingMaterials });
    tapName("attempt");
    EXPECT_FALSE(tutorial.isWaiting());
    confirm();

    // The luck is raised on the server, since that is where an attempt is decided; this one
    // succeeds.
    server.withPlayer([](Player& player) { player.attrs()["horcrux"]["H01"].set("lv_luck", 999); });
    systemConstant("hor").set("lv_limit", 3); // No pop-up follows the celebration.
    tapName("attempt");
    // Success holds the tutorial while the celebration plays. It must be released afterwards even
    // though the pop-up, which would return below the limit, stays closed at level 3.
    EXPECT_TRUE(tutorial.isWaiting());
    app.run(2);
    EXPECT_FALSE(isOpen("PanelHorcruxLevelup"));
    EXPECT_FALSE(tutorial.isWaiting());
}

// In the arena, the tower and the mines it is the server that describes both sides.
TEST_F(CompanionJourney, theServersBattlesUseTheStatsThatHeroesShow)
{
    // Each dragon, relic and artifact of the tables gets a record, so that a bonus counted on one
    // side only shows up as a difference.
    startGrown([](Player& player) {
        for (const String& id : player.tables()["dragon"].keys())
            player.attrs()["dragon"].set(id, json(R"([{"lv": 4, "is_unlock": 1}, {"lv": 2, "is_unlock": 1},
                {"lv": 3, "is_unlock": 1}, {"lv": 4, "is_unlock": 0}])"));
        for (const String& id : player.tables()["horcrux"].keys())
            player.attrs()["horcrux"].set(id, json(R"({"lv": 5, "wash_add": {"hp0": 9999, "ap0": 7}})"));
        for (const String& id : player.tables()["god"].keys())
            player.attrs()["god"].set(id, 3);
    });
    const Value heroes = Value::list();
    for (const String& id : userModel().avatars.keys())
        heroes.push(id);
    const Value rivals = json(R"([{"id": "A003", "lv": 30, "star": 2, "rank": 4}, {"id": "W003", "lv": 9}])");
    Value line;
    server.withPlayer([&](Player& player) {
        // The battle description is a temporary result; the line is copied out of it for the
        // comparison after the server's player is let go.
        line = describeBattle(
            player, ModelPVE::PVP, "M10", Value::list({ heroes }), rivals, 1)["scene"][0]["line"][0]
                   .copyValues();
    });
    const auto expectSame = [](const Value& described, const WarriorData& shown) {
        for (const auto& [name, stat] : Attributes::stats()) {
            // Stats that the description leaves out are skipped, as are names ending in "pp". The
            // check on hp0 below keeps an empty description from passing unnoticed.
            if (described.has(name) && !name.ends_with("pp")) {
                EXPECT_EQ(described[name].toNumber(), shown.attributes.*stat) << shown.id << " " << name;
            }
        }
        EXPECT_GT(described["hp0"].toInt(), 0);
    };
    for (const auto& [seat, id] : heroes.entries())
        expectSame(line["team1"][seat], *userModel().getAvatarById(id.toText()));
    // Rivals are not looked up among the user's heroes but built straight from the same records
    // that the server was given.
    for (const auto& [seat, rival] : rivals.entries())
        expectSame(line["team2"][seat], *make<WarriorData>(rival));
}

// Talents that relics give, and stats under a condition, reach no battle; nor does a share of nothing.
TEST_F(CompanionJourney, noBonusOfTheTablesIsEmpty)
{
    startGrown();
    // A stat counts as felt when Attributes knows its name and the name does not start with 'p'.
    const auto expectFelt = [](const Value& stats) {
        for (const String& stat : stats.keys())
            EXPECT_TRUE(Attributes::statOf(stat) && !stat.starts_with('p')) << stat;
    };
    for (const auto& [id, row] : gameModel().cfg_Horcrux.entries())
        expectFelt(row["attrs"]);
    for (const auto& [id, row] : gameModel().cfg_Dragon.entries())
        for (const Value& stats : row["attr"].items())
            expectFelt(stats);
    for (const String& hero : gameModel().cfg_Avatar.keys()) {
        const Value record = Value::record({ { "id", hero }, { "lv", 20 }, { "star", 3 } });
        for (const Value& artifact : gameModel().cfg_Avatar[hero]["gods"].items()) {
            // Replaces the whole artifact record, so the power measured next comes from this one
            // artifact at level 0 and not from one set in an earlier round.
            userModel().attrs.set("god", Value::record({ { artifact.textView(), 0 } }));
            EXPECT_GT(make<AvatarData>(record)->godAttrs.getPower(), 0) << hero << " " << artifact.toText();
        }
    }
}

TEST_F(CompanionJourney, standsSpoiledRecords)
{
    startGrown();
    // In turn: a number in place of a record, an empty record, wrong types, and values at both
    // ends of a 32-bit integer with 1e300 far beyond them.
    for (const char* spoiled :
        { "7", "{}", R"({"lv": "x", "exp": [], "is_unlock": 1, "wash_save": 3})",
            R"({"lv": -2147483648, "exp": -1e300, "is_unlock": 1, "lv_luck": -1e300, "wash_add": {"hp0": -1e300}})",
            R"({"lv": 2147483647, "exp": 1e300, "is_unlock": 1, "lv_luck": 1e300, "wash_save": {"hp0": 1e300}})" }) {
        SCOPED_TRACE(spoiled);
        server.changeReplies([spoiled](const String& method, const Value& data) {
            const Value relics = Value::record({ { "H01", json(spoiled) } });
            data.set("dragon", json(spoiled));
            // Replies to a wash carry the relics by id, other replies a single relic, so the
            // spoiled record is put where the client looks for it.
            data.set("horcrux", method.ends_with("wash") ? relics : json(spoiled));
            return data;
        });
        // Goes through app.tapName, whose result tells whether the button was there, because
        // spoiled data may remove one without this being a failure. Then it confirms as many
        // messages as have come up.
        const auto tapAll = [this](std::initializer_list<const char*> names) {
            for (const char* name : names)
                if (app.tapName(name))
                    app.run(0.6);
            while (app.tapText(text(kConfirm)))
                app.run(0.8);
        };
        // The server's own records are put right for each round, so that its requests are accepted
        // and the spoiling happens only in the replies.
        server.withPlayer([](Player& player) {
            player.attrs()["dragon"]["D01"].set(0, json(R"({"lv": 1, "exp": 0, "is_unlock": 1})"));
            player.attrs()["horcrux"]["H01"].set("wash_save", Value::record());
        });
        open("PanelDragon");
        tapName("slot0");
        announce(MainEvent::DRAGON_FEED, json(R"({"did": "D01", "index": 0, "items": {"I4401": 1}})"));
        app.run(1);
        tapAll({ "foodI4402", "lessI4402", "act" });
        open("PanelHorcrux");
        for (const auto& [pop, button] :
            { std::pair("PanelHorcruxLevelup", "attempt"), { "PanelHorcruxWash", "roll" } }) {
            // The previous reply may have left a spoiled relic on the client, so each pop-up
            // starts from a valid one at level 2.
            ModelHorcrux::setState("H01", json(R"({"lv": 2})"));
            open(pop, gameModel().getHorcrux("H01"));
            tapAll({ button, button });
            app.run(1.5);
            closePanel(pop);
        }
        EXPECT_FALSE(model<ModelHorcrux>().isEffecting || model<ModelDragon>().lockMC);
        // The result is not checked: the call makes the stats go through the spoiled records once
        // more.
        userModel().getPowerAll();
    }
    // At least as many requests as there are spoiled texts, which shows that the taps did reach
    // the server.
    EXPECT_GE(calls("user.horcrux_wash"), 5u);
    EXPECT_GE(calls("user.horcrux_level_up"), 5u);
}

}
