#pragma once

#include "game/base/ModelBase.h"

// Summoning: what its screens hand each other.
class ModelOpenAward final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelOpenAward";

    String currentAvatar; // Hero that the full-screen reveal shows.
};
