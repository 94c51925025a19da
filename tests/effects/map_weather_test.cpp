/*
 * Checks the tint, the snow and the sunlight that a map area puts over the picture.
 * `MapAtmosphere::update` takes the current view and moves the fades on by one step with each
 * call, so it is called before drawing and once for each frame. The tests move the view between
 * areas and then look at the tint's colour or at pixels of the frame.
 */
#include "effects/map_weather.h"

#include <gtest/gtest.h>

#include "effects/screen_effects.h"
#include "render/shapes.h"
#include "state/save_layout.h"
#include "support/screen.h"

using namespace seirinki;

TEST(MapAtmosphere, TintsFadeBetweenAreas) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    MapAtmosphere::add_tint(app, {0, 0, 0, 4000, 4000}, {0, 0, 1, 0.5F}, false);
    // The red area covers x from 700 to 2700 and lies over the blue one, which covers everything
    // up to 4000.
    MapAtmosphere::add_tint(app, {0, 700, 0, 2000, 4000}, {1, 0, 0, 0.5F}, false);
    const auto blue = [&](int x) {
        return MapAtmosphere::update(app, {0, x, 0, 1136, 640}).colour.b;
    };
    // The view is 1136 wide, so its middle is at 568 here, left of the red area. At 200 the middle
    // is 768, inside it.
    EXPECT_FLOAT_EQ(blue(0), 1) << "the tint should have its full strength right after the arrival";
    // The first step after the change has begun to fade, but most of the blue is still there.
    const float next = blue(200);
    EXPECT_GT(next, 0.8F);
    EXPECT_LT(next, 1);
    for (int frame = 0; frame < 120; ++frame) blue(200);
    EXPECT_LT(blue(200), 0.01F);
    // The view jumps by 2500 in a single step and its middle is now at 3268, beyond the red area.
    // A fade would give a value below 1 here.
    EXPECT_FLOAT_EQ(blue(2700), 1)
        << "when the party goes through a door, the tint should change at once";
    MapAtmosphere::clear(app);
    EXPECT_EQ(MapAtmosphere::update(app, {0, 0, 0, 1136, 640}).colour.a, 0);
}

TEST(MapAtmosphere, SnowFallsOnlyInItsArea) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    MapAtmosphere::add_weather(app, {0, 0, 0, 2000, 2000}, MapAtmosphere::Weather::snow);
    const auto count_snow_pixels = [&](int x, GraphicsQuality quality) {
        screen.set_quality(quality);
        // The background is black, so each pixel with a red above 100 must be snow.
        fillRectRGB(app, 0, 0, 1136, 640, 0xff000000u);
        MapAtmosphere::update(app, {0, x, 0, 1136, 640});
        MapAtmosphere::draw_weather(app, {x, 0});
        const auto frame = screen.render_frame();
        int count = 0;
        for (int y = 0; y < 640; ++y) {
            for (int column = 0; column < 1136; ++column) count += frame.at(column, y).r > 100;
        }
        return count;
    };
    const int few = count_snow_pixels(0, GraphicsQuality::low);
    EXPECT_GT(few, 200);
    EXPECT_GT(count_snow_pixels(0, GraphicsQuality::standard), few)
        << "a higher graphics quality should show more snow";
    // The snow's area ends at 2000, so a view that begins at 4000 is wholly outside.
    EXPECT_EQ(count_snow_pixels(4000, GraphicsQuality::standard), 0);
}

TEST(MapAtmosphere, SunShinesOutdoorsByDay) {
    RenderedGame screen;
    GameLib& app = screen.app;
    screen_effects_init(app);
    screen.set_quality(GraphicsQuality::high);
    const auto is_sunny = [&] {
        const MapLightCtrl::Zone view{0, 0, 0, 1136, 640};
        fillRectRGB(app, 0, 0, 1136, 640, 0xff404040u);
        MapAtmosphere::update(app, view);
        MapAtmosphere::draw_sun_and_shade(app, view);
        // The pixel near the upper left corner was 0x40 before, so a higher value means that the
        // sun has brightened it.
        return screen.render_frame().at(2, 2).r > 0x40;
    };
    EXPECT_FALSE(is_sunny()) << "larger buildings have no tint";
    // The tint is fully transparent and changes no colour. Its presence alone marks the area as
    // outdoors.
    MapAtmosphere::add_tint(app, {0, 0, 0, 4000, 4000}, {0, 0, 0, 0}, false);
    EXPECT_TRUE(is_sunny());
    set(app, saved::tint_mode, 1);
    set(app, saved::tint_opacity, 50);
    EXPECT_FALSE(is_sunny()) << "a scene has made it night";
    set(app, saved::tint_mode, 0);
    // The tint is still there, but a wall zone around the whole view takes precedence over it.
    MapLightCtrl::Create(app, {MapLightCtrl::Zone::kWall, 0, 0, 1136, 640});
    EXPECT_FALSE(is_sunny()) << "this is a room";
}
