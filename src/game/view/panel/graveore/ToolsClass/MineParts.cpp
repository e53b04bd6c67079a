/*
 * Gathers the pieces that the mine's dialogs share: announcements that lead to other screens, and
 * builders for title, rows, amounts and button. The rows work in two steps. addRow() draws the
 * label and the bar and returns a group inside the bar, then addText() or addAmounts() fills that
 * group. The builders add to the container that they are given and keep no state between calls.
 */
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/view/control/Strip.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/graveore/ToolsClass/GraveOreIconText.h"
#include "game/view/panel/pve/ModelPVE.h"

namespace {

constexpr double kTitleY = 50, kTitleWidth = 400, kTitleHeight = 44;
constexpr uint32_t kYellow = 0xFFFF00;

constexpr int kRowSize = 23;
constexpr double kRowStep = 52, kBarEnd = 19, kAmountGap = 30;
constexpr Rect kLabel { 0, 0, 160, 38 }, kBar { 164, 0, 376, 38 }, kButton { 215, 162, 130, 56 };
// The room for amounts is the bar without its two ends: 376 - 2 * 19 = 338.
constexpr double kAmountsRoom = kBar.width - 2 * kBarEnd, kTwoLinesScale = 0.6, kHalfLine = 15;
constexpr size_t kMostAmounts = 20; // Whatever a server sends.

}

void MineParts::advanceTutorial() { Tutorial::advance("GRAVE"); }

void MineParts::endMine()
{
    announce(MainEvent::EVENT_HANG_OVER, Value::record({ { "date", Value::date(gameModel().serverTime) } }));
}

// The sign type tells the formation screen what it was opened for: 0 comes from the choice of a
// duration, 1 from an attack on a robbery target.
void MineParts::showFormation(int signType)
{
    announce(MainEvent::SHOW_EMBATTLE,
        Value::record(
            { { "type", ModelPVE::GRAVEORE }, { "team", Value::list({ 3, 2 }) }, { "tag", signType } }));
}

// Returns the label, so that a dialog can change its title later.
Ref<C_TextField> MineParts::addTitleBar(Container& pop, double popWidth, const String& title)
{
    Place::picture(pop, "ui_bg_activity_line_0000", { popWidth / 2, kTitleY });
    return Place::label(pop, title,
        { (popWidth - kTitleWidth) / 2, kTitleY - kTitleHeight / 2, kTitleWidth, kTitleHeight },
        { .color = kYellow, .align = "center" });
}

Ref<Container> MineParts::addRow(Container& view, int row, int labelText)
{
    const auto line = Place::group(view, { 0, row * kRowStep });
    Place::label(*line, msg(labelText), kLabel, { .size = kRowSize, .color = kBrown, .align = "right" });
    placeStrip(*line, "ui_bg_text1_", kBarEnd, kBar);
    // The group's origin is the left end of the bar at half its height. What is placed at y = 0 is
    // therefore centred in the bar.
    return Place::group(*line, { kBar.x + kBarEnd, kBar.height / 2 });
}

void MineParts::addText(Container& value, const String& text)
{
    PlacedLine(value, {}).text(text, { .size = kRowSize });
}

// Fits the amounts into the bar and returns the width that they take after scaling. An empty list
// gives 0.
double MineParts::addAmounts(
    Container& value, const ModelGraveOre::Amounts& amounts, uint32_t color, const String& unit)
{
    const auto line = Place::group(value);
    std::vector<Ref<GraveOreIconText>> entries;
    for (const auto& amount : std::span(amounts).first(std::min(amounts.size(), kMostAmounts))) {
        entries.push_back(make<GraveOreIconText>(amount.type, std::to_string(amount.num) + unit, color));
        // Added before the layout is measured, because an entry has no width until its init() has
        // run.
        line->addChild(entries.back());
    }
    // Places the entries in rows of the given number of columns and returns the widest row,
    // without the gap after its last entry. A single row stays at the middle, two rows go 15 above
    // and below it.
    const auto layOut = [&](size_t columns) {
        double x = 0, widest = 0;
        for (size_t i = 0; i < entries.size(); ++i) {
            if (i % columns == 0)
                x = 0;
            entries[i]->setPosition(x, columns == entries.size() ? 0 : i < columns ? -kHalfLine : kHalfLine);
            x += entries[i]->width() + kAmountGap;
            widest = std::max(widest, x - kAmountGap);
        }
        return widest;
    };
    // One line is tried first and only ever shrunk: a width of 400 gets 338 / 400 = 0.845. The
    // lower bound of 1 avoids a division by zero for an empty list.
    double width = layOut(entries.size()), scale = std::min(1.0, kAmountsRoom / std::max(width, 1.0));
    if (scale < kTwoLinesScale) {
        width = layOut((entries.size() + 1) / 2);
        scale = std::min(kTwoLinesScale, kAmountsRoom / width);
    }
    line->setScale(scale);
    return width * scale;
}

Ref<C_Button> MineParts::addButton(Container& view, int text, Callback<void()> onPress)
{
    return Place::button(view, msg(text), C_Button::NORMAL1, kButton, std::move(onPress));
}
