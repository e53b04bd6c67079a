/*
 * Reads the player's three-card state and works out matches, prices and limits from it and the
 * "universe" constants. BingoHand is a snapshot: hand() builds a new one from the stored state at
 * each call, so one kept earlier can be compared with a later one.
 */
#include "game/view/panel/bingo/ModelBingo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/RangeKeys.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kThreeCards = 21; // Function
constexpr int kUses = 0, kHand = 2, kRedraws = 3; // Of the state.

Value rule(std::string_view key) { return systemConstant("universe")[key]; }

// Clamped while still a double, so a negative number becomes 0 and a huge one can't overflow the
// conversion.
int bounded(double number)
{
    return numberToInt(std::clamp<double>(number, 0, std::numeric_limits<int>::max()));
}

}

BingoHand::BingoHand(const Value& state)
    : m_redraws(bounded(state[kRedraws].toNumber(0)))
{
    for (size_t i = 0; i < m_cards.size(); ++i)
        m_cards[i] = cardOf(state[kHand][i]);
}

// Takes the first key as the item and its value as the count. Anything else than a filled record
// gives an empty id, which stands for no card.
BingoHand::Card BingoHand::cardOf(const Value& map)
{
    if (!map.isRecord() || map.isEmpty())
        return {};
    const String id = map.keys().front();
    return { id, map[id].toInt() };
}

bool BingoHand::isMatched(int index) const
{
    // The card finds itself in the count too, so a match needs more than one.
    return !card(index).id.empty() && std::ranges::count(m_cards, card(index)) > 1;
}

// Two equal cards and a different one give 2, three equal cards give 3.
int BingoHand::matchCount() const { return isMatched(0) + isMatched(1) + isMatched(2); }

// Any hand improves on an empty one. A hand that already had a match is improved only by three
// equal cards, and one with three different items by any match: A, B, C to A, A, C counts, but A,
// A, B to A, A, C doesn't.
bool BingoHand::improves(const BingoHand& before) const
{
    if (before.isEmpty())
        return true;
    if (before.matchCount() > 0)
        return matchCount() == kCards;
    const auto& [left, middle, right] = before.m_cards;
    return left.id != middle.id && left.id != right.id && middle.id != right.id && matchCount() > 0;
}

BingoHand ModelBingo::hand() { return BingoHand(userModel().attrs["universe"]); }
int ModelBingo::uses() { return bounded(userModel().attrs["universe"][kUses].toNumber(0)); }
int ModelBingo::freeCount() { return bounded(rule("free_count").toNumber(0)); }
int ModelBingo::playPrice() { return rule("price")[0].toInt(); }
int ModelBingo::rankedPlaces() { return rule("max_rank").toInt(); }

int ModelBingo::dailyLimit()
{
    const int vip = userModel().vip_Lv;
    const double bonus = vip > 0 ? gameModel().cfg_Vip[vip]["universe_count"].toNumber(0) : 0;
    return bounded(rule("max_count").toNumber(0) + bonus);
}

// The first redraw is free, the next ones follow the list, and those past its end follow a line.
// With three listed prices and beyond holding 10 and 5, a count of 2 takes the second price and a
// count of 5 costs 10 * 4 + 5 = 45.
int ModelBingo::redrawPrice(int redraws)
{
    const Value listed = rule("price")[1], beyond = rule("price")[2];
    if (redraws <= 0)
        return 0;
    if (redraws <= listed.size())
        return listed[redraws - 1].toInt();
    return bounded(beyond[0].toNumber(0) * (redraws - 1) + beyond[1].toNumber(0));
}

Value ModelBingo::getRankGift(int index) { return entryForRank(rule("rank_reward"), index, "0")["reward"]; }

void ModelBingo::checkTag()
{
    // With 3 free plays the tag shows up to the second use and goes at the third.
    const bool hasFreePlay = userModel().getUnlock(kThreeCards) && freeCount() > uses();
    announceTag(BINGO, hasFreePlay);
}

// Looks through the groups of the library that the player's state names, and stops at the first
// map holding the id. An empty id is never found.
bool ModelBingo::checkIsZB(const String& id)
{
    const Value library
        = gameModel().cfg_universe["avatar_fragment_libs"][userModel().attrs["universe_libs"]["n"]];
    for (const Value& group : library.items())
        for (const Value& map : group.items())
            if (!id.empty() && map.has(id))
                return true;
    return false;
}
