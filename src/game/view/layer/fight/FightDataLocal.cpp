/*
 * Builds battles on the spot, either from a stage looked up by id or by drawing one at random.
 * getTestData() and getRandomData() both end in describe(), which sets id and type on a stage
 * record and passes it to setPVEData(). For a random battle one Casting draws the units of all
 * entries, while takeShare() splits a side's number among the lines.
 */
#include "game/base/Shorthand.h"
#include "game/utils/TestOverrides.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/single/SingleTools.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Random.h"

// Battles that no server knows of: the tutorial's, and those of developers.
namespace {

constexpr const char* kNoSuchBattle = "没有这场战斗：";
constexpr int kTeamSize = 5;
constexpr double kRageChance = 0.3;
constexpr int kBossRows = 4;

// Draws the units of one random battle.
struct Casting {
    bool isArena = false;
    int frontLimit = 0;
    // Kept across all rows of a battle, so there is one boss at most.
    bool hasBoss = false;

    static Value unit(const String& id)
    {
        return Value::record({ { "id", id }, { "lv", ModelFight::TEST_WARRIOR_LV },
            { "slv", ModelFight::TEST_WARRIOR_SLV }, { "star", ModelFight::TEST_WARRIOR_STAR },
            { "god", ModelFight::TEST_WARRIOR_GOD }, { "rank", ModelFight::TEST_WARRIOR_RANK } });
    }

    Value enemy(int count)
    {
        const Value entry = unit(SingleTools::getRandomWarriorId());
        if (isArena)
            return entry;
        // Draws above 0.7 pass, about three in ten.
        if (randomUnit() > 1 - kRageChance) {
            const Value rage = Value::record({ { "t", 180 }, { "vl", Value::list({ 500, 2000 }) } });
            entry.set("buffs", Value::record({ { "rage", rage } }));
        }
        // Among 5 units each has 1 chance in 6, so about 60 of 100 such groups get a boss if none
        // came before.
        if (!hasBoss && randomUnit() < 1.0 / (count + 1)) {
            hasBoss = true;
            entry.set("boss", Tools::getRandom(1, kBossRows));
        }
        return entry;
    }

    Value rows(int team, int count)
    {
        // With frontLimit 3, 5 units make rows of 3 and 2; a count of 0 makes two empty rows.
        const Value rows = Value::list({ Value::list(), Value::list() });
        for (int index = 0; index < count; ++index)
            rows[index < frontLimit ? 0 : 1].push(team == 2
                    ? enemy(count)
                    : unit(isArena ? SingleTools::getRandomWarriorId() : SingleTools::getRandomAvatarId()));
        return rows;
    }
};

// Takes an entry's share off what is left, so that each later line still gets a unit.
int takeShare(int& left, int laterLines)
{
    // `left` must be greater than laterLines. With 5 left and 2 lines to come the range ends at 3,
    // which leaves one for each; the last line takes all that remains.
    const int share = laterLines == 0 ? left : Tools::getRandom(1, left - laterLines);
    left -= share;
    return share;
}

Ref<FightData> describe(const Value& stage, const String& id, int type)
{
    // Writes into `stage`, so callers must hand over a record of their own.
    stage.set("id", id);
    stage.set("type", type);
    const auto battle = make<FightData>();
    battle->setPVEData(stage);
    return battle;
}

}

Ref<FightData> FightData::getTestData(const String& id, int type)
{
    // The first record found wins, so a test override hides a stage of the same id. It is copied
    // because describe() changes it, and the tables must stay as they are.
    for (const Value& stage : { TestOverrides::find(TestOverrides::Fights, id), gameModel().cfg_Combat[id],
             model<ModelGuide>().getData(id) })
        if (stage.isRecord())
            return describe(stage.copyValues(), id, type);
    toast(kNoSuchBattle + id);
    return nullptr;
}

Ref<FightData> FightData::getRandomData(int sign, int num)
{
    Casting casting { .isArena = CommandFight::isPVP() };
    casting.frontLimit = casting.isArena ? 5 : 3;
    String title = "随机";
    const int waves = sign == kWaves ? 3 : 1, lines = std::max(1, sign);
    if (sign == kWaves) {
        title = "连续";
        num = kTeamSize;
    } else if (sign == kEven && num == 3) {
        // Not three against three: with kEven, a num of 3 selects this mode, with six a side and
        // one of them in front.
        title = "车轮";
        casting.frontLimit = 1;
        num = 6;
    } else if (sign == kEven) {
        title = std::to_string(num) + "v" + std::to_string(num) + " ";
    } else if (sign > 0) {
        casting.frontLimit = 1;
        num = kTeamSize;
    }

    // For a num of 5 and one line it draws from 2 to 4 and adds 1. Adding `lines` after the draw
    // leaves a unit for each line.
    const auto drawCount
        = [&] { return sign == kEven ? num : Tools::getRandom(num / 2, num - lines) + lines; };
    // A battle by lines has the own side at its full five; there only the enemies' number is
    // drawn.
    int own = sign == kWaves || sign == kEven ? drawCount() : kTeamSize;
    int enemies = drawCount();
    const int entries = std::max(waves, lines);
    const Value line = Value::list();
    for (int entry = 0; entry < entries; ++entry) {
        // In a battle of waves `lines` is 1, so the first entry takes the whole own side and the
        // later ones get empty rows.
        const Value ownRows = casting.rows(1, entry < lines ? takeShare(own, lines - 1 - entry) : 0);
        // Of several lines each gets a share; of several waves each brings the full number.
        const Value enemyRows
            = casting.rows(2, entry < lines - 1 ? takeShare(enemies, lines - 1 - entry) : enemies);
        const String map = Tools::getRandomElement(gameModel().cfg_Map).toText();
        // Enemies stand before the own side. About half the entries carry a minus before the map's
        // id.
        line.push(Value::list({ randomUnit() > 0.5 ? "-" + map : map, enemyRows, ownRows }));
    }
    // Three waves and three lines both make three entries; `scene`, 3 against 1, tells them apart.
    return describe(Value::record({ { "name", title + (casting.isArena ? "pvp" : "pve") }, { "scene", waves },
                        { "line", line } }),
        "CTEST0", casting.isArena ? CommandFight::kTestPVP : ModelPVE::FIGHT);
}
