/*
 * Checks the order of the hero list, the dot for skill points and the cell that shows one hero.
 * Tests write heroes, bag and attributes straight into user, from which CommandRoleList and
 * ModelRole work out their answers. A cell is put on a stage and gets its avatar through setData.
 * When feeding, the cell and the bag meet in batchSize, which a listener raises on each
 * BAG_USEITEM_SELF.
 */
#include "game/event/MainEvent.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/rolelist/CommandRoleList.h"
#include "game/view/panel/rolelist/ItemRoleList.h"
#include "platform/display/Stage.h"
#include "platform/text/TextField.h"
#include "tests/game/data/PlayerTest.h"

namespace {

class HeroList : public PlayerTest {
protected:
    HeroList()
    {
        model<ModelPVE>();
        user.lv = 40;
        user.leader = "A900";
        own("A900", 1);
    }
    // Writes a fresh record, so calling it again for the same id resets experience, rank and
    // skills along with level and star. The first skill starts at 1, the others at 0.
    void own(const char* id, int lv, int star = 1)
    {
        const Value hero
            = json(R"({"exp": 0, "rank": 0, "skills": [1, 0, 0, 0, 0], "s_rank": [0, 0, 0, 0, 0, 0, 0, 0]})");
        hero.set("lv", lv);
        hero.set("star", star);
        user.avatars.set(id, hero);
    }
    // Each cell with its index, each row in brackets.
    static String rows()
    {
        String shown;
        for (const Value& row : CommandRoleList::buildRows().items()) {
            shown += "[";
            for (const Value& cell : row.items())
                shown += " " + cell["hero"].as<AvatarData>()->id + ":" + cell["index"].toText();
            shown += " ]";
        }
        return shown;
    }

    ModelRole& heroes = model<ModelRole>();
};

TEST_F(HeroList, recruitsLeadAndThoseWithFewFragmentsFollowASeparator)
{
    own("A001", 10);
    own("A002", 10, 2);
    own("A003", 20);
    own("A910", 30); // The other starter never shows.
    // The leader comes first in spite of level 1, then A003 with level 20. At equal level 10 the
    // two stars of A002 go before the one of A001.
    EXPECT_EQ(rows(), "[ A900:0 A003:1 ][ A002:2 A001:3 ]");
    // With this many fragments A015 can be recruited. It goes ahead of even the leader and pushes
    // each index behind it up by one.
    user.bag.set("I2015", 500);
    EXPECT_EQ(rows(), "[ A015:0 A900:1 ][ A003:2 A002:3 ][ A001:4 ]");
    // Heroes with too few fragments stand behind an empty row, the one with more of them first.
    // Their index starts again at 0, and getIndex answers -1 for A016.
    user.bag.set("I2016", 1);
    user.bag.set("I2017", 2);
    EXPECT_EQ(rows(), "[ A015:0 A900:1 ][ A003:2 A002:3 ][ A001:4 ][ ][ A017:0 A016:1 ]");
    EXPECT_EQ(heroes.getIndex("A900"), 1);
    EXPECT_EQ(heroes.getIndex("A016"), -1);
}

TEST_F(HeroList, theSkillDotAsksForPointsAndAHeroThatIsKeptUp)
{
    setConstant("skilltip", R"({"open_tip": 1, "skill_number": 3, "hero_level": 5})");
    // The player has level 40 and hero_level is 5, so the hero must have reached 35; skill_number
    // asks for 3 points. In the last case the skill already stands at the hero's own level, which
    // puts the dot out.
    const struct {
        int heroLevel, skillLevel, points;
        bool isLit;
    } cases[] { { 35, 1, 3, true }, { 34, 1, 3, false }, { 35, 1, 2, false }, { 35, 35, 3, false } };
    for (const auto& one : cases) {
        own("A001", one.heroLevel);
        user.avatars["A001"]["skills"].set(0, one.skillLevel);
        user.attrs.set("skill_point_add", Value::record({ { "n", one.points }, { "t", Value::date(kNow) } }));
        EXPECT_EQ(heroes.checkSkillTag("A001"), one.isLit) << &one - cases;
    }
    EXPECT_FALSE(heroes.checkSkillTag(""));
    EXPECT_FALSE(heroes.checkSkillTag("A002"));
}

TEST_F(HeroList, theDotOfAnOwnHeroStaysWhateverOpensAboveTheList)
{
    setConstant("skilltip", R"({"open_tip": 1, "skill_number": 3, "hero_level": 5})");
    own("A900", 35);
    user.attrs.set("skill_point_add", Value::record({ { "n", 3 }, { "t", Value::date(kNow) } }));
    const auto cell = make<ItemRoleList>();
    app.startStage([&] { return cell; });
    app.step();
    // A900 is the leader and the only hero owned here, so it is the front of the list.
    cell->setData(Value::owning(user.getAvatars(true, "self").front()));
    EXPECT_TRUE(cell->childByName("mirel_tag"));
    cell->dispose();
}

TEST_F(HeroList, aWideNameStaysOnItsStrip)
{
    const auto cell = make<ItemRoleList>();
    app.startStage([&] { return cell; });
    app.step();
    // Eight wide Latin letters and seven full-width characters: the label must hold either of them
    // in one line.
    for (const char* name : { "WWWWWWWW", "提灯走夜路的人" }) {
        user.name = name; // The leader bears it.
        cell->setData(Value::owning(user.getAvatars(true, "self").front()));
        app.step();
        const auto label = dynamic_cast<TextField*>(app.findText(name));
        ASSERT_TRUE(label);
        EXPECT_EQ(label->lineCount(), 1) << name;
    }
    cell->dispose();
}

TEST_F(HeroList, aPickerCellFeedsByTapAndHoldWhileThereIsStock)
{
    constexpr Point kInside { 100, 50 }, kOutside { 400, 300 };
    ModelBag& bag = model<ModelBag>();
    BusListeners batch;
    // Plays the part of the bag: each request counts as one item fed. The cell needs this count to
    // notice when the stock is used up, since the bag itself keeps its number during a case.
    batch.add(MainEvent::BAG_USEITEM_SELF, [&bag](const Value&) { ++bag.batchSize; });
    const auto cell = make<ItemRoleList>();
    app.startStage([&] { return cell; });
    app.step();
    // A touch of 0.1 s feeds once if released inside. One of 0.4 s is too long for a tap and too
    // short for a hold, while 1.3 s feeds 8 times. The stock ends a hold: with 5 in the bag and 3
    // already fed, 2 remain.
    const struct {
        int stock, fedBefore;
        double seconds;
        Point release;
        int uses;
    } cases[] { { 50, 0, 0.1, kInside, 1 }, { 50, 0, 0.4, kInside, 0 }, { 50, 0, 1.3, kInside, 8 },
        { 50, 0, 0.1, kOutside, 0 }, { 3, 0, 2, kInside, 3 }, { 5, 3, 2, kInside, 2 } };
    for (const auto& one : cases) {
        user.bag.set("I4001", one.stock);
        bag.select = user.getItem("I4001");
        bag.batchSize = one.fedBefore;
        cell->setData(Value::owning(user.getAvatars(true, "bag_use_exp").front()));
        app.touch(0, TouchPhase::Began, kInside);
        app.run(one.seconds);
        app.touch(0, TouchPhase::Ended, one.release);
        // The extra second would reveal a hold that goes on feeding after the release.
        app.run(1);
        EXPECT_EQ(bag.batchSize - one.fedBefore, one.uses) << &one - cases;
    }
    cell->dispose();
}

}
