#pragma once

#include "game/base/ItemBase.h"
#include "platform/display/Geometry.h"

class C_TextField;
class NineSlice;

// The player's own zones, or a group of zones: {name, group}, the first without a group.
class ItemServiceList final : public ItemBase {
public:
    ItemServiceList();
    ~ItemServiceList() override;

    void init() override;
    void clear() override;
    double width() const override;
    double height() const override;

    void showSelected(); // As the model says.

private:
    void touched(Event& event);
    void select();

    Ref<NineSlice> m_plate, m_selectedPlate;
    Ref<C_TextField> m_name;
    Point m_touchBegan;
};
