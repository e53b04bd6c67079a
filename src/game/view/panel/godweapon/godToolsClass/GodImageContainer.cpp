/*
 * Lays artifact cards side by side in a strip behind a clip one card wide, and slides the strip to
 * turn the row. A card is filled when it comes into view and emptied once it has left; init fills
 * none, so the first changeImage or scrollToPageIndex does. m_page is the target from the start of
 * a move and m_leftPage the page being left, until settle ends the move and brings the two
 * together.
 */
#include "game/view/panel/godweapon/godToolsClass/GodImageContainer.h"

#include "game/view/control/Place.h"
#include "game/view/panel/godweapon/godToolsClass/GodArrows.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageSprite.h"
#include "platform/display/Tween.h"

namespace {

constexpr Point kArrows { 130, 40 };

}

GodImageContainer::GodImageContainer(Value records, GodCarousel options, double scale)
    : GodImageContainer(std::move(records), std::move(options),
        Point { GodImageSprite::kSize.x, GodImageSprite::kSize.y * scale })
{
}

GodImageContainer::GodImageContainer(Value records, GodCarousel options, Point size)
    : m_records(std::move(records))
    , m_options(std::move(options))
    , m_size(size)
{
}

GodImageContainer::~GodImageContainer() = default;

GodImageContainerRole::GodImageContainerRole(Value records, GodCarousel options)
    : GodImageContainer(std::move(records), std::move(options), GodImageSpriteRole::kSize)
{
}

Ref<GodImageSprite> GodImageContainer::makeCard(const Value& record, bool showAvt) const
{
    return make<GodImageSprite>(record, showAvt, m_size.y / GodImageSprite::kSize.y);
}

Ref<GodImageSprite> GodImageContainerRole::makeCard(const Value& record, bool showAvt) const
{
    return make<GodImageSpriteRole>(record, showAvt);
}

void GodImageContainer::init()
{
    const auto window = Place::group(*this);
    window->setClip(make<ClipRect>(0, 0, m_size.x, m_size.y));
    window->setTouchable(false);
    m_strip = Place::group(*window);
    for (const Value& record : m_records.items()) {
        // makeCard is virtual, so the row is built here and not in the constructor, where the
        // override would not be reached.
        const auto card = makeCard(record, m_options.showAvt);
        card->setX(m_strip->childCount() * m_size.x);
        m_strip->addChild(card);
    }
    if (m_options.createArrow) {
        m_arrows = make<GodArrows>(Callback<void(std::string_view)>(
            this, [this](std::string_view direction) { changeImage(direction); }));
        addChild(m_arrows);
        resetArrowXY(kArrows.x, kArrows.y);
    }
}

GodImageSprite* GodImageContainer::cardAt(int page) const
{
    return static_cast<GodImageSprite*>(m_strip->childAt(page));
}

void GodImageContainer::changeImage(std::string_view direction, double time)
{
    const int target = m_page + (direction == GodArrows::kLeft ? -1 : 1);
    if (!cardAt(target))
        return;
    // Ends a running move first, or the card it was leaving would stay filled once m_leftPage is
    // overwritten.
    settle();
    m_leftPage = std::exchange(m_page, target);
    cardAt(m_page)->updateUI();
    m_move = Tween::to(*m_strip, time, { { "x", -m_page * m_size.x } },
        { .easing = "easeOut", .onComplete = { this, &GodImageContainer::settle } });
    showArrows();
    // Comes after m_page has changed, so the callback gets the new record even though the strip is
    // still moving.
    m_options.callback(getSelectIndexData());
}

void GodImageContainer::scrollToPageIndex(int index)
{
    if (!cardAt(index))
        return;
    settle();
    m_leftPage = std::exchange(m_page, index);
    cardAt(m_page)->updateUI();
    // No tween is started, so this second settle puts the strip in place at once and clears the
    // page left.
    settle();
    showArrows();
}

void GodImageContainer::settle()
{
    if (const auto move = std::exchange(m_move, nullptr))
        move->cancel();
    m_strip->setX(-m_page * m_size.x);
    // When the page has not changed nothing is cleared, so a jump to the same page keeps the card
    // just filled.
    if (m_leftPage != m_page)
        cardAt(std::exchange(m_leftPage, m_page))->clearUI();
}

void GodImageContainer::updateGodDataByIndex(const Value& data)
{
    if (const auto card = cardAt(m_page))
        card->setData(data);
}

void GodImageContainer::resetArrowXY(double dx, double dy)
{
    if (m_arrows)
        m_arrows->place(m_size.x / 2 - dx, m_size.x / 2 + dx, m_size.y / 2 + dy);
    showArrows();
}

void GodImageContainer::showArrows()
{
    if (m_arrows)
        m_arrows->show(m_page, gethorizontalPageCount());
}

void GodImageContainer::showBtn(bool isVisible)
{
    if (m_arrows)
        m_arrows->setVisible(isVisible);
}
