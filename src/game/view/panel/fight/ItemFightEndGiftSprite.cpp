/*
 * Shows a treasure box that opens once and throws out its item. Both pictures are made in init()
 * and swapped by playBoxOpenMC(); newItem() then plays the effect and two tweens in a row, a jump
 * and a landing.
 */
#include "game/view/panel/fight/ItemFightEndGiftSprite.h"

#include "game/data/EquipData.h"
#include "game/utils/Tools.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/panel/fight/PanelFightEnd.h"
#include "platform/display/Tween.h"

namespace {

constexpr Point kMouth { -45, 45 }, kJump { 20, -50 };
constexpr double kEffectScale = 0.5, kHiddenScale = 0.3, kJumpScale = 0.4;
constexpr double kJumpSeconds = 0.2, kLandSeconds = 0.1;

}

ItemFightEndGiftSprite::ItemFightEndGiftSprite(Ref<EquipData> item)
    : m_item(std::move(item))
{
}

ItemFightEndGiftSprite::~ItemFightEndGiftSprite() = default;

void ItemFightEndGiftSprite::init()
{
    const auto addPicture = [this](const char* texture) {
        const auto picture = Tools::getImage(texture);
        // Scaled to kWidth first, then mirrored: a picture 196 wide gets a scale of 0.5 and then
        // -0.5 across, which makes it reach to the left of zero.
        picture->setScale(kWidth / picture->width());
        picture->setScaleX(-picture->scaleX());
        addChild(picture);
        return picture;
    };
    m_opened = addPicture("ui_bg_goldbuyopenbox_0002");
    m_opened->setVisible(false);
    m_closed = addPicture("ui_bg_goldbuybox_0002");
}

void ItemFightEndGiftSprite::playBoxOpenMC()
{
    // The flag is shared with the result screen, which clears it on leaving; a box whose turn
    // comes later stays shut.
    if (!PanelFightEnd::m_playMc)
        return;
    m_opened->setVisible(true);
    m_closed->setVisible(false);
    newItem();
}

void ItemFightEndGiftSprite::newItem()
{
    const Ref<Node> effect
        = Place::effect(*this, "thief_box", kMouth, Value::record({ { "sc", kEffectScale } }));
    // An empty box plays the effect and then stays on show, open.
    if (!m_item)
        return;
    const auto cell = placeCell<ItemEquip>(*this, Value::owning(m_item));
    cell->setPivot(ItemCell::kSize / 2, ItemCell::kSize / 2);
    cell->setPosition(kMouth.x, kMouth.y);
    cell->setScale(kHiddenScale);
    // The item rises from (-45, 45) to (-25, -5) in 0.2 seconds, and the second tween, delayed by
    // the same 0.2, brings it back at full size.
    Tween::to(*cell, kJumpSeconds,
        { { "scaleX", kJumpScale }, { "scaleY", kJumpScale }, { "x", kMouth.x + kJump.x },
            { "y", kMouth.y + kJump.y } },
        { .easing = "easeOut" });
    Tween::to(*cell, kLandSeconds, { { "scaleX", 1 }, { "scaleY", 1 }, { "x", kMouth.x }, { "y", kMouth.y } },
        { .delay = kJumpSeconds,
            .easing = "easeOutBack",
            .onStart = [effect = Weak<Node>(effect)] { Tools::clearDisplayObject(effect.lock()); },
            .onComplete = { this, [this] { m_opened->setVisible(false); } } });
}
