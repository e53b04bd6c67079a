/*
 * Checks how config records for units, ranks, artifacts and map buildings are read from raw JSON,
 * and which defaults or substitutes fill the gaps. Some tests build a record directly; others put
 * rows into the game's tables and go through the static lookups, which answer null for an id
 * without a row. The lookups by id depend on its form, such as the first letter of a unit or the
 * last two digits of a rank.
 */
#include "game/data/AvatarConfig.h"
#include "game/data/GodConfig.h"
#include "game/data/ItemBuildData.h"
#include "game/data/RankConfig.h"
#include "game/data/WarriorData.h"
#include "tests/game/data/PlayerTest.h"

class ConfigRecordsTest : public PlayerTest { };

TEST_F(ConfigRecordsTest, fillAUnitsGapsWithWhatBattlesRelyOn)
{
    // A rate of 0 and an empty res count as missing, just like absent keys: the rate becomes 3 and
    // the picture falls back to the id.
    const WarriorConfig unit(json(R"({"id": "W9", "rate": 0, "tl": [], "res": ""})"));
    EXPECT_EQ(unit.rate, 3);
    EXPECT_EQ(unit.sp, 300);
    EXPECT_EQ(unit.scale, 1);
    EXPECT_EQ(unit.width, 1000);
    EXPECT_EQ(unit.height, 1300);
    EXPECT_EQ(unit.res, "W9");
    // A tl list that lacks its second entry gives the job "j0", but a record without any tl keeps
    // the job empty.
    EXPECT_EQ(WarriorConfig(json(R"({"tl": [1]})")).job, "j0");
    EXPECT_EQ(WarriorConfig(json(R"({"tl": [1]})")).sex, 1);
    EXPECT_EQ(WarriorConfig(json(R"({"id": "W9"})")).job, "");
}

TEST_F(ConfigRecordsTest, nameTheSoundsOfAUnit)
{
    // Type 0 chooses between the first two entries, type 3 reads index 2, and types 1 and 2 read
    // index 3 and 4. A null or empty entry turns into the id plus its index, as in "A1_2" for type
    // 3. A type without an entry gives an empty name.
    const WarriorConfig unit(json(R"({"id": "A1", "sound": [null, "", null, "hit", "cry"]})"));
    const std::pair<int, std::string_view> cases[]
        = { { 0, "A1_1" }, { 1, "hit" }, { 2, "cry" }, { 3, "A1_2" }, { 7, "" } };
    for (const auto& [type, name] : cases)
        EXPECT_EQ(unit.getSound(type), name);
    // A low draw picks the first of the two sounds, index 0.
    chances = { 0.2 };
    EXPECT_EQ(unit.getSound(0), "A1_0");
}

TEST_F(ConfigRecordsTest, findRanksByLineAndNumber)
{
    // The two digits are an index into the line's list, so the rows with a level sit at index 7
    // and 12, and 13 is already past the end.
    game.cfg_Rank.set(
        "RKxxx", json(R"([{}, {}, {}, {}, {}, {}, {}, {"lv": 7}, {}, {}, {}, {}, {"lv": 12}])"));
    EXPECT_EQ(RankConfig::getConfig("RKxxx07")->lv, 7);
    EXPECT_EQ(RankConfig::getConfig("RKxxx12")->lv, 12);
    for (const char* id : { "", "RKxxx", "RKxxx13", "RKxxx-1", "RKxxxab", "RKyyy01" })
        EXPECT_EQ(RankConfig::getConfig(id), nullptr) << id;
}

TEST_F(ConfigRecordsTest, growAnArtifactsTextWithEachCall)
{
    game.cfg_God.set("G9", json(R"({"attr": {"ap0": 100}})"));
    const auto artifact = GodConfig::get_Config("G9");
    const String label = Tools::getLanguageStr(60010);
    // The call changes the artifact: 100 grows by a tenth to 110, and 20 percent of that is 22.
    // The second call goes on from there to 121 and 24.2, so the order of these two lines matters.
    EXPECT_EQ(artifact->getAttrs(20), label + " +110    （+22）\n");
    EXPECT_EQ(artifact->getAttrs(20), label + " +121    （+24.2）\n");
    EXPECT_EQ(GodConfig::get_Config("G0"), nullptr);
}

TEST_F(ConfigRecordsTest, tellUnitsApartByTheirFirstLetter)
{
    user.name = "小灯";
    // A900 carries the player's own name; other heroes keep the one from their row.
    EXPECT_EQ(WarriorData::getConfig("A900")->name, "小灯");
    EXPECT_NE(WarriorData::getConfig("A001")->name, "小灯");
    EXPECT_TRUE(refCast<AvatarConfig>(WarriorData::getConfig("A001")));
    EXPECT_EQ(WarriorData::getConfig("W001")->name, "泥娃子");
    EXPECT_EQ(WarriorData::getConfig("D01")->skills, std::vector<String> { "D01" });
    EXPECT_EQ(WarriorData::getConfig("B1")->res, "B1");
    // A letter without a number has no row, and an unknown first letter belongs to no table.
    for (const char* id : { "", "W", "A", "x" })
        EXPECT_EQ(WarriorData::getConfig(id), nullptr) << id;
}

TEST_F(ConfigRecordsTest, moveABuildingAsItsTableSays)
{
    // Entries 8 and 9 of a building's row replace its y and its index, so -5 becomes -20 and 1
    // becomes 4. x keeps the item's own 757.
    const Value table = json(R"({"3": [0, 0, 0, 0, 0, 0, 0, 0, -20, 4], "4": []})");
    ItemBuildData building;
    building.setData(json(R"({"id": "3", "x": "757", "y": "-5", "index": "1", "scale": "0.7"})"), table);
    EXPECT_EQ(building.x, 757);
    EXPECT_EQ(building.y, -20);
    EXPECT_EQ(building.index, 4);
    EXPECT_EQ(building.scale, 0.7);
    // A building is visible unless told otherwise. The text forms "0" and "false" must hide it as
    // the number 0 does, though both are non-empty strings.
    const std::pair<std::string_view, bool> cases[]
        = { { "{}", true }, { R"({"visible": "1"})", true }, { R"({"visible": "0"})", false },
              { R"({"visible": "false"})", false }, { R"({"visible": 0})", false } };
    for (const auto& [item, isVisible] : cases) {
        building.setData(json(item), table);
        EXPECT_EQ(building.visible, isVisible) << item;
    }
}
