/*
 * Reads a unit's row with a default for what is left out, and picks the sound name for an event
 * from the row's list or, failing that, from the id.
 */
#include "game/data/WarriorConfig.h"

#include "platform/app/Random.h"

WarriorConfig::WarriorConfig(const Value& row)
    : BaseConfig(row)
    , rate(numberOr(row["rate"], 3))
    , sp(intOr(row["sp"], 300))
    , p1(numberOr(row["p1"], 0))
    , p2(numberOr(row["p2"], 0))
    , p3(numberOr(row["p3"], 0))
    , skills(texts(row["skills"]))
    , ranks(textOr(row["ranks"], {}))
    , equip(texts(row["equip"]))
    , sound(texts(row["sound"]))
{
    if (const Value traits = row["tl"]) {
        sex = traits[0].toInt();
        job = textOr(traits[1], "j0");
    }
    if (const Value size = row["size"]) {
        scale = size[0].toNumber(scale);
        width = size[1].toNumber(width);
        height = size[2].toNumber(height);
    }
}

String WarriorConfig::getSound(int type) const
{
    size_t index;
    switch (type) {
    case SOUND_TALK:
        // The two talk sounds are equally likely.
        index = randomUnit() < 0.5 ? 0 : 1;
        break;
    case SOUND_SKILL1:
        index = 3;
        break;
    case SOUND_SKILL2:
        index = 4;
        break;
    case SOUND_DEAD:
        index = 2;
        break;
    default:
        return {};
    }
    // A list may be short or have gaps; each gap falls back on its own, so SOUND_DEAD of "W01"
    // becomes "W01_2".
    if (index < sound.size() && !sound[index].empty())
        return sound[index];
    return id + "_" + std::to_string(index);
}
