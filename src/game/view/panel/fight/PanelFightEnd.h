#pragma once

#include "game/base/PanelBase.h"

class AvatarData;
class C_Bar;

// Follows every battle that the server settles: tells how it ended and what it brought, all from the models,
// and leads back to where the player came from. The victory of the campaign is in PanelFightEndVictory.cpp.
class PanelFightEnd final : public PanelBase {
public:
    static inline bool m_playMc = false; // From the opening until the player leaves.

    PanelFightEnd();
    ~PanelFightEnd() override;

    std::string_view type() const override { return PANEL_TOP; }
    void init() override;
    void clear() override;

private:
    using Heroes = std::vector<Ref<AvatarData>>;
    enum class From : uint8_t { Left, Right };

    // The parts stand below each other; each takes its room at m_bottom.
    static constexpr double kLeft = 55, kRight = 585, kMiddle = 320;
    static constexpr double kExpHeight = 64, kGainsHeight = 46, kHeroesHeight = 134, kReturnHeight = 96;

    Ref<Container> addGroup(double height, From from, double delay, Callback<void()> onArrival = {});
    void addBanner();
    void endBanner(double height);
    void addBackdrop();
    static void addGain(Container& group, double x, const String& icon, const String& text);
    static Ref<C_Bar> addPlayerExp(Container& group, const String& caption);
    static void placeHero(Node& cell, int index, int count, double top);
    static void addRule(Container& group, double y);
    void addReturn(Container& parent, double top);
    static double playerShare(int exp); // Of what the player's level needs.

    void bind2();
    void pvpWinEnd();
    void addArenaGains();
    void createExpSprite_PVP();
    void createTeamSprite_PVP();
    void graveOreBind();
    void createExpSprite_GraveOre() { createExpSprite_PVP(); }
    void createTeamSprite_GraveOre();
    void hellBind();
    void createExpSprite_HELL();
    void createTeamSprite_HELL();

    void pveWinEnd();
    void addRating();
    void createExpSprite_PVE(double delay);
    void fillPlayerBar();
    void levelUp_Complete();
    void UPDATE_LVUP_CLOSE(const Value& = {});
    void createTeamSprite_PVE(double delay);
    void createGiftSprite_PVE(double delay);

    void btn2_Click();
    static void leaveHell();
    static void rewardOkClickHandler(const Value& = {});
    static const Callback<void(const Value&)>& rewardListener();

    Ref<Container> m_content;
    double m_top = 0, m_bottom = 0; // Of what stands under the banner.
    int m_bannerParts = 0; // The lowest children of the content.
    Ref<C_Bar> m_playerBar;
    Ref<C_Button> m_return;
};
