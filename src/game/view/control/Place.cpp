/*
 * Makes the common parts of a screen and adds them to a given parent, returning the new node for
 * further changes. Effects are a record of keys that play() completes and hands to EffectManager.
 * PlacedLine uses the same makers and keeps a running width at which the next text or icon starts,
 * so its parts are added from left to right and aligned last.
 */
#include "game/view/control/Place.h"

#include "game/data/EquipData.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/TouchArea.h"
#include "platform/display/Tween.h"
#include "platform/value/TextUnits.h"

#include <numbers>

namespace {

constexpr Rect kPlateGrid { 40, 24, 150, 87 };
constexpr double kGlowScale = 0.65, kGlowTurnSeconds = 20;
constexpr Point kLineBox { 640, 60 }; // More than a text of a line needs.
constexpr double kMostLettersPerSize = 8;
constexpr double kLineIcon = 40; // As high as a currency's.

// Cuts twice: first to a cap that needs no measuring, then one unit at a time until the rest fits
// with its ellipsis. A width of 100 at size 25 gives a cap of 8 * 100 / 25 = 32 units, which
// bounds the measuring. If not even one unit fits, the ellipsis stands alone, whatever its width.
String shortened(String text, double width, const LabelStyle& style)
{
    std::ranges::replace(text, '\n', ' ');
    const TextStyle looks { .size = static_cast<double>(style.size), .isBold = style.isBold };
    const auto fits = [&](const String& line) { return measureText(line, looks).width <= width; };
    // Whatever the length of a server's text, more letters than these never fit.
    text = cutUnits(text, 0, numberToInt(kMostLettersPerSize * width / style.size));
    if (fits(text))
        return text;
    int units = textUnits(text);
    const auto cut = [&] { return cutUnits(text, 0, units) + "…"; };
    while (units > 0 && !fits(cut()))
        --units;
    return cut();
}

Ref<Node> play(const Value& record, Container& parent, Point place, const Value& changes)
{
    record.set("par", &parent);
    record.set("isg", 1);
    record.set("x", place.x);
    record.set("y", place.y);
    // Written last, so a change may replace the parent or the place set above.
    for (const auto& [key, value] : changes.entries())
        record.set(key, value);
    return EffectManager::instance().addEffectOne(record);
}

}

Ref<Container> Place::group(Container& parent, Point place)
{
    const auto group = make<Container>();
    group->setPosition(place.x, place.y);
    parent.addChild(group);
    return group;
}

Ref<C_TextField> Place::label(Container& parent, const String& text, const Rect& box, const LabelStyle& style)
{
    const Ref<C_TextField> label = style.isMarkup
        ? make<C_HtmlText>(text, box.width, box.height, style.size, style.color, style.align, style.vAlign)
        : make<C_TextField>(text, box.width, box.height, style.size, style.color, style.align, style.vAlign);
    label->setFontBold(style.isBold);
    if (style.isOutlined)
        label->filterColor();
    label->setPosition(box.x, box.y);
    parent.addChild(label);
    return label;
}

Ref<C_TextField> Place::shortLabel(
    Container& parent, const String& text, const Rect& box, const LabelStyle& style)
{
    return label(parent, shortened(text, box.width, style), box, style);
}

Ref<Image> Place::picture(Container& parent, const String& texture, Point middle, double scale)
{
    const auto picture = Tools::getImage(texture, middle.x, middle.y, /*isCenter*/ true);
    picture->setScale(scale);
    parent.addChild(picture);
    return picture;
}

Ref<Image> Place::stretched(Container& parent, const String& texture, const Rect& box)
{
    const auto picture = Tools::getImage(texture, box.x, box.y);
    picture->setWidth(box.width);
    picture->setHeight(box.height);
    parent.addChild(picture);
    return picture;
}

Ref<NineSlice> Place::plate(Container& parent, const String& texture, const Rect& box)
{
    const auto plate = Tools::getNineSliceImage(texture, kPlateGrid, box.x, box.y);
    plate->setWidth(box.width);
    plate->setHeight(box.height);
    parent.addChild(plate);
    return plate;
}

Ref<C_Button> Place::button(
    Container& parent, const String& text, const String& skin, const Rect& box, Callback<void()> onPress)
{
    const auto button = Tools::getButton(text, skin);
    parent.addChild(button);
    // The size comes before the position, since the centring reads it. A picture 40 wide in a box
    // 96 wide at 332 lands at 332 + 56 / 2 = 360; a button sized to the box lands on its corner.
    if (!text.empty()) {
        button->setWidth(box.width);
        button->setHeight(box.height);
    }
    button->setPosition(
        box.x + (box.width - button->width()) / 2, box.y + (box.height - button->height()) / 2);
    if (onPress)
        button->on("triggered", [onPress = std::move(onPress)](Event&) { onPress(); });
    return button;
}

Ref<Node> Place::tapArea(Container& parent, const Rect& box, Callback<void()> onTap)
{
    return placeTouchArea(parent, box, std::move(onTap), { .isTap = true });
}

Ref<Image> Place::glow(Container& parent, Point middle)
{
    const auto glow = picture(parent, Config::UI_FIGHT_END_BG, middle, kGlowScale);
    // A whole turn ends looking as it began, so the endless repeat shows no jump.
    Tween::to(*glow, kGlowTurnSeconds, { { "rotation", 2 * std::numbers::pi } }, { .repeatCount = 0 });
    return glow;
}

Ref<Node> Place::emblem(Container& parent, const String& id, Point corner)
{
    const Ref<Node> icon = Tools::getIcon(parent, id);
    if (!icon)
        return nullptr;
    if (const auto cell = refCast<ItemEquip>(icon))
        cell->countVisible(false);
    icon->setTouchable(false);
    icon->setPosition(corner.x, corner.y);
    return icon;
}

Ref<Node> Place::effect(Container& parent, const String& id, Point place, const Value& changes)
{
    const Value record = EffectManager::instance().getAttrs(id);
    return record.isRecord() ? play(record, parent, place, changes) : nullptr;
}

Ref<Node> Place::effectFrom(Container& parent, const String& id, Point origin, const Value& changes)
{
    const Value row = EffectManager::instance().getAttrs(id);
    // The row's place, 0 where it has none, is added to the origin: (100, 50) and a row at (20,
    // 10) give (120, 60). effect() then looks the row up again and returns null without one.
    return effect(parent, id, { origin.x + row["x"].toNumber(0), origin.y + row["y"].toNumber(0) }, changes);
}

Ref<Node> Place::uiEffect(Container& parent, const String& id, Point place, const Value& changes)
{
    return play(Value::record({ { "id", id }, { "rid", "ui" } }), parent, place, changes);
}

PlacedLine::PlacedLine(Container& parent, Point start)
    : m_group(Place::group(parent, start))
{
}

PlacedLine& PlacedLine::text(const String& text, const LabelStyle& style)
{
    // The box reaches from -30 to 30, which puts its middle on the line. It is wider than the
    // text, so the line grows by the measured bounds and not by the box.
    const Rect box { m_width, -kLineBox.y / 2, kLineBox.x, kLineBox.y };
    return gap(std::ceil(Place::label(*m_group, text, box, style)->textBounds().width));
}

PlacedLine& PlacedLine::icon(const String& texture, double scale)
{
    const auto icon = Place::picture(*m_group, texture, {}, scale);
    // Set after the scaling, when the width is the one shown. The x is the picture's middle: after
    // 100 units, an icon 40 wide stands at 120 and the line becomes 140 long.
    icon->setX(m_width + icon->width() / 2);
    return gap(icon->width());
}

PlacedLine& PlacedLine::iconOf(const String& id, double scale)
{
    if (const String currency = Tools::getCostTypeRes(id); !currency.empty())
        return icon(currency, scale);
    const auto item = EquipData::getConfig(id);
    const String texture = item ? item->res : Config::UI_BG_UNKNOWN;
    // Brings the texture to the line's height: one 80 high is drawn at half the given scale. A
    // currency above takes the scale as it is.
    return icon(texture, scale * kLineIcon / Tools::getTexture(texture)->height());
}

PlacedLine& PlacedLine::gap(double width)
{
    m_width += width;
    return *this;
}

PlacedLine& PlacedLine::centre()
{
    // Uses the width reached so far, so parts added later would leave the line off its middle. A
    // width of 141 gives a pivot of 71.
    m_group->setPivotX(std::round(m_width / 2));
    return *this;
}

PlacedLine& PlacedLine::alignRight()
{
    m_group->setPivotX(m_width);
    return *this;
}
