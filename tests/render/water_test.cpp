/*
 * Checks how deep characters sink into soft ground and where their reflections appear, first with
 * surfaces from tile tables and then with surfaces added to the map. The fixture builds a small
 * map and a figure with red shoes, whose colours tell which part of it is reflected. Cells are 60
 * pixels wide and high, so the middle column covers x 120 to 179.
 */
#include "render/water.h"

#include <gtest/gtest.h>

#include "render/textures.h"
#include "runtime/texture.h"
#include "state/save_layout.h"
#include "support/screen.h"

using namespace seirinki;
using rt::Rgba8;

namespace {

constexpr List<SYSDAT::SinkingTile> kFloors{"floors", {{5, 50, 0, 30}}};
constexpr List<SYSDAT::MirroringTile> kWaters{"waters", {{5, 7, 10}}};

/// A map of 5 × 5 cells, with water and sand in its middle column.
struct Water : testing::Test, RenderedGame {
    Water() {
        set(app, saved::map, 1);  // tile set 5
        app.map_size_x = app.map_size_y = 5;
        for (int x = 0; x < 5; ++x) {
            for (int y = 0; y < 5; ++y) app.map_ex_data[x][y] = app.map_ex_data2[x][y] = -1;
        }
        for (int y = 0; y < 5; ++y) {
            app.map_data_put[2][y] = 7;
            app.map_ex2_data[2][y] = 50;
        }
        rt::Image person(60, 60, {0, 0, 200, 255});
        // Ten rows of 60 pixels, from row 50 down to the feet.
        std::fill_n(&person.at(0, 50), 600, Rgba8{200, 0, 0, 255});  // red shoes
        set_texture(app, 1, std::make_shared<rt::Texture>(person, rt::Filter::nearest));
        // Marks the image as loaded, since -1 stands for a sheet that is missing.
        sys.shared_data.all_img[1] = 1;
    }
};

}  // namespace

TEST_F(Water, CharactersSinkIntoSoftFloors) {
    EXPECT_EQ(GetSink(app, 130, 60, kFloors), 0);
    // Halfway down the cell, which begins at y 60, the depth is half of the 30 in the table.
    EXPECT_EQ(GetSink(app, 130, 90, kFloors), 15);
    EXPECT_EQ(GetSink(app, 70, 90, kFloors), 0);
    // A place left of the map has no cell and must give 0.
    EXPECT_EQ(GetSink(app, -500, 90, kFloors), 0);
}

TEST_F(Water, ReflectionsStartAtTheFeetAndOnlyOnWater) {
    app.map_ex_data[2][2] = 3;  // a bridge over the third cell
    // The figure covers x 90 to 149, so its left half stands over land and its right half over
    // water.
    CharaShadowDraw(app, 1, 90, 10, {0, 0, 60, 60}, Vec2(1), kWaters);
    const rt::Image seen = render_frame();
    EXPECT_EQ(seen.at(100, 75), (Rgba8{0, 0, 0, 255})) << "there should be no reflection on land";
    EXPECT_EQ(seen.at(130, 65), (Rgba8{0, 0, 0, 255}))
        << "there should be no reflection above the water line";
    // The reflection has half the strength of the figure: 200 becomes 100 on the black ground.
    EXPECT_NEAR(seen.at(130, 90).b, 100, 2);
    EXPECT_EQ(seen.at(130, 90).r, 0);
    CharaShadowDraw(app, 1, 90, 22, {0, 0, 60, 60}, Vec2(1), kWaters);
    EXPECT_NEAR(render_frame().at(130, 75).r, 100, 2)
        << "the reflection should begin with the shoes";
    CharaShadowDraw(app, 1, 90, 70, {0, 0, 60, 60}, Vec2(1), kWaters);
    EXPECT_EQ(render_frame().at(130, 150), (Rgba8{0, 0, 0, 255}))
        << "there should be no reflection under the bridge";
}

TEST_F(Water, MapsCanAddReflectingAndSoftSurfaces) {
    // The corners are given in cells. Without a fifth number the surface reflects but isn't soft,
    // as the depth of 0 further down shows.
    add_surface(app, {1, 1, 3, 3});
    CharaShadowDraw(app, 1, 90, 30, {0, 0, 60, 60});
    EXPECT_EQ(render_frame().at(110, 79), (Rgba8{0, 0, 0, 255}))
        << "there should be no reflection on the shore";
    // Rendering has emptied the frame, so the figure has to be drawn again for the second point.
    CharaShadowDraw(app, 1, 90, 30, {0, 0, 60, 60});
    EXPECT_NEAR(render_frame().at(110, 85).r, 100, 2)
        << "the reflection should begin with the shoes";

    const int row = 60;
    EXPECT_EQ(GetSink(app, 120, row), 0);
    add_surface(app, {1, 1, 3, 3, 15});
    EXPECT_EQ(GetSink(app, 120, row), 15);
    // The soft ground begins at x 60, and 18 pixels before it the depth lies between 0 and the
    // full 15.
    EXPECT_GT(GetSink(app, 42, row), 0)
        << "the party should also sink in at the edge of the soft ground";
    EXPECT_LT(GetSink(app, 42, row), 15);
    clear_surfaces(app);
    EXPECT_EQ(GetSink(app, 120, row), 0);
}
