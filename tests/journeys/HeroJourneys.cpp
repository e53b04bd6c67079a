/*
 * Plays the hero screens through touches and announced events against the test's own server, then
 * checks player data, open panels, shown texts and received requests. Each test starts a player,
 * reaches a hero through the list or the BREAK_ROLEINFO event, and lets time run so that replies
 * and animations can pass. The results come from two shared places: userModel() holds what the
 * player owns, while ModelRole's select is the hero on screen, which may run ahead with a preview.
 * An empty server.received shows that the client itself stopped an action.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "platform/ui/List.h"
#include "tests/journeys/Glances.h"
#include "tests/journeys/Journey.h"

namespace {

// Ids of texts, not of widgets. tap and waitFor turn them into the wording on screen, so a button
// is found by what it says.
constexpr int kEquipTab = 20056, kDetailTab = 20054, kSkillTab = 20055, kLevelTab = 20190,
              kMakeAndWear = 20191, kBuy = 20098, kTapToClose = 21536, kLackingMaterials = 20255,
              kCancel = 20060, kTopStar = 20137, kUsedUp = 21508, kLowLevel = 35124;

class HeroJourney : public Journey {
protected:
    // The returned Value shares its data with the user model: leader().set changes the player's
    // hero. A test that needs the earlier state has to take copyValues() first.
    static Value leader() { return userModel().avatars["A900"]; }
    void openLeader(const char* tab = "equip")
    {
        announce(MainEvent::BREAK_ROLEINFO, Value::record({ { "id", "A900" }, { "type", tab } }));
        app.run(0.6);
    }
    // Refuses the next call; `touches` lead to it.
    void refused(const char* method, const std::function<void()>& touches)
    {
        // Set before the touches, because the request may go out while they run.
        server.refuse(method, { kLackingMaterials });
        touches();
        // A failed ASSERT leaves only this helper, and the calling test goes on with its next
        // step.
        ASSERT_TRUE(waitFor(kLackingMaterials)) << method;
        app.run(0.4);
        tap(kConfirm);
    }
    void hold(const char* name, double seconds)
    {
        // Measured once before the press, so that press and release meet the same point even if
        // the layout changes in between.
        const Point place = middleOfName(app, name);
        app.touch(0, TouchPhase::Began, place);
        app.run(seconds);
        app.touch(0, TouchPhase::Ended, place);
        app.run(0.5);
    }
    // Steps that point nowhere; the screens move it on.
    static ModelGuide& startTutorial()
    {
        // The const covers the handle and not the list behind it, so push still works. Twenty
        // steps leave room, as the furthest step checked in these tests is 3.
        const Value steps = Value::list();
        while (steps.size() < 20)
            steps.push(Value::record({ { "mask", Value::record({ { "free", 0 } }) } }));
        // newGuide is given the same key, so the entry has to be in the table before it is called.
        gameModel().cfg_Guide.set("HEROES", Value::list({ steps }));
        ModelGuide& guide = model<ModelGuide>();
        guide.guide = guide.newGuide("HEROES");
        return guide;
    }
    // Gives the digits of the marked slots in rising order: "5" when only slot5 shows its marker,
    // "" when none does. A slot without a marker child counts as unmarked. The equipment tab has
    // to be on screen, since the slots are looked up there by name.
    String markedSlots() const
    {
        String marked;
        for (const char slot : String("01234567")) {
            const auto marker = app.find<Container>(String("slot") + slot)->childByName("marker");
            if (marker && marker->visible())
                marked += slot;
        }
        return marked;
    }
    void closeResult()
    {
        // The middle of the window: 320 is half its width of 640, and the fixture's default
        // constructor takes its height from usualHeight() too.
        app.tap(Point { 320, usualHeight() / 2 });
        app.run(0.5);
    }
};

// One continuous path: every section builds on what the one before has left, so the sections can't
// be reordered. The rank-up, for instance, needs all slots filled first.
TEST_F(HeroJourney, growsOneHeroInEveryWay)
{
    // raise1 spends this single point later on, so the purchase after it starts from 0 and has to
    // end at exactly 10.
    startGrown([](Player& player) { player.attrs()["skill_point_add"].set("n", 1); });
    const Value before = leader().copyValues();
    open("PanelRoleList");
    tapName("heroA900");
    see("equipment");

    // Entry 5 is the cost of the next stage of the piece in slot2. What should remain is worked
    // out before the making takes it from the bag; afterwards s_rank has 6 at index 2 and 5
    // everywhere else.
    const Value need = gameModel().cfg_Equip["EQ31"][5]["need"];
    std::map<String, int> left;
    for (const auto& [id, count] : need.entries())
        left[id.toText()] = userModel().getItemCountById(id.toText()) - count.toInt();
    tapName("slot2");
    see("slot");
    tap(kMakeAndWear);
    see("worn");
    for (const auto& [id, count] : left)
        EXPECT_EQ(userModel().getItemCountById(id), count) << id;
    EXPECT_EQ(leader()["s_rank"].toText(), "5,5,6,5,5,5,5,5");
    app.run(0.6);
    tapName("slot2");
    see("complete-slot");
    tap(kConfirm);
    tapName("equipAll");
    app.run(1.2);
    see("all-worn");

    // The same button has two meanings. With slots still open it fills them; with all of them
    // complete, as now, it asks for the rank-up. The first use therefore has to be finished before
    // this tap.
    tapName("equipAll");
    see("rank-question");
    tap(kConfirm);
    see("rank-lights");
    app.run(1.1);
    see("rank-wipe");
    EXPECT_EQ(markedSlots(), "") << "The slots stay complete until the badge has changed.";
    ASSERT_TRUE(waitFor(kTapToClose));
    app.run(0.6);
    see("rank-result");
    closeResult();
    EXPECT_EQ(leader()["rank"], before["rank"].toInt() + 1);

    // The expected sum, carried along: each check subtracts its cost inside the comparison. It is
    // 60,000 lower after the star and 62,800 lower after the skill.
    int gold = userModel().gold;
    tapName("starBar");
    see("star-question");
    EXPECT_THAT(textsOn(app, "PanelRoleStarRankUp"), testing::Contains(testing::HasSubstr("60000")));
    tap(kConfirm);
    app.run(0.2);
    see("star-burst");
    ASSERT_TRUE(waitFor(kTapToClose));
    app.run(0.6);
    see("star-result");
    closeResult();
    EXPECT_EQ(leader()["star"], before["star"].toInt() + 1);
    EXPECT_EQ(userModel().gold, gold -= 60'000);

    tap(kDetailTab);
    see("detail");
    tap(kSkillTab);
    see("skills");
    EXPECT_TRUE(app.findText("2800"));
    tapName("raise1");
    see("skill-raised");
    EXPECT_EQ(userModel().gold, gold -= 2800);
    EXPECT_EQ(leader()["skills"][1], before["skills"][1].toInt() + 1);
    tap(kBuy);
    see("buy-points");
    tap(kConfirm);
    app.run(0.5);
    EXPECT_EQ(userModel().getSkillPoints(), 10);

    tap(kLevelTab);
    tapName("useI4001");
    EXPECT_EQ(leader()["exp"], 60);
    // Touched by hand instead of with hold(), because the preview has to be looked at between
    // press and release.
    const Point use = middleOfName(app, "useI4003");
    app.touch(0, TouchPhase::Began, use);
    app.run(1.3);
    see("holding");
    // Taken while the finger is still down. Level and experience as previewed must match the
    // player's data once the release has been answered.
    const auto preview = model<ModelRole>().select;
    app.touch(0, TouchPhase::Ended, use);
    app.run(1);
    EXPECT_GT(leader()["lv"].toInt(), before["lv"].toInt());
    EXPECT_EQ(leader()["lv"], preview->lv);
    EXPECT_EQ(leader()["exp"], preview->exp);

    tap(kEquipTab);
    tapName("next");
    app.run(0.6);
    see("next-hero");
    tapName("slot5");
    see("lacking");
    // Read from the selected piece instead of being written out, so the test follows whichever
    // hero "next" leads to.
    const auto material = model<ModelBag>().select->getFragmentId().keys().front();
    tapName("material" + material);
    see("sources");
    EXPECT_TRUE(isOpen("PanelEquipDetail"));
}

TEST_F(HeroJourney, recruitsAHeroFromItsFragments)
{
    startGrown();
    open("PanelRoleList");
    see("list");
    const auto list = app.findAll<List>().back();
    list->setScrollY(list->maxScrollY());
    app.run(0.5);
    see("missing");
    // Back to the top, as a tap by name needs the entry in view.
    list->setScrollY(0);
    tapName("heroA015");
    see("question");
    const int gold = userModel().gold;
    EXPECT_THAT(alertText(), testing::HasSubstr("1000"));
    tap(kConfirm);
    // Waits for the hero itself, since it joins the avatars only with the server's reply; the gold
    // is compared after that.
    EXPECT_TRUE(app.runUntil([] { return userModel().avatars.has("A015"); }));
    EXPECT_EQ(userModel().gold, gold - 1000);
    app.run(3);
    see("recruited");
}

TEST_F(HeroJourney, marksWhatCanBeMadeOrElseOneSlotWhoseStageIsCleared)
{
    // With an empty bag nothing can be made, so the first two checks see only the marker that is
    // given in place of makeable ones.
    startGrown([](Player& player) { player.record()["bag"].clear(); });
    const auto marksAt = [this](const char* chapter) {
        userModel().attrs.set("combat", Value::list({ chapter, 0 }));
        announce(MainEvent::ROLE_UPDATEEQUIP);
        return markedSlots();
    };
    openLeader();
    leader().set("rank", 0);
    // At rank 0 a slot with 1 is done, which leaves 0, 3 and 5 open. The order set below is 1, 5,
    // 3, 0: slot 1 is passed over as done, so 5 is the first candidate. It is marked at B04 but
    // not yet at B01.
    leader().set("s_rank", Value::list({ 0, 1, 1, 0, 1, 0, 1, 1 }));
    model<ModelRole>().reselect();
    systemConstant("equip_up").clear();
    for (const int slot : { 1, 5, 3, 0 })
        systemConstant("equip_up").push(slot);
    EXPECT_EQ(marksAt("B01"), "");
    EXPECT_EQ(marksAt("B04"), "5");
    // Now slot 3 can be made, so it gets the marker and the substitute on slot 5 has to go.
    // Whether further slots are marked as well is left open.
    for (const auto& [id, count] : model<ModelRole>().select->getEquips()[3]->getFragmentId().entries())
        userModel().bag.set(id, count);
    EXPECT_THAT(
        marksAt("B04"), testing::AllOf(testing::HasSubstr("3"), testing::Not(testing::HasSubstr("5"))));
}

TEST_F(HeroJourney, aHeroThatIsNotOwnedHasNoScreen)
{
    startGrown();
    announce(MainEvent::BREAK_ROLEINFO, Value::record({ { "id", "A015" }, { "type", "skill" } }));
    EXPECT_FALSE(isOpen("PanelRoleInfo"));
    // The tab that was asked for must not stay behind, or it could steer the next opening.
    EXPECT_EQ(model<ModelRole>().type, "");
}

TEST_F(HeroJourney, aCancelledStarUpSendsNothing)
{
    startGrown([](Player& player) { player.hero("A001").set("star", 2); });
    announce(MainEvent::BREAK_ROLEINFO, Value::record({ { "id", "A001" }, { "type", "detail" } }));
    app.run(0.5);
    EXPECT_TRUE(isOpen("PanelRoleDetail"));
    // The wish for a tab is used up by the opening: the detail panel is there, and type is empty
    // again.
    EXPECT_EQ(model<ModelRole>().type, "");
    tapName("starBar");
    see("question");
    tap(kCancel);
    EXPECT_FALSE(isOpen("PanelRoleStarRankUp"));
    EXPECT_TRUE(server.received("user.avatar_star_up").empty());
}

TEST_F(HeroJourney, aStarOrRankThatCannotBePaidSendsNothing)
{
    startGrown();
    openLeader();
    tapName("equipAll");
    app.run(2.2);
    // Taken away only after equipAll has filled the slots, so that its next tap asks for the rank.
    // Only the client's gold is changed, so it is the client that has to hold the requests back.
    userModel().gold = 0;
    for (const char* growth : { "starBar", "equipAll" }) {
        tapName(growth);
        tap(kConfirm);
        tap(kCancel); // Of more gold.
    }
    EXPECT_TRUE(server.received("user.avatar_star_up").empty());
    EXPECT_TRUE(server.received("user.rank_up").empty());

    // One level below what the rank asks for. The gold is still 0, so this alert also shows that
    // the level is checked before the price.
    const int level = model<ModelRole>().select->getRank()->lv;
    leader().set("lv", level - 1);
    model<ModelRole>().reselect();
    tapName("equipAll");
    EXPECT_EQ(alertText(), msg(kLowLevel, { level }));
}

TEST_F(HeroJourney, aRefusalLeavesNothingLockedOrPreviewed)
{
    startGrown();
    openLeader();
    const Value before = leader().copyValues();
    ModelRole& heroes = model<ModelRole>();
    refused("user.avatar_star_up", [this] {
        tapName("starBar");
        tap(kConfirm);
    });
    refused("user.equip_up_all", [this] { tapName("equipAll"); });
    // Started only now, so that the refused equip_up is the one that could leave the tutorial
    // waiting.
    const ModelGuide& guide = startTutorial();
    refused("user.equip_up", [this] {
        tapName("slot0");
        tap(kMakeAndWear);
    });
    EXPECT_FALSE(guide.isWaiting());
    EXPECT_TRUE(heroes.dressId.empty());

    tap(kLevelTab);
    refused("user.consumables_add_exp", [this] { hold("useI4003", 1.3); });
    // The hold had raised the level on screen in advance. After the refusal the counted
    // experience, the level and the shown power all have to be back at the player's real values.
    EXPECT_EQ(heroes.addExp, 0);
    EXPECT_EQ(before["lv"], heroes.select->lv);
    EXPECT_EQ(app.findName("power")->shownText(), std::to_string(userModel().getLeader()->power()));
}

TEST_F(HeroJourney, aTutorialIsHeldOnlyWhileSomethingIsUnderWay)
{
    startGrown();
    openLeader();
    const ModelGuide& guide = startTutorial();
    tapName("slot0");
    // Opening the slot already counts as a step. Closing it again must neither hold the tutorial
    // nor need a reply.
    EXPECT_EQ(guide.guide->step, 2);
    app.tap(Point { 320, 20 }); // Closed without a request.
    EXPECT_FALSE(isOpen("PanelEquipInfo"));
    EXPECT_FALSE(guide.isWaiting());

    tapName("equipAll");
    EXPECT_TRUE(guide.isWaiting());
    app.run(2.2);
    EXPECT_EQ(guide.guide->step, 3);

    // The first equipAll has filled the slots, so this one starts a rank-up, which holds the
    // tutorial until it ends or its panel closes.
    tapName("equipAll");
    tap(kConfirm);
    EXPECT_TRUE(guide.isWaiting());
    closePanel("PanelRoleInfo"); // In the middle of the rank-up.
    EXPECT_FALSE(guide.isWaiting());
    EXPECT_FALSE(model<ModelRole>().dressRank);
}

TEST_F(HeroJourney, aRankWithTheNameOfTheLastHoldsNoTutorial)
{
    constexpr int kFirstRank = 20061, kRanks = 11;
    startGrown();
    openLeader();
    tapName("equipAll");
    app.run(2.2);
    // Gives ids 20061 to 20071 the same text, so old and new rank read alike. The end of the
    // rank-up must not depend on the shown name changing.
    for (int rank = 0; rank < kRanks; ++rank)
        gameModel().returnMsg.set(kFirstRank + rank, "提灯人");
    const ModelGuide& guide = startTutorial();
    tapName("equipAll");
    tap(kConfirm);
    app.run(5);
    EXPECT_FALSE(guide.isWaiting());
}

TEST_F(HeroJourney, aReplyAfterClosingStillChangesThePlayer)
{
    startGrown();
    openLeader();
    const int star = leader()["star"].toInt();
    // Starts the star-up without its question. The panel closes right after it, so the reply finds
    // no screen: the star must still count, but no result may open.
    announce(MainEvent::ROLE_STARUP_ENTER);
    closePanel("PanelRoleInfo");
    app.run(4);
    EXPECT_EQ(leader()["star"], star + 1);
    EXPECT_FALSE(isOpen("PanelRoleStarUp"));
}

TEST_F(HeroJourney, aHoldSpendsNoMoreThanThereIsAndOnlyOnItsHero)
{
    // Leaves exactly three, so the two-second hold runs out early: 3 * 60 = 180 experience, sent
    // as one request. The short press afterwards has nothing to spend and sends none.
    startGrown([](Player& player) { player.pay("I4001", player.count("I4001") - 3); });
    openLeader();
    tap(kLevelTab);
    hold("useI4001", 2);
    EXPECT_EQ(EffectManager::instance().lastText(), text(kUsedUp));
    EXPECT_EQ(leader()["exp"], 3 * 60);
    hold("useI4001", 0.1);
    EXPECT_EQ(server.received("user.consumables_add_exp").size(), 1u);

    // Released while the list scrolls, nothing is sent; the next hero begins afresh.
    const Point use = middleOfName(app, "useI4002");
    const int held = userModel().getItemCountById("I4002");
    app.touch(0, TouchPhase::Began, use);
    app.run(1.3);
    // Moving by 60 turns the press into a scroll, which cancels the sending.
    for (const TouchPhase phase : { TouchPhase::Moved, TouchPhase::Moved, TouchPhase::Ended }) {
        app.touch(0, phase, { use.x, use.y + 60 });
        app.run(0.3);
    }
    app.run(1);
    // The hold had counted eight at 300 each, and these 2400 are still previewed. Moving to the
    // next hero has to drop them: one tap there costs one item and gives 300, while the leader
    // stays at 180.
    EXPECT_EQ(model<ModelRole>().addExp, 8 * 300);
    tapName("next");
    tapName("useI4002");
    EXPECT_EQ(userModel().getItemCountById("I4002"), held - 1);
    EXPECT_EQ(model<ModelRole>().select->exp, 300);
    EXPECT_EQ(leader()["exp"], 3 * 60);

    // The bag shrinks under the finger.
    app.touch(0, TouchPhase::Began, use);
    app.run(1.3);
    // The same 1.3 seconds counted eight before, but with two left in the bag at the release only
    // two may be sent.
    userModel().bag.set("I4002", 2);
    app.touch(0, TouchPhase::Ended, use);
    app.run(0.5);
    const Value sent = server.received("user.consumables_add_exp").back()["params"]["info"];
    EXPECT_EQ(sent[model<ModelRole>().select->id], 2);
}

TEST_F(HeroJourney, theArrowsPassOverThoseThatWaitToBeRecruited)
{
    startGrown([](Player& player) { player.hero("A900").set("star", 5); });
    open("PanelRoleList");
    tapName("heroA900");
    tapName("starBar");
    EXPECT_EQ(EffectManager::instance().lastText(), text(kTopStar));
    const ModelRole& heroes = model<ModelRole>();
    ASSERT_EQ(heroes.list.front()->isCom, 1);
    // The front of the list is a hero yet to be recruited. Going back from A900 has to skip it and
    // wrap round to the last entry; going forward from there skips it again and returns to A900.
    tapName("previous");
    // Uses the app's own tapName, which adds no waiting afterwards. This tap must be ignored, so
    // the last hero stays selected.
    EXPECT_TRUE(app.tapName("next")); // The portrait is still changing.
    app.run(0.6);
    EXPECT_EQ(heroes.select->id, heroes.list.back()->id);
    tapName("next");
    EXPECT_EQ(heroes.select->id, "A900");
    tapName("back");
    EXPECT_TRUE(isOpen("PanelRoleList"));
    EXPECT_FALSE(heroes.isSkinComplete);
}

TEST_F(HeroJourney, theListComesBackAtItsTop)
{
    startGrown();
    open("PanelRoleList");
    tapName("heroA900");
    tapName("previous");
    app.run(0.6);
    const String last = "hero" + model<ModelRole>().select->id;
    tapName("back");
    EXPECT_TRUE(app.findName("heroA900"));
    // A hero out of view can't be found by name, so this shows that the list has not stayed at the
    // hero last looked at.
    EXPECT_FALSE(app.findName(last));
}

TEST_F(HeroJourney, theSkillsTabKeepsUpWithPurchasesAndStars)
{
    startGrown([](Player& player) { player.attrs()["skill_point_add"].set("n", 0); });
    openLeader("skill");
    const auto skills = app.findAll<List>().back();
    skills->setScrollY(skills->maxScrollY());
    const double end = skills->scrollY();
    tap(kBuy);
    tap(kConfirm);
    app.run(1);
    EXPECT_EQ(userModel().getSkillPoints(), 10);
    // Looked up anew, as the purchase may have rebuilt the tab; the new list has to stand where
    // the old one did.
    EXPECT_EQ(app.findAll<List>().back()->scrollY(), end);
    const int level = leader()["skills"][2].toInt();
    // Measured once and tapped twice: if the list jumped after the first raise, the second tap
    // would meet another skill.
    const Point plus = middleOfName(app, "raise2");
    for (int taps = 0; taps < 2; ++taps) {
        app.tap(plus);
        app.run(0.6);
    }
    EXPECT_EQ(leader()["skills"][2], level + 2) << "The next tap raises the same skill.";

    tapName("starBar");
    tap(kConfirm);
    ASSERT_TRUE(waitFor(kTapToClose));
    EXPECT_EQ(app.find<C_TextField>("purse")->text(), std::to_string(userModel().gold));
}

TEST_F(HeroJourney, skillPointsComeBackAndPurchasesAreLimited)
{
    startGrown();
    const Value rules = systemConstant("skill_point");
    const double periodMs = rules["add_interval"].toNumber() * 60'000;
    // The next point is due 8.5 seconds from now. The opening and the three taps take about 2.4
    // seconds, so it falls within the 7 seconds run further down.
    userModel().attrs.set("skill_point_add",
        Value::record({ { "n", 0 }, { "t", Value::date(gameModel().serverTime - periodMs + 8'500) } }));
    // Five purchases plus two for the VIP level make seven: with six made another is offered, with
    // seven it is refused. By price_c the seventh costs 10 * 6 + 1 = 61.
    rules.set("buy_count", 5);
    rules.set("price_c", Value::list({ 10, 1 }));
    gameModel().cfg_Vip[userModel().vip_Lv].set("skill_point_buy", 2);
    userModel().attrs.set("skill_point_buy", 6);
    openLeader("skill");
    tapName("raise0");
    EXPECT_EQ(ViewManager::instance().alerts().at(0).content, msg(30035, { 10, 10 * 6 + 1, 6 }));
    tap(kCancel);
    userModel().attrs.set("skill_point_buy", 7);
    tap(kBuy);
    EXPECT_EQ(EffectManager::instance().lastText(), text(30083));

    const auto position = [this] { return app.findAll<List>().back()->scrollY(); };
    const auto skills = app.findAll<List>().back();
    skills->setScrollY(skills->maxScrollY());
    const double end = position();
    ASSERT_GT(end, 0);
    app.run(7);
    EXPECT_EQ(userModel().attrs["skill_point_add"]["n"], 1);
    EXPECT_EQ(position(), end);
    EXPECT_TRUE(app.findText(msg(30034, { 1, userModel().getVipPointsMax(userModel().vip_Lv) })));
    // The point came by the clock alone, without any skill being raised.
    EXPECT_TRUE(server.received("user.skill_point_use").empty());
    app.findAll<List>().back()->setScrollY(1000);
    see("locked-skill");
}

TEST_F(HeroJourney, aNewPlayerSeesItsOneHero)
{
    startToCity();
    model<ModelGuide>().skipGuide();
    openLeader();
    see("equipment");
    tapName("next");
    // With a single hero the arrow leads back to the same one.
    EXPECT_EQ(model<ModelRole>().select->id, "A900");
    tap(kLevelTab);
    see("level-up");
    app.run(6); // On a tall screen the comment button lies over the icon until it has tucked away.
    const Point job = middleOfName(app, "job");
    app.touch(0, TouchPhase::Began, job);
    app.run(0.3);
    see("job");
    EXPECT_TRUE(isOpen("PanelDescription"));
    app.touch(0, TouchPhase::Ended, job);
    app.step();
    // This player lacks what the star needs, so the bar leads to the sources instead of asking for
    // a confirmation.
    tapName("starBar");
    EXPECT_TRUE(isOpen("PanelEquipDetail"));
}

}
