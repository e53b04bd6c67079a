/*
 * Shows the chapters of the normal and elite campaign as markers on a map that scrolls sideways.
 * init() builds the map and the tabs and picks the first tab; selectTab() passes each choice on to
 * the command. updateMapSpr() rebuilds the markers for the mode in ModelPVE, then placeScroll()
 * brings the last one shown into view, places the clouds and sets how far onMapTouch() may drag.
 * ModelPVE also carries the farthest x reached and the flags for a new chapter and a running
 * scroll.
 */
#include "game/view/panel/pve/PanelPVE.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/manager/CommandManager.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/control/Sway.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/pve/CommandPVE.h"
#include "game/view/panel/pve/ItemBattle.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/ServerPVE.h"
#include "game/view/panel/pve/StageParts.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/particle/Particles.h"

using namespace StageParts;

namespace {

const bool isRegistered = registerPanel<PanelPVE>("PanelPVE");

constexpr int kNormalText = 20109, kEliteText = 20110, kEliteClosedText = 20341;

constexpr Point kTabs { 10, 15 }, kTabSize { 150, 60 };
constexpr double kTabGap = 10, kTabEnd = 40, kTabMiddle = 70;
constexpr Point kBack { 534, 12 };

constexpr double kTargetLeftOfMiddle = 50;
constexpr double kCloudAtStart = 30, kCloudOnTheWay = 100, kCloudLower = 30;
constexpr double kScrollSeconds = 0.2;
constexpr double kDragReach = 30;
constexpr double kEmberLift = 50;
constexpr Point kBurst { 40, 40 }; // From the marker.
// The burst starts a full second before the marker appears.
constexpr double kBurstSeconds = 0.3, kHiddenSeconds = 1.3;

// A coordinate that the effect's record lacks counts as 0.
Point ownOffset(const char* effect)
{
    const Value record = EffectManager::instance().getAttrs(effect);
    return { record["x"].toNumber(0), record["y"].toNumber(0) };
}

}

PanelPVE::PanelPVE(const Value& args)
    : m_pve(model<ModelPVE>())
{
    if (!args.isRecord())
        return;
    m_pve.pveFrom = args["pve_select_from"].toText();
    // init() chooses the tab by m_pre_select_type, so both fields are set together.
    m_pve.type = m_pve.m_pre_select_type = args["pve_select_type"].toInt();
}

void PanelPVE::init()
{
    // Has to come before a tab is selected, because selectTab() dispatches through command().
    CommandManager::instance().regsiter<CommandPVE, ServerPVE>(*this);
    Tutorial::advanceAny();
    startEliteGuideIfDue();

    initPop({ .w = _gameModel->stageWidth, .h = _gameModel->stageHeight, .bgType = -1, .closeType = 1 });
    // Added before the button and the tabs, which therefore lie above the map.
    addMap();
    placeBackButton(*this, kBack);
    setTabBar(kTabs.x, kTabs.y, Value::list({ msg(kNormalText), msg(kEliteText) }),
        { this, &PanelPVE::onTab }, {}, kTabSize.x, kTabSize.y);

    const bool isEliteOpen = userModel().isAdvancedBattleOpen();
    _tabBar->tabAt(ModelPVE::ADVANCED)->setLooksDisabled(!isEliteOpen);
    _tabBar->setVisible(isEliteOpen);
    // Selecting the elite tab reaches selectTab() through the bar's change event and onTab(). The
    // normal tab is dispatched directly, since onTab() ignores an index that m_tab already holds.
    if (m_pve.m_pre_select_type == ModelPVE::ADVANCED && isEliteOpen) {
        m_pve.m_map_mc = false;
        _tabBar->setSelectedIndex(ModelPVE::ADVANCED);
    } else {
        selectTab("init", ModelPVE::NORMAL);
    }
}

void PanelPVE::clear()
{
    Tools::clearDisplayObject(m_map);
    // The clouds hang below m_map. If kept, they would stop placeClouds() from making new ones for
    // the next map.
    m_clouds.clear();
    PanelBase::clear();
}

void PanelPVE::addMap()
{
    const auto land = Tools::getImage(Config::UI_BG_PVEMAP);
    // Lets drags that start on bare land reach the listener on m_map.
    land->setTouchable(true);
    // Centres the land; one taller than the stage gets a negative y and loses the same amount
    // above and below.
    land->setY((_gameModel->stageHeight - land->height()) / 2);
    m_mapWidth = land->width();
    m_map = make<Container>();
    m_map->name = "map";
    m_map->on(TouchEvent::kType, this, &PanelPVE::onMapTouch);
    addChild(m_map);
    m_map->addChild(land);
    m_titleLayer = make<Container>();
    // Sharing the land's y lets markers and effects use positions measured on the land.
    m_titleLayer->setY(land->y());
    m_map->addChild(m_titleLayer);
    Place::effectFrom(*m_titleLayer, Config::EFFECT_PVE_ALL);
    // Added after the map's effects and so above them; clouds join m_titleLayer later and cover
    // the markers.
    m_markers = make<Container>();
    m_titleLayer->addChild(m_markers);
}

// Tabs

void PanelPVE::setTabBar(double x, double y, const Value& titles, EventCallback onChane,
    EventCallback onComplete, double w, double h)
{
    Tools::clearDisplayObject(_tabBar);
    _tabBar = make<TabBar>(TabBarStyle { .tabWidth = w, .tabHeight = h, .gap = kTabGap }, [w, h](int index) {
        const auto skin = [](int number) {
            return Tools::getThreeSliceImage(numbered(Config::UI_BG_ADVANCED_, number), kTabEnd, kTabMiddle);
        };
        const auto tab = make<ToggleButton>(w, h);
        // Each tab owns two pictures, the unselected one first: tab 0 uses 0 and 1, tab 1 uses 2
        // and 3.
        const auto unselected = skin(2 * index);
        unselected->setBlend("normal|0.5,0.5,0.5");
        tab->setLook(ToggleButton::Look::Normal, unselected);
        tab->setLook(ToggleButton::Look::Selected, skin(2 * index + 1));
        return tab;
    });
    _tabBar->setPosition(x, y);
    _tabBar->setLabels(titles);
    // Taken before the listener is added, so onTab() has an index to compare with from its first
    // call.
    m_tab = _tabBar->selectedIndex();
    _tabBar->on(TabBar::kChange, onChane);
    if (onComplete)
        _tabBar->on(TabBar::kCreated, onComplete);
    addChild(_tabBar);
}

void PanelPVE::selectTab(const char* action, int index)
{
    m_tab = index;
    command()->viewDispatch(action, Value::record({ { "index", index } }));
}

void PanelPVE::onTab(Event&)
{
    const int index = _tabBar->selectedIndex();
    // Also ends the call caused by putting the selection back below, as m_tab has not changed by
    // then.
    if (index == m_tab)
        return;
    SoundManager::instance().clickSound();
    m_pve.isCombatFirst = true;
    if (index == ModelPVE::ADVANCED && !userModel().isAdvancedBattleOpen()) {
        toast(kEliteClosedText);
        _tabBar->setSelectedIndex(m_tab);
        return;
    }
    selectTab("change_tab", index);
    if (index == ModelPVE::ADVANCED)
        _guideModel->nextGuide();
}

// Markers

void PanelPVE::updateMapSpr(bool animate)
{
    m_markers->removeChildren(Disposal::Dispose);
    // The frontier chapter is shown in any case, others only if the level opens them and they are
    // finished in this mode.
    const Value frontier = m_pve.getUserBattleId(m_pve.type);
    double targetX = 0;
    for (const Value& chapter : m_pve.getBattleInfoFromCfg().items()) {
        const String id = chapter["battleId"].toText();
        const bool isFrontier = frontier["battle_ID"] == id;
        if (!isFrontier
            && !(m_pve.checkBattleIdIsOpenByLv(id) && m_pve.checkBattleIdIsFinished(id, m_pve.type)))
            continue;
        addMarker(chapter, isFrontier);
        // Ends as the x of the last chapter shown. With markers at 200, 500 and 900 the map
        // scrolls to 900.
        targetX = chapter["pos"][0].toNumber(0);
        // Only grows, also across the tabs, so the elite map can be dragged by what the normal one
        // has reached.
        m_pve.m_max_x = std::max(m_pve.m_max_x, numberToInt(targetX));
    }
    if (m_pve.checkBattleIdIsMaxAtAll(frontier["battle_ID"].toText()))
        m_pve.m_changeToMap = false;
    placeScroll(targetX, animate);
}

void PanelPVE::addMarker(const Value& chapter, bool isFrontier)
{
    const String id = chapter["battleId"].toText();
    const bool isOpen = m_pve.checkBattleIdIsOpenByLv(id), isElite = m_pve.type == ModelPVE::ADVANCED;
    chapter.set("type", m_pve.type);
    // An elite chapter also needs its normal counterpart finished; until then its marker is shown
    // but not enabled. Both fields must be set before setData() hands the chapter over.
    chapter.set("enable", isOpen && (!isElite || m_pve.checkBattleIdIsFinished(id, ModelPVE::NORMAL)));
    const auto marker = make<ItemBattle>();
    m_markers->addChild(marker);
    marker->setData(chapter);
    // Depends on the level alone, so a marker that is not enabled can have embers too.
    if (isElite && isOpen)
        addEmbers(m_pve.getBattleCfgPosByBattleId(id), isFrontier);
    if (isFrontier && m_pve.m_changeToMap)
        unveil(*marker);
}

void PanelPVE::addEmbers(Point place, bool isFrontier)
{
    const char* const id = isFrontier ? Config::EFFECT_PVE_ADVANCED1 : Config::EFFECT_PVE_ADVANCED;
    const Point offset = ownOffset(id);
    const auto embers
        = refCast<Particles>(Place::effect(*m_markers, id, { place.x + offset.x, place.y + offset.y }));
    // The cast gives null for an effect that is not a particle system. The negative lift moves the
    // emitter upwards.
    if (embers && isFrontier)
        sway(*embers, "emitterY", -kEmberLift);
}

// The chapter has just opened.
void PanelPVE::unveil(ItemBattle& marker)
{
    // Cleared at once, so that the next updateMapSpr() shows the marker without delay.
    m_pve.m_changeToMap = m_pve.m_playStarMc = false;
    marker.setVisible(false);
    const Point place { marker.x() + kBurst.x, marker.y() + kBurst.y };
    // Both calls are owned by the marker, because updateMapSpr() can dispose of it before they are
    // due.
    delayedCall(kBurstSeconds,
        [this, place] { Place::effect(*m_titleLayer, Config::EFFECT_PVE_NEWBATTLE, place); },
        { .owner = &marker });
    delayedCall(kHiddenSeconds, [&marker] { marker.setVisible(true); }, { .owner = &marker });
}

// Scrolling

void PanelPVE::placeScroll(double targetX, bool animate)
{
    const double half = _gameModel->stageWidth / 2, end = m_mapWidth - _gameModel->stageWidth;
    const bool isAtStart = targetX <= half, isAtEnd = targetX >= m_mapWidth - half;
    // On a 960 wide stage and a 2400 wide map, half is 480 and end 1440. A target at 300 leaves
    // the map at 0; one at 1000 scrolls by 50 + 1000 - 480 = 570 and so appears at 430, 50 left of
    // the middle.
    const double scroll = isAtStart ? 0 : std::min(kTargetLeftOfMiddle + targetX - half, end);
    removeTweensOf(*m_map);
    if (animate)
        Tween::to(*m_map, kScrollSeconds, { { "x", -scroll } });
    else
        m_map->setX(-scroll);

    const double maxX = m_pve.m_max_x;
    // No clouds once the target or the farthest chapter lies in the last half screen. Otherwise
    // they stand beyond what is reached: in the example above a farthest x of 1000 puts them at
    // 1100, and one of 300 at 480 + 30 = 510.
    if (isAtEnd || maxX > m_mapWidth - half)
        placeClouds({});
    else
        placeClouds((maxX < half ? scroll + half : maxX) + (isAtStart ? kCloudAtStart : kCloudOnTheWay));
    // Never negative, because std::clamp() in onMapTouch() needs its lower bound, -m_dragLimit, to
    // be at most 0. If m_current_x equals maxX, the limit is the present scroll.
    m_dragLimit = maxX < half ? 0 : std::max(0.0, std::min(end, scroll + maxX - m_pve.m_current_x));
}

void PanelPVE::placeClouds(std::optional<double> x)
{
    // Made when first needed and afterwards only moved, shown or hidden. An effect that gives null
    // is left out.
    if (x && m_clouds.empty())
        for (const char* id : { Config::EFFECT_PVE_CLOUD1, Config::EFFECT_PVE_CLOUD2 })
            if (const auto cloud = Place::effect(*m_titleLayer, id, {}))
                m_clouds.push_back(cloud);
    for (const auto& cloud : m_clouds) {
        cloud->setVisible(x.has_value());
        cloud->setPosition(x.value_or(0), _gameModel->stageHeight / 2 + kCloudLower);
    }
}

void PanelPVE::onMapTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_map);
    if (!touch)
        return;
    if (touch->phase == TouchPhase::Moved) {
        const double step = touch->global.x - touch->previousGlobal.x;
        // Adds signed steps, so 20 to the right and 20 back make 0. Only a net way of 30 counts as
        // scrolling, and the flag then stays set until the touch ends or a new one begins.
        m_dragged += step;
        m_pve.m_scrollIsScrolling |= std::abs(m_dragged) >= kDragReach;
        // With a limit of 570, a map at -560 dragged by -30 stops at -570.
        m_map->setX(std::clamp(m_map->x() + step, -m_dragLimit, 0.0));
    } else if (touch->phase == TouchPhase::Began || touch->phase == TouchPhase::Ended) {
        m_dragged = 0;
        m_pve.m_scrollIsScrolling = false; // A marker has heard of the end before the map.
    }
}
