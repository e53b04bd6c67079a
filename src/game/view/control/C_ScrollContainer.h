#pragma once

#include "game/base/Component.h"

class ScrollContainer;
class ThreeSlice;

// A box that scrolls one way whatever is put into it, with shadows at its edges that tell that there is more.
class C_ScrollContainer final : public Component {
public:
    C_ScrollContainer(double w, double h, bool isVertical = true);

    // Into the scrolling content.
    void addChild(Ref<Node> child) override;
    void addChildAt(Ref<Node> child, int index) override;
    void removeChild(Node& child, Disposal disposal = Disposal::Keep) override;

    double shadowReach = 10; // So much must lie beyond an edge for its shadow to show.

    void setSize(double w, double h); // The shadows stay as they are.
    ScrollContainer& scroll() const { return *m_scroll; }

    void init() override;
    void clear() override;

private:
    Ref<ThreeSlice> addShadow();
    void onScroll(Event& event);

    const double m_width, m_height;
    const bool m_isVertical;
    const Ref<ScrollContainer> m_scroll;
    Ref<ThreeSlice> m_startShadow, m_endShadow;
};
