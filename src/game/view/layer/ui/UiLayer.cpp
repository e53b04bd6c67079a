/*
 * Stacks the city, its menu and the panels over it in one list of children, whose order is what
 * the player sees. addChild sorts a newcomer by its type into city part, screen, pop-up or
 * top-most panel, and removeChild undoes what that type caused. A screen replaces the city's top
 * and center and puts a backdrop below itself; a pop-up keeps what is below it and dims it with
 * the single mask. Both ways end by telling the menu its state. init and clear must come in pairs,
 * since they register and unregister the layer and its listeners.
 */
#include "game/view/layer/ui/UiLayer.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/ui/BottomMenu.h"
#include "platform/display/Quad.h"
#include "platform/display/Touch.h"

namespace {

constexpr double kMaskAlpha = 0.65;
constexpr double kHomeScale = 0.88;
constexpr int kHomeFunction = 110, kMenuFunction = 108;

// Goes by class name, because these parts must skip the handling of screens and pop-ups: adding
// one of them must not remove the city.
bool isCityPart(const PanelBase& panel)
{
    const String& name = panel.className();
    return name == "PanelTop" || name == "PanelCenter" || name == "PanelBottom" || name == "PanelMask";
}

bool isScreen(const PanelBase& panel)
{
    return panel.type() == PanelBase::PANEL_ONE || panel.type() == PanelBase::PANEL_TWO;
}

bool isPop(const PanelBase& panel)
{
    return panel.type() == PanelBase::PANEL_THREE || panel.type() == PanelBase::PANEL_NODE;
}

// Top-most panels go onto the root; of those only message boxes come here.
bool isAlert(const PanelBase& panel) { return panel.type() == PanelBase::PANEL_TOP; }

ViewManager& views() { return ViewManager::instance(); }

}

UiLayer::UiLayer()
    : m_user(findModel<ModelUser>())
{
}

UiLayer::~UiLayer() = default;

void UiLayer::init()
{
    // Comes first, since the steps below already ask the views for their state.
    views().registerLayers(this, nullptr);
    _mask = make<Quad>(_gameModel->stageWidth, _gameModel->stageHeight, 0, kMaskAlpha);
    toBottom(_mask);
    if (m_user->getUnlock(kHomeFunction))
        addHome();
    _maskPanel = PanelRegistry::instance().create("PanelMask");
    _maskPanel->setVisible(false);
    toBottom(_maskPanel);
    // With a screen still open the city stays away; screenRemoved brings it back.
    if (views().getPanelOneTwoCount() <= 0)
        setMain(true);
    if (m_user->getUnlock(kMenuFunction))
        addBottomMenu();
    if (_bottomPanel) // After a battle the next screen that opens or closes shows it.
        _bottomPanel->setVisible(_gameModel->isFirstGame);
    _gameModel->isFirstGame = false;
    tellMenu(false);
    _mask->on(TouchEvent::kType, this, &UiLayer::maskTouched);
    DispatchManager::instance().registerListener(MainEvent::UPDATE_BOTTOM_CLICK, this, &UiLayer::menuClicked);
    DispatchManager::instance().registerListener(
        MainEvent::UPDATE_VIEW_OPENCLOSE, this, &UiLayer::viewsChanged);
    // Last, because a tutorial that starts here may need the menu and the buttons made above.
    model<ModelGuide>().cityReached();
}

void UiLayer::addHome()
{
    _home = Tools::getButton("", "ui_bg_menu_0002");
    // The height is read before the scale is set: at a stage height of 960 and a button height of
    // 100, y is 865.
    _home->setPosition(5, _gameModel->stageHeight - _home->height() + 5);
    _home->setScale(kHomeScale);
    _home->setVisible(false);
    _home->on("triggered", { this, [](Event&) { views().closeAllPanel(true); } });
    toBottom(_home);
}

void UiLayer::addBottomMenu()
{
    _bottomPanel = refCast<BottomMenu>(PanelRegistry::instance().create("PanelBottom"));
    _bottomPanel->setY(_gameModel->stageHeight - _gameModel->bottomHeight);
    addChild(_bottomPanel);
    // An unfolded menu is announced only while no pop-up covers it.
    if (_bottomPanel->isShow() && isFreeOfPops())
        announce(MainEvent::UPDATE_BOTTOM_BA);
}

void UiLayer::clear()
{
    // The listeners go first, so that closing the panels can't call back into a layer that is
    // being taken down.
    DispatchManager::instance().unregisterListener(
        MainEvent::UPDATE_BOTTOM_CLICK, this, &UiLayer::menuClicked);
    DispatchManager::instance().unregisterListener(
        MainEvent::UPDATE_VIEW_OPENCLOSE, this, &UiLayer::viewsChanged);
    _gameModel->isUiLayerClear = true;
    // Keeps removeChild from rebuilding the city or moving the mask for each panel that goes.
    m_isClearing = true;
    views().closeAllPanel();
    removeChildren(Disposal::Dispose);
    m_isClearing = false;
    _mask = nullptr;
    _home = nullptr;
    _maskPanel = _topPanel = _centerPanel = nullptr;
    _bottomPanel = nullptr;
    // Must follow closeAllPanel, which still works on this layer.
    views().unregister();
}

// City

void UiLayer::setMain(bool isOn)
{
    // Safe to repeat in either direction: turning off skips parts that are null, and turning on
    // makes just the missing ones. Each pointer is emptied before its panel is removed, so
    // removeChild doesn't run while it still points there.
    if (!isOn) {
        for (const auto part : { &_topPanel, &_centerPanel })
            if (const auto panel = std::exchange(*part, nullptr))
                panel->removeFromParent(Disposal::Dispose);
        return;
    }
    if (!_topPanel)
        _topPanel = PanelRegistry::instance().create("PanelTop");
    if (!_centerPanel) {
        _centerPanel = PanelRegistry::instance().create("PanelCenter");
        _centerPanel->setY(_gameModel->topHeight);
        addChild(_centerPanel);
    }
    // Added even if it exists already, to lift it above the center panel.
    addChild(_topPanel);
    showHome(false);
}

void UiLayer::empty()
{
    setMain(true);
    if (!_bottomPanel)
        return;
    _bottomPanel->setVisible(true);
    toTop(_bottomPanel);
    tellMenu(false);
}

// Goes through addChild, which hides the home button; whoever wants the button must show it
// afterwards.
void UiLayer::showBottomMenu()
{
    if (!_bottomPanel)
        return;
    _bottomPanel->setVisible(true);
    addChild(_bottomPanel);
    _bottomPanel->showEffect(BottomMenu::kFold, true);
}

void UiLayer::showHome(bool isShown)
{
    if (_home)
        _home->setVisible(isShown);
}

void UiLayer::toBottom(const Ref<Node>& child)
{
    if (child)
        addChildAt(child, 0);
}

// The dot is passed on only while the menu is folded but visible, when its entries can't show
// their own.
bool UiLayer::getMenuTag() const
{
    return _bottomPanel && _bottomPanel->isTag() && _bottomPanel->visible() && !_bottomPanel->isShow();
}

C_Button* UiLayer::getMenu() const { return _bottomPanel ? _bottomPanel->menu() : nullptr; }

bool UiLayer::isFreeOfPops() const { return views().getThreeLength() == 0 && !views().checkMenu(); }

void UiLayer::tellMenu(bool isAdd)
{
    announce(MainEvent::UPDATE_INIT_MENU, Value::record({ { "tag", getMenuTag() }, { "isAdd", isAdd } }));
}

// Adding

void UiLayer::addChild(Ref<Node> child)
{
    const auto panel = refCast<PanelBase>(child);
    // Buttons and city parts go on top without touching the mask or the backdrop, and tell the
    // menu nothing.
    if (dynamic_cast<C_Button*>(child.get()) || (panel && isCityPart(*panel))) {
        showHome(false);
        toTop(child);
        return;
    }
    if (!panel) {
        toBottom(child);
        return;
    }
    if (isScreen(*panel)) {
        addScreen(*panel);
    } else if (isPop(*panel)) {
        addPop(*panel);
    } else {
        // The remaining types lie on top undimmed, so the mask is sent below everything. An alert
        // leaves the mask where it is, for the pop-up it may cover.
        if (!isAlert(*panel))
            toBottom(_mask);
        toTop(panel);
    }
    // Keeps the home button within reach above screens, but under pop-ups of type three and
    // top-most panels.
    if (_home && panel->type() != PANEL_THREE && panel->type() != PANEL_TOP)
        toTop(_home);
    tellMenu(true);
}

void UiLayer::addScreen(PanelBase& panel)
{
    setMain(false);
    if (_maskPanel) {
        // The backdrop goes up before the panel, so that it ends directly below it and above what
        // was there.
        _maskPanel->setVisible(true);
        toTop(_maskPanel);
    }
    toTop(&panel);
    const PanelTraits traits = traitsOf(panel);
    if (traits.hidesMenu) {
        if (_bottomPanel)
            _bottomPanel->setVisible(false);
    } else if (!views().getExisitOneOrTwo(panel.type(), panel.className(), true)) {
        showBottomMenu();
    }
    // Must stay last: setMain and showBottomMenu both affect the home button, and adding the menu
    // hides it.
    showHome(!traits.hidesHome);
}

void UiLayer::addPop(PanelBase& panel)
{
    // A screen-like pop-up takes the city away as a screen does, but gets the mask instead of the
    // backdrop.
    if (traitsOf(panel).isScreenLike)
        setMain(false);
    toTop(_mask);
    toTop(&panel);
}

// Removing

void UiLayer::removeChild(Node& child, Disposal disposal)
{
    // The reference keeps the child alive, since its type is still needed after the removal may
    // have disposed of it. The parent is read beforehand for the same reason: afterwards it would
    // no longer be this layer.
    const Ref<Node> held(&child);
    const auto panel = refCast<PanelBase>(held);
    const bool isPart = !panel || isCityPart(*panel) || isAlert(*panel);
    const bool isHeld = child.parent() == this;
    HostLayer::removeChild(child, disposal);
    if (m_isClearing)
        return;
    if (isHeld && !isPart) {
        if (isScreen(*panel)) {
            screenRemoved(*panel);
        } else if (isPop(*panel)) {
            // With one child left there is nothing to put the mask between, and the menu isn't
            // told either.
            if (childCount() == 1)
                return;
            popRemoved();
        } else {
            toBottom(_mask);
        }
    }
    tellMenu(false);
}

// Three outcomes: while isOpen() holds, city and menu stay hidden; with no screen left, the city
// returns; otherwise only the backdrop goes.
void UiLayer::screenRemoved(PanelBase& panel)
{
    if (_maskPanel)
        _maskPanel->setVisible(false);
    if (views().isOpen()) {
        setMain(false);
        if (_bottomPanel) {
            _bottomPanel->setVisible(false);
            if (panel.type() == PANEL_TWO)
                _bottomPanel->showEffect(BottomMenu::kFold, true);
        }
    } else if (views().getPanelOneTwoCount() == 0) {
        setMain(true);
        if (!views().getExisitOneOrTwo(panel.type(), panel.className(), true))
            showBottomMenu();
    }
}

void UiLayer::popRemoved()
{
    // The mask dims what lies under the topmost pop-up.
    int index = childCount() - 1;
    const auto isPassedOver = [this](Node* node) {
        const auto panel = dynamic_cast<PanelBase*>(node);
        return node == _home.get() || node == _mask.get()
            || (panel && isAlert(*panel)); // That dims by itself.
    };
    // Looks from the top for the first child that matters to the mask. Stopping at 0 keeps the
    // index valid.
    while (index > 0 && isPassedOver(childAt(index)))
        --index;
    const auto top = dynamic_cast<PanelBase*>(childAt(index));
    if (top && !isCityPart(*top) && !isScreen(*top)) {
        // First to the top, so that the mask doesn't count below the pop-up when its index is
        // read. City, mask, pop-up becomes city, pop-up, mask; the pop-up now has index 1, and
        // inserting there gives city, mask, pop-up.
        toTop(_mask);
        addChildAt(_mask, childIndex(*top));
    } else {
        toBottom(_mask);
    }
    m_hasPopGone = true;
    if (_bottomPanel && !_bottomPanel->isShow() && isFreeOfPops() && !_gameModel->isUiLayerClear)
        announce(MainEvent::UPDATE_BOTTOM_BA);
}

// A pop-up that closes is on the way back until here, and whoever hears of the free menu asks for that.
void UiLayer::viewsChanged(const Value&)
{
    // The flag is cleared first, whether or not the other conditions hold, so one closed pop-up
    // causes at most one announcement.
    if (std::exchange(m_hasPopGone, false) && _bottomPanel && _bottomPanel->isShow() && isFreeOfPops()
        && !views().isOpen())
        announce(MainEvent::UPDATE_BOTTOM_EX);
}

// Input

void UiLayer::maskTouched(Event& event)
{
    // A tap counts when the finger lifts; a touch that was broken off closes nothing.
    const auto touch = static_cast<TouchEvent&>(event).touch(*_mask, TouchPhase::Ended);
    if (!touch || touch->isBrokenOff)
        return;
    Node* top = childAt(childCount() - 1);
    // The home button may lie over the panel. The mask is a child too, so there is one below it to
    // look at.
    if (top == _home.get())
        top = childAt(childCount() - 2);
    const auto panel = dynamic_cast<PanelBase*>(top);
    // A panel with _close set does not react to taps on the mask.
    if (panel && !panel->_close)
        views().closePanel(panel->className());
}

void UiLayer::menuClicked(const Value& data)
{
    // Back only over a screen whose traits allow the button, and only when the message carries no
    // tag.
    showHome(
        views().checkScene() && !data["tag"].toBool() && !traitsOf(views().getLastPanel(false)).hidesHome);
}
