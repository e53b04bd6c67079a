/*
 * Draws a quest's row from a Look that the derived row fills in, and turns a tap into a claim.
 * isClaimable() picks the plate and the stamp during build() and is asked again at the tap. A tap
 * on a claimable row notes the quest in ModelTask and announces claimEvent() with the row's type;
 * the row itself sends nothing to the server.
 */
#include "game/view/panel/task/ItemQuest.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemCell.h"
#include "game/view/control/Place.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kGiftsText = 20089, kNotCompleteText = 20126;
constexpr Point kIcon { 16, 16 }, kStamp { 488, 50 }, kGifts { 124, 98 };
constexpr Rect kRibbon { 118, 11, 240, 32 }, kTitle { 128, 11, 220, 32 }, kText { 124, 45, 330, 34 };
constexpr Rect kRemark { 350, 16, 178, 30 };
constexpr double kGiftScale = 0.38, kGiftSize = ItemCell::kSize * kGiftScale, kGiftsWidth = 420;
constexpr double kAfterHeading = 10, kAfterIcon = 3;
constexpr LabelStyle kGiftStyle { .size = 20, .color = ItemQuest::kRemarkColor };

}

void ItemQuest::build(const Look& look)
{
    name = data()["type"].toText();
    Place::plate(*this, isClaimable() ? "ui_bg_0018" : "ui_bg_0001", { 0, 0, kWidth, kHeight });
    addIcon(look.icon);
    Place::stretched(*this, Config::UI_BG_LINELEFT, kRibbon);
    Place::label(*this, msg(look.title), kTitle, { .size = 20 });
    Place::label(*this, look.text, kText, { .size = 20, .color = 0x030205 });
    addGifts(look);
    if (isClaimable())
        Place::picture(*this, "ui_bg_get_0000", kStamp);
    Place::tapArea(*this, { 0, 0, kWidth, kHeight }, { this, [this] { tapped(); } });
}

void ItemQuest::addRemark(const String& text)
{
    Place::label(*this, text, kRemark, { .size = 20, .color = kRemarkColor, .align = "right" });
}

void ItemQuest::addIcon(const String& icon)
{
    // An icon that gives no emblem is taken as the number of a quest's picture.
    if (!Place::emblem(*this, icon, kIcon))
        addChild(Tools::getImage(numbered(Config::UI_BG_TASK_, icon), kIcon.x, kIcon.y));
}

void ItemQuest::addGifts(const Look& look)
{
    PlacedLine line(*this, kGifts);
    line.text(msg(kGiftsText), kGiftStyle).gap(kAfterHeading);
    // Each icon gets a group at the present end of the line, raised by half its size to be centred
    // on it. A gift without an icon is left out together with its count and takes no room.
    for (const auto& [id, count] : look.gifts) {
        if (addGiftIcon(*Place::group(*line.node(), { line.width(), -kGiftSize / 2 }), id))
            line.gap(kGiftSize + kAfterIcon).text("x" + std::to_string(count), kGiftStyle).gap(look.giftGap);
    }
    if (const double width = line.width() - look.giftGap; width > kGiftsWidth)
        line.node()->setScale(kGiftsWidth / width);
}

bool ItemQuest::addGiftIcon(Container& line, const String& id)
{
    const bool isCurrency = EquipData::getType(id) == EquipConfig::UNDEFINE;
    const Ref<Node> icon
        = isCurrency ? Tools::getIcon(line, id, 1, /*isSmall*/ true) : Place::emblem(line, id, {});
    if (!icon)
        return false;
    // A currency's picture is fitted by its longer side, so one twice as wide as kGiftSize gets
    // 0.5. Emblems take the fixed scale.
    icon->setScale(isCurrency ? kGiftSize / std::max(icon->width(), icon->height()) : kGiftScale);
    icon->setY((kGiftSize - icon->height()) / 2);
    return true;
}

void ItemQuest::tapped()
{
    if (!isClaimable()) {
        toast(kNotCompleteText);
        return;
    }
    ModelTask& quests = model<ModelTask>();
    quests.taskdoneindex = data()["selectindex"].toInt();
    quests.taskdonetype = data()["type"].toText();
    announce(claimEvent(), Value::record({ { "type", quests.taskdonetype } }));
}
