#include "field/actors/move_lists.h"

#include <algorithm>

#include "field/actors/animation.h"
#include "field/actors/character_flags.h"
#include "field/actors/character_table.h"
#include "field/actors/steps.h"
#include "field/actors/vehicles.h"
#include "field/map/map_file.h"
#include "script/script_image.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

enum State : int { idle, walking, reading };
enum Code : int {
    kListEnd = 0x80,
    kSelectCharacter,
    kFreezePose,
    kReleasePose,
    kWalkOffScreen,
    kShipCode,
    kAirshipCode,
    kAirshipCode2,
};
constexpr std::uint32_t kPoseFlags = character_flag::frozen | character_flag::keeps_facing;

int moved_character(const GameLib& app) {
    return std::clamp<int>(app.chr_mov_num, 0, kFieldCharacters - 1);
}

void begin_list(GameLib& app) {
    app.chr_mov_flg = reading;
    app.chr_mov_ply = 0;
    app.chr_mov_idx = 0;
    app.chr_mov_num = static_cast<std::int8_t>(app.plyIdx);
    app.chr_mov_spd = static_cast<std::int8_t>(step_length(app));
    app.chr_mov_dis = kCellSize;
    app.chr_mov_x = app.chr_mov_y = -1;
    set_flags(app, app.plyIdx, character_flag::ignores_land);
}

void request_step(GameLib& app, int facing) {
    app.chr_mov_ply |= app.chr_mov_num == app.plyIdx;
    app.chr_mov_cod = static_cast<std::int8_t>(facing);
    app.chr_mov_flg = walking;
}

/// Makes a character walk to the edge of the screen, while the view stays where it is.
void walk_off_screen(GameLib& app) {
    const int num = moved_character(app), facing = straight_facing(app.gchr_muki[num]);
    const int x = app.gchr_x[num], y = app.gchr_y[num];
    const auto rounded_to_cells = [](int pixels) {
        return (pixels + kCellSize - 1) / kCellSize * kCellSize;
    };
    // In the order of the facings: right, up, left, down.
    const int distances[4] = {app.scr_x + rounded_to_cells(app.sys->screen_width) - x,
                              y - app.scr_y + kCellSize, x - app.scr_x + kCellSize,
                              app.scr_y + rounded_to_cells(app.sys->screen_height) - y};
    set(app, saved::script_controls_view, 1);
    app.view_x = app.view_object_x = app.scr_x;
    app.view_y = app.view_object_y = app.scr_y;
    app.chr_mov_spd = static_cast<std::int8_t>(2 * step_length(app));
    app.chr_mov_dis = static_cast<std::int16_t>(distances[facing]);
    request_step(app, facing);
}

/// Turns a character towards a vehicle and makes it walk there.
void go_to_vehicle(GameLib& app, int vehicle) {
    const int num = moved_character(app);
    if (app.gchr_muki[num] != app.gchr_move_muki[num]) {
        set_facing(app, num,
                   move_muki_get(app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx],
                                 app.gchr_x[vehicle], app.gchr_y[vehicle]));
    }
    app.chr_mov_x = app.gchr_object_x[vehicle];
    app.chr_mov_y = app.gchr_object_y[vehicle];
    constexpr int kMiniMapFrames = 10;  // the mini map stays visible while the party boards
    app.mini_map_draw_time = kMiniMapFrames;
}

/// Leaves a vehicle where it is, with the facing of its passenger.
void leave_vehicle(GameLib& app, int vehicle, SavedValue facing, SavedValue stored_facing) {
    const int muki = straight_facing(app.gchr_muki[moved_character(app)]);
    set(app, facing, muki);
    set(app, stored_facing, muki);
    app.gchr_muki[vehicle] = static_cast<std::int8_t>(muki);
}

/// Runs a code that makes a character board or leave a vehicle, depending on the current event.
void use_vehicle(GameLib& app, int code) {
    const int event = get(app, saved::event_kind);
    if (code == kShipCode && event == event_kind::leave_ship)
        leave_vehicle(app, kShipCharacter, saved::ship_facing, saved::ship_stored_facing);
    else if (code == kShipCode)
        go_to_vehicle(app, kShipCharacter);
    else if (event == event_kind::leave_third_vehicle)
        leave_vehicle(app, kThirdVehicleCharacter, saved::third_vehicle_facing,
                      saved::third_vehicle_stored_facing);
    else if (event == event_kind::leave_airship || event == event_kind::land_airship)
        leave_vehicle(app, kAirshipCharacter, saved::airship_facing, saved::airship_facing);
    else
        go_to_vehicle(app, kAirshipCharacter);
    app.chr_mov_dis = kCellSize;
    request_step(app, app.gchr_muki[moved_character(app)]);
    app.chr_mov_ply = 1;
}

/// Ends the list if the character has reached its target. Returns whether the list has ended.
bool try_finish_list(GameLib& app) {
    const int num = moved_character(app);
    if (!has_arrived(app, num)) return false;
    const bool has_moved_player = app.chr_mov_ply;
    if (has_moved_player) app.player_walk_end_flg = walk_flag::all;
    clear_flags(app, num, kPoseFlags | character_flag::ignores_land);
    app.chr_mov_flg = idle;
    return true;
}

/// If `code` is one that takes no time, runs it and returns true. Otherwise does nothing and
/// returns false.
bool run_instant_code(GameLib& app, int list, int code) {
    if (code == kSelectCharacter) {
        clear_flags(app, moved_character(app), kPoseFlags | character_flag::ignores_land);
        app.chr_mov_num = static_cast<std::int8_t>(get_byte_code(app, list + app.chr_mov_idx + 1));
        set_flags(app, moved_character(app), character_flag::ignores_land);
        app.chr_mov_idx += 2;
        return true;
    }
    if (code != kFreezePose && code != kReleasePose) return false;
    if (code == kFreezePose)
        set_flags(app, moved_character(app), kPoseFlags);
    else
        clear_flags(app, moved_character(app), kPoseFlags);
    ++app.chr_mov_idx;
    return true;
}

/// Runs the next codes that take no time. Returns the code after them.
int run_instant_codes(GameLib& app, int list) {
    constexpr int kMaxCodes = 100;
    int code = get_byte_code(app, list + app.chr_mov_idx);
    for (int i = 0; i < kMaxCodes; ++i) {
        if (!run_instant_code(app, list, code)) break;
        code = get_byte_code(app, list + app.chr_mov_idx);
    }
    return code;
}

}  // namespace

bool chr_mov_ctrl(GameLib& app, int idx) {
    if (app.chr_mov_flg == idle) begin_list(app);
    if (app.chr_mov_flg != reading) return false;
    const int code = run_instant_codes(app, idx);
    if (code == kListEnd) return try_finish_list(app);
    ++app.chr_mov_idx;
    if (code == kWalkOffScreen)
        walk_off_screen(app);
    else if (code >= kShipCode && code <= kAirshipCode2)
        use_vehicle(app, code);
    else
        request_step(app, code);
    return false;
}

bool chr_mov_code_get(GameLib& app, int num) {
    // After a step in a direction, the list continues at once. After a walk to a position, it
    // continues when the character is there.
    if (app.chr_mov_flg != walking || app.chr_mov_num != num) return false;
    const bool has_target = app.chr_mov_x != -1 && app.chr_mov_y != -1;
    const bool is_underway =
        has_target && (app.chr_mov_x != app.gchr_x[num] || app.chr_mov_y != app.gchr_y[num]);
    if (!is_underway) app.chr_mov_flg = reading;
    return true;
}

void start_listed_step(GameLib& app, int num) {
    constexpr int kFacingBits = 0xf, kTurnOnlyFlag = 0x10;  // of `chr_mov_cod`
    app.gchr_spd[num] = app.chr_mov_spd;
    if (app.chr_mov_x != -1 && app.chr_mov_y != -1) {
        app.gchr_object_x[num] = app.chr_mov_x;
        app.gchr_object_y[num] = app.chr_mov_y;
        return;
    }
    const int facing = app.chr_mov_cod & kFacingBits;
    app.gchr_move_muki[num] = static_cast<std::int8_t>(facing);
    if (!has_flags(app, num, character_flag::keeps_facing))
        app.gchr_muki[num] = app.gchr_move_muki[num];
    if (app.chr_mov_spd == 0 || app.chr_mov_cod & kTurnOnlyFlag) return;
    const auto [x, y] = position_of(app, num) + app.chr_mov_dis * direction_of(facing);
    const int limit = 2 * kMaxMapSize * kCellSize;
    if (x < 0 || y < 0 || x >= limit || y >= limit) return;
    if (num == app.plyIdx) app.player_walk_end_flg |= walk_flag::pushed_or_scripted;
    app.gchr_old_move[num] = static_cast<std::int8_t>(facing);
    set_target(app, num, {x, y});
    gchr_move_add(app, num);
}

}  // namespace seirinki
