#pragma once

#include "game/view/panel/read/kit/Buttons.h"

// Shows its skin through a viewport and scrolls it with vertical drags and the wheel.
class ReadScroller : public ButtonBase {
public:
    ReadScroller();

    void setSkin(Ref<Node> skin) override;
    void setViewport(double width, double height); // Measures the content anew.
    double scrollPosition() const { return -m_content->y(); }
    void setScrollPosition(double position);
    double greatestPosition() const { return m_greatestPosition; }

protected:
    void pressed(PointerEvent& event) override;
    void moved(PointerEvent& event) override;
    virtual bool canScroll() const { return true; }

private:
    void wheeled(Event& event);

    const Ref<Node> m_hitArea;
    const Ref<Container> m_content;
    double m_greatestPosition = 0;
    Point m_last; // Of the pointer, in window pixels.
};
