#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class C_CheckBox;
class ModelPVE;
class ScrollContainer;
class WarriorData;

// The card of the selected stage or dungeon step: cost, drops, boss and line-up, and the buttons to fight and
// to sweep it. It reads everything from the campaign's model when it reaches the stage.
class PanelCombatInfo final : public PanelBase {
public:
    static constexpr double panelWidth = 630, kHeight = 566;

    PanelCombatInfo();
    ~PanelCombatInfo() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_NODE; }

    void setGetSpriteTouchable(bool isTouchable); // Of the drops.

private:
    String stageId() const { return m_combat_info["id"].toText(); }
    bool isElite() const;
    int triesLeft() const;

    // What it shows: PanelCombatInfo.cpp
    void takeStage();
    void addFrame();
    void addBoss();
    void showAvatar(const Value& = {});
    void fill();
    void addDrops();
    void addEnergy();
    void addTeam();
    void addSweep();
    void updateCounts(const Value& = {});
    void updateHand(const Value& = {});
    void guideSaved(const Value& data);
    void pointAtStart();

    // What the player does with it: PanelCombatInfoActions.cpp
    void onSwipe(Event& event);
    void openFormation();
    void checkStart();
    void hintAtFormation();
    void start();
    void checkSweep();
    void offerTickets(int count, int missing);
    void payForTickets(int count, int price);
    bool hasEnergyFor(int count) const;
    void sweep(int count);
    void offerReset();
    void buyReset(int price);

    ModelPVE& m_pve;
    bool m_isGrave = false;
    Value m_combat_info;
    Value _teamIds;
    Ref<WarriorData> m_boss; // Until its figure stands.
    int m_spend_energy = 0;
    int m_combat_sweep_time_unlock = 0, m_vip_unlock = 0; // VIP levels of single and of ten-fold sweeps.
    bool m_isCoin = false; // The player has agreed to pay for missing tickets.
    bool m_btn_mc = true; // The formation button may glow.
    std::optional<double> m_swipeX;

    Ref<C_TextField> m_tries, m_description, m_tickets;
    Ref<ScrollContainer> m_drops;
    Ref<C_Button> m_formation, m_start, m_reset, m_sweep;
    Ref<C_CheckBox> m_tenFold;
    BusListeners m_listeners;
};
