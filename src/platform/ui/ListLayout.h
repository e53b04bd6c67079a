#pragma once

#include <cstdint>

enum class RowAlign : uint8_t { Start, Center, End };

// How a list places its rows: below each other, side by side, or as tiles in lines.
struct ListLayout {
    enum class Kind : uint8_t { Vertical, Horizontal, TiledRows };

    Kind kind = Kind::Vertical;
    double gapAcross = 0; // Between neighbours in x.
    double gapDown = 0; // Between neighbours in y.
    double paddingLeft = 0, paddingTop = 0, paddingRight = 0, paddingBottom = 0;
    RowAlign horizontalAlign = RowAlign::Start;
    RowAlign verticalAlign = RowAlign::Start;

    static ListLayout vertical(double gap = 0, RowAlign align = RowAlign::Start)
    {
        return { .kind = Kind::Vertical, .gapDown = gap, .horizontalAlign = align };
    }
    static ListLayout horizontal(double gap = 0, RowAlign align = RowAlign::Start)
    {
        return { .kind = Kind::Horizontal, .gapAcross = gap, .verticalAlign = align };
    }
    static ListLayout tiledRows(double gapAcross = 0, double gapDown = 0, RowAlign align = RowAlign::Start)
    {
        return { .kind = Kind::TiledRows,
            .gapAcross = gapAcross,
            .gapDown = gapDown,
            .horizontalAlign = align,
            .verticalAlign = align };
    }

    bool operator==(const ListLayout&) const = default;
};
