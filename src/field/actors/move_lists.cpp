#include "field/actors/move_lists.h"

#include <algorithm>

#include "field/actors/animation.h"
#include "field/actors/bodies.h"
#include "field/actors/character_table.h"
#include "field/actors/steps.h"
#include "field/map/map_file.h"
#include "script/image.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum State : int { idle, walking, reading };
enum Code : int {
    kListEnd = 0x80,
    kOther,
    kShown,
    kAsBefore,
    kOffScreen,
    kBoard,
    kAirshipCode,
    kAirshipToo,
};
constexpr int kShipCharacter = 1, kAirshipCharacter = 2, kThird = 3;
constexpr std::uint32_t kDisplay = flag::frozen | flag::keeps_facing;

int mover(const GameLib& app) { return std::clamp<int>(app.chr_mov_num, 0, kFieldCharacters - 1); }

void begin_list(GameLib& app) {
    app.chr_mov_flg = reading;
    app.chr_mov_ply = 0;
    app.chr_mov_idx = 0;
    app.chr_mov_num = static_cast<std::int8_t>(app.plyIdx);
    app.chr_mov_spd = static_cast<std::int8_t>(step_length(app));
    app.chr_mov_dis = kCell;
    app.chr_mov_x = app.chr_mov_y = -1;
    raise(app, app.plyIdx, flag::through_land);
}

void step(GameLib& app, int facing) {
    app.chr_mov_ply |= app.chr_mov_num == app.plyIdx;
    app.chr_mov_cod = static_cast<std::int8_t>(facing);
    app.chr_mov_flg = walking;
}

/// Makes a character walk to the edge of the screen, while the view stays where it is.
void walk_off(GameLib& app) {
    const int num = mover(app), facing = app.gchr_muki[num] & 3;
    const int x = app.gchr_x[num], y = app.gchr_y[num];
    const auto whole = [](int dots) { return (dots + kCell - 1) / kCell * kCell; };
    const int away[4] = {app.scr_x + whole(app.sys->screen_width) - x, y - app.scr_y + kCell,
                         x - app.scr_x + kCell, app.scr_y + whole(app.sys->screen_height) - y};
    set(app, place::view_held, 1);
    app.view_x = app.view_object_x = app.scr_x;
    app.view_y = app.view_object_y = app.scr_y;
    app.chr_mov_spd = static_cast<std::int8_t>(2 * step_length(app));
    app.chr_mov_dis = static_cast<std::int16_t>(away[facing]);
    step(app, facing);
}

/// Turns a character towards a vehicle and makes it walk there.
void go_to_vehicle(GameLib& app, int vehicle) {
    const int num = mover(app);
    if (app.gchr_muki[num] != app.gchr_move_muki[num]) {
        face(app, num,
             move_muki_get(app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx], app.gchr_x[vehicle],
                           app.gchr_y[vehicle]));
    }
    app.chr_mov_x = app.gchr_object_x[vehicle];
    app.chr_mov_y = app.gchr_object_y[vehicle];
    app.mini_map_draw_time = 10;
}

/// Leaves a vehicle where it is, with the facing of its passenger.
void leave_vehicle(GameLib& app, int vehicle, Place facing, Place kept) {
    const int muki = app.gchr_muki[mover(app)] & 3;
    set(app, facing, muki);
    set(app, kept, muki);
    app.gchr_muki[vehicle] = static_cast<std::int8_t>(muki);
}

void use_vehicle(GameLib& app, int code) {
    const int event = get(app, place::event_kind);
    if (code == kBoard && event == event_kind::leaves_ship)
        leave_vehicle(app, kShipCharacter, place::ship_facing, place::ship_kept_facing);
    else if (code == kBoard)
        go_to_vehicle(app, kShipCharacter);
    else if (event == event_kind::boards_third)
        leave_vehicle(app, kThird, place::third_vehicle_facing, place::third_vehicle_kept_facing);
    else if (event == event_kind::leaves_airship || event == event_kind::lands_airship)
        leave_vehicle(app, kAirshipCharacter, place::airship_facing, place::airship_facing);
    else
        go_to_vehicle(app, kAirshipCharacter);
    app.chr_mov_dis = kCell;
    step(app, app.gchr_muki[mover(app)]);
    app.chr_mov_ply = 1;
}

bool ends(GameLib& app) {
    const int num = mover(app);
    if (!arrived(app, num)) return false;
    if (app.chr_mov_ply) app.player_walk_end_flg = 7;
    lower(app, num, kDisplay | flag::through_land);
    app.chr_mov_flg = idle;
    return true;
}

/// If `code` is one that takes no time, runs it and returns true. Otherwise does nothing and
/// returns false.
bool prepares(GameLib& app, int list, int code) {
    if (code == kOther) {
        lower(app, mover(app), kDisplay | flag::through_land);
        app.chr_mov_num = static_cast<std::int8_t>(get_byte_code(app, list + app.chr_mov_idx + 1));
        raise(app, mover(app), flag::through_land);
        app.chr_mov_idx += 2;
        return true;
    }
    if (code != kShown && code != kAsBefore) return false;
    if (code == kShown)
        raise(app, mover(app), kDisplay);
    else
        lower(app, mover(app), kDisplay);
    ++app.chr_mov_idx;
    return true;
}

}  // namespace

bool chr_mov_ctrl(GameLib& app, int idx) {
    if (app.chr_mov_flg == idle) begin_list(app);
    if (app.chr_mov_flg != reading) return false;
    constexpr int kMostPreparations = 100;
    int code = get_byte_code(app, idx + app.chr_mov_idx);
    for (int i = 0; i < kMostPreparations && prepares(app, idx, code); ++i)
        code = get_byte_code(app, idx + app.chr_mov_idx);
    if (code == kListEnd) return ends(app);
    ++app.chr_mov_idx;
    if (code == kOffScreen)
        walk_off(app);
    else if (code >= kBoard && code <= kAirshipToo)
        use_vehicle(app, code);
    else
        step(app, code);
    return false;
}

bool chr_mov_code_get(GameLib& app, int num) {
    if (app.chr_mov_flg != walking || app.chr_mov_num != num) return false;
    const bool to_a_place = app.chr_mov_x != -1 && app.chr_mov_y != -1;
    const bool on_the_way =
        to_a_place && (app.chr_mov_x != app.gchr_x[num] || app.chr_mov_y != app.gchr_y[num]);
    if (!on_the_way) app.chr_mov_flg = reading;
    return true;
}

void take_listed_step(GameLib& app, int num) {
    constexpr int kOnlyTurns = 0x10;
    app.gchr_spd[num] = app.chr_mov_spd;
    if (app.chr_mov_x != -1 && app.chr_mov_y != -1) {
        app.gchr_object_x[num] = app.chr_mov_x;
        app.gchr_object_y[num] = app.chr_mov_y;
        return;
    }
    const int facing = app.chr_mov_cod & 0xf;
    app.gchr_move_muki[num] = static_cast<std::int8_t>(facing);
    if (!has(app, num, flag::keeps_facing)) app.gchr_muki[num] = app.gchr_move_muki[num];
    if (app.chr_mov_spd == 0 || app.chr_mov_cod & kOnlyTurns) return;
    const Step way = step_towards(facing);
    const int x = app.gchr_x[num] + way.x * app.chr_mov_dis;
    const int y = app.gchr_y[num] + way.y * app.chr_mov_dis;
    const int far = 2 * kMapCells * kCell;
    if (x < 0 || y < 0 || x >= far || y >= far) return;
    if (num == app.plyIdx) app.player_walk_end_flg |= 2;
    app.gchr_old_move[num] = static_cast<std::int8_t>(facing);
    app.gchr_object_x[num] = static_cast<std::int16_t>(x);
    app.gchr_object_y[num] = static_cast<std::int16_t>(y);
    gchr_move_add(app, num);
}

}  // namespace seirinki
