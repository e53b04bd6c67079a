#pragma once

#include "game/base/Component.h"

#include <vector>

class Image;

// A row or a column of stars, filled ones first.
class C_Star final : public Component {
public:
    static constexpr std::string_view kRow = "left", kColumn = "top";
    static constexpr int kSpread = -1;

    // Without an empty star only the filled ones show. With a length h the stars are spread over it, or stand
    // gap apart; without one they stand side by side.
    C_Star(int star, int max, int gap = kSpread, const String& star1 = {}, const String& star2 = {},
        double h = 0, std::string_view direction = kRow);

    void update(int star, int max, const String& star1 = {}, const String& star2 = {});
    // The first places of a row, the last ones of a column.
    void skin(int index, const String& source);
    void color(int index, uint32_t color = 0xFF0000);

    double width() const override { return m_width * scaleX(); }
    double height() const override { return m_height * scaleY(); }

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "stars"; }

private:
    void build();
    std::vector<Ref<Image>> places(int count) const;

    int m_filled, m_max;
    int m_gap;
    String m_star1, m_star2;
    const double m_length;
    const bool m_isRow;
    double m_width = 0, m_height = 0;
    std::vector<Ref<Image>> m_stars;
};
