/*
 * Plays each hero's super skill and each listed buff in a real battle and takes pictures of them.
 * Both tests stage the fight with lineUp, which leaves the units no skills of their own, so that
 * what is seen comes from the test. The first starts a new battle per hero, while the second keeps
 * one battle and compares counts of display nodes.
 */
#include "game/view/layer/game/ModelGame.h"
#include "tests/journeys/Battlefield.h"

namespace {

// With their real pictures, so that one that is missing is noticed, and all can be looked at.
class SkillJourney : public Battlefield {
protected:
    // Three against three, who have walked up to each other and only wait.
    void lineUp(const String& first)
    {
        const auto rows = [](std::initializer_list<String> ids) {
            const Value front = Value::list();
            for (const String& id : ids)
                front.push(
                    Value::record({ { "id", id }, { "lv", 30 }, { "add", json(R"({"hp0": 90000})") } }));
            return Value::list({ front, Value::list() });
        };
        const Value line
            = Value::list({ "M02", rows({ "W011", "W003", "W006" }), rows({ first, "W012", "W995" }) });
        begin(describe(Value::record({ { "line", Value::list({ line }) } })));
        for (const auto& unit : fight().getTeamList())
            unit->skillSortList.clear();
        app.run(5);
    }
};

TEST_F(SkillJourney, everyHerosUltimatePlaysAndLetsTheBattleGoOn)
{
    for (const String& id : gameModel().cfg_Avatar.keys()) {
        lineUp(id);
        Warrior& hero = *CommandFight::getWarrior(id, fight().team1List);
        hero.mp = hero.mpMax;
        ASSERT_TRUE(hero.checkSuperSkill()) << id;
        // The last step's first entry is in frames: 60 at 30 frames a second gives 2 s, and the
        // picture follows at 2.3 s.
        app.run(hero.superSkill->finalStepList[0][0].toNumber() / PanelFight::fps() + 0.3);
        see(id);
        EXPECT_TRUE(app.runUntil([&] { return !hero.currSkillStep && fight().superList.empty(); }, 3)) << id;
    }
}

TEST_F(SkillJourney, everyBuffShowsAndLeavesNothingBehind)
{
    lineUp("A900");
    const WarriorList units = fight().getTeamList();
    // Taken after lineUp, so that the battle's own nodes belong to the baseline.
    const size_t bare = TestApp::counts().nodes;
    // One buff per unit and round; the last round may be shorter.
    for (size_t first = 0; first < Buff::BUFF_LIST.size(); first += units.size()) {
        for (size_t i = 0; i < units.size() && first + i < Buff::BUFF_LIST.size(); ++i) {
            const size_t before = TestApp::counts().nodes;
            units[i]->addBuff(Buff::BUFF_LIST[first + i], json(R"({"t": 1.5, "vl": [1, 1]})"));
            EXPECT_GT(TestApp::counts().nodes, before) << Buff::nameOf(Buff::BUFF_LIST[first + i]);
        }
        app.run(0.8);
        see(Buff::nameOf(Buff::BUFF_LIST[first]));
        // With the 0.8 s above, a round lasts 2 s and so outlives the buffs' t of 1.5.
        app.run(1.2);
    }
    EXPECT_LE(TestApp::counts().nodes, bare);
}

}
