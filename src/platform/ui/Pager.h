#pragma once

#include "platform/display/Container.h"
#include "platform/display/Tween.h"

// Shows one child at a time, each a page as large as the pager. Pages change by code only; it takes no
// touches.
class Pager final : public Container {
public:
    // Events of animated moves; a jump raises neither.
    static constexpr std::string_view kMoveStarted = "move started";
    static constexpr std::string_view kMoveCompleted = "move completed";

    Pager(double width, double height);
    ~Pager() override;

    void addChild(Ref<Node> page) override;
    void addChildAt(Ref<Node> page, int index) override;
    void removeChild(Node& page, Disposal disposal = Disposal::Keep) override;

    int pageCount() const;
    Node* pageAt(int index) const;
    int pageIndex() const { return m_pageIndex; } // During a move the page that it leads to.
    bool isMoving() const;
    // Both are held to the pages there are. During a move they first end that one, with its notice.
    void moveTo(int index, double seconds = 0.3);
    void jumpTo(int index);

    void dispose() override;
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    std::string_view typeName() const override { return "pager"; }

protected:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;

private:
    void place();
    void endMove();
    void moved();

    double m_width, m_height;
    Ref<ClipRect> m_view;
    Ref<Container> m_pages;
    Ref<Tween> m_move;
    int m_pageIndex = 0;
};
