/*
 * Checks what is settled before a battle runs: the draws of the random generator, the tuning
 * figures with their scale in pixels, and the description that a stage or battle record is turned
 * into. BattleDescription sets up a player with four heroes, hands a stage to setPVEData and reads
 * the resulting lines and units back, so no battle screen is needed. BattleTuning writes to the
 * configuration table and has ModelFight read it again; those figures are static, so it has to put
 * the usual ones back. Records are shared handles, which is why some tests also check that their
 * input is unchanged.
 */
#include "game/view/layer/fight/FightData.h"

#include "game/data/AvatarData.h"
#include "game/utils/Random.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/Json.h"
#include "tests/game/GameTest.h"
#include "tests/game/JsonText.h"

namespace {

// Each id is followed by a space, the last one too, so the expected texts end in one. The order of
// the records is part of the comparison.
String ids(const Value& records)
{
    String text;
    for (const Value& record : records.items())
        text += record["id"].toText() + " ";
    return text;
}

// The leader alone forms the first group of the line-up and the three companions the second, so a
// test can tell the fighters from the bench.
class BattleDescription : public GameTest {
protected:
    BattleDescription()
    {
        model<ModelGuide>();
        user.leader = "A900";
        for (const char* id : { "A900", "A001", "A002", "A003" }) {
            user.avatars.set(id, json(R"({"lv": 20, "star": 2, "rank": 1, "skills": [5, 4]})"));
            // The record is parsed anew in each round: a single one would be shared by all four
            // heroes and end up with the last id.
            user.avatars[id].set("id", id);
        }
        pve.teamDisn = json("[3, 3]");
        user.setEmbattleId(json(R"([["A900"], ["A001", "A002", "A003"]])"), ModelPVE::NORMAL);
    }
    static Ref<FightData> describe(const Value& stage)
    {
        const auto battle = make<FightData>();
        battle->setPVEData(stage);
        return battle;
    }
    // Gives the record that one enemy entry becomes, with stageKeys as the rest of the stage. The
    // entry goes into the first of the enemy's two groups and comes back as the first of "team2".
    static Value enemy(const char* entry, const char* stageKeys = "{}")
    {
        const Value stage = json(stageKeys);
        stage.set("line", json(R"([["M01", [[], []]]])"));
        stage["line"][0][1][0].push(json(entry));
        return describe(stage)->getLine(0, 0)["team2"][0];
    }

    ModelPVE& pve = model<ModelPVE>();
};

class BattleTuning : public GameTest {
protected:
    ~BattleTuning() override
    {
        // An empty configuration would not do here, since missing keys leave the former values
        // standing.
        configure(R"({"act_ms": 50, "mp_kill": 0.2, "swap_cd_ms": 10000, "line_x": 15000})");
    }
    void configure(const char* config)
    {
        game.cfg_SystemSimple.set("fight_config", json(config));
        ModelFight::updateAttrs();
    }
};

}

TEST(BattleGenerator, repeatsFromItsSeedWhateverTheSecondStreamDoes)
{
    const std::pair<int, std::vector<int>> cases[] { { 1, { 460, 150, 257, 652, 731 } },
        { 12345, { 890, 444, 183, 850, 476 } }, { 2147483647, { 207, 602, 182 } } };
    for (const auto& [seed, draws] : cases) {
        Random::seed = seed;
        for (const int draw : draws) {
            EXPECT_EQ(Random::getRandom(), draw);
            // Drawn in between on purpose: if it moved Random::seed, the next expected draw would
            // differ.
            Random::getRandom2(0);
        }
    }
}

TEST_F(BattleTuning, keepsWhatALaterConfigurationLacksOrSpoils)
{
    // 9999.9 loses its fraction, and 30 ms a tick make 1000 / 30 = 33 ticks a second.
    configure(R"({"act_ms": 30, "mp_kill": 0.3, "swap_cd_ms": 9999.9})");
    EXPECT_EQ(ModelFight::SWAP_CD_MS, 9999);
    // Missing keys, a zero, a text, and a tick longer than a second, which would leave 1000 / 1001
    // = 0 ticks: after each of them the 33 and the 0.3 still stand.
    for (const char* config : { "{}", R"({"act_ms": 0, "mp_kill": "x"})", R"({"act_ms": 1001})" }) {
        configure(config);
        EXPECT_EQ(ModelFight::ACT_NUM, 33);
        EXPECT_EQ(ModelFight::MP_KILL, 0.3);
    }
}

TEST_F(BattleTuning, turnsBattleUnitsIntoPixels)
{
    ModelFight::SCREEN_HEIGHT = 1138;
    ModelFight::updatePixel(2);
    EXPECT_EQ(ModelFight::FIGHT_HEIGHT, 938);
    EXPECT_EQ(ModelFight::ICON_Y, 1118);
    ModelFight::updatePixel(1); // Several lines have a narrower ground.
    // On a line of 15000 the middle, 7500, is pixel 0, and 3750 units to its left are 350 pixels.
    EXPECT_EQ(ModelFight::getPixelX(3750.9), -350);
    EXPECT_EQ(ModelFight::getPixelY(0, 700), -115);
    EXPECT_EQ(ModelFight::getPixelY(-200), -100);
    EXPECT_EQ(ModelFight::getPixelDis(3000, 400), 297);

    configure(R"({"line_x": 20000})");
    // The middle is now at 10000, so 13750 is again 3750 units away from it and again 350 pixels.
    const ModelFight afterLogout;
    EXPECT_EQ(ModelFight::getPixelX(13750), 350) << "a longer line has the same scale";
}

TEST_F(BattleDescription, makesWavesOrLinesOfAStageAndLeavesItAsItWas)
{
    // A copy, because the test sets a key of the stage further down and the table must not change
    // with it.
    const Value stage = game.cfg_Combat["C1011"].copyValues();
    const String before = writeJson(stage), heroes = writeJson(user.avatars["A900"]["skills"]);
    const Ref<FightData> waves = describe(stage);
    EXPECT_EQ(waves->scene.size(), 3);
    // The bench comes in the reverse order of the line-up.
    EXPECT_EQ(ids(waves->getLine(2, 0)["bench1"]), "A003 A002 A001 ");
    EXPECT_GT(waves->power1, user.getAvatarById("A900")->power());
    EXPECT_GT(waves->extraAvatar["a"]["hp0"].toInt(), 0);
    EXPECT_TRUE(waves->getScene(3).isNone());
    EXPECT_EQ(writeJson(describe(stage)->scene), writeJson(waves->scene));
    // The texts were taken before two descriptions were made; a write through a shared handle, to
    // the stage or to a hero's skills, would show here.
    EXPECT_EQ(writeJson(stage), before);
    EXPECT_EQ(writeJson(user.avatars["A900"]["skills"]), heroes);

    // With this key the three waves become three lines of a single scene. The power of the own
    // side does not depend on that.
    stage.set("scene", 1);
    const Ref<FightData> lines = describe(stage);
    EXPECT_EQ(lines->scene.size(), 1);
    EXPECT_EQ(lines->getLineLength(), 3);
    EXPECT_EQ(lines->power1, waves->power1);
}

TEST_F(BattleDescription, addsTheExtrasOfUnitBossAndStage)
{
    const double plain = enemy(R"({"id": "W001", "lv": 50})")["hp0"].toNumber();
    // Shares such as hpp count in thousandths and stop at 1000: 1000 - 300 = 700, but 1000 + 200
    // stays 1000. A factor of 0 is passed over. A boss has its points doubled before extra2 adds
    // its 7; a common unit gets nothing from extra1, while extra_scene reaches it. The id "user"
    // becomes the player's leader.
    const struct {
        const char *entry, *stage, *key;
        Value expected;
    } cases[] {
        { R"({"id": "W001", "lv": 50, "add": {"hpp": -300}})", "{}", "hpp", 700 },
        { R"({"id": "W001", "lv": 50, "add": {"hpp": 200}})", "{}", "hpp", 1000 },
        { R"({"id": "W001", "lv": 50, "mul": {"mp0": 1e-9}, "add": {"mp0": 500}})", "{}", "mpp", 250 },
        { R"({"id": "W001", "lv": 50, "mul": {"hp0": 0}})", "{}", "hp0", plain },
        { R"({"id": "W001", "lv": 50, "boss": 1})", R"({"extra2": {"add": {"hp0": 7}}})", "hp0",
            2 * plain + 7 },
        { R"({"id": "W001", "lv": 50})", R"({"extra1": {"add": {"hp0": 7}}})", "hp0", plain },
        { R"({"id": "W001", "lv": 50})", R"({"extra_scene": [{"mul": {"hp0": 3}}]})", "hp0", 3 * plain },
        { R"({"id": "user", "lv": 5})", "{}", "id", "A900" },
    };
    for (const auto& [entry, stage, key, expected] : cases)
        EXPECT_EQ(enemy(entry, stage)[key].toText(), expected.toText()) << entry << stage;
    // Level 9 and the 2 extra ones give the skill level 11.
    EXPECT_EQ(enemy(R"({"id": "A001", "lv": 9, "add": {"sk0": 2}})")["skills"][0], 11);
}

TEST_F(BattleDescription, countsTheExperienceOfTheLineUpWhateverTheReplyHolds)
{
    for (const char* id : { "A900", "A001", "A002" })
        user.avatars[id].set("exp", 10);
    const int need = user.getAvatarById("A001")->getExpMax();
    ModelFight& battles = model<ModelFight>();
    battles.updateExpAndLv(json(R"({"lv": 999, "exp": 2147483647, "avatars": {"A900": {"lv": 20, "exp": 25},
        "A001": {"lv": 22, "exp": 3}, "A002": {"lv": 20}, "A003": {"lv": 21, "exp": 2147483647}}})"));
    // A900 goes from 10 to 25. A001 rises two levels, yet its gain is what level 20 still lacked
    // plus the new 3. A reply without exp counts as 0, and the huge one stops at kHeld instead of
    // overflowing.
    const int gains[] { 15, need - 10 + 3, 0, kHeld };
    ASSERT_EQ(ids(battles.exps), "A900 A001 A002 A003 ");
    for (int place = 0; place < 4; ++place) {
        EXPECT_EQ(battles.exps[place]["exp"], gains[place]) << place;
        // The odd places are A001 and A003, whose level in the reply is above their 20.
        EXPECT_EQ(battles.exps[place]["up"], place % 2) << place;
    }
    EXPECT_GT(battles.roleExp, 0);

    // A later reply starts the list and the role's gain afresh instead of adding to them.
    battles.updateExpAndLv(json(R"({"avatars": {"A001": {"lv": 20, "exp": 10}}})"));
    EXPECT_EQ(ids(battles.exps), "A001 ");
    EXPECT_EQ(battles.roleExp, 0);
}

TEST_F(BattleDescription, raisesTheLevelsOfEliteStages)
{
    const Value elite = game.cfg_SystemSimple["combat_advanced"];
    elite.set(7, 2);
    elite.set(8, 1.2);
    elite.set(9, 5);
    // The level is 40 * 1.2 + 5 = 53. The 2 takes the place of the unit's own factor 9, so the hit
    // points are twice those of a plain unit of level 53, but for rounding.
    const Value unit = enemy(R"({"id": "W001", "lv": 40, "mul": {"hp0": 9}})", R"({"type": 1})");
    EXPECT_EQ(unit["lv"], 53);
    EXPECT_NEAR(unit["hp0"].toNumber(), 2 * enemy(R"({"id": "W001", "lv": 53})")["hp0"].toNumber(), 2);
}

TEST_F(BattleDescription, offersAutoFightOnBigStagesOnceTheyHaveAllStars)
{
    // The scores are those of the big stages only: C1003 and C1006 are the first two.
    user.attrs.set("combat", json(R"(["B02", 0])"));
    user.attrs.set("combat_info", json(R"({"B01": {"0": {"score": [3, 2]}, "1": {"score": [2, 3]}}})"));
    // A score of 3 brings the offer and a 2 does not, for each mode by itself. C0001 is no big
    // stage and gets none.
    const std::tuple<const char*, int, int> cases[] { { "C1003", ModelPVE::NORMAL, 1 },
        { "C1006", ModelPVE::NORMAL, 0 }, { "C0001", ModelPVE::NORMAL, 0 },
        { "C1003", ModelPVE::ADVANCED, 0 }, { "C1006", ModelPVE::ADVANCED, 1 } };
    for (const auto& [stage, mode, offer] : cases)
        EXPECT_EQ(FightData::getTestData(stage, mode)->autoFight, offer) << stage << " " << mode;
}

TEST_F(BattleDescription, aLocalBattleWithoutAnOwnSideFightsItself)
{
    // Without a line-up for this mode the enemy's side serves as the own one too. An unknown stage
    // gives null, not an empty battle.
    const Value line = FightData::getTestData("C0001", ModelPVE::FIGHT)->getLine(0, 0);
    EXPECT_EQ(writeJson(line["team1"]), writeJson(line["team2"]));
    EXPECT_FALSE(FightData::getTestData("C9999", ModelPVE::FIGHT));
}

TEST_F(BattleDescription, takesItsTitleFromTheTableWhenItHasNone)
{
    // The marks @0 and @1 are filled with name1 and name2 of the battle.
    game.cfg_Combat["C3001"].set("name", "@0 : @1");
    const auto battle = make<FightData>();
    battle->setFightData(json(R"({"id": "C3001", "name1": "a", "name2": "b"})"));
    EXPECT_EQ(battle->getName(), "a : b");
}
