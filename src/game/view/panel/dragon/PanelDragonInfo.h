#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"

class C_Bar;
class ModelDragon;

// The selected slot of the dragon screen, with the food for it. Its one button unlocks the slot, feeds it, or
// raises it when its bar is full.
class PanelDragonInfo final : public PanelBase {
public:
    PanelDragonInfo();
    ~PanelDragonInfo() override;
    std::string_view type() const override { return PANEL_NODE; }
    void init() override;
    void clear() override;

    void updatePanel(const Value& data); // The bag's changes after a feeding, or none.

private:
    void showHint(const Value& = {});
    void addHead(const Value& slot);
    void addLockedTexts(const Value& slot);
    void showFood(const Value& changes);
    void patchFood(const Value& foods, const Value& changes);
    void showPrice(const String& currency, int amount);
    void showBarText(double exp, double need);
    void previewLevel(const Value&);
    void previewExp(const Value& step);

    void pressed();
    void askToUnlock(const Value& slot);
    void askToFeed(const Value& slot);
    Value selectedFood() const;

    ModelDragon& m_dragons;
    Ref<Container> m_content, m_preview, m_price;
    Ref<C_TextField> m_hint, m_capNote;
    Ref<C_Button> m_button;
    Ref<C_Bar> m_bar;
    BusListeners m_listeners;
};
