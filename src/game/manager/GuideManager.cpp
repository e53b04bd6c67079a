/*
 * Runs the tutorial's overlay on the registered layer, one step at a time. addMaskAndStory clears
 * the last step, makes a new container, blocks taps for a moment, then adds the mask and, perhaps
 * later, the story. Each step owns its container and timers, while the blocker and the test
 * buttons outlive it and are reused. A listener on the layer's parent records where the tutorial
 * stood at the player's last touch.
 */
#include "game/manager/GuideManager.h"

#include "game/base/Shorthand.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideBattle.h"
#include "game/view/layer/guide/GuideStory.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kBlockSeconds = 0.5; // So that the tap that brought a step does not end it too.
constexpr double kTestButtonX = 240, kTestButtonGap = 75, kTestButtonScale = 0.65;

// Caption and action of each button, from left to right.
constexpr std::pair<const char*, void (*)(ModelGuide&)> kTestButtons[] = {
    { "上一步", [](ModelGuide& guide) { guide.prevGuide(); } },
    { "下一步", [](ModelGuide& guide) { guide.nextGuide(); } },
    { "暂跳过", [](ModelGuide& guide) { guide.skipGuide(); } },
    { "完成", [](ModelGuide& guide) { guide.finishGuide(); } },
};

}

// Defined here, where Quad is a complete type for m_blocker. The header only declares it.
GuideManager::GuideManager() = default;
GuideManager::~GuideManager() = default;

GuideManager& GuideManager::instance()
{
    static const Ref<GuideManager> manager = make<GuideManager>();
    return *manager;
}

// The layer must already have its parent, as the touch listener goes there. Registering the same
// layer again does nothing, so the listener is not doubled and the model is not started anew.
void GuideManager::registerLayer(Container& layer)
{
    if (m_layer.get() == &layer)
        return;
    m_layer = &layer;
    m_root = layer.parent();
    if (m_root)
        m_root->on(TouchEvent::kType, this, &GuideManager::screenTouched);
    model<ModelGuide>().init();
}

void GuideManager::unregister()
{
    // Needs the members that are reset below, so it comes first. It only hides the blocker, which
    // is removed here.
    clear();
    m_blockerTimer.cancelAll();
    Tools::clearDisplayObject(std::exchange(m_blocker, nullptr));
    if (m_root)
        m_root->off(TouchEvent::kType, this, &GuideManager::screenTouched);
    m_layer = m_root = nullptr;
}

bool GuideManager::checkGuide(const String& group, int id) const
{
    return model<ModelGuide>().checkGuide(group, id) == ModelGuide::kDue;
}

bool GuideManager::startGuide(const String& group, int id) const
{
    return model<ModelGuide>().startGuide(model<ModelGuide>().newGuide(group, id));
}

void GuideManager::addMaskAndStory(const Value& attrs)
{
    if (!attrs.isRecord() || !m_layer)
        return;
    if (!attrs["mask"]["keep"])
        GuideBattle::pause(); // It ends a drag, and that may end the tutorial.
    clearLast();
    m_step = make<Container>();
    m_step->name = "step";
    // At the bottom, so that the blocker and the test buttons stay above it.
    m_layer->addChildAt(m_step, 0);
    m_isHeld = false;
    raiseBlocker();
    // Must follow raiseBlocker, which cancels whatever m_blockerTimer holds.
    m_blockerTimer.own(delayedCall(kBlockSeconds, { this, &GuideManager::hideTouchQuad }));

    model<ModelGuide>().formatAttrs(attrs["mask"]);
    model<ModelGuide>().formatAttrs(attrs["story"]);
    addMask(attrs);
    if (gameModel().isTest)
        showTestButtons();
    // Only the story waits for d; the mask is there at once. The timer belongs to the step, so the
    // next step cancels a story not yet shown.
    if (const double delay = attrs["d"].toNumber(0); delay > 0)
        m_stepTimers.own(delayedCall(delay, [this, attrs] { addStory(attrs); }));
    else
        addStory(attrs);
}

void GuideManager::addStory(const Value& attrs)
{
    if (!attrs["story"]["id"])
        return;
    const auto story = make<GuideStory>();
    m_step->addChild(story);
    // The arrow goes with a mask that any tap moves on. addMask may fill in free, so it has to run
    // before this.
    story->show(attrs["story"], attrs["mask"]["free"] ? GuideStory::Arrow::Shown : GuideStory::Arrow::Hidden);
}

void GuideManager::showTestButtons()
{
    if (!m_testButtons) {
        m_testButtons = make<Container>();
        for (const auto& [text, action] : kTestButtons) {
            const auto button = Tools::getButton(text, C_Button::NORMAL1);
            button->setScale(kTestButtonScale);
            // Counts the buttons added so far, which puts them at 240, 315, 390 and 465.
            button->setX(kTestButtonX + kTestButtonGap * m_testButtons->childCount());
            button->on("triggered", [action](Event&) { action(model<ModelGuide>()); });
            m_testButtons->addChild(button);
        }
    }
    m_testButtons->setVisible(true);
    m_layer->addChild(m_testButtons);
}

void GuideManager::clearLast()
{
    if (m_testButtons)
        m_testButtons->setVisible(false);
    // The timers go before the step, as a delayed addStory would otherwise reach for a container
    // that is gone.
    m_stepTimers.cancelAll();
    if (const auto step = std::exchange(m_step, nullptr))
        step->removeFromParent(Disposal::Dispose);
}

void GuideManager::clear()
{
    if (const auto tutorial = findModel<ModelGuide>())
        tutorial->guide = nullptr;
    clearLast();
    m_touched.reset();
    Tools::clearDisplayObject(std::exchange(m_testButtons, nullptr));
    // A blocker that merely guards a new step is left to its timer.
    if (m_isHeld)
        hideTouchQuad();
    GuideBattle::resume();
}

// The step's timers run on while it is hidden.
void GuideManager::setShowAndHideGuide(bool flag)
{
    if (m_step)
        m_step->setVisible(flag);
}

GuideManager::Moment GuideManager::moment()
{
    const Ref<Guide> at = model<ModelGuide>().guide;
    return { ViewManager::instance().getLastPanel(), at ? at->id : 0, at ? at->step : 0 };
}

// What lies above the tutorial, such as the notice of a failure, is none of its controls.
void GuideManager::screenTouched(Event& event)
{
    const Container* const layer = m_layer.get();
    // Only children below the tutorial's layer are tested: with the layer at index 3 these are 0,
    // 1 and 2. Without a step the number is 0 and no touch is recorded.
    const int own = m_step && layer ? m_root->childIndex(*layer) : 0;
    for (const Ref<Touch>& touch : static_cast<TouchEvent&>(event).touches()) {
        for (int index = 0; index < own && touch->phase == TouchPhase::Began; ++index)
            if (touch->isOn(*m_root->childAt(index)))
                m_touched = moment();
    }
}

// Also true before the first recorded touch and after clear.
bool GuideManager::isWhereTouched() const { return !m_touched || *m_touched == moment(); }

void GuideManager::raiseBlocker()
{
    // A timer left from an earlier step would hide the cover too soon, or end a hold.
    m_blockerTimer.cancelAll();
    if (!m_layer)
        return;
    if (!m_blocker)
        m_blocker = makeCover(0);
    m_blocker->setVisible(true);
    if (m_blocker->parent() != m_layer.get())
        m_layer->addChild(m_blocker);
}

// Sets no timer, so the cover stays until something hides it.
void GuideManager::showTouchQuad()
{
    m_isHeld = true;
    raiseBlocker();
}

void GuideManager::hideTouchQuad()
{
    m_isHeld = false;
    if (m_blocker)
        m_blocker->setVisible(false);
}
