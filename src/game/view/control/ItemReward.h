#pragma once

#include "game/base/ItemBase.h"

class C_TextField;

// An entry of a list of rewards or costs: an icon with the name below it, or with the count beside it. Its
// data is an EquipData or a record {id, count, style, index, color, scale}.
class ItemReward : public ItemBase {
public:
    static constexpr int kCountBeside = 0, kNameBelow = 1; // Styles

    void init() override;
    void layout() override;
    void clear() override;

    double width() const override { return m_width * scaleX(); }
    double height() const override { return m_height * scaleY(); }
    std::string_view typeName() const override { return "reward"; }

private:
    bool m_isNameBelow = false;
    Ref<Node> m_icon;
    Ref<C_TextField> m_label;
    double m_width = 0, m_height = 0;
};
