#pragma once

#include "game/data/Attributes.h"
#include "game/data/BaseConfig.h"

// One step of a rank ladder: what the next promotion asks for, and what the rank gives.
class RankConfig final : public BaseConfig {
public:
    int lv = 0;
    Value need; // Item id to count, or none.
    int gold = 0;
    Attributes attributes;

    explicit RankConfig(const Value& row);

    static Ref<RankConfig> getConfig(const String& id); // Null without a row.
    String getAttrs() const { return attributes.getAttrs(); }
};
