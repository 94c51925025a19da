#include "render/geometry.h"

#include <gtest/gtest.h>

#include <string>

#include "render/angles.h"

using namespace seirinki;

namespace {

/// Returns which quarter of a picture a texture coordinate lies in, as a letter: a b above, d c
/// below.
char quarter_of(Vec2 uv) {
    const bool is_left = uv.x<0.5f, is_above = uv.y> 0.5f;
    if (is_above) return is_left ? 'a' : 'b';
    return is_left ? 'd' : 'c';
}

std::string quarters_of(const Quad& uv) {
    std::string text;
    for (const Vec2& corner : uv) text += quarter_of(corner);
    return text;
}

}  // namespace

TEST(Geometry, TextureCoordinatesAreRotatedAndMirrored) {
    // The quarters shown at the top left, top right, bottom right and bottom left.
    const std::pair<int, const char*> cases[] = {{0, "abcd"}, {1, "badc"}, {2, "dcba"}, {3, "cdab"},
                                                 {4, "cbad"}, {5, "dabc"}, {6, "abcd"}, {7, "badc"},
                                                 {8, "adcb"}, {9, "bcda"}, {-1, "badc"}};
    for (const auto& [hanten, expected] : cases) {
        EXPECT_EQ(quarters_of(cut_uv(Vec2(1.0f / 64), {0, 0, 64, 64}, 0, hanten)), expected)
            << hanten;
    }
}

TEST(Geometry, InsetExcludesNeighbouringPatterns) {
    const Quad uv = cut_uv(Vec2(1.0f / 256), {0, 0, 16, 16}, 0.5f, 0);
    EXPECT_FLOAT_EQ(uv[0].x, 0.5f / 256);
    EXPECT_FLOAT_EQ(uv[2].x, 15.5f / 256);
    EXPECT_FLOAT_EQ(uv[0].y, 1 - 0.5f / 256);
}

TEST(Geometry, TurnsClockwise) {
    const Quad turned = seirinki::rotated({Vec2(10, 0), {}, {}, {}}, 90, {0, 0});
    EXPECT_NEAR(turned[0].x, 0, 1e-4);
    EXPECT_NEAR(turned[0].y, 10, 1e-4);
}

TEST(Angles, PointFromOnePlaceToAnother) {
    const struct {
        int x, y, degrees;
    } cases[] = {{0, 0, 0},    {10, 0, 0},    {0, -10, 90},  {-10, 0, 180},
                 {0, 10, 270}, {10, -10, 46}, {10, 10, 314}, {3, -4, 53}};
    for (const auto& c : cases) EXPECT_EQ(sub_deg_get(5, 7, 5 + c.x, 7 + c.y), c.degrees);
}
