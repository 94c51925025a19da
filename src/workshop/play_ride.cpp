#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "data/engine/world.h"
#include "features/world_map.h"
#include "field/actors/rides.h"
#include "field/actors/tap_walk.h"
#include "field/actors/vehicles.h"
#include "input/keys.h"
#include "state/save_map.h"
#include "workshop/play_game.h"
#include "workshop/play_way.h"

// How a play gets to where no way leads on foot.

namespace seirinki {
namespace {

constexpr int kMoment = 120;

}  // namespace

void PlayGame::cross_over(int map) {
    const int here = get(app_, place::map);
    // To the world one only comes out of where scenes alone lead on.
    const int destination = place_on(app_, map == 0 ? here : map);
    if (on_foot(app_)) {
        const auto can_warp = [&](int to) {
            return get(app_, place::open_warp_points[to]) != 0 &&
                   ChkUseMapWorp(app_) == Warp::allowed && !IsTeniLockMap(app_, to);
        };
        if (can_warp(destination)) return warp(destination);
        if (here != 0 && !can_warp(place_on(app_, here))) fail("no way leads out from " + cell());
        if (here != 0) return warp(place_on(app_, here));  // out of a cave at once
        const bool flies = world_flg_ride_map_get(app_, Vehicle::airship);
        if (!flies && !world_flg_ride_map_get(app_, Vehicle::ship))
            fail("no way leads to map " + std::to_string(map) + " from " + cell());
        board(flies ? Vehicle::airship : Vehicle::ship);
    }
    land_near(destination);
}

void PlayGame::warp(int destination) {
    menu.choose("世界地図");
    const std::vector<WorldPlace> places = GetWorldMapPlace(app_);
    const auto place = std::ranges::find(places, destination, &WorldPlace::destination);
    if (place == places.end())
        fail("the world map doesn't show place " + std::to_string(destination));
    menu.choose(place->name);
    menu.choose("はい");
    settle();
}

void PlayGame::press_button() {
    if (hand_ != Hand::finger) return press(rt::Key::enter);
    menu.shows(KEY_DIR_SELECT) ? tap(menu.pixel_of(KEY_DIR_SELECT)) : frame();
}

void PlayGame::board(Vehicle vehicle) {
    const int character = static_cast<int>(vehicle);
    // A warp brings along what was left on another shore.
    if (!doors_to(app_, place_of(app_, character), character))
        warp(std::max(1, get(app_, place::last_town)) - 1);  // 0 after a walk out of one
    Way way{.goal = place_of(app_, character), .target = character, .map = 0};
    walk(way);
    for (int left = kMoment; on_foot(app_); --left) {
        if (left == 0) fail("the party can't go aboard from " + cell());
        const Dot at = place_of(app_, app_.plyIdx), there = place_of(app_, character);
        if (hand_ != Hand::finger && at != there) press(key_towards(at, there), 1);
        press_button();
        settle();
    }
}

void PlayGame::land_near(int destination) {
    constexpr int kCanLand = 1;  // what the confirm button shows then
    constexpr int kMostStops = 20;
    constexpr std::array kWays{"right", "up", "left", "down"};
    const WarpDestination there = SYSDAT::map_escape_tbl[destination];
    const bool flies = in_airship(app_);
    const Spot cell = flies ? there.air_ship_jump_pos : there.ship_jump_pos;
    int stops = 0;  // a fight at sea, after which it sails on
    for (std::size_t i = 0; !on_foot(app_);) {
        if (i == kWays.size()) fail("the party can't go ashore at " + this->cell());
        Way way{.goal = {cell.x * kCell, cell.y * kCell}, .map = 0};
        walk(way);
        if (!free()) {  // somebody has something to say on the way
            hear_out();
            continue;
        }
        if (place_of(app_, app_.plyIdx) != way.goal && stops++ < kMostStops) continue;
        steer(kWays[i++], flies || hand_ == Hand::finger ? kMoment / 10 : 1);
        settle();
        if (app_.ship_btn_ctrl_typ != kCanLand) continue;
        press_button();
        for (int left = kMoment; left > 0 && !on_foot(app_); --left) frame();
        settle();
    }
}

}  // namespace seirinki
