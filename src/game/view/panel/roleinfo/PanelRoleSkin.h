#pragma once

#include "game/view/panel/roleinfo/PanelRoleTab.h"

class Image;

// The large portrait above the hero screen, and the backdrop behind both.
class PanelRoleSkin final : public PanelRoleTab {
public:
    PanelRoleSkin();
    ~PanelRoleSkin() override;

    void init() override;
    void clear() override;

private:
    void addPortrait(double top);
    void settle(); // On the selected hero.
    void ROLE_UPDATESKIN(const Value& data);
    void bringInNext();

    String m_id;
    int m_sex = 0;
    double m_top = 0; // Of the background.
    Ref<Container> m_holder, m_glow;
    Ref<Image> m_portrait;
};
