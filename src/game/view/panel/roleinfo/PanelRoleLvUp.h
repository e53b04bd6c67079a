#pragma once

#include "game/view/panel/roleinfo/LevelNotice.h"

// Tells what the player's new level has changed and opened.
class PanelRoleLvUp final : public LevelNotice {
public:
    struct Change {
        int label;
        double before, now;
    };
    static std::vector<Change> changes(); // Those that are worth a row.
    static String openedFeatures(); // Their names.

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void REMOVED_FROM_STAGE(Event& event) override;

private:
    void addRow(const Change& change, double top);
};
