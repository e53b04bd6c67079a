/*
 * Places two bands at the top and bottom edges of the stage and can slide them out.
 */
#include "game/view/control/Letterbox.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Quad.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kHeight = 90, kSlideSeconds = 0.2;

}

double Letterbox::depth() { return gameModel().stageHeight > Config::STAGE_HEIGHT_IPHONE4 ? kHeight : 0; }

void Letterbox::init()
{
    setTouchable(false);
    const auto addBand = [this](double y) {
        const auto band = make<Quad>(gameModel().stageWidth, kHeight, 0);
        band->setY(y);
        addChild(band);
        return band;
    };
    // At depth 90 the upper band starts at 0 and the lower 90 above the stage's end; at depth 0
    // they start at -90 and at the stage's end.
    m_upper = addBand(depth() - kHeight);
    m_lower = addBand(gameModel().stageHeight - depth());
}

void Letterbox::slideOff()
{
    // The targets equal the places for depth 0, so on a low screen nothing moves.
    Tween::to(*m_upper, kSlideSeconds, { { "y", -kHeight } });
    Tween::to(*m_lower, kSlideSeconds, { { "y", gameModel().stageHeight } });
}
