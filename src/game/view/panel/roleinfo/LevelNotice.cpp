/*
 * Builds the frame, title and tip that the level notices have in common, and closes the panel by
 * its own class name when a touch begins on the frame.
 */
#include "game/view/panel/roleinfo/LevelNotice.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "platform/display/Touch.h"

namespace {

constexpr int kTipText = 21536;
constexpr double kTipWider = 80, kTipMargin = 10;

}

void LevelNotice::initNotice(const String& title, double height)
{
    // Added before initPop() so that the light lies behind the frame; the title follows it and
    // lies on top.
    Place::glow(*this, { kWidth / 2, 0 });
    initPop({ .w = kWidth, .h = height, .bgType = 2, .isClose = false });
    _bg->on(TouchEvent::kType, this, &LevelNotice::frameTouched);
    Place::picture(*this, title, { kWidth / 2, 0 });
    const auto tip = getTitle(msg(kTipText), 1, kTipWider, Config::COLOR_WHITE, /*isCenter*/ true, {}, 20);
    // With a height of 300 and a tip 20 high, y is 280.
    tip->setPosition(kWidth / 2, height - kTipMargin - tip->height() / 2);
    addChild(tip);
    if (type() == PANEL_TOP) // The mask of the others would take these touches, and close it.
        ignoreFirstTouches(*this);
}

void LevelNotice::frameTouched(Event& event)
{
    if (static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Began))
        closePanel(className());
}
