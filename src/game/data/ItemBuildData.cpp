/*
 * Fills a building from its item's attributes first, then lets the table's row for the same id
 * replace position and picture index.
 */
#include "game/data/ItemBuildData.h"

void ItemBuildData::setData(const Value& item, const Value& cfg_build)
{
    id = item["id"].toInt();
    x = item["x"].toInt();
    y = item["y"].toInt();
    depth = item["depth"].toInt();
    title = item["title"].toText();
    scale = item["scale"].toNumber(1);
    index = item["index"].toInt();
    click = item["click"].toText();
    const String shown = item["visible"].toText();
    visible = shown != "0" && shown != "false";

    const Value row = cfg_build[id];
    const auto replace = [&row](int& field, int column) {
        // A column that tests false keeps the item's own value.
        if (const Value value = row[column])
            field = value.toInt();
    };
    replace(x, 7);
    replace(y, 8);
    replace(index, 9);
}
