/*
 * Opens and closes panels by tweening scale, alpha or x, and calls back when the movement is over,
 * or at once where closing has none.
 */
#include "game/manager/EffectManager.h"

#include "game/base/PanelBase.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr double kGrowSeconds = 0.3;
constexpr double kShrinkSeconds = 0.3;
constexpr double kSlideSeconds = 0.5;

}

void EffectManager::showPanel(PanelBase& p, int type, const Callback<void()>& fun)
{
    if (type == 0) {
        p.setAlpha(0.8);
        p.setScale(0.3);
        Tween::to(p, kGrowSeconds, { { "scaleX", 1 }, { "scaleY", 1 }, { "alpha", 1 } },
            { .easing = "easeOutBack", .onComplete = fun });
        return;
    }
    p.setX(-p.width() / 2);
    // The wait is as long as the slide, so fun comes after 1 s.
    Tween::to(p, kSlideSeconds, { { "x", p._gameModel->stageWidth / 2 } },
        { .delay = kSlideSeconds, .easing = "easeOutBack", .onComplete = fun });
}

void EffectManager::closePanel(PanelBase& p, const Callback<void()>& fun, int type)
{
    const double middle = p._gameModel->stageWidth / 2;
    if (p.type() == PanelBase::PANEL_NODE || p.type() == PanelBase::PANEL_TOP) {
        p.setPivotX(p.width() / 2);
    } else if (p.x() != middle) {
        // It stays where it is and shrinks toward the middle of the screen.
        const double shift = std::trunc(middle - p.pivotX());
        // Pivot and x move together: with the middle at 480, a panel with x and pivot 0 gets 480
        // for both and does not jump.
        p.setPivotX(middle);
        p.setX(p.x() + shift);
    }
    if (type != 0) {
        fun();
        return;
    }
    Tween::to(
        p, kShrinkSeconds, { { "alpha", 0 }, { "scaleX", 0.4 }, { "scaleY", 0.4 } }, { .onComplete = fun });
}
