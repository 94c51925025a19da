/*
 * Puts the game at chosen points of the story or warps it between maps, changes single saved
 * values, and checks what the map rules make of them. Some tests ask the rule functions directly
 * for a displayed cell, a light or a tint. Others run frames and look at characters or at how much
 * of the picture is lit.
 */
#include <gtest/gtest.h>

#include <set>

#include "devtools/start_point.h"
#include "effects/effect_state.h"
#include "effects/map_overrides.h"
#include "effects/map_weather.h"
#include "field/actors/carrying.h"
#include "field/actors/collisions.h"
#include "field/actors/warps.h"
#include "field/map/map_effects.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

// Fills in the warp fields by hand and requests the change of map. The location is a separate
// argument, so a known map can be loaded as a place where nobody lives.
void travel(Game& game, int map, int location_id) {
    constexpr int kOtherMap = 6, kOnFoot = 2, kArrivalFrames = 60;
    GameLib& app = game.app;
    set(app, saved::location, location_id);
    // The field holds four times the map number, so map 1 is stored as 4. The goal is column 20,
    // row 17, in pixels.
    app.worpMap = 4 * map;
    app.worpPosX = 20 * 60;
    app.worpPosY = 17 * 60;
    app.worpMuki = 3;
    app.worpFlg = kOnFoot;
    set(app, saved::map_change_request, kOtherMap);
    // The checks after this call need the new map in place, so the frames cover the whole change.
    game.run_frames(kArrivalFrames);
}

}  // namespace

/// Some places and things look different from what they are, such as a hidden passage. Uses the
/// practice map, which contains all kinds of them.
TEST(MapRules, OverridesChangeHowCellsLook) {
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{35, 38, 16}}, .quest = 20},
                   assets_folder() + "/story/quests.txt");
    GameLib& app = game.app;
    // Asks again at each call, so the same expression shows the cell before and after the saved
    // value changes.
    const auto passage_cell = [&] { return MapOverrides::displayed_cell(app, 43, 15); };
    EXPECT_EQ(passage_cell().x, 42) << "the hidden passage should look like the wall beside it";
    EXPECT_EQ(passage_cell().y, 15);
    set(app, saved::passage_steps, 10);
    EXPECT_EQ(passage_cell().x, 43);

    constexpr int kNoTrees = 228;
    EXPECT_TRUE(MapOverrides::displayed_cell(app, 30, 14).has_objects);
    set(app, saved::save_byte(kNoTrees), 1);
    EXPECT_FALSE(MapOverrides::displayed_cell(app, 30, 14).has_objects);

    // The set keeps one entry for each different height. The heights must repeat exactly, so 200
    // frames leave just seven entries.
    std::set<float> heights;
    for (int i = 0; i < 200; ++i) {
        heights.insert(MapOverrides::displayed_cell(app, 43, 3).objects_y_offset);
        game.run_frames(1);
    }
    EXPECT_EQ(heights.size(), 7) << "the raft should move up and down with the waves";
}

TEST(MapRules, EmptyMapHasNoCharactersAndCanBeLeft) {
    constexpr int kNobodyThere = 999, kVillage = 1;
    Game game;
    game.go_to_village();
    GameLib& app = game.app;
    travel(game, kVillage, kNobodyThere);
    // The game must still be in its field phase, or the party couldn't travel back below.
    EXPECT_EQ(app.gamPha, kPhaseField);
    EXPECT_EQ(app.eveChrCnt, 0);
    EXPECT_LT(game.lit_fraction(), 0.01) << "the empty map should be dark";
    travel(game, kVillage, kVillage);
    EXPECT_GT(app.eveChrCnt, 5);
    EXPECT_GT(game.lit_fraction(), 0.5);
}

/// After a door, the screen opens around the party before the characters on the map move again.
/// Therefore a carried thing must be in its place immediately.
TEST(MapRules, CarriedObjectFollowsThroughADoor) {
    constexpr int kIrisWaits = 2, kDown = 3;
    Game game;
    game.go_to_village();
    game.run_frames(60);
    GameLib& app = game.app;
    // The search has no upper limit. It relies on the village having at least one living character
    // besides the party.
    int somebody = 1;
    while (!gchr_chk_life(app, somebody)) ++somebody;
    lift_character(app, somebody);
    chara_worp(app, app.gchr_x[app.plyIdx] + 600, app.gchr_y[app.plyIdx], kDown);
    // In this state the screen is still opening and characters don't move yet. Without it, the
    // carried person could catch up by ordinary movement and the test would prove nothing.
    app.efe_wait_pha = kIrisWaits;
    // One frame is the whole allowance, because the player would see a thing that arrives later.
    game.run_frames(1);
    EXPECT_EQ(app.gchr_x[somebody], app.gchr_x[app.plyIdx]);
}

/// In セレナ, the night ends while the player sees the map. The lamps stay on until the screen is
/// dark, so that they don't visibly go out.
TEST(MapRules, NightLampsGoOutWhileTheScreenIsDark) {
    constexpr int kAfterDawn = 3;
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{1, 12, 7}}, .quest = 2},
                   assets_folder() + "/story/quests.txt");
    GameLib& app = game.app;
    // A reference, so that each size below is read after the latest reload.
    const auto& lights = app.sys->effects->light_zones;
    game.run_frames(60);
    const std::size_t by_night = lights.size();
    set(app, saved::quest_states[kAfterDawn], 1);
    reload_tints_and_weather(app);
    EXPECT_EQ(lights.size(), by_night);
    set(app, saved::screen_fill, 1);
    reload_tints_and_weather(app);
    // Fewer, not none: the map may have lights that don't depend on the night.
    EXPECT_LT(lights.size(), by_night);
}

TEST(MapRules, WorldMapIsDarkNearTownsAtNight) {
    Game game;
    start_in_story(game.machine, game.app, {.cell = {{0, 185, 179}}, .quest = 62},
                   assets_folder() + "/story/quests.txt");
    const auto darkness = [&](int x, int y) {
        return MapAtmosphere::tint_at(game.app, x * 60, y * 60).colour.a;
    };
    EXPECT_GT(darkness(185, 179), 0.4F) << "it should be dark in front of the gate of セレナ";
    // This point is 13 rows below the gate. It must be lighter than the gate but not yet clear,
    // which rules out a hard edge.
    EXPECT_GT(darkness(185, 192), 0.0F) << "the darkness should end gradually";
    EXPECT_LT(darkness(185, 192), darkness(185, 179));
    EXPECT_EQ(darkness(220, 200), 0);
}
