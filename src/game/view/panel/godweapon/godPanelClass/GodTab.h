#pragma once

#include "game/base/Component.h"
#include "game/manager/BusListeners.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

class GodImageContainer;
class PanelGodFunc;

// Base of the hall's tabs that work on artifacts.
class GodTab : public Component {
public:
    explicit GodTab(PanelGodFunc& hall)
        : m_hall(hall)
    {
    }

    static void goTo(int tab);
    void clear() override;
    virtual void unlock() { isBusy = false; } // When its request has failed.
    void restOrder() { m_order->rest(); } // After its show: a tap that was meant for it would order again.

    bool isBusy = false; // From a request to the end of its reply's show.

protected:
    // Of the two tabs with a card at the right and the mascot at the left.
    static constexpr Point kCard { 315, 40 }, kMascot { 160, 395 };
    static constexpr double kCardScale = 1.2;
    static constexpr Rect kSideButton { GodParts::kHall.x / 2 + 200 - GodParts::kButton.x / 2,
        GodParts::kButtonTop, GodParts::kButton.x, GodParts::kButton.y };

    // Of all that are owned, at the selected one. Turning it raises the event.
    static Ref<GodImageContainer> addCards(Container& parent, std::string_view pageEvent);
    // The line ends at its x. What is paid is "coin" or an item.
    static void showCost(Container& line, const String& text, const String& paid, int amount);
    void after(double seconds, Callback<void()> step);
    void refuse(const String& reason);

    PanelGodFunc& m_hall; // Owns the tab.
    BusListeners m_listeners;
    Ref<C_Button> m_order; // Only in a tab that orders without a question.
};
