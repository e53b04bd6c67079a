#pragma once

#include "game/view/panel/task/PanelQuestList.h"

// The list of the day's quests, docked in the quests' pop-up.
class PanelEverydayTask final : public PanelQuestList {
public:
    std::string_view type() const override { return PANEL_NODE; }
    void init() override;
    void bind(const Value& rows);
};
