/*
 * Shows one relic at a time, with its emblem, picture, level, stats and story, and opens the
 * pop-ups that raise or wash it. The tab index m_index is the single record of the selection:
 * row() looks it up in the model's sorted rows, and the drawing methods read from row(). Taps and
 * arrows both go through the tab bar, and tabTapped decides whether the selection changes.
 * CommandHorcrux calls the update methods one by one, so that texts and emblem can change at
 * different moments of a celebration.
 */
#include "game/view/panel/horcrux/PanelHorcrux.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/horcrux/CommandHorcrux.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/ServerHorcrux.h"

namespace {

const bool isRegistered = registerPanel<PanelHorcrux>("PanelHorcrux");

constexpr int kTitleText = 22506, kLevelupText = 22507, kWashText = 22508, kTotalText = 22509,
              kLockedText = 22510, kAloneText = 22527, kWashedRowText = 22537;
constexpr const char* kTooltip = "PanelDescription";
// Passed to getAttributesById to keep washed bonuses apart from the relic's own. addStats uses the
// same prefix to find them.
constexpr const char* kWashLabel = "wash_";

constexpr Rect kBackdrop { 9, 9, 602, 722 };
constexpr Rect kFirstTab { 20, 82, 116, 58 };
constexpr Point kEmblem { 310, 280 };
constexpr double kPictureScale = 1.35;
constexpr Rect kLevel { 210, 405, 200, 44 };
constexpr Rect kStatsPlate { 22, 460, 250, 170 }, kStoryPlate { 280, 460, 318, 170 };
constexpr double kTextInset = 15, kRowHeight = 35;
constexpr int kTextSize = 22, kStoryLineLength = 13;
constexpr Rect kLevelupButton { 30, 648, 170, 65 }, kWashButton { 420, 648, 170, 65 };
constexpr Rect kTotalBanner { 215, 656, 190, 50 };

Value tabRows() { return model<ModelHorcrux>().getTitleArr(); }

}

PanelHorcrux::PanelHorcrux() = default;
PanelHorcrux::~PanelHorcrux() = default;

void PanelHorcrux::init()
{
    CommandManager::instance().regsiter<CommandHorcrux, ServerHorcrux>(*this);
    // The tutorial is held until tabsCreated, as its next step needs the finished tabs.
    if (ModelGuide* const tutorial = relic::runningGuide())
        tutorial->wait();
    initPop({ .title = msg(kTitleText), .bgType = 2, .closeType = 2, .addTitleWidth = -40 });
    // Index 1 puts the backdrop just above the lowest child that initPop made and below the rest.
    setChildIndex(*Place::stretched(*this, Config::UI_BM_HORCRUX_MAINBG, kBackdrop), 1);
    m_emblem = Place::group(*this, kEmblem);
    m_picture = Place::group(*this, kEmblem);
    for (const Rect& box : { kStatsPlate, kStoryPlate })
        Place::plate(*this, "ui_bg_0011", box)->setAlpha(0.45);
    m_texts = Place::group(*this);
    addControls();
    // Added last, so that the effect plays over the emblem, the picture and the texts.
    m_celebration = Place::group(*this, kEmblem);
    // These groups only decorate, and must not take touches meant for what lies beneath them.
    for (const auto& decoration : { m_emblem, m_celebration })
        decoration->setTouchable(false);
    resetClose();
}

// The tooltip is a panel of its own and would otherwise stay open after this screen.
void PanelHorcrux::clear()
{
    hideTotal();
    PanelBase::clear();
}

void PanelHorcrux::addControls()
{
    // The names keep the order of tabRows(), so a tab's index is also its row's index. The rest of
    // the class relies on that.
    const Value names = Value::list();
    for (const Value& relic : tabRows().items())
        names.push(relic["name"].toText());
    setTabBar(kFirstTab.x, kFirstTab.y, names, { this, &PanelHorcrux::tabTapped },
        { this, &PanelHorcrux::tabsCreated }, kFirstTab.width, kFirstTab.height);
    m_arrows = relic::addArrows(*this, kEmblem.y, { this, &PanelHorcrux::turn });
    Place::button(
        *this, msg(kLevelupText), C_Button::NORMAL1, kLevelupButton, { this, &PanelHorcrux::openLevelup })
        ->name
        = "levelup";
    Place::button(*this, msg(kWashText), C_Button::NORMAL, kWashButton, { this, &PanelHorcrux::openWash })
        ->name
        = "wash";

    const auto banner = Place::stretched(*this, "ui_bg_line_5_0001", kTotalBanner);
    banner->name = "total";
    banner->setTouchable(true);
    banner->on(TouchEvent::kType, this, &PanelHorcrux::totalTouched);
    Place::label(*this, msg(kTotalText), kTotalBanner, { .size = kTextSize, .align = "center" });
}

// Tabs

Value PanelHorcrux::row() const { return tabRows()[m_index]; }

// The first drawing happens here, once there are tabs to enable, and only then does the tutorial
// move on.
void PanelHorcrux::tabsCreated(Event&)
{
    updateTabShow();
    updateTabView();
    if (ModelGuide* const tutorial = relic::runningGuide()) {
        tutorial->noWait();
        tutorial->nextGuide();
    }
}

// Rebuilds the list of open relics from the player's level. It runs again on UPDATE_LVUP, since a
// higher level can open another tab and give the arrows somewhere to go.
void PanelHorcrux::updateTabShow()
{
    m_openIds.clear();
    for (const auto& [index, relic] : tabRows().entries()) {
        const bool isOpen = ModelHorcrux::isOpen(relic, ModelHorcrux::Gate::Relic);
        setTabBarEnableByIndex(index.toInt(), isOpen);
        if (isOpen)
            m_openIds.push(relic["id"]);
    }
    relic::greyArrowsIfAlone(m_arrows, m_openIds);
}

// The bar has already moved to the tapped tab when this runs, while m_index still holds the old
// one. A refusal therefore sets the bar back, and only an accepted tap changes m_index.
void PanelHorcrux::tabTapped(Event&)
{
    const Value wanted = tabRows()[_tabBar->selectedIndex()];
    if (relic::refuseWhileEffecting()) {
        _tabBar->setSelectedIndex(m_index);
    } else if (!ModelHorcrux::isOpen(wanted, ModelHorcrux::Gate::Relic)) {
        toast(msg(kLockedText, { wanted["name"], wanted["unlock_lv"][0] }));
        _tabBar->setSelectedIndex(m_index);
    } else {
        m_index = _tabBar->selectedIndex();
        updateTabView();
    }
}

void PanelHorcrux::turn(int direction)
{
    if (relic::refuseWhileEffecting())
        return;
    // With a single open relic there is no neighbour to turn to. Otherwise the neighbour is sought
    // among the open ids, so locked tabs are skipped.
    if (m_openIds.size() < 2)
        toast(kAloneText);
    else
        turnPage(relic::neighbour(m_openIds, row()["id"], direction));
}

// Moves only the tab bar. m_index and the view change in tabTapped, so a page turn passes the same
// checks as a tap. An unknown id changes nothing.
void PanelHorcrux::turnPage(const Value& id)
{
    for (const auto& [index, relic] : tabRows().entries())
        if (relic["id"] == id)
            _tabBar->setSelectedIndex(index.toInt());
}

// The selected relic

void PanelHorcrux::updateTabView()
{
    // Without rows in the table there is nothing to draw.
    if (row().isNone())
        return;
    showEmblem();
    m_picture->removeChildren(Disposal::Dispose);
    Place::picture(*m_picture, relic::pictureOf(row()), {}, kPictureScale);
    updateLevelup();
}

// The images are listed from level 1, so level 3 takes entry 2.
String PanelHorcrux::emblem() const
{
    return row()["iconImage"][ModelHorcrux::levelOf(row()["id"]) - 1].toText();
}

void PanelHorcrux::showEmblem()
{
    m_emblem->removeChildren(Disposal::Dispose);
    m_shownEmblem = emblem();
    Place::effectFrom(*m_emblem, m_shownEmblem);
}

// Levels may share an emblem. Comparing first avoids restarting an effect that is already the
// right one.
void PanelHorcrux::updateEffect()
{
    if (emblem() != m_shownEmblem)
        showEmblem();
}

// Throws away and rebuilds the level, stats and story together. The emblem is left alone, so
// during a celebration it can change later than the texts.
void PanelHorcrux::updateLevelup()
{
    m_texts->removeChildren(Disposal::Dispose);
    Place::label(*m_texts, "Lv." + std::to_string(ModelHorcrux::levelOf(row()["id"])), kLevel,
        { .size = 32, .color = relic::kLevelColor, .align = "center" })
        ->setFontName(Config::FONT_BITMAP);
    addStats();
    Place::label(*m_texts,
        Tools::formatColor(
            msg(row()["desc"]), Value::list({ 0xFFFFFF, relic::kYellow }), kTextSize, kStoryLineLength),
        { kStoryPlate.x + kTextInset, kStoryPlate.y, kStoryPlate.width - kTextInset, kStoryPlate.height },
        { .size = kTextSize, .isMarkup = true });
}

// Builds the lines first and places them afterwards, because the starting height depends on how
// many there are.
void PanelHorcrux::addStats()
{
    const Value bonus = model<ModelHorcrux>().getAttributesById(row()["id"].toText(), kWashLabel);
    std::vector<String> lines;
    for (const Value& stat : row()["attrs_sort"].items()) {
        // Washed entries get no line of their own; their value is appended to the line of the stat
        // they belong to.
        if (stat.toText().find(kWashLabel) != String::npos)
            continue;
        const String own = relic::statLabel(stat) + "：" + numberToText(bonus[stat].toNumber(0));
        const double washed = bonus[kWashLabel + stat.toText()].toNumber(0);
        lines.push_back(washed > 0 ? Tools::formatColor(msg(kWashedRowText, { own, washed }),
                            Value::list({ 0xFFFFFF, relic::kGreen }), kTextSize)
                                   : own);
    }
    // Centres the rows on the plate: three rows take 105 of 170, which leaves 32.5 above, rounded
    // to 33, so the first starts at 493.
    double y = kStatsPlate.y
        + std::round((kStatsPlate.height - static_cast<double>(lines.size()) * kRowHeight) / 2);
    for (const String& line : lines) {
        Place::label(*m_texts, line,
            { kStatsPlate.x + kTextInset, y, kStatsPlate.width - kTextInset, kRowHeight },
            { .size = kTextSize, .isMarkup = true });
        y += kRowHeight;
    }
}

void PanelHorcrux::showCelebration(const String& effect) { Place::effectFrom(*m_celebration, effect); }

void PanelHorcrux::endCelebration() { m_celebration->removeChildren(Disposal::Dispose); }

// Buttons

void PanelHorcrux::openLevelup()
{
    if (relic::refuseWhileEffecting() || row().isNone())
        return;
    // At the limit a message replaces the pop-up. Washing has no such check, so a relic at full
    // level can still be washed.
    if (ModelHorcrux::levelOf(row()["id"]) >= ModelHorcrux::levelLimit())
        toast(msg(relic::kAtLimitText, { ModelHorcrux::levelLimit() }));
    else
        showPanel("PanelHorcruxLevelup", row());
}

void PanelHorcrux::openWash()
{
    if (!relic::refuseWhileEffecting() && !row().isNone())
        showPanel("PanelHorcruxWash", row());
}

// The totals show only while the banner is held: the start of a touch opens the tooltip and its
// end closes it. Other phases, and a second start while it is open, change nothing.
void PanelHorcrux::totalTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(static_cast<Node&>(*event.currentTarget));
    if (touch && touch->phase == TouchPhase::Ended)
        hideTotal();
    if (!touch || touch->phase != TouchPhase::Began || m_isTotalShown)
        return;
    // The tooltip's subject and position are left in ModelBag before it opens. The point is (310,
    // 713), centred at the lower edge of the buttons, converted to global coordinates.
    model<ModelBag>().description = Value::record({ { "id", "horcrux" } });
    model<ModelBag>().descPoint = toGlobal({ kEmblem.x, kWashButton.y + kWashButton.height });
    m_isTotalShown = true;
    showPanel(kTooltip);
}

// Closes the tooltip only if this screen opened it, and clears the flag at once, so both the end
// of a touch and clear() may call it.
void PanelHorcrux::hideTotal()
{
    if (std::exchange(m_isTotalShown, false))
        closePanel(kTooltip);
}
