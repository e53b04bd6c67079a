/*
 * Points, upright rectangles and affine matrices in doubles, all plain values whose methods return
 * new ones. Matrices chain from the inner to the outer one with then, and inverse leads back.
 */
#pragma once

#include <algorithm>
#include <cmath>

struct Point {
    double x = 0, y = 0;
    bool operator==(const Point&) const = default;
};

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    bool isEmpty() const { return width <= 0 || height <= 0; }
    // The right and lower edges are outside, so rectangles side by side do not share a point.
    bool contains(Point point) const
    {
        return point.x >= x && point.y >= y && point.x < right() && point.y < bottom();
    }
    // Rectangles that do not meet give a size of 0, never a negative one.
    Rect intersection(const Rect& other) const
    {
        const double left = std::max(x, other.x), top = std::max(y, other.y);
        return { left, top, std::max(0.0, std::min(right(), other.right()) - left),
            std::max(0.0, std::min(bottom(), other.bottom()) - top) };
    }
    // An empty rectangle still counts with its position: one of no size at (0, 0) stretches the
    // result to there.
    Rect united(const Rect& other) const
    {
        const double left = std::min(x, other.x), top = std::min(y, other.y);
        return { left, top, std::max(right(), other.right()) - left,
            std::max(bottom(), other.bottom()) - top };
    }
    bool operator==(const Rect&) const = default;
};

// Maps (x, y) to (a x + c y + tx, b x + d y + ty).
struct Matrix {
    double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    Point apply(Point point) const
    {
        return { a * point.x + c * point.y + tx, b * point.x + d * point.y + ty };
    }
    // First this one, then the outer one.
    Matrix then(const Matrix& outer) const
    {
        return { outer.a * a + outer.c * b, outer.b * a + outer.d * b, outer.a * c + outer.c * d,
            outer.b * c + outer.d * d, outer.a * tx + outer.c * ty + outer.tx,
            outer.b * tx + outer.d * ty + outer.ty };
    }
    double determinant() const { return a * d - b * c; }
    // Tested against a small limit, as inverse divides by the determinant; a scale of 1e-7 both
    // ways already counts as flat.
    bool isInvertible() const { return std::abs(determinant()) > 1e-12; }
    Matrix inverse() const // Of an invertible one only.
    {
        // Scale 2 with tx 10 gives scale 0.5 with tx -5: 1 goes to 12 and back to 1.
        const double scale = 1 / determinant();
        return { d * scale, -b * scale, -c * scale, a * scale, (c * ty - d * tx) * scale,
            (b * tx - a * ty) * scale };
    }
    // The upright box around the mapped rectangle: a quarter turn makes 4 x 10 of 10 x 4.
    Rect applyToBounds(const Rect& rect) const;
    bool operator==(const Matrix&) const = default;
};
