/*
 * Puts panels on two layers and keeps a history of them for the way back. An opening creates the
 * panel, picks a path by its slot and, except for top panels, records it in the last group of
 * m_returns; a newly opened screen first clears away what shows. Closing takes the panel off,
 * drops or counts down the last entry and, after a screen, reopens panels of the last group. Four
 * lists hold the panels on display, while the history outlives them with null pointers. Message
 * boxes stand apart in m_alerts. The layers must be registered before a panel can open.
 */
#include "game/manager/ViewManager.h"

#include "game/base/PanelAccess.h"
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/control/C_Alert.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bag/ModelBag.h"
#include "platform/app/Log.h"
#include "platform/display/Touch.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"

namespace {

// Exempt from m_isOpen and from the open and close announcements.
constexpr std::string_view kBusy = "PanelWait";
constexpr std::string_view kTooltip = "PanelDescription";
constexpr std::string_view kResult = "PanelFightEnd";

bool isScreen(std::string_view type) { return type == PanelBase::PANEL_ONE || type == PanelBase::PANEL_TWO; }

// Those that come while a message box is up look for themselves.
void showPages(bool isVisible)
{
    for (const Ref<WebView>& page : WebView::live())
        page->setVisible(isVisible);
}

void tellOpened(const PanelBase& panel)
{
    // An opening carries the panel in "p"; closePanel sends null there and the class name in "cl",
    // so listeners can tell the two apart.
    announce(MainEvent::UPDATE_VIEW_OPENCLOSE,
        Value::record({ { "p", Value(const_cast<PanelBase*>(&panel)) }, { "cl", "" } }));
}

// For models and the request channel.
class Access final : public PanelAccess {
public:
    bool isPanelOpen(std::string_view name) const override { return ViewManager::instance().exisit(name); }
    void openPanel(std::string_view name, const Value& arguments) override
    {
        ViewManager::instance().showPanel(name, { .args = arguments });
    }
    void closePanel(std::string_view name) override { ViewManager::instance().closePanel(name); }
};

}

ViewManager& ViewManager::instance()
{
    static ViewManager manager;
    return manager;
}

// Layers

void ViewManager::registerLayers(HostLayer* ui, RootLayer* loading)
{
    // Static, because PanelAccess::current keeps a bare pointer to it after this call returns.
    static Access access;
    if (ui)
        m_uiLayer = ui;
    if (loading) {
        m_loadLayer = loading;
        PanelAccess::current = &access;
    }
}

void ViewManager::unregister(bool ui)
{
    if (ui)
        m_uiLayer = nullptr;
}

bool ViewManager::getMenuTag() const { return m_uiLayer && m_uiLayer->getMenuTag(); }

C_Button* ViewManager::getMenu() const { return m_uiLayer ? m_uiLayer->getMenu() : nullptr; }

void ViewManager::registerClick(Callback<void()> fun)
{
    m_clickFun = std::move(fun);
    if (m_loadLayer)
        m_loadLayer->on(TouchEvent::kType, m_touchListener);
}

void ViewManager::unregisterClick()
{
    m_clickFun = nullptr;
    // Has to be the same callback object that registerClick attached, which is why it is a member.
    if (m_loadLayer)
        m_loadLayer->off(TouchEvent::kType, m_touchListener);
}

void ViewManager::rootTouched(Event& event)
{
    // The listener is attached for TouchEvent::kType alone, so the cast holds.
    const auto& touches = static_cast<TouchEvent&>(event);
    const auto root = m_loadLayer.lock();
    const auto isTapped = [&](const Node* node) { return node && touches.touch(*node, TouchPhase::Ended); };
    // A null root never counts as tapped, so the second test does not dereference it.
    if (isTapped(root.get()) && !isTapped(root->barrageLayer()))
        m_clickFun();
}

// Opening

void ViewManager::showPanel(std::string_view cl, const PanelOpening& opening)
{
    open(cl, opening, Mode::Open);
}

// Reopen skips the checks for a repeated request, since restore asks for panels that the history
// already names and would be stopped at the last entry.
void ViewManager::open(std::string_view cl, const PanelOpening& opening, Mode mode)
{
    auto& registry = PanelRegistry::instance();
    if (mode == Mode::Open && cl != kBusy) {
        m_isOpen = true;
        if (getLastPanel() == cl) {
            announce(MainEvent::UPDATE_BOTTOM_CLOSE);
            return;
        }
    } else if (mode == Mode::Open && checkExisit(cl, PanelBase::PANEL_TOP)) {
        return;
    }
    registry.create(kTooltip)->clear(); // There is only one.
    const Ref<PanelBase> panel = registry.create(cl, opening.args);
    // checkShow comes later, so when no panel is made the current screen stays.
    if (!panel)
        return;
    // The slot is set before the entry reads it, since it decides the layer, the list and the way
    // of opening.
    if (!opening.isIgore.empty())
        panel->setType(opening.isIgore);

    const Entry entry { String(cl), panel, String(panel->type()), 0, opening.args };
    if (entry.type == PanelBase::PANEL_TOP ? !m_loadLayer : !m_uiLayer) {
        logLine("panels", "There is no layer for " + entry.c);
        return;
    }
    if (isScreen(entry.type))
        openScreen(entry, mode);
    else if (entry.type == PanelBase::PANEL_THREE && traitsOf(cl).isScreenLike)
        openScreenLike(entry, mode);
    else if (entry.type == PanelBase::PANEL_THREE)
        openPop(entry, opening.fun, mode);
    else if (entry.type == PanelBase::PANEL_NODE)
        openNode(entry, mode);
    else if (entry.type == PanelBase::PANEL_TOP)
        openTop(*panel);
}

// Only a fresh opening moves the history on; for a reopening the entry is already there, and
// record links the new panel to it.
void ViewManager::openScreen(const Entry& entry, Mode mode)
{
    if (mode == Mode::Open) {
        checkShow(entry.type, entry.c);
        // Say the only group holds A and B, all screens here being PANEL_ONE. If checkShow kept B,
        // then A lies below the last entry and C starts a second group. If B was replaced, only A
        // is left, which is not counted, and C joins its group. With two or more groups a new one
        // is always started.
        if (getExisitOneOrTwo(entry.type))
            m_returns.emplace_back();
    }
    // The history and the list are filled before addChild, because a panel may close itself while
    // it is being added and closePanel finds it through them.
    record(entry, mode);
    panelsOf(entry.type)->push_back(entry.p);
    m_uiLayer->addChild(entry.p);
    if (!entry.p->parent())
        return; // It has closed itself.
    tellOpened(*entry.p);
    inputRule(entry.c);
}

// Clears the display as a PANEL_ONE screen would, but the panel itself lives in m_three. This
// happens on a reopening too, and no opening is announced.
void ViewManager::openScreenLike(const Entry& entry, Mode mode)
{
    checkShow(PanelBase::PANEL_ONE, entry.c);
    m_three.push_back(entry.p);
    m_uiLayer->addChild(entry.p);
    record(entry, mode);
}

// checkShow is not called: a pop-up lies over the current screen and is recorded in the same
// group.
void ViewManager::openPop(const Entry& entry, const Callback<void()>& fun, Mode mode)
{
    record(entry, mode);
    m_three.push_back(entry.p);
    m_uiLayer->addChild(entry.p);
    if (!entry.p->parent())
        return;
    // The effect ends with the panel; one that closes early was never open to others.
    EffectManager::instance().showPanel(
        *entry.p, 0, { entry.p.get(), [this, panel = entry.p.get(), fun, c = entry.c] {
                          fun();
                          tellOpened(*panel);
                          inputRule(c);
                      } });
}

void ViewManager::openNode(const Entry& entry, Mode mode)
{
    record(entry, mode);
    m_three.push_back(entry.p);
    m_uiLayer->addChild(entry.p);
    if (entry.p->parent())
        tellOpened(*entry.p);
}

// Top panels do not enter m_returns, so closing one takes no step back, except for the result
// panel.
void ViewManager::openTop(PanelBase& panel)
{
    if (panel.parent())
        takeOffRoot(panel); // The tooltip builds itself whenever it is added.
    m_top.emplace_back(&panel);
    m_loadLayer->addChild(&panel);
    // Placed after it is added, because its size depends on what it has built by then.
    if (panel.className() == kTooltip)
        placeTooltip(panel);
    if (panel.className() != kBusy && panel.parent())
        tellOpened(panel);
}

void ViewManager::placeTooltip(PanelBase& panel) const
{
    const double w = panel.width(), h = panel.height();
    const double stageWidth = panel._gameModel->stageWidth, stageHeight = panel._gameModel->stageHeight;
    Point place = model<ModelBag>().descPoint;
    // The position is that of the centre, so this leaves 80 between the lower edge and the
    // described point.
    place.y -= h / 2 + 80;
    // A panel 300 wide for a point at x 100 would start at -50, so its centre moves to 180 and its
    // left edge to 30.
    if (place.x - w / 2 <= 0)
        place.x = w / 2 + 30;
    else if (place.x + w / 2 >= stageWidth)
        place.x = stageWidth - w / 2 - 30;
    // With a height of 200 and a point at y 150 the centre is first at -30. Adding 350 puts it at
    // 320 and the upper edge at 220, so the panel hangs 70 below the point instead.
    if (place.y - h / 2 <= 0)
        place.y += h + 150;
    else if (place.y + h / 2 >= stageHeight)
        place.y -= h / 2 + 100;
    panel.setPosition(place.x, place.y);
}

// Adds the entry to the top group; a panel that is brought back takes the place that it had.
void ViewManager::record(const Entry& entry, Mode mode)
{
    // A reopening refreshes the pointer of the first entry with this name in the last group, and
    // adds nothing when there is none.
    if (mode == Mode::Open) {
        if (m_returns.empty())
            m_returns.emplace_back();
        m_returns.back().push_back(entry);
    } else if (!m_returns.empty()) {
        for (Entry& known : m_returns.back()) {
            if (known.c == entry.c) {
                known.p = entry.p;
                return;
            }
        }
    }
}

// Leaves the screen that shows. Its entries stay, for the way back, unless one of the same slot replaces it.
void ViewManager::checkShow(std::string_view type, std::string_view c)
{
    if (m_returns.empty())
        return;
    Group& group = m_returns.back();
    Panels leaving;
    // Only a last entry of the slot that is being filled can be replaced; a pop-up on top of the
    // group stays in the history.
    if (Entry& last = group.back(); last.type == type) {
        const PanelTraits opened = traitsOf(c);
        if (opened.isStage) {
            // The extra count lets the entry survive one more step: checkClose lowers 1 to 0 and
            // keeps it, where an entry at 0 is dropped.
            ++last.count;
        } else if (!opened.keepsLast && !(opened.keepsStage && traitsOf(last.c).isStage)) {
            if (last.p)
                leaving.push_back(last.p);
            group.pop_back();
        }
    }
    for (Entry& entry : group) {
        // Every entry loses its pointer, but a node panel is not taken off: it stays in m_three
        // and on the layer.
        if (const auto panel = std::exchange(entry.p, nullptr); panel && entry.type != PanelBase::PANEL_NODE)
            leaving.push_back(panel);
    }
    // No group may be left empty, as other methods call back() on one without a test.
    if (group.empty())
        m_returns.pop_back();
    // The group is settled and its reference is not used again, so taking panels off may change
    // m_returns from here on.
    for (const auto& panel : leaving) {
        std::erase(*panelsOf(panel->type()), panel);
        takeOffHost(*panel);
    }
}

// Closing

void ViewManager::closePanel(std::string_view cl, const Callback<void()>& fun)
{
    if (cl != kBusy)
        m_isOpen = false;
    const String name(cl); // The caller's may go with its panel.
    // This takes the panel out of its list only; the reference held here keeps it alive until the
    // method ends.
    const auto panel = checkExisit(name, {}, true);
    if (!panel)
        return;
    const String type(panel->type());
    if (type == PanelBase::PANEL_TOP) {
        takeOffRoot(*panel);
        if (name == kResult)
            resultClosed();
    } else {
        const bool isScreenLike = traitsOf(name).isScreenLike;
        // Has to come before takeOffHost, which nulls the pointer that bringUp searches by.
        if (!isScreen(type) && !isScreenLike)
            bringUp(*panel);
        takeOffHost(*panel);
        if (isScreen(type)) {
            checkClose(Step::Back);
            inputRule(name);
        } else if (type == PanelBase::PANEL_NODE) {
            dropLast();
        } else {
            // A pop-up left the screen below in place, so at count 0 its entry is dropped and
            // nothing is reopened. A screen-like panel had cleared the display, so the earlier
            // panels must be brought back.
            checkClose(isScreenLike ? Step::Back : Step::Auto);
            if (!isScreenLike)
                inputRule(getLastPanel());
            fun();
        }
    }
    if (name != kBusy)
        announce(MainEvent::UPDATE_VIEW_OPENCLOSE, Value::record({ { "p", nullptr }, { "cl", name } }));
    // For PANEL_THREE it has already run above, before the announcement.
    if (type != PanelBase::PANEL_THREE)
        fun();
}

// The last entry is the one that a closing panel drops. A pop-up may close below a later one.
void ViewManager::bringUp(const PanelBase& panel)
{
    if (m_returns.empty())
        return;
    Group& group = m_returns.back();
    const auto own = std::ranges::find(group, &panel, [](const Entry& entry) { return entry.p.get(); });
    // With entries A, B and C and B closing, this gives A, C, B, and the drop that follows removes
    // B.
    if (own != group.end())
        std::rotate(own, own + 1, group.end());
}

// Removes a group together with its last entry, which keeps every group non-empty.
void ViewManager::dropLast()
{
    if (m_returns.empty())
        return;
    m_returns.back().pop_back();
    if (m_returns.back().empty())
        m_returns.pop_back();
}

// A last screen that doesn't outlive the battle, such as the formation, makes way for the one under it.
void ViewManager::resultClosed()
{
    if (m_returns.empty())
        return;
    Entry& last = m_returns.back().back();
    // A count of 1 makes checkClose arrive at 0 and keep the entry, so the screen itself is
    // reopened and not the one below.
    if (traitsOf(last.c).outlivesBattle)
        last.count = 1;
    checkClose(Step::Back);
}

void ViewManager::checkClose(Step step)
{
    if (m_returns.empty())
        return;
    if (step != Step::Again) {
        Entry& last = m_returns.back().back();
        // At count 0 the entry goes. From 1 it falls to 0, stays, and even Auto turns into a
        // reopening. From 2 it falls to 1, and Auto reopens nothing.
        if (last.count == 0)
            dropLast();
        else if (--last.count == 0)
            step = Step::Back;
    }
    if (step != Step::Auto)
        restore();
}

// Brings the panels of the top group back that showed together last.
void ViewManager::restore()
{
    if (m_returns.empty())
        return;
    const size_t top = m_returns.size() - 1;
    const Group& group = m_returns[top];
    size_t first = 0;
    bool isFound = false;
    // Searches from the end. The latest screen-like panel wins even if a screen lies above it;
    // otherwise the latest screen is the start. For screen A, screen B and pop-up C it starts at B
    // and brings back B and C. Without either kind the whole group comes back.
    for (size_t i = group.size(); i-- > 0;) {
        if (traitsOf(group[i].c).isScreenLike) {
            first = i;
            break;
        }
        if (!isFound && isScreen(group[i].type)) {
            first = i;
            isFound = true;
        }
    }
    // Panels that come back may open and close others.
    for (size_t i = first; top < m_returns.size() && i < m_returns[top].size(); ++i) {
        // A copy, because opening changes the entries and may move the groups in memory. For the
        // same reason the loop goes by index and checks both sizes again on each turn.
        const Entry entry = m_returns[top][i];
        // The recorded type is passed on, so a panel that was opened in another slot than its own
        // returns to that slot.
        open(entry.c, { .args = entry.args, .isIgore = entry.type }, Mode::Reopen);
    }
}

void ViewManager::closeAllPanel(bool b)
{
    for (Panels* const panels : { &m_ones, &m_twos, &m_three, &m_top }) {
        while (!panels->empty()) {
            // Taken from the list before it is removed from its layer, with a reference that keeps
            // it alive for the removal.
            const auto panel = panels->back();
            panels->pop_back();
            panels == &m_top ? takeOffRoot(*panel) : takeOffHost(*panel);
        }
    }
    closeAlertAll();
    // Without b the history stays: its entries have lost their panels but keep names and
    // arguments, so restore can still make them anew.
    if (!b)
        return;
    m_returns.clear();
    if (m_uiLayer)
        m_uiLayer->empty();
    announce(MainEvent::UPDATE_VIEW_OPENCLOSE);
    announce(MainEvent::UPDATE_INITHOME);
}

void ViewManager::clear()
{
    closeAllPanel();
    m_returns.clear();
}

// The caller has to take the panel out of its slot's list; this clears the history's pointers and
// the layer.
void ViewManager::takeOffHost(PanelBase& panel)
{
    forget(panel);
    if (m_uiLayer)
        m_uiLayer->removeChild(panel, Disposal::Dispose);
}

void ViewManager::takeOffRoot(PanelBase& panel)
{
    // Callers hold a reference of their own, since the one in m_top goes here.
    std::erase(m_top, &panel);
    // The tooltip is used again.
    if (m_loadLayer)
        m_loadLayer->removeChild(panel, panel.className() == kTooltip ? Disposal::Keep : Disposal::Dispose);
}

void ViewManager::forget(const PanelBase& panel)
{
    for (Group& group : m_returns)
        for (Entry& entry : group)
            if (entry.p == &panel)
                entry.p = nullptr;
}

// What is open

ViewManager::Panels* ViewManager::panelsOf(std::string_view type)
{
    // Any other slot, PANEL_NODE among them, shares m_three.
    return type == PanelBase::PANEL_ONE ? &m_ones
        : type == PanelBase::PANEL_TWO  ? &m_twos
        : type == PanelBase::PANEL_TOP  ? &m_top
                                        : &m_three;
}

// Searches the lists in a fixed order, and a match in a later list replaces an earlier one, so a
// top panel wins over a screen of the same name. With isRemove the panel leaves its list but not
// its layer.
Ref<PanelBase> ViewManager::checkExisit(std::string_view cl, std::string_view type, bool isRemove)
{
    Ref<PanelBase> found;
    Panels* home = nullptr;
    for (Panels* const panels : { &m_ones, &m_twos, &m_three, &m_top }) {
        if (!type.empty() && panels != panelsOf(type))
            continue;
        // Of several full screens the first counts, of the others the latest.
        const bool isLatest = panels == &m_three || panels == &m_top;
        Ref<PanelBase> match;
        for (const auto& panel : *panels)
            if (panel->className() == cl && (isLatest || !match))
                match = panel;
        if (match) {
            found = match;
            home = panels;
        }
    }
    if (isRemove && found)
        std::erase(*home, found);
    return found;
}

bool ViewManager::exisit(std::string_view cl) const
{
    const auto holds = [cl](const Panels& panels) {
        return std::any_of(
            panels.begin(), panels.end(), [cl](const auto& panel) { return panel->className() == cl; });
    };
    return holds(m_ones) || holds(m_twos) || holds(m_three) || holds(m_top);
}

String ViewManager::getLastPanel(bool isAll, bool isCheckFight) const
{
    if (m_returns.empty())
        return {};
    // Without a UI layer the result panel's name stands in, but only if there is a history at all.
    if (isCheckFight && !m_uiLayer)
        return String(kResult);
    // Only the last group is searched. Without isAll, pop-ups and nodes are passed over, and a
    // group with no screen gives an empty name.
    const Group& group = m_returns.back();
    for (auto entry = group.rbegin(); entry != group.rend(); ++entry)
        if (isAll || isScreen(entry->type))
            return entry->c;
    return {};
}

int ViewManager::getPanelOneTwoCount() const
{
    // Starts at -1, which is also the answer for an empty history; groups with two screens and one
    // screen give 2.
    int count = -1;
    for (const Group& group : m_returns)
        count += static_cast<int>(std::count_if(
            group.begin(), group.end(), [](const Entry& entry) { return isScreen(entry.type); }));
    return count;
}

bool ViewManager::getExisitOneOrTwo(std::string_view type, std::string_view c, bool isCheck) const
{
    // Several groups always count as a yes and none as a no. In a single group the last entry is
    // left out, and end() - 1 is valid because groups are never empty.
    if (m_returns.size() != 1)
        return !m_returns.empty();
    const Group& group = m_returns.front();
    return std::any_of(group.begin(), group.end() - 1,
        [&](const Entry& entry) { return entry.type == type && !(isCheck && entry.c == c); });
}

void ViewManager::setArgs(const String& key, const String& value, const Value& args)
{
    // Changes at most one entry in each group, the latest that matches. A panel on display is not
    // told; the new arguments count when it is next brought back.
    for (Group& group : m_returns) {
        const auto entry = std::find_if(group.rbegin(), group.rend(),
            [&](const Entry& known) { return known.args[key] == Value(value); });
        if (entry != group.rend())
            entry->args = args;
    }
}

// Native text inputs lie above everything, so they only show while a panel that has some is in front.

void ViewManager::hideInput(bool value) { TextInput::setAllVisible(value); }

void ViewManager::inputRule(std::string_view cl) { hideInput(traitsOf(cl).hasInputs); }

// Message boxes

void ViewManager::showAlert(
    const String& title, const String& content, const Value& btns, const Value& fun, bool isSys, int lineMax)
{
    closeAlertAll();
    Alert alert { nullptr, title, content, btns, fun, isSys };
    // System boxes go on the root layer, and so does every box while there is no UI layer.
    const auto layer = isSys || !m_uiLayer ? Ref<Container>(m_loadLayer.lock()) : m_uiLayer.lock();
    if (layer) {
        const auto box = make<C_Alert>();
        box->isSystem = isSys;
        layer->addChild(box);
        // Returning here leaves m_alerts empty, so a later closeAlert finds nothing and does not
        // run its callback.
        if (!box->show(title, content, btns, fun, "center", lineMax)) {
            // The shell shows the message; what is left of this box would only block touches.
            box->removeFromParent(Disposal::Dispose);
            return;
        }
        hideInput(false);
        showPages(false);
        EffectManager::instance().showPanel(*box);
        alert.box = box;
    }
    // Without a layer the message is still listed, with a null box, and closeAlert then calls back
    // at once.
    m_alerts.push_back(std::move(alert));
}

void ViewManager::closeAlert(const Callback<void()>& fun)
{
    if (m_alerts.empty())
        return;
    const auto box = m_alerts.front().box;
    // The alert leaves the list before the effect starts, so a second call meanwhile cannot close
    // the same box again.
    m_alerts.erase(m_alerts.begin());
    showPages(m_alerts.empty());
    if (!box) {
        fun();
        return;
    }
    EffectManager::instance().closePanel(*box, { box.get(), [this, box = box.get(), fun] {
                                                    box->removeFromParent(Disposal::Dispose);
                                                    fun();
                                                    // Read after the callback, which may have opened a
                                                    // panel or another box; inputs stay hidden while a
                                                    // box is listed.
                                                    const String last = getLastPanel();
                                                    const bool coversInputs
                                                        = last.empty() || traitsOf(last).coversInputs;
                                                    // Without a UI layer the last panel does not matter
                                                    // and the inputs come back.
                                                    if (m_alerts.empty() && (!m_uiLayer || !coversInputs))
                                                        hideInput(true);
                                                } });
}

void ViewManager::closeAlertAll()
{
    // The list is emptied first, so code that runs during the removal already sees no open box.
    for (const Alert& alert : std::exchange(m_alerts, {}))
        if (alert.box)
            alert.box->removeFromParent(Disposal::Dispose);
    showPages(true);
}
