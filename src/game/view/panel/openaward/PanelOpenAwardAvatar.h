#pragma once

#include "game/base/PanelBase.h"

class AvatarData;

// Presents a hero whom the player has just won: the portrait, the stars, then the figure itself. A tap at the
// end closes it.
class PanelOpenAwardAvatar final : public PanelBase {
public:
    PanelOpenAwardAvatar();
    ~PanelOpenAwardAvatar() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

private:
    void addBackdrop();
    void addPortrait();
    void addName();
    void showStar();
    void fadePortrait();
    void showBurst();
    void showFigure();
    void check();
    void enableTap();
    void touched(Event& event);
    void later(double seconds, Callback<void()> step);
    Point footPoint() const;

    Ref<AvatarData> m_hero; // Null for one whom the tables don't know.
    bool m_isOwned = false;
    Ref<Node> m_picture, m_band;
    Ref<Container> m_portrait, m_scene;
};
