/*
 * Builds the dragon screen and redraws it from replies. init sets up the command, the listeners
 * and the empty frame, then asks for data; bind either rebuilds the whole dragon through list_bind
 * or patches a single slot row. Tabs follow getDragonOpenOrder, and their index is what requests
 * and replies carry. _pre holds the accepted tab, m_did the dragon drawn, while the selected row
 * and the running unlock live in ModelDragon, so they must be reset whenever the rows change or
 * the panel closes.
 */
#include "game/view/panel/dragon/PanelDragon.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/dragon/CommandDragon.h"
#include "game/view/panel/dragon/DragonSlot.h"
#include "game/view/panel/dragon/ItemDragonSkill.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/dragon/ServerDragon.h"

namespace {

// Initialising this constant at program start is what makes the panel available under its name;
// nothing else has to read it.
const bool isRegistered = registerPanel<PanelDragon>("PanelDragon");

constexpr int kSkillText = 20132, kBeforeJobText = 20948, kAfterJobText = 20947, kLockedText = 30231;

constexpr double kWidth = 620, kFullHeight = 540; // All four slots show in that.
constexpr double kRoomAround = 280; // For the tabs above and the detail below.
constexpr Point kShift { 0, 22 };
constexpr double kTabSize = 76, kTabGap = 30, kTabTop = -80;
constexpr double kMargin = 16;

// The left half. Heights count from the bottom.
constexpr double kLeftMiddle = 158, kBackdropWidth = 284;
constexpr double kPlateHeight = 58, kPlateTop = 84;
constexpr double kFeetUnderMiddle = 55;
constexpr Point kAura { 0, -65 }; // From the feet.
constexpr double kAuraScale = 1.9, kAuraAlpha = 0.4;
constexpr double kFigureScale = 1.3, kGiantScale = 0.45;
constexpr std::string_view kGiant = "D04";

// The right half
constexpr Rect kSkillBox { 306, 16, 298, 84 };
constexpr double kHeadingY = 36, kTextInset = 14, kHeadingHeight = 38;
constexpr int kSkillLineLength = 12;
constexpr double kJobScale = 0.6;
constexpr double kListTop = 103, kRowGap = 3, kStripHeight = 46;
constexpr double kGainsUnderMiddle = 20;

Ref<ToggleButton> makeTab(const Value& dragon, bool hasBadge)
{
    using Look = ToggleButton::Look;
    const auto tab = make<ToggleButton>(kTabSize, kTabSize);
    tab->name = dragon["key"].toText();
    for (const Look look : { Look::Normal, Look::Selected, Look::Disabled }) {
        // Each look gets a picture of its own, because the gray filter is set on the picture and
        // would otherwise gray the selected look too.
        const auto picture = Tools::getImage(
            hasBadge ? Config::UI_BG_DRAGON + dragon["ui_name"].toText() : Config::UI_BG_UNKNOWN2);
        if (hasBadge && look != Look::Selected)
            Tools::setGrayFilter(*picture);
        tab->setLook(look, picture);
    }
    return tab;
}

}

void PanelDragon::init()
{
    Tutorial::advanceAny();
    CommandManager::instance().regsiter<CommandDragon, ServerDragon>(*this);
    m_listeners.add(MainEvent::DRAGON_REFRESH_SKILLITEM,
        { this, [this](const Value& data) { bind(data, /*whole*/ false); } });
    m_listeners.add(MainEvent::DRAGON_LVUP_MC, { this, &PanelDragon::showLevelUp });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &PanelDragon::paid });

    // Short screens shrink the panel: a centerHeight of 700 gives 420, while 900 would give 620
    // and is held at 540. The slot list then scrolls within what is left.
    initPop({ .w = kWidth, .h = std::min(kFullHeight, _gameModel->centerHeight - kRoomAround), .bgType = 2 });
    Place::plate(*this, "ui_bg_0010", { kMargin, kMargin, kBackdropWidth, height() - 2 * kMargin });
    Place::plate(*this, "ui_bg_0011", kSkillBox)->setAlpha(0.45);
    // Holds what belongs to the dragon on show, so that list_bind can empty it without losing the
    // plates behind it. It takes no touches, being there just to be looked at.
    m_dragon = Place::group(*this);
    m_dragon->setTouchable(false);
    addTabs();
    // Ask for data after the listeners, m_dragon and the tabs are in place, since a reply draws
    // into them.
    tell("init");
    showNode("PanelDragonInfo", "top", /*isEffect*/ false, kShift);
}

void PanelDragon::clear()
{
    // Listeners go first, so that no event reaches the panel while it is being taken apart.
    m_listeners.clear();
    PanelBase::clear();
    // The model outlives the panel's nodes, so the selection, the preview and the unlock flag are
    // reset by hand; left over, they would be taken up by the next opening. The lookup may find no
    // model, in which case there is nothing to reset. checkTag runs here because feeding may have
    // changed whether the menu should still show its mark.
    if (ModelDragon* const dragons = findModel<ModelDragon>()) {
        dragons->preListIndex = -1;
        dragons->clear();
        dragons->checkTag();
        dragons->lockMC = false;
    }
}

void PanelDragon::tell(const char* action)
{
    // The request names the tab by _pre, so a change of tab has to be stored there before calling
    // this.
    command()->viewDispatch(action, Value::record({ { "index", _pre } }));
}

// Tabs

void PanelDragon::addTabs()
{
    const ModelDragon& dragons = model<ModelDragon>();
    const Value order = dragons.getDragonOpenOrder();
    const int badges
        = std::min(systemConstant("dragon")["dragon_unlock"].toInt(), dragons.getUserDrogon().owned);
    // The order is captured by value because the tab bar calls this factory after addTabs may have
    // returned.
    _tabBar = make<TabBar>(TabBarStyle { .tabWidth = kTabSize, .tabHeight = kTabSize, .gap = kTabGap },
        [order, badges](int index) { return makeTab(order[index], index < badges); });
    // One empty label per dragon sets the number of tabs; the pictures do the rest.
    _tabBar->setLabels(Value::list(std::vector<Value>(static_cast<size_t>(order.size()), Value(""))));
    _tabBar->on(TabBar::kCreated, this, &PanelDragon::tabsCreated);
    _tabBar->on(TabBar::kChange, this, &PanelDragon::tabTapped);
    addChild(_tabBar);
}

void PanelDragon::tabsCreated(Event&)
{
    // Centring waits for this event because the bar's width depends on its tabs. Rounding keeps
    // the pictures on whole pixels.
    _tabBar->setPosition(std::round((width() - _tabBar->width()) / 2), kTabTop);
    const auto counts = model<ModelDragon>().getUserDrogon();
    // Tabs open from the left by count: with 2 owned and 4 on show, tabs 0 and 1 are enabled.
    // m_tabs stays parallel to the bar, which lets tabTapped use the same index.
    for (int i = 0; i < _tabBar->count(); ++i)
        m_tabs.emplace_back(_tabBar->tabAt(i)).setEnable(i < std::min(counts.owned, counts.onShow));
}

void PanelDragon::tabTapped(Event&)
{
    const int index = _tabBar->selectedIndex();
    // Ignores the tab already shown, a cleared selection, and changes that come before tabsCreated
    // has filled m_tabs. The first test also ends any change event raised by putting the selection
    // back to _pre below.
    if (index == _pre || index == -1 || m_tabs.empty())
        return;
    SoundManager::instance().clickSound();
    ModelDragon& dragons = model<ModelDragon>();
    // Must come before the check for a locked tab: the notice takes the chapter's name from
    // tabbarInfo.
    dragons.getOpenDragonBattleInfo(index);
    if (!m_tabs[static_cast<size_t>(index)].enable()) {
        showNotice(msg(kLockedText, { dragons.tabbarInfo["name"] }));
        // The bar has already moved its highlight to the tapped tab, so a refused tap has to move
        // it back.
        _tabBar->setSelectedIndex(_pre);
        return;
    }
    // The selected row belongs to the dragon being left. Without this reset, a later single-slot
    // reply would announce details for a row that nobody picked here.
    dragons.preListIndex = -1;
    _pre = index;
    tell("change_tab");
}

// One dragon

void PanelDragon::list_bind(int index)
{
    ModelDragon& dragons = model<ModelDragon>();
    // The rows that could be playing an unlock are about to be replaced, so the flag can't wait
    // for them to clear it.
    dragons.lockMC = false;
    const Value dragon = dragons.getDragonOpenOrder()[index];
    if (!dragon.isRecord())
        return;
    m_did = dragon["key"].toText();
    m_dragon->removeChildren(Disposal::Dispose);
    addFigure();
    addSkill(numbered(Config::UI_BG_ROLETYPE_, ModelDragon::getJobIcon(dragon["add_index"].toText())));
    addSlots();
    resetClose();
    announce(MainEvent::DRAGON_CHANGE_TABBAR);
}

void PanelDragon::addFigure()
{
    const ModelDragon& dragons = model<ModelDragon>();
    const Value changes = Value::record({ { "id", dragons.getDragonMcName(m_did) } });
    // Compares the figure's name, not the dragon's id, so another dragon that uses this figure is
    // scaled down as well.
    if (changes["id"] == kGiant)
        changes.set("sc", kGiantScale);
    // The group's origin is at the dragon's feet, and its scale applies to offsets too: the aura's
    // -65 ends up 84.5 above them at a scale of 1.3.
    const auto stand = Place::group(*m_dragon, { kLeftMiddle, height() / 2 + kFeetUnderMiddle });
    stand->setScale(kFigureScale);
    Place::uiEffect(
        *stand, "glow", kAura, Value::record({ { "loop", -1 }, { "sc", kAuraScale }, { "a", kAuraAlpha } }));
    Place::effectFrom(*stand, Config::EFFECT_DRAGON, {}, changes);

    const Rect plate { kMargin + kTextInset, height() - kPlateTop, kBackdropWidth - 2 * kTextInset,
        kPlateHeight };
    Place::stretched(*m_dragon, "ui_bg_title_1", plate);
    Place::label(*m_dragon, dragons.getDragonName(m_did), plate, { .align = "center" })
        ->setFontName(Config::FONT_BITMAP);
}

void PanelDragon::addSkill(const String& jobIcon)
{
    const double left = kSkillBox.x + kTextInset;
    PlacedLine(*m_dragon, { left, kHeadingY })
        .text(msg(kSkillText), { .size = 22, .color = dragon::kYellow, .isBold = true })
        .gap(kTextInset)
        .icon(jobIcon, kJobScale);
    Place::label(*m_dragon,
        Tools::formatColor(model<ModelDragon>().getDragonInfo(m_did), {}, 20, kSkillLineLength),
        { left, kSkillBox.y + kHeadingHeight, kSkillBox.width - kTextInset,
            kSkillBox.height - kHeadingHeight },
        { .size = 20, .isMarkup = true });

    const LabelStyle note { .size = 20, .color = dragon::kYellow };
    PlacedLine(*m_dragon, { kSkillBox.x + kSkillBox.width / 2, height() - kStripHeight / 2 - kRowGap })
        .text(msg(kBeforeJobText), note)
        .gap(kRowGap)
        .icon(jobIcon, kJobScale)
        .gap(kRowGap)
        .text(msg(kAfterJobText), note)
        .centre();
}

void PanelDragon::addSlots()
{
    const ModelDragon& dragons = model<ModelDragon>();
    const Value slots = dragons.getDragonDataById(m_did);
    // Cuts from the end, so that the remaining rows keep their slot index as list position; bind
    // and paid rely on that.
    for (const int usable = dragons.getUserDrogon().usableSlots; slots.size() > usable;)
        slots.erase(slots.size() - 1);
    // At full height the list gets 540 - 103 - 46 = 391, enough for four rows of 95 with three
    // gaps of 3, which take 389.
    setList(kSkillBox.x - 1, kListTop, ItemDragonSkill::kWidth + kRowGap, height() - kListTop - kStripHeight,
        ListLayout::vertical(kRowGap));
    setTimeList<ItemDragonSkill>(slots, { .autoMove = false });
}

// A higher VIP level opens more of them. Those that show stay, with the one that is selected.
void PanelDragon::paid(const Value&)
{
    const Ref<Collection> shown = _list ? _list->collection() : nullptr;
    if (!shown)
        return;
    const ModelDragon& dragons = model<ModelDragon>();
    const Value slots = dragons.getDragonDataById(m_did);
    const int usable = std::min(slots.size(), dragons.getUserDrogon().usableSlots);
    // Appends just the slots beyond those listed. With 1 row shown and 3 usable, slots 1 and 2 are
    // added; if nothing new opened, the loop doesn't run.
    for (int index = shown->length(); index < usable; ++index)
        addItem(slots[index]);
}

// After a reply

void PanelDragon::bind(const Value& data, bool whole)
{
    const int index = data["_index"].toInt();
    if (whole) {
        list_bind(index);
        return;
    }
    // The list's own record is changed in place, which keeps the fields that the reply doesn't
    // carry. A reply for a row that isn't listed is dropped below.
    const Value slot = getItem(index), state = data["_data"];
    if (!slot.isRecord())
        return;
    slot.set("exp", state["exp"]);
    slot.set("lv", state["lv"]);
    // While updateItem runs, the record holds both states: is_unlock is still the old one and
    // change_lock_status the new. Setting is_unlock earlier would hide that the lock has just
    // opened.
    slot.set("change_lock_status", state["is_unlock"]);
    updateItem(slot, index);
    slot.set("is_unlock", state["is_unlock"]); // A row that is scrolled out of view has not done so.
    // Details are refreshed just when a row is selected; at -1 there is no slot for them to
    // describe.
    if (model<ModelDragon>().preListIndex != -1)
        announce(MainEvent::DRAGON_UPDATE_INFO, data["_updateItem"]);
}

void PanelDragon::showLevelUp(const Value&)
{
    // Placed at the top edge of the name plate, under the figure. As a child of m_dragon, the
    // effect goes away with the dragon if the tab changes while it plays.
    Place::effect(*m_dragon, Config::EFFECT_DRAGON_UP, { kLeftMiddle, height() - kPlateTop });
}

void PanelDragon::showGains(const std::vector<String>& texts) const
{
    EffectManager::instance().showTexts(
        texts, width() / 2, y() + kGainsUnderMiddle, Config::COLOR_A4EC28, /*isAddBg*/ false);
}
