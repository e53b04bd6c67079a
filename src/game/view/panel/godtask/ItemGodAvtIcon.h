#pragma once

#include "game/base/Component.h"

class ItemIcon;

// A hero in a quest's row. A tap offers the way to what the step asks of that hero.
class ItemGodAvtIcon final : public Component {
public:
    ItemGodAvtIcon(String hero, Value row);
    ~ItemGodAvtIcon() override;

    void init() override;
    void showSelect(bool isSelected);

private:
    void offerWay();

    const String m_hero;
    const Value m_row;
    Ref<ItemIcon> m_icon;
};
