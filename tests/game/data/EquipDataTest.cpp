/*
 * Checks what an item learns from its id alone and what it takes from the tables. The id decides
 * the kind; for equipment its last two digits are the tier, which selects a row in the list of its
 * line. Tests that need certain values change the tables or constants first and build the item
 * afterwards. Ids without a row must give a null config and neutral answers instead of failing.
 */
#include "game/data/EquipData.h"
#include "tests/game/data/PlayerTest.h"

using testing::ElementsAre;

class EquipDataTest : public PlayerTest { };

TEST_F(EquipDataTest, readsTheKindFromTheId)
{
    struct Case {
        std::string_view id;
        int type, order;
    };
    const Case cases[] = { { "A900", -1, 0 }, { "WEQ1", -1, 0 }, { "EQ1103", 0, 1 }, { "xEQ103", 0, 1 },
        { "I0001", 1, 2 }, { "I2900", 2, 3 }, { "I4200", 3, 0 }, { "I1000", -2, 0 }, { "gold", -2, 0 },
        { "D01", -2, 0 }, { "", -2, 0 } };
    for (const auto& [id, type, order] : cases) {
        const EquipData item(String(id), 1);
        EXPECT_EQ(item.type(), type) << id;
        EXPECT_EQ(item.order(), order) << id;
    }
}

TEST_F(EquipDataTest, stepsThroughTheTiers)
{
    // Each case holds the id, the next one and the one before. The tier keeps its two digits
    // across 09 and 10 and does not go below 00. An id that is no equipment answers itself both
    // ways.
    const std::array<std::string_view, 3> cases[] = { { "EQ1109", "EQ1110", "EQ1108" },
        { "EQ1110", "EQ1111", "EQ1109" }, { "EQ1101", "EQ1102", "EQ1100" }, { "EQ1100", "EQ1101", "EQ1100" },
        { "I4001", "I4001", "I4001" } };
    for (const auto& [id, next, before] : cases) {
        const EquipData item(String(id), 1);
        EXPECT_EQ(item.getEquipNextId(), next);
        EXPECT_EQ(item.getEquipBeforeId(), before);
    }
}

TEST_F(EquipDataTest, takesQualityPictureAndGlowFromTheTier)
{
    // Setting tl to 3 keeps the two qualities apart: quality() follows the row's tl, while
    // config->quality and effQuality() stay at 7.
    game.cfg_Equip["EQ11"][7].set("tl", 3);
    const EquipData item("EQ1107", 2);
    // The lines below read through config, so a missing row has to end the test here.
    ASSERT_TRUE(item.config);
    EXPECT_EQ(item.config->quality, 7);
    EXPECT_EQ(item.config->res, "EQ11_4");
    EXPECT_EQ(item.getEquipDragonEffect(), "equip_glow1");
    EXPECT_EQ(item.quality(), 3);
    EXPECT_EQ(item.effQuality(), 7);
    EXPECT_EQ(item.getFragmentId()["I0022"].toInt(), 6);
    EXPECT_EQ(item.clone()->config->id, "EQ1107");
}

TEST_F(EquipDataTest, valuesFragmentsByTheirHero)
{
    struct Case {
        std::string_view id;
        int quality, light;
    };
    // Read from the table, so the test holds whatever quality the game data gives these two
    // fragments.
    const int common = game.cfg_AvatarFragment["I2001"]["tl"].toInt();
    const int leaders = game.cfg_AvatarFragment["I2900"]["tl"].toInt();
    const Case cases[]
        = { { "I2000", 7, 4 }, { "I2001", common, 4 }, { "I2900", leaders, 7 }, { "gold", 1, 1 } };
    for (const auto& [id, quality, light] : cases) {
        const EquipData item(String(id), 1);
        EXPECT_EQ(item.quality(), quality) << id;
        EXPECT_EQ(item.effQuality(), light) << id;
    }
}

TEST_F(EquipDataTest, staysNeutralWithoutARow)
{
    // Covers ids with no tier, a tier past the end, an unknown line, letters for digits and a
    // negative number, which must not be used as an index.
    for (const char* id : { "EQ", "EQ11", "EQ1199", "EQ99xx", "EQ11-1", "I0", "I0999", "I4999" }) {
        const EquipData item(id, 1);
        EXPECT_EQ(item.config, nullptr) << id;
        EXPECT_EQ(item.quality(), 1);
        EXPECT_EQ(item.effQuality(), 1);
        EXPECT_EQ(item.getEquipDragonEffect(), "");
        EXPECT_TRUE(item.getFragmentId().isNone());
    }
    // With both constants emptied, the row of EQ1101 is still found, but the quality falls back to
    // 1 and the picture name has no suffix.
    setConstant("equip_fragment", "[]");
    setConstant("equip_show", "[]");
    const EquipData item("EQ1101", 1);
    EXPECT_EQ(item.quality(), 1);
    EXPECT_EQ(item.config->res, "EQ11");
}

TEST_F(EquipDataTest, namesPrimaryStatsOfOneValueTogether)
{
    struct Case {
        std::string_view attrs, text;
    };
    // Only p1, p2 and p3 are joined when their values match, neighbours or not: p1 and p3 at 5
    // share one entry. In the last record p2 and cp5 are both 2 and stay apart, and mp2 is not
    // shown.
    const Case cases[] = { { R"({"p1": 5, "p2": 5, "p3": 3})", "力量,灵力+5|体质+3|" },
        { R"({"p1": 5, "p3": 5})", "力量,体质+5|" },
        { R"({"p1": 5, "p2": 5, "p3": 5})", "力量,灵力,体质+5|" },
        { R"({"p2": 5, "p3": 5})", "灵力,体质+5|" },
        { R"({"p1": 1, "p2": 2, "cp5": 2, "mp2": 6})", "力量+1|灵力+2|免伤+2|" }, { "null", "" } };
    for (const auto& [attrs, text] : cases) {
        const EquipConfig config(Value::record({ { "id", "I4001" }, { "attrs", json(attrs) } }));
        // The two texts differ only in their separator, a line break here and four spaces in the
        // bag, so both are turned into bars and compared with one expectation.
        EXPECT_EQ(Tools::replaceReg(config.getAttrsRole(), "\n", "|"), text);
        EXPECT_EQ(Tools::replaceReg(config.getAttrsBag(), "    ", "|"), text);
    }
    const EquipConfig both(json(R"({"attrs": {"cp5": 1, "idp0": 2, "mp1": 3}})"));
    EXPECT_THAT(both.getAttrs(), ElementsAre("免伤+1", "忽视物防+2"));
}
