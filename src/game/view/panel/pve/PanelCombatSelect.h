#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class ItemCombatSelect;
class ModelPVE;
class PanelCombatInfo;
class StarChest;

// The strip of a chapter's stages with its chest, and under it the card of the selected one. It moves the
// selection, also into other chapters, and shows what a first victory has changed.
class PanelCombatSelect final : public PanelBase {
public:
    // Where the slots begin. The last one lies outside; a stage waits there for a small one to go.
    static constexpr std::array<double, 6> ICON_ARR { 26, 147, 268, 389, 510, 631 };

    PanelCombatSelect();
    ~PanelCombatSelect() override;

    void init() override;
    void clear() override;
    std::string_view type() const override { return PANEL_NODE; }

private:
    void addFrame();
    void showTitle();
    void fullStarSpr();
    void ShowCombatArr(const String& leavingId = {}); // With that small stage still among them.
    bool isCelebrating() const;

    void func(); // Begins with nothing to show of a battle,
    void func1(); // after the first victory on a small stage,
    void func2(); // or on a big one.
    void removeIcon(int slot);
    void closeGap();

    int frontierSlot() const; // -1 when the frontier has no icon, or the selection does not follow it.
    void selectSlot(int slot);
    Ref<PanelCombatInfo> addCard();
    void showFirstCard();
    void slideTo(int slot);
    void slideEnded();
    void releaseGuide();

    void onPVE_SCROLL_COMBATINFO_SPR(const Value& data);
    void onPVE_SCROLL_CHANGE_COMBAT(const Value& data);
    void onGiftStatus(const Value&);
    void stepIntoPreviousChapter();
    void stepIntoNextChapter();
    void updateByScrollScreen(const String& battleId, int slot);

    ModelPVE& m_pve;
    Ref<Container> m_cardLayer, m_iconLayer;
    Ref<C_TextField> m_number, m_title;
    Ref<StarChest> m_chest;
    std::vector<Ref<ItemCombatSelect>> m_icons;
    Ref<PanelCombatInfo> m_card, m_leavingCard;
    BusListeners m_listeners;
};
