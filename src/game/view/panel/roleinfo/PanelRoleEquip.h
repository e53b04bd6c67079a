#pragma once

#include "game/view/panel/roleinfo/PanelRoleTab.h"

// The hero's eight pieces of equipment around its rank. The button makes all that can be made, or begins the
// rank-up once all are complete.
class PanelRoleEquip final : public PanelRoleTab {
public:
    PanelRoleEquip();
    ~PanelRoleEquip() override;

    void init() override;

private:
    enum class State : uint8_t { Lacking, CanMake, Complete };
    using Slots = std::vector<Ref<EquipData>>;

    void ROLE_UPDATE_EQUIP(const Value& data);
    void addSlots(const Slots& slots);
    void addButton();
    void enter_Click(Event& event);
    static Ref<Container> makeBadge(int rank);

    // The rank-up, in this order
    void lightSlots();
    void gatherLights();
    void wipeBadge();
    void rankShown();

    State m_state = State::Lacking;
    Ref<Container> m_parts;
    Ref<Node> m_glow;
    Ref<Container> m_show; // While the rank-up plays.
};
