#include "game/base/Shorthand.h"
#include "game/manager/GuideManager.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/guide/ModelGuide.h"

// The tutorial table holds two kinds of entries for a battle: timed steps of each wave under the battle's id,
// and steps for an occasion under that id, "_" and the occasion's name.

String CommandFight::getGuidePrefix() const { return (fightData() ? fightData()->id : String()) + "_"; }

bool CommandFight::canFightGuide(const String& group, const String& key) const
{
    if (!canGuide || guideDones.contains(group + key))
        return false;
    const Value steps = model<ModelGuide>().getGuideList(getGuidePrefix() + group);
    const Value unit = steps[0]["key"];
    return steps && (!unit || Tools::formatWarriorId(unit.toText()) == key);
}

bool CommandFight::startFightGuide(const String& group, const String& key)
{
    const bool isDue = canFightGuide(group, key);
    finishFightGuide(group, key);
    ModelGuide& tutorial = model<ModelGuide>();
    return isDue && tutorial.startGuide(tutorial.newGuide(getGuidePrefix() + group));
}

void CommandFight::finishFightGuide(const String& group, const String& key)
{
    guideDones.insert(group + key);
}

bool CommandFight::sceneWinGuide()
{
    if (!guideScene || guideScene->nextSteps.isEmpty())
        return false;
    model<ModelGuide>().startGuide(guideScene);
    return true;
}

void CommandFight::initSceneGuide()
{
    guide = guideScene = nullptr;
    const ModelGuide& tutorial = model<ModelGuide>();
    const String& id = fightData()->id;
    if (canGuide && tutorial.hasGuide(id)) {
        guide = tutorial.newGuide(id, currentScene);
        guideScene = tutorial.newGuideScene(id, currentScene);
        // While it waits for a step the player's touches are refused.
        if (!tutorial.openFightGuide() || !tutorial.getGuideAttrs(*guide, 0, 0, /*checkMs*/ false).isRecord())
            guide = nullptr;
    }
    if (extraAvatar && currentScene == scene() - 1)
        holdGuideForSceneEnd("EXTRA_3", extraAvatar->id(), /*isFront*/ true);
}

void CommandFight::holdGuideForSceneEnd(const String& group, const String& key, bool isFront)
{
    if (!canFightGuide(group, key))
        return;
    if (!guideScene)
        guideScene = make<Guide>(fightData()->id, currentScene, 0);
    guideScene->addSteps(model<ModelGuide>().getGuideList(getGuidePrefix() + group), isFront);
}

// These ask for a tap, and the battle stands still until it comes. So they begin at the end of a tick, when
// that tap will count. True when one has begun.
bool CommandFight::checkTapGuides()
{
    if (!canGuide || !takesTouches())
        return false;
    for (const auto& enemy : getLineList(2, kAll, kLiving))
        if (enemy->isRageLessonDue && enemy->canRage() && !enemy->isInvincible()
            && startFightGuide("RAGE_1", enemy->id()))
            return true;
    if (const Ref<Warrior> reserve = std::exchange(newReserve, nullptr);
        reserve && reserve->fightMs < 0 && reserve->swapCDMS() == 0 && startFightGuide("SWAP_1"))
        return true;
    const String dragon = std::exchange(newDragon, {});
    return !dragon.empty() && startFightGuide("DRAGON_1", dragon);
}

// The same goes for the hint at a beginner's wounded hero: another hit of the tick may have felled him.
bool CommandFight::checkHelp()
{
    const Ref<Warrior> hero = std::exchange(heroInDanger, nullptr);
    if (!hero || hero->fightMs < 0 || hero->getMpWarnType() != Warrior::kUltimateReady || !hero->isInView()
        || !canTouchDrag() || panel().fightDrag->src)
        return false;
    GuideManager::instance().addMaskAndStory(Value::record({ { "mask",
        Value::record(
            { { "wr", Value::record({ { "id", "key" } }) }, { "a", 0 }, { "key", hero->id() } }) } }));
    return !PanelFight::isPlay;
}

// True when a step has begun to show.
bool CommandFight::checkTimedGuide()
{
    if (!guide)
        return false;
    ModelGuide& tutorial = model<ModelGuide>();
    guide->ms = i32(static_cast<double>(actionNum) * ModelFight::ACT_MS);
    if (tutorial.guide == guide || !takesTouches()) // The battle may go on while a step shows or is awaited.
        return false;
    const Value step = tutorial.getGuideAttrs(*guide);
    if (step.isNone())
        guide = nullptr;
    return step.isRecord() && tutorial.startGuide(guide);
}
