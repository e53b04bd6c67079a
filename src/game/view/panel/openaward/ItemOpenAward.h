#pragma once

#include "game/base/ItemBase.h"

class C_Button;
class C_IconText;
class C_TextField;
class Image;

// The card of one kind of draw, with its prices and the countdown to its free draw. Its data is a record of
// ModelOpenAward::listKinds().
class ItemOpenAward final : public ItemBase {
public:
    static constexpr double kOverhang = 45; // The picture begins so far left of the card's zero.

    ItemOpenAward();
    ~ItemOpenAward() override;

    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

    String kind() const { return data()["id"].toText(); }
    void timerBegin(); // A second has passed.
    void restOffers();
    static String get_freeTime(int seconds);
    // The price of one draw or of ten with its currency, not yet placed.
    static Ref<C_IconText> addPrice(Container& parent, const Value& kind, int times);

private:
    // A button with its price below. All null where the card has none.
    struct Offer {
        Ref<C_Button> button;
        Ref<Image> backing;
        Ref<C_IconText> price;
    };

    void showHero();
    void showLogo();
    void showNormal();
    void showFreeLines();
    void showCycle();
    void showBonus();
    Offer addOffer(int times, double x);
    void place(const Offer& offer, double x) const;
    Ref<C_TextField> addLine(const String& text);
    void updateFreeBtn();
    void order(int times);
    int maxCount() const { return data()["max_free_count"].toInt(); }
    int usedCount() const;
    bool isWaiting() const; // For a free draw.

    int m_time = 0; // Seconds since the free draw fell due.
    bool m_isFree = false; // As a draw would be sent.
    Value m_bonus; // Of a cycle, as the card shows it.
    Offer m_one, m_ten;
    Ref<C_TextField> m_countdown, m_free, m_freeCount;
};
