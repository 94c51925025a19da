/*
 * Carries out what scripts write to saved flags and variables, and draws their random numbers. A
 * flag is checked for permission and stored first, then its side effects run with both the new and
 * the old value. A variable goes the other way round: the write is first tried as a command, and
 * only an ordinary write is checked, stored and, for some elements, converted. Both paths share
 * `scr_unprotect_flg`, which a script sets through one of the variable commands and which lifts
 * the write limits for flags and variables alike.
 */
#include "script/variables.h"

#include <algorithm>
#include <array>

#include "activities/shop.h"
#include "common/counted_actions.h"
#include "common/random.h"
#include "data/engine/scripts.h"
#include "field/actors/current_ride.h"
#include "field/actors/vehicles.h"
#include "party/roster.h"
#include "script/position_records.h"
#include "script/writable.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool between(int value, int first, int last) { return value >= first && value <= last; }

// Exactly 1 lifts the limit. With other values of `scr_unprotect_flg`, the ranges in
// script/writable.h decide.
bool may_write_flag(const GameLib& app, int idx) {
    return app.scr_unprotect_flg == 1 || scripts_may_write_flag(idx);
}

bool may_write_variable(const GameLib& app, int idx) {
    return app.scr_unprotect_flg == 1 || scripts_may_write_value(idx);
}

bool is_arena_result(int flag) { return between(flag, 4292, 4307); }  // `saved::arena_wins`
bool is_story_quest(int flag) { return between(flag, 400, 468); }     // `saved::quest_states`

void regroup_followers(GameLib& app) {
    for (const auto callback : app.sys->after_leader_change) callback(app);
}

// `set` stores a value without running `on_flag_written`, so the map has to be told separately
// that no airship is parked there. Clearing `arrive_by_airship` marks the request as done.
void board_airship_in_flight(GameLib& app) {
    constexpr int kFlightHeight = 96;
    app.air_ship_ofy = kFlightHeight;
    set(app, saved::arrive_by_airship, 0);
    set(app, saved::vehicle_state, static_cast<int>(Ride::airship));
    set(app, saved::airship_parked, 0);
    world_flg_ride_map_set(app, Vehicle::airship, 0);
}

/// Applies the side effects of a script's write to a flag.
void on_flag_written(GameLib& app, int idx, int data, int before) {
    constexpr int kOnWorldMap = 2, kFacingLeft = 2, kQuestCompleted = 2;
    switch (idx) {
        case saved::ship_parked.index:
            return world_flg_ride_map_set(app, Vehicle::ship, data);
        case saved::airship_parked.index:
            return world_flg_ride_map_set(app, Vehicle::airship, data);
        case saved::third_vehicle_call.index:
            set(app, saved::third_vehicle_parked, data);
            world_flg_ride_map_set(app, Vehicle::third, data);
            if (data == 1) set(app, saved::third_vehicle_facing, kFacingLeft);
            return;
        // The value 2 takes effect at once if the current map number is 0 or less. Otherwise the
        // flag just stays stored.
        case saved::arrive_by_airship.index:
            if (data == kOnWorldMap && get(app, saved::map) <= 0) board_airship_in_flight(app);
            return;
        case saved::followers_visible.index:
            if (data != 0) regroup_followers(app);
            return;
        // Unlike `followers_visible`, this regroups on a write of 0 too.
        case saved::regroup_followers.index:
            return regroup_followers(app);
        // The three arena cases ignore both the new and the old value, so each permitted write
        // counts.
        case saved::first_arena_won.index:
            return count_action(app, CountedAction::won_arena_1);
        case saved::second_arena_won.index:
            return count_action(app, CountedAction::won_arena_2);
        case saved::third_arena_won.index:
            return count_action(app, CountedAction::won_arena_3);
        case saved::skip_forbidden.index:
            if (data != 0) app.scr_msg_skip_disp_flg = 0;
            return;
        default:
            // The new value is already stored here, so a worse one is overwritten with the old
            // one: if the flag was 3 and a script writes 2, it ends up as 3 again.
            if (is_arena_result(idx) && data < before)
                set(app, saved::save_byte(idx), before);  // results never get worse
            // Only the change to 2 counts. Writing 2 over 2 doesn't count the quest a second time.
            if (is_story_quest(idx) && data == kQuestCompleted && before != kQuestCompleted)
                count_action(app, CountedAction::completed_story_quest);
    }
}

// Leaves the character number of each record in place, so a later record command still knows whom
// to look up.
void clear_recorded_positions(GameLib& app) {
    for (int i = 0; i < position_record_count(); ++i) {
        const PositionRecord record = position_record(i);
        for (const SavedValue value : {record.x, record.y, record.facing}) set(app, value, 0);
    }
}

void record_position(GameLib& app, const PositionRecord& record) {
    const int character = get(app, record.character);
    const auto c = static_cast<std::size_t>(character);
    // A number without a character leaves the old record untouched.
    if (character < 0 || c >= app.gchr_object_x.size()) return;
    // Character 0 also has the position of the view stored, apart from its record.
    if (character == 0) {
        set(app, saved::recorded_view_x, app.view_object_x);
        set(app, saved::recorded_view_y, app.view_object_y);
    }
    set(app, record.x, app.gchr_object_x[c]);
    set(app, record.y, app.gchr_object_y[c]);
    set(app, record.facing, app.gchr_muki[c]);
}

/// Runs a write to the first event balloon that is a command for all balloons. Returns false if it
/// is an ordinary write.
bool run_balloon_command(GameLib& app, int idx, int data) {
    constexpr int kShowAll = 98, kHideAll = 99, kSubQuestBalloon = 3;
    const SavedList& balloons = saved::event_balloons;
    if (idx != balloons.first.index || (data != kShowAll && data != kHideAll)) return false;
    // 98 sets each balloon to 3, and 99 sets each to 0. The command number itself isn't stored in
    // the first balloon.
    for (int i = 0; i < balloons.count; ++i)
        set(app, balloons[i], data == kShowAll ? kSubQuestBalloon : 0);
    return true;
}

/// Scripts write the number of a character to `character` of a position record. Two numbers that no
/// character has are commands instead: record that character's position, or clear all records.
/// Returns false if `data` isn't a command.
bool run_position_command(GameLib& app, int idx, int data) {
    constexpr int kRecord = 599, kClearAll = 600;
    if (data != kRecord && data != kClearAll) return false;
    for (int i = 0; i < position_record_count(); ++i) {
        const PositionRecord record = position_record(i);
        // The numbers 599 and 600 are commands only for the `character` variable of a record.
        // Other variables can hold them as ordinary values.
        if (record.character.index != idx) continue;
        // The command number isn't stored, so `record_position` reads the character that an
        // earlier write left in the record.
        data == kRecord ? record_position(app, record) : clear_recorded_positions(app);
        return true;
    }
    return false;
}

/// Runs a write that is a command, which stores nothing or a different value. Returns false if the
/// write isn't a command.
bool run_write_command(GameLib& app, int idx, int data) {
    // These commands run before `scr_hensu_set` checks permission, so they also work for variables
    // outside the writable ranges.
    constexpr int kKeepLeader = 99;
    if (run_balloon_command(app, idx, data) || run_position_command(app, idx, data)) return true;
    switch (idx) {
        case saved::story_notice_request.index:
            // Only 1 and above is a request. For 0 or less the result is false, and the caller
            // treats it as an ordinary write. The next two cases work alike.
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
            // Keeps the larger count, so a write can't shorten a wait: with 5 frames left, writing
            // 3 leaves 5, and writing 8 gives 8.
            app.not_flip_cnt = static_cast<std::int16_t>(std::max<int>(app.not_flip_cnt, data));
            return true;
        case saved::script_party_leader.index:
            // 99 leaves the stored leader as it is, but `set_party_work` still runs with 99.
            if (data != kKeepLeader) set(app, saved::script_party_leader, data);
            set_party_work(app, data);
            return true;
        // Scripts give markers in cells of the current part of the world. Cell 0 becomes the world
        // offset itself.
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
    // Must be read before the write, because the side effects compare the old value with the new
    // one.
    const int before = get(app, saved::save_u8(idx));
    set(app, saved::save_byte(idx), data);
    on_flag_written(app, idx, data, before);
}

void scr_hensu_set(GameLib& app, int idx, int data) {
    const bool was_command = run_write_command(app, idx, data);
    // A command is finished at this point. Storing its number as well would overwrite what the
    // command has set.
    if (was_command || !may_write_variable(app, idx)) return;
    set(app, saved::save16(idx), data);
    switch (idx) {
        // Scripts place vehicles in the current part of the world. Convert these positions to
        // positions in the whole world.
        case saved::airship_x.index:
        case saved::ship_x.index:
            // Adds to the value just stored: 100 with an offset of 2000 becomes 2100.
            return add(app, saved::save16(idx), get(app, saved::world_offset_x));
        case saved::airship_y.index:
        case saved::ship_y.index:
            return add(app, saved::save16(idx), get(app, saved::world_offset_y));
        case saved::location.index:  // scripts count the places from 1
            // Place 1 is stored as 0. A written 0 isn't shifted, so it is stored as 0 too.
            if (data >= 1) set(app, saved::location, data - 1);
    }
}

int hensu_min_max_chk(int variable, int value) {
    // The first entry for the variable decides. Without an entry, the value comes back unchanged.
    for (const VariableRange& range : SYSDAT::hensu_min_max_chk_tbl) {
        if (range.variable == variable) return std::clamp(value, range.min, range.max);
    }
    return value;
}

void flg_hen_rnd_set(GameLib& app, int typ, int ridx, int rmax, int rnot) {
    constexpr int kExcludeCurrent = -2;
    const bool is_flag = typ == 0;
    const SavedValue at = is_flag ? saved::save_u8(ridx) : saved::save_u16(ridx);
    const std::size_t count = is_flag ? app.scr_flg.size() : app.scr_hensu.size();
    if (ridx < 0 || static_cast<std::size_t>(ridx) >= count) return;
    // At least 1, so that the remainder below never divides by zero.
    const int range = std::max(rmax, 1);
    int excluded = rnot;
    if (rnot == kExcludeCurrent) excluded = get(app, at);
    if (rnot == 0 && range == 1) excluded = -1;  // 0 is the only possible number
    // Reached with 0 excluded only if the current value is excluded and is 0. Without this return,
    // the loop below would never end.
    if (range == 1 && excluded == 0) return;     // no other number is possible
    // Draws again until the number differs: `rmax` 4 and `rnot` 2 give 0, 1 or 3. An excluded
    // number outside the range has no effect.
    int random_value = srnd(app) % range;
    while (random_value == excluded) random_value = srnd(app) % range;
    set(app, at, random_value);
}

void hen_calc_chk(GameLib& app, int idx) {
    const int range = get(app, saved::random_range);
    // A range of 0 means that no new number is wanted. The range is cleared after a draw, so
    // further conditions read the same number until a script sets a range again.
    if (idx != saved::random_result.index || range == 0) return;
    set(app, saved::random_result, srnd(app) % range);
    set(app, saved::random_range, 0);
}

bool flg_eve_sys_set_chk(int eve) {
    // The limits also keep `flg_eve_sys_set` from indexing past the end of `events_seen`. Events
    // in the cancel table get no mark even within the limits.
    return between(eve, 0, saved::events_seen.count - 1) &&
           !SYSDAT::flg_eve_sys_set_cancel_tbl.contains(eve);
}

void flg_eve_sys_set(GameLib& app, int eve) {
    if (flg_eve_sys_set_chk(eve)) set(app, saved::events_seen[eve], 1);
}

// Only leaves a mark, so repeated calls before it is handled act like one.
void MapChrUpdateChkFlgON(GameLib& app) { app.chrMakChk = true; }

}  // namespace seirinki
