/*
 * Checks how a monster or hero record combines level, star, rank, equipment, artifacts, dragons
 * and relics into stats, power, prices and texts. The fixture replaces the game's tables with a
 * tiny world whose numbers can be worked out by hand, and each test adjusts a table or the user
 * and then builds a unit from raw JSON. The stats are worked out while the unit is built, so table
 * changes have to come before that; some answers, such as the unlocked skill or readiness for
 * promotion, are also read from the current constants or user.
 */
#include "game/data/AvatarData.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "tests/game/data/PlayerTest.h"

using testing::ElementsAre;

// A world of one job, whose strength gives two points of attack, and a monster and a hero of it.
class HeroRecordsTest : public PlayerTest {
protected:
    HeroRecordsTest()
    {
        model<ModelDragon>();
        model<ModelGodMain>().clear();
        model<ModelHorcrux>();
        // p1 gives twice its value as ap0. The entry for p2 is there to show that one primary stat
        // does not feed another.
        setConstant("job", R"({"j0": {"name": "刃客", "p1": {"ap0": 2, "p2": 50}}})");
        // Each star has its row: entry 0 is the number of fragments it takes, entry 1 the growth
        // factor and entry 3 the price.
        setConstant(
            "star_fragment", R"({"0": [0, 1.5, 5, 100], "1": [10, 1.25, 7, 1000], "2": [20, 2, 9, 5000]})");
        setConstant("skill_unlock_rank", "[0, 2, 4, 6]");
        setConstant("power", R"({"ap0": 1.5, "sk_a": 1, "sk_b": 0, "sk_c": 0.5})");
        setConstant("god", R"({"attr": [1, 2]})");
        game.cfg_Rank
            = json(R"({"RKA00": [{}, {"attrs": {"p1": 1}}, {"lv": 8, "gold": 30, "need": {"I4301": 1}}]})");
        // The position in the list is the tier. The values 1, 10 and 100 make it visible in a sum
        // which tiers were worn, and the last tier gives nothing.
        game.cfg_Equip = json(R"({"EQ11": [{"attrs": {"dp0": 1}, "need": {"I0001": 1}},
            {"attrs": {"dp0": 10}, "need": {"I0001": 2}}, {"attrs": {"dp0": 100, "p1": 1}}, {}]})");
        game.cfg_God = json(R"({"G1": {"attr": {"ap0": 0.1}}})");
        // G0 has no row among the artifacts above, so units must cope with a listed artifact that
        // does not exist.
        const Value unit = json(R"({"name": "甲", "tl": [1, "j0"], "p1": 3, "ranks": "RKA00",
            "skills": ["S1", "S2", "S3", "S4", "S5"], "starMin": 1, "gods": ["G0", "G1"]})");
        game.cfg_Warrior.set("W1", unit);
        game.cfg_Avatar.set("A1", unit.copyValues());
    }
    // Must run before the hero is built, since equipment enters the stats then.
    void wear(std::string_view lines) { game.cfg_Avatar["A1"].set("equip", json(lines)); }
    static WarriorData unit(std::string_view raw) { return WarriorData(json(raw)); }
    static AvatarData hero(std::string_view raw) { return AvatarData(json(raw)); }
};

TEST_F(HeroRecordsTest, growPrimaryStatsWithLevelAndStar)
{
    const WarriorData monster = unit(R"({"id": "W1", "lv": 10})");
    // Growth times level times the factor of star 0: 3 * 10 * 1.5 = 45, which the job doubles into
    // 90 attack.
    EXPECT_EQ(monster.attributes.p1, 45);
    EXPECT_EQ(monster.attributes.ap0, 90);
    EXPECT_EQ(monster.attributes.p2, 0);
    game.cfg_Warrior["W1"].set("p1", 2.5);
    // 2.5 * 10 * 1.25 = 31.25, rounded up.
    EXPECT_EQ(unit(R"({"id": "W1", "lv": 10, "star": 1})").attributes.p1, 32);
    // A star beyond the table counts as it is.
    EXPECT_EQ(unit(R"({"id": "W1", "lv": 10, "star": 9})").attributes.p1, 25);
}

TEST_F(HeroRecordsTest, countEquipmentOnceWhenALevelIsRaised)
{
    game.cfg_Warrior["W1"].set("equip", json(R"(["EQ11", "EQ11"])"));
    WarriorData monster = unit(R"({"id": "W1", "lv": 10, "rank": 1})");
    EXPECT_EQ(monster.attributes.dp0, 200); // Tier 2 in both slots.
    // 45 from level and star, 1 from rank 1, and 1 from each of the two equipped pieces. The job's
    // attack is taken from this full sum, not just from the grown part.
    EXPECT_EQ(monster.attributes.p1, 45 + 1 + 2);
    EXPECT_EQ(monster.attributes.ap0, 2 * monster.attributes.p1);
    EXPECT_EQ(monster.getEquips()[1]->id, "EQ1102");
    monster.lv = 20;
    // Starts the stats over for the new level. Compared with a unit built at level 20, any
    // equipment or rank bonus counted twice would show up in one of the stats.
    monster.initAttributes();
    const WarriorData other = unit(R"({"id": "W1", "lv": 20, "rank": 1})");
    for (const auto& [name, stat] : Attributes::stats())
        EXPECT_EQ(monster.attributes.*stat, other.attributes.*stat) << name;
}

TEST_F(HeroRecordsTest, takeAMonstersSkillLevelsFromItsRank)
{
    // Rank 3 opens the skills whose unlock rank is 0 or 2, so there are two. Their level would be
    // 20 - 25 = -5 and is held at 1. A hero gets no such levels; his come from his record.
    EXPECT_THAT(unit(R"({"id": "W1", "rank": 3, "lv": 20, "slv": -25})").skills, ElementsAre(1, 1));
    EXPECT_THAT(hero(R"({"id": "A1", "rank": 3, "lv": 20})").skills, ElementsAre());

    const AvatarData own = hero(R"({"id": "A1", "lv": 1, "rank": 2, "skills": [3, 0, 0, 0]})");
    std::vector<std::tuple<int, int, bool>> skills;
    for (const auto& skill : own.getSkills())
        skills.emplace_back(skill->index, skill->lv, skill->isLock);
    // Four skills come back although the row names five, one for each unlock rank. Numbering
    // begins at 1. The second is open at rank 2 but not yet learned, which is level 0 without a
    // lock.
    EXPECT_THAT(skills,
        ElementsAre(std::tuple(1, 3, false), std::tuple(2, 0, false), std::tuple(3, 0, true),
            std::tuple(4, 0, true)));
    EXPECT_EQ(own.getSkillPower(), 10 + 3 * 1);
    // Attack weighs 1.5, and the 13 points of skill power are added before rounding up.
    EXPECT_EQ(own.power(), std::ceil(own.attributes.ap0 * 1.5 + 13));

    // Now two skills open at rank 2, and the later one is answered. The hero was built before the
    // change, so the constant is read at the time of the call.
    setConstant("skill_unlock_rank", "[0, 2, 2, 5]");
    EXPECT_EQ(own.getUnlockRankSkill()->index, 3);
}

TEST_F(HeroRecordsTest, addArtifactsToWhatTheHeroIsByHimself)
{
    // 25 * 8 * 1.25 gives 250 strength and so 500 attack, the base for the artifact's share. G7 is
    // owned but not listed for this hero.
    game.cfg_Avatar["A1"].set("p1", 25);
    user.attrs.set("god", json(R"({"G1": 1, "G7": 1})"));
    const AvatarData own = hero(R"({"id": "A1", "lv": 8, "star": 1})");
    EXPECT_EQ(own.godAttrs.ap0, 100); // 500 * 0.1 * 2
    EXPECT_EQ(own.attributes.ap0, 600);
    EXPECT_EQ(own.attributes.p1, 250);
    user.attrs.set("god", json(R"({"G1": 7})")); // No such star.
    EXPECT_EQ(hero(R"({"id": "A1", "lv": 8, "star": 1})").attributes.ap0, 500);
}

TEST_F(HeroRecordsTest, addDragonsOfTheJobAndRelics)
{
    setConstant("dragon", R"({"attr_up": {"1": 1, "2": 2}})");
    game.cfg_Dragon = json(R"({"D01": {"add_index": "j0", "attr": [{"p1": 10, "ap0": 100}, {"ap0": 1}]},
        "D02": {"add_index": "j1", "attr": [{"ap0": 1000}]}})");
    // Only the first entry of D01 counts: the second is locked, the third is empty, D02 belongs to
    // another job and D03 has no row. Adding D02 alone would lift attack above 1000.
    user.attrs.set("dragon", json(R"({"D01": [{"lv": 5, "is_unlock": 1}, {"lv": 1, "is_unlock": 0}, {}],
        "D02": [{"lv": 1, "is_unlock": 1}], "D03": [{"lv": 1, "is_unlock": 1}]})"));
    EXPECT_EQ(hero(R"({"id": "A1"})").attributes.ap0, 220);

    setConstant("hor", R"({"lv_attr": [1, 1.2, 1.5]})");
    game.cfg_Horcrux
        = json(R"({"H01": {"attrs": {"dp0": 100}, "unlock_lv": [10, 20]}, "H11": {"attrs": {"dp0": 0.1}}})");
    user.attrs.set("horcrux",
        json(R"({"H01": {"lv": 3, "wash_add": {"dp0": 180}}, "H11": {"lv": 1}, "H21": {"lv": 1}})"));
    // H11 gives 0.1 at each level, rounded up to 1 in the total. From level 10 H01 adds 100 * 1.5
    // = 150. From level 20 its wash_add counts too, but only 150 of the 180, as much as the relic
    // itself gives.
    const std::pair<int, int> cases[] = { { 9, 1 }, { 10, 151 }, { 20, 301 } };
    for (const auto& [level, defence] : cases) {
        user.lv = level;
        EXPECT_EQ(hero(R"({"id": "A1"})").attributes.dp0, defence) << level;
    }
}

TEST_F(HeroRecordsTest, wearEachSlotsOwnTier)
{
    wear(R"(["EQ11", "EQ11", "EQ11", "EQ11", "EQ11", "EQ11", "EQ11", "EQ11"])");
    user.bag.set("I0001", 1);
    const AvatarData own = hero(R"({"id": "A1", "rank": 2, "lv": 60, "s_rank": [3, 1, 0, 3, 3, 3, 3, 3]})");
    std::vector<int> states;
    for (const auto& equip : own.getEquips())
        states.push_back(equip->state);
    // With one I0001 in the bag, tier 0 has what it needs and gives state 1, while tier 1 needs
    // two and gives state 2. The slots at tier 3 give 0.
    EXPECT_THAT(states, ElementsAre(0, 2, 1, 0, 0, 0, 0, 0));
    EXPECT_EQ(own.attributes.dp0, 10 + 1); // Open slots count too.
    EXPECT_EQ(own.getEquipCountMax(), 8);
}

TEST_F(HeroRecordsTest, arePromotedOnceEverythingIsThere)
{
    wear(R"(["EQ11"])");
    user.gold = 30;
    user.bag.set("I4301", 1);
    // Builds a new hero for each call, but gold and bag come from the shared user, so the changes
    // between the calls take effect.
    const auto isReady = [&](int rank, int level, int tier) {
        return AvatarData(Value::record({ { "id", "A1" }, { "rank", rank }, { "lv", level },
                              { "s_rank", Value::list({ tier }) } }))
            .getRankUpIsOk();
    };
    // Everything is just enough: level 8, 30 gold, one I4301 and a piece whose tier is above rank
    // 2. Each later case takes away one condition, which is why the gold is restored before the
    // bag is emptied.
    EXPECT_TRUE(isReady(2, 8, 3));
    EXPECT_FALSE(isReady(2, 7, 3));
    EXPECT_FALSE(isReady(2, 8, 2));
    EXPECT_FALSE(isReady(7, 60, 9)); // No such rank.
    user.gold = 29;
    EXPECT_FALSE(isReady(2, 8, 3));
    user.gold = 30;
    user.bag.set("I4301", 0);
    EXPECT_FALSE(isReady(2, 8, 3));
}

TEST_F(HeroRecordsTest, knowWhatTheNextStarTakes)
{
    // The next star's row gives fragments and price, so star 0 reads 10 and 1000. Unlocking adds
    // up the rows from 0 to starMin: 0 + 10 fragments and 100 + 1000 gold. Past the last star the
    // fragments are -1 and the price is 0.
    const std::array<int, 5> cases[] = { { 0, 10, 10, 1000, 1100 }, { 1, 20, 10, 5000, 1100 },
        { 2, -1, -1, 0, 1100 }, { 7, -1, -1, 0, 1100 } };
    for (const auto& [star, next, unlock, price, unlockPrice] : cases) {
        const AvatarData own(Value::record({ { "id", "A1" }, { "star", star } }));
        EXPECT_EQ(own.getAvatarFragmentMax(), next) << star;
        EXPECT_EQ(own.getAvatarFragmentMax(true), unlock) << star;
        EXPECT_EQ(own.getUpPrice(), price) << star;
        EXPECT_EQ(own.getUpPrice(true), unlockPrice) << star;
    }
}

TEST_F(HeroRecordsTest, colorTheNameByTheBandOfTheRank)
{
    // Each 0 opens a new band, and the other numbers are the plus shown within it. Rank 4 is
    // therefore the second band with +2. A rank past the table stays in the last band and shows no
    // plus.
    setConstant("rank_quality", "[0, 1, 0, 1, 2]");
    struct Case {
        int rank, band;
        String name;
    };
    const Case cases[] = { { 0, 1, "甲" }, { 1, 1, "甲" + Tools::formatFontColor(" +1", 0xFFFFFF, 20) },
        { 2, 2, "甲" }, { 3, 2, "甲" + Tools::formatFontColor(" +1", 0x499600, 20) },
        { 4, 2, "甲" + Tools::formatFontColor(" +2", 0x499600, 20) }, { 99, 2, "甲" } };
    for (const auto& [rank, band, name] : cases) {
        const WarriorData monster(Value::record({ { "id", "W1" }, { "rank", rank } }));
        EXPECT_EQ(monster.getRankShow(), band) << rank;
        EXPECT_EQ(monster.getName(true), name) << rank;
    }
}

TEST_F(HeroRecordsTest, tellTheirOwnPartAndTheBonus)
{
    // Divided by the factor of star 1, so that the growth shown is 4.125, rounded to 4.13, and
    // level 24 gives exactly 99 strength.
    game.cfg_Avatar["A1"].set("p1", 4.125 / 1.25);
    game.cfg_Avatar["A1"].set("equip", json(R"(["EQ11"])"));
    const AvatarData own = hero(R"({"id": "A1", "lv": 24, "star": 1, "s_rank": [2]})");
    const String text = own.getAttrs();
    EXPECT_TRUE(text.starts_with("{力量成长：}(4.13)\n")) << text;
    // Square brackets hold what equipment adds: 1 strength, hence 2 attack, and 100 defence. With
    // no defence of his own, only the bracket is shown.
    EXPECT_TRUE(text.ends_with(")\n力量：99[ +1]\n" + Tools::getLanguageStr(60010) + "：198[ +2]\n"
        + Tools::getLanguageStr(60012) + "：[100]\n"))
        << text;
}

TEST_F(HeroRecordsTest, nameTheRank)
{
    const AvatarData own = hero(R"({"id": "A1", "s_rank": [0, 0]})");
    EXPECT_EQ(own.getRankName(), "学徒");
    EXPECT_EQ(own.getRankName(true), "学徒·初成");
    // The last argument sets the name upright by putting a line break between the characters.
    EXPECT_EQ(own.getRankName(true, false, false, 20, true), "学\n徒\n·\n初\n成");
    EXPECT_EQ(own.getRankName(false, true), Tools::getLanguageStr(20062));
}

TEST_F(HeroRecordsTest, copyWhatTheFormationScreenNeeds)
{
    AvatarData own
        = hero(R"({"id": "A1", "lv": 8, "star": 1, "exp": 5, "s_rank": [2], "skills": [4], "god": 2})");
    own.hp = 300;
    own.lock = own.select = 1;
    own.tag = "em_inteam";
    const auto copy = refCast<AvatarData>(own.clone());
    ASSERT_TRUE(copy);
    EXPECT_EQ(copy->hp, 300);
    // Both flags were set to 1, so the sum is 2 only if each was copied. The tag, in contrast,
    // must not come along.
    EXPECT_EQ(copy->lock + copy->select, 2);
    EXPECT_TRUE(copy->tag.isNone());
    EXPECT_EQ(copy->exp, 5);
    EXPECT_EQ(copy->power(), own.power());
}

TEST_F(HeroRecordsTest, readNeutralWithoutTheirRows)
{
    for (const char* id : { "A404", "W404", "" }) {
        // Level, rank and equipment tiers are given on purpose: they must not lead to a lookup in
        // a row that is not there.
        AvatarData nobody(
            Value::record({ { "id", id }, { "lv", 5 }, { "rank", 3 }, { "s_rank", Value::list({ 1 }) } }));
        EXPECT_EQ(nobody.config(), nullptr);
        EXPECT_EQ(nobody.attributes.hp0, 0);
        EXPECT_EQ(nobody.range(), -1);
        EXPECT_TRUE(nobody.getEquips().empty());
        EXPECT_FALSE(nobody.getRankUpIsOk());
        EXPECT_EQ(nobody.getFearString() + nobody.getTypeName() + nobody.getName(true), "");
        EXPECT_EQ(nobody.getAvatarFragmentMax(true), 0);
    }
    // Takes away all the constants at once. Without a star table the factor is 1, so strength is 3
    // * 5 = 15, and without weights there is no power.
    game.cfg_SystemSimple = Value::record();
    const AvatarData bare = hero(R"({"id": "A1", "lv": 5, "rank": 3, "star": 2, "skills": [1]})");
    EXPECT_EQ(bare.attributes.p1, 15);
    EXPECT_EQ(bare.power(), 0);
    EXPECT_EQ(bare.getExpMax() + bare.starMax() + bare.rankQuality() + bare.getUpPrice(), 0);
}
