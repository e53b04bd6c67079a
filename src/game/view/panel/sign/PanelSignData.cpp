/*
 * Builds the pop-up that explains a reward, from the id in ModelSign::current_giftData. The id's
 * equipment type chooses both the size of the window and one of three descriptions: currency, hero
 * or item. Heroes and items share a head with picture and name, and fragments also show how many
 * their hero needs. If the gift is a calendar day, its number is added at the bottom.
 */
#include "game/view/panel/sign/PanelSignData.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/sign/ModelSign.h"

namespace {

const bool isRegistered = registerPanel<PanelSignData>("PanelSignData");

constexpr int kHeldText = 30114, kFragmentsText = 30129, kTopStarText = 20831, kDayText = 30070;
constexpr std::string_view kDescribedCurrencies[] { "gold", "coin", "exp", "energy" };
constexpr uint32_t kTextColor = 0xE4C97C;
constexpr Point kSize { 550, 300 }, kCompactSize { 440, 160 }, kTile { 50, 28 }, kPrice { 500, 96 };
constexpr Rect kName { 160, 34, 340, 40 }, kHeld { 160, 78, 240, 36 };
constexpr double kHeldGap = 14; // Behind the name.
constexpr Rect kSeparator { 20, 134, 510, 100 }, kText { 50, 139, 450, 90 }, kCompactText { 50, 14, 340, 90 };
constexpr double kFooterHeight = 36, kFooterMargin = 18;
constexpr int kFooterSize = 25, kFooterLine = 25, kTextSize = 22;

// At the star that the hero starts with. Null when no hero has this fragment.
Ref<AvatarData> heroOfFragment(const String& fragment)
{
    // The loop runs through the whole table, so if several heroes name the same fragment, the last
    // one wins.
    Value found;
    for (const auto& [id, row] : gameModel().cfg_Avatar.entries()) {
        if (row["starNeed"] == fragment)
            found = Value::record({ { "id", id }, { "star", row["starMin"] } });
    }
    return found ? make<AvatarData>(found) : nullptr;
}

Value fragmentsNeeded(const AvatarData& hero)
{
    // For a hero the player lacks, the need is that of unlocking. For an owned one it must come
    // from the player's own copy, because the hero passed in stands at its starting star.
    if (!userModel().avatars.has(hero.id))
        return hero.getAvatarFragmentMax(/*isAdd*/ true);
    const int needed = userModel().getAvatarById(hero.id)->getAvatarFragmentMax();
    // A negative need stands for a hero at the top star, and a text takes the number's place in
    // the message.
    return needed < 0 ? Value(msg(kTopStarText)) : Value(needed);
}

}

void PanelSignData::init()
{
    const Value gift = model<ModelSign>().current_giftData;
    if (gift["issign"]) {
        // Each entry overwrites the one before, so a day with several rewards is described by its
        // last.
        for (const auto& [id, count] : gift["reward"].entries()) {
            gift.set("id", id);
            gift.set("count", count);
        }
    }
    const String id = gift["id"].toText();
    const int kind = EquipData::getType(id);
    // Unknown types, which include the currencies, get the small window, as they have neither head
    // nor separator.
    const Point size = kind == EquipConfig::UNDEFINE ? kCompactSize : kSize;
    initPop({ .w = size.x, .h = size.y, .bgType = 4, .isClose = false });
    setTouchable(false);

    if (kind == EquipConfig::UNDEFINE)
        describeCurrency(id);
    else if (kind == EquipConfig::AVATAR)
        describeHero(id);
    else
        describeItem(id);

    if (gift["issign"]) {
        // The index counts from 0, so index 0 reads as day 1.
        const String day = Tools::formatColor(msg(kDayText, { gift["index"].toInt() + 1 }),
            Value::list({ kTextColor, 0xFFFFFF }), kFooterSize, kFooterLine);
        Place::label(*this, day, { 0, size.y - kFooterHeight - kFooterMargin, size.x, kFooterHeight },
            { .align = "center", .isMarkup = true });
    }
}

void PanelSignData::describeCurrency(const String& id)
{
    // Any other id of unknown type leaves the window without a description.
    if (std::ranges::count(kDescribedCurrencies, id))
        addDescription(Tools::getCostTypeInfo(id), kCompactText);
}

void PanelSignData::describeHero(const String& id)
{
    addHead(id);
    if (const auto config = WarriorData::getConfig(id))
        addDescription(config->info, kText);
}

void PanelSignData::describeItem(const String& id)
{
    const double nameEnd = addHead(id);
    const auto config = EquipData::getConfig(id);
    if (!config)
        return;
    const int kind = EquipData::getType(id), held = userModel().getItemCountById(id);
    // A price is shown just for consumables whose first effect is "sell" and whose gold is above
    // zero.
    if (kind == EquipConfig::CONSUMABLES && config->gold > 0 && config->effect[0] == "sell")
        PlacedLine(*this, kPrice).iconOf("gold").text(std::to_string(config->gold)).alignRight();

    const auto hero = kind == EquipConfig::AVATAR_FRAGMENT ? heroOfFragment(id) : nullptr;
    // Held fragments are counted on the name's own line, from its end to the window's edge: a name
    // ending at 300 gives a box from 314, 236 wide. Other items, and fragments no hero uses, get
    // the plain count below the name. With none held, neither appears.
    if (held > 0 && hero)
        Place::label(*this, msg(kFragmentsText, { held, fragmentsNeeded(*hero) }),
            { nameEnd + kHeldGap, kName.y, kSize.x - nameEnd - kHeldGap, kName.height },
            { .size = kTextSize });
    else if (held > 0)
        Place::label(*this, msg(kHeldText, { held }), kHeld, { .size = kTextSize });
    // Fills the placeholder in a fragment's description with the cost of unlocking, whether or not
    // the player owns the hero.
    const Value toUnlock = hero ? Value::list({ hero->getAvatarFragmentMax(/*isAdd*/ true) }) : Value::list();
    addDescription(Tools::replaceString(config->info, toUnlock), kText);
}

double PanelSignData::addHead(const String& id)
{
    // The emblem need not be an ItemIcon; the cast then gives null and the stars are skipped.
    if (const auto portrait = refCast<ItemIcon>(Place::emblem(*this, id, kTile)))
        portrait->showStarAndLv();
    const auto name = Place::label(*this, Tools::getName(id), kName, { .isBold = true });
    Place::stretched(*this, Config::UI_BG_OPENLINE, kSeparator);
    // Measures the drawn text, not the 340-wide box, so the caller can write right behind it.
    return kName.x + name->textBounds().right();
}

void PanelSignData::addDescription(const String& text, const Rect& box)
{
    Place::label(*this, text, box, { .size = kTextSize, .color = kTextColor, .isBold = true });
}
