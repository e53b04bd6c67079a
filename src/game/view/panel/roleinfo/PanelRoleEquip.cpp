/*
 * Shows the equipment slots around the rank badge, with one button whose effect follows m_state. A
 * refresh normally empties m_parts, works out the state from the slots and builds everything
 * again. While heroes().dressRank is set, a refresh starts the rank-up show in m_show instead:
 * lights on the slots, their flight to the badge, then a wipe from the old badge to the new.
 * rankShown() ends it by clearing the flag and refreshing in the normal way.
 */
#include "game/view/panel/roleinfo/PanelRoleEquip.h"

#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelRoleEquip>("PanelRoleEquip");

constexpr int kLackingText = 10191, kTopRankText = 10029;
constexpr Point kSlots[] { { 0, 184 }, { 0, 92 }, { 0, 0 }, { 102, 0 }, { 204, 92 }, { 204, 184 },
    { 204, 276 }, { 102, 276 } };
// The numbers index kSlots: 3 and 2 at y 0 are added first, 6 and 7 at y 276 last.
constexpr size_t kStacking[] { 3, 2, 4, 1, 5, 0, 6, 7 }; // Lower rows lie over upper ones.
constexpr Point kBadge { 147, 185 }, kButton { -18, 276 };

constexpr Point kLightInSlot { 46, 50 };
constexpr double kLightGapSeconds = 0.1, kFlightSeconds = 0.3, kWipeSeconds = 1.5;
constexpr int kLowLights = 4; // The first ones fly to the badge's foot.
constexpr double kBadgeFoot = 50, kWipeLightY = 90;

bool isInState(const Ref<EquipData>& slot, int state) { return slot->state == state; }

// The first slot whose materials lie in a stage that the player has cleared; -1 when there is none.
int slotToHintAt(const std::vector<Ref<EquipData>>& slots)
{
    const ModelPVE& campaign = model<ModelPVE>();
    // The order of this list is the priority: with 4 before 1, slot 4 is hinted if both qualify. A
    // negative entry turns into a huge size_t and fails the bounds check.
    for (const Value& entry : systemConstant("equip_up").items()) {
        const auto index = static_cast<size_t>(entry.toInt());
        if (index >= slots.size() || !isInState(slots[index], EquipData::kLacksMaterials)
            || !slots[index]->config)
            continue;
        const String& stage = slots[index]->config->need_cid;
        if (campaign.getBattleIDByCombatIdIndex(stage)
            && campaign.checkCombatIdIsPass(stage, ModelPVE::NORMAL))
            return entry.toInt();
    }
    return -1;
}

}

PanelRoleEquip::PanelRoleEquip() = default;
PanelRoleEquip::~PanelRoleEquip() = default;

void PanelRoleEquip::init()
{
    initTab();
    m_parts = Place::group(*this);
    ROLE_UPDATE_EQUIP({});
    listen(MainEvent::ROLE_UPDATEEQUIP, { this, &PanelRoleEquip::ROLE_UPDATE_EQUIP });
}

void PanelRoleEquip::ROLE_UPDATE_EQUIP(const Value&)
{
    // The old slots stay in place under the lights. A further update during the show finds m_show
    // set and does not start it twice.
    if (heroes().dressRank) {
        Tools::clearDisplayObject(std::exchange(m_glow, nullptr));
        if (!m_show)
            lightSlots();
        return;
    }
    Tools::clearChildren(m_parts.get());
    // The glow is a child of m_parts and went with the others, so only the reference is left to
    // drop.
    m_glow = nullptr;
    const Slots slots = hero().getEquips("role");
    const auto count = [&](int state) {
        return std::ranges::count_if(slots, [state](const auto& slot) { return isInState(slot, state); });
    };
    // Complete needs every slot worn, and the test for empty keeps a hero without slots from
    // passing as 0 of 0. One slot that can be made is enough for CanMake: 7 worn and 1 makeable
    // give CanMake, 7 worn and 1 lacking give Lacking.
    m_state = !slots.empty() && count(EquipData::kWorn) == std::ssize(slots) ? State::Complete
        : count(EquipData::kCanBeMade) > 0                                   ? State::CanMake
                                                                             : State::Lacking;
    m_parts->addChild(makeBadge(hero().rank));
    addButton();
    addSlots(slots);
}

Ref<Container> PanelRoleEquip::makeBadge(int rank)
{
    // The rank is held between 0 and the highest rank, so that the number names a picture in that
    // range.
    const auto picture = Tools::getImage(
        numbered(Config::UI_BG_RANKNAME_, std::max(std::min(rank, hero().getRankMax()), 0)));
    const auto badge = make<Container>();
    badge->name = "badge";
    badge->addChild(picture);
    badge->setPosition(kBadge.x - picture->width() / 2, kBadge.y - picture->height() / 2);
    // The clip covers the whole picture and hides nothing yet; wipeBadge() animates it.
    badge->setClip(make<ClipRect>(0, 0, picture->width(), picture->height()));
    return badge;
}

void PanelRoleEquip::addSlots(const Slots& slots)
{
    // The hint is only looked for when nothing can be made, as otherwise the makeable slots are
    // marked themselves.
    const int hinted = m_state == State::Lacking ? slotToHintAt(slots) : -1;
    for (const size_t place : kStacking) {
        // A hero with fewer slots than there are places leaves the rest empty.
        if (place >= slots.size())
            continue;
        const int index = static_cast<int>(place);
        const auto cell = addItemCell(*m_parts, slots[place], kSlots[place]);
        cell->name = "slot" + std::to_string(index);
        cell->setIndex(index);
        cell->setStateVisible(isInState(slots[place], EquipData::kCanBeMade) || index == hinted);
        // Erasing the index as it is read makes the put-on animation play once and not again at
        // the next rebuild.
        if (std::erase(heroes().dressId, index) > 0)
            cell->showDress();
    }
}

void PanelRoleEquip::addButton()
{
    const bool isComplete = m_state == State::Complete;
    // Picture 0 is for the two incomplete states; a complete set takes the rank quality plus 1, so
    // quality 2 uses picture 3.
    const auto button
        = make<C_Button>("", numbered(Config::UI_BG_ROLEUP_, isComplete ? hero().rankQuality() + 1 : 0));
    button->name = "equipAll";
    button->setPosition(kButton.x, kButton.y);
    button->on("triggered", this, &PanelRoleEquip::enter_Click);
    m_parts->addChild(button);
    if (isComplete && hero().rank < hero().getRankMax())
        m_glow = Place::uiEffect(*m_parts, "equipup",
            { kButton.x + button->width() / 2, kButton.y + button->height() / 2 },
            Value::record(
                { { "loop", kForEver }, { "m", Tools::getQulityBlendModel(hero().rankQuality()) } }));
}

void PanelRoleEquip::enter_Click(Event&)
{
    if (m_state == State::Lacking)
        // In a tutorial an ordinary message would lie under the mask, and move the steps on.
        ViewManager::instance().showAlert("", msg(kLackingText), Value::list({ alertButton() }), {},
            /*isSys*/ model<ModelGuide>().isGuide());
    else if (m_state == State::CanMake)
        announce(MainEvent::ROLE_EQUIPUPALL);
    else if (hero().rank >= hero().getRankMax())
        toast(kTopRankText);
    else
        announce(MainEvent::ROLE_RANKUP);
}

// The rank-up

void PanelRoleEquip::lightSlots()
{
    m_show = Place::group(*this);
    // Starts one gap below zero so that the first light comes at 0 and the eighth at 0.7 seconds.
    // The flight then begins at 0.7, the wipe at 1.0, and rankShown() follows at 2.5.
    double delay = -kLightGapSeconds;
    for (const Point& slot : kSlots) {
        const Point place { slot.x + kLightInSlot.x, slot.y + kLightInSlot.y };
        delay += kLightGapSeconds;
        delayedCall(delay,
            [this, place] {
                Place::effect(*m_show, Config::EFFECT_ROLERANKUP_EQUIP, place, looping(kForEver));
            },
            { .owner = this });
    }
    // Shares its delay with the last light and is queued after it, since gatherLights() moves only
    // the lights that are there by then.
    delayedCall(delay, { this, &PanelRoleEquip::gatherLights }, { .owner = this });
    delayedCall(delay + kFlightSeconds, { this, &PanelRoleEquip::wipeBadge }, { .owner = this });
    delayedCall(
        delay + kFlightSeconds + kWipeSeconds, { this, &PanelRoleEquip::rankShown }, { .owner = this });
}

void PanelRoleEquip::gatherLights()
{
    // The lights are counted in the order of m_show's children: 0 to 3 fly to y 235, the others to
    // y 185.
    for (int index = 0; const auto& light : m_show->children())
        Tween::to(*light, kFlightSeconds,
            { { "x", kBadge.x }, { "y", kBadge.y + (index++ < kLowLights ? kBadgeFoot : 0) } });
}

void PanelRoleEquip::wipeBadge()
{
    Tools::clearChildren(m_show.get());
    // The whole badge makes way for the two clipped ones, which would otherwise be drawn over it.
    Tools::clearDisplayObject(m_parts->childByName("badge"));
    // The hero already has its new rank here, so the old badge is one lower, and never below 0.
    const auto fresh = makeBadge(hero().rank), old = makeBadge(std::max(hero().rank, 1) - 1);
    m_show->addChild(fresh);
    m_show->addChild(old);
    const double height = old->clip()->height;
    // The new badge's clip starts just below its picture and moves up while the old one's height
    // shrinks to 0. Both take the same time, so their edges meet: halfway through a height of 100,
    // the old badge shows above 50 and the new one below.
    fresh->clip()->y = height;
    Tween::to(*fresh->clip(), kWipeSeconds, { { "y", 0 } });
    Tween::to(*old->clip(), kWipeSeconds, { { "height", 0 } });
    if (const auto light = Place::effect(
            *m_show, Config::EFFECT_ROLERANKUP, { kBadge.x, kWipeLightY + height }, looping(kForEver)))
        Tween::to(*light, kWipeSeconds, { { "y", kWipeLightY } });
}

void PanelRoleEquip::rankShown()
{
    Tools::clearDisplayObject(std::exchange(m_show, nullptr));
    // The flag must be cleared before the refresh. With m_show already null, a refresh that still
    // found it set would start the show again.
    heroes().dressRank = false;
    ROLE_UPDATE_EQUIP({});
    announce(MainEvent::ROLE_RANKUPEFFECT_COMPLETE);
}
