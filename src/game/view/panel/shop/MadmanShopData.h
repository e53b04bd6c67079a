#pragma once

#include "platform/value/Value.h"

// One offer of the artifact merchant, who has no screen.
class MadmanShopData final : public Object {
public:
    int index = 0;
    String roleid; // Hero id.
    String itemid; // Artifact id.
    bool isbuy = false;
    Value itemData; // The artifact's row.
    int coin = 0;

    void setGoods(int position, const Value& offer); // [hero id, artifact id, bought flag]
};
