#pragma once

#include "game/base/Component.h"

// A duration to choose for a mine; its clock leads to the formation screen.
class GraveOreFindSelectIcon final : public Component {
public:
    static constexpr double kWidth = 190;

    GraveOreFindSelectIcon(String minutes, int position);

    void init() override;

private:
    void addHours();
    void sparkle();
    void choose();

    const String m_minutes;
    const int m_position;
    Ref<Node> m_sparkle;
};
