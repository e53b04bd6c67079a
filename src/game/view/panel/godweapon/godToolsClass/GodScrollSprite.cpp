/*
 * Joins a carousel of cards, an info box and a pair of arrows. An arrow calls turn(), which moves
 * the cards and announces GOD_UPDATE; the listener from init() hears it and refills the info box,
 * so turn() does not do so itself. scrollToPageIndex() fills the box directly and raises neither
 * the event nor the callback. Both need the box and arrows that init() makes.
 */
#include "game/view/panel/godweapon/godToolsClass/GodScrollSprite.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/panel/godweapon/godToolsClass/GodArrows.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageContainer.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageSprite.h"
#include "game/view/panel/godweapon/godToolsClass/GodInfoSprite.h"

namespace {

constexpr double kGap = 5, kHeroViewMargin = 10;
constexpr Point kArrows { -25, 30 };

}

GodScrollSprite::GodScrollSprite(Value records, Selection callback, double scale)
    : GodScrollSprite(
        make<GodImageContainer>(std::move(records), GodCarousel { .createArrow = false }, scale),
        std::move(callback),
        Layout { ALL_WIDTH, ALL_WIDTH / 2 - kGap - GodImageSprite::kSize.x, ALL_WIDTH / 2 + kGap, scale })
{
}

GodScrollSpriteRole::GodScrollSpriteRole(Value records, Selection callback)
    : GodScrollSprite(make<GodImageContainerRole>(std::move(records), GodCarousel { .createArrow = false }),
        std::move(callback),
        Layout { ALL_WIDTH, 0, ALL_WIDTH - kHeroViewMargin - GodInfoSprite::kWidth,
            GodInfoSprite::kHeroViewScale })
{
}

GodScrollSprite::GodScrollSprite(Ref<GodImageContainer> cards, Selection callback, Layout layout)
    : m_cards(std::move(cards))
    , m_callback(std::move(callback))
    , m_layout(layout)
{
}

GodScrollSprite::~GodScrollSprite() = default;

void GodScrollSprite::init()
{
    m_listeners.add(MainEvent::GOD_UPDATE, { this, &GodScrollSprite::showInfo });
    m_cards->setX(m_layout.cardsX);
    addChild(m_cards);
    m_info = make<GodInfoSprite>(m_layout.infoScale);
    m_info->setX(m_layout.infoX);
    addChild(m_info);
    m_arrows = make<GodArrows>(Callback<void(std::string_view)>(this, &GodScrollSprite::turn));
    addChild(m_arrows);
    resetArrowXY(kArrows.x, kArrows.y);
}

void GodScrollSprite::clear()
{
    m_listeners.clear();
    Component::clear();
}

void GodScrollSprite::scrollToPageIndex(int index)
{
    m_cards->scrollToPageIndex(index);
    showInfo(getSelectGodData());
    showArrows();
}

Value GodScrollSprite::getSelectGodData() const { return m_cards->getSelectIndexData(); }

void GodScrollSprite::resetArrowXY(double dx, double dy)
{
    // A negative dx brings the arrows inside the edges: kArrows gives 25 and 575 for a width of
    // 600.
    m_arrows->place(-dx, m_layout.width + dx, m_cards->height() / 2 + dy);
    showArrows();
}

void GodScrollSprite::turn(std::string_view direction)
{
    const int page = m_cards->getSelectPageIndex();
    m_cards->changeImage(direction);
    // An unchanged page means that the cards did not move, so listeners and the callback hear
    // nothing.
    if (m_cards->getSelectPageIndex() == page)
        return;
    showArrows();
    announce(MainEvent::GOD_UPDATE, getSelectGodData());
    m_callback(getSelectGodData());
}

void GodScrollSprite::showInfo(const Value& record) { m_info->update(record); }

void GodScrollSprite::showArrows()
{
    m_arrows->show(m_cards->getSelectPageIndex(), m_cards->gethorizontalPageCount());
}
