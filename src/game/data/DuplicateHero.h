#pragma once

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"

struct HeroFragments {
    String id;
    int count = 0;
};

// What is given in place of a hero whom the player owns already.
inline HeroFragments fragmentsForDuplicate(const String& heroId)
{
    constexpr int kDuplicate = 2; // In a row of "star_fragment".
    const Value row = gameModel().cfg_Avatar[heroId];
    return { row["starNeed"].toText(),
        systemConstant("star_fragment")[row["starMin"].toInt()][kDuplicate].toInt() };
}
