/*
 * Draws a row of the zone chooser in one of two forms, told apart by isRole(): a low one with a
 * zone's name and state, or a high one with a role's head, level, name and zone. The form also
 * decides the plate, the height and the text style. Touches go from touched() through arm() to
 * choose(), which stores the zone, announces the change and closes the chooser.
 */
#include "game/view/panel/servicelist/ItemServiceInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemHead.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/ui/List.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr int kNumberText = 30236, kFreeText = 20667, kBusyText = 20668;

constexpr double kWidth = 340, kZoneHeight = 60, kRoleHeight = 116;
constexpr Rect kGrid { 40, 24, 150, 87 };
constexpr double kPadding = 28;
constexpr double kHeadMiddle = 54, kHeadScale = 0.82, kTextLeft = 124;
constexpr uint32_t kNameColor = 0xFFF3D6, kLevelColor = 0xFFCC5E, kPlaceColor = 0xCCCBC6;

}

double ItemServiceInfo::width() const { return kWidth; }

double ItemServiceInfo::height() const { return isRole() ? kRoleHeight : kZoneHeight; }

void ItemServiceInfo::init()
{
    const auto plate = Tools::getNineSliceImage(isRole() ? "ui_bg_0010" : "ui_bg_0002", kGrid);
    plate->setWidth(kWidth);
    plate->setHeight(height());
    plate->setTouchable(true);
    addChild(plate);
    isRole() ? addRole() : addZone();
    on(TouchEvent::kType, this, &ItemServiceInfo::touched);
}

void ItemServiceInfo::clear()
{
    off(TouchEvent::kType, this, &ItemServiceInfo::touched);
    m_light = nullptr;
    // A touch that was under way when the row was cleared must not count as a tap later.
    m_isArmed = false;
    ItemBase::clear();
}

void ItemServiceInfo::addZone()
{
    // Leaves a margin of 4 on each side: 332 by 52 in a row of 340 by 60. It stays hidden until
    // arm() shows it.
    m_light = Tools::getQuad(kWidth - 8, kZoneHeight - 8, 0xFFFFFF, 4, 4, 0.15);
    m_light->setVisible(false);
    addChild(m_light);
    const bool isFree = data()["status"] == 0;
    const uint32_t color = isFree ? Config::COLOR_8FEE17 : Config::COLOR_D4000A;
    // Name and state get the same box, 340 - 56 = 284 wide, and are kept apart by their alignment,
    // left and right.
    const double inside = kWidth - 2 * kPadding;
    addText(
        gameModel().getZoneNameByNumber(data()["id"].toText(), false, true), kPadding, 0, inside, 24, color);
    addText(msg(isFree ? kFreeText : kBusyText), kPadding, 0, inside, 24, color, "right");
}

void ItemServiceInfo::addRole()
{
    const auto head = make<ItemHead>();
    head->setData(Value::record({ { "id", data()["portrait"] }, { "border", data()["border"] } }));
    head->setTouchable(false);
    head->setScale(kHeadScale);
    // The size is multiplied by the scale to centre the head: one 100 wide would cover 82 and
    // start at 54 - 41 = 13.
    head->setPosition(
        kHeadMiddle - head->width() * kHeadScale / 2, (kRoleHeight - head->height() * kHeadScale) / 2);
    addChild(head);

    // Only the level moves aside for the badge; name and zone stay at 124. A badge 60 wide puts
    // the level at 124 + 60 + 8 = 192.
    double left = kTextLeft;
    if (const auto badge = gameModel().getIsVip() ? Tools::getVipIcon(data()["vip_lv"].toInt()) : nullptr) {
        badge->setPosition(left, 11);
        addChild(badge);
        left += badge->width() + 8;
    }
    const String level = "Lv." + data()["level"].toText();
    addText(level, left, 12, 100, 22, kLevelColor);
    addText(data()["name"].toText(), kTextLeft, 44, kWidth - kTextLeft, 25, kNameColor);
    const String zone = data()["zone"].toText();
    const int length = textUnits(zone);
    // The max() keeps the count from going negative: an id of one unit gives 0, not -1.
    const int number = Value(cutUnits(zone, std::max(length - 2, 0))).toInt();
    addText(msg(kNumberText, { number }) + "  " + gameModel().getZoneNameByNumber(zone, false), kTextLeft, 74,
        kWidth - kTextLeft, 21, kPlaceColor);
}

void ItemServiceInfo::addText(
    const String& text, double x, double y, double width, int size, uint32_t color, std::string_view align)
{
    // A zone row has a single line, centred in its full height of 60. A role row stacks several
    // lines, each 30 high.
    const double height = isRole() ? 30 : kZoneHeight;
    const auto label = make<C_TextField>(text, width, height, size, color, align, "center");
    label->setFontBold(!isRole());
    label->setPosition(x, y);
    addChild(label);
    if (color == Config::COLOR_D4000A) // Red on dark.
        label->filterColor(kNameColor, 1, 3, 3, 4);
}

// A touch that leaves the row chooses nothing, even if it comes back.
void ItemServiceInfo::touched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch)
        return;
    if (touch->phase == TouchPhase::Began) {
        arm(true);
        return;
    }
    // Measured in the row's own coordinates, where the right and lower edges no longer belong to
    // it.
    const Point place = touch->position(*this);
    const bool isInside = place.x >= 0 && place.x < kWidth && place.y >= 0 && place.y < height();
    // While the touch stays inside without ending, the row remains armed. Past this point, a touch
    // that is inside has therefore ended.
    if (!m_isArmed || (isInside && touch->phase != TouchPhase::Ended))
        return;
    arm(false);
    // A touch that ends while the list is scrolling was meant to move the list, not to choose.
    const bool isScrolling = owner() && owner()->isScrolling();
    if (isInside && !touch->isBrokenOff && !isScrolling)
        choose();
}

void ItemServiceInfo::arm(bool isArmed)
{
    m_isArmed = isArmed;
    // Role rows have no light, so they are armed without a visible sign.
    if (m_light)
        m_light->setVisible(isArmed);
}

void ItemServiceInfo::choose()
{
    // Closing the panel can drop the last other reference to this row while the method is still
    // running; this one keeps it alive to the end.
    const Ref<ItemServiceInfo> self(this);
    // Stored before the announcement, so that listeners read the new zone. A role keeps its zone
    // under "zone", whereas a zone row is itself the zone and has it under "id".
    userModel().zone = data()[isRole() ? "zone" : "id"].toText();
    announce(MainEvent::CHANGE_SERVICE);
    closePanel("PanelServiceList");
}
