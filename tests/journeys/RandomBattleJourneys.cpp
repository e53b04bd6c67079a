#include "game/data/ModelUser.h"
#include "game/manager/EffectManager.h"
#include "game/view/layer/fight/view/FightPop.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/single/SingleTools.h"
#include "platform/app/Log.h"
#include "platform/app/Random.h"
#include "platform/file/Assets.h"
#include "tests/journeys/Battlefield.h"
#include "tests/journeys/RandomPlay.h"

#include <random>

// Battles of random teams under random touches; every third has a spoiled description or spoiled tables.
// LANTERNWARD_BATTLES sets how many are fought, LANTERNWARD_FIRST_BATTLE the number of the first. A battle
// follows from its number alone.
namespace {

constexpr int kMostFrames = 30'000;

class RandomBattles : public Battlefield {
protected:
    RandomBattles()
    {
        AssetManager::recordMissing(folders.path() / "missing"); // Spoiled ids name what no content has.
        setRandomSource([this] { return m_looks() * 0x1p-32; });
    }
    ~RandomBattles() override { setRandomSource(nullptr); }

    void fightOne(int number)
    {
        m_chance.seed(number);
        m_looks.seed(number);
        if (number % 6 == 2)
            spoilTables();
        const Value stage = anyStage();
        if (number % 12 == 5)
            spoil(stage, 1 + below(30));
        const Ref<FightData> battle = describe(stage, pick({ -5, -2, -1, -1, 0, 0, 1, 2, 3, 4, 5, 6 }));
        if (oneIn(4))
            battle->getLine(battle->scene.size() - 1, 0)["team2"][0].set("blowDead", 1);
        if (number % 12 == 11)
            spoil(battle->scene, 1 + below(150));
        model<ModelFight>().rewards = Value::record({ { "I0001", below(9) } });
        ModelFight::ALL_DRAGON = below(4);

        show(battle);
        PanelFight::fpsLv = pick({ 3, 4, 4, 4 });
        if (CommandFight::autoMode == CommandFight::kManual && oneIn(2))
            CommandFight::autoMode = CommandFight::kAutoFight;
        play();
        leave();
        ModelFight::ALL_DRAGON = 0;
        for (; !m_repairs.empty(); m_repairs.pop_back())
            m_repairs.back()();
    }

    // Once notices and toasts have run out. Pictures and skeletons stay in their caches.
    TestApp::Counts countsAtRest()
    {
        for (int quiet = 0; quiet < 30; ++quiet) {
            app.step(1);
            if (!EffectManager::instance().notices().empty())
                quiet = 0;
        }
        TestApp::Counts counts = TestApp::counts();
        counts.textures = 0;
        return counts;
    }

private:
    int below(int bound) { return static_cast<int>(m_chance() % bound); }
    bool oneIn(int cases) { return below(cases) == 0; }
    template <class T> T pick(const std::vector<T>& choices) { return choices[below(choices.size())]; }
    template <class T> T pick(std::initializer_list<T> choices) { return pick(std::vector(choices)); }

    Value anyUnit(int lv)
    {
        return Value::record({ { "id", pick(SingleTools::getWarriorIdList()) }, { "lv", lv + below(6) },
            { "star", below(6) }, { "rank", below(12) }, { "god", below(3) },
            { "add", Value::record({ { "mpp", below(1000) } }) } });
    }

    Value anyRows(int team, int lv)
    {
        const Value front = Value::list(), bench = Value::list();
        for (int count = oneIn(30) ? 0 : 1 + below(4); count > 0; --count) {
            const Value unit = anyUnit(lv);
            front.push(unit);
            if (team == 2 && oneIn(5))
                unit.set("buffs", json(R"({"rage": {"t": 180, "vl": [300, 500]}})"));
            if (team == 2 && oneIn(8))
                unit.set("boss", 1 + below(5));
        }
        for (int count = below(3); count > 0; --count) {
            const Value unit = anyUnit(lv);
            bench.push(unit);
            if (team == 1 && oneIn(4)) {
                unit.set(
                    "turn", Value::record({ { "t", below(9) }, { "scene", pick<Value>({ {}, 0, 1 }) } }));
            } else if (team == 2 && oneIn(2)) {
                unit.set("turn",
                    Value::record({ { "type", 1 }, { "id", front[0]["id"] }, { "t", below(3) * 8 } }));
                front[0].set("turn",
                    Value::record({ { "type", 1 }, { "id", unit["id"] }, { "hprate", below(2) * 0.5 },
                        { "n", below(3) } }));
            }
        }
        return Value::list({ front, bench });
    }

    Value anyStage()
    {
        const int lv = 1 + below(60);
        const Value entries = Value::list();
        for (int count = 1 + below(3); count > 0; --count)
            entries.push(Value::list({ (oneIn(2) ? "-" : "") + pick(gameModel().cfg_Map.keys()),
                anyRows(2, lv), anyRows(1, lv + below(15)) }));
        const Value stage = Value::record({ { "seed", static_cast<int32_t>(m_chance()) }, { "line", entries },
            { "scene", oneIn(3) ? 1 : 0 }, { "extra_dragon", json(oneIn(3) ? R"(["D02"])" : "[]") } });
        if (oneIn(3)) {
            const Value hero = anyUnit(lv);
            hero.set("eff", oneIn(2) ? "fight_enter_bg" : "");
            stage.set(
                "extra_avatar", Value::record({ { "a", hero }, { "scene", below(2) }, { "t", below(8) } }));
        }
        return stage;
    }

    // Puts nonsense in the place of so many values at any depth.
    void spoil(const Value& table, int count)
    {
        for (; count > 0; --count) {
            Value holder = table, key;
            for (; (holder.isList() || holder.isRecord()) && !holder.isEmpty(); holder = holder[key]) {
                key = pick(holder.keys());
                const Value inner = holder[key];
                if (!(inner.isList() || inner.isRecord()) || inner.isEmpty() || oneIn(12))
                    break;
            }
            m_repairs.push_back([holder, key, old = holder[key]] { holder.set(key, old); });
            holder.set(key,
                pick<Value>({ {}, 0, -1, 0.001, -1000, 1'000'000, kHeld, kNoValue, 1e300, std::nan(""), "",
                    "x", true, Value::list(), Value::record(), json("[[], {}, -5]") }));
        }
    }

    void spoilTables()
    {
        const ModelGame& game = gameModel();
        spoil(game.cfg_Skill, below(1500));
        spoil(game.cfg_Effect, below(900));
        for (const Value& table : { game.cfg_Avatar, game.cfg_Warrior, game.cfg_Map })
            spoil(table, below(80));
        for (const Value& table : { game.cfg_Boss, game.cfg_Dragon })
            spoil(table, 4);
        for (const char* key :
            { "fight_swap", "fight_rage", "fight_reline", "fight_line_clear", "job", "power" })
            spoil(systemConstant(key), 1);
        int* const tuning = pick({ &ModelFight::LINE_X, &ModelFight::LINE_Y, &ModelFight::LINE_X_EXTENSION,
            &ModelFight::SUPER_AUTO_NUM, &ModelFight::SKILL_RESISTANCE_0, &ModelFight::BULLET_LIFE,
            &ModelFight::BULLET_SPEED_UP_DIS, &ModelFight::BULLET_SPEED_DOWN_DIS,
            &ModelFight::BULLET_Z_ACC_SPEED, &ModelFight::WARRIOR_Z_ACC, &ModelFight::SWAP_CD_MS,
            &ModelFight::DRAGON_MP_MAX });
        m_repairs.push_back(
            [tuning, old = std::exchange(*tuning, pick({ 0, -1, kHeld, kNoValue }))] { *tuning = old; });
    }

    Point anyPoint()
    {
        const double x = below(640);
        return { x, oneIn(4) ? ModelFight::ICON_Y - 60.0 : below(960) };
    }

    void touchSomehow()
    {
        if (!PanelFight::isPlay) { // The menu's other buttons would leave the battle.
            screen().fightPop->closePause();
        } else if (oneIn(1500) && std::exchange(m_mayReplay, false)) {
            fight().replay();
        } else if (oneIn(300)) {
            screen().fightPop->pause();
        } else if (oneIn(2)) {
            const TouchPhase phase = !m_isDown ? TouchPhase::Began
                : oneIn(3)                     ? TouchPhase::Ended
                                               : TouchPhase::Moved;
            m_isDown = phase != TouchPhase::Ended;
            app.touch(0, phase, anyPoint());
        }
    }

    // To its result, or to its sign; some are left in the middle.
    void play()
    {
        m_mayReplay = true;
        const int last = oneIn(10) ? below(400) : kMostFrames;
        int frame = 0;
        for (int afterEnd = 0; frame < last && !result && afterEnd < 240; ++frame) {
            if (fight().winner == 0 || !PanelFight::isPlay)
                touchSomehow();
            else if (CommandFight::fightType < 0)
                ++afterEnd;
            if (fight().winner != 0 && std::exchange(m_isDown, false))
                app.touch(0, TouchPhase::Ended, {});
            app.step();
        }
        EXPECT_LT(frame, kMostFrames) << "no end; wave " << fight().currentScene << ", " << fight().sceneMS
                                      << " ms left, rage " << fight().rageMS << ", winner " << fight().winner;
        if (std::exchange(m_isDown, false))
            app.touch(0, TouchPhase::Ended, {});
    }

    std::mt19937 m_chance, m_looks;
    std::vector<std::function<void()>> m_repairs;
    bool m_isDown = false;
    bool m_mayReplay = false;
};

}

TEST_F(RandomBattles, endAndLeaveNothingBehind)
{
    const TestApp::Counts before = countsAtRest();
    const int first = RandomPlayer::setting("LANTERNWARD_FIRST_BATTLE", 0);
    for (int number = first;
         number < first + RandomPlayer::setting("LANTERNWARD_BATTLES", 6) && !HasFailure(); ++number) {
        SCOPED_TRACE(number);
        std::printf("battle %d\n", number); // For a crash, which tells no trace.
        std::fflush(stdout);
        fightOne(number);
        EXPECT_EQ(countsAtRest(), before);
        EXPECT_EQ(LogCapture::text().find("a handler failed"), String::npos);
    }
}
