#pragma once

#include "game/base/Component.h"

class Quad;

// A button that looks like an effect. Event: "triggered", bubbling, with the touch's place {x, y}.
class C_EffButton final : public Component {
public:
    C_EffButton(const Value& attrs, double w, double h); // The size of what can be touched.

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "effectbutton"; }

private:
    void touched(Event& event);

    const Value m_attrs;
    const double m_width, m_height;
    Ref<Node> m_effect;
    Ref<Quad> m_area;
};
