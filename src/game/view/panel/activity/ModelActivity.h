#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The rules of the timed activities.
class ModelActivity final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelAvtivity";

    double getOverTime(const String& type) const; // When it ends, in ms; negative once it is over.
    bool checkIsAllOver() const;
};
