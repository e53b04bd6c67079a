#pragma once

#include "game/base/Component.h"

// A mine whose time is up: what it has yielded, to be collected.
class PanelGraveOreFindEnd final : public Component {
public:
    void init() override;
};
