#pragma once

#include "game/base/Component.h"

#include <optional>

class BarrageBar;
class C_Button;
class Tween;

// The player comments above everything else, with the button at the edge of the screen that opens the bar to
// write one. Once there, it stays for the run. The button is in BarrageLayerButton.cpp.
class BarrageLayer final : public Component {
public:
    BarrageLayer();
    ~BarrageLayer() override;

    static bool isOffered(); // By the server's settings.

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "comments"; }

    void openEnterBtn(const String& type);
    void closeEnterBtn();
    void readChoices(); // Place, colour and switch, as the present player has left them.

    bool isStreaming() const { return !_type.empty() && m_iconIsOpen; }
    void checkShow(); // Starts the stream anew, or ends it.
    bool iconIsOpen() const { return m_iconIsOpen; } // The switch.
    void setIconIsOpen(bool isOn);
    bool isOpen() const { return m_isOpen; } // The bar.
    void setOpen(bool isOpen);
    void setSelectColor(int index);
    void sendClickHandler();

    const Ref<Container> _barrageContainer; // Comments move on it.
    Ref<C_Button> _barrageBtn;
    String _type; // Of the open channel; empty without one.

private:
    static constexpr std::string_view kPlaceKey = "barrage_point"; // Of the local store.

    void ask(const char* action, const Value& data);
    void showInput();
    void closeInput();
    void barClosed();

    // One move at a time; one that still runs is brought to its end first.
    void showMoveTween(Node& node, double seconds, Point goal, Callback<void()> onEnd = {});
    void endMove();

    void placeButton(Point place);
    void barrageClickHandler(Event& event);
    void dragButton(Point way);
    void buttonTapped();
    void dragEnd();
    void snapped();
    void enterWaiting();
    void exitWaiting();
    void waitTick(int seconds);
    void ShowMin();
    double rightEdge() const; // Where the button just shows whole.

    bool m_iconIsOpen = true, m_isOpen = false;
    int _selectColorIndex = 0;
    Ref<BarrageBar> m_bar;

    struct Move {
        Ref<Tween> tween;
        Ref<Node> node;
        Point goal;
        double alpha;
        Callback<void()> onEnd;
    };
    std::optional<Move> m_move;

    struct Press {
        Point finger, button;
        bool isDrag = false;
    };
    std::optional<Press> m_press;
    bool m_isRight = false, m_isTucked = false;
    std::optional<int> m_waitsSince; // Seconds of the ticker.
};
