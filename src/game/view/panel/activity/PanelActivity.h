#pragma once

#include "game/base/PanelBase.h"

class C_ScrollContainer;
class SpendingBar;

// The hub of the activities: a tab for each, and the page of the chosen one. The buttons below the page are
// in PanelActivityButtons.cpp. An update for another kind than the one on show does nothing.
class PanelActivity final : public PanelBase {
public:
    static constexpr double kWidth = 620, kHeight = 890;

    PanelActivity();
    ~PanelActivity() override;
    static ModelGuide* tutorial(); // Null unless that of the hub runs.

    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    const String& shownKind() const { return m_kind; }
    void initShow();
    void bind(const Value& tabs);
    void updateTxt(const Value& tab);
    void updateGetBtn(const String& id);
    void updateLoginGift();
    void updateAmassBuyGift(const String& kind);
    void updateNum();
    void updateBoxEffect(int threshold);
    void updateCost();

private:
    void send(const String& action, const Value& data = {});
    void showPortrait(const Value& tab);
    void buildPage(const Value& tab);
    // These build from y down, and answer where they end.
    double addBlock(int heading, const String& text, double y, double leastHeight = 0);
    double addSpendingBar(double y);
    void addRewardsBlock(double y);
    void showGifts(const Value& gifts);

    void buildButtons();
    void showAmount();
    void showRewardsHeading(int text, bool withGoal);
    void openBoard();
    void openTiers();
    void openRanking();
    void claim();
    void claimSpendGift();
    void claimLoginGift();
    void claimTier();

    Ref<CommandBase> m_command;
    Value m_tabs = Value::list();
    String m_kind; // On show.
    Ref<Container> m_portrait, m_page, m_buttons;
    Ref<C_TextField> m_title;
    Ref<C_ScrollContainer> m_scroll;

    // Of the page on show; null where it has none.
    struct Parts {
        Ref<Container> rewardsHeading, gifts, amount;
        Ref<C_TextField> giftCount;
        Ref<C_Button> claim;
        Ref<SpendingBar> bar;
    } m_parts;
};
