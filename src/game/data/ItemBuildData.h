#pragma once

#include "platform/value/Value.h"

// A building of the main city.
class ItemBuildData final : public Object {
public:
    int id = 0; // Also the function id of its gate.
    int x = 0, y = 0;
    int depth = 0;
    String title; // Offset of the name plate: "0,-247".
    double scale = 1;
    int index = 0; // Picture of the name plate, and place in the city's order.
    String click; // Touch area: "x,y,width,height".
    bool visible = true;

    // From the attributes of the building's item in config.xml; the table of buildings may move it.
    void setData(const Value& item, const Value& cfg_build);
};
