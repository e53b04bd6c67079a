#pragma once

#include "game/base/Component.h"

class BarrageLayer;
class C_Button;
class TalkField;

// The bar in which a comment is written: its field, the choice of a colour, and the switch of the whole
// stream. It shows what the layer has and tells it what the player wants; the layer moves it.
class BarrageBar final : public Component {
public:
    enum class Side : uint8_t { Left, Right };

    BarrageBar(BarrageLayer& layer, Side side);
    ~BarrageBar() override;

    void init() override;
    void clear() override;

    void addInput(); // Once it stands still.
    void removeInput();
    String typedText() const; // Empty for blanks and the hint.

    void showColor(int index);
    void showColorList(bool isShown);
    void showSwitch(bool isOn);
    Node& knob() const;
    Point knobPlace(bool isOn) const;
    static constexpr double kKnobWay = 50;

private:
    void addColors();
    void addSwitch();
    void knobTouched(Event& event);

    BarrageLayer& m_layer; // Its parent.
    const Side m_side;
    Ref<Container> m_parts, m_colorList;
    Ref<C_Button> m_color, m_knob;
    Ref<Node> m_onLabel, m_offLabel;
    Ref<TalkField> m_input;
    bool m_isKnobDragged = false;
};
