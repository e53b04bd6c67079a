/*
 * Gathers units by team, line and state for the rest of the battle, and acts on them as a group:
 * freezing and resuming their looks, clearing them away and trying out effects. The getters build
 * a new list for each call, so a caller may change the battle's own lists while walking through
 * the result. getLineList is the common filter over getTeamList, and most group actions start from
 * it. Clearing empties the battle's lists before the units or bullets in them are told to clear.
 */
#include "game/base/Shorthand.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/MapSprite.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Random.h"

namespace {

constexpr double kMusicVolume = 0.8;
constexpr double kLastKillBlackRate = 0.2;
constexpr double kTestShare = 0.3; // Of the maximum; what the developers' buttons take or give.

// For kAll team 1 comes first and team 2 after it; any other number than 1 or 2 adds nothing.
void append(WarriorList& units, int team, const WarriorList& own, const WarriorList& enemy)
{
    if (team == 1 || team == CommandFight::kAll)
        units.insert(units.end(), own.begin(), own.end());
    if (team == 2 || team == CommandFight::kAll)
        units.insert(units.end(), enemy.begin(), enemy.end());
}

Value buff(double seconds, std::initializer_list<Value> values = {})
{
    return Value::record({ { "t", seconds }, { "vl", Value::list(values) } });
}

// One that shows nothing, and adds to those of its kind.
Value stackedBuff(double seconds, std::initializer_list<Value> values)
{
    const Value record = buff(seconds, values);
    record.set("e", "del");
    record.set("id", numberToText(randomUnit()));
    return record;
}

}

WarriorList CommandFight::getTeamList(int team, bool withBench) const
{
    WarriorList units;
    // Room for both starting teams and one more. It is only a capacity, so longer lists still fit.
    units.reserve(init1List.size() + init2List.size() + 1);
    append(units, team, team1List, team2List);
    if (withBench)
        append(units, team, bench1List, bench2List);
    return units;
}

WarriorList CommandFight::getBenchList(int team) const
{
    WarriorList units;
    append(units, team, bench1List, bench2List);
    return units;
}

WarriorList CommandFight::getInitTeamList(int team) const
{
    WarriorList units;
    append(units, team, init1List, init2List);
    return units;
}

// A negative lineIndex means every line. A unit with exactly 0 hit points passes kNotDead but not
// kLiving, one below 0 passes neither, and other states let the dead through as well.
WarriorList CommandFight::getLineList(
    int team, int lineIndex, int state, bool withBench, bool withExtra) const
{
    WarriorList units = getTeamList(team, withBench);
    std::erase_if(units, [&](const Ref<Warrior>& unit) {
        return (lineIndex >= 0 && unit->line != lineIndex) || (state == kNotDead && unit->hp < 0)
            || (state == kLiving && unit->hp <= 0) || (!withExtra && unit == extraAvatar);
    });
    return units;
}

int CommandFight::getTeamAliveNum(int team, bool withBench) const
{
    return static_cast<int>(getLineList(team, kAll, kLiving, withBench).size());
}

// Of several, one that the player can tap for something; else the last.
Warrior* CommandFight::getWarrior(const String& id, const WarriorList& list)
{
    // An empty id, once formatted, matches every unit, so the search then picks from the whole
    // list.
    const String wanted = Tools::formatWarriorId(id);
    Warrior* found = nullptr;
    for (const auto& unit : list) {
        if (!wanted.empty() && unit->id() != wanted)
            continue;
        // Each match replaces the one before, which is why the last is left when none can be
        // tapped. For team 1 that means a ready ultimate, for the others the rage buff.
        found = unit.get();
        if (unit->team == 1 ? unit->mpWarnType == Warrior::kUltimateReady : unit->hasBuff(Buff::RAGE))
            break;
    }
    // Null when nothing matches. The plain pointer does not keep the unit alive, so a caller that
    // holds on to it needs a Ref of its own.
    return found;
}

bool CommandFight::checkBench(int team, int lineIndex) { return addBenchWarrior(team, lineIndex); }

// Every fighter of both sides that is not dead, those at 0 hit points included, is asked to update
// its passive buffs with this unit in mind.
void CommandFight::askPassiveBuffs(Warrior& unit)
{
    for (const auto& fighter : getLineList(kAll, kAll, kNotDead))
        fighter->updatePassiveBuffs(/*isAdd*/ true, &unit);
}

void CommandFight::setGod(bool isShow)
{
    for (const auto& unit : getLineList(kAll, kAll, kLiving))
        unit->setGod(isShow);
}

void CommandFight::playMusic(bool isReset)
{
    const String id = fightData() ? fightData()->id : String();
    // The second character of the battle's id decides: "S01" would be small, "S11" not. The size
    // check covers empty and one-letter ids.
    const bool isSmallStage = id.size() > 1 && id[1] == '0';
    // The order matters: a PVP battle gets its own music whatever its type or id, and the id
    // counts only when neither of the first two cases holds.
    const char* const music = isPVP() ? Config::MUSIC_FIGHT_4
        : fightType == ModelPVE::HELL ? Config::MUSIC_FIGHT_3
        : isSmallStage                ? Config::MUSIC_FIGHT_1
                                      : Config::MUSIC_FIGHT_2;
    // A guide battle that is not a small stage asks for a reset even if the caller did not.
    SoundManager::instance().playMusic(
        music, kMusicVolume, isReset || (fightType == ModelPVE::GUIDE && !isSmallStage));
}

// Freezing. It concerns the looks only; what moves in the battle is the tick's affair.

void CommandFight::allPlay() { allTurn(/*isPlay*/ true); }

void CommandFight::allStop() { allTurn(/*isPlay*/ false); }

void CommandFight::allTurn(bool isPlay)
{
    // Calls after the clear-down, or while there are no units, are ignored; clearWarriorList
    // lowers m_hasUnits before it touches anything.
    if (isClear || !m_hasUnits)
        return;
    for (const auto& unit : getTeamList())
        isPlay ? unit->play() : unit->stop();
    // A copy, because a bullet that leaves bulletList during its own call would otherwise break
    // the loop. The layers in allLineTo are copied likewise.
    for (const auto& bullet : std::vector(bulletList))
        isPlay ? bullet->play() : bullet->stop();
    allLineTo(isPlay ? NodeAction::Play : NodeAction::Stop);
}

void CommandFight::allLineTo(NodeAction action)
{
    for (const PanelFight::LineLayers& layers : std::vector(panel().lineMainList))
        for (Node* const layer : std::initializer_list<Node*> { layers.bg.get(), layers.fg.get(),
                 layers.rear.get(), layers.front.get(), layers.warriors.get() })
            Tools::tryFunction(layer, action);
}

// Only the scenery stops; units and bullets go on. BLACK_RATE is shared and keeps the lower value
// until something sets it back, as burstRage does.
void CommandFight::stopKill()
{
    ModelFight::BLACK_RATE = kLastKillBlackRate;
    for (const PanelFight::LineLayers& layers : panel().lineMainList) {
        Tools::tryFunction(layers.bg.get(), NodeAction::Stop);
        Tools::tryFunction(layers.fg.get(), NodeAction::Stop);
    }
}

// Its position stays that on its line, where the frames keep it; the pivot makes up the difference.
void CommandFight::liftFigure(Warrior& unit)
{
    WarriorSprite* const figure = unit.warriorSpr();
    if (!figure)
        return;
    // Measured while the figure still has its old parent, for addChild changes what toGlobal
    // gives.
    const Point place = panel().popSpr->toLocal(figure->toGlobal({}));
    // The figure's origin is drawn at its position minus pivot times scale. With x 300, a wanted
    // place of 500 and scale 2 the pivot is -100, and 300 + 200 gives 500. The scale must not be
    // 0.
    figure->setPivot(
        (figure->x() - place.x) / figure->getScaleX(), (figure->y() - place.y) / figure->scaleY());
    panel().popSpr->addChild(figure);
}

// Clear-down

void CommandFight::clearWarriorFgBg()
{
    for (const auto& unit : getTeamList())
        if (unit->spr())
            unit->warriorSpr()->clearFgBg();
}

void CommandFight::clearWarriorList()
{
    m_hasUnits = false;
    // Each list is taken over and left empty before its units are cleared, so a unit that looks
    // into it or removes itself cannot upset the loop.
    for (WarriorList* list :
        { &team1List, &team2List, &bench1List, &bench2List, &dragonList, &dragonReadyList })
        for (const auto& unit : std::exchange(*list, {}))
            unit->clear();
    // These lists only let go of their units; clear is not called through them.
    for (WarriorList* list : { &init1List, &init2List, &swapWarriorList, &superList, &superReadyList })
        list->clear();
    extraAvatar = deadWarrior = rageWarrior = nullptr;
}

void CommandFight::clearBulletList()
{
    m_takesBullets = false;
    // As with the units, the list is emptied first. Each bullet is set going again before it is
    // cleared, since allStop may have frozen it.
    for (const auto& bullet : std::exchange(bulletList, {})) {
        bullet->play();
        bullet->clear();
    }
}

void CommandFight::clearModel()
{
    if (const auto battles = findModel<ModelFight>())
        battles->clear();
}

// For developers

void CommandFight::strongTeam(int team)
{
    // Each buff is given twice, a plain one for 3 seconds and a stacking one for 6, so both kinds
    // of adding can be seen, and what remains after the first has run out.
    for (const auto& unit : getLineList(team, kAll, kLiving)) {
        unit->addBuff(Buff::STRONG, buff(3, { 800 }));
        unit->addBuff(Buff::STRONG, stackedBuff(6, { 800 }));
        unit->addBuff(Buff::RAGE, buff(3, { 1000, 1000 }));
        unit->addBuff(Buff::RAGE, stackedBuff(6, { 200, 200 }));
    }
}

void CommandFight::hideTeam(int team)
{
    // Between 2 and 5 seconds, drawn for each unit, so that they do not all reappear together.
    for (const auto& unit : getLineList(team, kAll, kLiving))
        unit->addBuff(Buff::HIDE, buff(2 + 3 * randomUnit()));
}

void CommandFight::injuredTeam(int team)
{
    // Each unit loses 30% of its maximum, 300 of 1000, and is itself named in the record as "wr".
    for (const auto& unit : getLineList(team, kAll, kLiving))
        unit->injured(i32(unit->hpMax * kTestShare), Value::record({ { "deadly", 1 }, { "wr", unit } }));
}

void CommandFight::attachTeam(int team)
{
    for (const auto& unit : getLineList(team, kAll, kLiving))
        unit->addBuff(Buff::ATTACH, buff(5 + 5 * randomUnit(), { "S01401", 1 }));
}

void CommandFight::cureTeam(int team)
{
    for (const auto& unit : getLineList(team, kAll, kLiving)) {
        unit->addMp(kTestShare);
        unit->addHp(kTestShare);
    }
}
