#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

#include <array>

// Three cards. Two match when item and count are equal.
class BingoHand {
public:
    static constexpr int kCards = 3;
    struct Card {
        String id; // Empty where there is none.
        int count = 0;
        bool operator==(const Card&) const = default;
    };

    BingoHand() = default;
    explicit BingoHand(const Value& state); // The "universe" of the player or of a reply.
    static Card cardOf(const Value& map); // {id: count}

    bool isEmpty() const { return card(0).id.empty(); }
    const Card& card(int index) const { return m_cards.at(static_cast<size_t>(index)); }
    int redraws() const { return m_redraws; }
    bool isMatched(int index) const; // By another card.
    int matchCount() const; // 0, 2 or 3.
    bool improves(const BingoHand& before) const; // So that the multiplier is worth a look.
    bool operator==(const BingoHand&) const = default;

private:
    std::array<Card, kCards> m_cards;
    int m_redraws = 0;
};

// The three-card draw: its prices, and the player's place in its ranking.
class ModelBingo final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelBingo";
    static constexpr std::string_view BINGO = "bingo"; // Its red dot.

    // As the draw screen showed them last.
    int rank = 0; // -1 is none.
    int score = 0;
    int maxRank = 0; // The best place so far.
    // Of the last collect, until its reward window closes.
    int addScore = 0, user_rank = 0, user_score = 0;
    Value myRank = Value::list(); // The rows of the ranking.

    static BingoHand hand();
    static int uses(); // Plays of today.
    static int freeCount();
    static int dailyLimit();
    static int playPrice();
    static int redrawPrice(int redraws);
    static int rankedPlaces();

    static Value getRankGift(int index); // {currency: amount} of a place, or none.
    static void checkTag();
    static bool checkIsSame() { return hand().matchCount() == BingoHand::kCards; }
    static bool checkIsZB(const String& id); // It is one of today's treasures.
};
