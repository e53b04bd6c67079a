#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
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

// True when a step has begun to show.
bool CommandFight::checkTimedGuide()
{
    if (!guide)
        return false;
    ModelGuide& tutorial = model<ModelGuide>();
    guide->ms = i32(static_cast<double>(actionNum) * ModelFight::ACT_MS);
    const Value step = tutorial.getGuideAttrs(*guide);
    if (step.isNone())
        guide = nullptr;
    return step.isRecord() && tutorial.startGuide(guide);
}
