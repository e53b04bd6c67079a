/*
 * Starts and ends the strikes that freeze the battle: ultimates and dragons. A strike is first
 * queued by readySuper() or readyDragon(); the tick later takes it off and hands it to addSuper()
 * or addDragon(), which set superNum or dragonNum to the ticks that the others must hold still.
 * When such a count runs out, clearSuper() or clearDragon() sets things going again. The dragon
 * meter is mpList[0]: once it is high enough checkDragon() offers a dragon, and it starts anew
 * when that dragon strikes.
 */
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/SkillConfig.h"
#include "game/utils/Random.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/fight/unit/Bullet.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightLine.h"
#include "game/view/layer/fight/view/FightUi.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/panel/dragon/ModelDragon.h"

namespace {

constexpr double kCasterFocus = 3, kCasterScale = 1.2;
constexpr double kDragonScale = 1.4, kDragonPace = 1.2;
// In mpList[0] it means that no meter runs; for the button, that there is no count to show.
constexpr int kNoCount = -1;

// At least one: only the end of a freeze lets the others go on.
int freezeTicks(int quietMs) { return std::max(1, quietMs / ModelFight::ACT_MS); }

std::vector<String> texts(const Value& list)
{
    std::vector<String> result;
    for (const Value& item : list.items())
        result.push_back(item.toText());
    return result;
}

String take(std::vector<String>& ids, size_t index)
{
    const String id = ids[index];
    ids.erase(ids.begin() + static_cast<ptrdiff_t>(index));
    return id;
}

}

// Ultimates

void CommandFight::readySuper(Warrior& unit)
{
    if (std::find(superReadyList.begin(), superReadyList.end(), &unit) != superReadyList.end())
        return;
    superReadyList.push_back(&unit);
    unit.noAutoSuper();
}

void CommandFight::addSuper(Warrior& unit)
{
    // The unit may have waited in the queue for several ticks, so its state is tested anew; one
    // that is no longer ready drops out without a strike.
    if (unit.fightMs < 0 || unit.getMpWarnType() != Warrior::kUltimateReady)
        return;
    // Team 2 strikes without a freeze unless the battle is watched: neither superList nor superNum
    // changes.
    if (unit.team == 2 && autoMode != kWatched) {
        unit.useSuperSkill();
        return;
    }
    superList.push_back(&unit);
    // Freezes that overlap do not add up, the longer one holds: with 12 ticks left and 5 asked
    // for, 12 remain.
    superNum = std::max(superNum, freezeTicks(unit.getQuietTime()));
    unit.useSuperSkill();
    WarriorSprite* const figure = unit.warriorSpr();
    if (figure)
        PanelFight::scheduler().removeTarget(*figure);
    unit.play();
    // Raised for this one camera move, then put back to 1.
    unit.focusRate = kCasterFocus;
    panel().fightLine->cameraLine(/*isInit*/ false, unit.line);
    unit.focusRate = 1;
    if (figure) {
        figure->refreshBlendMode();
        figure->setScale(kCasterScale);
    }
    // Must follow the change of superNum, by which mayMove() picks the bullets to stop.
    stopSuper();
}

void CommandFight::stopSuper()
{
    allLineTo(NodeAction::Stop);
    for (const auto& bullet : std::vector(bulletList))
        mayMove(*bullet) ? bullet->play() : bullet->stop();
    for (const auto& unit : getTeamList())
        unit->isSuper() ? unit->play() : unit->stop();
}

void CommandFight::clearSuper()
{
    superNum = 0;
    superList.clear();
    for (const auto& unit : getTeamList())
        unit->hp > 0 ? unit->toNormal() : unit->play(); // The fallen go on falling.
    for (const auto& bullet : std::vector(bulletList)) {
        bullet->play();
        // Left set, it would let the bullet fly on through the next ultimate's freeze, see
        // mayMove().
        bullet->isSuper = false;
    }
    allLineTo(NodeAction::Play);
    startFightGuide("SUPER_2");
}

// Dragons

void CommandFight::initDragons()
{
    dragonIdList = dragonIdInitList = texts(model<ModelDragon>().getUserDrogonId());
    dragonIdExtraList = texts(fightData()->extraDragon);
    // Own dragons [A, B] and lent ones [B, C] give dragonIdInitList [A, B, C], while the other two
    // lists each keep their B.
    for (const String& id : dragonIdExtraList)
        if (std::ranges::find(dragonIdInitList, id) == dragonIdInitList.end())
            dragonIdInitList.push_back(id);
    mpList = {};
    resetDragonMp();
}

void CommandFight::resetDragonMp()
{
    mpList[0] = canDragon() && (!dragonIdList.empty() || !dragonIdExtraList.empty()) ? 0 : kNoCount;
}

// A lent dragon skips the threshold and the first in the list is taken; an own one waits for the
// meter and is drawn at random. Either leaves the list it came from.
void CommandFight::checkDragon(bool isExtra)
{
    if (mpList[0] == kNoCount || (isExtra && dragonIdExtraList.empty()))
        return;
    FightUi& controls = *panel().fightUi;
    // With ALL_DRAGON at 1 the threshold is 0, which a meter just reset already meets.
    const int threshold = ModelFight::ALL_DRAGON ? ModelFight::ALL_DRAGON - 1 : ModelFight::DRAGON_MP_MAX;
    if (!isExtra && (dragonIdList.empty() || mpList[0] < threshold)) {
        controls.refreshDragonButton(dragonIdList.empty() ? kNoCount : mpList[0]);
        return;
    }
    // A negative seed makes negative draws.
    const String id = isExtra ? take(dragonIdExtraList, 0)
                              : take(dragonIdList, std::abs(Random::getRandom()) % dragonIdList.size());
    controls.refreshDragonButton(id);
    // Blocks further offers until addDragon() resets the meter.
    mpList[0] = kNoCount;
    newDragon = id;
    holdGuideForSceneEnd("DRAGON_2", id, /*isFront*/ false);
}

void CommandFight::readyDragon(const String& id)
{
    // The button stays until the strike starts, which a freeze can put off.
    if (std::ranges::any_of(dragonReadyList, [&id](const auto& dragon) { return dragon->id() == id; }))
        return;
    const int lv = fightType < 0 ? ModelFight::TEST_WARRIOR_LV : userModel().lv;
    const auto dragon = make<Warrior>(id, Value::record({ { "lv", lv } }));
    // An id without a config queues nothing, and newDragon stays set.
    if (!dragon->hasConfig())
        return;
    dragon->team = 1;
    dragonReadyList.push_back(dragon);
    newDragon.clear();
}

void CommandFight::addDragon(Warrior& dragon)
{
    dragonList.push_back(&dragon);
    dragon.ready();
    int quietMs = 0;
    // A dragon without skills has no step for act() to run, and its freeze shrinks to the single
    // tick that freezeTicks() grants at least.
    if (Skill* const skill = dragon.skillList.empty() ? nullptr : dragon.skillList[0].get()) {
        dragon.currSkillStep = skill->getInitStep(0);
        quietMs = skill->skillConfig().quietTime;
    }
    if (WarriorSprite* const figure = dragon.warriorSpr()) {
        PanelFight::scheduler().removeTarget(*figure); // It does not fade in at the end of a line.
        figure->setAlpha(1);
        figure->setTouchable(false);
        figure->setPosition(ModelFight::SCREEN_WIDTH / 2.0, ModelFight::SCREEN_HEIGHT / 2.0);
        figure->setScaleX(kDragonScale);
        figure->setScaleY(kDragonScale);
        figure->autoNext = false;
        panel().popSpr->addChild(figure);
        figure->setTimeScale(kDragonPace);
        figure->superStart();
        figure->playMovement(WarriorSprite::A10);
    }
    dragonNum = std::max(dragonNum, freezeTicks(quietMs));
    // The order matters: checkDragon() turns back while the meter is kNoCount, and it may put a
    // new dragon on the button, which a later refresh would wipe.
    resetDragonMp();
    panel().fightUi->refreshDragonButton(kNoCount);
    checkDragon();
    stopSuper();
}

void CommandFight::clearDragon()
{
    // Must be 0 before the bullets are looked at: until then mayMove() lets only those of dragons
    // pass.
    dragonNum = 0;
    for (const auto& dragon : std::exchange(dragonList, {}))
        dragon->clear();
    if (superNum <= 0) {
        clearSuper();
        return;
    }
    // An ultimate that the dragon interrupted still has ticks left: its casters and bullets
    // resume, the rest stays frozen until clearSuper().
    for (const auto& unit : WarriorList(superList))
        unit->play();
    for (const auto& bullet : std::vector(bulletList))
        if (mayMove(*bullet))
            bullet->play();
}
