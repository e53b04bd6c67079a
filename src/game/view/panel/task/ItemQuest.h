#pragma once

#include "game/base/ItemBase.h"
#include "game/view/control/Rewards.h"

// What the rows of main and daily quests share. A row has the name of its kind.
class ItemQuest : public ItemBase {
public:
    static constexpr double kWidth = 560, kHeight = 125;
    static constexpr uint32_t kRemarkColor = 0xA14C0E;

    double width() const override { return kWidth; }
    double height() const override { return kHeight; }

protected:
    struct Look {
        Value title; // A message.
        String text;
        String icon; // An id, or the number of a quest's picture.
        std::vector<Reward> gifts;
        double giftGap;
    };
    void build(const Look& look);
    void addRemark(const String& text); // At the right of the title.

    virtual bool isClaimable() const = 0;
    virtual std::string_view claimEvent() const = 0;
    virtual bool addGiftIcon(Container& line, const String& id); // At its zero; false when it has none.

private:
    void addIcon(const String& icon);
    void addGifts(const Look& look);
    void tapped();
};
