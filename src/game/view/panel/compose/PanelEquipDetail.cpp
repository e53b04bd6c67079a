/*
 * Lists the stages that drop the item named by ModelBag's framentId, or shows a note when there
 * are none to list. init() puts the item's picture, name and owned count on top, and addSources()
 * fills the box below from the user's drop data, falling back on the shop and draw tables. The
 * item must be set in ModelBag before the panel is shown, as PanelEquipInfo does. The back button
 * depends on whether the panel stands beside a host or alone.
 */
#include "game/view/panel/compose/PanelEquipDetail.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/compose/ItemDetail.h"
#include "platform/value/Sort.h"

namespace {

const bool isRegistered = registerPanel<PanelEquipDetail>("PanelEquipDetail");

constexpr int kOwnedText = 30071, kBackText = 20019, kOfferedText = 30263, kUnknownText = 20487;
constexpr int kNoSourceText = 20544, kNoSourceHintText = 20794;

constexpr Point kSize { 305, 460 }, kIcon { 25, 26 };
constexpr Rect kName { 125, 28, 165, 52 }, kOwned { 125, 82, 165, 30 };
constexpr Rect kBox { 25, 130, 255, 240 }, kNote { 40, 200, 225, 100 };
constexpr Rect kBack { 37, 380, 230, 58 };
constexpr double kListTop = 5, kListShorter = 15;

// The title of the first shop or kind of draw that has it; empty when none does.
String offeredBy(const String& itemId)
{
    // The shop table is searched first, so an item found in both tables is reported with the
    // shop's title.
    for (const Value& table : { gameModel().cfg_Shop, gameModel().cfg_WagerNormal })
        for (const auto& [id, row] : table.entries())
            if (row["avatar_fragment_buy"].holds(itemId))
                return msg(row["title"]);
    return {};
}

}

void PanelEquipDetail::init()
{
    initNode(kSize.x, kSize.y, 0);
    _bg->setTouchable(true);
    const String itemId = model<ModelBag>().framentId;
    addHeader(itemId);
    Place::plate(*this, "ui_bg_0001", kBox);
    Place::button(*this, msg(kBackText), C_Button::NORMAL1, kBack, { this, &PanelEquipDetail::goBack })
        ->setFontColor(Config::COLOR_GOLD);
    // The one item named by this constant gets a fixed note, and no drops or sellers are looked up
    // for it.
    if (systemConstant("main_scene")["fragment"] == itemId)
        addNote(msg(kNoSourceText) + "\n" + msg(kNoSourceHintText));
    else
        addSources(itemId);
}

void PanelEquipDetail::addHeader(const String& itemId)
{
    // Names of hero fragments are set at 20 instead of 25 to fit the same 165 wide box.
    const bool isOfHero = EquipData::getType(itemId) == EquipConfig::AVATAR_FRAGMENT;
    Place::emblem(*this, itemId, kIcon);
    Place::label(*this, Tools::getName(itemId), kName,
        { .size = isOfHero ? 20 : 25, .isBold = true, .isOutlined = true });
    const String owned = msg(kOwnedText, { userModel().getItemCountById(itemId) });
    Place::label(
        *this, Tools::formatColor(owned, Config::COLOR_EQUIPCOUNT, 20), kOwned, { .isMarkup = true });
}

void PanelEquipDetail::addSources(const String& itemId)
{
    const Value rows = userModel().getItemDropOut(itemId);
    if (rows.isEmpty()) {
        const String seller = offeredBy(itemId);
        addNote(seller.empty() ? msg(kUnknownText) : msg(kOfferedText, { seller }));
        return;
    }
    // The sort key is a field of the row itself, so the id nested under "b" is copied up first.
    for (const Value& row : rows.items())
        row.set("order", row["b"]["id"]);
    sortBy(rows, { { "order", SortAs::TextWithoutCase } });
    // The list starts 5 below the top of the box and is 15 shorter, so it runs from 135 to 360
    // while the box ends at 370.
    setList(kBox.x, kBox.y + kListTop, kBox.width, kBox.height - kListShorter);
    setTimeList<ItemDetail>(rows, { .autoMove = false, .isCheckShaodw = false });
}

void PanelEquipDetail::addNote(const String& text)
{
    Place::label(*this, text, kNote, { .color = Config::COLOR_5D2800, .align = "center" });
}

void PanelEquipDetail::goBack()
{
    // Only a host that holds this very panel as its side part is told to put the next piece back
    // in its place. Otherwise the panel was opened by itself and closes.
    const auto host = dynamic_cast<PanelBase*>(parent());
    if (host && host->_node == this)
        host->showNode("PanelEquipCom");
    else
        closePanel(className());
}
