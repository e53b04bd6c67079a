/*
 * Wraps a scroller that moves along one axis and lays a shadow picture over each of its two ends.
 * Children given to this component go into the scrolling content, while the scroller and the
 * shadows are attached through the base class. Each scroll event compares the position with the
 * scroll range and shows or hides the shadows.
 */
#include "game/view/control/C_ScrollContainer.h"

#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "platform/display/Slices.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr double kShadowFirst = 50, kShadowMiddle = 100;
constexpr double kOutside = 2; // How far a shadow begins outside the view.
constexpr double kQuarterTurn = 3.14159265358979323846 / 2;

}

C_ScrollContainer::C_ScrollContainer(double w, double h, bool isVertical)
    : m_width(w)
    , m_height(h)
    , m_isVertical(isVertical)
    , m_scroll(make<ScrollContainer>(w, h))
{
    m_scroll->setSnapsToUnits(true);
    if (isVertical)
        m_scroll->setHorizontalPolicy(ScrollPolicy::Off);
    else
        m_scroll->setVerticalPolicy(ScrollPolicy::Off);
}

void C_ScrollContainer::addChild(Ref<Node> child) { m_scroll->addChild(std::move(child)); }

void C_ScrollContainer::addChildAt(Ref<Node> child, int index)
{
    m_scroll->addChildAt(std::move(child), index);
}

void C_ScrollContainer::removeChild(Node& child, Disposal disposal)
{
    // The scroller and the shadows are direct children and go through the base class; any other
    // node is taken to be in the content.
    if (child.parent() == this)
        Component::removeChild(child, disposal);
    else
        m_scroll->removeChild(child, disposal);
}

void C_ScrollContainer::setSize(double w, double h)
{
    m_scroll->setWidth(w);
    m_scroll->setHeight(h);
}

void C_ScrollContainer::init()
{
    // The base method is named outright, since the override would put the scroller into itself.
    // Index 0 keeps it beneath the shadows.
    Component::addChildAt(m_scroll, 0);
    m_scroll->on(ScrollContainer::kScrolled, this, &C_ScrollContainer::onScroll);
    m_startShadow = addShadow();
    m_endShadow = addShadow();
    if (m_isVertical) {
        m_startShadow->setPosition(0, -kOutside);
        m_endShadow->setPosition(0, m_height + kOutside);
        // Flipped, the picture reaches up from its position into the view. With a height of 400
        // the two shadows start from y -2 and y 402.
        m_endShadow->setScaleY(-1);
        return;
    }
    // The same picture stood on its end: its dark edge lies along the side of the view.
    m_startShadow->setPosition(-kOutside, 0);
    m_startShadow->setRotation(kQuarterTurn);
    m_startShadow->setScaleY(-1);
    m_endShadow->setPosition(m_width + kOutside, 0);
    m_endShadow->setRotation(-kQuarterTurn);
    // The turn alone would run the picture up the side and away from the view; negating both axes
    // makes it run down and reach inwards.
    m_endShadow->setScale(-1);
}

Ref<ThreeSlice> C_ScrollContainer::addShadow()
{
    const auto shadow = Tools::getThreeSliceImage(Config::UI_BG_SHADOW, kShadowFirst, kShadowMiddle);
    // A horizontal box turns the picture by a quarter, so its width has to span the view's height.
    shadow->setWidth(m_isVertical ? m_width : m_height);
    Component::addChildAt(shadow, childCount());
    return shadow;
}

void C_ScrollContainer::onScroll(Event&)
{
    const double position = m_isVertical ? m_scroll->scrollY() : m_scroll->scrollX();
    const double end = m_isVertical ? m_scroll->maxScrollY() : m_scroll->maxScrollX();
    // With a reach of 10 and a range of 200, the start shadow shows above 10 and the end shadow up
    // to and including 190. Content that doesn't scroll has a range of 0 and shows neither.
    m_startShadow->setVisible(position > shadowReach);
    m_endShadow->setVisible(position <= end - shadowReach);
}

void C_ScrollContainer::clear()
{
    Tools::clearDisplayObject(m_scroll);
    Component::clear();
    m_startShadow = m_endShadow = nullptr;
}
