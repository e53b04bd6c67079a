/*
 * Lays out the table of the draw: a row of today's treasures above three cards. _reward is the
 * table's own copy of the hand, and cards, prices and match effects are drawn from it, so it has
 * to be replaced before a card is built. New hands arrive as bus messages: a deal flips three
 * cards, a redraw flips one, and a reset lays the model's hand face up. While cards turn, the main
 * button is held and taps are ignored. A tap may first raise a question, and then announces the
 * wish for another card.
 */
#include "game/view/panel/bingo/PanelBingoPlay.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/panel/bingo/PanelBingo.h"
#include "platform/ui/ScrollContainer.h"

namespace {

constexpr int kTreasuresText = 20869, kNoHandText = 20872, kTreasureQuestion = 20867, kMatchQuestion = 20889;
constexpr int kCards = BingoHand::kCards, kMiddleCard = 1;

constexpr Rect kFelt { -10, 50, 625, 364 };
constexpr double kCardStep = 202;
constexpr Point kTreasures { 6, -10 };
constexpr Rect kTreasuresLabel { 5, 0, 116, 55 };
constexpr double kTreasureScale = 0.6, kTreasureGap = 10, kTreasureMargin = 4;

// The message carries the opposite of the argument: "boo" is true when the button may be touched.
void holdButton(bool isHeld) { announce(MainEvent::BINGO_UPDATE_BTN, Value::record({ { "boo", !isHeld } })); }

}

void PanelBingoPlay::init()
{
    Place::stretched(*this, Config::UI_BM_BINGOBG, kFelt);
    m_treasures = Place::group(*this, kTreasures);
    // Puts up the label with an empty row; the icons come with BINGO_UPDATE_TOPREWARD.
    showTreasures({});
    // Not showHand, which would also announce a change to the main button; PanelBingo adds that
    // button after this table.
    layOut();

    m_listeners.add(MainEvent::BINGO_SHOWREWARD, { this, &PanelBingoPlay::deal });
    m_listeners.add(MainEvent::BINGO_RESET, { this, &PanelBingoPlay::showHand });
    m_listeners.add(MainEvent::BINGO_RESET_ONEUI, { this, &PanelBingoPlay::redraw });
    m_listeners.add(MainEvent::BINGO_UPDATE_TOPREWARD, { this, &PanelBingoPlay::showTreasures });
}

void PanelBingoPlay::clear()
{
    m_listeners.clear();
    PanelBase::clear();
}

void PanelBingoPlay::followState()
{
    // The comparison covers counts and redraws as well as items. An unchanged hand is left alone,
    // so its cards are not rebuilt in the middle of a flip.
    if (_reward != ModelBingo::hand())
        showHand();
}

void PanelBingoPlay::layOut()
{
    _reward = ModelBingo::hand();
    _isResetone = !_reward.isEmpty();
    // The initialiser runs for the three places in any case, so an empty hand still gets its
    // cards; the condition decides only whether they lie face up.
    for (int i = 0; i < kCards; ++i)
        if (BingoCard& card = showReward(i); _isResetone)
            card.showFace();
    if (_isResetone)
        playSound();
    showPrices();
    updateEffect();
}

void PanelBingoPlay::deal(const Value& data)
{
    holdButton(true);
    playSound();
    _reward = BingoHand(data["data"]["universe"]);
    for (int i = 0; i < kCards; ++i)
        flip(showReward(i));
    // showReward has replaced the card objects, so prices and effects have to be put on them
    // again.
    showPrices();
    updateEffect();
}

// A card that was turning goes with its flip, so nothing holds the button any more.
void PanelBingoPlay::showHand(const Value&)
{
    layOut();
    holdButton(false);
}

void PanelBingoPlay::redraw(const Value& reply)
{
    const int index = reply["params"]["_index"].toInt();
    // A reply without a usable place cannot be animated, so the table falls back on the hand in
    // the model.
    if (index < 0 || index >= kCards) {
        followState();
        return;
    }
    holdButton(true);
    playSound();
    // The whole hand is replaced though one card flips, because the redraw count and the matches
    // affect the other cards too.
    _reward = BingoHand(reply["data"]["universe"]);
    flip(showReward(index));
    if (index == kMiddleCard)
        PanelBingo::advanceTutorial();
    showPrices();
    updateEffect();
}

BingoCard& PanelBingoPlay::showReward(int index)
{
    Ref<BingoCard>& card = m_cards.at(static_cast<size_t>(index));
    // The old card is taken off before its successor is built, so a reference returned earlier for
    // this place must not be kept.
    Tools::clearDisplayObject(card);
    card = make<BingoCard>();
    card->setPosition(index * kCardStep + BingoCard::kSize.x / 2, kFelt.y + kFelt.height / 2);
    addChild(card);
    card->build(_reward.card(index), index, { this, [this, index] { tapped(index); } });
    return *card;
}

void PanelBingoPlay::flip(BingoCard& card)
{
    // Asked at the end of each flip: while another card still turns the button stays held, and the
    // last one to finish frees it.
    const auto ended = [this] { holdButton(isTurning()); };
    card.flip({ this, [this] { _isResetone = true; } }, { this, ended });
}

bool PanelBingoPlay::isTurning() const { return std::ranges::any_of(m_cards, &BingoCard::isTurning); }

void PanelBingoPlay::showPrices()
{
    const int redraws = _reward.redraws();
    // A hand not yet redrawn shows no price. After 2 redraws the cards show redrawPrice(2), the
    // same price askRedraw checks.
    for (const auto& card : m_cards)
        card->showPrice(redraws == 0 ? std::nullopt : std::optional(ModelBingo::redrawPrice(redraws)));
}

void PanelBingoPlay::updateEffect()
{
    // If cards 0 and 2 match, those two get the pair effects and the middle one gets none. If
    // nothing matches, the middle card of a dealt hand is marked alone.
    const int matches = _reward.matchCount();
    for (int i = 0; i < kCards; ++i) {
        BingoCard& card = *m_cards[static_cast<size_t>(i)];
        if (matches == kCards)
            card.showEffects(Config::EFFECT_BINGO_REWARD3, Config::EFFECT_BINGO_INREWARD2);
        else if (_reward.isMatched(i))
            card.showEffects(Config::EFFECT_BINGO_REWARD2, Config::EFFECT_BINGO_INREWARD1);
        else
            card.showEffects(matches == 0 && i == kMiddleCard && !_reward.isEmpty()
                    ? Config::EFFECT_BINGO_REWARD1
                    : nullptr,
                nullptr);
    }
}

void PanelBingoPlay::playSound() { Place::effect(*this, Config::SOUND_BINGO_USE, {}); }

void PanelBingoPlay::showTreasures(const Value& data)
{
    Tools::clearChildren(m_treasures.get());
    Place::label(*m_treasures, msg(kTreasuresText), kTreasuresLabel, { .color = 0xFFFF00 });
    // A long row scrolls.
    const auto row = make<ScrollContainer>(
        kFelt.right() - kTreasures.x - kTreasuresLabel.right(), kTreasuresLabel.height + 2 * kTreasureMargin);
    row->setVerticalPolicy(ScrollPolicy::Off);
    // The row is 55 + 2 * 4 = 63 high and starts 4 above the label, so both share the same middle
    // line.
    row->setPosition(kTreasuresLabel.right(), -kTreasureMargin);
    m_treasures->addChild(row);
    double x = 0;
    for (const Value& group : data["rare_lib"].items()) {
        // Takes the first element of each group, a map from item to count, and passes over the
        // rest.
        for (const auto& [id, count] : group[0].entries()) {
            const Ref<Node> icon = Rewards::cell(*row, id.toText(), count.toInt());
            icon->setScale(kTreasureScale);
            icon->setPosition(x, (row->height() - icon->height()) / 2);
            x += icon->width() + kTreasureGap;
        }
    }
}

void PanelBingoPlay::tapped(int index)
{
    if (isTurning())
        return; // The next redraw's price has only just come up.
    const String& id = _reward.card(index).id;
    const Callback<void()> redraw { this, [this, index] { askRedraw(index); } };
    // Treasure is tested before match, so a card that is both raises one question, the one about
    // the treasure.
    if (!_isResetone || id.empty())
        toast(kNoHandText);
    else if (ModelBingo::checkIsZB(id))
        showQuestion(msg(kTreasureQuestion), redraw);
    else if (_reward.isMatched(index))
        showQuestion(msg(kMatchQuestion), redraw);
    else
        askRedraw(index);
}

void PanelBingoPlay::askRedraw(int index)
{
    // The price is worked out at this point, after a question if there was one, from the redraws
    // the table knows now.
    if (userModel().checkCurrency(ModelBingo::redrawPrice(_reward.redraws()), "coin"))
        announce(MainEvent::BINGO_RESET_ONE, Value::record({ { "index", index } }));
}
