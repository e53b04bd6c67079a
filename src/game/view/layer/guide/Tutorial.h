#pragma once

#include "game/base/Shorthand.h"
#include "game/view/layer/guide/ModelGuide.h"

// A feature's own tutorial, named by its group in the step table. While another one runs, or none, these do
// nothing.
namespace Tutorial {

inline ModelGuide* running(std::string_view group)
{
    ModelGuide* const tutorial = findModel<ModelGuide>();
    return tutorial && tutorial->guide && tutorial->guide->group == group ? tutorial : nullptr;
}

inline void advance(std::string_view group)
{
    if (ModelGuide* const tutorial = running(group))
        tutorial->nextGuide();
}

// The exception: for a screen that any tutorial may lead through.
inline void advanceAny()
{
    if (ModelGuide* const tutorial = findModel<ModelGuide>(); tutorial && tutorial->isGuide())
        tutorial->nextGuide();
}

// Around a request that a step asked for: nothing can be tapped meanwhile.
inline void hold(std::string_view group)
{
    if (ModelGuide* const tutorial = running(group))
        tutorial->wait();
}

inline void release(std::string_view group)
{
    if (ModelGuide* const tutorial = running(group))
        tutorial->noWait();
}

}
