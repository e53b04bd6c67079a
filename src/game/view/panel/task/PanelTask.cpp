/*
 * Shows the main quests itself and the daily ones through a child panel, one at a time under two
 * tabs. Tab taps and the request for rows go through CommandTask, which calls back into
 * showTask(), showEverydayTask() or bind(). The chosen tab lives in ModelTask and so outlasts the
 * pop-up. The marks on the tabs are worked out anew by checkTag().
 */
#include "game/view/panel/task/PanelTask.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/task/CommandTask.h"
#include "game/view/panel/task/ItemTask.h"
#include "game/view/panel/task/ModelTask.h"
#include "game/view/panel/task/ServerTask.h"

namespace {

// Runs at program start, so that the pop-up can be created by its name.
const bool isRegistered = registerPanel<PanelTask>("PanelTask");

constexpr int kMainText = 20042, kDailyText = 20043;
constexpr double kWidth = 600, kHeight = 670;
constexpr Rect kTab { 24, -62, 170, 64 }, kList { 20, 10, 560, 650 };
constexpr Point kDaily { 20, 12 };
constexpr double kTagInset = 12;
constexpr std::string_view kTagEvents[] { MainEvent::EVERYDAYTASK_CHECK_TAG, MainEvent::EVERYTASK_UPDATE };

void setTabTag(Container& panel, int tab, const String& name, bool isOn)
{
    // Places the mark 12 inside the tab's upper right corner: x is 24 + 170 - 12 = 182 for the
    // first tab and 352 for the second, y is -50. setTag takes the opposite of isOn.
    Tools::setTag(&panel, !isOn, kTab.x + (tab + 1) * kTab.width - kTagInset, kTab.y + kTagInset, name);
}

}

void PanelTask::init()
{
    ModelTask& quests = model<ModelTask>();
    // The command must exist before the tabs and showTask(), which send their requests through it.
    m_command = CommandManager::instance().regsiter<CommandTask, ServerTask>(*this);
    initPop({ .w = kWidth, .h = kHeight, .bgType = 101 });
    setTabBar(kTab.x, kTab.y, Value::list({ msg(kMainText), msg(kDailyText) }),
        { this, &PanelTask::tabTapped }, { this, &PanelTask::tabsBuilt }, kTab.width, kTab.height);
    // Opens on the tab used last, but on the daily one only while it is unlocked.
    if (userModel().getUnlock(ModelTask::kDailyQuests) && quests.tableIndex == ModelTask::kDailyTab) {
        selectFirstTab(ModelTask::kDailyTab);
        showEverydayTask();
    } else {
        showTask();
    }
    checkTag();
    for (const auto event : kTagEvents)
        m_listeners.add(event, { this, &PanelTask::tagsChanged });
    quests.checkAllTag();
}

void PanelTask::clear()
{
    m_listeners.clear();
    // Taking the command out makes a second clear() harmless to the tutorial, which moves on only
    // at the first.
    const bool wasOpen = std::exchange(m_command, nullptr) != nullptr;
    PanelBase::clear();
    if (wasOpen && findModel<ModelGuide>() && _guideModel->isGuide())
        _guideModel->nextGuide();
}

// Called after a claim too, because the reward may have unlocked the daily quests.
void PanelTask::showOpenTabs()
{
    setTabBarEnableByIndex(ModelTask::kDailyTab, userModel().getUnlock(ModelTask::kDailyQuests));
}

void PanelTask::tabTapped(Event&)
{
    // The command decides whether the tab may open, so nothing is switched here.
    m_command->viewDispatch("change", Value::record({ { "index", _tabBar->selectedIndex() } }));
}

void PanelTask::bind(const Value& rows)
{
    showRows(rows, kList, [] { return Ref<ListRow>(make<ItemTask>()); });
    // Holds the tutorial until the last row is in, when filled() lets it go on. Without rows
    // nothing would end the wait.
    if (!rows.isEmpty() && _guideModel->isGuide())
        _guideModel->wait();
}

void PanelTask::showTask()
{
    if (const auto daily = std::exchange(m_daily, nullptr))
        daily->removeFromParent(Disposal::Dispose);
    // Rows or the notice already on show are kept, so tapping the open tab again sends no request.
    if (!hasRows())
        m_command->viewDispatch("task_info", Value::record());
}

void PanelTask::showEverydayTask()
{
    // After this hasRows() is false, so going back to the main tab fetches the quests again.
    removeRows();
    if (m_daily)
        return;
    // Created by name through the registry, so this code does not depend on the daily panel's
    // class.
    m_daily = PanelRegistry::instance().create("PanelEverydayTask");
    m_daily->setPosition(kDaily.x, kDaily.y);
    addChild(m_daily);
    resetClose();
}

void PanelTask::checkTag()
{
    setEveryTag(model<ModelTask>().checkEverytaskIsComplete());
    setTaskTag(model<ModelTask>().checkTaskIsComplete());
}

void PanelTask::setTaskTag(bool isOn) { setTabTag(*this, ModelTask::kMainTab, "tasktag", isOn); }

void PanelTask::setEveryTag(bool isOn) { setTabTag(*this, ModelTask::kDailyTab, "everytag", isOn); }
