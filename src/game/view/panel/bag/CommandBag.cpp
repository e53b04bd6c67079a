/*
 * Links the bag's panel, the player's items and the server. A tab change refills the panel with
 * the items of that tab. The selection lives in ModelBag and is read anew after a server reply or
 * a sale, which closes the info node once the item is used up. Feeding changes the hero at once
 * and queues the use, and sendUses later sends the queue as one message.
 */
#include "game/view/panel/bag/CommandBag.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipConfig.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Amount.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/bag/PanelBag.h"
#include "game/view/panel/bag/ServerBag.h"

namespace {

const char* const kCellTag = "bag";

// Tab numbers follow the order of the tabs in PanelBag; 0 shows everything.
bool isOnTab(int kind, int tab)
{
    switch (tab) {
    case 1:
        return kind == EquipConfig::EQUIP || kind == EquipConfig::EQUIP_FRAGMENT;
    case 2:
        return kind == EquipConfig::AVATAR_FRAGMENT;
    case 3:
        return kind == EquipConfig::CONSUMABLES;
    default:
        return true;
    }
}

double experienceOf(const EquipData* item)
{
    const Value effect = item && item->config ? item->config->effect : Value();
    // The effect is a flat list of kind and value pairs, hence the step of 2: "exp", 50 gives 50.
    for (int kind = 0; kind < effect.size(); kind += 2)
        if (effect[kind] == "exp")
            return effect[kind + 1].toNumber(0);
    return 0;
}

String itemIdOf(const ItemEquip& cell)
{
    const auto item = cell.data().as<EquipData>();
    return item ? item->id : String();
}

}

void CommandBag::init()
{
    model<ModelBag>().batchSize = 0;
    m_listeners.add(MainEvent::BAG_SHOW_BAGINFO, { this, &CommandBag::cellTapped });
    m_listeners.add(MainEvent::BAG_CLOSE_BAGINFO, { this, &CommandBag::closeInfo });
    m_listeners.add(MainEvent::BAG_USEITEM_SELF, { this, &CommandBag::itemFed });
    m_listeners.add(MainEvent::BAG_USEEXP, { this, &CommandBag::sendUses });
    m_listeners.add(MainEvent::SELL_ITEM_COMPLETE, { this, &CommandBag::sold });
}

void CommandBag::viewMessage(const String& action, const Value& data)
{
    if (action == "change_tab")
        closeInfo();
    m_tab = data["index"].toInt();
    fill();
}

void CommandBag::serverMessage(const String&, const Value& reply)
{
    // The new data must be in before refresh, which reads the items from the user model.
    userModel().setData(reply["data"]["syn_data"]);
    refresh(MainEvent::BAG_USEITEM_COMPLETE);
    announce(MainEvent::UPDATE_HEAD);
}

void CommandBag::sold(const Value&) { refresh(MainEvent::BAG_SELLITEM_COMPLETE); }

void CommandBag::fill()
{
    const Value cells = Value::list();
    for (const auto& item : userModel().getItems(kCellTag))
        if (isOnTab(item->type(), m_tab))
            cells.push(Value::owning(item));
    if (const auto panel = view<PanelBag>())
        panel->bind(cells);
}

void CommandBag::refresh(std::string_view completion)
{
    if (!view())
        return; // The selection is another screen's by now.
    fill();
    // A reference, so the fresh record lands in the shared model before listeners of the
    // completion read it. An item that is gone comes back null and closes the node.
    Ref<EquipData>& shown = model<ModelBag>().select;
    if (shown)
        shown = userModel().getItem(shown->id, kCellTag);
    if (shown && shown->count > 0)
        announce(completion);
    else
        closeInfo();
}

void CommandBag::cellTapped(const Value& data)
{
    ModelBag& bag = model<ModelBag>();
    const auto marked = bag.selectItem.as<ItemEquip>(), tapped = data["item"].as<ItemEquip>();
    if (marked && tapped && itemIdOf(*marked) != itemIdOf(*tapped))
        marked->setSelect(false);
    bag.selectItem = data["item"];
    // The first tap opens the node; while it is open, the event makes it redraw instead.
    if (const auto panel = view<PanelBag>(); panel && !panel->hasInfo())
        panel->showInfo();
    else
        announce(MainEvent::BAG_CLICKITEM);
}

void CommandBag::closeInfo(const Value&)
{
    if (const auto panel = view<PanelBag>())
        panel->closeNode();
}

void CommandBag::itemFed(const Value& data)
{
    const auto hero = data["avatar"].as<AvatarData>();
    if (!hero)
        return;
    const int levelBefore = hero->lv;
    double exp = hero->exp + experienceOf(model<ModelBag>().select.get());
    // Carries experience over level by level. At level 3 with 80, an item of 150 makes 230; if the
    // levels need 100 and 120, the hero ends at level 5 with 10. An exactly full level does not
    // rise yet, and at the top level the surplus stays.
    for (; hero->lv < hero->getLvMax() && exp > hero->getExpMax(); ++hero->lv)
        exp -= hero->getExpMax();
    hero->exp = amountToInt(exp);
    m_uses.push_back({ data["cid"].toText(), data["aid"].toText() });
    model<ModelBag>().batchSize = static_cast<int>(m_uses.size());
    announce(MainEvent::BAG_USEITEM_SELF_UPDATE,
        Value::list({ data["avatar"], m_uses.size(), hero->lv - levelBefore }));
}

void CommandBag::sendUses(const Value&)
{
    // Emptied before sending, so a second call sends nothing.
    const std::vector<Use> uses = std::exchange(m_uses, {});
    model<ModelBag>().batchSize = 0;
    if (uses.empty())
        return;
    const Value counts = Value::record();
    // Counts uses by aid: aids 5, 5 and 8 become 5: 2 and 8: 1.
    for (const Use& use : uses)
        counts.set(use.aid, counts[use.aid].toInt() + 1);
    server<ServerBag>()->send_UseExp(
        "use", Value::record({ { "cid", uses.back().cid }, { "info", counts } }));
}
