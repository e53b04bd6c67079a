#pragma once

#include "platform/value/Object.h"

// The tutorial's overlay. The steps themselves are the business of ModelGuide.
class GuideManager final {
public:
    static GuideManager& instance();

    bool checkGuide(const String& group, int id) const; // The step is due now.
};
