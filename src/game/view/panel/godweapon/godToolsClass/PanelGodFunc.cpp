/*
 * Frames the five artifact tabs and holds what they share: background, tab bar, stone count,
 * mascot and dots. tabsReady() picks the first tab and tabChosen() checks later ones; both lead to
 * showTab(), which disposes of the old tab, adjusts the shared parts and makes the new tab in
 * m_content. Bus events bring tab changes, stone counts and dots from elsewhere. playGetMc() lays
 * a reveal over everything, and revealEnded() resumes the summoning tab and the tutorial.
 */
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/TouchArea.h"
#include "game/view/panel/godtask/PanelGodTask.h"
#include "game/view/panel/godweapon/CommandGodMain.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ModelGodTask.h"
#include "game/view/panel/godweapon/ServerGodMain.h"
#include "game/view/panel/godweapon/godPanelClass/PanelGodBag.h"
#include "game/view/panel/godweapon/godPanelClass/PanelGodCast.h"
#include "game/view/panel/godweapon/godPanelClass/PanelGodGet.h"
#include "game/view/panel/godweapon/godPanelClass/PanelGodStar.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"
#include "game/view/panel/godweapon/godToolsClass/GodReveal.h"

using namespace GodParts;

namespace {

const bool isRegistered = registerPanel<PanelGodFunc>("PanelGodFunc");

constexpr int kFrame = 101;
constexpr double kCloseAbove = 35;
constexpr Rect kTab { 30, -43, 100, 50 };
constexpr Point kDot { 92, 8 }; // In its tab.
constexpr Point kBagGoal { kTab.x + 375, kTab.y + 5 };
constexpr Point kStoneLine { 30, 40 };
constexpr double kStoneHeight = 42, kStoneMargin = 18, kStoneGap = 10, kPlateEnd = 22;
constexpr Rect kLinkText { 0, 0, 100, kStoneHeight }, kLinkArea { -10, -9, 130, 60 };
constexpr Rect kMascotArea { -120, -300, 240, 300 };
constexpr double kMascotScale = 1.9;
constexpr int kFirstTabText = 22102, kTabCount = 5, kLinkMessage = 22107, kNoArtifact = 22017,
              kGained = 35157;
constexpr const char *kBagDot = "godbagtag", *kQuestDot = "godTasktag";

}

void PanelGodFunc::init()
{
    CommandManager::instance().regsiter<CommandGodMain, ServerGodMain>(*this);
    m_listeners.add(MainEvent::GOD_CHANGE_TABBAR, { this, &PanelGodFunc::changeTab });
    m_listeners.add(MainEvent::GOD_UPDATA_TABBAR_STATUS, { this, &PanelGodFunc::enableTabs });
    m_listeners.add(MainEvent::GOD_BAG_SHOWTAG, { this, &PanelGodFunc::showBagDot });
    m_listeners.add(MainEvent::GOD_UPDATE_STONE, { this, &PanelGodFunc::updateStones });
    m_listeners.add(MainEvent::GOD_TASK_SHOWTAG, { this, &PanelGodFunc::showQuestDot });

    addBackground();
    const Value titles = Value::list();
    // The titles are consecutive messages, 22102 to 22106, in the order of the tab indices.
    for (int tab = 0; tab < kTabCount; ++tab)
        titles.push(msg(kFirstTabText + tab));
    // tabsReady() leads to showTab(), which uses the content group, stone line and link made
    // further down, so it must not run before init() has made them.
    setTabBar(kTab.x, kTab.y, titles, { this, &PanelGodFunc::tabChosen }, { this, &PanelGodFunc::tabsReady },
        kTab.width, kTab.height);
    // Added before the stone line and the mascot, so both are drawn over whatever tab it holds.
    m_content = Place::group(*this);
    showDot(kBagDot, ModelGodMain::kBagTab, model<ModelGodMain>().showBag_tag);
    addStoneLine();
    addMascot();
    resetClose();
    command()->viewDispatch(String(MainEvent::GOD_GET_NEW_INFO), Value::record());
}

void PanelGodFunc::clear()
{
    m_listeners.clear();
    // The model may be gone by now, hence the lookup that can fail. Clearing the flag keeps a
    // panel closed in mid-reveal from leaving the model marked as playing.
    if (const auto artifacts = findModel<ModelGodMain>())
        artifacts->playingGet_mc = false;
    PanelBase::clear();
}

void PanelGodFunc::addBackground()
{
    initPop({ .w = kHall.x, .h = kHall.y, .bgType = kFrame });
    _close->setY(_close->y() - kCloseAbove);
    const auto picture = Place::picture(*this, Config::UI_BM_GODBG, { kHall.x / 2, kHall.y / 2 });
    // The bounds are taken in this panel's coordinates, which the glow group at the origin shares,
    // so the clip keeps the effect within the background picture.
    const Rect box = picture->bounds(this);
    m_glow = Place::group(*this);
    m_glow->setClip(make<ClipRect>(box.x, box.y, box.width, box.height));
    effect(*m_glow, Config::EFFECT_GODSGET_BOTTOM);
}

// The stone line

void PanelGodFunc::addStoneLine()
{
    m_stoneLine = Place::group(*this, kStoneLine);
    m_stonePlate = Tools::getThreeSliceImage(Config::UI_BG_GOD_LINE, kPlateEnd, 100);
    m_stoneLine->addChild(m_stonePlate);
    m_counter = Place::group(*m_stoneLine);
    m_link = Place::group(*m_stoneLine);
    const auto label = Place::label(*m_link, msg(kLinkMessage), kLinkText, { .size = 20, .color = kGold });
    label->setUnderline(true);
    label->setItalic(true);
    placeTouchArea(*m_link, kLinkArea, [] { GodTab::goTo(ModelGodMain::kQuestTab); }, { .endsOn = this })
        ->name
        = "god_link";
}

void PanelGodFunc::showLine(bool isShown)
{
    m_link->setVisible(isShown);
    // The plate ends where the link begins, or after the link's text when it shows: with the link
    // at 130 it is 130 or 230 wide. It reads the link's x, so updateStones() moves the link before
    // calling this.
    m_stonePlate->setWidth(m_link->x() + (isShown ? kLinkText.width : 0));
}

void PanelGodFunc::resetStoneTxtNum()
{
    // A hidden line is left as it is. showTab() calls this on each change of tab, so the count is
    // fresh when the line shows again.
    if (m_stoneLine->visible())
        updateStones({});
}

// The number comes from the model; the data only says whether to pulse. An empty value therefore
// redraws the count without the animation.
void PanelGodFunc::updateStones(const Value& data)
{
    m_counter->removeChildren(Disposal::Dispose);
    PlacedLine count(*m_counter, {});
    count.text(numberToText(model<ModelGodMain>().getStoneNumGet()), { .size = 20 }).centre();
    // The count sits on its own middle so that the pulse grows evenly to both sides. For a width
    // of 50 it stands at 18 + 25 = 43, and the icon follows at 18 + 50 + 10 = 78.
    count.node()->setPosition(kStoneMargin + std::round(count.width() / 2), kStoneHeight / 2);
    count.node()->name = "god_stones";
    PlacedLine icon(*m_counter, { kStoneMargin + count.width() + kStoneGap, kStoneHeight / 2 });
    icon.icon(kStoneIcon, 0.85);
    m_link->setX(icon.node()->x() + icon.width() + kStoneGap);
    // Passes the present state back in, only to fit the plate to the link's new x.
    showLine(m_link->visible());
    if (data["playMc"] == 1) {
        Tween::to(*count.node(), 0.2, { { "scaleX", 1.5 }, { "scaleY", 1.5 } },
            { .repeatCount = 4, .reverses = true });
    }
}

// The mascot

void PanelGodFunc::addMascot()
{
    m_mascot = Place::group(*this);
    m_mascot->setVisible(false); // Until a tab gives it a place.
    effect(*m_mascot, Config::EFFECT_GODSGET_TOP);
    m_figure = Tools::getWarrior("W995");
    m_mascot->addChild(m_figure);
    m_figure->setScale(kMascotScale);
    m_figure->setTouchable(false);
    // The figure takes no touches, so this fixed box does: 120 to each side of the mascot's origin
    // and 300 upwards, whatever pose is playing.
    placeTouchArea(*m_mascot, kMascotArea, { this, &PanelGodFunc::mascotTapped }, { .endsOn = this })->name
        = "god_mascot";
}

void PanelGodFunc::mascotTapped()
{
    playMc("a20");
    effect(*this, Config::SOUND_GODTOUCH, { m_mascot->x(), m_mascot->y() });
}

void PanelGodFunc::playMc(const String& action) { m_figure->play(action); }

void PanelGodFunc::playMc2() { effect(*m_mascot, Config::EFFECT_GODHAVE0); }

void PanelGodFunc::resetAvtPos(double x, double y)
{
    m_mascot->setPosition(x, y);
    showAvt(true);
}

// Tabs

void PanelGodFunc::tabsReady(Event&)
{
    const ModelGodMain& artifacts = model<ModelGodMain>();
    int index = _tabBar->selectedIndex();
    if (artifacts.select_from == ModelGodMain::kFromHero)
        index = artifacts.tabbar_selectIndex;
    else if (artifacts.select_from == ModelGodMain::kFromSummoning)
        index = artifacts.tableIndex;

    if (!artifacts.checkStarAndCastIsOpen()) {
        showTabsEnabled(false);
        index = ModelGodMain::kSummonTab;
    }
    // Setting the index that is already selected is no change for the bar to report, so that case
    // shows the tab directly. Otherwise tabChosen() takes over.
    if (index == _tabBar->selectedIndex())
        showTab(index);
    else
        _tabBar->setSelectedIndex(index);
}

void PanelGodFunc::changeTab(const Value& data) { _tabBar->setSelectedIndex(data["index"].toInt()); }

void PanelGodFunc::tabChosen(Event&)
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    const int index = _tabBar->selectedIndex();
    resetAvt();
    if (index != ModelGodMain::kSummonTab) {
        if (!artifacts.checkStarAndCastIsOpen()) {
            // showTab() has not run for the refused tab, so tableIndex still names the one on
            // screen and the bar goes back to it.
            _tabBar->setSelectedIndex(artifacts.tableIndex);
            toast(kNoArtifact);
            return;
        }
        // Leaving the summoning tab ends its playing state, so the flag cannot outlast the tab.
        artifacts.playingGet_mc = false;
    }
    showTab(index);
}

void PanelGodFunc::showTab(int index)
{
    m_content->removeChildren(Disposal::Dispose);
    // Stored before makeTab(), so a tab that reads the model while it is being made finds its own
    // index there.
    model<ModelGodMain>().tableIndex = index;
    m_glow->setVisible(index == ModelGodMain::kSummonTab);
    showStone(index <= ModelGodMain::kRecastTab);
    showLine(index != ModelGodMain::kRecastTab);
    resetStoneTxtNum();
    if (index == ModelGodMain::kBagTab)
        showBagDot({});
    if (index == ModelGodMain::kQuestTab)
        showAvt(false);
    // Kept besides being a child, because unlockTab() and revealEnded() reach the current tab
    // through it.
    m_tab = makeTab(index);
    m_content->addChild(m_tab);
}

Ref<Component> PanelGodFunc::makeTab(int index)
{
    switch (index) {
    case ModelGodMain::kStarTab:
        return make<PanelGodStar>(*this);
    case ModelGodMain::kRecastTab:
        return make<PanelGodCast>(*this);
    case ModelGodMain::kBagTab:
        return make<PanelGodBag>(*this);
    case ModelGodMain::kQuestTab:
        return make<PanelGodTask>();
    // The summoning tab has no case of its own, so an unexpected index ends up there too.
    default:
        return make<PanelGodGet>(*this);
    }
}

void PanelGodFunc::unlockTab()
{
    model<ModelGodMain>().playingGet_mc = false;
    // The cast gives null for a tab that is not a GodTab, and then only the flag changes.
    if (const auto tab = refCast<GodTab>(m_tab))
        tab->unlock();
}

void PanelGodFunc::showTabsEnabled(bool isEnabled)
{
    // Starts at kStarTab, so a tab before it keeps its state.
    for (int tab = ModelGodMain::kStarTab; tab < kTabCount; ++tab)
        setTabBarEnableByIndex(tab, isEnabled);
}

void PanelGodFunc::showDot(const char* name, int tab, bool isOn)
{
    // setTag() is given the negated state. The dot's place follows from the tab's index: index 3
    // gives x 30 + 300 + 92 = 422 and y -43 + 8 = -35.
    Tools::setTag(this, !isOn, kTab.x + tab * kTab.width + kDot.x, kTab.y + kDot.y, name);
}

void PanelGodFunc::showBagDot(const Value& data)
{
    // The flag lives in the model, so init() can restore the dot when the panel is next opened.
    model<ModelGodMain>().showBag_tag = data["show"] == 1;
    showDot(kBagDot, ModelGodMain::kBagTab, model<ModelGodMain>().showBag_tag);
}

void PanelGodFunc::showQuestDot(const Value&)
{
    // Unlike the bag's dot, this one is worked out afresh from the quest model at each event, and
    // the event's data is ignored.
    showDot(kQuestDot, ModelGodMain::kQuestTab, model<ModelGodTask>().checkShowGodTaskTag());
}

// The reveal

void PanelGodFunc::playGetMc(const String& gid)
{
    const String artifactName = model<ModelGodMain>().getGodConfigById(gid)["name"].toText();
    // The name is captured by value, since the callback runs seconds after this method has
    // returned.
    addChild(make<GodReveal>(gid, artifactName, kBagGoal,
        Callback<void()>(this, [this, artifactName] { revealEnded(artifactName); })));
}

// Runs once the reveal has removed itself. The playing flag falls before restOrder(), so the
// summoning tab resumes with the show marked as over; if another tab is up, the cast is null and
// that step is skipped. The bag's dot is raised through the bus, which comes back to showBagDot()
// and may reach other listeners. The tutorial moves on last, when the panel is in order again.
void PanelGodFunc::revealEnded(const String& artifactName)
{
    model<ModelGodMain>().playingGet_mc = false;
    if (const auto tab = refCast<PanelGodGet>(m_tab))
        tab->restOrder();
    announce(MainEvent::GOD_BAG_SHOWTAG, Value::record({ { "show", 1 } }));
    toast(msg(kGained, { artifactName }));
    continueLesson(kSummonLesson);
}
