/*
 * Shows the selected dragon slot and turns taps on its button into requests. Bus events drive it:
 * updatePanel() rebuilds m_content from the SkillInfoObject of ModelDragon, while previewLevel()
 * and previewExp() refresh just the parts that depend on the food picked so far. A locked slot
 * ends with a price and a promise; an unlocked one goes on to the bar and the list of food. The
 * figures of the preview live in ModelDragon, not here. Requests leave as announced events:
 * unlocking and feeding ask the player first, raising does not.
 */
#include "game/view/panel/dragon/PanelDragonInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/dragon/DragonSlot.h"
#include "game/view/panel/dragon/ItemDragonStuffs.h"
#include "game/view/panel/dragon/ModelDragon.h"

namespace {

// Runs at static initialization, which makes the panel known by its name before anything asks for
// it.
const bool isRegistered = registerPanel<PanelDragonInfo>("PanelDragonInfo");

constexpr int kHintText = 20897, kLevelText = 30166, kCapText = 20651, kRaiseText = 20190,
              kAsleepText = 20820, kPromiseText = 35118, kNoFoodText = 20799;
constexpr int kAboveCapText = 30241, kNothingToFeedText = 20646, kFullText = 20642, kChooseText = 20640,
              kFeedQuestion = 30232, kTooEarlyText = 30234, kUnlockQuestion = 30233, kOutOfTurnText = 20641;

constexpr Point kSize { 620, 228 };
constexpr Point kIcon { 70, 62 };
constexpr Rect kName { 128, 16, 200, 28 }, kLevel { 128, 44, 90, 30 }, kCapNote { 284, 44, 148, 30 };
constexpr Point kPreview { 212, 59 }, kBar { 128, 78 }, kPrice { 515, 96 };
constexpr double kBarTextY = -2, kLapSeconds = 0.5;
constexpr Rect kButton { 435, 14, 160, 65 };
constexpr Rect kSeparator { 35, 110, 550, 10 };
constexpr Rect kGrid { 35, 119, 550, 98 };
constexpr Rect kFirstLine { 35, 128, 550, 36 }, kSecondLine { 35, 164, 550, 44 };
constexpr Point kTileGap { 20, 2 };
constexpr int kTextSize = 20, kPromiseLineLength = 30;

// The part that unlocking, feeding and raising have in common: the dragon and the place of the
// slot. askToFeed() adds the chosen items to it.
Value request(const Value& slot)
{
    return Value::record({ { "did", slot["did"] }, { "index", slot["index"] } });
}

// The player level quoted in the notices about a slot: an attr_init_lv of 3 gives 30.
double playerLevelFor(const Value& slot) { return slot["attr_init_lv"].toNumber(0) * 10; }

// The row of a food in the fresh list, or -1 when it is no longer there, which patchFood() takes
// as the order to drop its tile.
int indexOfFood(const Value& foods, const Value& id)
{
    for (int i = 0; i < foods.size(); ++i)
        if (foods[i]["id"] == id)
            return i;
    return -1;
}

}

PanelDragonInfo::PanelDragonInfo()
    : m_dragons(model<ModelDragon>())
{
}

// Defined here because the header has only a forward declaration of C_Bar, and destroying m_bar
// needs the whole type.
PanelDragonInfo::~PanelDragonInfo() = default;

void PanelDragonInfo::init()
{
    initNode(kSize.x, kSize.y);
    m_content = Place::group(*this);
    m_hint = Place::label(*this, msg(kHintText), { 0, 0, kSize.x, kSize.y }, { .align = "center" });
    // The handlers write to m_content and m_hint, so both exist before the first listener is
    // added.
    m_listeners.add(MainEvent::DRAGON_UPDATE_INFO, { this, &PanelDragonInfo::updatePanel });
    m_listeners.add(MainEvent::DRAGON_CHANGE_TABBAR, { this, &PanelDragonInfo::showHint });
    m_listeners.add(MainEvent::DRAGON_UPDATE_LV, { this, &PanelDragonInfo::previewLevel });
    m_listeners.add(MainEvent::DRAGON_UPDATE_EXP, { this, &PanelDragonInfo::previewExp });
    showHint();
}

void PanelDragonInfo::clear()
{
    // The listeners go first, so no event reaches a handler while the base class takes the panel
    // down.
    m_listeners.clear();
    PanelBase::clear();
}

// The state with no slot selected. It also runs when the tab changes, as the selected slot
// belonged to the dragon shown before, and it drops the preview in the model along with the nodes.
void PanelDragonInfo::showHint(const Value&)
{
    m_content->removeChildren(Disposal::Dispose);
    m_hint->setVisible(true);
    clearList();
    m_dragons.clear();
}

// The slot

void PanelDragonInfo::updatePanel(const Value& data)
{
    Tutorial::advanceAny();
    const Value slot = m_dragons.SkillInfoObject;
    m_dragons.clear();
    m_hint->setVisible(false);
    m_content->removeChildren(Disposal::Dispose);
    addHead(slot);
    // A locked slot takes no food, so it leaves before the preview begins. Its list must still be
    // cleared, or the tiles of the slot shown before would stay under the texts.
    if (!dragon::isUnlocked(slot)) {
        showPrice("coin", slot["attr_pay"].toInt());
        showBarText(0, 0);
        clearList();
        addLockedTexts(slot);
        return;
    }
    // The preview begins before its totals are read for the text and the bar below.
    m_dragons.beginPreview();
    showBarText(m_dragons.addAllExp, m_dragons.allExp);
    // A need of zero would divide by zero and is drawn as an empty bar; a total above the need is
    // held at full.
    m_bar->percent(m_dragons.allExp > 0 ? std::clamp(m_dragons.addAllExp / m_dragons.allExp, 0.0, 1.0) : 0);
    showFood(data);
}

// Creates the nodes that the other methods write to: m_preview, m_capNote, m_bar, m_button and
// m_price. It must therefore run after m_content is emptied and before showPrice(), showBarText()
// or a preview.
void PanelDragonInfo::addHead(const Value& slot)
{
    dragon::addSlotIcon(*m_content, slot, kIcon);
    Place::label(*m_content, msg(slot["name"]), kName, { .size = kTextSize });
    Place::label(*m_content,
        Tools::formatColor(
            msg(kLevelText, { ModelDragon::shownLevel(slot) }), Config::COLOR_W_Y_W_W, kTextSize),
        kLevel, { .size = kTextSize, .isMarkup = true });
    m_preview = Place::group(*m_content);
    m_capNote
        = Place::label(*m_content, msg(kCapText), kCapNote, { .size = kTextSize, .color = dragon::kGreen });
    m_capNote->setVisible(m_dragons.isPreviewAtCap());

    // Food that just reaches a level leaves the bar of that level empty.
    m_bar = make<C_Bar>(
        "ui_bg_bar_0000", "ui_bg_bar_0002", std::nullopt, std::nullopt, kLapSeconds, /*isCheckToEmpty*/ true);
    m_bar->setPosition(kBar.x, kBar.y);
    m_content->addChild(m_bar);
    m_bar->label()->setY(kBarTextY);
    m_bar->label()->filterColor();

    m_button = Place::button(*m_content, msg(dragon::isUnlocked(slot) ? kRaiseText : dragon::kUnlockText),
        C_Button::NORMAL1, kButton, { this, &PanelDragonInfo::pressed });
    m_button->name = "act";
    // Despite its name, lvcanOpen blocks the slot: askToUnlock() answers it with the player level
    // that is still needed.
    m_button->setEnabled(slot["canOpen"] && !slot["lvcanOpen"]);
    m_price = Place::group(*m_content);
    Place::stretched(*m_content, Config::UI_BG_LINE, kSeparator);
}

void PanelDragonInfo::addLockedTexts(const Value& slot)
{
    // The promise names the last key of "attr". A slot without stats gets an empty name, since
    // back() on an empty vector is undefined.
    const std::vector<String> stats = slot["attr"].keys();
    const String stat = stats.empty() ? String() : msg(systemConstant("skill_const")[stats.back()]);
    Place::label(*m_content, msg(kAsleepText), kFirstLine, { .size = 22, .align = "center" });
    Place::label(*m_content,
        Tools::formatColor(msg(kPromiseText, { msg(slot["name"]), stat }), Config::COLOR_W_Y_W_W, kTextSize,
            kPromiseLineLength),
        kSecondLine, { .size = kTextSize, .align = "center", .isMarkup = true });
}

void PanelDragonInfo::showPrice(const String& currency, int amount)
{
    // The group is reused for each new amount, so the old line has to go before the next is
    // placed.
    m_price->removeChildren(Disposal::Dispose);
    PlacedLine(*m_price, kPrice)
        .text(msg(dragon::kPriceText) + std::to_string(amount), { .size = 18 })
        .gap(4)
        .iconOf(currency, 0.7)
        .centre();
}

void PanelDragonInfo::showBarText(double exp, double need)
{
    m_bar->setText(Tools::formatFontColor(numberToText(exp) + "/" + numberToText(need), 0xFFFFFF, kTextSize));
}

// Food

void PanelDragonInfo::showFood(const Value& changes)
{
    const Value foods = m_dragons.getDragonStuffs();
    if (foods.isEmpty()) {
        clearList();
        Place::label(*m_content, msg(kNoFoodText), kGrid, { .align = "center" });
        // An empty bag has no tiles, so the message takes the place of the grid.
        m_dragons.checkTag();
    } else if (changes.isRecord() && !getItem(0).isNone()) {
        // Patching needs both a record of changes and at least one tile in place. After the hint
        // or a locked slot the list is empty, and it is built anew even when changes came along.
        patchFood(foods, changes);
    } else {
        ListLayout layout = ListLayout::tiledRows(kTileGap.x, kTileGap.y);
        layout.paddingTop = 4;
        setList(kGrid.x, kGrid.y, kGrid.width, kGrid.height, layout);
        setTimeList<ItemDragonStuffs>(foods, { .autoMove = false });
    }
}

// No tile may keep a selection, as the preview has begun anew.
void PanelDragonInfo::patchFood(const Value& foods, const Value& changes)
{
    // Walks from the end, because removing a tile shifts those after it and would make a forward
    // walk skip one.
    for (int i = _list->collection()->length() - 1; i >= 0; --i) {
        const Value tile = getItem(i);
        // A tile stays as it is only if its food did not change and nothing of it was selected. A
        // selected one is refreshed even without a change, which resets its count.
        if (!changes.has(tile["id"]) && tile["selectNum"] == 0)
            continue;
        if (const int fresh = indexOfFood(foods, tile["id"]); fresh != -1)
            updateItem(foods[fresh], i);
        else
            removeItem({}, i);
    }
}

void PanelDragonInfo::previewLevel(const Value&)
{
    m_preview->removeChildren(Disposal::Dispose);
    if (m_dragons.addLv <= 0)
        return;
    // The cap limits what is shown: level 8 with 5 levels added under a cap of 10 reads 10.
    const int level = std::min(
        ModelDragon::shownLevel(m_dragons.SkillInfoObject) + m_dragons.addLv, ModelDragon::levelCap());
    PlacedLine(*m_preview, kPreview)
        .icon(Config::UI_BG_UP0, 0.8)
        .gap(4)
        .text(std::to_string(level), { .size = 22, .color = dragon::kGreen, .isBold = true });
}

void PanelDragonInfo::previewExp(const Value& step)
{
    const int rate = step["rate"].toInt();
    // With nothing needed the ratio counts as 1, so the bar is set full below and not divided by
    // zero.
    const double ratio = m_dragons.allExp > 0 ? m_dragons.addAllExp / m_dragons.allExp : 1;
    showBarText(m_dragons.addAllExp, m_dragons.allExp);
    if (ratio == 1) // Also when food overflows.
        m_bar->percent(1);
    else
        m_bar->update(rate < 0 ? rate - ratio : step["add"].toInt() * (ratio + rate));
    showPrice("gold", m_dragons.getPayMoney());
    m_price->setVisible(m_dragons.getPayMoney() > 0);
    m_capNote->setVisible(m_dragons.isPreviewAtCap());
}

// The button

void PanelDragonInfo::pressed()
{
    const Value slot = m_dragons.SkillInfoObject;
    if (dragon::isUnlocked(slot))
        askToFeed(slot);
    else
        askToUnlock(slot);
}

void PanelDragonInfo::askToUnlock(const Value& slot)
{
    // The order picks the message: a slot out of turn is told so even if the player's level is
    // also too low, and the purse is looked at last.
    if (!slot["canOpen"])
        showNotice(msg(kOutOfTurnText));
    else if (slot["lvcanOpen"])
        toast(msg(kTooEarlyText, { playerLevelFor(slot) }));
    else if (userModel().checkCurrency(slot["attr_pay"].toInt(), "coin"))
        showQuestion(msg(kUnlockQuestion, { slot["attr_pay"] }),
            { this, [params = request(slot)] { announce(MainEvent::DRAGON_OPEN, params); } });
}

// Collects the amounts from the tiles themselves, as food id to count. Tiles with a count of zero
// are left out, so an empty record means that nothing is chosen.
Value PanelDragonInfo::selectedFood() const
{
    const Value items = Value::record();
    for (int i = 0; !getItem(i).isNone(); ++i)
        if (const Value tile = getItem(i); tile["selectNum"] != 0)
            items.set(tile["id"], tile["selectNum"]);
    return items;
}

void PanelDragonInfo::askToFeed(const Value& slot)
{
    const Value params = request(slot), items = selectedFood();
    // The level cap comes before all else. Chosen food then wins over a full bar, so raising
    // happens only with nothing selected.
    if (slot["lv"].toInt() > ModelDragon::levelCap()) {
        toast(msg(kAboveCapText, { playerLevelFor(slot) }));
    } else if (!items.isEmpty()) {
        // The items must be in the record before the question captures it, as the confirmed
        // request sends just what was captured.
        params.set("items", items);
        if (userModel().checkCurrency(m_dragons.getPayMoney(), "gold"))
            showQuestion(msg(kFeedQuestion, { m_dragons.getPayMoney() }),
                { this, [params] { announce(MainEvent::DRAGON_FEED, params); } });
    } else if (m_dragons.expBarFull && !m_dragons.isPreviewAtCap()) {
        // Raising costs nothing here, so it is announced without a question or a look at the
        // purse.
        announce(MainEvent::DRAGON_LV_UP, params);
    } else if (getItem(0).isNone()) {
        toast(kNothingToFeedText);
    } else {
        toast(m_dragons.expBarFull ? kFullText : kChooseText);
    }
}
