#include "script/variables.h"

#include <algorithm>
#include <array>

#include "activities/shop.h"
#include "common/counted_actions.h"
#include "common/random.h"
#include "data/engine/scripts.h"
#include "field/actors/vehicles.h"
#include "party/roster.h"
#include "script/writable.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool between(int value, int first, int last) { return value >= first && value <= last; }

bool may_write_flag(const GameLib& app, int idx) {
    return app.scr_unprotect_flg == 1 || scripts_may_write_flag(idx);
}

bool may_write_variable(const GameLib& app, int idx) {
    return app.scr_unprotect_flg == 1 || scripts_may_write_value(idx);
}

/// Applies the side effects of a script's write to a flag.
void on_flag_written(GameLib& app, int idx, int data, int before) {
    switch (idx) {
        case saved::ship_parked.index:
            return world_flg_ride_map_set(app, Vehicle::ship, data);
        case saved::airship_parked.index:
            return world_flg_ride_map_set(app, Vehicle::airship, data);
        case saved::third_vehicle_call.index:
            set(app, saved::third_vehicle_parked, data);
            world_flg_ride_map_set(app, Vehicle::third, data);
            if (data == 1) set(app, saved::third_vehicle_facing, 2);
            return;
        case saved::arrive_by_airship.index:
            if (data != 2 || get(app, saved::map) > 0) return;
            app.air_ship_ofy = 96;
            set(app, saved::arrive_by_airship, 0);
            set(app, saved::vehicle_state, 2);
            set(app, saved::airship_parked, 0);
            return world_flg_ride_map_set(app, Vehicle::airship, 0);
        case saved::followers_visible.index:
        case saved::regroup_followers.index:
            if (idx == saved::followers_visible.index && data == 0) return;
            for (const auto callback : app.sys->after_leader_change) callback(app);
            return;
        case saved::first_arena_won.index:
            return count_action(app, CountedAction::won_arena_1);
        case saved::second_arena_won.index:
            return count_action(app, CountedAction::won_arena_2);
        case saved::third_arena_won.index:
            return count_action(app, CountedAction::won_arena_3);
        case saved::skip_forbidden.index:
            if (data != 0) app.scr_msg_skip_disp_flg = 0;
            return;
        default:  // results of arenas never get worse
            if (between(idx, 4292, 4307) && data < before) set(app, saved::save_byte(idx), before);
            if (between(idx, 400, 468) && data == 2 && before != 2)
                count_action(app, CountedAction::completed_story_quest);
    }
}

/// Records of characters' positions. Each is stored in four variables: character, x, y, facing.
const Table<int>& position_records() { return SYSDAT::HenChrIdxChgTbl; }

int find_position_record(int variable) {
    for (int i = 0; i < position_records().size(); ++i) {
        if (position_records()[i][0] == variable) return i;
    }
    return -1;
}

void clear_recorded_positions(GameLib& app) {
    for (int i = 0; i < position_records().size(); ++i) {
        for (const int column : {1, 2, 3})
            set(app, saved::save16(position_records()[i][column]), 0);
    }
}

void record_position(GameLib& app, int record) {
    const List<int> row = position_records()[record];
    const int character = get(app, saved::save16(row[0]));
    const auto c = static_cast<std::size_t>(character);
    if (character < 0 || c >= app.gchr_object_x.size()) return;
    if (character == 0) {
        set(app, saved::recorded_view_x, app.view_object_x);
        set(app, saved::recorded_view_y, app.view_object_y);
    }
    set(app, saved::save16(row[1]), app.gchr_object_x[c]);
    set(app, saved::save16(row[2]), app.gchr_object_y[c]);
    set(app, saved::save16(row[3]), app.gchr_muki[c]);
}

/// Runs a write that is a command, which stores nothing or a different value. Returns false if the
/// write isn't a command.
bool run_write_command(GameLib& app, int idx, int data) {
    const auto& balloons = saved::event_balloons;
    if (idx == balloons.first.index && (data == 99 || data == 98)) {
        for (int i = 0; i < balloons.count; ++i) set(app, balloons[i], data == 99 ? 0 : 3);
        return true;
    }
    if ((data == 599 || data == 600) && find_position_record(idx) >= 0) {
        data == 600 ? clear_recorded_positions(app)
                    : record_position(app, find_position_record(idx));
        return true;
    }
    switch (idx) {
        case saved::story_notice_request.index:
            if (data >= 1) set_notify_data(app, data);
            return data >= 1;
        case saved::shop_goods_notice_request.index:
            if (data >= 1) set_shop_level_req(app, data);
            return data >= 1;
        case saved::exchange_goods_notice_request.index:
            if (data >= 1) set_koukan_level_req(app);
            return data >= 1;
        case saved::allow_protected_writes.index:
            app.scr_unprotect_flg = static_cast<std::int8_t>(data);
            return true;
        case saved::undrawn_frames_command.index:
            app.not_flip_cnt = static_cast<std::int16_t>(std::max<int>(app.not_flip_cnt, data));
            return true;
        case saved::script_party_leader.index:
            if (data != 99) set(app, saved::script_party_leader, data);
            set_party_work(app, data);
            return true;
        case saved::map_marker_x.index:
            set(app, saved::map_marker_x, data * kCellSize + get(app, saved::world_offset_x));
            return true;
        case saved::map_marker_y.index:
            set(app, saved::map_marker_y, data * kCellSize + get(app, saved::world_offset_y));
            return true;
        default:
            return false;
    }
}

}  // namespace

void scr_flg_set(GameLib& app, int idx, int data) {
    if (!may_write_flag(app, idx)) return;
    const int before = get(app, saved::save_u8(idx));
    set(app, saved::save_byte(idx), data);
    on_flag_written(app, idx, data, before);
}

void scr_hensu_set(GameLib& app, int idx, int data) {
    if (run_write_command(app, idx, data) || !may_write_variable(app, idx)) return;
    set(app, saved::save16(idx), data);
    switch (idx) {
        // Scripts place vehicles in the current part of the world. Convert these positions to
        // positions in the whole world.
        case saved::airship_x.index:
        case saved::ship_x.index:
            return add(app, saved::save16(idx), get(app, saved::world_offset_x));
        case saved::airship_y.index:
        case saved::ship_y.index:
            return add(app, saved::save16(idx), get(app, saved::world_offset_y));
        case saved::location.index:
            if (data >= 1) set(app, saved::location, data - 1);
    }
}

int hensu_min_max_chk(int variable, int value) {
    for (const VariableRange& range : SYSDAT::hensu_min_max_chk_tbl) {
        if (range.variable == variable) return std::clamp(value, range.min, range.max);
    }
    return value;
}

void flg_hen_rnd_set(GameLib& app, int typ, int ridx, int rmax, int rnot) {
    const SavedValue at = typ == 0 ? saved::save_u8(ridx) : saved::save_u16(ridx);
    const int limit =
        typ == 0 ? static_cast<int>(app.scr_flg.size()) : static_cast<int>(app.scr_hensu.size());
    if (!between(ridx, 0, limit - 1)) return;
    const int range = std::max(rmax, 1);
    const int excluded = rnot == -2 ? get(app, at) : rnot == 0 && rmax < 2 ? -1 : rnot;
    if (range == 1 && excluded == 0) return;  // no other number is possible
    int random_value = srnd(app) % range;
    while (random_value == excluded) random_value = srnd(app) % range;
    set(app, at, random_value);
}

void hen_calc_chk(GameLib& app, int idx) {
    const int range = get(app, saved::random_range);
    if (idx != saved::random_result.index || range == 0) return;
    set(app, saved::random_result, srnd(app) % range);
    set(app, saved::random_range, 0);
}

bool flg_eve_sys_set_chk(int eve) {
    return between(eve, 0, 169) && !SYSDAT::flg_eve_sys_set_cancel_tbl.contains(eve);
}

void flg_eve_sys_set(GameLib& app, int eve) {
    if (flg_eve_sys_set_chk(eve)) set(app, saved::events_seen[eve], 1);
}

void MapChrUpdateChkFlgON(GameLib& app) { app.chrMakChk = true; }

}  // namespace seirinki
