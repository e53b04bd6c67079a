/*
 * Draws one hero's row from its record: plate and text against the right edge, portrait at the
 * left, all centred on the row's height. A lacked hero turns grey and gets a mark. The touch area
 * comes last and covers the whole row, but only a lacked hero's has an action.
 */
#include "game/view/panel/godweapon/godToolsClass/ItemGodAvt.h"

#include "game/utils/Tools.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

namespace {

constexpr double kWidth = 260;
constexpr Point kPlate { 230, 60 }, kText { 175, 30 };
constexpr double kPortraitScale = 0.8, kPortrait = ItemCell::kSize * kPortraitScale;
constexpr double kMarkInset = 10, kMarkScale = 0.7;
constexpr uint32_t kDark = 0x030205;

}

void ItemGodAvt::init()
{
    const double height = m_row["hei"].toNumber(0);
    const bool isLacked = m_row["own"] == kLacked;
    const String hero = m_row["aid"].toText();
    // In a row of 90 the plate starts at x 260 - 230 = 30 and y 15, so the portrait overlaps its
    // left end.
    Place::stretched(
        *this, "ui_bg_line_normal_0002", { kWidth - kPlate.x, (height - kPlate.y) / 2, kPlate.x, kPlate.y });
    Place::label(*this, m_row["txt"].toText(), { kWidth - kText.x, (height - kText.y) / 2, kText.x, kText.y },
        { .size = 18, .color = isLacked ? kDark : GodParts::kWhite });
    const auto portrait = GodParts::portrait(*this, hero, { 0, (height - kPortrait) / 2 }, kPortraitScale);
    if (isLacked) {
        // Only the grey filter needs the portrait; the mark is placed even when there is none.
        if (portrait)
            Tools::setGrayFilter(*portrait);
        Place::picture(*this, "ui_bg_tag0_0000", { kPortrait - kMarkInset, kMarkInset }, kMarkScale);
    }
    placeTouchArea(
        *this, { 0, 0, kWidth, height }, isLacked ? Callback<void()>(GodParts::offerSummoning) : nullptr)
        ->name
        = "god_hero_" + hero;
}
