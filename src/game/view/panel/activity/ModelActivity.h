#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The rules of the timed activities.
class ModelActivity final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelAvtivity";

    double getOverTime(const String& type) const; // When it ends, in ms; negative once it is over.
    bool checkIsAllOver() const;
    bool checkIsColse(const String& type) const; // It has left the hub.

    // Red dots
    bool checkIsTag(const String& type) const; // True is none.
    bool checkAllTag() const; // Of the hub's icon.
    void checkChessTag() const; // Tells the hub's tabs while the board has one.
    bool checkAmassLoginTag() const;
    bool checkLoginGiftIsGet() const; // Every gift for the days so far.
    bool checkIsGuide() const; // The first day's gift waits.
};
