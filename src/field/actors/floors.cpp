#include "field/actors/floors.h"

#include <algorithm>
#include <cstdlib>

#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/events.h"
#include "field/actors/route.h"
#include "field/actors/saved_objects.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the route of a travelling floor, or null for a floor that always stays in place.
const MovingFloor* floor_route(const GameLib& app, int num) {
    const int row = app.gchr_think_val[num] - 1;  // `kotei_flo_req` stores the row + 1, 0 = none
    return row >= 0 && row < std::ssize(app.flo_thk_tbl) ? &app.flo_thk_tbl[row] : nullptr;
}

bool is_on_grid(const GameLib& app, int num) {
    return app.gchr_x[num] % kCellSize == 0 && app.gchr_y[num] % kCellSize == 0 &&
           has_arrived(app, num);
}

/// Whether a floor can carry a character. It doesn't carry characters that belong to the ground,
/// such as a place that triggers an event.
bool can_ride(const GameLib& app, int num) {
    const bool is_warp = num == app.worp_chr_idx, is_carried = num == app.ply_act_num;
    return gchr_chk_life(app, num) && !is_flat_object(app.gchr_char_type[num]) &&
           app.gchr_move_type[num] != movement::floor && !is_warp && !is_carried;
}

/// Whether a character is just stepping onto a floor or off it. The floor waits until the step is
/// over, but it doesn't wait for companions that follow the party.
bool is_being_boarded(const GameLib& app, int floor) {
    const PixelRect ground = body(app, floor);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!can_ride(app, num) || !body(app, num).overlaps(ground)) continue;
        if (app.gchr_move_type[num] == movement::companion) continue;
        if (!ground.contains(body(app, num).centre()) || !has_arrived(app, num)) return true;
    }
    return false;
}

void shift_character(GameLib& app, int num, int dx, int dy) {
    const auto shift = [](std::int16_t& at, int by) { at = static_cast<std::int16_t>(at + by); };
    shift(app.gchr_x[num], dx);
    shift(app.gchr_object_x[num], dx);
    shift(app.gchr_y[num], dy);
    shift(app.gchr_object_y[num], dy);
    if (is_player_slot(num)) gctrl_play_pos_set(app, num);
}

/// Returns the end of the route to which a floor is travelling now. The floor's facing stores the
/// direction: down = to the far end, up = back to the start.
PixelPosition floor_target(const GameLib& app, int num, const MovingFloor& route) {
    return app.gchr_muki[num] == facing::down
               ? PixelPosition{route.to_x * kCellSize, route.to_y * kCellSize}
               : PixelPosition{route.x * kCellSize, route.y * kCellSize};
}

/// Makes a floor that has reached the end of its route pause there and travel back afterwards.
void turn_floor_back(GameLib& app, int num, const MovingFloor& route) {
    discard_route_map(app);  // routes can lead across the floor now
    app.gchr_muki[num] = app.gchr_muki[num] == facing::down ? facing::up : facing::down;
    app.gchr_wait_cnt[num] = static_cast<std::int16_t>(route.pause);
}

/// Whether a floor carries a character with its next step towards `goal`. It doesn't carry a
/// character that waits at the end of the route, because it would push that character away.
bool carries(const GameLib& app, int floor, int num, Direction step, PixelPosition goal) {
    const auto is_ahead = [](int distance, int remaining) {
        return distance == 0 || distance * remaining > 0;
    };
    const PixelPosition at = position_of(app, num);
    return can_ride(app, num) && body(app, floor).contains(body(app, num).centre()) &&
           is_ahead(step.x, goal.x - at.x) && is_ahead(step.y, goal.y - at.y);
}

/// Moves a travelling floor by one frame, with everything on it.
void move_floor(GameLib& app, int num, const MovingFloor& route) {
    const bool is_waiting_for_flag = route.flag && !get(app, saved::save_byte(route.flag));
    if (is_waiting_for_flag) return;
    const PixelPosition at = position_of(app, num), goal = floor_target(app, num, route);
    if (at == goal) return turn_floor_back(app, num, route);
    if (app.gchr_wait_cnt[num] > 0) {
        --app.gchr_wait_cnt[num];
        return;
    }
    const bool is_departing = is_on_grid(app, num);
    if (is_departing && is_being_boarded(app, num)) return;
    if (is_departing) discard_route_map(app);
    const Direction step = {std::clamp(goal.x - at.x, -route.speed, route.speed),
                            std::clamp(goal.y - at.y, -route.speed, route.speed)};
    for (int rider = 0; rider < app.eveChrCnt; ++rider) {
        if (!carries(app, num, rider, step, goal)) continue;
        // If the player is walking to a tapped place, end the walk: its route would lead back to
        // the floor's old position, into the hole.
        if (is_departing && rider == app.plyIdx) ply_next_pos_init(app);
        shift_character(app, rider, step.x, step.y);
    }
    shift_character(app, num, step.x, step.y);
}

/// Turns a block in a hole into a floor, on which characters can walk.
void fill_hole(GameLib& app, int num) {
    constexpr float kShade = 0.72F;
    constexpr int kSinkPixels = 8;
    app.gchr_char_type[num] = character_type::intangible;
    app.gchr_move_type[num] = movement::floor;
    app.gchr_color[num] = {kShade, kShade, kShade, 1};
    app.gchr_ofs_y[num] = kSinkPixels;
    set_flags(app, num, character_flag::no_shadow | character_flag::frozen);
    kotei_flo_req(app, num);
}

bool is_over_hole(GameLib& app, int num) {
    const PixelPosition at = body(app, num).centre();
    return is_hole(app, map_hit_get(app, num, at.x / kCellSize, at.y / kCellSize));
}

}  // namespace

void kotei_flo_req(GameLib& app, int num) {
    if (std::ranges::find(app.kotei_flo_num, num) != app.kotei_flo_num.end()) return;
    app.kotei_flo_num.push_back(static_cast<std::int16_t>(num));
    discard_route_map(app);
    const auto begins_here = [&](const MovingFloor& route) {
        return route.x * kCellSize == app.gchr_make_x[num] &&
               route.y * kCellSize == app.gchr_make_y[num];
    };
    const auto route = std::ranges::find_if(app.flo_thk_tbl, begins_here);
    app.gchr_think_val[num] = 0;
    if (route == app.flo_thk_tbl.end()) return;
    app.gchr_think_val[num] = static_cast<std::int16_t>(route - app.flo_thk_tbl.begin() + 1);
    app.gchr_wait_cnt[num] = static_cast<std::int16_t>(route->pause);
    app.gchr_muki[num] = facing::down;
    sp_chr_req(app, num);
}

void kotei_flo_free(GameLib& app, int num) {
    if (std::erase(app.kotei_flo_num, num)) discard_route_map(app);
}

bool kotei_flo_chk(const GameLib& app, int mx, int my) {
    return std::ranges::any_of(app.kotei_flo_num, [&](int num) {
        return is_on_grid(app, num) && body(app, num).contains({mx * kCellSize, my * kCellSize});
    });
}

int mov_flo_dis_chk(const GameLib& app, int num) {
    const PixelPosition at = body(app, num).centre();
    const auto under = std::ranges::find_if(app.kotei_flo_num, [&](int floor) {
        return floor != num && body(app, floor).contains(at);
    });
    return under == app.kotei_flo_num.end() ? -1 : *under;
}

void set_up_block(GameLib& app, int num) {
    sp_chr_req(app, num);
    if (is_over_hole(app, num)) fill_hole(app, num);
}

bool handle_stopped_block(GameLib& app, int num) {
    constexpr int kBlock = 2, kReachedGoal = 3;  // what the goal's event reads
    const bool is_in_hole = is_over_hole(app, num);
    if (is_in_hole) {
        fill_hole(app, num);
        snd_req_sub(app, sound::landing, kChannelEffect);
    }
    sp_chr_hensu_set(app, num);
    if (is_in_hole) return false;
    constexpr bool kIncludeFlat = true;
    const auto [x, y] = target_of(app, num);
    const int goal = squ_hit_chk(app, num, x, y, kIncludeFlat);
    // A floor plate detects by itself what is on it.
    if (goal < 0 || app.gchr_move_type[goal] == movement::floor_plate) return false;
    set(app, saved::leader_flag_bit, kBlock);
    set(app, saved::event_reason, kReachedGoal);
    set(app, saved::event_initiator, num);
    return Scr_event_go_chk_sub(app, goal, EventMode::start);
}

void update_floors(GameLib& app) {
    for (const int num : app.kotei_flo_num) {
        if (const MovingFloor* route = floor_route(app, num)) move_floor(app, num, *route);
    }
}

int moving_floor_over_hole(GameLib& app, int num) {
    const int floor = mov_flo_dis_chk(app, num);
    if (floor < 0 || !floor_route(app, floor)) return -1;
    return is_over_hole(app, floor) ? floor : -1;
}

bool is_carried_by_floor(const GameLib& app, int num) {
    const int floor = mov_flo_dis_chk(app, num);
    return floor >= 0 && floor_route(app, floor) && !is_on_grid(app, floor);
}

}  // namespace seirinki
