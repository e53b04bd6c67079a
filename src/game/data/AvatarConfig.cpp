/*
 * Adds four hero fields to what WarriorConfig reads from the row.
 */
#include "game/data/AvatarConfig.h"

AvatarConfig::AvatarConfig(const Value& row)
    : WarriorConfig(row)
    , turns(row["turns"])
    , gods(texts(row["gods"]))
    , starNeed(row["starNeed"].toText())
    , starMin(row["starMin"].toInt())
{
}
