#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class ModelGraveOre;

// Searches for another player's mine, and shows whose it is and what it holds.
class PanelGraveOreRobberyInfo final : public PanelBase {
public:
    PanelGraveOreRobberyInfo();
    ~PanelGraveOreRobberyInfo() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_THREE; }

    void setLookTouch(bool isTouchable);
    void searchFailed(); // Shows the target found before, if there is one.

private:
    void later(double seconds, Callback<void()> step);
    void showFigure(const char* act); // The default one for null.
    void showTarget();
    void showCost();

    void search();
    void found(const Value&);
    void stopSearching();
    void change();
    void searchAgain();
    void look();

    ModelGraveOre& m_mines;
    Ref<Container> m_target, m_figure, m_searching, m_cost;
    Ref<C_Button> m_look;
    bool m_isChanging = false; // The old target is on its way out.
    BusListeners m_listeners;
};
