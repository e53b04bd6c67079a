/*
 * Checks how relics add up to the player's attributes. Their level factor, the player's level and
 * the washed extras all take part, and the list shown to the player is sorted by index.
 */
#include "game/view/panel/horcrux/ModelHorcrux.h"

#include "tests/game/data/PlayerTest.h"

namespace {

class Relics : public PlayerTest {
protected:
    Relics()
    {
        setConstant("hor", R"({"lv_attr": [1, 1.2, 1.5]})");
        game.cfg_Horcrux = json(R"({
            "H01": {"index": 10, "unlock_lv": [10, 20], "attrs": {"ap0": 100, "dp0": 0.1}},
            "H11": {"index": 9, "unlock_lv": [10, 20], "attrs": {"dp0": 0.2}}})");
        user.attrs.set("horcrux", json(R"({"H01": {"lv": 3, "wash_add": {"ap0": 180}}, "H11": {"lv": 1}})"));
    }

    ModelHorcrux& relics = model<ModelHorcrux>();
};

TEST_F(Relics, countByThePlayersLevelAndRoundEachByItself)
{
    // Level 10 counts 100 * 1.5 = 150 attack, and level 20 adds the washed part, where 180 counts
    // as 150. Defence is 0.15 and 0.2, each rounded up to 1; rounding the sum would give 1 instead
    // of 2.
    for (const auto& [lv, attack, defence] : { std::tuple(9, 0, 0), { 10, 150, 2 }, { 20, 300, 2 } }) {
        user.lv = lv;
        EXPECT_EQ(relics.getTotalAttributes()["ap0"].toInt(), attack) << lv;
        EXPECT_EQ(relics.getTotalAttributes()["dp0"].toInt(), defence) << lv;
    }
    setConstant("hor", R"({"lv_attr": [1, 1.1, 1.5]})");
    EXPECT_EQ(ModelHorcrux::scaled(100, 2), 110) << "Though 100 × 1.1 is a little more.";
    const Value apart = relics.getAttributesById("H01", "wash_");
    EXPECT_EQ(apart["ap0"], 150);
    EXPECT_EQ(apart["wash_ap0"], 150);
}

TEST_F(Relics, standInTheOrderOfTheirIndex)
{
    // Index 9 comes before 10, which holds for numbers but not for text.
    ASSERT_EQ(relics.getTitleArr().size(), 2);
    EXPECT_EQ(relics.getTitleArr()[0]["id"], "H11");
}

}
