#pragma once

#include "game/base/PanelBase.h"

class ItemAvatar;
class Letterbox;

// A new player picks one of two heroes as the leader; a pop-up then asks for the name. There is no way back.
class PanelSelectName final : public PanelBase {
public:
    PanelSelectName();
    ~PanelSelectName() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;

private:
    struct Choice {
        String id;
        int sex = 0;
        Ref<ItemAvatar> figure;
        Ref<C_Button> button;
    };

    void addChoice(size_t side);
    void addSpark(size_t side);
    void showScene();
    void choose(size_t side);

    std::array<Choice, 2> m_choices; // Left, right.
    Ref<Container> m_scene, m_sparks;
    Ref<Node> m_flash;
    Ref<Letterbox> m_bands;
};
