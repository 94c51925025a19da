/*
 * Starts the game at places with suitable ground, captures the drawn picture and judges it by the
 * brightness of lines of pixels. Most checks compare a line with its neighbours or with the same
 * line before a change, so they don't depend on exact colours. The last test counts red pixels in
 * the corner of the mini map instead.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "devtools/start_point.h"
#include "field/actors/field_damage.h"
#include "field/actors/treasure_boxes.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

constexpr int kVisibleDifference = 9;  // out of 765; soft shades overlap and differ by this much

/// Returns how light a line of snow is, without its tufts and shades.
int lightness(const rt::Image& picture, int left, int top, int x_step, int y_step, int length) {
    std::vector<int> brightness;
    for (int i = 0; i < length; ++i) {
        const rt::Rgba8 pixel = picture.at(left + i * x_step, top + i * y_step);
        brightness.push_back(pixel.r + pixel.g + pixel.b);
    }
    // Takes the value that would stand three quarters of the way up if the line were sorted, such
    // as index 75 of 100. Dark shades and a few bright spots therefore don't decide the result.
    // The length must be at least 1, or there would be no value to read.
    const auto light = brightness.begin() + length * 3 / 4;
    std::ranges::nth_element(brightness, light);
    return *light;
}

}  // namespace

TEST(MapPicture, HasNoLinesBetweenCellsInAnyWindow) {
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{35, 55, 26}}, .quest = 20},
                   assets_folder() + "/story/quests.txt");
    // Cells meet at different fractions of a pixel in each size, so a line may show in one window
    // and not in another. The first pair also gives the type of the other two.
    for (const auto& [width, height] : {std::pair(568, 320), {1000, 563}, {1366, 768}}) {
        game.machine.set_resolution(width, height, false);
        game.run_frames(10);
        const rt::Image picture = game.machine.capture();
        // The sample positions are worked out from this size, so a picture of another size would
        // make them meaningless.
        ASSERT_EQ(picture.width, width);
        // In a window of 1000 by 563 this is x from 100 to 399 and y from 281 to 449, which leaves
        // out the party in the middle.
        const int left = width / 10, right = width * 2 / 5, top = height / 2, low = height * 4 / 5;
        // Snow has lighter and darker patches, so a visible line is one that is darker than both
        // sides of it.
        const auto column = [&](int x) { return lightness(picture, x, top, 0, 1, low - top); };
        const auto row = [&](int y) { return lightness(picture, left, y, 1, 0, right - left); };
        // The darker of the two sides is the measure, so a gradual change passes. With sides of
        // 600 and 580, a column must be lighter than 571. The distance of two pixels also finds
        // lines up to three pixels wide.
        for (int x = left; x < right; ++x)
            EXPECT_GT(column(x), std::min(column(x - 2), column(x + 2)) - kVisibleDifference) << x;
        for (int y = top; y < low; ++y)
            EXPECT_GT(row(y), std::min(row(y - 2), row(y + 2)) - kVisibleDifference) << y;
    }
}

TEST(MapPicture, EdgesAreNotDarkerWhenZoomedOut) {
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{18, 15, 73}}, .quest = 18},
                   assets_folder() + "/story/quests.txt");
    game.machine.set_resolution(1136, 640, false);
    game.run_frames(30);
    // The zoom is set after the map has settled, and a single frame draws it.
    game.app.sys->layer_zoom[1] = 0.6F;
    game.run_frames(1);
    const rt::Image picture = game.machine.capture();
    const auto ground = [&](int y) { return lightness(picture, 300, y, 1, 0, 100); };
    // The second row is nearer to the lower edge, so an edge that darkens would make the two
    // differ.
    EXPECT_NEAR(ground(500), ground(560), kVisibleDifference);
}

TEST(MapPicture, GlowingCharactersAreBrighter) {
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{2, 30, 15}}, .quest = 12},
                   assets_folder() + "/story/quests.txt");
    game.run_frames(10);
    const auto light = [&] {
        const rt::Image picture = game.machine.capture();
        const int breast = picture.height * 46 / 100;
        // Six pixels around the middle of the picture, where the party's leader stands. In a
        // picture 1136 wide, they are x from 565 to 570.
        return lightness(picture, picture.width / 2 - 3, breast, 1, 0, 6);
    };
    const int before = light();
    game.app.gchr_blend_add_cnt[game.app.plyIdx] = 3;
    game.app.gchr_blend_add_num[game.app.plyIdx] = 80;
    game.run_frames(1);
    // The margin is more than ten times the visible difference, so ordinary changes of the picture
    // can't account for it.
    EXPECT_GT(light(), before + 100);
}

/// Burning ground hurts the party several times a second. The screen stays red the whole time,
/// because flashing that fast makes some people ill.
TEST(MapPicture, StaysRedWhileTheGroundHurts) {
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{35, 55, 26}}, .quest = 20},
                   assets_folder() + "/story/quests.txt");
    game.run_frames(10);
    const auto light = [&] {
        const rt::Image picture = game.machine.capture();
        // The line spans the whole width, so the result stands for the screen and not for the
        // party in its middle.
        return lightness(picture, 0, picture.height / 2, 1, 0, picture.width);
    };
    const int before = light();
    std::vector<int> hurt;
    for (int frame = 0; frame < 60; ++frame) {
        // Hurts the party in frames 0, 15, 30 and 45, so the red must last from one hit to the
        // next.
        if (frame % 15 == 0) show_field_damage(game.app, 1);
        game.run_frames();
        hurt.push_back(light());
    }
    const auto [darkest, lightest] = std::ranges::minmax(hurt);
    // If the brightness was 600 before, even the lightest frame must stay below 540, and the
    // frames may differ by less than 30. The first limit proves the red, the second that it
    // doesn't flash.
    EXPECT_LT(lightest, before * 9 / 10);
    EXPECT_LT(lightest - darkest, before / 20);
}

TEST(MapPicture, MiniMapShowsOnlyFullTreasureBoxes) {
    // The mini map is hidden while the map's name is shown. The name's count of 180 has run out
    // after this many frames.
    constexpr int kCave = 14, kNameIsGone = 260;
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{kCave, 40, 37}}, .quest = 12},
                   assets_folder() + "/story/quests.txt");
    set(game.app, saved::treasure_sight_steps, 100);
    const auto count_red_pixels = [&](int frames) {
        game.run_frames(frames);
        const rt::Image picture = game.machine.capture();
        int pixel_count = 0;
        // Looks at the upper left fifth of the picture in both directions, so red things elsewhere
        // don't count.
        for (int y = 0; y < picture.height / 5; ++y) {
            for (int x = 0; x < picture.width / 5; ++x) {
                const rt::Rgba8 pixel = picture.at(x, y);
                // The condition counts as 1 or 0.
                pixel_count += pixel.r > 200 && pixel.g < 60 && pixel.b < 60;
            }
        }
        return pixel_count;
    };
    EXPECT_GT(count_red_pixels(kNameIsGone), 0);
    // Opening the boxes is the one change between the two counts. That the red pixels then vanish
    // shows that they were the marks of full boxes.
    for (int box = 0; box < get_map_item_cnt(kCave); ++box) tbox_open(game.app, kCave, box);
    EXPECT_EQ(count_red_pixels(1), 0);
}
