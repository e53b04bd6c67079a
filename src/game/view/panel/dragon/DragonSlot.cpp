/*
 * Supplies what the views of a dragon's slot have in common: a stat's name joined with its amount,
 * and the icon drawn over its frame around one middle point.
 */
#include "game/view/panel/dragon/DragonSlot.h"

#include "game/base/Shorthand.h"
#include "game/view/control/Place.h"

namespace {

constexpr int kAmountText = 20532;
constexpr double kIconScale = 0.9;

}

String dragon::statText(const Value& name, const Value& amount)
{
    return name.toText() + msg(kAmountText, { amount });
}

void dragon::addSlotIcon(Container& parent, const Value& slot, Point middle)
{
    Place::picture(parent, "ui_bg_dskill_bottom_0000", middle);
    Place::picture(parent, slot["ui_name"].toText(), middle, kIconScale);
}
