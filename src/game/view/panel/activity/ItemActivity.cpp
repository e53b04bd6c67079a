/*
 * Draws one tab of the hub and keeps its highlight and red dot current. init builds the picture,
 * highlight, dot, name and time line, then listens for two events: a chosen tab moves the
 * highlight, and a tag update makes the dot follow ModelActivity again. A tap changes nothing here
 * directly; it announces both events, so this tab and its neighbours react in the same way.
 */
#include "game/view/panel/activity/ItemActivity.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/activity/PanelActivity.h"

namespace {

constexpr int kOverText = 21520, kSoonText = 21616, kUntilText = 35115;
constexpr double kMiddle = ItemActivity::kWidth / 2;
// The tab reaches beyond its box, into the room that the strip has above and below it.
constexpr double kPictureScale = 0.88, kPictureSize = 92 * kPictureScale, kPictureTop = -19;
// The picture ends at -19 + 92 * 0.88, about 62, so the name starts just below it. The time goes
// to 63 + 25 = 88, or takes the name's row when there is no name.
constexpr double kNameY = 63, kLineHeight = 25, kCursorY = 119, kCursorScale = 0.6;
constexpr double kDotScale = 0.7, kDotInset = 10, kTimeWidth = 126;

}

void ItemActivity::init()
{
    const Rect picture { kMiddle - kPictureSize / 2, kPictureTop, kPictureSize, kPictureSize };
    Place::stretched(*this, numbered(Config::UI_BG_ACTIVITY_, data()["res"].toInt()), picture);
    m_selection = Place::group(*this);
    Place::picture(
        *m_selection, Config::UI_BG_EQUIPSEL, { kMiddle, picture.y + kPictureSize / 2 }, kPictureScale);
    Place::picture(*m_selection, Config::UI_BG_CURSOR2, { kMiddle, kCursorY }, kCursorScale);
    m_dot = Place::picture(
        *this, "ui_bg_tag0_0000", { picture.right() - kDotInset, picture.y + kDotInset }, kDotScale);
    m_dot->name = "dot_" + data()["id"].toText();

    double y = kNameY;
    if (const Value title = data()["name"]) {
        Place::label(*this, title.toText(), { 0, y, kWidth, kLineHeight },
            { .size = 22, .color = 0x030205, .align = "center" });
        y += kLineHeight;
    }
    addTime(y);
    Place::tapArea(*this, picture, { this, [this] { tapped(); } })->name = "tab_" + data()["id"].toText();

    // Tabs are built anew whenever they scroll into view.
    const auto hub = owner() ? dynamic_cast<PanelActivity*>(owner()->parent()) : nullptr;
    m_selection->setVisible(hub && data()["id"] == hub->shownKind());
    checkTag();
    m_listeners.add(MainEvent::ACTIVITY_CHANGE, { this, &ItemActivity::chosen });
    m_listeners.add(MainEvent::ACTIVITY_UPDATE_TAG, { this, &ItemActivity::checkTag });
}

void ItemActivity::clear()
{
    m_listeners.clear();
    ItemBase::clear();
}

void ItemActivity::addTime(double y)
{
    const String kind = data()["id"].toText();
    const double now = gameModel().serverTime, end = ModelActivity::endOf(kind);
    // Without an end there is nothing to tell, and the comparison with it below would be false and
    // let it through to be formatted.
    if (std::isnan(end) || !model<ModelActivity>().checkIsAddTime(kind))
        return;
    const auto add = [&](const String& text, uint32_t color) {
        Place::label(
            *this, text, { 0, y, kWidth, kLineHeight }, { .size = 20, .color = color, .align = "center" });
    };
    if (now > end) {
        add(msg(kOverText), 0xB31806);
        return;
    }
    // Light colours need a dark ground.
    Place::stretched(
        *this, "ui_bg_line_normal_0000", { kMiddle - kTimeWidth / 2, y, kTimeWidth, kLineHeight });
    // A missing start is not a number and compares false, so such a kind gets the "until" text.
    if (now < Tools::instantOf(data()["start_time"]))
        add(msg(kSoonText), 0xA4EC28);
    else
        add(msg(kUntilText, { Tools::formatTimes(end, /*hasYear*/ false, /*hasMonth*/ false) }), 0xFFFFFF);
}

void ItemActivity::chosen(const Value& tab)
{
    if (tab)
        m_selection->setVisible(tab["id"] == data()["id"]);
}

void ItemActivity::checkTag(const Value&)
{
    m_dot->setVisible(!model<ModelActivity>().checkIsTag(data()["id"].toText()));
}

void ItemActivity::tapped()
{
    // The choice goes out first, so that a listener can store the kind as seen before the second
    // event makes the tabs read their dots again.
    announce(MainEvent::ACTIVITY_CHANGE, Value(data()));
    announce(MainEvent::ACTIVITY_UPDATE_TAG);
}
