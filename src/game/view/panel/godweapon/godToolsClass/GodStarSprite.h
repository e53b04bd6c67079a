#pragma once

#include "game/base/Component.h"

struct GodStarRow {
    double gap = 0;
    double scale = 1;
    std::string_view direction = "horizontal";
};

// A row of stars, the lit ones first.
class GodStarSprite final : public Component {
public:
    static constexpr std::string_view HORIZONTAL = "horizontal", VERTICAL = "vertical";

    GodStarSprite(int lit, int total, GodStarRow row = {});

    void init() override;
    // Lights star n, counted from 1. Its show raises "god_upstar" with the star's middle in the row's parent.
    void update(int n, bool playMc = true);

    const int curNum, countNum; // As it was made.

private:
    Point middleOf(int index) const;
    Ref<Node> addStar(int index, const char* texture);
    Ref<Node> light(int index);
    void lightSlowly(int index);

    const GodStarRow m_row;
    std::vector<Ref<Node>> m_stars;
};
