/*
 * Shows what a hit leaves behind: numbers that pop up over a battle unit and loot that falls from
 * it. Both start from "x" and "y" of the record and, when "wr" is a unit with a health bar, add
 * the bar's place on the screen. A pop is a container whose tweens are handed to PanelFight and
 * whose fade clears it at the end. Loot becomes one C_Drop for each item, with a delay that grows
 * from item to item.
 */
#include "game/manager/EffectManager.h"

#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Drop.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/effect/EffectUnit.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "platform/display/Tween.h"

#include <numbers>

namespace {

constexpr int kHidesPops = 4; // Of the developers' display levels.
const char* const kFont = Config::FONT_BITMAP;
constexpr uint32_t kHurt = 0xFF0000;
constexpr uint32_t kLighter = 0x888833; // Added to the colour for the glyphs.
constexpr double kSize = 40, kBoxMargin = 20;
constexpr double kSeconds = 0.4;
constexpr double kRise = -80, kDrift = 50, kTilt = std::numbers::pi / 12;
constexpr double kAboveBar = 0.6; // Of the size.
constexpr double kLootBelowBar = -0.4; // Of the bar's y.
constexpr double kLootInterval = 0.2;

// What is set, else the fallback; 0 counts as not set.
double nonZeroOr(const Value& record, const char* key, double fallback)
{
    return record[key] ? record[key].toNumber(fallback) : fallback;
}

const Node* barOf(const Value& unit)
{
    const auto known = unit.as<EffectUnit>();
    return known ? known->healthBar() : nullptr;
}

}

void EffectManager::popText(const Value& _attrs)
{
    const auto parent = _attrs["par"].as<Container>();
    const String info = _attrs["info"].toText();
    if (ModelFight::SHOW_LV == kHidesPops || info.empty() || !parent)
        return;
    const int letters = Value(info).size();
    const double size = nonZeroOr(_attrs, "size", kSize);
    // A "co" of 0 falls back to red, while a "cot" of 0 is kept as black, since only a missing one
    // is mixed from the colour.
    const auto color = _attrs["co"] ? static_cast<uint32_t>(_attrs["co"].toInt()) : kHurt;
    const auto glyphColor = static_cast<uint32_t>(
        _attrs["cot"].isNone() ? Tools::mixedColor(color, 1, kLighter, 1) : _attrs["cot"].toNumber(0));
    const double rise = _attrs["eff"] ? 0 : kRise;
    double x = nonZeroOr(_attrs, "x", 0), y = nonZeroOr(_attrs, "y", 0), drift = 0, skew = 0;

    if (const auto unit = _attrs["wr"].as<EffectUnit>()) {
        if (const Node* const bar = unit->healthBar()) {
            const Point above = bar->toGlobal({ bar->pivotX(), 0 });
            x += above.x;
            y += above.y - kAboveBar * size;
        }
        drift = unit->isOfPlayer() ? -kDrift : kDrift;
        skew = unit->isOfPlayer() ? -kTilt : kTilt;
    }
    x = std::trunc(x + drift / 4);
    y = std::trunc(y);

    const auto pop = make<Container>();
    pop->setTouchable(false);
    parent->addChild(pop);
    const bool isPlain = !_attrs["eff"];
    if (!isPlain) {
        drift = 0;
        // getAttrs gives a copy, so "par" can be set without touching the stored record; the
        // effect then moves with the pop.
        if (const Value effect = getAttrs(_attrs["eff"].toText()); effect.isRecord()) {
            effect.set("par", pop);
            addEffectOne(effect);
        }
    }
    const double fontSize = isPlain ? std::min<double>(ModelFight::POP_SIZE_MAX, size) : size;
    const auto text = Tools::getTextField(
        info, std::trunc(letters * size + kBoxMargin), -1, static_cast<int>(fontSize), true, color);
    text->setFontVertexColors(glyphColor, glyphColor);
    text->setSkewX(skew);
    text->setFontName(kFont);
    pop->addChild(text);

    // It stays on the screen.
    const double width = std::trunc(text->textBounds().width);
    // Half the width is kept free on both sides, and the drift is cut to the room that is left: a
    // text 100 wide at x = 70 with a drift of -50 has left = 50, so it drifts by -20.
    const double left = std::trunc(width / 2), right = std::trunc(ModelFight::SCREEN_WIDTH - width / 2);
    x = std::max(left, std::min(x, right));
    if (drift < 0)
        drift = std::max(drift, std::min(left - x, 0.0));
    else
        drift = std::min(drift, std::max(right - x, 0.0));
    y = std::clamp<double>(y, 0, ModelFight::SCREEN_HEIGHT);
    pop->setPosition(x, y);

    // Longer texts stay longer: 3 letters with the default "t" give (0.4 + 0.3 + 0.3) * 0.8 = 0.8
    // s.
    const double life = (nonZeroOr(_attrs, "t", kSeconds) + letters / 10.0 + 0.3) * 0.8;
    const double top = y + nonZeroOr(_attrs, "popy", 0) + rise;
    const auto move = [&pop](double seconds, Tween::Goals goals, TweenOptions options = {}) {
        PanelFight::addTween(Tween::unscheduled(*pop, seconds, std::move(goals), std::move(options)));
    };
    if (isPlain) {
        pop->setScale(1.5);
        pop->setAlpha(0.5);
        move(0.15, { { "alpha", 1 }, { "scaleX", 1 }, { "scaleY", 1 } }, { .easing = "easeOut" });
    }
    // While both run, the later one has the last word.
    move(0.4 * life, { { "y", (y + top) / 2 } });
    // For a life of 0.8 s this runs from 0.04 to 0.6 s, so the top is reached at three quarters of
    // the life.
    move(0.7 * life, { { "y", top } }, { .delay = 0.05 * life, .easing = "easeIn" });
    // Takes longer than the life: at 0.8 s the pop is cleared before the 0.96 s are over, still
    // drifting.
    move(1.2 * life, { { "x", x + drift } });
    Tween::Goals end { { "alpha", 0 } };
    if (isPlain)
        end.insert(end.end(), { { "scaleX", 0.3 }, { "scaleY", 0.3 } });
    move(0.3, std::move(end),
        { .delay = std::max(0.0, life - 0.3),
            .onComplete = { this, [this, pop = pop.get()] { clearEffect(pop); } } });
}

void EffectManager::drops(const Value& _list, const Value& _attrs)
{
    double x = nonZeroOr(_attrs, "x", 0), y = nonZeroOr(_attrs, "y", 0);
    if (const Node* const bar = barOf(_attrs["wr"])) {
        // A bar at y = -100 gives 40 in its own coordinates, below its origin.
        const Point place = bar->toGlobal({ bar->pivotX(), kLootBelowBar * bar->y() });
        x += place.x;
        y += place.y;
    }
    int index = 0;
    for (const Value& item : _list.items()) {
        const Value entry = item.copyValues();
        // A start of 0 counts as none and leaves the place to "x1" and "y1".
        entry.set("x1", x != 0 ? Value(x) : _attrs["x1"]);
        entry.set("y1", y != 0 ? Value(y) : _attrs["y1"]);
        for (const char* const key : { "x2", "y2", "sy", "ay", "fun", "maxy", "par" })
            entry.set(key, _attrs[key]);
        entry.set("sx", nonZeroOr(_attrs, "sx", 0));
        // With "d" at 0.5 the items fall after 0.5, 0.7 and 0.9 s.
        entry.set("d", nonZeroOr(_attrs, "d", 0) + index++ * kLootInterval);
        dropOne(entry);
    }
}

void EffectManager::dropOne(const Value& _attrs)
{
    Tools::addDisplay(make<C_Drop>(_attrs), _attrs["par"].as<Container>(), _attrs["i"].toInt());
}
