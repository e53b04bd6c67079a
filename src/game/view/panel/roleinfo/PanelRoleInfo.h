#pragma once

#include "game/base/PanelBase.h"

class AvatarData;
class C_Button;
class C_Number;
class C_TextField;
class Image;
class ItemAvatar;
class RoleStarBar;

// The hero that ModelRole has selected: its portrait, its figure with stars and power, four tabs, and arrows
// to the others.
class PanelRoleInfo final : public PanelBase {
public:
    static constexpr int kEquipTab = 0, kDetailTab = 1, kSkillTab = 2, kLevelTab = 3;
    static constexpr const char* kArtifactMenu = "itemmenu_god";
    static constexpr bool kCountUp = true;

    PanelRoleInfo();
    ~PanelRoleInfo() override;

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    void update(); // All that stands outside the tabs.
    void updatePower(bool effect = false); // With the effect it counts up from `selectOld`.
    void updateLv();
    void updateSkillTag();
    void checkGod();
    void showTab(int tab);

    void showLvUpEffect(int num = 1);
    void clearLvUpTween();
    void effectStarUp(Callback<void()> callback);

private:
    void addHeader();
    void addTabButtons();
    void addFigure();
    void addArrows();

    void markTab();
    void buildTab();
    void showHint();

    void step(int direction);
    void starBarTapped();
    void jobTouched(Event& event);
    void powerCounted(Node& gain);

    std::vector<Ref<AvatarData>> m_heroes; // What the arrows walk through.
    int m_tab = kEquipTab;
    Ref<Image> m_background, m_job;
    Ref<C_TextField> m_name, m_level;
    Ref<C_Number> m_power;
    double m_gainX = 0; // Where a gain of power is written.
    std::vector<Ref<C_Button>> m_tabButtons;
    Ref<Node> m_skillDot;
    Ref<Container> m_content, m_artifact, m_levelMarks;
    Ref<ItemAvatar> m_figure;
    String m_figureId;
    Ref<RoleStarBar> m_stars;
};
