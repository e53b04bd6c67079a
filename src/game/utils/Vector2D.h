/*
 * Geometry on a pair of doubles, in Cartesian and polar terms. Length and angle aren't stored:
 * they are worked out from x and y on demand, and their setters write both coordinates back
 * through setPolar. The arithmetic from add to divide, and perp, give new vectors, while zero,
 * normalize, truncate and reverse change the vector and return it for chaining.
 */
#pragma once

#include "platform/value/Value.h"

#include <cmath>

// A vector of the plane, in units of the display; angles are radians. What changes it answers the vector
// itself.
class Vector2D {
public:
    double x = 0, y = 0;

    Vector2D() = default;
    Vector2D(double x, double y)
        : x(x)
        , y(y)
    {
    }
    Vector2D clone() const { return *this; }

    Vector2D& zero()
    {
        x = y = 0;
        return *this;
    }
    bool isZero() const { return x == 0 && y == 0; }

    // Setting one of the two keeps the other.
    double lengthSQ() const { return x * x + y * y; }
    double length() const { return std::sqrt(lengthSQ()); }
    // angle() is read before setPolar writes x and y. The zero vector has the angle 0, so a length
    // of 5 turns it into (5, 0).
    void setLength(double value) { setPolar(value, angle()); }
    double angle() const { return std::atan2(y, x); }
    void setAngle(double value) { setPolar(length(), value); }

    Vector2D& normalize() // The zero vector points along x.
    {
        const double size = length();
        if (size == 0) {
            x = 1;
            return *this;
        }
        x /= size;
        y /= size;
        return *this;
    }
    bool isNormalized() const { return length() == 1; }
    Vector2D& truncate(double max)
    {
        // Even a vector that is short enough is rebuilt from its angle, so its coordinates can
        // shift by a rounding error.
        setLength(std::min(max, length()));
        return *this;
    }
    Vector2D& reverse()
    {
        x = -x;
        y = -y;
        return *this;
    }

    double dotProd(const Vector2D& other) const { return x * other.x + y * other.y; }
    double crossProd(const Vector2D& other) const { return x * other.y - y * other.x; }
    Vector2D perp() const { return { -y, x }; }
    int sign(const Vector2D& other) const
    {
        // This product equals crossProd(other). For (1, 0) and (0, -1) it is -1; vectors on one
        // line give 0 and count as 1.
        return perp().dotProd(other) < 0 ? -1 : 1;
    } // On which side it lies.
    // Takes copies, so normalizing leaves the caller's vectors alone. The angle has no sign;
    // sign() tells the side.
    static double angleBetween(Vector2D first, Vector2D second)
    {
        if (!first.isNormalized())
            first.normalize();
        if (!second.isNormalized())
            second.normalize();
        return std::acos(first.dotProd(second));
    }

    double distSQ(const Vector2D& other) const { return other.subtract(*this).lengthSQ(); }
    double dist(const Vector2D& other) const { return std::sqrt(distSQ(other)); }

    Vector2D add(const Vector2D& other) const { return { x + other.x, y + other.y }; }
    Vector2D subtract(const Vector2D& other) const { return { x - other.x, y - other.y }; }
    Vector2D multiply(double value) const { return { x * value, y * value }; }
    Vector2D divide(double value) const { return { x / value, y / value }; }
    bool equals(const Vector2D& other) const { return x == other.x && y == other.y; }

    String toString() const { return "[Vector2D (x:" + numberToText(x) + ", y:" + numberToText(y) + ")]"; }

private:
    void setPolar(double length, double angle)
    {
        x = std::cos(angle) * length;
        y = std::sin(angle) * length;
    }
};
