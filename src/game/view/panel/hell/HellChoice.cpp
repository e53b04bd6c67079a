/*
 * Lays out the frame shared by the two-button pop-ups. A subclass calls initChoice for title,
 * close button and note, then addChoice once for each row; the rectangles are fixed here, so both
 * pop-ups look alike.
 */
#include "game/view/panel/hell/HellChoice.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"

namespace {

constexpr double kWidth = 480, kHeight = 330, kTitleNarrower = -110;
constexpr Rect kUpper { 60, 84, 360, 76 }, kLower { 60, 170, 360, 76 }, kNote { 30, 250, 420, 54 };
constexpr int kChoiceSize = 25;
constexpr uint32_t kBrown = 0x5D2800;

}

void HellChoice::initChoice(int title, int note, int noteLineMax)
{
    initPop({ .title = msg(title), .w = kWidth, .h = kHeight, .addTitleWidth = kTitleNarrower });
    resetClose();
    Place::label(*this, Tools::formatLineMax(msg(note), noteLineMax), kNote,
        { .size = 20, .color = kBrown, .align = "center" });
}

Ref<C_Button> HellChoice::addChoice(Row row, const String& markup, Callback<void()> onPress)
{
    const auto button = Place::button(
        *this, markup, C_Button::HELL_CLEAN, row == Row::Upper ? kUpper : kLower, std::move(onPress));
    button->setFontSize(kChoiceSize);
    // Each choice closes its pop-up or starts something that must not run twice.
    ignoreSecondTap(*button);
    return button;
}
