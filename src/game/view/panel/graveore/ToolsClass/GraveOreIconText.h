#pragma once

#include "game/base/Component.h"

// An amount of a mine's output behind its icon. Its y is the middle of the line.
class GraveOreIconText final : public Component {
public:
    GraveOreIconText(String type, String text, uint32_t color);

    void init() override;
    double width() const override { return m_width; }

private:
    const String m_type, m_text;
    const uint32_t m_color;
    double m_width = 0;
};
