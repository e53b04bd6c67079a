/*
 * Moves a Guide through the step table and hands the step due to the GuideManager for drawing.
 * startGuide sets the running Guide, and nextGuide then looks in turn at its queue, the next step
 * of the id, the battle clock and the next id. getGuideAttrs makes the lookup for all of these, so
 * its three kinds of result, a record, 0 and none, steer the flow. Progress leaves through save as
 * an event, while finished groups are also kept in the local store. Both the table and the stage
 * size must be ready before use.
 */
#include "game/view/layer/guide/ModelGuide.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/GuideManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideBattle.h"

namespace {

constexpr int kOnVictory = -1; // In place of a step's seconds.
constexpr double kBaseHeight = 960, kCoverUnit = 100;
constexpr int kLastClearHandLevel = 5;
constexpr double kHandFade = 0.1; // For each level above.

// The first group goes straight on with the second.
constexpr std::pair<std::string_view, const char*> kSequels[]
    = { { "GODWEAPON1", "GODWEAPON2" }, { "GODWEAPON2", "GODWEAPON3" } };

GuideManager& overlay() { return GuideManager::instance(); }

}

Guide::Guide(String group, int id, int step, int ms)
    : group(std::move(group))
    , id(id)
    , step(step)
    , ms(ms)
{
}

// Several steps keep their order at either end: adding A and B to a queue holding C gives A, B, C
// in front and C, A, B behind.
void Guide::addSteps(const Value& steps, bool isFront)
{
    if (nextSteps.isNone())
        nextSteps = Value::list();
    const Value added = steps.isRecord() ? Value::list({ steps }) : steps;
    int place = isFront ? 0 : nextSteps.size();
    for (const Value& record : added.items())
        nextSteps.insert(place++, record);
}

ModelGuide::ModelGuide() = default;
ModelGuide::~ModelGuide() = default;

void ModelGuide::init()
{
    const Value stored = LocalStore::getObject(getKey());
    m_done = stored.isRecord() ? stored : Value::record();
    // A stage 1136 high gives 1.76, one of 960 gives 0, and a lower one a negative rate.
    m_coverRate = (gameModel().stageHeight - kBaseHeight) / kCoverUnit;
}

bool ModelGuide::openFightGuide() const { return systemConstant("open_guide").toInt() >= 1; }

bool ModelGuide::openAllGuide() const { return systemConstant("open_guide").toInt() >= 2; }

// With open_guide at 1 tutorials run in battles only, with 2 outside them as well.
bool ModelGuide::isSwitchedOn() const { return PanelFight::instance ? openFightGuide() : openAllGuide(); }

void ModelGuide::save(const String& group, int code)
{
    announce(MainEvent::SAVE_GUIDE, Value::record({ { "gid", group }, { "code", code } }));
}

// The step table

Value ModelGuide::getGuideList(const String& group, int id) const
{
    const Value steps = gameModel().cfg_Guide[group][id];
    return steps.isList() ? steps : Value();
}

Value ModelGuide::getData(const String& id) const { return gameModel().cfg_Guide["data"][id]; }

// A queue overrides the offsets: its first step is returned whatever idAdd and stepAdd say.
Value ModelGuide::getGuideAttrs(const Guide& at, int idAdd, int stepAdd, bool checkMs) const
{
    if (!at.nextSteps.isNone())
        return at.nextSteps[0];
    const Value steps = getGuideList(at.group, at.id + idAdd);
    if (steps.isNone())
        return {};
    // An id that exists without steps counts as not due, which nextByBattleClock tells apart from
    // the end of the group.
    if (steps.isEmpty())
        return 0;
    const Value entry = steps[idAdd ? 0 : at.step + stepAdd];
    if (!entry.isList())
        return entry;
    // Without the time check even a step kept for victory is returned, so callers can learn that
    // something is still to come.
    if (!checkMs)
        return entry[1];
    const double seconds = entry[0].toNumber(0);
    if (seconds == kOnVictory)
        return {};
    // A step set for 2 seconds gives 0 at 1500 ms and shows from 2000 ms on. With kNoClock, which
    // is -1, even a step at second 0 is not due.
    return at.ms != Guide::kUntimed && seconds * 1000 > at.ms ? Value(0) : entry[1];
}

Value ModelGuide::getNextStepAttrs(bool checkMs) const
{
    return guide ? getGuideAttrs(*guide, 0, 1, checkMs) : Value();
}

Value ModelGuide::getPrevStepAttrs(bool checkMs) const
{
    return guide ? getGuideAttrs(*guide, 0, -1, checkMs) : Value();
}

Value ModelGuide::getNextIdAttrs(bool checkMs) const
{
    return guide ? getGuideAttrs(*guide, 1, 0, checkMs) : Value();
}

// A plain name skips the step while that panel is open, and a leading minus skips it while the
// panel is closed: "-a.b.Shop" skips when Shop is not open. The value 1 is no panel name and is
// dealt with in nextId.
bool ModelGuide::checkSkipPanel(const Value& attrs) const
{
    const Value skip = attrs["skip"];
    if (!skip || skip == 1)
        return false;
    const String name = skip.toText();
    // The table may put a path before the class name; npos + 1 is the start.
    const bool isOpen = ViewManager::instance().exisit(name.substr(name.find_last_of("-.:") + 1));
    return isOpen != name.starts_with('-');
}

void ModelGuide::formatAttrs(const Value& attrs) const
{
    if (m_coverRate == 0)
        return;
    for (const auto& [length, share] : { std::pair { "y", "yy" }, { "h", "hh" } }) {
        if (!attrs[length] || !attrs[share])
            continue;
        attrs.set(length, attrs[length].toNumber(0) + attrs[share].toNumber(0) * m_coverRate);
        // Removing the share keeps a second call from adding it again. With a rate of 1.76, y 100
        // and yy 20 become y 135.2 for good.
        attrs.erase(share);
    }
}

// Running

Ref<Guide> ModelGuide::newGuide(const String& group, int id, int step, int ms) const
{
    return make<Guide>(group, id, step, ms);
}

Ref<Guide> ModelGuide::newGuideScene(const String& cid, int scene) const
{
    const Value steps = getGuideList(cid, scene);
    if (steps.isEmpty())
        return nullptr;
    const auto victory = make<Guide>(cid, scene, 0);
    for (const Value& entry : steps.items()) {
        // Only entries marked for victory are queued, and they need no clock once they are in the
        // queue.
        if (entry.isList() && entry[0] == kOnVictory)
            victory->addSteps(entry[1]);
    }
    return victory;
}

// Nothing is changed when the answer is false. True means that the Guide was taken up, not that a
// step is visible, since a skipped first step can lead straight to the end.
bool ModelGuide::startGuide(const Ref<Guide>& next)
{
    if (!next || !isSwitchedOn())
        return false;
    const Value step = getGuideAttrs(*next);
    if (!step.isRecord())
        return false;
    const double delay = step["story"]["sp"]["t"].toNumber(0);
    if (delay <= 0 && !step["mask"]["keep"])
        GuideBattle::pause(); // It ends a drag, which the new tutorial must not judge.
    guide = next;
    hideHandGuide();
    if (checkSkipPanel(step))
        nextGuide();
    else if (delay > 0)
        showLater(step, delay);
    else
        show(step);
    return true;
}

void ModelGuide::show(const Value& step)
{
    // A step still waiting for its delay would otherwise appear over this one.
    if (const auto delayed = std::exchange(m_delayedStep, nullptr))
        delayed->cancel();
    overlay().addMaskAndStory(step);
}

void ModelGuide::showLater(const Value& step, double seconds)
{
    if (m_delayedStep)
        m_delayedStep->cancel();
    // The Guide of this moment is remembered, so that a step of a tutorial that has since ended or
    // been replaced does not show.
    const auto showIfRunning = [this, step, started = guide] {
        if (guide == started)
            overlay().addMaskAndStory(step);
    };
    m_delayedStep = delayedCall(seconds, { this, showIfRunning }, { .scheduler = &Tools::getScheduler(0) });
    if (!PanelFight::instance)
        overlay().showTouchQuad(); // What opened meanwhile would lie under the step.
}

bool ModelGuide::nextGuide(bool autoNextId)
{
    if (!guide) {
        overlay().clear();
        return false;
    }
    if (!guide->nextSteps.isNone()) {
        nextOfQueue();
        return true;
    }
    if (const Value step = getNextStepAttrs(); step.isRecord()) {
        // The place moves on before the skip test, so the repeated call continues after the
        // skipped step.
        ++guide->step;
        if (checkSkipPanel(step))
            return nextGuide(autoNextId);
        show(step);
        return true;
    }
    if (guide->ms >= 0) {
        nextByBattleClock();
        return false;
    }
    return autoNextId && nextId();
}

void ModelGuide::nextOfQueue()
{
    // The head of the queue is the step on show, so it goes first. An emptied queue ends the
    // tutorial without saving.
    guide->nextSteps.erase(0);
    if (guide->nextSteps.isEmpty())
        skipGuide();
    else
        show(guide->nextSteps[0]);
}

// The battle keeps the Guide, and starts it again when its next step is due.
void ModelGuide::nextByBattleClock()
{
    const bool hasLaterStep = getNextStepAttrs(false).isRecord();
    const Value nextScene = getNextIdAttrs(false);
    // The place already points at the coming step when the battle starts the Guide again. With
    // steps at 2 and 5 seconds it becomes 1 after the first, and the second is found at 5000 ms.
    ++guide->step;
    if (hasLaterStep || nextScene.isRecord())
        overlay().clear();
    else if (nextScene.isNone())
        finishGuide();
    else
        skipGuide();
}

bool ModelGuide::nextId()
{
    // Held here because finishing or saving can take the running Guide away, while its group is
    // still needed for the sequel.
    const Ref<Guide> running = guide;
    const Value step = getNextIdAttrs();
    if (!step.isRecord()) {
        finishGuide();
        for (const auto& [group, sequel] : kSequels) {
            if (running->group == group)
                return startIfDue(sequel);
        }
        return false;
    }
    ++running->id;
    running->step = 0;
    // The new id is what gets saved: going from id 0 to 1 saves code 1.
    save(running->group, running->id);
    if (guide != running) // Saving ends the first battle.
        return false;
    // A skip of 1 passes over the first step only when the id is reached from the one before. A
    // tutorial started at that id shows it.
    if (step["skip"] == 1 || checkSkipPanel(step))
        return nextGuide();
    show(step);
    return true;
}

bool ModelGuide::prevGuide()
{
    if (!guide) {
        overlay().clear();
        return false;
    }
    const Value step = getPrevStepAttrs();
    if (!step.isRecord())
        return false;
    // Only the place within the id goes back. Nothing is saved, and without an earlier step the
    // present one stays.
    --guide->step;
    show(step);
    return true;
}

void ModelGuide::skipGuide()
{
    overlay().clear();
    announce(MainEvent::CLOSE_GUIDE);
}

void ModelGuide::finishGuide()
{
    // Kept before skipGuide clears the overlay, since the group is needed for the save that
    // follows.
    const Ref<Guide> finished = guide;
    skipGuide();
    if (finished)
        save(finished->group, kFinished);
}

void ModelGuide::wait(bool isClearLast)
{
    if (!guide) {
        overlay().clear();
        return;
    }
    if (isClearLast)
        overlay().clearLast();
    else
        overlay().setShowAndHideGuide(false);
    overlay().showTouchQuad();
}

void ModelGuide::noWait()
{
    overlay().setShowAndHideGuide(true);
    overlay().hideTouchQuad();
}

bool ModelGuide::isWaiting() const { return overlay().isHeld(); }

void ModelGuide::requestFailed()
{
    // Touches are freed before anything else, so a failure in a battle or without a tutorial does
    // not leave the screen held.
    noWait();
    if (!guide || PanelFight::instance)
        return;
    // Read before skipGuide, after which the Guide may be gone.
    const bool isOpening = guide->group == kOpening;
    const Value step = getGuideAttrs(*guide), mask = step["mask"];
    const bool isPointing = mask["x"] || mask["free"].isNone() || mask["free"];
    // The control may have gone with the tap. So do the pop-ups that hold the opening's steps.
    if (!isPointing || !overlay().isWhereTouched() || (isOpening && !overlay().hasStep())) {
        // The old tutorial ends first, so that cityReached can start the stage afresh instead of
        // meeting a running one.
        skipGuide();
        if (isOpening)
            beginStageAgain();
    } else if (!overlay().hasStep()) {
        show(step);
    }
}

void ModelGuide::beginStageAgain()
{
    announce(MainEvent::SHOW_BOTTOMMENU, Value::record({ { "tag", -1 } }));
    // The calendar would open in this moment without a tutorial, and cover the next step's control.
    const bool isCalendarDue = std::exchange(gameModel().isCheckSign, false);
    ViewManager::instance().closeAllPanel(true);
    gameModel().isCheckSign = isCalendarDue;
    cityReached();
}

// Finished groups

bool ModelGuide::hasGuide(const String& group) const
{
    return !gameModel().cfg_Guide[group].isNone() && !m_done[group];
}

void ModelGuide::doneGuide(const String& group, bool)
{
    // A group already done is not written to the store again.
    if (group.empty() || m_done[group])
        return;
    m_done.set(group, 1);
    LocalStore::setObject(getKey(), m_done);
}

void ModelGuide::clearDoneGuide()
{
    m_done = Value::record();
    LocalStore::setObject(getKey(), m_done);
}

// The hand for beginners

bool ModelGuide::isHandGuide() const
{
    return !isGuide() && userModel().lv < systemConstant("open_hand_guide_level").toInt();
}

void ModelGuide::showHandGuide(Container* par, double x, double y, bool)
{
    // The old hand goes before the checks, so it also vanishes when no new one may show.
    hideHandGuide();
    // Full strength up to level 5, then a tenth less each level: 0.9 at level 6 and 0.1 at level
    // 14. At level 15 nothing is left and no hand shows. The test against half a tenth keeps
    // rounding from deciding that.
    const double alpha = std::min(1.0, 1 - (userModel().lv - kLastClearHandLevel) * kHandFade);
    const Value record = EffectManager::instance().getAttrs("hand_guide");
    if (!par || !record.isRecord() || alpha < kHandFade / 2)
        return;
    record.set("par", par);
    record.set("x", x);
    record.set("y", y);
    record.set("a", alpha);
    if (const Value swing = record["sw"]; swing.isRecord())
        swing.set("a", alpha);
    m_hand = EffectManager::instance().addEffectOne(record);
}

void ModelGuide::hideHandGuide()
{
    // The reference is weak, so a hand that went with its parent gives null here.
    Tools::clearDisplayObject(refCast<Node>(std::exchange(m_hand, nullptr).lock()));
}
