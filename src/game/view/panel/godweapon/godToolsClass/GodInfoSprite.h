#pragma once

#include "game/base/Component.h"

class C_TextField;
class ScrollContainer;

// An artifact's name and description, under the heroes that it strengthens.
class GodInfoSprite final : public Component {
public:
    static constexpr double kWidth = 280, kHeroViewScale = 1.05;

    explicit GodInfoSprite(double scale = 1); // Of the heights.
    ~GodInfoSprite() override;

    void init() override;
    void update(const Value& record);

private:
    Value heroRows(const Value& record) const;

    const double m_scale;
    Ref<ScrollContainer> m_heroes;
    Ref<C_TextField> m_name, m_description;
};
