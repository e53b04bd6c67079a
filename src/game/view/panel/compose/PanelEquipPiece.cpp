/*
 * Lays out what the equipment cards share: the cell, name and stats of a piece at the top, and a
 * gold-lettered button at the bottom. addPiece() returns the y at which the stats end, so a card
 * can put its own text below them.
 */
#include "game/view/panel/compose/PanelEquipPiece.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/panel/roleinfo/RoleParts.h"

using namespace role;

namespace {

constexpr Point kCell { 24, 26 };
constexpr Rect kName { 124, 26, 166, 92 }, kStats { 20, 126, 265, 0 }, kButton { 37.5, 376, 230, 60 };
constexpr double kStatHeight = 30, kFewStatsMargin = 35, kStatsInset = 18;
constexpr int kFewStats = 5, kStatSize = 20;

}

double PanelEquipPiece::addPiece(const Ref<EquipData>& piece)
{
    addItemCell(*this, piece, kCell)->setTouchable(false);
    if (!piece->config)
        return kStats.y;
    Place::label(*this, piece->config->name, kName, { .isBold = true, .isOutlined = true });
    const String stats = piece->config->getAttrsRole();
    // Every stat line has to end with a line break: the breaks are counted here, and text after
    // the last one is not shown.
    const auto lines = static_cast<int>(std::ranges::count(stats, '\n'));
    if (lines == 0)
        return kStats.y;
    // Fewer than five lines get 35 of extra height, shared above and below. Three lines make a box
    // of 125, the first line starts at 126 + 17.5 = 143.5, and 251 is returned.
    const double boxHeight = lines * kStatHeight + (lines < kFewStats ? kFewStatsMargin : 0);
    Place::plate(*this, "ui_bg_0010", { kStats.x, kStats.y, kStats.width, boxHeight });
    double y = kStats.y + (boxHeight - lines * kStatHeight) / 2;
    for (size_t start = 0, end; (end = stats.find('\n', start)) != String::npos;
         start = end + 1, y += kStatHeight)
        Place::label(*this,
            Tools::formatColor(stats.substr(start, end - start), Config::COLOR_EQUIPATTRS, kStatSize),
            { kStats.x + kStatsInset, y, kStats.width - kStatsInset, kStatHeight },
            { .size = kStatSize, .isMarkup = true });
    return kStats.y + boxHeight;
}

Ref<C_Button> PanelEquipPiece::addBottomButton(int label, Callback<void()> onPress)
{
    const auto button = Place::button(*this, msg(label), C_Button::NORMAL1, kButton, std::move(onPress));
    button->setFontColor(Config::COLOR_GOLD);
    return button;
}
