/*
 * Brings units from the bench or from outside onto the field while a battle runs, for the player's
 * swap, a reserve, an enemy's transformation and the extra hero. A newcomer is put in place with
 * its stored shares of hit points and energy, and auras are shared once the lists have changed.
 * Swap and transformation also freeze the battle: they set swapMS, stop the figures and queue
 * finishSwap() for the same length to start them again. The transformation runs in stages, from
 * turnBenchWarrior() through glowTurn() to exchangeTurn(), and the lists change in the last one.
 */
#include "game/base/Shorthand.h"
#include "game/manager/EffectManager.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"

namespace {

constexpr double kNewcomerFocus = 2;
constexpr double kWordsDelay = 0.5;
constexpr int kWordsAboveBar = 80;
// With four on the field the extra hero may still come; with five he is not scheduled.
constexpr size_t kFullFrontRow = 5;

// An enemy's transformation, in seconds from its start; the flips count from the glow.
constexpr double kGlowTime = 0.2, kExchangeTime = 1.9;
// The gaps shrink from 0.2 to 0.05 seconds. Twelve flips, an even number, bring each figure back
// to the alpha it started with, and the last falls 0.2 + 1.5 = 1.7 seconds after the start, before
// the exchange at 1.9. A later flip would hide the partner again after it has been shown.
constexpr double kFlipTimes[] { 0.4, 0.6, 0.8, 0.9, 1.0, 1.1, 1.2, 1.3, 1.35, 1.4, 1.45, 1.5 };
constexpr const char* kGlare = "add|300,300,300";

void showEffects(const Warrior& unit, std::initializer_list<const char*> ids)
{
    for (const char* id : ids)
        unit.popEffectOne(EffectManager::instance().getAttrs(id));
}

void speak(const Warrior& unit)
{
    SoundManager::instance().playAvatarSound(unit.warriorConfig().getSound(WarriorConfig::SOUND_SKILL1));
}

void cheer(Warrior& unit)
{
    if (WarriorSprite* const figure = unit.warriorSpr())
        figure->doMovement(WarriorSprite::CHEER0);
}

void stopTweens(Warrior& unit)
{
    if (WarriorSprite* const figure = unit.warriorSpr()) {
        // Figure and body carry separate tweens: glowTurn() scales the figure but swings the
        // colour of its body, so both must be cleared.
        Tools::removeTweens(figure);
        Tools::removeTweens(figure->body());
    }
}

void showFigure(Warrior& unit, double alpha, std::string_view blend)
{
    // A tween still running could overwrite the alpha and blend set below.
    stopTweens(unit);
    if (Node* const figure = unit.warriorSpr()) {
        figure->setAlpha(alpha);
        figure->setBlend(blend);
    }
}

bool contains(const WarriorList& units, const Warrior& unit)
{
    return std::find(units.begin(), units.end(), &unit) != units.end();
}

// Each takes the other's place in the lists, and so the bench slot stays.
void trade(WarriorList& front, Warrior& leaving, WarriorList& bench, Warrior& coming)
{
    // Both results are dereferenced unchecked, so each unit must be in its list. The callers test
    // that with contains() first.
    std::swap(
        *std::find(front.begin(), front.end(), &leaving), *std::find(bench.begin(), bench.end(), &coming));
    leaving.retreat();
    leaving.refreshHp(Warrior::Refresh::AtOnce);
    leaving.refreshMp(Warrior::Refresh::AtOnce);
}

// It keeps the shares of hit points and energy that it had on the bench.
void takePlace(Warrior& coming, const Warrior& leaving)
{
    // The order matters: the shares are stored before ready() and put back by readyHpMp() at the
    // end. Entry time is 0 because the newcomer stands at the other's spot at once, unlike a
    // reserve, who gets BENCH_ENTER_TIME.
    coming.team = leaving.team;
    coming.line = leaving.line;
    coming.enterTime = coming.moveTime = 0;
    coming.storeHpMpPoint();
    coming.ready();
    coming.focusRate = kNewcomerFocus;
    coming.setPos(leaving.line, leaving.x, leaving.y);
    coming.refreshPos();
    coming.readyHpMp();
}

void shareAuras(Warrior& newcomer)
{
    newcomer.updatePassiveBuffs(/*isAdd*/ true);
    newcomer.askPassiveBuffs();
}

}

// The player's swap

void CommandFight::addSwapWarrior(Warrior& w1, Warrior& w2)
{
    // Overwrites a request not yet taken up, so the latest pair counts. The order of the two is
    // free, as swapBenchWarrior() finds out who is fighting.
    if (!isSceneEnd())
        swapWarriorList = { &w1, &w2 };
}

bool CommandFight::swapBenchWarrior()
{
    if (swapWarriorList.size() < 2)
        return false;
    // Emptied before the checks, so a pair that fails them is dropped and not tried again on the
    // next call.
    const WarriorList pair = std::exchange(swapWarriorList, {});
    // A unit on the field has fightMs of 0 or more, one on the bench a negative value. With -1 for
    // the first of the pair, the second is the one to leave.
    const bool isFirstFighting = pair[0]->fightMs >= 0;
    Warrior& leaving = *pair[isFirstFighting ? 0 : 1];
    Warrior& coming = *pair[isFirstFighting ? 1 : 0];
    // Either may have died or changed lists since the touch. The two list tests also meet what
    // trade() requires.
    if (leaving.hp <= 0 || coming.hp <= 0 || !contains(team1List, leaving) || !contains(bench1List, coming))
        return false;

    // Given to the one who goes to the bench; refreshSwapCD() below walks the bench after the
    // trade and so reaches him.
    leaving.setSwapCDMS(ModelFight::SWAP_CD_MS);
    swapMS = std::max(0, ModelFight::SWAP_STOP_MS);
    allStop();
    trade(team1List, leaving, bench1List, coming);
    takePlace(coming, leaving);
    shareAuras(coming);
    cheer(coming);
    if (const Value reward = systemConstant("fight_swap"))
        coming.addBuffs(reward);
    showEffects(coming, { "fight_swap_bg" });
    speak(coming);
    later(kWordsDelay, coming, &CommandFight::popSwapWarriorWord);
    later(swapMS / 1000.0, coming, &CommandFight::finishSwap);
    refreshSwapCD();
    swapTeam = 1;
    return true;
}

void CommandFight::popSwapWarriorWord(Warrior& unit)
{
    const Value words = EffectManager::instance().getAttrs("fight_scene_swap");
    if (const Node* const bar = unit.healthBar()) {
        // Without a health bar the effect keeps the position from its own attributes. With one at
        // y 300 the words go to 300 - 80 = 220.
        const Point place = bar->toGlobal({ bar->pivotX(), 0 });
        words.set("x", place.x);
        words.set("y", place.y - kWordsAboveBar);
    }
    words.set("par", panel().popSpr);
    EffectManager::instance().addEffectOne(words);
}

void CommandFight::finishSwap(Warrior& unit)
{
    // Undoes the 0 that glowTurn() sets; after a player's swap it changes nothing of that kind.
    ModelFight::BLACK_RATE = ModelFight::kUsualBlackRate;
    // One who died during the freeze keeps his state, but allPlay() must run all the same, or the
    // others would stay stopped.
    if (unit.hp > 0) {
        stopTweens(unit);
        unit.setTimeScale(1);
        unit.toNormal();
    }
    allPlay();
}

void CommandFight::refreshSwapCD()
{
    for (const auto& unit : bench1List)
        unit->refreshSwapCD();
}

void CommandFight::refreshDragTargets(int team, bool isShow)
{
    // Marks go to living units but are taken from all not yet dead, so a unit that dropped to 0
    // hit points in between loses its mark too.
    for (const auto& unit :
        getLineList(team, kAll, isShow ? kLiving : kNotDead, /*withBench*/ false, /*withExtra*/ false))
        if (WarriorSprite* const figure = unit->warriorSpr())
            figure->refreshDragTarget(isShow);
}

void CommandFight::clearDragTargets() { refreshDragTargets(kAll, /*isShow*/ false); }

// A reserve steps in

bool CommandFight::addBenchWarrior(int team, int lineIndex)
{
    WarriorList& bench = team == 1 ? bench1List : bench2List;
    const bool hasLost = isSceneEnd() && getTeamAliveNum(team, /*withBench*/ false) == 0;
    // all_of is true for an empty list, so an empty bench returns here and back() below always has
    // a unit.
    if (hasLost || std::ranges::all_of(bench, [](const auto& unit) { return unit->turn["type"] == 1; }))
        return false;
    const Ref<Warrior> unit = bench.back();
    bench.pop_back();
    (team == 1 ? team1List : team2List).push_back(unit);
    // A unit without hit points moves over too, but is not made ready. True therefore means that
    // the bench has shrunk, not that a living fighter arrives.
    if (unit->hp <= 0)
        return true;
    unit->team = team;
    unit->line = lineIndex;
    unit->enterTime = ModelFight::BENCH_ENTER_TIME;
    unit->moveTime = 0;
    unit->storeHpMpPoint();
    unit->ready();
    unit->readyHpMp();
    shareAuras(*unit);
    PanelFight::delayCall(
        { unit.get(), [unit = unit.get()] { showEffects(*unit, { "fight_enter_bg" }); } }, unit->enterTime);
    return true;
}

// An enemy transforms

bool CommandFight::turnBenchWarrior(Warrior* fighter, Warrior* benchUnit)
{
    assert(!fighter != !benchUnit);
    const Value turn = (fighter ? fighter : benchUnit)->turn;
    if (fighter)
        benchUnit = getWarrior(turn["id"].toText(), bench2List);
    else
        fighter = getWarrior(turn["id"].toText(), team2List);
    // The bench unit must not be fighting yet, and the fighter must be. Nothing has been changed
    // up to here, so a refusal leaves no trace.
    if (!fighter || !benchUnit || fighter->hp <= 0 || benchUnit->hp <= 0 || fighter->fightMs < 0
        || benchUnit->fightMs >= 0 || isSceneEnd())
        return false;

    // A missing count is taken as 1, which leaves 0.
    turn.set("n", i32(turn["n"].toNumber(1) - 1));
    swapMS = ModelFight::TURN_STOP_MS;
    Warrior& partner = *benchUnit;
    // In thousandths of the maximum: 500 with a maximum of 2000 adds 1000. It must precede
    // takePlace(), which stores the shares and restores them.
    partner.addHp(turn["hpp"].toNumber(0) / 1000 * partner.hpMax);
    partner.addMp(turn["mpp"].toNumber(0) / 1000 * partner.mpMax);
    // From now until exchangeTurn() the partner stands at the fighter's place while still listed
    // on the bench.
    takePlace(partner, *fighter);
    panel().fightLine->cameraLine(/*isInit*/ false, partner.line);
    later(kGlowTime, *fighter, partner, &CommandFight::glowTurn);
    later(kExchangeTime, *fighter, partner, &CommandFight::exchangeTurn);
    later(ModelFight::TURN_STOP_MS / 1000.0, partner, &CommandFight::finishSwap);
    allStop();
    showFigure(partner, 0, "normal");
    speak(partner);
    swapTeam = 2;
    return true;
}

// The two figures flicker into each other, faster and faster.
void CommandFight::glowTurn(Warrior& fighter, Warrior& partner)
{
    if (isSceneEnd()) { // It was the last of its side, or others fell in the same tick.
        // The lists need no repair, since the trade belongs to exchangeTurn(), which also gives up
        // at the end of a scene.
        swapMS = 0;
        partner.retreat();
        allPlay();
        return;
    }
    // Set before the figures are stopped a second time, so that they are stopped under the new
    // rate; finishSwap() restores the usual one.
    ModelFight::BLACK_RATE = 0;
    allStop();
    showEffects(partner, { "fight_turn_bg_0", "fight_turn_bg_1", "fight_turn_fg_1" });
    fighter.play(); // A stopped figure is black now, and no glare would brighten it.
    partner.play();
    cheer(partner);
    // One starts at alpha 1 and the other at 0, and both flip at the same times, so one of the two
    // shows at each moment.
    showFigure(fighter, 1, "add|1,1,1");
    showFigure(partner, 0, kGlare);
    for (Warrior* const unit : { &fighter, &partner }) {
        WarriorSprite* const figure = unit->warriorSpr();
        // Also guards the use of the old figure and its body after the loop.
        if (!figure || !figure->body())
            return;
        figure->body()->stop(); // A time scale of 0 would end with the next frames.
        for (const double time : kFlipTimes)
            PanelFight::delayCall({ figure, [figure] { figure->setAlpha(1 - figure->alpha()); } }, time);
    }
    WarriorSprite& old = *fighter.warriorSpr();
    EffectManager::instance().tweenSwing(
        old.body(), Value::record({ { "t", 0.3 }, { "a", 1 }, { "m", kGlare }, { "count", 1 } }));
    PanelFight::addTween(
        old, 0.05, { { "scaleX", 0.8 }, { "scaleY", 0.8 } }, { .delay = 1.5, .easing = "easeOut" });
    // Starts at 1.5 + 0.05 = 1.55, when the shrinking has ended.
    PanelFight::addTween(
        old, 0.2, { { "scaleX", 1.2 }, { "scaleY", 1.2 } }, { .delay = 1.55, .easing = "easeIn" });
}

void CommandFight::exchangeTurn(Warrior& fighter, Warrior& partner)
{
    if (isSceneEnd())
        return;
    stopTweens(fighter);
    // When the fighter has died, its partner may have stepped in as a reserve already.
    if (contains(team2List, fighter) && contains(bench2List, partner))
        trade(team2List, fighter, bench2List, partner);
    else if (fighter.hp <= 0)
        fighter.deadClear();
    // The even number of flips has left the partner at alpha 0, so it must be shown explicitly.
    showFigure(partner, 1, "normal");
    shareAuras(partner);
    cheer(partner);
    showEffects(partner, { "fight_turn_fg_2", "fight_turn_bg_2" });
    panel().fightLine->cameraLine(/*isInit*/ false, partner.line);
}

// The extra hero

void CommandFight::initExtraAvatar()
{
    const Value extra = fightData()->extraAvatar;
    const bool isDue
        = extra["a"] && extra["scene"].toInt() == currentScene && team1List.size() < kFullFrontRow;
    // Seconds become milliseconds: 2.5 gives 2500. A missing time gives 0, which still counts as
    // due, while -1 means that nobody comes.
    extraAvatarMS = isDue ? i32(extra["t"].toNumber(0) * 1000) : -1;
}

void CommandFight::checkExtraAvatar()
{
    if (extraAvatarMS < 0)
        return;
    // The hero joins when the count drops below 0. It then stays negative, so the test above keeps
    // him from joining twice.
    extraAvatarMS -= ModelFight::ACT_MS;
    if (extraAvatarMS < 0)
        addExtraAvatar();
}

void CommandFight::addExtraAvatar()
{
    const Value record = fightData() ? fightData()->extraAvatar["a"] : Value();
    const Ref<Warrior> hero = record ? buildWarrior(record) : nullptr;
    if (!hero)
        return;
    hero->team = 1;
    team1List.push_back(hero);
    hero->ready();
    if (const Value id = record["eff"]) {
        // Stands off from the enemy's front edge by his own range: edge 900 and range 300 give
        // 600, and a range of 1000 is held at 0.
        hero->x = std::max(0, i32(static_cast<double>(getLimitX(2, 0)) - hero->range));
        hero->refreshPos();
        const Value effect = EffectManager::instance().getAttrs(id.toText());
        // The effect's own x and y serve as offsets from the hero, so his position must be settled
        // first.
        effect.set("x", ModelFight::getPixelX(hero->x) + effect["x"].toNumber(0));
        effect.set("y", ModelFight::getPixelY(hero->y, hero->z) + effect["y"].toNumber(0));
        EffectManager::instance().addEffectOne(panel().getLineEffectObj(0, effect, hero->depth()));
    }
    hero->readyPassive();
    hero->readyHpMp();
    shareAuras(*hero);
    extraAvatar = hero;
    startFightGuide("EXTRA_1", hero->id());
    holdGuideForSceneEnd("EXTRA_2", hero->id(), /*isFront*/ false);
}
