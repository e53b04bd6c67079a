/*
 * Drives the line-up screen with taps and drags and compares what the user keeps with what is
 * sent. open() chooses the mode in the shared ModelPVE, may store a team, and shows the panel;
 * tapTile() and drag() then change seats, and stored() reads the result. A team is two lists,
 * front row and back row, written by rows() as "A001,A002|A003". Which team getEmbattleId()
 * returns depends on the mode and dungeon in the model, so these are set first.
 */
#include "game/data/AvatarData.h"
#include "game/view/control/ItemIcon.h"
#include "platform/ui/List.h"
#include "tests/game/pve/CampaignFixture.h"

namespace {

class Formation : public CampaignFixture {
protected:
    // With this set, the campaign leaves the team as it finds it; otherwise opening its screen
    // would fill the free seats.
    Formation() { LocalStore::setString(LocalStore::AUTO_EMBATTLE, "true"); }

    void open(int mode, int subMode, const char* team = nullptr)
    {
        views.closeAllPanel(true);
        asked.clear();
        pve.type = mode;
        pve.signType = subMode;
        pve.select = json(R"({"id": "C1003", "battleId": "B01", "bigid": "P01", "index": 2, "energy": 1})");
        pve.cycleSel = game.getCycle("P01");
        // After the mode and dungeon are set, because they decide whose team is written. Without a
        // team the stored one stays.
        if (team)
            user.setEmbattleId(json(team));
        showPanel("PanelEmbattle");
        app.run(0.5);
    }
    void tapTile(const String& id)
    {
        for (const auto& tile : app.findAll<ItemIcon>())
            if (const auto hero = tile->data().as<AvatarData>(); hero && tile->owner() && hero->id == id) {
                app.tap(tile->toGlobal({ 46, 20 }));
                return app.run(0.4);
            }
        ADD_FAILURE() << "no tile of " << id;
    }
    // Takes a seated hero as "seat A002" or a place as row and column from zero, so "1_1" is the
    // second place at the back.
    Point seat(const String& name) const { return app.findName(name)->toGlobal({ 46, 46 }); }
    void drag(const String& hero, Point to)
    {
        app.drag(seat("seat " + hero), to);
        app.run(0.4);
    }
    static String rows(const Value& team) { return team[0].toText() + "|" + team[1].toText(); }
    String stored() { return rows(user.getEmbattleId()); }
};

}

TEST_F(Formation, fillsTheFrontByReachThenTheBack)
{
    open(ModelPVE::GRAVE, 0);
    for (const char* hero : { "A001", "A004", "A003", "A006", "A005", "A007" })
        tapTile(hero);
    EXPECT_EQ(toasted(), msg(20223));
    const Value team = user.getEmbattleId();
    EXPECT_EQ(team[1].toText(), "A006,A005");
    std::vector<int> reaches;
    for (const auto& [index, id] : team[0].entries()) {
        reaches.push_back(user.getAvatarById(id.toText())->range());
        // Seats run from right to left, 117 apart: 493, 376, 259.
        EXPECT_EQ(app.findName("seat " + id.toText())->x(), 493 - 117 * index.toInt());
    }
    EXPECT_TRUE(std::ranges::is_sorted(reaches));
    // Equal reaches would pass as sorted too; this makes the order count.
    EXPECT_LT(reaches.front(), reaches.back());
    tapTile("A006");
    EXPECT_EQ(user.getEmbattleId()[1].toText(), "A005");
    // A005 has moved up to the first seat at the back, one step beyond the front's third: 493 - 3
    // * 117 = 142.
    EXPECT_EQ(app.findName("seat A005")->x(), 142);
}

TEST_F(Formation, scrollingTheHeroesSeatsNobody)
{
    for (const String& id : game.cfg_Avatar.keys())
        user.avatars.set(id, user.avatars["A001"].copyValues());
    open(ModelPVE::GRAVE, 0, R"([["A001"], []])");
    const auto top = [this] { return app.findAll<List>().back()->scrollY(); };
    const double before = top();
    app.drag({ 320, 700 }, { 320, 500 });
    app.run(1);
    EXPECT_GT(top(), before);
    EXPECT_EQ(stored(), "A001|");
}

TEST_F(Formation, dragsSwapReturnOrUnseat)
{
    open(ModelPVE::GRAVE, 0, R"([["A001"], ["A002"]])");
    const Point home = seat("seat A002");
    // Neither a free place in the same row nor the drop at 320, 600 moves the hero.
    drag("A002", seat("1_1"));
    drag("A002", { 320, 600 });
    EXPECT_EQ(stored(), "A001|A002");
    EXPECT_EQ(seat("seat A002"), home);
    drag("A001", home);
    EXPECT_EQ(stored(), "A002|A001");
    drag("A002", seat("1_1"));
    EXPECT_EQ(stored(), "|A001,A002");
    // The back may not be manned while the front has free seats, so nobody enters.
    tapName("enter");
    EXPECT_EQ(toasted(), msg(20945));

    // A press that strays 200 away and comes back to 10 is no tap any more, although it ends close
    // to where it began.
    const Point bench = seat("seat A001");
    app.touch(0, TouchPhase::Began, bench);
    for (const double aside : { 0, 200, 10 }) {
        app.step();
        app.touch(0, TouchPhase::Moved, { bench.x, bench.y + aside });
    }
    app.step();
    app.touch(0, TouchPhase::Ended, { bench.x, bench.y + 10 });
    app.run(0.4);
    EXPECT_EQ(stored(), "|A001,A002") << "Who thinks better of it unseats nobody.";
    // Only 20 from the start, which still counts as a tap and unseats.
    drag("A001", { home.x + 20, home.y });
    EXPECT_EQ(stored(), "|A002");
}

TEST_F(Formation, theCampaignFillsItselfUntilItsFirstUnseating)
{
    LocalStore::setString(LocalStore::AUTO_EMBATTLE, "");
    open(ModelPVE::GRAVE, 0, R"([["A001"], []])");
    // Unseating in a dungeon does not end the campaign's own filling.
    tapTile("A001");
    open(ModelPVE::NORMAL, 0);
    EXPECT_EQ(user.getCurrentTeamCount(), 5);
    tapTile("A900");
    EXPECT_EQ(toasted(), msg(30265, { user.name }));
    tapTile(user.getEmbattleId()[1][0].toText());
    open(ModelPVE::NORMAL, 0);
    EXPECT_EQ(user.getEmbattleId()[1].size(), 1);
}

TEST_F(Formation, aStageWithFewerSeatsLeavesOutTheLastUntilTheNext)
{
    user.setEmbattleId(json(R"([["A001", "A002", "A900"], ["A003", "A004"]])"));
    const String whole = stored();
    // Two seats in front and one at the back. A002 and A004 are left out, while A900 stays
    // although it is last in its row.
    game.cfg_Combat["C1003"].set("team_line", json("[2, 1]"));
    openStage("C1003");
    tapName("formation");
    EXPECT_TRUE(app.findText(msg(21701)) && app.findText(msg(21714))) << "One seat is no row.";
    tapName("enter");
    EXPECT_EQ(rows(asked[MainEvent::START_FIGHT]["myteam"]), "A001,A900|A003");
    openStage("C1006");
    tapName("start");
    // The shortened team was sent but not stored, so the next stage gets all five.
    EXPECT_EQ(rows(asked[MainEvent::START_FIGHT]["myteam"]), whole);
}

TEST_F(Formation, onlyWomenEnterTheirDungeon)
{
    // Index 4 is Thursday, the day of kNow, with Sunday as 0.
    game.cfg_CyclePve["P03"]["week_day"].set(4, 1);
    const auto offered = [this] {
        std::set<int> sexes;
        for (const auto& tile : app.findAll<ItemIcon>())
            if (const auto hero = tile->data().as<AvatarData>(); hero && tile->owner())
                sexes.insert(game.cfg_Avatar[hero->id]["tl"][0].toInt());
        return sexes;
    };
    showPanel("PanelGrave");
    tapName("enter P03");
    tapName("formation");
    EXPECT_THAT(offered(), testing::ElementsAre(0));
    openStage("C1003");
    tapName("formation");
    EXPECT_THAT(offered(), testing::ElementsAre(0, 1));
}

TEST_F(Formation, eachDungeonKeepsItsOwnLineUp)
{
    pve.type = ModelPVE::GRAVE;
    for (const auto& [id, row] : game.cfg_CyclePve.entries()) {
        pve.cycleSel = game.getCycle(id.toText());
        // Empty before its own team is stored: nothing leaks in from the dungeons already visited.
        EXPECT_EQ(stored(), "|");
        user.setEmbattleId(json(R"([["A001"], []])"));
        EXPECT_EQ(stored(), "A001|");
    }
}

TEST_F(Formation, eachModeStartsInItsOwnWay)
{
    pve.pvpFight = json(R"({"rank": 7, "ruid": "rival"})");
    model<ModelHellScene>().currentFloor = 4;
    model<ModelGraveOre>().teamIndex = 2;
    user.attrs.set("grave_battle", Value::record());
    const struct {
        int mode, subMode;
        std::string_view event;
        const char* key;
        Value value;
        const char* bench;
    } cases[] {
        { ModelPVE::NORMAL, 0, MainEvent::START_FIGHT, "bid", "B01", "A004,A003" },
        { ModelPVE::GRAVE, 0, MainEvent::START_FIGHT, "pid", "P01", "A003,A004" },
        { ModelPVE::PVP, 0, MainEvent::START_FIGHT_SERVER, "ruid", "rival", "A003,A004" },
        { ModelPVE::HELL, 0, MainEvent::START_FIGHT_SERVER, "stage", 4, "A003,A004" },
        { ModelPVE::GRAVEORE, 1, MainEvent::START_FIGHT_SERVER, "target_team_index", 2, "A003,A004" },
    };
    for (const auto& [mode, subMode, event, key, value, bench] : cases) {
        SCOPED_TRACE(mode);
        open(mode, subMode, R"([["A900", "A001", "A002"], ["A003", "A004"]])");
        tapName("enter");
        EXPECT_EQ(asked[event][key], value);
        // Among these modes only the campaign sends the back row in the other order; the stored
        // one stays as it was.
        EXPECT_EQ(rows(asked[event]["myteam"]), String("A900,A001,A002|") + bench);
        EXPECT_EQ(stored(), "A900,A001,A002|A003,A004");
    }
    // With signType 1 this mode edits a separate team, which holds A900 alone, and the button
    // saves instead of starting a fight.
    open(ModelPVE::PVP, 1);
    EXPECT_FALSE(app.findName("back")->visible());
    tapName("enter");
    EXPECT_EQ(rows(asked[MainEvent::SAVE_TEAM]["team"]), "A900|");
}

TEST_F(Formation, theTowerAsksForMoreOnlyWhileSomebodyLives)
{
    // Heroes without an entry count as living, so A001 alone is questioned.
    user.hell = Value::record({ { "avatars", Value::record() } });
    open(ModelPVE::HELL, 0, R"([["A001"], []])");
    tapName("enter");
    EXPECT_EQ(question(), msg(30160, { 5 }));
    // Now everyone but A001 is at 0. Nobody could join, so the fight starts without a question.
    for (const String& id : user.avatars.keys())
        user.hell["avatars"].set(id, Value::record({ { "hpp", id == "A001" ? 1 : 0 } }));
    open(ModelPVE::HELL, 0);
    tapName("enter");
    EXPECT_TRUE(asked.has(MainEvent::START_FIGHT_SERVER));
}

TEST_F(Formation, aRobberyEndsWithItsTime)
{
    game.cfg_SystemSimple.set("grave", json(R"({"limit_time": [5, 30]})"));
    open(ModelPVE::GRAVEORE, 1, R"([["A001"], []])");
    // Exactly at the limit the time is already up: five minutes for search_t, thirty for battle_t.
    // Once battle_t is set it decides, though search_t has run out as well.
    user.attrs.set("grave_battle", Value::record({ { "search_t", Value::date(kNow - 5 * 60'000) } }));
    tapName("enter");
    EXPECT_EQ(toasted(), msg(22736));
    user.attrs["grave_battle"].set("battle_t", Value::date(kNow - 30 * 60'000));
    tapName("enter");
    EXPECT_EQ(toasted(), msg(22737));
    EXPECT_TRUE(asked.isEmpty());
}

TEST_F(Formation, aMinerBelongsToOneOfThreeTeams)
{
    model<ModelGraveOre>().currentId = "60";
    open(ModelPVE::GRAVEORE, 0);
    const auto showTeam = [this](int team) { EXPECT_TRUE(app.tap(*app.find<TabBar>("teams")->tabAt(team))); };
    showTeam(1);
    EXPECT_EQ(toasted(), msg(20213));
    tapTile("A003");
    showTeam(1);
    // A003 already serves in the first team and is not seated again.
    tapTile("A003");
    tapTile("A005");
    tapName("enter");
    const Value saved = asked[MainEvent::SAVE_TEAM];
    EXPECT_EQ(saved["tag"], "60");
    EXPECT_EQ(rows(saved["team"][0]) + rows(saved["team"][1]) + rows(saved["team"][2]), "A003|A005||");
}
