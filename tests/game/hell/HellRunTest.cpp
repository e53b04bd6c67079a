/*
 * Checks the model of a run through the floors of hell and the map it builds for each room. Server
 * replies go in through updateData, and the tests then read events, wounds, boss data and quiz
 * answers back. Maps are compared in their written form: the entry, the road and a list of
 * ornaments, joined by "#".
 */
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/HellMap.h"
#include "tests/game/GameTest.h"
#include "tests/game/JsonText.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

class HellRun : public GameTest {
protected:
    // Feeds the position in as a server reply would. The room is an index into the events, so room
    // 0 is the first one.
    void standAt(int floor, int room, const char* events, bool isOver = false)
    {
        run.updateData(Value::record({ { "stage", Value::list({ floor, room, "" }) },
            { "events", json(events) }, { "event_over", isOver } }));
    }

    ModelHellScene& run = model<ModelHellScene>();
};

}

TEST_F(HellRun, isClearedOnlyByTheWonBattleOfTheTopFloor)
{
    // Room 1 holds the battle. It clears the run only when it is over and the floor is 18; the
    // finished recovery in room 0 does not.
    const struct {
        int floor, room;
        bool isOver, isPass;
    } cases[] { { 18, 1, true, true }, { 18, 1, false, false }, { 18, 0, true, false },
        { 17, 1, true, false } };
    for (const auto& [floor, room, isOver, isPass] : cases) {
        standAt(floor, room, R"(["recover#1", "battle"])", isOver);
        EXPECT_EQ(run.isPass(), isPass) << floor << " " << room;
        EXPECT_EQ(run.nextEventType(), room == 0 ? "battle" : "");
    }
    // Adding one to this room would overflow an int, so looking for the next event must not rely
    // on that sum.
    standAt(1, INT32_MAX, "[]");
    EXPECT_EQ(run.currentEventType() + run.nextEventType(), "");
}

TEST_F(HellRun, onlyABattlesWoundsReachTheFormation)
{
    // Neither the wounds nor the gold of this reply reach the user. The second reply carries
    // "hell_avatars" and leaves the flag at its default, and both arrive.
    run.updateData(json(R"({"avatars": {"A001": {"hpp": 1}}, "syn_data": {"gold": 5}})"), false);
    EXPECT_TRUE(user.hell["avatars"].isNone());
    EXPECT_EQ(user.gold, 0);
    run.updateData(json(R"({"hell_avatars": {"A001": {"hpp": 2}}, "syn_data": {"gold": 5}})"));
    EXPECT_EQ(user.hell["avatars"]["A001"]["hpp"], 2);
    EXPECT_EQ(user.gold, 5);
}

TEST_F(HellRun, theBossCarriesItsLastWounds)
{
    run.battle = json(R"({"uid": "W101", "team": [["M08", [[{"id": "W003"}, {"id": "W101", "boss": 1}]]]]})");
    EXPECT_EQ(run.bossData()["hpp"], 1000);
    EXPECT_EQ(run.bossData()["mpp"], -1);
    EXPECT_TRUE(run.bossData()["message"]["name"]);
    // W101 is listed twice and the later entry counts, so hpp is 400 and not 9.
    run.battle.set("extra",
        json(R"([{"id": "W101", "hpp": 9}, {"id": "W101", "hpp": 400, "mpp": 70}, {"id": "W003"}])"));
    EXPECT_EQ(run.bossData()["hpp"], 400);
    EXPECT_EQ(run.bossData()["mpp"], 70);
    run.battle = json(R"({"team": 3})");
    EXPECT_TRUE(run.bossData().isNone());
}

TEST_F(HellRun, theArrowsLeaveOutTheEntry)
{
    EXPECT_THAT(run.getArrowShowType("503", "201"), ElementsAre(1));
    EXPECT_THAT(run.getArrowShowType("501", "400"), ElementsAre(2, 3, 4));
    EXPECT_THAT(run.getArrowShowType("502", "102"), ElementsAre());
    EXPECT_NEAR(run.getRolePositionPoint("603")->x, 427.2, 1e-9);
    EXPECT_NEAR(run.getRolePositionPoint("603")->y, 675.2, 1e-9);
}

TEST_F(HellRun, theNextRoomIsEnteredAcrossFromTheExit)
{
    // Leaving by 1 means entering by 3, and leaving by 2 by 4, and the other way round; the last
    // digit of the first number is that entry. When a battle follows, road 201 joins sides 1 and 3
    // and road 202 joins 2 and 4.
    const struct {
        int floor, room, leftBy;
        const char* map;
    } cases[] {
        { 3, 1, 1, "503#201#" }, { 3, 1, 2, "504#202#" }, { 3, 1, 3, "501#201#" }, { 3, 1, 4, "502#202#" },
        { 3, 0, 2, "504#301#" }, // No battle follows: any road.
        { 18, 1, 4, "502#102#" },
        { 0, 0, 0, "503#302#4,4,4,4" }, // A new run has the first floor's ornaments.
    };
    for (const auto& [floor, room, leftBy, map] : cases) {
        standAt(floor, room, R"(["gold", "item", "battle"])");
        EXPECT_THAT(HellMap::makeNext(run, leftBy).getWriteMapData(), testing::StartsWith(map));
    }
}

TEST_F(HellRun, aSpoiltMapStillHasAWayThrough)
{
    EXPECT_EQ(HellMap::read("503#201#1,0,3,2").getWriteMapData(), "503#201#1,0,3,2");
    // Road 202 does not touch entry 1, so the open road 400 replaces it, and the unreadable
    // ornaments become zeros.
    EXPECT_EQ(HellMap::read("501#202#x").getWriteMapData(), "501#400#0,0,0,0");
    EXPECT_EQ(HellMap::read("").getWriteMapData(), "504#400#0,0,0,0");
}

TEST_F(HellRun, aQuizKeepsItsAnswersAndMakesDoWithFewHeroes)
{
    standAt(1, 0, R"(["af#1#2"])");
    game.cfg_Hell.set("af_all", json(R"(["A001", "A003", "A005", "A007", "A009"])"));
    chances = { 0.2, 0, 0, 0, 0.99 };
    // The second call must repeat the first order instead of drawing again. Clearing afOptionArr
    // asks for a new quiz, which gives two answers when only two heroes are configured.
    EXPECT_EQ(run.quizAnswers().toText(), "A001,A005,A003,A007");
    EXPECT_EQ(run.quizAnswers().toText(), "A001,A005,A003,A007");
    run.afOptionArr = {};
    game.cfg_Hell.set("af_all", json(R"({"a": "A003", "b": "A001"})"));
    EXPECT_EQ(run.quizAnswers().toText(), "A001,A003");
}
