/*
 * Builds a small sign, a plate with a feature's name and an arrow, and sways it beside its target.
 * init makes the parts but does not arrange them; the first setDirection lays them out and starts
 * the sway, so a sign needs both calls, in that order. clear forgets the direction, so that a
 * rebuilt sign is laid out anew.
 */
#include "game/view/panel/main/ItemGuide.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "platform/display/Image.h"
#include "platform/display/Tween.h"

#include <numbers>

namespace {

constexpr double kBoxScale = 0.8, kBoxWidth = 155, kArrowRoom = 30, kArrowBelow = 25;
constexpr int kTextSize = 25;
constexpr uint32_t kTextColor = 0x5D2800;
constexpr double kBobWay = 20, kBobSeconds = 0.5;

}

void ItemGuide::init()
{
    const auto plate = Tools::getImage(Config::UI_BG_TIPS);
    plate->setScale(kBoxScale);
    plate->setWidth(kBoxWidth);
    m_height = plate->height();
    m_box = make<Container>();
    m_box->addChild(plate);
    m_box->addChild(make<C_TextField>(
        msg(data()["name"]), kBoxWidth, m_height, kTextSize, kTextColor, "center", "center"));
    m_arrow = Tools::getImage(Config::UI_BG_TIPSTAG); // Its tip is the middle of its left edge.
    m_arrow->setPivotY(m_arrow->height() / 2);
    m_arrowLength = m_arrow->width();
    m_content = make<Container>();
    m_content->addChild(m_arrow);
    m_content->addChild(m_box);
    addChild(m_content);
    setTouchable(false);
}

void ItemGuide::clear()
{
    ItemBase::clear();
    m_content = m_box = nullptr;
    m_arrow = nullptr;
    m_direction.reset();
}

double ItemGuide::width() const { return kBoxWidth + m_arrowLength + kArrowRoom; }

double ItemGuide::height() const { return m_height; }

void ItemGuide::setDirection(int direction)
{
    // Before init the call is dropped and the direction not noted, since the exchange runs only
    // once there is content. The same direction again leaves the running sway alone.
    if (!m_content || std::exchange(m_direction, direction) == direction)
        return;
    m_box->setX(direction == kLeft ? kArrowRoom : 0);
    m_arrow->setScaleX(direction == kRight ? -1 : 1);
    // A quarter turn brings the tip from the left edge to the bottom.
    m_arrow->setRotation(direction == kDown ? -std::numbers::pi / 2 : 0);
    if (direction == kDown)
        m_arrow->setPosition(kBoxWidth / 2, m_height + kArrowBelow);
    else
        m_arrow->setPosition(direction == kLeft ? 0 : kBoxWidth + kArrowRoom, m_height / 2);
    showEffect(direction);
}

void ItemGuide::showEffect(int direction)
{
    removeTweensOf(*m_content);
    m_content->setPosition(0, 0);
    // The sway leads away from the target: with the arrow at the left, x goes from 0 to 20;
    // pointing down, y goes from 0 to -20.
    Tween::to(*m_content, kBobSeconds,
        { { direction == kDown ? "y" : "x", direction == kLeft ? kBobWay : -kBobWay } },
        { .easing = "easeInOut", .repeatCount = 0, .reverses = true });
}
