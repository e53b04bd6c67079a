/*
 * Turns a rank id into a record of its table row: the first five characters pick the line in
 * cfg_Rank, the next two the entry in it.
 */
#include "game/data/RankConfig.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"

RankConfig::RankConfig(const Value& row)
    : BaseConfig(row)
    , lv(intOr(row["lv"], 0))
    , gold(intOr(row["gold"], 0))
    , attributes(row["attrs"])
{
    if (const Value materials = row["need"])
        need = materials;
}

Ref<RankConfig> RankConfig::getConfig(const String& id)
{
    constexpr size_t kLineLength = 5;
    // An id this short has no digits left for the rank.
    if (id.size() <= kLineLength)
        return {};
    const double rank = textToNumber(std::string_view(id).substr(kLineLength, 2));
    const Value row
        = std::isnan(rank) ? Value() : gameModel().cfg_Rank[id.substr(0, kLineLength)].at(numberToInt(rank));
    if (!row.isRecord())
        return {};
    row.set("id", id);
    return make<RankConfig>(row);
}
