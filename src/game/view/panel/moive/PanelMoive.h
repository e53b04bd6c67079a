#pragma once

#include "game/base/PanelBase.h"

// The intro for a player without a role: a film in two acts, each with a narration and columns of text. At
// its end, or with a tap on its foot, the role is created.
class PanelMoive final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

private:
    // By act. Times are seconds.
    static constexpr int _config[] { 4, 6 }; // Columns shown by its end.
    static constexpr double _fontTime[][4] { { 2.4, 3.2, 1.9, 3.3 },
        { 2.4, 2.6 } }; // The wipe of each column.
    static constexpr double _fontStay[][2] { { 1.2, 0.5 }, { 1.8, 0.5 } }; // The text stays, and fades.
    static constexpr double _mask[] { 1.7, 1.5, 2.3, 1.2 }; // The film fades in, and out.

    void addSkip();
    void beginAct();
    void narrate();
    void alphaComplete(); // The next column, or the end of the act's text.
    void moive_Complete();
    void showComplete();
    void breakComplete();

    Ref<Container> m_film, m_overlays, m_text;
    Ref<Node> m_movie;
    size_t _bigIndex = 0; // The act.
    int _index = 0; // The next one, counted through both acts.
};
