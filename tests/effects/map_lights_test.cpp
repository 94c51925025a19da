/*
 * Places lamps, walls and pits on a map, draws the light over a plain background and measures
 * single pixels of the frame. Points are given in map coordinates and the view begins at (600,
 * 800), so both helpers subtract that before they read a pixel. The first test measures brightness
 * and the second one the colour of the light in the dark.
 */
#include "effects/map_lights.h"

#include <gtest/gtest.h>

#include "effects/screen_effects.h"
#include "render/shapes.h"
#include "state/save_layout.h"
#include "support/screen.h"

using namespace seirinki;
using MapLightCtrl::Zone;

namespace {
constexpr int kLamp = 1;  ///< a type of `Zone`
}

TEST(MapLights, ShineUpToTheNextWall) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    constexpr int kInvalidType = 9;
    MapLightCtrl::Create(app, {kLamp, 1000, 1000, 60, 60});  // its middle: (1030, 1030)
    // This wall covers x from 1070 to 1090, between the lamp and the point at 1100 that must stay
    // dark.
    MapLightCtrl::Create(app, {Zone::kWall, 1070, 940, 20, 180});
    MapLightCtrl::Create(app, {Zone::kWall, 940, 900, 300, 300});  // the room around them
    // A zone of an unknown type must neither give light nor disturb the others.
    MapLightCtrl::Create(app, {kInvalidType, 0, 0, 10, 10});
    screen.set_quality(GraphicsQuality::standard);
    const auto light = [&](int x, int y) {
        // The background is painted anew for each measurement, or the light of earlier calls would
        // add up. Its red is 0x10, which is subtracted below, so 0 means no light.
        fillRectRGB(app, 0, 0, 1136, 640, 0xff101020u);
        MapLightCtrl::Draw(app, {600, 800}, {Zone::kWall, 600, 800, 1136, 640});
        return screen.render_frame().at(x - 600, y - 800).r - 0x10;
    };
    EXPECT_GT(light(1030, 1030), 70);
    EXPECT_GT(light(980, 1030), light(950, 1030)) << "the light should be weaker farther away";
    EXPECT_GT(light(950, 1030), 10);
    // The room begins at x = 940, so 950 is just inside and 930 just outside.
    EXPECT_EQ(light(930, 1030), 0) << "there should be no light outside of the room";
    EXPECT_EQ(light(1100, 1030), 0) << "there should be no light behind the wall";
    screen.set_quality(GraphicsQuality::low);
    // At low quality `Draw` adds no light, even in the middle of the lamp.
    EXPECT_EQ(light(1030, 1030), 0);
    MapLightCtrl::Clear(app);
    EXPECT_FALSE(MapLightCtrl::IsActive(app));
}

TEST(MapLights, DontTintPitsNorWalls) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    screen.set_quality(GraphicsQuality::low);
    MapLightCtrl::Create(app, {kLamp, 1000, 1000, 60, 60});
    MapLightCtrl::Create(app, {Zone::kPit, 990, 1050, 120, 90});
    MapLightCtrl::Create(app, {Zone::kWall, 1140, 960, 90, 60});
    // Grey has equal red and blue, and black darkness keeps them equal. A difference can therefore
    // only come from the lamp's light.
    fillRectRGB(app, 0, 0, 1136, 640, 0xff404040u);
    const Zone view{Zone::kWall, 600, 800, 1136, 640};
    MapLightCtrl::DrawDarkness(app, {600, 800}, view, view, {0, 0, 0, 0.5F});
    const auto& frame = screen.render_frame();
    const auto warmth = [&](int x, int y) {
        const auto pixel = frame.at(x - 600, y - 800);
        return pixel.r - pixel.b;
    };
    EXPECT_GT(warmth(1030, 1000), 10);
    // This point is inside the pit, which covers x from 990 to 1110 and y from 1050 to 1140.
    EXPECT_EQ(warmth(1040, 1095), 0);
    EXPECT_EQ(warmth(1222, 1014), 0) << "there should be no light behind the corner of the wall";
}
