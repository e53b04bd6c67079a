/*
 * Finds names, descriptions, icons and sort order for whatever can be paid or given. Currencies
 * come from the table in this file, while items and units are looked up through EquipData and
 * WarriorData. EquipData::getType decides between them, with UNDEFINE leading to the currency
 * table. getIcon builds the matching view, adds it to the parent and then gives it its data.
 */
#include "game/utils/Tools.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"

namespace {

struct Currency {
    std::string_view key;
    int name, info; // Texts; 0 is none.
    const char *smallIcon, *icon;
    int order;
};

constexpr int kOtherOrder = 4;

constexpr Currency kCurrencies[] {
    { "gold", 20102, 20176, "ui_bg_icon_0000", "ui_bg_item_0000", 0 },
    { "coin", 20103, 20177, "ui_bg_icon_0001", "ui_bg_item_0001", 1 },
    { "mark", 20573, 20917, "ui_bg_icon_0005", "ui_bg_item_0005", 2 },
    { "soul", 20722, 20915, "ui_bg_icon_0007", "ui_bg_item_0004", 3 },
    { "energy", 20343, 20179, "ui_bg_icon_0002", "ui_bg_task_0000", 4 },
    { "exp", 20770, 20178, Config::UI_BG_TEAMEXP, "ui_bg_task_0019", 5 },
    { "vip_lv", 20822, 20823, Config::UI_BG_VIP, "ui_bg_task_0020", kOtherOrder },
    { "score", 20875, 20876, "ui_bg_task_0021", "ui_bg_task_0021", kOtherOrder },
    { "hell_token", 21015, 21016, "ui_bg_icon_0008", "ui_bg_task_0022", kOtherOrder },
    { "god_wash", 0, 0, "ui_bg_icon_0009", "ui_bg_task_0027", kOtherOrder },
    { "horcrux_money", 22547, 22548, "ui_bg_icon_0011", "ui_bg_task_0028", kOtherOrder },
    { "hor_wash", 0, 0, "ui_bg_icon_0010", "ui_bg_task_0027", kOtherOrder },
    { "wager", 0, 0, Config::UI_BG_WAGER, Config::UI_BG_WAGER, kOtherOrder },
};

constexpr std::string_view kWashKey = "god_wash"; // Shown as this item.
const char* const kWashItem = "I4608";
const char* const kFirstLeader = "A900";

// Points into the constant table, so the result stays valid and needs no release. Unknown keys
// give null, which each caller turns into its own default.
const Currency* findCurrency(std::string_view key)
{
    const auto found = std::find_if(std::begin(kCurrencies), std::end(kCurrencies),
        [key](const Currency& currency) { return currency.key == key; });
    return found == std::end(kCurrencies) ? nullptr : found;
}

// Known, but no rewards: they have no icon of their own.
bool isReward(const Currency& currency) { return currency.key != "hor_wash" && currency.key != "wager"; }

const char* const kShowsDescription = "show_description";

template <class Unit> Ref<Unit> tagged(Ref<Unit> record, bool isTouch)
{
    if (isTouch)
        record->tag = kShowsDescription;
    return record;
}

// Ids that start with A become AvatarData, showing the lowest star of their config, or 0 if there
// is no config. Other units get a plain WarriorData without a star.
Ref<WarriorData> unitForIcon(const String& id, int count)
{
    if (!id.starts_with('A'))
        return make<WarriorData>(Value::record({ { "id", id }, { "count", count } }));
    const auto config = refCast<AvatarConfig>(WarriorData::getConfig(id));
    return make<AvatarData>(
        Value::record({ { "id", id }, { "count", count }, { "star", config ? config->starMin : 0 } }));
}

// Table rows without texts hold 0, which gives an empty string and keeps getLanguageStr from
// reporting a missing text.
String textOrNone(int text) { return text ? Tools::getLanguageStr(text) : String(); }

}

String Tools::getCostTypeStr(const String& value)
{
    // This currency has no texts in its row and borrows the name of an item. getName is called
    // with the item's id and not with this key, so the two methods can't call each other
    // endlessly.
    if (value == kWashKey)
        return getName(kWashItem);
    const auto currency = findCurrency(value);
    return currency ? textOrNone(currency->name) : String();
}

String Tools::getCostTypeInfo(const String& value)
{
    if (value == kWashKey) {
        const auto item = EquipData::getConfig(kWashItem);
        return item ? item->info : String();
    }
    const auto currency = findCurrency(value);
    return currency ? textOrNone(currency->info) : String();
}

// The icons of god_wash do stand in its row, so no detour through the item is needed here. Unknown
// keys give an empty name.
String Tools::getCostTypeRes(const String& value, bool isSmall)
{
    const auto currency = findCurrency(value);
    return !currency ? "" : isSmall ? currency->smallIcon : currency->icon;
}

int Tools::getCostIndex(const String& id)
{
    const auto currency = findCurrency(id);
    // Table rows use 0 to 5, and several share kOtherOrder. Other ids sort by their type plus 6,
    // which puts types from 0 up behind all currencies.
    return currency ? currency->order : EquipData::getType(id) + 6;
}

String Tools::getName(const String& id)
{
    // Ids that EquipData doesn't know may still be currencies. Units and items without a config
    // give an empty name.
    switch (EquipData::getType(id)) {
    case EquipConfig::UNDEFINE:
        return getCostTypeStr(id);
    case EquipConfig::AVATAR: {
        const auto unit = WarriorData::getConfig(id);
        return unit ? unit->name : String();
    }
    default: {
        const auto item = EquipData::getConfig(id);
        return item ? item->name : String();
    }
    }
}

// "user" stands for the player's own leader; other ids pass through unchanged. Without a user
// model, or before a leader is set, kFirstLeader takes the place.
String Tools::formatWarriorId(const String& id)
{
    if (id != "user")
        return id;
    const auto user = findModel<ModelUser>();
    return user && !user->leader.empty() ? user->leader : kFirstLeader;
}

// The view is already a child of parent when it is returned. Null means that the id is unknown or
// a currency without a reward icon, and parent is then left as it was.
Ref<Node> Tools::getIcon(
    Container& parent, const String& id, int count, bool isSmall, bool isTouch, bool isStar)
{
    const int type = EquipData::getType(id);
    if (type == EquipConfig::AVATAR) {
        const auto icon = make<ItemIcon>();
        parent.addChild(icon);
        icon->setData(Value::owning(tagged(unitForIcon(id, count), isTouch)));
        // Only ids with A were given AvatarData and a star by unitForIcon, so the others have none
        // to show.
        if (isStar && id.starts_with('A'))
            icon->showStarAndLv();
        return icon;
    }
    if (type == EquipConfig::UNDEFINE) {
        const auto currency = findCurrency(id);
        if (!currency || !isReward(*currency))
            return nullptr;
        // A small currency is a bare picture that shows neither count nor touch tag. A large one
        // goes on to the ItemEquip below, like an ordinary item.
        if (isSmall) {
            const auto image = getImage(currency->smallIcon);
            parent.addChild(image);
            return image;
        }
    }
    const auto icon = make<ItemEquip>();
    parent.addChild(icon);
    icon->setData(Value::owning(tagged(make<EquipData>(id, count), isTouch)));
    return icon;
}

Ref<Image> Tools::getVipIcon(int n)
{
    const auto game = findModel<ModelGame>();
    // Level 0 gets its icon even without a game model, while other levels need a row in cfg_Vip.
    if (n != 0 && (!game || game->cfg_Vip[n].isNone()))
        return nullptr;
    return getImage(Config::UI_BG_VIPLV + fillString(n, 4));
}
