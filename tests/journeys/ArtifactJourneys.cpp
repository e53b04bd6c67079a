/*
 * Walks through the artifact hall with its tabs for summoning, stars, recasting, the bag and
 * quests, through the hero's view that leads into it, and into a battle that uses an artifact's
 * bonus. Through startWith a test gives the server's player artifacts and quests, starts the game,
 * taps through the tabs and in many places compares the client's data with the server's. Shows
 * play after a request, so the tests wait for a name or a flag before they go on, and some leave
 * in the middle of one. The battle goes without the server and compares the leader's values under
 * different artifacts.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/godtask/ItemGodTask.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godPanelClass/PanelGodStar.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageContainer.h"
#include "game/view/panel/godweapon/godToolsClass/GodStarSprite.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "platform/value/Json.h"
#include "tests/game/JsonText.h"
#include "tests/journeys/Battlefield.h"
#include "tests/journeys/Glances.h"

namespace {

using testing::ElementsAre;

constexpr int kCancel = 20060, kNoArtifact = 22017, kNoOther = 22018, kAllStars = 22002;
constexpr int kMoreCoins = 20482;
constexpr const char *kHall = "PanelGodFunc", *kHeroView = "PanelGodMain";
// The values serve as positions in the hall's tab bar, so their order must be that of the tabs.
enum Tab { Summon, Star, Recast, Bag, Quests };

class ArtifactJourney : public Journey {
protected:
    static ModelGodMain& artifacts() { return model<ModelGodMain>(); }
    // Looked up anew at each call, because the tests close and reopen the hall; a panel kept from
    // before could be the old one.
    static Ref<PanelBase> hall() { return ViewManager::instance().checkExisit(kHall); }

    // Takes JSON: owned maps an artifact's id to its stars, and quests maps an id to a list whose
    // first number is the current quest. Both are given to the server's player as the game is
    // started, so that the client begins with the same data.
    void startWith(const char* owned, const char* quests = "{}")
    {
        startGrown([&](Player& player) {
            player.attrs().set("god", json(owned));
            player.record().set("god_task", json(quests));
        });
        // Their own journeys show the tutorials.
        for (const char* group : { "GODWEAPON1", "GODWEAPON2", "GODWEAPON3" })
            model<ModelGuide>().doneGuide(group, /*isForce*/ true);
    }
    void tapTab(Tab tab) { tap(*hall()->_tabBar->tabAt(tab)); }
    void close(const char* panel) { tap(*ViewManager::instance().checkExisit(panel)->_close); }
    // Takes the last card container found, since the hero's view and the hall each show cards.
    String shownCard() const
    {
        return app.findAll<GodImageContainer>().back()->getSelectIndexData()["god_id"].toText();
    }
    // Gives the rows of the last list in their shown order, as id and current quest: "G0005/1" is
    // quest 1 of G0005. Tests can thus check order and progress together.
    std::vector<String> questRows() const
    {
        std::vector<String> ids;
        const auto list = app.findAll<List>().back();
        for (const auto& row : list->rows())
            ids.push_back(row->data()["god_id"].toText() + "/" + row->data()["data"][0].toText());
        return ids;
    }
    // Taps a point inside the row, 220 to the right of its origin and 70 below, and then leaves a
    // second for the reply and the list to settle.
    void tapQuest(const String& gid)
    {
        app.tap(app.findName("god_quest_" + gid)->toGlobal({ 220, 70 }));
        app.run(1);
    }
    // Compares artifacts and quests as JSON text, so a difference at any depth shows up, then both
    // kinds of stones and the coins. Call it once the reply has arrived, or the client will still
    // lag behind.
    void expectAsTheServerHasIt()
    {
        server.withPlayer([](Player& player) {
            EXPECT_EQ(writeJson(userModel().attrs["god"]), writeJson(player.attrs()["god"]));
            EXPECT_EQ(writeJson(userModel().god_task), writeJson(player.record()["god_task"]));
            EXPECT_EQ(artifacts().getStoneNumGet(), player.count("I4608"));
            EXPECT_EQ(artifacts().getStoneNumStar(), player.count("I4610"));
            EXPECT_EQ(userModel().coin, player.count("coin"));
        });
    }
    void startLesson(const char* group) // Of steps that point at the button at the right.
    {
        const Value step = json(R"({"mask": {"x": 521, "y": 775, "yy": 50, "w": 164, "h": 78}})");
        // The lesson must be in the table before newGuide is asked for it by name. Its single
        // chain holds three equal steps.
        gameModel().cfg_Guide.set(group, Value::list({ Value::list({ step, step, step }) }));
        model<ModelGuide>().guide = model<ModelGuide>().newGuide(group);
    }
};

TEST_F(ArtifactJourney, theFirstSummonOpensTheOtherTabs)
{
    startWith("{}");
    // Kept to show later that owning an artifact raises a hero's values.
    const double magic = userModel().getAvatarById("A001")->attributes.ap1;
    app.findAll<RoleScene>().at(0)->setRolePosition(600, 300);
    app.step();
    tapName("building_5");
    app.run(0.5);
    see("first-visit");
    // Without an artifact the bag stays shut, and the link leads to the summoning instead.
    tapTab(Bag);
    EXPECT_EQ(lastToast(), text(kNoArtifact));
    tapName("god_link");
    EXPECT_EQ(hall()->_tabBar->selectedIndex(), Summon);
    tapName("god_mascot");
    app.run(2);

    tapName("god_summon");
    see("called");
    tapName("god_summon"); // Does nothing meanwhile.
    ASSERT_TRUE(app.runUntil([this] { return app.findName("G0005") != nullptr; }, 2));
    app.run(1.9);
    see("reveal");
    // During the reveal the hall can't be closed; playingGet_mc tells when the show is over.
    EXPECT_FALSE(app.tap(*hall()->_close));
    ASSERT_TRUE(app.runUntil([] { return !artifacts().playingGet_mc; }, 2));
    see("summoned");
    tapName("god_summon"); // It was meant for the reveal.
    EXPECT_EQ(server.received("user.god_buy").size(), 1U);
    EXPECT_EQ(lastToast(), msg(35157, { "不沉的纸船" }));
    EXPECT_EQ(artifacts().checkOwnGodNum(), 1);
    EXPECT_GT(userModel().getAvatarById("A001")->attributes.ap1, magic);
    expectAsTheServerHasIt();

    close(kHall);
    EXPECT_TRUE(isInCity());
    open(kHall);
    // The mark for a new artifact outlasts closing the hall and goes when the bag is opened.
    EXPECT_TRUE(app.findName("godbagtag"));
    tapTab(Bag);
    app.run(2);
    see("bag");
    EXPECT_FALSE(app.findName("godbagtag"));
    // With a single card there is nothing to turn to, so both arrows are off.
    EXPECT_FALSE(app.find<C_Button>("god_left")->getEnabled());
    EXPECT_FALSE(app.find<C_Button>("god_right")->getEnabled());
    // The way to a hero and back must end at the tab it started from.
    tapName("god_hero_A021");
    tap(kConfirm);
    tapName("back");
    EXPECT_EQ(hall()->_tabBar->selectedIndex(), Bag);
}

TEST_F(ArtifactJourney, theCardOfTheBagGetsAStarAndIsRecast)
{
    // Five stars are the most an artifact can have, as the toast below shows, so only the other
    // two can still rise.
    startWith(R"({"G0005": 5, "G0008": 2, "G0007": 0})");
    open(kHall);
    tapTab(Star);
    see("all-stars");
    tapName("god_star");
    EXPECT_EQ(lastToast(), text(kAllStars));
    tapTab(Bag);
    for (const char* arrow : { "god_left", "god_right", "god_right", "god_right", "god_left" })
        tapName(arrow);
    EXPECT_EQ(app.findAll<GodStarSprite>().size(), 1U) << "Cards that were left are empty.";
    // The star tab takes over the card chosen in the bag and doesn't start with the first one.
    tapName("god_to_star");
    EXPECT_EQ(shownCard(), "G0008");
    see("star-up");

    tapName("god_star");
    tapName("god_star"); // Does nothing meanwhile.
    ASSERT_TRUE(app.runUntil([this] { return app.findName("godstarup") != nullptr; }, 2));
    app.run(0.4);
    see("star-lights");
    // G0008 goes from 2 stars to 3, and the show follows: first the node numbered 2, half a second
    // later the one numbered 3, with the former gone.
    EXPECT_TRUE(app.findName("godshow2"));
    app.run(0.5);
    EXPECT_TRUE(app.findName("godshow3") && app.findName("godshow13") && !app.findName("godshow2"));
    ASSERT_TRUE(app.runUntil([this] { return !app.findAll<PanelGodStar>().at(0)->isBusy; }, 3));
    tapName("god_star"); // It was meant for the show.
    EXPECT_EQ(userModel().attrs["god"]["G0008"], 3);
    EXPECT_EQ(server.received("user.god_up").size(), 1U);
    expectAsTheServerHasIt();

    tapTab(Recast);
    see("recast");
    tapName("god_recast");
    see("recast-question");
    tap(kCancel);
    // Holds for one request: the same recast goes through further down.
    server.refuse("user.god_recast", { kNoOther });
    tapName("god_recast");
    tap(kConfirm);
    ASSERT_TRUE(waitFor(kNoOther));
    app.run(0.5);
    tap(kConfirm);
    see("recast-refused");
    // A refused recast must release the cards again, or the player would be stuck at this one.
    tapName("god_left");
    EXPECT_NE(shownCard(), "G0008") << "The cards can be turned again.";
    tapName("god_right");
    EXPECT_EQ(shownCard(), "G0008");
    tapName("god_recast");
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return app.findName("godcast") != nullptr; }, 4));
    app.run(0.5);
    see("wipe");
    EXPECT_GT(app.findName("god_stones")->scaleX(), 1) << "Stones came back.";
    app.run(0.7);
    EXPECT_FALSE(artifacts().checkUserOwnGodById("G0008"));
    // The new artifact is added behind the others, so the last key is the card to be shown.
    EXPECT_EQ(shownCard(), userModel().attrs["god"].keys().back());
    expectAsTheServerHasIt();
}

TEST_F(ArtifactJourney, questsCountWhatThePlayerDoes)
{
    // G0008 has no quest entry and therefore stands at quest 0, while the other two are at 1.
    startWith(R"({"G0005": 1, "G0008": 0, "G0001": 0})", R"({"G0005": [1, 0], "G0001": [1, 0]})");
    // The rank is set on both sides, because the game is already running and the client wouldn't
    // notice a change at the server alone.
    server.withPlayer([](Player& player) { player.hero("A900").set("rank", 2); });
    userModel().avatars["A900"].set("rank", 2);
    open(kHall);
    EXPECT_TRUE(app.findName("godTasktag"));
    const Point link = middleOfName(app, "god_link");
    // Let go outside the hall, the link does nothing. Let go 200 to the right and below but still
    // inside, it opens the quests, even though the finger has left the link.
    app.drag(link, { link.x, 5 }); // Out of the hall.
    EXPECT_EQ(hall()->_tabBar->selectedIndex(), Summon);
    app.drag(link, { link.x + 200, link.y + 200 });
    app.run(1);
    see("quests");
    // The quest that can be claimed comes first. After the claim G0008 moves on to quest 1, which
    // isn't fulfilled, and drops to the end.
    EXPECT_THAT(questRows(), ElementsAre("G0008/0", "G0005/1", "G0001/1"));
    tapQuest("G0005");
    EXPECT_EQ(lastToast(), text(22113));

    const int stones = artifacts().getStoneNumGet();
    tapQuest("G0008");
    see("reward");
    EXPECT_EQ(artifacts().getStoneNumGet(), stones + 2);
    EXPECT_THAT(questRows(), ElementsAre("G0005/1", "G0001/1", "G0008/1"));
    EXPECT_FALSE(app.findName("godTasktag"));
    expectAsTheServerHasIt();
    closePanel("PanelReward");
    app.run(0.5);

    tapName("god_hero_A900");
    tap(kConfirm);
    EXPECT_TRUE(isOpen("PanelRoleInfo"));
    // Changed at the server only: the client has to learn of it on the way back from the hero.
    // Both quests of G0001, 1 and then 2, are fulfilled by it, so its row stays on top after the
    // claim.
    server.withPlayer([](Player& player) {
        player.hero("A900").set("rank", 3);
        player.hero("A900").set("star", 3);
    });
    close("PanelRoleInfo");
    tapTab(Quests);
    EXPECT_THAT(questRows(), ElementsAre("G0001/1", "G0008/1", "G0005/1"));
    tapQuest("G0001");
    EXPECT_THAT(questRows(), ElementsAre("G0001/2", "G0008/1", "G0005/1"));
}

TEST_F(ArtifactJourney, aHeroWonInBetweenCountsOnComingBackToTheQuests)
{
    startWith(R"({"G0003": 0})");
    open(kHall);
    tapTab(Quests);
    tapName("god_hero_A015");
    tap(kConfirm);
    // The heroes are won at the server while the hall is left. If the quests weren't brought up to
    // date on coming back, the tap would not move G0003 from 0 to 1.
    server.withPlayer([](Player& player) {
        for (const char* hero : { "A015", "A016" })
            player.gain(hero, 1);
    });
    tapName("back");
    app.run(1);
    see("quests-again");
    tapQuest("G0003");
    EXPECT_THAT(questRows(), ElementsAre("G0003/1"));
}

TEST_F(ArtifactJourney, theLastClaimEmptiesTheList)
{
    // Quest 4 is the last of G0001; once claimed it leaves no row, and a text takes the place of
    // the list.
    startWith(R"({"G0001": 0})", R"({"G0001": [4, 0]})");
    server.withPlayer([](Player& player) { player.hero("A900").set("star", 5); });
    open(kHall);
    tapTab(Quests);
    tapQuest("G0001");
    closePanel("PanelReward");
    app.run(0.5);
    see("no-quests");
    EXPECT_TRUE(app.findText(text(22033)));
    EXPECT_TRUE(app.findAll<ItemGodTask>().empty());
}

TEST_F(ArtifactJourney, aHerosViewLeadsIntoTheHallAndBack)
{
    startWith(R"({"G0002": 1})");
    announce(MainEvent::BREAK_ROLEINFO, Value::record({ { "id", "A900" }, { "type", "equip" } }));
    app.run(0.6);
    tapName("menu_itemmenu_god");
    see("hero-view");
    // The next artifact, G0001, isn't owned, so its card offers a way to the summoning and none to
    // the stars.
    tapName("god_right");
    see("hero-view-locked");
    EXPECT_FALSE(app.findName("god_to_star")->visible());
    tapName("god_to_summon");
    EXPECT_EQ(hall()->_tabBar->selectedIndex(), Summon);
    close(kHall);
    // The hero's view stayed open beneath the hall and still shows the card it was left with.
    EXPECT_EQ(shownCard(), "G0001");

    tapName("god_left");
    const double armour = userModel().getAvatarById("A900")->attributes.dp0;
    tapName("god_to_star");
    tapName("god_star");
    // The bonus counts as soon as the star is granted, not only when the show has ended.
    EXPECT_GT(userModel().getAvatarById("A900")->attributes.dp0, armour);
    close(kHall); // In the middle of the show.
    EXPECT_EQ(shownCard(), "G0002");
    close(kHeroView);
    EXPECT_TRUE(isOpen("PanelRoleInfo"));
    // Runs on past the end of the show that was left, so that anything still scheduled comes due
    // without its panel.
    app.run(5);
}

TEST_F(ArtifactJourney, refusalsLeaveAWayOn)
{
    startWith(R"({"G0005": 0})");
    open(kHall);
    // The flag is set by hand, as if the show had begun, and the reply is handed straight to the
    // hall. A reply without a new artifact must lower the flag again, or the hall would stay
    // locked.
    artifacts().playingGet_mc = true;
    hall()->command()->serverDispatch("god_buy", json(R"({"data": {"new_god": null, "god": {}}})"));
    EXPECT_EQ(lastToast(), text(kNoOther));
    EXPECT_FALSE(artifacts().playingGet_mc);
    EXPECT_EQ(artifacts().checkOwnGodNum(), 1);

    tapTab(Star);
    startLesson("GODWEAPON3");
    // The lesson waits while a tapped step is carried out. It must stop waiting after a refusal as
    // well as after a finished show, or the player could tap nothing more.
    server.refuse("user.god_up", { kAllStars });
    tapName("god_star");
    ASSERT_TRUE(waitFor(kConfirm));
    app.run(0.4);
    EXPECT_FALSE(model<ModelGuide>().isWaiting());
    tap(kConfirm);
    tapName("god_star");
    EXPECT_TRUE(model<ModelGuide>().isWaiting());
    app.run(4);
    EXPECT_FALSE(model<ModelGuide>().isWaiting());
    EXPECT_EQ(userModel().attrs["god"]["G0005"], 1);

    model<ModelGuide>().skipGuide();
    tapTab(Recast);
    // Puts in 1 and keeps the old amount in one step, so that it can be given back after the
    // question about too few coins.
    const int coins = std::exchange(userModel().coin, 1);
    tapName("god_recast");
    EXPECT_EQ(alertText(), text(kMoreCoins));
    tap(kCancel);
    userModel().coin = coins;
    // Artifacts are still left to get, but none that suit the two remaining heroes, so the toast
    // differs from the one for owning everything. Both are decided in the client, and no recast is
    // sent.
    userModel().attrs["god"].set("G0001", 0);
    userModel().attrs["god"].set("G0002", 0);
    for (const String& hero : userModel().avatars.keys())
        if (hero != "A900" && hero != "A001")
            userModel().avatars.erase(hero);
    tapName("god_recast");
    EXPECT_EQ(lastToast(), text(22029));
    for (const String& gid : gameModel().cfg_God.keys())
        userModel().attrs["god"].set(gid, 0);
    tapName("god_recast");
    EXPECT_EQ(lastToast(), text(kNoOther));
    EXPECT_TRUE(server.received("user.god_recast").empty());
    tapTab(Bag);
    // With every artifact owned there is nothing to recast into, so the button doesn't leave the
    // bag.
    tapName("god_to_recast");
    EXPECT_EQ(hall()->_tabBar->selectedIndex(), Bag);
}

TEST_F(ArtifactJourney, aShowThatThePlayerLeavesIsOverAtTheNextVisit)
{
    startWith(R"({"G0005": 0})");
    // Each action is done twice, and each time the hall is closed half a second into it. Had the
    // first show left something locked, the second visit would send no request and the count would
    // stay at 1.
    for (const auto& [tab, button, method] :
        { std::tuple(Summon, "god_summon", "user.god_buy"), { Recast, "god_recast", "user.god_recast" } }) {
        for (size_t visit = 1; visit <= 2; ++visit) {
            open(kHall);
            tapTab(tab);
            tapName(button);
            if (tab == Recast)
                tap(kConfirm);
            app.run(0.5);
            ViewManager::instance().closeAllPanel(true); // The home button.
            app.run(1);
            EXPECT_EQ(server.received(method).size(), visit);
            expectAsTheServerHasIt();
        }
    }
    open(kHall);
    tapTab(Bag);
    // One artifact at the start and two summoned make three; the two recasts replace one by
    // another and don't change the number.
    EXPECT_EQ(artifacts().checkOwnGodNum(), 3);
    EXPECT_TRUE(userModel().attrs["god"].has(shownCard()));
}

using ArtifactBattle = Battlefield;

TEST_F(ArtifactBattle, aHeroFightsWithTheBonusOfAnArtifact)
{
    // Starts a battle with the given artifacts and returns the leader's full health and the stars
    // the unit carries. The stage is copied first, so that setting its id and type leaves the
    // configuration as it is.
    const auto leaderWith = [this](const char* owned) {
        userModel().attrs.set("god", json(owned));
        const Value stage = gameModel().cfg_Combat["C1013"].copyValues();
        stage.set("id", "C1013");
        stage.set("type", ModelPVE::NORMAL);
        model<ModelPVE>().type = ModelPVE::NORMAL;
        const auto battle = make<FightData>();
        battle->setPVEData(stage);
        battle->type = ModelPVE::FIGHT; // No server hears of it.
        begin(battle);
        for (const auto& unit : fight().init1List)
            if (unit->id() == "A900")
                return std::pair(unit->hpMax, unit->god);
        // Reached only when the leader isn't among the units. Zero health on all sides then makes
        // the comparisons below fail.
        return std::pair(0, 0);
    };
    const auto plain = leaderWith(R"({"G0005": 5})"); // Not one of the leader's.
    // An artifact without stars already adds health, and three stars add more.
    const auto fresh = leaderWith(R"({"G0001": 0})"), starred = leaderWith(R"({"G0001": 3})");
    EXPECT_GT(fresh.first, plain.first);
    EXPECT_GT(starred.first, fresh.first);
    EXPECT_EQ(std::pair(plain.second, starred.second), std::pair(0, 3)) << "The glow shows its stars.";
}

}
