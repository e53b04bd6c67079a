/*
 * Builds a panel's outer parts: the frame with plate, title and close button, the tab bar, and a
 * side node beside the panel. A frame method first fixes the logical size, then places its pieces
 * by m_width and m_height, so tabs and a side node come after it. Since the pivot is in the
 * middle, x and y name the panel's centre on the stage, while children are placed from its upper
 * left corner. Touches on the close button or message box and tab changes arrive as events, and
 * closing goes on through the ViewManager.
 */
#include "game/base/PanelBase.h"

#include "game/base/Shorthand.h"
#include "game/manager/CommandManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/display/Touch.h"

namespace {

constexpr double kNodeSeconds = 0.3;
constexpr Point kAlertSize { 450, 250 };
constexpr Rect kTabGrid { 40, 20, 40, 20 };
constexpr uint32_t kTitleColor = 0xFFFF00;

// From 100 on the number tells the frame, and the hundreds the plate under it.
constexpr int kDarkPlates = 100, kLightPlates = 200;

Ref<NineSlice> plate(const String& source, double w, double h, const Rect& grid = Tools::kDefaultGrid)
{
    auto result = Tools::getNineSliceImage(source, grid);
    result->setWidth(w);
    result->setHeight(h);
    return result;
}

// Empties the member before the part is removed and disposed of, so code that runs during the
// removal already finds null. A part that was never built is skipped, which lets clear() and the
// frame methods call this freely.
template <class T> void drop(Ref<T>& part)
{
    if (const Ref<T> gone = std::exchange(part, nullptr))
        gone->removeFromParent(Disposal::Dispose);
}

}

// m_height copies m_width, which works because the header declares m_width first. Both stay NaN
// until setSize(), and positions worked out from them before that would be NaN too.
PanelBase::PanelBase()
    : _gameModel(findModel<ModelGame>())
    , _guideModel(findModel<ModelGuide>())
    , m_width(std::numeric_limits<double>::quiet_NaN())
    , m_height(m_width)
{
}

PanelBase::~PanelBase() = default;

void PanelBase::clear()
{
    clearList(ListData::Keep); // It may be a model's own, or a table.
    drop(_node);
    drop(_close);
    drop(_mask);
    drop(_bg);
    drop(_title);
    drop(_tabBar);
    drop(_light);
    CommandManager::instance().unregister(*this);
}

// Frames

void PanelBase::setSize(double w, double h)
{
    // With the pivot in the middle, a panel 620 wide on a stage 640 wide gets x = 320, and
    // getOriginPoint() gives 320 - 310 = 10 for its left edge.
    m_width = w;
    m_height = h;
    setPivot(w / 2, h / 2);
    setPosition(_gameModel->stageWidth / 2, _gameModel->stageHeight / 2);
}

void PanelBase::initScreen(const String& bgSource, int color)
{
    const double w = _gameModel->stageWidth, h = _gameModel->stageHeight;
    setSize(w, h);
    _mask = make<Quad>(w, h, 0, 0);
    addChild(_mask);
    if (!bgSource.empty()) {
        _bg = Tools::getImage(bgSource);
        addChild(_bg);
    }
    if (color != kNoColor) {
        _bg = make<Quad>(w, h, static_cast<uint32_t>(color));
        addChild(_bg);
    }
}

void PanelBase::initPop(const PopFrame& frame)
{
    drop(_bg);
    drop(_close);
    drop(_title);
    // Kept for close_Click(), as the button may close another panel than the one it sits on.
    m_closes = frame.panelClass.empty() ? m_className : frame.panelClass;
    setSize(
        frame.w == -1 ? _gameModel->stageWidth : frame.w, frame.h == -1 ? _gameModel->centerHeight : frame.h);
    // A picture goes before bgType: with a grid it is stretched to the size asked for, without one
    // its own size replaces that size. Only then does the number count. The close button and title
    // are placed afterwards because they need the final size.
    if (!frame.source.empty() && frame.rect) {
        _bg = plate(frame.source, m_width, m_height, *frame.rect);
    } else if (!frame.source.empty()) {
        _bg = Tools::getImage(frame.source);
        setSize(_bg->width(), _bg->height());
    } else if (frame.bgType == -1) {
        // Even a frame without a plate gets a _bg, since the lines below and addCloseButton() use
        // it unasked.
        _bg = Tools::getQuad(static_cast<int>(m_width), static_cast<int>(m_height), 0, 0, 0, 0);
    } else if (frame.bgType >= kDarkPlates) {
        _bg = getSpecialBg(frame.bgType, m_width, m_height);
    } else {
        _bg = plate(numbered(Config::UI_BG_, frame.bgType), m_width, m_height);
    }
    // Just the frame with neither plate nor picture lets touches through; a picture takes them
    // even when bgType is -1.
    _bg->setTouchable(frame.bgType != -1 || !frame.source.empty());
    addChild(_bg);
    if (frame.isClose)
        addCloseButton(frame.closeType);
    if (!frame.title.empty()) {
        _title = getTitle(frame.title, frame.titleType, frame.addTitleWidth, kTitleColor, true);
        _title->setPosition(std::trunc(m_width / 2), 40);
        addChild(_title);
    }
}

void PanelBase::addCloseButton(int closeType)
{
    _close = Tools::getButton("", closeType == 0 ? "ui_bg_close_0000" : Config::UI_BG_BACK);
    // The width is read before the button is scaled, so the positions below count from its full
    // size. A cross 60 wide on a panel of 620 gets x = 620 - 60 + 18 = 578.
    const double w = _close->width();
    switch (closeType) {
    case 0:
        _close->setPosition(m_width - w + 18, -30);
        break;
    case 1:
        _close->setPosition(m_width - w, _bg->y() - _close->height());
        break;
    default:
        _close->setPosition(m_width - w, -30);
    }
    // The way back above the plate keeps its full size, because its y was worked out from the
    // unscaled height to make its lower edge meet the plate.
    if (closeType != 1)
        _close->setScale(0.9);
    _close->on("triggered", this, &PanelBase::close_Click);
    addChild(_close);
}

void PanelBase::initNode(double w, double h, int bgType)
{
    setSize(w, h);
    if (bgType == -1)
        return;
    // type() is read here and decides how dark the plate is, so a slot set later no longer changes
    // it.
    if (bgType >= kDarkPlates)
        _bg = getSpecialBg(bgType, w, h, 18, type());
    else
        _bg = plate(numbered(Config::UI_BG_, bgType), w, h);
    addChild(_bg);
}

void PanelBase::initAlert(FrameTap tap)
{
    setSize(kAlertSize.x, kAlertSize.y);
    _bg = plate("ui_bg_0002", m_width, m_height);
    _bg->setTouchable(true);
    if (tap == FrameTap::Closes)
        _bg->on(TouchEvent::kType, this, &PanelBase::alert_Click);
    addChild(_bg);
}

void PanelBase::resetClose()
{
    if (_close)
        addChild(_close);
}

void PanelBase::close_Click(Event&) { closePanel(m_closes); }

void PanelBase::alert_Click(Event& event)
{
    // Acts when a touch ends on the plate, and not when that touch was broken off.
    const auto touch = static_cast<TouchEvent&>(event).touch(*_bg, TouchPhase::Ended);
    if (touch && !touch->isBrokenOff)
        ViewManager::instance().closeAlert();
}

// Decoration

Ref<Container> PanelBase::getTitle(const String& title, int type, double addWidth, uint32_t color,
    bool isCenter, std::optional<Point> offsetText, int fontSize)
{
    const String source = Config::UI_BG_TITLE_ + numberToText(type);
    // Adds addWidth to the picture's natural width; the three slices take it up in the middle and
    // leave the ends as they are. Types that fall to the default below ignore addWidth.
    const auto stretched = [&](double first, double middle) -> Ref<Node> {
        auto result = Tools::getThreeSliceImage(source, first, middle);
        result->setWidth(result->width() + addWidth);
        return result;
    };
    Ref<Node> back;
    switch (type) {
    case 0:
    case 3:
        back = stretched(230, 50);
        break;
    case 1:
    case 4:
        back = stretched(110, 50);
        break;
    case 5:
        back = stretched(170, 50);
        break;
    case 6:
        back = stretched(70, 15);
        break;
    default:
        back = Tools::getImage(source);
    }
    // Cut to whole pixels, so a back 331 wide has its middle at 165. Text and pivot share this
    // point and stay aligned.
    const Point middle { std::trunc(back->width() / 2), std::trunc(back->height() / 2) };
    const auto result = make<Container>();
    result->addChild(back);
    if (!title.empty()) {
        const auto text = Tools::getTextField(title, -1, -1, fontSize, true, color);
        text->setFontBold(true);
        const Point offset = offsetText.value_or(Point {});
        text->setPosition(middle.x + offset.x, middle.y + offset.y);
        text->name = "textfield";
        result->addChild(text);
    }
    if (isCenter)
        result->setPivot(middle.x, middle.y);
    return result;
}

// 104 is frame 4 on the dark plate, 204 the same frame on the bright one. A number below 100 gives
// an empty container, not null.
Ref<Container> PanelBase::getSpecialBg(int bgType, double w, double h, double rad, std::string_view type)
{
    const auto result = make<Container>();
    if (bgType < kDarkPlates)
        return result;
    const int frame = bgType % 100;
    // Frames 1 and 2 bring their own corner radius and override the caller's; it matters for the
    // dark plate alone.
    if (frame == 1 || frame == 2)
        rad = frame == 1 ? 14 : 9;
    if (bgType < kLightPlates) {
        const auto dark = Tools::getRepeatBitmapTexture("", w - 2, h, rad);
        dark->setX(2);
        dark->setAlpha(type == PANEL_NODE ? 0.45 : 0.65);
        dark->setTouchable(true);
        result->addChild(dark);
    } else {
        const auto bright = plate("ui_bg_0017", w - 2, h);
        bright->setX(2);
        bright->setTouchable(true);
        result->addChild(bright);
        // The light takes its size from the container, which holds just the narrower plate so far,
        // and is therefore widened to the full w.
        setLight(*result)->setWidth(w);
    }
    const auto side = plate(numbered(Config::UI_BG_MASK_, frame), w, h);
    side->name = "side";
    result->addChild(side);
    return result;
}

Ref<Node> PanelBase::setLight(Container& display)
{
    // Measured before the light is added, so that the light's own size and offset do not count.
    const double w = display.width(), h = display.height();
    const auto light = Tools::getImage(Config::UI_BM_LIGHT, 0, -100);
    light->setWidth(w);
    light->setHeight(h);
    display.addChild(light);
    return light;
}

// Tabs

void PanelBase::setTabBar(double x, double y, const Value& titles, EventCallback onChane,
    EventCallback onComplete, double w, double h)
{
    drop(_tabBar);
    TabBarStyle style;
    if (w != -1)
        style.tabWidth = w;
    if (h != -1)
        style.tabHeight = h;
    // The factory holds a copy of style, since it can be called after this method has returned.
    _tabBar = make<TabBar>(style, [style](int) {
        const auto skin = [&](int number) {
            return plate(numbered(Config::UI_BG_TAB_, number), style.tabWidth, style.tabHeight, kTabGrid);
        };
        const auto tab = make<ToggleButton>(style.tabWidth, style.tabHeight);
        tab->setLook(ToggleButton::Look::Normal, skin(0));
        tab->setLook(ToggleButton::Look::Selected, skin(2));
        tab->setLook(ToggleButton::Look::Disabled, skin(1));
        // Also serves as the store of the normal skin: setTabBarEnableByIndex() overwrites the
        // Normal look and fetches it back from here.
        tab->setLook(ToggleButton::Look::SelectedDisabled, skin(0));
        return tab;
    });
    _tabBar->setPosition(x, y);
    m_tabChanged = std::move(onChane);
    _tabBar->on(TabBar::kChange, this, &PanelBase::tabChanged);
    if (onComplete)
        _tabBar->on(TabBar::kCreated, onComplete);
    addChild(_tabBar);
    // Labels come last, so that the listeners are in place for whatever the bar raises while it is
    // filled.
    _tabBar->setLabels(titles);
}

void PanelBase::tabChanged(Event& event)
{
    const int index = _tabBar->selectedIndex();
    if (!m_tabChanged || index == -1 || index == m_tabSelectIndex)
        return;
    // The callback may close this panel and clear _tabBar. The two references keep panel and bar
    // alive until the index is stored.
    const Ref<Node> self(this);
    const Ref<TabBar> bar = _tabBar;
    if (m_tabSelectIndex != -1) {
        SoundManager::instance().clickSound();
        m_tabChanged(event); // It may set the tab back, which is no change then.
    }
    // Reads the bar again because the callback may have moved it. Going from tab 0 to 2 with a
    // callback that sets 0 again raises a nested change, which returns early as 0 is still
    // remembered; then 0 is stored here.
    m_tabSelectIndex = bar->selectedIndex() == -1 ? index : bar->selectedIndex();
}

void PanelBase::selectFirstTab(int index)
{
    // Stored before the bar is told, so tabChanged() finds the same index and returns. Needs a tab
    // bar.
    m_tabSelectIndex = index;
    _tabBar->setSelectedIndex(index);
}

void PanelBase::setTabBarEnableByIndex(int index, bool isEnabled)
{
    using Look = ToggleButton::Look;
    if (const auto tab = _tabBar ? _tabBar->tabAt(index) : nullptr)
        tab->setLook(Look::Normal, tab->look(isEnabled ? Look::SelectedDisabled : Look::Disabled));
}

// Side node

void PanelBase::showNode(
    std::string_view cl, std::string_view direct, bool isEffect, std::optional<Point> self)
{
    // An earlier node goes at once, without effect. If the name yields no panel, _node stays null
    // and this panel does not move.
    drop(_node);
    _node = PanelRegistry::instance().create(cl);
    if (!_node)
        return;
    // At index 0 the node lies behind the panel's other children, and it starts from the middle,
    // hence it seems to slide out from under them.
    addChildAt(_node, 0);
    _node->setPosition(m_width / 2, m_height / 2);

    const double w = _node->width(), h = _node->height();
    // Half the stage height that panel and node leave over. With a stage of 1000, a panel of 500
    // and a node of 300 it is 100; "top" then puts the panel's centre at 100 + 250 = 350 and the
    // node's at 500 + 150 + 5 = 655 inside the panel, 5 below its edge.
    const double gap = (_gameModel->stageHeight - (m_height + h)) / 2;
    const Point offset = self.value_or(Point {});
    // The node is a child, so its target is in the panel's coordinates and the panel's in those of
    // the stage. The offset goes into the panel's target alone, and the node follows.
    const auto move = [&](const char* axis, double own, double node) {
        if (isEffect) {
            Tween::to(*this, kNodeSeconds, { { axis, own } }, { .easing = "easeOut" });
            Tween::to(*_node, kNodeSeconds, { { axis, node } }, { .easing = "easeOut" });
            return;
        }
        const auto set = *axis == 'x' ? &Node::setX : &Node::setY;
        (this->*set)(own);
        (_node.get()->*set)(node);
    };
    if (direct == "bottom")
        move("y", gap + h + m_height / 2 + 5 + offset.y, -(h / 2 + 5));
    else if (direct == "top")
        move("y", gap + m_height / 2 + offset.y, m_height + h / 2 + 5);
    else if (direct == "left")
        move("x", _gameModel->stageWidth / 2 - m_width / 2 - 5 + offset.x, m_width + w / 2 + 10);
}

void PanelBase::closeNode()
{
    // _node stays set while the effect runs; nodeClosed() releases it at the end.
    if (_node)
        EffectManager::instance().closePanel(*_node, { this, [this] { nodeClosed(); } });
}

void PanelBase::nodeClosed()
{
    drop(_node);
    // Both axes go back to the middle, as the direction was not remembered; this undoes the offset
    // as well.
    Tween::to(*this, kNodeSeconds,
        { { "x", _gameModel->stageWidth / 2 }, { "y", _gameModel->stageHeight / 2 } },
        { .easing = "easeOut" });
}
