/*
 * Plays the world map in a whole game and checks that each change of vehicle updates two things
 * together: the saved vehicle state and whether the vehicle stands parked on the map. The fixture
 * first finds a shore, and most positions in the tests are measured from its `shore` and `row`.
 * Boarding and landing are triggered by injected keys, and frames must run after each one before
 * the state is read.
 */
#include "field/actors/vehicles.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "common/travel.h"
#include "field/actors/directions.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "input/keys.h"
#include "runtime/image.h"
#include "state/save_layout.h"
#include "support/paths.h"
#include "support/whole_game.h"

using namespace seirinki;

namespace {

/// The party on the world map, west of the sea, with a ship before it.
struct Vehicles : testing::Test {
    Vehicles() {
        game.go_to_village();
        wait_for_field();
        // Land with a shore to the right, and open sea beyond it.
        travel(184, 178);
        const int y = app.gchr_y[0] / kCellSize;
        // The search starts at the party's own column and ends at the last column before the sea,
        // so this row must have sea somewhere to the right.
        shore = app.gchr_x[0] / kCellSize;
        while (!is_sea(shore + 1, y)) ++shore;
        row = y;
        set(app, saved::ship_parked, 1);
        // The ship lies on the first sea cell, so the trip to `shore` puts the party directly to
        // the left of it.
        world_ride_pos_set(app, Vehicle::ship, {(shore + 1) * kCellSize, row * kCellSize, 0});
        travel(shore, row);
    }
    /// Whether a cell is sea: on this shore, only water blocks the party.
    bool is_sea(int mx, int my) {
        return is_blocked(app, mov_hit_chk(app, 0, mx * kCellSize, my * kCellSize, 0));
    }
    void wait_for_field() {
        // If the old map were still in the field phase, the loop would end at once, so three
        // frames let the trip begin. The limit of 600 turns a trip that never arrives into a
        // failure instead of a hang.
        game.run_frames(3);
        for (int i = 0; i < 600 && app.gamPha != kPhaseField; ++i) game.run_frames(1);
        game.run_frames(120);
        ASSERT_EQ(app.gamPha, kPhaseField);
    }
    void travel(int mx, int my) {
        travel_to(app, 0, {mx, my}, 0, MapEntry::walk_in);
        wait_for_field();
    }
    void press(rt::Key key, int frames) {
        const auto send = [&](bool down) {
            game.machine.inject_event({.code = static_cast<int>(key), .down = down});
        };
        send(true);
        game.run_frames(frames);
        send(false);
        game.run_frames(4);
    }
    void write_screenshot(const std::string& name) {
        const std::filesystem::path folder = assets_folder() + "/../screens";
        std::filesystem::create_directories(folder);
        rt::write_png(folder / (name + ".png"), game.machine.capture());
    }
    // The tests expect 0 on foot, 1 on the ship and 2 in the airship.
    int current_vehicle() const { return get(app, saved::vehicle_state); }

    Game game;
    GameLib& app = game.app;
    int shore = 0, row = 0;
};

TEST_F(Vehicles, ShipCanBeBoardedAndLeft) {
    write_screenshot("ship_parked");
    press(rt::Key::enter, 4);
    game.run_frames(60);
    EXPECT_EQ(current_vehicle(), 1);
    EXPECT_FALSE(world_flg_ride_map_get(app, Vehicle::ship));
    press(rt::Key::right, 60);
    const int out = app.gchr_x[0] / kCellSize;
    // The ship started at `shore + 1`, so it must have sailed at least two cells.
    EXPECT_GT(out, shore + 2);
    write_screenshot("ship_at_sea");
    // Twice as long as the way out, so that the ship surely reaches the shore again.
    press(rt::Key::left, 120);
    press(rt::Key::enter, 4);
    game.run_frames(60);
    EXPECT_EQ(current_vehicle(), 0);
    EXPECT_TRUE(world_flg_ride_map_get(app, Vehicle::ship));
    EXPECT_FALSE(is_sea(app.gchr_x[0] / kCellSize, app.gchr_y[0] / kCellSize));
    write_screenshot("ship_left");
}

TEST_F(Vehicles, AirshipTakesOffAndLands) {
    set(app, saved::airship_parked, 1);
    world_ride_pos_set(app, Vehicle::airship, {(shore - 2) * kCellSize, (row + 1) * kCellSize, 0});
    travel(shore - 3, row + 1);
    press(rt::Key::right, 8);
    game.run_frames(10);
    write_screenshot("airship_parked");
    press(rt::Key::enter, 4);
    game.run_frames(120);
    EXPECT_EQ(current_vehicle(), 2);
    EXPECT_EQ(app.air_ship_ofy, 96);
    press(rt::Key::up, 20);
    write_screenshot("airship_flies");
    press(rt::Key::enter, 4);
    game.run_frames(120);
    EXPECT_EQ(current_vehicle(), 0);
    EXPECT_TRUE(world_flg_ride_map_get(app, Vehicle::airship));
    EXPECT_EQ(app.air_ship_ofy, 0);
    write_screenshot("airship_landed");
}

TEST_F(Vehicles, AirshipLandsOnWaterAsAShip) {
    set(app, saved::vehicle_state, 2);
    travel(200, 184);  // a shoal of fish
    press(rt::Key::enter, 4);
    game.run_frames(120);
    EXPECT_EQ(current_vehicle(), 1);
}

TEST_F(Vehicles, EnteringATownLeavesTheAirshipOutside) {
    set(app, saved::vehicle_state, 2);
    travel(shore - 6, row);
    // Reuses an existing gate with four parameters and moves it three cells to the right of the
    // party.
    int gate = 0;
    while (app.worp_para_cnt[gate] != 4) ++gate;
    app.worp_type[gate] = 1;
    app.worp_x[gate] = app.gchr_x[0] + 3 * kCellSize;
    app.worp_y[gate] = app.gchr_y[0];
    press(rt::Key::right, 40);
    wait_for_field();
    EXPECT_NE(get(app, saved::map), 0);
    EXPECT_EQ(current_vehicle(), 0);
    EXPECT_TRUE(world_flg_ride_map_get(app, Vehicle::airship));
}

}  // namespace
