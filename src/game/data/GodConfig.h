#pragma once

#include "game/data/Attributes.h"
#include "game/data/BaseConfig.h"

// An artifact.
class GodConfig final : public BaseConfig {
public:
    Attributes attributes; // Factors of a hero's own stats.
    double coin = 0; // Factors of the prices of recasting and star-up.
    int price_up = 0;
    Value avatar = Value::list();

    explicit GodConfig(const Value& row);

    static Ref<GodConfig> get_Config(const String& id); // Null without a row.
    // With a percentage the record's own stats grow by half of it, again on each call.
    String getAttrs(int percent = 0, bool isHtml = false);
};
