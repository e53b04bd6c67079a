/*
 * Turns an item id into its kind, table row and display values. The constructor stores the id and
 * count and looks up the config once through getConfig, which reads the row by way of getRow; both
 * depend on getType and tierOf to take the id apart. The grades and the bag order are worked out
 * on each call from the id, the config and the system constants. With a null config the grades
 * fall back to 1.
 */
#include "game/data/EquipData.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr int kBestQuality = 7;
}

EquipData::EquipData(const Value& record)
    : EquipData(record["id"].toText(), record["count"].toInt())
{
}

// Members are initialised in the order of their declaration, so id must stay declared before
// config: itemId has been moved from by then, and the lookup reads the member.
EquipData::EquipData(String itemId, int itemCount)
    : id(std::move(itemId))
    , count(itemCount)
    , config(getConfig(id))
{
}

int EquipData::getType(std::string_view id)
{
    // The first match wins: an id that begins with A or W counts as a hero even if EQ stands
    // further on.
    if (id.starts_with('A') || id.starts_with('W'))
        return EquipConfig::AVATAR;
    if (id.find("EQ") != std::string_view::npos)
        return EquipConfig::EQUIP;
    if (id.starts_with("I0"))
        return EquipConfig::EQUIP_FRAGMENT;
    if (id.starts_with("I2"))
        return EquipConfig::AVATAR_FRAGMENT;
    if (id.starts_with("I4"))
        return EquipConfig::CONSUMABLES;
    return EquipConfig::UNDEFINE;
}

int EquipData::tierOf(std::string_view equipId)
{
    // "EQ0103" gives 3; an id of four characters or fewer has no tier part and gives 0.
    return equipId.size() > kLineLength ? numberToInt(textToNumber(equipId.substr(kLineLength))) : 0;
}

Value EquipData::getRow(const String& id)
{
    const ModelGame& game = gameModel();
    if (getType(id) == EquipConfig::EQUIP)
        return id.size() > kLineLength ? game.cfg_Equip[id.substr(0, kLineLength)].at(tierOf(id)) : Value();
    // The second character alone picks the table. Ids too short to have one take the blank and end
    // with none.
    switch (id.size() > 1 ? id[1] : ' ') {
    case '0':
        return game.cfg_EquipFragment[id];
    case '2':
        return game.cfg_AvatarFragment[id];
    case '4':
        return game.cfg_Consumables[id];
    default:
        return {};
    }
}

Ref<EquipConfig> EquipData::getConfig(const String& id)
{
    const Value row = getRow(id);
    if (!row.isRecord())
        return {};
    row.set("id", id);
    if (getType(id) == EquipConfig::EQUIP)
        row.set("tl", tierOf(id));
    return make<EquipConfig>(row);
}

int EquipData::quality() const
{
    if (!config)
        return 1;
    switch (type()) {
    case EquipConfig::EQUIP:
    case EquipConfig::EQUIP_FRAGMENT: {
        // The displayed grade is column 3 of the constant's row for the config's quality;
        // effQuality returns that quality unmapped.
        const Value shown = systemConstant("equip_fragment")[config->quality][3];
        return shown.isNone() ? 1 : shown.toInt();
    }
    case EquipConfig::AVATAR_FRAGMENT:
        return systemConstant("avatar_fragmentId").textView() == id ? kBestQuality : config->quality;
    case EquipConfig::CONSUMABLES:
        return config->quality;
    default:
        return 1;
    }
}

int EquipData::effQuality() const
{
    if (!config)
        return 1;
    switch (type()) {
    case EquipConfig::EQUIP:
    case EquipConfig::EQUIP_FRAGMENT:
        return config->quality;
    case EquipConfig::AVATAR_FRAGMENT: {
        const Value leaders = systemConstant("main_scene")["init"];
        const bool isLeaders = !config->avatarId.empty() && leaders.holds(config->avatarId);
        return isLeaders ? kBestQuality : 4;
    }
    default:
        return 1;
    }
}

// The bag sorts by this in ascending order, so consumables, at 0, come before equipment.
int EquipData::order() const
{
    switch (type()) {
    case EquipConfig::EQUIP:
        return 1;
    case EquipConfig::EQUIP_FRAGMENT:
        return 2;
    case EquipConfig::AVATAR_FRAGMENT:
        return 3;
    default:
        return 0;
    }
}

String EquipData::getEquipId() const { return type() == EquipConfig::EQUIP ? id.substr(0, kLineLength) : id; }

String EquipData::getEquipNextId() const
{
    // "EQ0103" leads to "EQ0104". Nothing here checks that such a tier has a row.
    return type() == EquipConfig::EQUIP ? getEquipId() + Tools::fillString(tierOf(id) + 1, 2) : id;
}

String EquipData::getEquipBeforeId() const
{
    const int tier = tierOf(id);
    // Tier 0 has nothing below it and returns its own id.
    return type() == EquipConfig::EQUIP && tier > 0 ? getEquipId() + Tools::fillString(tier - 1, 2) : id;
}

Value EquipData::getFragmentId() const
{
    return config && type() == EquipConfig::EQUIP ? config->need : Value();
}

String EquipData::getEquipDragonEffect() const
{
    return config ? systemConstant("equip_show")[config->quality][1].toText() : String();
}

Ref<EquipData> EquipData::clone() const
{
    // The constructor looks the config up again; the slot state, index and tag have to be carried
    // over by hand.
    const auto copy = make<EquipData>(id, count);
    copy->state = state;
    copy->index = index;
    copy->tag = tag;
    return copy;
}
