/*
 * Reads the fields shared by table rows, putting a fallback in place of values that count as
 * false.
 */
#include "game/data/BaseConfig.h"

BaseConfig::BaseConfig(const Value& row)
{
    if (row.isList())
        return;
    id = textOr(row["id"], {});
    name = textOr(row["name"], {});
    info = textOr(row["info"], {});
    desc = textOr(row["desc"], {});
    // Needs id set above, as that is its fallback.
    res = textOr(row["res"], id);
}

String BaseConfig::textOr(const Value& value, const String& fallback)
{
    return value ? value.toText() : fallback;
}
double BaseConfig::numberOr(const Value& value, double fallback)
{
    // A 0 in the row gives the fallback too.
    return value ? value.toNumber(0) : fallback;
}
int BaseConfig::intOr(const Value& value, int fallback) { return value ? value.toInt() : fallback; }

std::vector<String> BaseConfig::texts(const Value& list)
{
    std::vector<String> texts;
    for (const Value& item : list.items())
        texts.push_back(item.toText());
    return texts;
}
