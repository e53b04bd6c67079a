/*
 * Draws one row of a dragon's slot list, plays its unlocking and turns touches into a tooltip or a
 * selection. The look follows from the slot's record, so a change is made by writing to the record
 * and having the list build the row anew. ModelDragon's lockMC is shared by the rows and stops
 * touches on all of them while one unlocks; the row that set it must release it, in endUnlock() or
 * in clear(). A selection goes out as DRAGON_SHOW_INFO, which CommandDragon picks up.
 */
#include "game/view/panel/dragon/ItemDragonSkill.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/view/control/Place.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/dragon/DragonSlot.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "platform/display/Tween.h"
#include "platform/ui/List.h"

namespace {

constexpr const char* kTooltip = "PanelDescription";
constexpr double kHoldSeconds = 0.5;

constexpr double kFrameWidth = 286; // As far as the scroll bar.
constexpr Point kIcon { 49, 47.5 }, kBadge { 49, 80 };
constexpr Rect kName { 104, 10, 190, 34 }, kStats { 104, 42, 192, 48 };
constexpr Point kPrice { 104, 65 };
constexpr double kLockScale = 0.8;
constexpr Point kFirstGleam { 160, 55 }, kSecondGleam { 155, 65 };
constexpr int kSmallSize = 17;
constexpr uint32_t kPriceColor = 0xE4C97C;

// Seconds from the reply.
constexpr double kBurstAt = 1, kUnmaskAt = 1.5, kGleamAt = 2, kOpenAt = 2.5;

// Stats that count only at high or low hit points, and the message that says so.
constexpr std::pair<const char*, int> kConditions[] { { "hhp", 30238 }, { "lhp", 30239 } };

String statsText(const Value& slot)
{
    const Value groups = model<ModelDragon>().getDesc(slot);
    String text;
    for (const Value& line : groups["normal"].items())
        text += dragon::statText(line["msg"], line["num"]) + " ";
    for (const auto& [condition, prefix] : kConditions) {
        // Only the last line of a conditional group is used. An empty group yields none here and
        // is skipped.
        const Value lines = groups[condition], last = lines[lines.size() - 1];
        if (last.isNone())
            continue;
        // The constant is a fraction: 0.3 is shown as 30%.
        const double percent = roundTo(systemConstant("specil_attr")[condition].toNumber(0) * 100, 1);
        text = msg(prefix, { numberToText(percent) + "%" }) + dragon::statText(last["msg"], last["num"]);
    }
    return text;
}

}

ItemDragonSkill::ItemDragonSkill() = default;
ItemDragonSkill::~ItemDragonSkill() = default;

void ItemDragonSkill::init()
{
    const Value slot = data();
    const bool isChosen = slot["select"].toBool();
    const auto back = Place::stretched(
        *this, isChosen ? "ui_bg_line_normal_0002" : "ui_bg_line_normal_0000", { 0, 0, kWidth, kHeight });
    // A row that is not chosen keeps its background at alpha 0 instead of going without, because
    // this is the surface that takes touches over the whole row.
    back->setAlpha(isChosen ? 1 : 0);
    back->setTouchable(true);
    back->name = "slot" + slot["index"].toText();
    if (isChosen) // That one fades out to the right.
        Place::stretched(*this, "ui_bg_dskill_chosen", { 0, 0, kFrameWidth, kHeight });
    dragon::addSlotIcon(*this, slot, kIcon);
    Place::label(*this, msg(slot["name"]), kName, { .size = 23 });
    on(TouchEvent::kType, this, &ItemDragonSkill::onTouch);
    if (dragon::isUnlocked(slot)) {
        addUnlockedLook();
        return;
    }
    addLockedLook();
    // Reached only while is_unlock is still 0, so the slot has just been opened and its row is to
    // play the change from the locked look.
    if (slot["change_lock_status"].toInt() != 0)
        playUnlock();
}

void ItemDragonSkill::clear()
{
    // Ends a pending hold and an open tooltip, which would otherwise outlive the row they belong
    // to.
    endDescription();
    // A row that is scrolled away in the middle must not keep the others locked.
    if (const auto dragons = findModel<ModelDragon>(); std::exchange(m_isUnlocking, false) && dragons)
        dragons->lockMC = false;
    m_price = m_mask = m_lock = nullptr;
    ItemBase::clear();
}

// Looks

void ItemDragonSkill::addLockedLook()
{
    const LabelStyle words { .size = kSmallSize, .color = kPriceColor };
    m_price = PlacedLine(*this, kPrice)
                  .text(msg(dragon::kPriceText), words)
                  .iconOf("coin", 0.7)
                  .text(data()["attr_pay"].toText() + " ", { .size = kSmallSize, .color = dragon::kYellow })
                  .gap(6)
                  .text(msg(dragon::kUnlockText), words)
                  .node();
    m_mask = Place::picture(*this, Config::UI_BG_RANKMASK, kIcon, 0.91);
    m_mask->setAlpha(0.7);
    m_lock = Place::uiEffect(
        *this, "unlock", kIcon, Value::record({ { "act", "stand" }, { "loop", -2 }, { "sc", kLockScale } }));
}

void ItemDragonSkill::addUnlockedLook()
{
    Place::label(*this, statsText(data()), kStats, { .size = kSmallSize, .color = dragon::kYellow });
    // The level is centred in the bounds of the badge picture, so it follows the picture's size.
    const Rect badge = Place::picture(*this, Config::UI_BG_ROLELEVEL, kBadge)->bounds(this);
    Place::label(
        *this, std::to_string(ModelDragon::shownLevel(data())), badge, { .size = 15, .align = "center" });
}

// Unlocking

void ItemDragonSkill::playUnlock()
{
    m_isUnlocking = model<ModelDragon>().lockMC = true;
    // Recorded at the start, not at the end: if the row is scrolled away and built again halfway,
    // it comes back with the unlocked look and does not play the scene twice.
    data().set("is_unlock", data()["change_lock_status"]);
    SoundManager::instance().playSound("e_9008");
    if (const auto lock = refCast<SkeletonSprite>(m_lock)) {
        lock->attrs.erase("loop");
        lock->playAnimation("dead");
    }
    // All four steps are scheduled now, with times counted from this moment and not from one
    // another; the last comes after 2.5 seconds.
    unlockStep(kBurstAt, [this] { Place::uiEffect(*this, "combat1", kIcon); });
    unlockStep(kUnmaskAt, [this] { m_mask->removeFromParent(Disposal::Dispose); });
    unlockStep(kGleamAt, [this] {
        Place::effect(*this, Config::EFFECT_DRAGONSKILLOPEN1, kFirstGleam);
        Place::effect(*this, Config::EFFECT_DRAGONSKILLOPEN2, kSecondGleam);
    });
    unlockStep(kOpenAt, [this] { endUnlock(); });
}

void ItemDragonSkill::unlockStep(double seconds, Callback<void()> step)
{
    const auto ifStillDue = [this, step = std::move(step)] {
        // Checked when the step falls due. clear() drops the flag and the pointers, so a late step
        // must not touch the mask or the price any more.
        if (m_isUnlocking && model<ModelDragon>().lockMC)
            step();
    };
    delayedCall(seconds, ifStillDue, { .owner = this });
}

void ItemDragonSkill::endUnlock()
{
    // The price has to go first, since it stands at y 65, inside the stats box that spans 42 to
    // 90.
    m_price->removeFromParent(Disposal::Dispose);
    addUnlockedLook();
    m_isUnlocking = model<ModelDragon>().lockMC = false;
}

// Touches

void ItemDragonSkill::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    if (!touch || touch->phase == TouchPhase::Hover || touch->phase == TouchPhase::Stationary)
        return;
    // Any other phase, a move included, ends the hold and the tooltip. A resting finger returned
    // above, which lets the half second run out.
    endDescription();
    const ModelDragon& dragons = model<ModelDragon>();
    if (dragons.lockMC || touch->isBrokenOff || ScrollContainer::isScrollingAround(*this))
        return;
    // The finger's position is copied into the callback, as the touch will have moved on by the
    // time it runs.
    if (touch->phase == TouchPhase::Began)
        m_hold = delayedCall(
            kHoldSeconds, [this, finger = touch->global] { describe(finger); }, { .owner = this });
    else if (touch->phase == TouchPhase::Ended
        && Rect { 0, 0, kWidth, kHeight }.contains(touch->position(*this))
        && dragons.preListIndex != data()["index"].toInt())
        select();
}

void ItemDragonSkill::describe(Point finger)
{
    // Both fields are set before the panel is shown, because the tooltip builds itself from
    // ModelBag as soon as it is added.
    model<ModelBag>().description = data();
    model<ModelBag>().descPoint = finger;
    m_isDescribed = true;
    showPanel(kTooltip);
}

void ItemDragonSkill::endDescription()
{
    if (m_hold)
        std::exchange(m_hold, nullptr)->cancel();
    // The flag makes sure that a row closes only a tooltip it opened itself, and only once.
    if (std::exchange(m_isDescribed, false))
        closePanel(kTooltip);
}

void ItemDragonSkill::select()
{
    const Ref<Node> self(this); // The list builds this row anew.
    const Ref<Collection> slots = owner()->collection();
    const Value slot = data();
    const int index = slot["index"].toInt();
    // -1 means that no row was chosen before. Otherwise the old row is unmarked and rebuilt first,
    // so that one row at most looks chosen.
    if (const int before = std::exchange(model<ModelDragon>().preListIndex, index); before != -1) {
        slots->at(before).set("select", false);
        slots->itemChanged(before);
    }
    slot.set("select", true);
    slots->itemChanged(index);

    // A slot can be opened only when all those before it are: slot 2 needs 0 and 1, while slot 0
    // passes without a check.
    bool isNext = true;
    for (int earlier = 0; earlier < index; ++earlier)
        isNext = isNext && dragon::isUnlocked(slots->at(earlier));
    slot.set("canOpen", isNext);
    // With a cap of 30, a slot that starts at level 35 gives true and one that starts at 30 gives
    // false.
    slot.set("lvcanOpen", slot["attr_init_lv"].toInt() > ModelDragon::levelCap()); // True: not yet.
    announce(MainEvent::DRAGON_SHOW_INFO, slot);
}
