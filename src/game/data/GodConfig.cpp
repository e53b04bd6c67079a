/*
 * Builds a record of factors from a row of the game's table, or null without one, and turns those
 * factors into text.
 */
#include "game/data/GodConfig.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"

GodConfig::GodConfig(const Value& row)
    : BaseConfig(row)
    , attributes(row["attr"])
    , coin(numberOr(row["coin"], 0))
    , price_up(intOr(row["price_up"], 0))
{
    if (const Value heroes = row["avatar"])
        avatar = heroes;
}

Ref<GodConfig> GodConfig::get_Config(const String& id)
{
    const Value row = gameModel().cfg_God[id];
    if (!row.isRecord())
        return {};
    row.set("id", id);
    return make<GodConfig>(row);
}

String GodConfig::getAttrs(int percent, bool isHtml)
{
    // A percent of 50 hands 0.25 to mul and 0.5 to the text; zero or less leaves the stats alone.
    if (percent > 0)
        attributes.mul(percent / 200.0);
    return attributes.getAttrs(isHtml, std::max(percent, 0) / 100.0);
}
