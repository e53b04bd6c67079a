/*
 * Moves a container of content behind a fixed clip. Wheel notches, drags and outside callers all
 * end in setScrollPosition, which holds the offset between zero and the greatest position. That
 * limit is as old as the last setViewport, so call it again after the content changes size.
 */
#include "game/view/panel/read/ReadScroller.h"

#include "platform/app/Application.h"
#include "platform/display/Quad.h"

namespace {
constexpr double kTapMs = 200;
constexpr double kWheelStep = 80; // Units a notch.
}

ReadScroller::ReadScroller()
    : m_hitArea(make<Quad>(1, 1, 0x000000, 0))
    , m_content(make<Container>())
{
    limitTime = kTapMs;
    addChild(m_hitArea);
    addChild(m_content);
    addEventListener(Application::kWheel, { this, &ReadScroller::wheeled });
}

void ReadScroller::setSkin(Ref<Node> skin)
{
    ButtonBase::setSkin(skin);
    m_content->addChild(skin);
}

void ReadScroller::setViewport(double width, double height)
{
    setClip(make<ClipRect>(0, 0, width, height));
    m_hitArea->setWidth(width);
    m_hitArea->setHeight(height);
    // Content 900 high in a viewport of 600 scrolls up to 300; shorter content gives 0 and stays
    // put.
    m_greatestPosition = std::max(0.0, m_content->measure().bottom() - height);
    setScrollPosition(scrollPosition());
}

void ReadScroller::setScrollPosition(double position)
{
    m_content->setY(-std::clamp(position, 0.0, m_greatestPosition));
}

void ReadScroller::pressed(PointerEvent& event)
{
    ButtonBase::pressed(event);
    m_last = event.position;
}

void ReadScroller::moved(PointerEvent& event)
{
    ButtonBase::moved(event);
    const double across = event.position.x - m_last.x, down = event.position.y - m_last.y;
    // A skipped move leaves m_last alone, so small steps add up until the vertical part leads.
    if (!canScroll() || std::abs(down) < std::abs(across))
        return;
    setScrollPosition(scrollPosition() - toLocal(event.position).y + toLocal(m_last).y);
    m_last = event.position;
}

void ReadScroller::wheeled(Event& event)
{
    if (canScroll())
        setScrollPosition(scrollPosition() + event.data["down"].toNumber(0) * kWheelStep);
}
