/*
 * Lays out one row of the hero list from its data. An empty list becomes a low separator with a
 * title, and otherwise each entry gets its own hero cell, placed from left to right.
 */
#include "game/view/panel/rolelist/ItemBigRoleList.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/view/panel/rolelist/ItemRoleList.h"

namespace {

constexpr int kSeparatorText = 20127;
constexpr double kWidth = 595, kHeight = 120, kSeparatorHeight = 50, kGap = 5;
constexpr int kTitleType = 7, kTitleSize = 22;
constexpr uint32_t kTitleColor = 0xEFC293;

}

double ItemBigRoleList::width() const { return kWidth; }
// The height comes from the data alone, so it is right even before init has built anything.
double ItemBigRoleList::height() const { return data().isEmpty() ? kSeparatorHeight : kHeight; }

void ItemBigRoleList::init()
{
    if (data().isEmpty()) {
        const auto title
            = PanelBase::getTitle(msg(kSeparatorText), kTitleType, 0, kTitleColor, true, {}, kTitleSize);
        title->setPosition(kWidth / 2, kSeparatorHeight / 2);
        addChild(title);
    }
    // The second cell starts at 295 + 5 = 300 and ends at 595, exactly the width of the row.
    double x = 0;
    for (const Value& entry : data().items()) {
        const auto cell = make<ItemRoleList>();
        cell->setX(x);
        addChild(cell);
        cell->setIndex(entry["index"].toInt());
        cell->setData(entry["hero"]);
        x += cell->width() + kGap;
    }
}
