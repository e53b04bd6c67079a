/*
 * Draws one card as a stack of layers: background, back effect, face and front effect, from bottom
 * to top. build makes these layers, so it has to run before showFace, flip or showEffects. The
 * face is filled at once but stays hidden until showFace, which is called directly or halfway
 * through a flip.
 */
#include "game/view/panel/bingo/BingoCard.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/control/TouchArea.h"
#include "platform/display/Tween.h"

namespace {

constexpr int kFreeText = 21715, kHintText = 20870;

constexpr Point kMiddle { BingoCard::kSize.x / 2, BingoCard::kSize.y / 2 };
constexpr double kIconY = 125, kPlateY = 224, kBadgeY = 47; // Middles
constexpr Rect kName { 0, 173, BingoCard::kSize.x, 30 }, kHint { 0, 252, BingoCard::kSize.x, 30 };
constexpr int kLongName = 7;
constexpr uint32_t kHintColor = 0xEFC293;
constexpr double kHalfFlipSeconds = 0.2;

}

BingoCard::BingoCard() { setPivot(kMiddle.x, kMiddle.y); }
BingoCard::~BingoCard() = default;

void BingoCard::build(const BingoHand::Card& card, int index, Callback<void()> onTap)
{
    m_background = Place::picture(*this, "ui_bg_bingocard_0000", kMiddle);
    // The finger may lift anywhere on the table.
    placeTouchArea(*this, { 0, 0, kSize.x, kSize.y }, std::move(onTap), { .endsOn = parent() })->name
        = std::to_string(index);
    m_backEffect = Place::group(*this);
    m_face = Place::group(*this);
    m_frontEffect = Place::group(*this);
    // Neither effect layer takes touches, so an effect can't catch a tap meant for the card.
    m_backEffect->setTouchable(false);
    m_frontEffect->setTouchable(false);
    m_backEffect->setVisible(false);
    m_face->setVisible(false);
    if (!card.id.empty())
        addFace(card);
}

void BingoCard::addFace(const BingoHand::Card& card)
{
    // The icon is placed by its top left corner, so half a cell is taken off to centre it.
    if (const Ref<Node> icon = Tools::getIcon(*m_face, card.id, card.count, false, true))
        icon->setPosition(kMiddle.x - ItemCell::kSize / 2, kIconY - ItemCell::kSize / 2);
    const String title = Tools::getName(card.id);
    Place::label(*m_face, title, kName,
        { .size = Value(title).size() > kLongName ? 16 : 20, .align = "center", .isOutlined = true });
    Place::picture(*m_face, "ui_bg_text1_", { kMiddle.x, kPlateY });
    m_price = Place::group(*m_face, { kMiddle.x, kPlateY });
    Place::label(*m_face, msg(kHintText), kHint, { .size = 20, .color = kHintColor, .align = "center" });
    if (ModelBingo::checkIsZB(card.id))
        Place::picture(*m_face, Config::UI_BG_ZB, { kMiddle.x, kBadgeY });
}

void BingoCard::showPrice(std::optional<int> coins)
{
    // A card without an item has no face content and so no price group.
    if (!m_price)
        return;
    // Emptied first, so that a new price replaces the old one instead of lying on top of it.
    Tools::clearChildren(m_price.get());
    PlacedLine line(*m_price, {});
    if (coins)
        line.icon(Tools::getCostTypeRes("coin")).gap(5);
    line.text(coins ? std::to_string(*coins) : msg(kFreeText)).centre();
}

void BingoCard::showFace()
{
    m_background->setTexture(Tools::getTexture("ui_bg_bingocard_0001"));
    m_face->setVisible(true);
    m_backEffect->setVisible(true);
}

// Squeezes the card to zero width in 0.2 seconds, then widens it again with a second tween delayed
// by the same time. The face is swapped in between, when the card has no visible width. Touch is
// off throughout, which is also what isTurning reads.
void BingoCard::flip(Callback<void()> onFace, Callback<void()> onEnd)
{
    setTouchable(false);
    const auto turned = [this, onFace] {
        showFace();
        onFace();
    };
    const auto ended = [this, onEnd] {
        // Restored before onEnd, so the callback already finds isTurning false.
        setTouchable(true);
        onEnd();
    };
    Tween::to(
        *this, kHalfFlipSeconds, { { "scaleX", 0 } }, { .easing = "easeIn", .onComplete = { this, turned } });
    Tween::to(*this, kHalfFlipSeconds, { { "scaleX", 1 } },
        { .delay = kHalfFlipSeconds, .easing = "easeOut", .onComplete = { this, ended } });
}

void BingoCard::showEffects(const char* front, const char* back)
{
    // Both layers are emptied whatever is passed, so a null name takes away the effect shown
    // before.
    Tools::clearChildren(m_frontEffect.get());
    Tools::clearChildren(m_backEffect.get());
    if (front)
        Place::effect(*m_frontEffect, front, kMiddle);
    if (back)
        Place::effect(*m_backEffect, back, { kMiddle.x, kIconY });
}
