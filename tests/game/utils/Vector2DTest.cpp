/*
 * Checks that changing a vector's length keeps its direction and the reverse, and that the zero
 * vector counts as pointing along x.
 */
#include "game/utils/Vector2D.h"

#include <numbers>

TEST(Vector2D, keepsDirectionAndLengthApart)
{
    Vector2D vector(3, 4);
    // The length 5 is halved, and so are both parts.
    vector.truncate(2.5);
    EXPECT_NEAR(vector.x, 1.5, 1e-12);
    EXPECT_NEAR(vector.y, 2, 1e-12);
    Vector2D thrown(0, 80);
    thrown.setAngle(-std::numbers::pi / 4);
    EXPECT_NEAR(thrown.x, 56.5685, 1e-4);
    EXPECT_NEAR(thrown.y, -56.5685, 1e-4);
    // The cross product 3 * 0 - 4 * 1 is negative.
    EXPECT_EQ(Vector2D(3, 4).sign({ 1, 0 }), -1);
    EXPECT_NEAR(Vector2D::angleBetween({ 1, 0 }, { 0, 2 }), std::numbers::pi / 2, 1e-12);
}

TEST(Vector2D, theZeroVectorPointsAlongX)
{
    Vector2D zero;
    EXPECT_TRUE(zero.clone().normalize().equals({ 1, 0 }));
    EXPECT_TRUE(zero.truncate(5).isZero());
    zero.setLength(7);
    EXPECT_TRUE(zero.equals({ 7, 0 }));
}
