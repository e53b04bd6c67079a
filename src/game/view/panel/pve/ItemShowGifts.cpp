/*
 * Lays out a reward as a shrunken icon with a centred, coloured line of its name and count beside
 * it.
 */
#include "game/view/panel/pve/ItemShowGifts.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"

namespace {

constexpr int kRowText = 30282;
constexpr Point kSize { 230, 80 };
constexpr double kIconScale = 0.8;
constexpr Rect kText { 72, 7, 170, 60 };
constexpr ColorSet kColors { Config::COLOR_WHITE, Config::COLOR_YELLOW };

}

double ItemShowGifts::width() const { return kSize.x; }
double ItemShowGifts::height() const { return kSize.y; }

void ItemShowGifts::init()
{
    const String id = data()["id"].toText();
    // The cell is given a count of 1; the real count stands in the text.
    Rewards::cell(*this, id, 1)->setScale(kIconScale);
    const String text = msg(kRowText, { Tools::getName(id), data()["count"].toInt() });
    // formatColor puts the colours into the text as markup, so the label has to read it as such.
    Place::label(*this, Tools::formatColor(text, kColors, 20), kText,
        { .size = 20, .align = "center", .isMarkup = true });
}
