#pragma once

#include "game/base/ItemBase.h"

#include <optional>

// Names a feature that has just opened, and points to its building. Its data is a city hint.
class ItemGuide final : public ItemBase {
public:
    static constexpr int kLeft = 0, kRight = 1, kDown = -1;

    void init() override;
    void clear() override;

    std::optional<int> direction() const { return m_direction; }
    void setDirection(int direction);

    double width() const override;
    double height() const override;
    std::string_view typeName() const override { return "hint"; }

private:
    void showEffect(int direction);

    Ref<Container> m_content, m_box;
    Ref<Node> m_arrow;
    double m_arrowLength = 0, m_height = 0;
    std::optional<int> m_direction;
};
