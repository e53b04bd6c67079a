#pragma once

#include "game/base/Component.h"

// The durations of a mine, side by side, the shortest first.
class PanelGraveOreFindStart final : public Component {
public:
    void init() override;
    void clear() override;
};
