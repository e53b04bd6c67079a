#pragma once

#include "game/base/PanelLayers.h"

class BottomMenu;
class ModelUser;

// The main city and everything that opens over it. Whenever a panel comes or goes it decides which parts of
// the city show, where the dimming mask lies, and whether the home button shows. Around a battle it is
// cleared and built again.
class UiLayer final : public HostLayer {
public:
    UiLayer();
    ~UiLayer() override;

    void init() override;
    void clear() override;

    void addChild(Ref<Node> child) override;
    void removeChild(Node& child, Disposal disposal = Disposal::Keep) override;

    void empty() override;
    bool getMenuTag() const override;
    C_Button* getMenu() const override;

private:
    void addHome();
    void addBottomMenu();

    void setMain(bool isOn);
    void showBottomMenu(); // Folded, on top.
    void showHome(bool isShown);
    void toTop(Ref<Node> child) { addChildAt(std::move(child), childCount()); }
    void toBottom(const Ref<Node>& child);

    void addScreen(PanelBase& panel);
    void addPop(PanelBase& panel);
    void screenRemoved(PanelBase& panel);
    void popRemoved();
    void viewsChanged(const Value& data);
    bool isFreeOfPops() const; // And at most one group of screens to go back to.
    void tellMenu(bool isAdd);

    void maskTouched(Event& event);
    void menuClicked(const Value& data);

    ModelUser* const m_user;
    Ref<C_Button> _home; // Null while function 110 is locked.
    Ref<PanelBase> _maskPanel; // The backdrop of full screens, with the currencies.
    Ref<PanelBase> _topPanel, _centerPanel; // Null while the city doesn't show.
    Ref<BottomMenu> _bottomPanel; // Null while function 108 is locked.
    bool m_isClearing = false;
    bool m_hasPopGone = false; // Since the views last told of a change.
};
