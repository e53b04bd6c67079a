#pragma once

#include "game/pf/EX_IOS.h"

// The second edition for iOS.
class EX_VRASKIOS final : public EX_IOS {
public:
    EX_VRASKIOS();
};
