/*
 * Builds a battle unit from its record, adds up its stats, sets its pace and carries it between
 * bench and line. Construction fills initAttrs, the skills and the stored per-mille points.
 * readyFinalAttrs() copies the base stats, bonuses go into that copy, and getKey() then reads it
 * in place of initAttrs. Run readyHpMp() before ready(): it turns the stored points into hp and
 * mp, and ready() turns away a unit whose hp it set below 0. retreat() converts them back to
 * points.
 */
#include "game/view/layer/fight/unit/Warrior.h"

#include "game/base/Shorthand.h"
#include "game/data/WarriorData.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/layer/effect/ParticleSprite.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/Sort.h"

namespace {

constexpr int kUltimateSlot = 1;
constexpr double kEntryFocus = 0.05;
constexpr double kEntryFadeDelay = 0.5;

// Where units enter, as parts of the line's depth.
constexpr double kBossDepth = -0.25, kRagingDepth = 0.25, kRowSpread = 0.4, kDepthPerPlace = 0.01;

Value lasting(double seconds) { return Value::record({ { "t", seconds } }); }

}

// Making

Warrior::Warrior(const String& unitId, const Value& record)
    : bossAttrs(Value::record({ { "sc", 1 } }))
{
    m_config = WarriorData::getConfig(unitId);
    m_hasConfig = m_config != nullptr;
    if (!m_hasConfig) {
        EffectManager::instance().addBarrage("战士" + unitId + "缺配置");
        // id() and res() read m_config without a check, so it gets a config that holds just the
        // id. m_hasConfig stays false, and init() stops before stats and skills.
        m_config = make<WarriorConfig>(Value::record({ { "id", unitId } }));
    }
    init(record);
}

Warrior::~Warrior()
{
    for (const auto& skill : skillList) {
        if (skill)
            skill->clear();
    }
}

void Warrior::init(const Value& record)
{
    isGlobal = record["isg"].toBool();
    touchType = record["ct"] ? 1 : 0;
    animationName = record["anm"].toText();
    if (record["lv"].isNone())
        return;
    key = record["key"].toInt();
    lv = record["lv"].toInt();
    rank = record["rank"].toInt();
    god = record["god"].toInt();
    boss = record["boss"].toInt();
    if (record["turn"].isRecord()) {
        turn = record["turn"].copyValues();
        if (!turn["n"])
            turn.set("n", 1);
    }
    storeHpPoint = record["hpp"].toInt();
    storeMpPoint = record["mpp"].toInt();
    if (!m_hasConfig)
        return;

    m_hasBuffTable = true;
    // A dragon takes no stats from the record: both attack values come from the battle's power1,
    // and stay at their defaults when no battle runs.
    if (!isDragon())
        initAttrs = Attributes(record);
    else if (const FightData* const battle
        = CommandFight::instance ? CommandFight::instance->fightData() : nullptr)
        initAttrs.ap0 = initAttrs.ap1 = battle->power1 * ModelFight::DRAGON_AP_RATE;
    initSkills(record["skills"]);
    bossAttrs = getBossAttrs();
    // The scale multiplies width and height, so a missing or zero one would leave the unit without
    // a size. Width 80 at scale 1.5 gives radii 60.
    if (bossAttrs["sc"].toNumber(0) == 0)
        bossAttrs.set("sc", 1);
    radii = Tools::toInt(warriorConfig().width * bossScale() * 0.5);
    height = Tools::toInt(warriorConfig().height * bossScale());
    // Counts as alive until readyHpMp() works out the real figure. hpMax is still 0, which keeps
    // storeHpMpPoint() from overwriting the stored points.
    hp = 1;
    readyBuffs = record["buffs"];
}

void Warrior::initSkills(const Value& levels)
{
    const std::vector<String>& ids = warriorConfig().skills;
    const std::vector<int>& ranks = ModelFight::SKILL_UNLOCK_RANK;
    // Slot 0 is open at every rank; slot n needs ranks[n - 1], and slots past the table stay
    // locked. With ranks {1, 3}, a unit of rank 2 gets slots 0 and 1, and the loop ends at slot 2.
    const auto isUnlocked
        = [&](int slot) { return slot == 0 || (slot <= std::ssize(ranks) && rank >= ranks[slot - 1]); };
    for (int slot = 0; slot < std::ssize(ids) && isUnlocked(slot); ++slot) {
        const String& skillId = ids[slot];
        const int level = slot == 0 ? 0 : levels[slot - 1].toInt();
        const Ref<Skill> skill = skillId.empty() ? nullptr : Skill::create(skillId, *this, slot, level);
        // Null goes in too, so that the index in skillList stays the slot number.
        skillList.push_back(skill);
        if (!skill) {
            if (!skillId.empty())
                EffectManager::instance().addBarrage("战技缺失：" + skillId);
            continue;
        }
        if (slot == 0)
            range = skill->skillConfig().range;
        // A skill in this slot that is not super is kept out of both superSkill and the list to
        // choose from. Without superSkill, mpMax stays 0.
        if (slot == kUltimateSlot && skill->isSuper())
            superSkill = skill;
        if (slot != kUltimateSlot && skill->stepCount() > 0)
            skillSortList.push_back(skill);
    }
    sortWith(skillSortList, Skill::sortOnPri);
}

Value Warrior::getBossAttrs() const
{
    const Value row = boss != 0 ? gameModel().cfg_Boss[boss] : Value();
    return row.isRecord() ? row.copyValues() : Value::record();
}

// Its part in the battle

bool Warrior::isWatched() { return CommandFight::autoMode == CommandFight::kWatched; }

bool Warrior::isSuper() const
{
    const CommandFight* const fight = CommandFight::instance;
    return fight
        && std::ranges::any_of(fight->superList, [this](const Ref<Warrior>& unit) { return unit == this; });
}

bool Warrior::isExtra() const
{
    return CommandFight::instance && CommandFight::instance->extraAvatar == this;
}

// The getter and the setter choose between the unit's own cooldown and the side's by the same
// test. Change both together, or a value is written in one place and read from the other.
int Warrior::swapCDMS() const
{
    return CommandFight::useUserSwapCD || !CommandFight::instance ? m_swapCDMS
                                                                  : CommandFight::instance->swapCDMS;
}

void Warrior::setSwapCDMS(int ms)
{
    (CommandFight::useUserSwapCD || !CommandFight::instance ? m_swapCDMS : CommandFight::instance->swapCDMS)
        = ms;
}

// Stats

void Warrior::readyFinalAttrs() { finalAttrs = initAttrs.clone(); }

void Warrior::addFinalAttrs(const Attributes& stats)
{
    if (finalAttrs)
        finalAttrs->add(stats);
}

int Warrior::getInitKey(std::string_view stat) const
{
    const auto known = Attributes::statOf(stat);
    return known ? i32(initAttrs.**known) : 0;
}

int Warrior::getKey(Attributes::Stat stat) const
{
    return i32((finalAttrs ? *finalAttrs : initAttrs).getOneProperty(stat, getHpLevel()));
}

int Warrior::getHpLevel() const
{
    const double share = isBall() ? 0 : hpRate();
    return share > ModelFight::HIGH_HP ? 3 : share > ModelFight::LOW_HP ? 2 : share > 0 ? 1 : 0;
}

// Buff values come from tables; one that divides by 0 must not stick.
double Warrior::setPace(double rate) { return lastRate = std::isfinite(rate) ? rate : 1; }

double Warrior::updateRate()
{
    double rate = hasBuff(Buff::FROZEN) ? 0 : 1;
    if (rate != 0 && currSkillStep && currSkillStep->skill->isSuper()) {
        // Just the first step of an enemy's ultimate is slowed, and not when the player looks on;
        // later steps run at full pace.
        const bool warns = team == 2 && currSkillStep->index == 0 && !isWatched();
        return setPace(warns ? ModelFight::PVE_SUPER_RATE : 1);
    }
    if (hasBuff(Buff::SCENE))
        return setPace(buffs[Buff::SCENE].front()->raising());
    rate = buffRate(rate, Buff::SLOW, Buff::FAST);
    for (const auto& buff : buffs[Buff::RAGE])
        rate *= buff->raising();
    rate *= 1 + rank * ModelFight::RANK_RATE;
    // Moves part of the way to the target in each tick. If LAST_RATE were 0.9, a target of 2 would
    // lift a pace of 1 to 1.1, then to 1.19.
    return setPace(lastRate * ModelFight::LAST_RATE + rate * (1 - ModelFight::LAST_RATE));
}

void Warrior::readyPassive()
{
    for (size_t slot = 0; slot < skillList.size() && skillList[slot]; ++slot)
        skillList[slot]->usePassive();
}

void Warrior::updatePassiveBuffs(bool isAdd, Warrior* newcomer)
{
    for (size_t slot = 0; slot < skillList.size() && skillList[slot]; ++slot)
        skillList[slot]->updatePassiveBuffs(isAdd, newcomer);
}

void Warrior::askPassiveBuffs() { CommandFight::instance->askPassiveBuffs(*this); }

void Warrior::readyHpMp()
{
    hpMax = std::max(1, getKey(&Attributes::hp0));
    // The dead stay dead: at 0 they would enter the next wave.
    hp = storeHpPoint > 0 ? std::max(1, Tools::toCeil(static_cast<double>(hpMax) * storeHpPoint / 1000)) : -1;
    refreshHp(Refresh::AtOnce);
    if (!superSkill)
        return;
    mpMax = std::max(
        1, Tools::toCeil(getKey(&Attributes::mp3) + ModelFight::MP_MAX_A * lv + ModelFight::MP_MAX_B));
    mp = std::max(0, Tools::toCeil(static_cast<double>(mpMax) * storeMpPoint / 1000));
    refreshMp(Refresh::AtOnce);
}

void Warrior::storeHpMpPoint()
{
    if (hpMax == 0)
        return;
    storeHpPoint = Tools::toCeil(hpRate() * 1000);
    if (hp > 0) // 0 would count as dead, and the dead cannot die.
        storeHpPoint = std::max(1, storeHpPoint);
    storeMpPoint = Tools::toCeil(mpRate() * 1000);
}

// Coming and going

void Warrior::ready()
{
    if (hp < 0)
        return;
    if (!finalAttrs)
        readyFinalAttrs();
    mpWarnType = kWarnReset;
    isSceneWin = false;
    clearTextPop();
    placeAtEntry();
    // Has to come before resetCd(), which sets the action cooldown when this is 0 or more and the
    // bench wait when it is below 0.
    fightMs = 0;
    lastRate = 1;
    focusRate = kEntryFocus;

    toNormal();
    if (WarriorSprite* const sprite = warriorSpr())
        sprite->start();
    hits.clear();
    removeBuff(Buff::SCENE);
    resetCd(ModelFight::CD_INIT_RATE);
    addEntryBuffs();
    popList.emplace();
    popCd = 0;
    logDamage = 0;
    dropIcon();
}

int Warrior::startX() const
{
    const double margin = ModelFight::LINE_X_EXTENSION;
    return closest(team == 2 ? ModelFight::LINE_X - margin : margin);
}

void Warrior::placeAtEntry()
{
    // Boss goes before rage, and rage before entry order. Later places alternate between the two
    // sides of the middle: place 1 lands at 0.2 + 0.01 = 0.21 of the depth, place 2 at -0.2 + 0.02
    // = -0.18.
    const double row = boss != 0 ? kBossDepth
        : readyBuffs["rage"]     ? kRagingDepth
        : enterIndex == 0        ? 0
                                 : (enterIndex % 2 - 0.5) * kRowSpread;
    setPos(line, startX(), closest((row + enterIndex * kDepthPerPlace) * ModelFight::LINE_Y));
    finalX({ .out = true });
    yAim = y;
    yAimCd = 0;
    zSpeed = 0;
}

void Warrior::addEntryBuffs()
{
    // Taken out as they are given, so a second entry does not bring them again; the boss buffs
    // come with each entry. placeAtEntry() looks into readyBuffs and so has to run earlier.
    addBuffs(std::exchange(readyBuffs, {}), { .rid = res() });
    addBuffs(bossAttrs["buffs"], { .rid = res() });
    if (enterTime != 0)
        addBuff(Buff::ENTER, lasting(enterTime));
    if (!hasBuff(Buff::ENTER))
        enter(kEntryFadeDelay);
    if (moveTime != 0)
        addBuff(Buff::MOVE, lasting(moveTime));
}

void Warrior::retreat(Figure figure)
{
    fightMs = -1;
    updatePassiveBuffs(/*isAdd*/ false);
    clearTextPop();
    removeBuff();
    hits.clear(); // They hold their attackers.
    currSkillStep.reset();
    // Without a turn the wait is -1, and cooldown() ignores a value of 0 or less.
    cd = turn ? i32(turn["t"].toNumber(0) * 1000) : -1;
    mpWarnType = kWarnReset;
    storeHpMpPoint();
    returnIcon();
    if (figure == Figure::Hide && m_spr) {
        Tools::removeTweens(m_spr.get());
        PanelFight::addTween(*m_spr, 0.1, { { "alpha", 0 } });
    }
    leaveDragTargets();
}

void Warrior::clear()
{
    // Set first, so that no later step makes a new sprite: warriorSpr() gives null from here on.
    m_isCleared = true;
    hp = 0;
    removeBuff();
    m_hasBuffTable = false;
    hits.clear();
    currSkillStep.reset();
    popList.reset();
    clearIcon();
    clearLooks();
    BaseUnit::clear();
}
