/*
 * Lays the pages side by side in one inner container and shifts that behind a clip, so that one
 * page shows. The index changes as soon as a move begins and a tween follows it; place() sets the
 * exact position whenever no tween is live. A new move, a jump or a new size first ends the
 * running move through endMove(), which goes straight to its goal and raises its notice.
 */
#include "platform/ui/Pager.h"

Pager::Pager(double width, double height)
    : m_width(width)
    , m_height(height)
    , m_view(make<ClipRect>(0, 0, width, height))
    , m_pages(make<Container>())
{
    setClip(m_view);
    setTouchable(false);
    Container::addChildAt(m_pages, 0);
}

Pager::~Pager() = default;

int Pager::pageCount() const { return m_pages->childCount(); }

Node* Pager::pageAt(int index) const { return m_pages->childAt(index); }

void Pager::addChild(Ref<Node> page) { addChildAt(std::move(page), pageCount()); }

void Pager::addChildAt(Ref<Node> page, int index)
{
    if (m_pages->parent() != this) { // Somebody has removed all children.
        m_pages->removeChildren();
        Container::addChildAt(m_pages, 0);
    }
    m_pages->addChildAt(std::move(page), index);
    place();
}

void Pager::removeChild(Node& page, Disposal disposal)
{
    if (page.parent() != m_pages.get())
        return Container::removeChild(page, disposal);
    m_pages->removeChild(page, disposal);
    place();
    // The index stays when an earlier page goes, so the next page takes its place. With no page
    // left, jumpTo(-1) is held to 0.
    if (m_pageIndex >= pageCount())
        jumpTo(pageCount() - 1);
}

void Pager::place()
{
    for (int index = 0; index < pageCount(); ++index)
        pageAt(index)->setPosition(index * m_width, 0);
    // A live tween owns x; setting it here would tear the pages out of their move.
    if (!isMoving())
        m_pages->setX(-m_pageIndex * m_width);
}

void Pager::setBox(double width, double height)
{
    m_width = m_view->width = width;
    m_height = m_view->height = height;
    // The tween aims at a place counted in the old width, so it cannot go on.
    endMove();
    place();
}

bool Pager::isMoving() const { return m_move && m_move->isLive(); }

void Pager::moveTo(int index, double seconds)
{
    const Ref<Pager> self(this);
    endMove();
    index = std::clamp(index, 0, std::max(pageCount() - 1, 0));
    if (index == m_pageIndex)
        return;
    m_pageIndex = index;
    m_move = Tween::to(*m_pages, seconds, { { "x", -index * m_width } },
        { .easing = "easeOut", .onComplete = Callback<void()>(this, &Pager::moved) });
    raise(kMoveStarted);
}

void Pager::jumpTo(int index)
{
    const Ref<Pager> self(this);
    endMove();
    m_pageIndex = std::clamp(index, 0, std::max(pageCount() - 1, 0));
    place();
}

void Pager::moved()
{
    m_move = nullptr;
    place();
    raise(kMoveCompleted);
}

void Pager::endMove()
{
    if (const Ref<Tween> move = std::exchange(m_move, nullptr); move && move->isLive()) {
        move->cancel();
        moved();
        if (m_move) // The handler began another one; this one comes after it.
            m_move->cancel();
        m_move = nullptr;
    }
}

void Pager::dispose()
{
    const Ref<Pager> self(this);
    if (m_move)
        m_move->cancel();
    m_move = nullptr;
    m_pageIndex = 0;
    Container::dispose();
    Container::addChildAt(m_pages, 0);
    place();
}
