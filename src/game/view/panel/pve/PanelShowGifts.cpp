/*
 * Takes the waiting rewards out of ModelGame, sorts them and lays them out in two columns below a
 * title line. The number of lines sets the height of the window up to a limit, after which the
 * list scrolls.
 */
#include "game/view/panel/pve/PanelShowGifts.h"

#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ItemShowGifts.h"
#include "platform/ui/ScrollContainer.h"

namespace {

const bool isRegistered
    = registerPanel<PanelShowGifts>("PanelShowGifts", { .regainsMask = true, .renewsMask = true });

constexpr Point kSize { 560, 300 }, kFirstRow { 35, 80 }, kPitch { 270, 90 };
constexpr double kTitleY = 40, kHeightOfTwoMore = 110;
constexpr double kFoot = 24;
constexpr int kLowLines = 2, kMostLines = 7; // More would push the close button off the screen: they scroll.
constexpr size_t kMostRows = 200; // Whatever a server sends.

}

void PanelShowGifts::init()
{
    std::vector<Value> rows;
    // The exchange leaves an empty list behind, so the next opening does not show these rewards
    // again.
    for (const Value& row : std::exchange(_gameModel->rewards, Value::list()).items())
        rows.push_back(row);
    // Sorted before the cut to kMostRows, so what falls away has the highest cost index. Rows with
    // the same index keep their order.
    std::ranges::stable_sort(
        rows, {}, [](const Value& row) { return Tools::getCostIndex(row["id"].toText()); });
    rows.resize(std::min(rows.size(), kMostRows));

    // Rounded up: 5 rows make 3 lines and a height of 300 + 110 * (3 - 2) = 410. From 7 lines on
    // it stays at 850.
    const int lines = static_cast<int>(rows.size() + 1) / 2;
    initPop({ .w = kSize.x,
        .h = kSize.y + kHeightOfTwoMore * (std::clamp(lines, kLowLines, kMostLines) - kLowLines),
        .bgType = 2 });
    createUI();
    createGifts(rows);
}

void PanelShowGifts::createUI()
{
    constexpr LabelStyle kStyle { .color = Config::COLOR_YELLOW };
    PlacedLine line(*this, { kSize.x / 2, kTitleY });
    line.text(title, kStyle);
    if (const String icon = Tools::getCostTypeRes(costId); !icon.empty())
        line.gap(5).icon(icon).gap(5);
    line.text(title2, kStyle).centre();
}

void PanelShowGifts::createGifts(const std::vector<Value>& rows)
{
    const int count = static_cast<int>(rows.size());
    const auto list = make<ScrollContainer>(kSize.x, height() - kFirstRow.y - kFoot);
    list->setHorizontalPolicy(ScrollPolicy::Off);
    list->setElasticEdges(false);
    list->setY(kFirstRow.y);
    addChild(list);
    for (int i = 0; i < count; ++i) {
        const auto row = make<ItemShowGifts>();
        list->addChild(row);
        row->setData(rows[i]);
        row->setX(count == 1 ? (kSize.x - row->width()) / 2 : kFirstRow.x + i % 2 * kPitch.x);
        // One or two rows stand in the middle of the panel's height. The list itself begins at
        // kFirstRow.y, so that much is taken off again.
        row->setY(count <= 2 ? (height() - row->height()) / 2 - kFirstRow.y : i / 2 * kPitch.y);
    }
}
