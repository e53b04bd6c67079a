/*
 * Shows a left and a right arrow and passes the name of a pressed one to onPress. init builds both
 * and has to run before place and show, which use the containers it makes. The array keeps left at
 * 0 and right at 1, and both methods count on that.
 */
#include "game/view/panel/godweapon/godToolsClass/GodArrows.h"

#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Sway.h"

namespace {

constexpr Point kTouchArea { 100, 150 };
constexpr double kBob = 6;

}

GodArrows::GodArrows(Callback<void(std::string_view)> onPress)
    : m_onPress(std::move(onPress))
    , m_arrows { Arrow { kLeft, -1 }, Arrow { kRight, 1 } }
{
}

GodArrows::~GodArrows() = default;

void GodArrows::init()
{
    for (Arrow& arrow : m_arrows) {
        arrow.home = Place::group(*this);
        arrow.home->setScaleX(-arrow.outward); // The picture points left.
        arrow.bob = Place::group(*arrow.home);
        arrow.button = Place::button(*arrow.bob, "", Config::UI_BG_LEFT0, {},
            { this, [this, direction = arrow.direction] { m_onPress(direction); } });
        arrow.button->addClickRect(kTouchArea.x, kTouchArea.y);
        arrow.button->name = "god_" + String(arrow.direction);
    }
}

void GodArrows::place(double left, double right, double y)
{
    m_arrows[0].home->setPosition(left, y);
    m_arrows[1].home->setPosition(right, y);
}

void GodArrows::show(int page, int pageCount)
{
    // At page 0 of 3 only the right arrow is live; with no pages neither is.
    show(m_arrows[0], page > 0);
    show(m_arrows[1], page < pageCount - 1);
}

void GodArrows::show(const Arrow& arrow, bool isEnabled)
{
    arrow.button->setEnabled(isEnabled);
    Tools::removeTweens(arrow.bob.get());
    // Stopping the tween leaves the offset where it was, so it is put back.
    arrow.bob->setX(0);
    if (isEnabled)
        sway(*arrow.bob, "x", -kBob);
}
