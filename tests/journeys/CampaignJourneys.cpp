/*
 * Plays the campaign screens through taps and drags and compares what the client shows with its
 * models and, where payment counts, with the server's player. Each test begins with startGrown,
 * whose function argument alters the player to bring about the state wanted, then opens a map,
 * stage or dungeon. Fights run through fightAndReturn, and the checks after it rely on the earlier
 * screens being back. The pve() model carries the chosen stage and mode from one screen to the
 * next, so the order of taps matters throughout.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/compose/ItemDetail.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/ui/List.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

// Ids of texts: tap and waitFor find a control by them, text and msg turn them into the words a
// toast or question is compared with.
constexpr int kClose = 20081, kElite = 20110, kSweep = 20173;
constexpr int kStart = 21028, kNoTries = 10059, kNoMoreEnergy = 21542, kNoRuns = 20813;
constexpr int kReset = 20571, kResetOffer = 30216, kTicketOffer = 30219, kClaimed = 20908;
constexpr int kMakeAndWear = 20191, kBack = 20019, kCoins = 20103;

class CampaignJourney : public Journey {
protected:
    static ModelPVE& pve() { return model<ModelPVE>(); }

    void openMap()
    {
        open("PanelPVE",
            Value::record({ { "pve_select_from", ModelPVE::FROM_PVE }, { "pve_select_type", 0 } }));
    }
    // Opens a stage's card without the map. FROM_DROP is set first, so that the panel finds it
    // when it opens.
    void openStage(const char* id, int mode)
    {
        pve().pveFrom = ModelPVE::FROM_DROP;
        open("PanelPVECombat", pve().getCombatInfoByID(id, mode));
    }
    // The point (46, 46) inside the named node, in global coordinates for app.tap and app.drag. A
    // missing node fails the test but does not stop it: the gesture then goes to the default
    // Point.
    Point middleOf(const String& name)
    {
        const Node* const node = app.findName(name);
        EXPECT_TRUE(node) << name;
        return node ? node->toGlobal({ 46, 46 }) : Point {};
    }
    void tapTenFold() { tap(*app.findAll<C_CheckBox>().at(0)->childAt(0)); }
    // Until the screens of before are back.
    void fightAndReturn(Outcome outcome = Outcome::AsItComes)
    {
        fightToEnd(outcome);
        app.run(5);
        // These two panels are closed first, so that neither lies over "return" when it is tapped.
        for (const char* notice : { "PanelRoleLvUp", "PanelRandomShopAlert" })
            closePanel(notice);
        tapName("return");
    }
    // Taps the first icon that holds this hero's AvatarData and has an owner. Icons with other
    // data, such as items, fail the cast and are passed over; if none fits, the test fails here
    // and goes on.
    void tapTile(const String& heroId)
    {
        for (const auto& tile : app.findAll<ItemIcon>())
            if (const auto hero = tile->data().as<AvatarData>(); hero && tile->owner() && hero->id == heroId)
                return tap(*tile);
        ADD_FAILURE() << "no tile of " << heroId;
    }
};

}

TEST_F(CampaignJourney, mapStageAndFormation)
{
    startGrown();
    openMap();
    see("map-end");
    app.drag({ 60, 760 }, { 600, 760 });
    app.drag({ 60, 760 }, { 300, 760 });
    see("map-dragged");
    tap(kElite);
    see("map-elite");
    tapName("B02");
    EXPECT_EQ(pve().combatId, "C1013");
    see("elite-stage");
    tapName("formation");
    see("formation");

    // Row 1 of the formation, copied as two texts before anything moves. With X and Y there, the
    // drag gives "Y,X", the tap on Y's seat leaves "X", and Y's tile adds it at the end: "X,Y",
    // the order of the start.
    const Value before = userModel().getEmbattleId();
    const String reserve = before[1][0].toText(), other = before[1][1].toText();
    app.drag(middleOf("seat " + reserve), middleOf("seat " + other));
    app.run(0.5);
    EXPECT_EQ(userModel().getEmbattleId()[1].toText(), other + "," + reserve);
    app.tap(middleOf("seat " + other));
    app.run(0.5);
    EXPECT_EQ(userModel().getEmbattleId()[1].toText(), reserve);
    see("unseated");
    tapTile(other);
    EXPECT_EQ(userModel().getEmbattleId()[1].toText(), reserve + "," + other);

    // The first step back leaves the formation for the stage, the second leaves the stage for the
    // map. Neither may lose the chosen stage or the elite mode.
    tapName("back");
    EXPECT_EQ(pve().combatId, "C1013");
    tapName("back");
    EXPECT_TRUE(isOpen("PanelPVE"));
    EXPECT_EQ(pve().type, ModelPVE::ADVANCED);
}

TEST_F(CampaignJourney, aNewPlayerSeesOneChapter)
{
    // With no progress in B01 and no stage records, the map offers B01 alone, and a tap on C1003
    // brings only a toast.
    startGrown([](Player& player) {
        player.record().set("lv", 2);
        player.attrs().set("combat", Value::list({ "B01", 0 }));
        player.attrs()["combat_info"].clear();
    });
    openMap();
    see("map");
    EXPECT_FALSE(app.findName("B02"));
    tapName("B01");
    see("stage");
    tapName("C1003");
    EXPECT_EQ(lastToast(), text(20914));
    tapName("chest");
    see("chest-preview");
}

TEST_F(CampaignJourney, victoriesMoveTheStripOn)
{
    // Two stages of B02 have stars and the rest have none, which puts the player at the third of
    // the strip's five, C1013, once the small stage before it is fought.
    startGrown([](Player& player) {
        player.attrs().set("combat", Value::list({ "B02", 3 }));
        player.attrs()["combat_info"]["B02"][0].set("score", Value::list({ 3, 2, 0, 0, 0 }));
    });
    tapName("building_1");
    tapName("B02");
    tapName("formation");
    tapName("enter");
    fightAndReturn();
    see("small-stage-goes");
    app.run(2);
    EXPECT_EQ(pve().m_CombatData.toText(), "C1010,C1011,C1013,C1014,C1016");
    EXPECT_EQ(pve().combatId, "C1013");

    // Defeat comes before victory here because a victory moves the choice on: C1013 must still be
    // chosen for the second fight.
    tapName("start");
    fightAndReturn(Outcome::Defeat);
    EXPECT_EQ(pve().combatId, "C1013");
    tapName("start");
    fightAndReturn(Outcome::Victory);
    app.run(0.8);
    see("stars");
    app.run(2);
    EXPECT_EQ(pve().combatId, "C1014");
    see("moved-on");

    // C1010 already had its stars, so winning it again must not move the choice to C1011.
    tapName("C1010");
    tapName("start");
    fightAndReturn(Outcome::Victory);
    app.run(2);
    EXPECT_EQ(pve().combatId, "C1010") << "Who fights for drops stays where they are.";
}

TEST_F(CampaignJourney, theLastVictoryOfAChapterLeadsToTheMap)
{
    // Progress 8 in B01 puts the player at the chapter's last stage, so one victory closes the
    // stage card and returns to the map.
    startGrown([](Player& player) { player.attrs().set("combat", Value::list({ "B01", 8 })); });
    openMap();
    tapName("B01");
    tapName("start");
    fightAndReturn(Outcome::Victory);
    EXPECT_TRUE(isOpen("PanelPVE"));
    see("burst");
    // Gives the map time to open B02 before it is tapped.
    app.run(1.5);
    tapName("B02");
    EXPECT_EQ(pve().combatId, "C0009");
}

TEST_F(CampaignJourney, theLastEliteVictoryOfAChapterOpensTheNextAndCostsWhatTheCardSays)
{
    startGrown([](Player& player) { player.attrs().set("combat_advanced", Value::list({ "B01", 8 })); });
    openMap();
    tap(kElite);
    // app.tapName reports whether the tap found its mark; B02 must refuse it until the last elite
    // stage of B01 is won.
    EXPECT_FALSE(app.tapName("B02"));
    tapName("B01");
    const int energy = userModel().getEnergy();
    EXPECT_EQ(app.find<C_TextField>("energy")->text(), "16") << "An elite stage costs twice.";
    // Client and server must agree before the fight, or the difference of 16 measured after it
    // would prove nothing.
    server.withPlayer([energy](Player& player) { EXPECT_EQ(player.energy(), energy); });
    tapName("start");
    fightAndReturn(Outcome::Victory);
    server.withPlayer([energy](Player& player) { EXPECT_EQ(player.energy(), energy - 16); });
    EXPECT_TRUE(isOpen("PanelPVE"));
    app.run(1.5);
    tapName("B02");
    // The elite chapter starts at C1010, whereas the normal one in the test above starts at C0009.
    EXPECT_EQ(pve().combatId, "C1010");
    EXPECT_EQ(pve().type, ModelPVE::ADVANCED);
}

TEST_F(CampaignJourney, aPieceIsMadeOfWhatTheFightForItBrought)
{
    // Paying away the whole stock of I0016 makes the piece in slot0 impossible to make until a
    // fight brings some.
    startGrown([](Player& player) { player.pay("I0016", player.count("I0016")); });
    open("PanelRoleList");
    tapName("heroA900");
    tapName("slot0");
    see("lacking");
    tapName("materialI0016");
    // Going back and choosing the material again shows that its page can be left and entered a
    // second time.
    tap(kBack);
    tapName("materialI0016");
    tap(*app.findAll<ItemDetail>().at(0));
    // Kept because the way through the material picks the stage; after the victory the choice must
    // still be the same, with no move to the next one.
    const String stage = pve().combatId;
    tapName("start");
    fightAndReturn(Outcome::Victory);
    app.run(2);
    EXPECT_EQ(pve().combatId, stage);
    tapName("back");
    app.run(1);
    see("back");
    tap(kMakeAndWear);
    EXPECT_EQ(userModel().avatars["A900"]["s_rank"][0], 6);
}

TEST_F(CampaignJourney, sweepsTenTimes)
{
    // Leaves exactly 14 tickets: the first ten-fold sweep takes 10, and the second finds 4 and has
    // to make up 6 with coins.
    startGrown([](Player& player) { player.pay("I4200", player.count("I4200") - 14); });
    openStage("C1010", ModelPVE::NORMAL);
    const int tickets = userModel().getItemCountById("I4200"), gold = userModel().gold;
    tapTenFold();
    see("card");
    tap(kSweep);
    app.run(1);
    see("building");
    ASSERT_TRUE(waitFor(kClose));
    app.run(1);
    see("swept");
    tap(kClose);
    EXPECT_FALSE(isOpen("PanelSweepReward"));
    EXPECT_EQ(userModel().gold, gold + 10 * gameModel().cfg_Combat["C1010"]["gold"].toInt());
    // Looks the label up anew at each call, so it reads what is on the screen now and not a node
    // from before the sweep.
    const auto shownTickets
        = [this] { return app.findName("tickets")->asContainer()->childAt(0)->shownText(); };
    EXPECT_EQ(shownTickets(), std::to_string(tickets - 10));

    const int coins = userModel().coin;
    tap(kSweep);
    EXPECT_EQ(alertText(), msg(kTicketOffer, { "6" + text(kCoins) })) << "Four tickets are left.";
    tap(kConfirm);
    ASSERT_TRUE(waitFor(kClose));
    app.run(1);
    tap(kClose);
    // The 4 tickets go first and the 6 coins cover the rest, on the screen, in the client's model
    // and on the server alike.
    EXPECT_EQ(shownTickets(), "0");
    EXPECT_EQ(userModel().coin, coins - 6);
    server.withPlayer([coins](Player& player) {
        EXPECT_EQ(player.count("I4200"), 0);
        EXPECT_EQ(player.count("coin"), coins - 6);
    });
}

TEST_F(CampaignJourney, buysMoreEliteTries)
{
    // Two elite tries at the first stage entry are used, so a single sweep takes the third and
    // last.
    startGrown([](Player& player) { player.attrs()["combat_info"]["B01"][1]["count"].set(0, 2); });
    openStage("C1003", ModelPVE::ADVANCED);
    tap(kSweep);
    ASSERT_TRUE(waitFor(kClose));
    app.run(1);
    see("swept-once");
    tap(kClose);
    see("no-tries");
    tap(kStart);
    EXPECT_EQ(lastToast(), text(kNoTries));
    // Energy is now gone and no more can be bought. The toast speaks of energy although the tries
    // are used up too, so energy is judged first; no request reaches the server.
    const double energy = std::exchange(userModel().energy, gameModel().serverTime);
    userModel().attrs.set("energy_buy", userModel().getEnergyBuyMax());
    tap(kStart);
    EXPECT_EQ(lastToast(), text(kNoMoreEnergy));
    EXPECT_EQ(server.received("user.pk_combat_advanced_init").size(), 0u);
    // Put back because the sweep after the reset has to be paid for again.
    userModel().energy = energy;
    const int vip = std::exchange(userModel().vip_Lv, 0);
    announce(MainEvent::PAY_UPDATE);
    EXPECT_FALSE(showsText(app, text(kReset)));
    userModel().vip_Lv = vip; // A recharge above the card brings it.
    announce(MainEvent::PAY_UPDATE);
    const int coins = userModel().coin;
    tap(kReset);
    see("offer");
    // The first reset costs 20 with none made so far. Afterwards all 3 of 3 tries are there, and
    // the next offer is 40 with 1 made.
    EXPECT_EQ(alertText(), msg(kResetOffer, { 20, 0 }));
    tap(kConfirm);
    EXPECT_TRUE(waitFor(msg(30120, { 3, 3 })));
    EXPECT_EQ(userModel().coin, coins - 20);

    // Ten-fold is ticked with only three tries left: the sweep must still run and end in a reward.
    tapTenFold();
    tap(kSweep);
    ASSERT_TRUE(waitFor(kClose));
    app.run(1);
    tap(kClose);
    tap(kReset);
    EXPECT_EQ(alertText(), msg(kResetOffer, { 40, 1 }));
}

TEST_F(CampaignJourney, opensAStarChestOnce)
{
    startGrown();
    openStage("C1008", ModelPVE::NORMAL);
    const int coins = userModel().coin;
    tapName("chest");
    app.run(1);
    see("contents");
    // The reward is read from the chapter's own configuration, so the check holds when the amount
    // there changes.
    EXPECT_EQ(userModel().coin, coins + gameModel().cfg_Battle["B01"]["perfect_general"]["coin"].toInt());
    closePanel("PanelReward");
    tapName("chest");
    EXPECT_EQ(lastToast(), text(kClaimed));
    // The second tap is answered by the client alone, which is why the server has still heard only
    // one claim.
    EXPECT_EQ(server.received("user.combat_star_reward").size(), 1u);
    see("claimed");
}

TEST_F(CampaignJourney, runsADungeon)
{
    startGrown();
    open("PanelGrave");
    see("list");
    app.tap(middleOf("P01"));
    app.run(1);
    EXPECT_TRUE(isOpen("PanelCycleInfo"));
    see("info");
    app.tap({ 320, 120 });
    app.run(1);
    tapName("easier P02");
    tapName("enter P02");
    EXPECT_EQ(pve().select["id"], "C2011");
    see("card");
    tapName("formation");
    // Five heroes are seated by hand before "enter" is tapped.
    for (const char* hero : { "A900", "A001", "A002", "A003", "A004" })
        tapTile(hero);
    see("formation");
    tapName("enter");
    fightAndReturn();
    EXPECT_TRUE(isOpen("PanelGrave"));
    EXPECT_TRUE(app.findText(msg(30266, { 1 })));
    see("cooling-down");
    // Changes only the client's count. The panel is closed and opened again so that it draws P02
    // from the new number, now without runs or a way in.
    userModel().attrs["cycle_pve_count"].set("P02", 2);
    closePanel("PanelGrave");
    open("PanelGrave");
    EXPECT_TRUE(app.findText(text(kNoRuns)));
    EXPECT_FALSE(app.findName("enter P02"));
}

TEST_F(CampaignJourney, formsTheTeamsOfOtherModes)
{
    startGrown([](Player& player) { player.record().set("hell", Value::record()); });
    // A002 has no health left and A003 is merely hurt, while A005 is not listed. Only A002 may be
    // turned away, and only in the modes that say so.
    const Value health = json(R"({"A002": {"hpp": 0}, "A003": {"hpp": 1000, "mpp": 600}})");
    userModel().hell.set("avatars", health);
    userModel().attrs.set("grave_battle", Value::record({ { "my_status", health } }));
    model<ModelGraveOre>().currentId = "60";

    // One row for each mode and tag, with the heading and button it must show. The tag matters:
    // GRAVEORE takes the fallen with 0 and refuses them with 1.
    const struct {
        int mode, tag;
        const char* picture;
        int heading, button;
        bool takesTheFallen;
    } cases[] = {
        { ModelPVE::PVP, 1, "defence", 20698, kConfirm, true },
        { ModelPVE::HELL, 0, "tower", 20115, kConfirm, false },
        { ModelPVE::GRAVEORE, 0, "mine", 22733, 22723, true },
        { ModelPVE::GRAVEORE, 1, "robbery", 20115, 22710, false },
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.picture);
        announce(MainEvent::SHOW_EMBATTLE,
            Value::record({ { "type", c.mode }, { "tag", c.tag }, { "team", Value::list({ 3, 2 }) } }));
        app.run(1);
        EXPECT_TRUE(app.findText(text(c.heading)));
        EXPECT_TRUE(app.findText(text(c.button)));
        // The formation's list of heroes is the last one found, so no other list may be opened
        // after it.
        const Ref<List> heroes = app.findAll<List>().back();
        // The step after each scroll lets the list settle, so that the wanted tile is there to be
        // found.
        heroes->setScrollY(c.takesTheFallen ? 0 : heroes->maxScrollY()); // There they are the last.
        app.step();
        tapTile("A002");
        heroes->setScrollY(0);
        app.step();
        tapTile("A003");
        tapTile("A005");
        see(c.picture);
        EXPECT_EQ(app.findName("seat A002") != nullptr, c.takesTheFallen);
        EXPECT_TRUE(app.findName("seat A003") && app.findName("seat A005"));
        // Clears the formation away, or the next case could find this one's seats and lists.
        ViewManager::instance().closeAllPanel(true);
    }
}
