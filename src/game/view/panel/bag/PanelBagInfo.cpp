/*
 * Shows the selected item of the bag with its count, price, description and buttons. The item is
 * read from ModelBag on each redraw, so a tap, a use or a sale only has to announce its event. If
 * the item is gone or its count is 0, the node asks to be closed through an event that CommandBag
 * handles, and draws nothing. The description depends on the item's type and may need values from
 * its config.
 */
#include "game/view/panel/bag/PanelBagInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipConfig.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/panel/bag/ModelBag.h"

namespace {

const bool isRegistered = registerPanel<PanelBagInfo>("PanelBagInfo");

// One list for both init and clear, so that what is registered is also unregistered.
constexpr std::string_view kRedraws[] { MainEvent::BAG_CLICKITEM, MainEvent::BAG_USEITEM_COMPLETE,
    MainEvent::BAG_SELLITEM_COMPLETE };

constexpr int kPriceText = 20253, kOwnedText = 30071, kRecruitText = 30055, kStarterText = 30262;
constexpr int kSourcesText = 20488, kUseText = 20086, kSellText = 20057;
constexpr int kRelicValueColumn = 2;

constexpr Point kSize { 620, 330 }, kIcon { 28, 18 }, kPriceEnd { 592, 88 };
constexpr Rect kName { 136, 24, 450, 36 }, kOwned { 136, 70, 220, 36 };
constexpr Rect kBox { 28, 116, 564, 92 }, kDescription { 44, 116, 532, 92 }, kInfo { 40, 208, 548, 44 };
constexpr int kTextSize = 20, kWrap = 25;
constexpr Rect kLeftButton { 35, 254, 160, 60 }, kRightButton { 425, 254, 160, 60 };

// A starting hero gets its own text, tested first. For the others the number of fragments comes
// from a hero record built from the id just for this.
String heroFragmentText(const EquipConfig& config)
{
    const String name = Tools::getName(config.avatarId);
    if (systemConstant("main_scene")["init"].holds(config.avatarId))
        return msg(kStarterText, { name });
    if (name.empty())
        return config.desc; // It belongs to no hero.
    const auto hero = make<AvatarData>(Value::record({ { "id", config.avatarId } }));
    return msg(kRecruitText, { hero->getAvatarFragmentMax(/*isAdd*/ true), name });
}

// Puts one value into the item's text. It is the second entry of the effect for the experience
// kinds and "dragon", so "exp", 500 gives 500; the gold price for "sell"; and a table entry chosen
// by quality for "hor_up". Other kinds pass an empty value.
String consumableText(const EquipConfig& config)
{
    const Value kind = config.effect[0];
    Value amount;
    if (kind == "exp" || kind == "dragon" || kind == "hor_exp")
        amount = config.effect[1];
    else if (kind == "sell")
        amount = config.gold;
    else if (kind == "hor_up")
        amount = systemConstant("equip_fragment")[config.quality][kRelicValueColumn];
    return Tools::replaceString(config.desc, Value::list({ amount }));
}

// Needs an item with a config, which redraw checks before it gets here.
String describe(const EquipData& item)
{
    switch (item.type()) {
    case EquipConfig::EQUIP:
        return item.config->getAttrsBag();
    case EquipConfig::AVATAR_FRAGMENT:
        return heroFragmentText(*item.config);
    case EquipConfig::CONSUMABLES:
        return consumableText(*item.config);
    default:
        return item.config->desc;
    }
}

}

void PanelBagInfo::init()
{
    initNode(kSize.x, kSize.y);
    _bg->setTouchable(true);
    // Holds everything that redraw replaces, so it must exist before the first redraw and before
    // an event can arrive.
    m_content = Place::group(*this);
    for (const std::string_view event : kRedraws)
        DispatchManager::instance().registerListener(event, this, &PanelBagInfo::redraw);
    redraw();
}

void PanelBagInfo::clear()
{
    // Without this, later events would still call redraw on a node that has been cleared.
    for (const std::string_view event : kRedraws)
        DispatchManager::instance().unregisterListener(event, this, &PanelBagInfo::redraw);
    PanelBase::clear();
}

void PanelBagInfo::redraw(const Value&)
{
    m_content->removeChildren(Disposal::Dispose);
    // A reference of its own keeps the record alive through the redraw, even if the selection
    // changes meanwhile.
    const Ref<EquipData> item = model<ModelBag>().select;
    if (!item || item->count <= 0) {
        announce(MainEvent::BAG_CLOSE_BAGINFO);
        return;
    }
    addHeader(*item);
    // Without a config only the icon, name and count can be shown; the methods below use it
    // unchecked.
    if (!item->config)
        return;
    addDescription(*item);
    addButtons(*item);
}

void PanelBagInfo::addHeader(const EquipData& item)
{
    Place::emblem(*m_content, item.id, kIcon);
    Place::label(*m_content, Tools::getName(item.id), kName, { .isBold = true });
    const String owned = Tools::formatColor(msg(kOwnedText, { item.count }), Config::COLOR_SELLPIRCE, 23);
    Place::label(*m_content, owned, kOwned, { .isMarkup = true });
    // The line is aligned to its right end at 592, so a longer price grows to the left. An item
    // worth 0 gold has no price, and addButtons gives it no sell button either.
    if (item.config && item.config->gold > 0)
        PlacedLine(*m_content, kPriceEnd)
            .text(msg(kPriceText), { .size = 23, .color = Config::COLOR_SELLPIRCE[0] })
            .gap(8)
            .icon(Tools::getCostTypeRes("gold"), 0.8)
            .gap(4)
            .text(std::to_string(item.config->gold), { .size = 23, .color = Config::COLOR_GOLD })
            .alignRight();
}

void PanelBagInfo::addDescription(const EquipData& item)
{
    Place::plate(*m_content, "ui_bg_0011", kBox)->setAlpha(0.4);
    Place::label(*m_content, Tools::formatColor(describe(item), Config::COLOR_BAGTEXT, kTextSize, kWrap),
        kDescription, { .size = kTextSize, .isMarkup = true });
    // Hero fragments have no second text; theirs is built whole in heroFragmentText.
    if (item.type() != EquipConfig::AVATAR_FRAGMENT)
        Place::label(
            *m_content, item.config->info, kInfo, { .size = kTextSize, .color = Config::COLOR_EFDFD0 });
}

void PanelBagInfo::addButtons(const EquipData& item)
{
    // The left button leads to the sources for anything but consumables. Of those, only experience
    // items get a use button, so the place stays empty for the rest.
    if (item.type() != EquipConfig::CONSUMABLES)
        Place::button(*m_content, msg(kSourcesText), C_Button::NORMAL2, kLeftButton,
            { this, &PanelBagInfo::showSources });
    else if (item.config->effect[0] == "exp")
        Place::button(*m_content, msg(kUseText), C_Button::NORMAL4, kLeftButton,
            [] { showPanel("PanelBaglRoleListExp"); });
    if (item.config->gold > 0)
        Place::button(
            *m_content, msg(kSellText), C_Button::NORMAL1, kRightButton, [] { showPanel("PanelBagSell"); });
}

void PanelBagInfo::showSources()
{
    ModelBag& bag = model<ModelBag>();
    if (!bag.select)
        return; // Sold out, and the node is closing.
    // Set before the panel opens, as the id reaches it through the model and not as an argument.
    bag.framentId = bag.select->id;
    ViewManager::instance().showPanel("PanelEquipDetail", { .isIgore = String(PANEL_THREE) });
}
