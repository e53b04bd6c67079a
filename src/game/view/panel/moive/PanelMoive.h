#pragma once

#include "game/base/PanelBase.h"

// The intro for a player without a role: a film in two acts, each with a narration and columns of text. At
// its end, or with a tap on its foot, the role is created.
class PanelMoive final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TOP; }
    void init() override;

private:
    void addSkip();
    void beginAct();
    void narrate();
    void alphaComplete(); // The next column, or the end of the act's text.
    void moive_Complete();
    void showComplete();
    void breakComplete();

    Ref<Container> m_film, m_overlays, m_text;
    Ref<Node> m_movie;
    size_t m_act = 0;
    int m_column = 0; // The next one, counted through both acts.
};
