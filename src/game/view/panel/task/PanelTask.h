#pragma once

#include "game/manager/BusListeners.h"
#include "game/view/panel/task/PanelQuestList.h"

// The quests' pop-up: the main ones in a list of its own, the daily ones in a docked one.
class PanelTask final : public PanelQuestList {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    void bind(const Value& rows);
    void showTask();
    void showEverydayTask();
    void showOpenTabs(); // The daily one opens at a level.
    bool showsDaily() const { return m_daily != nullptr; }

    void checkTag();
    void setTaskTag(bool isOn);
    void setEveryTag(bool isOn);

private:
    void tagsChanged(const Value&) { checkTag(); }
    void tabTapped(Event&);
    void tabsBuilt(Event&) { showOpenTabs(); }

    Ref<PanelBase> m_daily;
    Ref<CommandBase> m_command;
    BusListeners m_listeners;
};
