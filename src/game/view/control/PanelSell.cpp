/*
 * Lists the items the game model has for sale, adds up their gold and sends them all as one order.
 * The number of items sets the list's height, and the total, the button and the window's end
 * follow from it. The button only announces the order: the window stays until the completion event
 * reaches sold(), which empties the model's list and closes. init() registers for that event and
 * clear() takes it back.
 */
#include "game/view/control/PanelSell.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemReward.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/ui/ScrollContainer.h"

namespace {

const bool isRegistered = registerPanel<PanelSell>("PanelSell");

constexpr int kTitleText = 20771, kTotalText = 20816, kConfirmText = 20045;

constexpr double kWidth = 540;
constexpr Rect kTitle { 0, 32, kWidth, 40 };
constexpr Point kList { 30, 88 }, kCellStep { 116, 130 };
constexpr int kColumns = 4;
// From the bottom of the list.
constexpr double kTotalY = 34, kFootHeight = 160;
constexpr Rect kButton { 195, 68, 150, 60 };
constexpr uint32_t kTextColor = 0x030205, kTotalColor = 0xFFF600, kTotalOutline = 0x753918;

std::vector<Ref<EquipData>> sortedItems(const Value& sells)
{
    std::vector<Ref<EquipData>> items;
    // Entries that are no EquipData or lack a config are left out, which lets init() read the
    // config's gold unchecked.
    for (const Value& entry : sells.items())
        if (const auto item = entry.as<EquipData>(); item && item->config)
            items.emplace_back(item);
    // Orders by id without regard to case. The ids compare as text, so i10 comes before i9, and
    // the items keep their own spelling because a copy is lowered.
    std::ranges::sort(items, {}, [](const Ref<EquipData>& item) {
        String id = item->id;
        // Takes unsigned char because std::tolower() is undefined for negative values other than
        // EOF.
        std::ranges::transform(id, id.begin(), [](unsigned char letter) { return std::tolower(letter); });
        return id;
    });
    return items;
}

}

void PanelSell::init()
{
    const auto items = sortedItems(_gameModel->sells);
    // Up to four items take one row of 130, more take two. The foot is then at 218 or 348, and the
    // window 378 or 508 high.
    const double listHeight = (std::ssize(items) > kColumns ? 2 : 1) * kCellStep.y,
                 foot = kList.y + listHeight;
    initPop({ .w = kWidth, .h = foot + kFootHeight });
    Place::label(*this, msg(kTitleText), kTitle, { .color = kTextColor, .align = "center", .isBold = true });
    addItems(items, listHeight);

    double total = 0;
    const Value counts = Value::record();
    for (const auto& item : items) {
        // Multiplied as double, so that a high price times a large count cannot overflow an int.
        total += static_cast<double>(item->config->gold) * item->count;
        counts.set(item->id, item->count);
    }
    Place::picture(*this, Config::UI_BG_SELLLINE, { kWidth / 2, foot });
    PlacedLine line(*this, { kWidth / 2, foot + kTotalY });
    line.text(msg(kTotalText), { .color = kTextColor }).gap(8).icon(Tools::getCostTypeRes("gold")).gap(6);
    line.text(numberToText(total), { .color = kTotalColor, .isBold = true }).centre();
    // Relies on the amount being the last part added to the line. With another part after it, the
    // cast would hit the wrong node.
    static_cast<C_TextField&>(*line.node()->children().back()).filterColor(kTotalOutline);

    // Captures the counts collected above, so the order holds what the window showed even if the
    // model's list changes meanwhile.
    Place::button(*this, msg(kConfirmText), C_Button::NORMAL1,
        { kButton.x, foot + kButton.y, kButton.width, kButton.height }, [counts] {
            announce(MainEvent::SELL_ITEM, Value::record({ { "items", counts } }));
        });
    DispatchManager::instance().registerListener(MainEvent::SELL_ITEM_COMPLETE, this, &PanelSell::sold);
}

void PanelSell::clear()
{
    // Must name the same event, object and method as in init(), or the dispatcher could still call
    // a panel that is gone.
    DispatchManager::instance().unregisterListener(MainEvent::SELL_ITEM_COMPLETE, this, &PanelSell::sold);
    PanelBase::clear();
}

void PanelSell::addItems(const std::vector<Ref<EquipData>>& items, double listHeight)
{
    const auto list = make<ScrollContainer>(kWidth - 2 * kList.x, listHeight);
    list->setHorizontalPolicy(ScrollPolicy::Off);
    // Eight items fill the two rows exactly; the ninth makes the list scroll.
    list->setVerticalPolicy(std::ssize(items) > 2 * kColumns ? ScrollPolicy::Auto : ScrollPolicy::Off);
    list->setPosition(kList.x, kList.y);
    addChild(list);
    const int count = static_cast<int>(items.size());
    // The list is 480 wide. Four columns take 464 and start at 8, two items take 232 and start at
    // 124.
    const double left = (list->width() - std::min(count, kColumns) * kCellStep.x) / 2;
    for (int i = 0; i < count; ++i) {
        const auto cell = placeCell<ItemReward>(*list, Value::owning(items[static_cast<size_t>(i)]));
        // Each cell is centred in its step of 116, so icons of different widths still share the
        // middle of their column.
        cell->setPosition(left + i % kColumns * kCellStep.x + (kCellStep.x - cell->width()) / 2,
            i / kColumns * kCellStep.y);
    }
}

void PanelSell::sold(const Value&)
{
    // Emptied so that a later window does not offer the sold items again.
    _gameModel->sells = Value::list();
    closePanel(className());
}
