/*
 * Keeps the current map's warps in parallel arrays and moves characters through them. Warps from
 * the script fill the first slots and those from the map's file follow; an empty slot has a
 * `worp_flg` of 0. When the player's middle enters a warp, its position, size and parameters are
 * copied to the warp character, whose number is returned to the caller. The functions at the end
 * carry out a move within the map and reset the input, view and townspeople that belonged to the
 * old place. The search for doors treats the same warps as links between scroll areas.
 */
#include "field/actors/warps.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "data/engine/world.h"
#include "field/actors/balloons.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/falls.h"
#include "field/actors/followers.h"
#include "field/actors/map_change.h"
#include "field/actors/press_buffer.h"
#include "field/actors/steps.h"
#include "field/actors/tap_walk.h"
#include "field/actors/terrain.h"
#include "field/actors/walking.h"
#include "field/map/map_music.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Stored in `worp_flg`, where 0 means an empty slot. `warp_exit` also needs the source, because
// only warps from the file have another warp as their target.
constexpr int kFromScript = 1, kFromFile = 8;
constexpr int kThisMap = 207;  ///< map number in a script's warp that leads to the same map
constexpr int kAirshipWarpCode = 216;
/// Added to the facing of a warp that lets the player in only while a direction key is held.
constexpr int kNeedsKey = 4;
// The number of parameters tells the two kinds of warp apart: with three, the map value is ignored
// and the journey stays on this map.
constexpr int kSamePlaceValues = 3, kOtherMapValues = 4;
constexpr int kTouchMargin = 15, kIgnoredKeyFrames = 30, kReverseFrames = 5;
/// Order of the values in `worp_para`, which become the parameters of the warp's event.
enum WarpValue : int { kTargetX, kTargetY, kTargetFacing, kTargetMap };

bool warp_exists(const GameLib& app, int warp) { return app.worp_flg[warp] != 0; }

// A stored facing of 6 means facing 2 with a key required; a stored 2 is the same facing without
// that condition.
bool needs_direction_key(const GameLib& app, int warp) { return app.worp_muki[warp] >= kNeedsKey; }
int facing_of(const GameLib& app, int warp) { return app.worp_muki[warp] % kNeedsKey; }

/// Whether something stands in a warp and locks it, such as a guard or the panel of a locked door.
/// Characters that are just walking by don't count.
bool is_warp_blocked(const GameLib& app, int warp) {
    const PixelRect warp_rect = warp_area(app, warp);
    for (int num = 1; num < app.eveChrCnt; ++num) {
        // The warp character is skipped because it stays on the warp that it represented last and
        // would otherwise lock it.
        if (num == app.plyIdx || num == app.worp_chr_idx || !gchr_chk_life(app, num)) continue;
        if (has_flags(app, num, character_flag::hidden) || is_flat_object(app.gchr_char_type[num]))
            continue;
        if (app.gchr_char_type[num] == character_type::intangible ||
            app.gchr_move_type[num] == movement::companion)
            continue;
        if (has_arrived(app, num) && warp_rect.overlaps(body(app, num))) return true;
    }
    return false;
}

/// The size of a warp along one axis, and how far its area is shifted from its cell, in pixels.
struct Extent {
    int size, shift;
};
/// Returns the extent for a value in a map's script. The value is a number of cells, plus 50 if the
/// area is shifted by half a cell.
constexpr Extent extent(int value) {
    // A value of 3 gives three cells without a shift, and 53 gives three cells shifted by half a
    // cell. 50 itself still counts as fifty unshifted cells.
    constexpr int kShifted = 50;
    const bool is_shifted = value > kShifted;
    const int cells = is_shifted ? value - kShifted : value;
    return {cells * kCellSize, is_shifted ? kCellSize / 2 : 0};
}

/// A warp in a map's script.
struct ScriptWarp {
    // The record is a view into the script's data and not a copy, so a ScriptWarp must not outlive
    // that data or be used after it is reallocated.
    explicit ScriptWarp(std::span<const std::int8_t> record) : bytes(record) {}

    int facing() const { return byte(2); }
    bool is_for_airship() const { return byte(3) == kAirshipWarpCode; }
    PixelPosition cell() const { return {number(4), number(6)}; }
    Extent width() const { return extent(byte(8)); }
    Extent height() const { return extent(byte(9)); }
    /// Returns the destination in pixels.
    PixelPosition destination() const {
        constexpr int kOffsetUnit = 15;
        const PixelPosition cell = {number(10), number(12)}, offset = {byte(16), byte(17)};
        return {cell.x * kCellSize + round_down(offset.x, kOffsetUnit),
                cell.y * kCellSize + round_down(offset.y, kOffsetUnit)};
    }
    int destination_facing() const { return byte(14); }
    int destination_map() const { return byte(15); }
    int location() const { return byte(18); }
    int warp_point() const { return byte(19); }

  private:
    int byte(std::size_t at) const {
        // The cast keeps values from 128 to 255 positive: a stored -49 becomes 207. Without it,
        // the codes for the airship and for this map would never match. Bytes past the end of the
        // script read as 0.
        return at < bytes.size() ? static_cast<std::uint8_t>(bytes[at]) : 0;
    }
    // The low byte comes first: 44 followed by 1 gives 44 + 256 = 300.
    int number(std::size_t at) const { return byte(at) | byte(at + 1) << 8; }

    std::span<const std::int8_t> bytes;
};

/// Returns the offset that the script's positions have at a cell (see "offset area" in
/// script/triggers.h). Doesn't change the current offset.
PixelPosition script_offset_at(GameLib& app, PixelPosition cell) {
    // `chk_area_move` leaves its result in the shared offset. The old values are saved first, and
    // the exchanges below return the new ones while putting the old ones back.
    const auto previous_x = app.map_move_ofs_x, previous_y = app.map_move_ofs_y;
    chk_area_move(app, cell.x * kCellSize, cell.y * kCellSize);
    return {std::exchange(app.map_move_ofs_x, previous_x),
            std::exchange(app.map_move_ofs_y, previous_y)};
}

void create_warp_from_script(GameLib& app, int i, int record) {
    // `subspan` requires a start within the data. A record that is too large, or negative and
    // therefore huge after the cast, ends up at the end, and all its fields read as 0.
    const std::size_t start = std::min(static_cast<std::size_t>(record), app.scr_data.size());
    const ScriptWarp warp(std::span(app.scr_data).subspan(start));
    const PixelPosition offset = script_offset_at(app, warp.cell());
    // The area offset is in pixels and is converted to cells here. It moves the warp itself but
    // not its destination.
    const int mx = warp.cell().x + offset.x / kCellSize, my = warp.cell().y + offset.y / kCellSize;
    const Extent width = warp.width(), height = warp.height();
    app.worp_flg[i] = kFromScript;
    app.worp_x[i] = static_cast<std::int16_t>(mx * kCellSize + width.shift);
    app.worp_y[i] = static_cast<std::int16_t>(my * kCellSize + height.shift);
    app.worp_atr_size_x[i] = width.size;
    app.worp_atr_size_y[i] = height.size;
    app.worp_muki[i] = static_cast<std::int8_t>(warp.facing());
    app.worp_type[i] = warp.is_for_airship();
    // The level is taken from the cell before any half-cell shift, and a negative level is stored
    // as 0.
    app.worp_height[i] = static_cast<std::int8_t>(std::max(0, map_dat_height_get(app, mx, my)));
    app.worp_para[i] = {warp.destination().x, warp.destination().y,
                        static_cast<std::int8_t>(warp.destination_facing()),
                        warp.destination_map()};
    // The map number stays in the parameters even if it stands for this map; the count of three is
    // what makes `warp_exit_map` ignore it.
    app.worp_para_cnt[i] = warp.destination_map() == kThisMap ? kSamePlaceValues : kOtherMapValues;
    app.worp_map_name[i] = static_cast<std::int8_t>(warp.location());
    app.worp_bit_num[i] = static_cast<std::int8_t>(warp.warp_point());
    app.worp_target_atr_size_x[i] = app.worp_target_atr_size_y[i] = kCellSize;
}

/// Bytes of a warp in a map's file. Positions have two bytes, and all lengths are in cells.
enum WarpByte : std::size_t {
    kWarpX = 0,
    kWarpY = 2,
    kWarpFacing = 4,
    kWarpWidth,
    kWarpHeight,
    kWarpLevel,
    kDestinationX = 8,
    kDestinationY = 10,
    kDestinationWidth = 13,
    kDestinationHeight,
};

void create_warp_from_file(GameLib& app, int i, int record) {
    const auto& row = app.map_worp[record];
    const auto position = [&](WarpByte at) {
        const int cells =
            static_cast<std::uint8_t>(row[at]) | static_cast<std::uint8_t>(row[at + 1]) << 8;
        return cells * kCellSize;
    };
    // Unlike positions, sizes are a single signed byte.
    const auto size = [&](WarpByte at) { return row[at] * kCellSize; };
    // Centres an arrival area of one cell within the destination: a length of three cells gives
    // one cell, two cells give half a cell, and lengths up to one cell give 0.
    const auto middle = [](int length) { return std::max(0, (length - kCellSize) / 2); };
    app.worp_flg[i] = kFromFile;
    app.worp_x[i] = static_cast<std::int16_t>(position(kWarpX));
    app.worp_y[i] = static_cast<std::int16_t>(position(kWarpY));
    // With 0 as name and number, `set_up_warp_character` leaves the previously stored location and
    // warp point unchanged.
    app.worp_map_name[i] = app.worp_bit_num[i] = app.worp_type[i] = 0;
    app.worp_muki[i] = row[kWarpFacing];
    app.worp_atr_size_x[i] = size(kWarpWidth);
    app.worp_atr_size_y[i] = size(kWarpHeight);
    app.worp_height[i] = row[kWarpLevel];
    app.worp_target_atr_size_x[i] = size(kDestinationWidth);
    app.worp_target_atr_size_y[i] = size(kDestinationHeight);
    // The target is the middle of the destination warp, and the warp's own facing serves as the
    // facing on arrival. `warp_exit` uses both to place the player beside that warp.
    app.worp_para[i] = {position(kDestinationX) + middle(size(kDestinationWidth)),
                        position(kDestinationY) + middle(size(kDestinationHeight)),
                        row[kWarpFacing], 0};
    app.worp_para_cnt[i] = kSamePlaceValues;
}

/// Whether the player's middle is inside a warp, not only at its edge. If two warps are side by
/// side, exactly one contains a player who walks along their common edge.
bool worp_area_in_chk(const GameLib& app, int num, int warp) {
    const PixelRect mover = body(app, num), warp_rect = warp_area(app, warp);
    // The player's middle, measured from the warp's top left corner.
    const int x = mover.x + mover.w / 2 - warp_rect.x, y = mover.y + mover.h / 2 - warp_rect.y;
    const bool sideways = direction_of(app.gchr_muki[num]).x != 0;
    // Across the direction of walking, the near edge belongs to the warp and the far edge doesn't.
    // For two warps stacked vertically, a player walking sideways along their common edge has y
    // equal to the height in the upper one, which fails, and y = 0 in the lower one, which passes.
    // Along the direction of walking, the player has to be at least one pixel inside.
    return x >= (sideways ? 1 : 0) && x < warp_rect.w && y >= (sideways ? 0 : 1) && y < warp_rect.h;
}

/// Whether a one-way gate blocks the warp at a position. This only happens while the party rides a
/// vehicle and `saved::slide_fast` is set. The gate lets the party through only in the direction of
/// its own facing, or sideways.
bool is_gate_closed(const GameLib& app, PixelPosition at) {
    constexpr int kGate = 2;
    if (on_foot(app) || get(app, saved::slide_fast) <= 0) return false;
    // The player slots are left out. The first gate found from the end decides, even if others
    // cover the same position.
    for (int num = app.eveChrCnt - 1; num >= kPlayerSlots; --num) {
        const bool is_gate =
            app.gchr_spc[num] == kGate && is_present(app, num) && body(app, num).contains(at);
        if (!is_gate) continue;
        const Direction gate = direction_of(straight_facing(app.gchr_muki[num])),
                        movement = direction_of(app.gchr_move_muki[app.plyIdx]);
        // The product is negative only for opposite directions: a gate of (1, 0) and a movement of
        // (-1, 0) give -1 and block. At a right angle the result is 0, so sideways movement
        // passes.
        const bool is_against_gate = gate.x * movement.x + gate.y * movement.y < 0;
        return is_against_gate;
    }
    return false;
}

/// Gives the warp character the position and the destination of a warp.
void set_up_warp_character(GameLib& app, int warp) {
    // The caller must have checked that the map has a warp character, because a negative number
    // would be used as an index here.
    const int character = app.worp_chr_idx;
    const int facing = facing_of(app, warp);
    app.worp_hit_idx = warp;
    // Assigning instead of adding clears the `off_map` flag that `worp_chr_clr` or an earlier hit
    // test may have set.
    app.gchr_flg[character] = character_flag::in_use;
    set_position_and_home(app, character, app.worp_x[warp], app.worp_y[warp]);
    app.gchr_muki[character] = static_cast<std::int8_t>(facing);
    gchr_hig_set(app, character, app.worp_height[warp]);
    app.gchr_atr_size_x[character] = app.worp_atr_size_x[warp];
    app.gchr_atr_size_y[character] = app.worp_atr_size_y[warp];

    app.makParCnt = app.worp_para_cnt[warp];
    std::copy(app.worp_para[warp].begin(), app.worp_para[warp].end(), app.makParDat.begin());
    // Replaces the raw target just copied, which for a warp from the file is the destination warp
    // itself and not the place beside it.
    const PixelPosition exit = warp_exit(app, warp);
    app.makParDat[kTargetX] = exit.x;
    app.makParDat[kTargetY] = exit.y;
    int& target_facing = app.makParDat[kTargetFacing];
    // The destination facing may still contain the mark for a required key, which has no meaning
    // on arrival: 5 becomes 1.
    if (target_facing >= kNeedsKey) target_facing -= kNeedsKey;
    // Locations are stored one higher so that 0 can mean none: 3 is remembered as 2, and 0 keeps
    // the location of the previous warp.
    if (app.worp_map_name[warp] > 0) {
        app.worp_name_bk = static_cast<std::int8_t>(app.worp_map_name[warp] - 1);
    }
    if (app.worp_bit_num[warp] > 0) app.worp_bit_bk = app.worp_bit_num[warp];
}

void return_townspeople(GameLib& app) {
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!has_flags(app, num, character_flag::in_use) ||
            app.gchr_char_type[num] != character_type::townsperson)
            continue;
        // The drawn object moves together with the logical position, so the two don't drift apart.
        app.gchr_x[num] = app.gchr_object_x[num] = app.gchr_make_x[num];
        app.gchr_y[num] = app.gchr_object_y[num] = app.gchr_make_y[num];
        chr_height_set(app, num);
    }
}

/// Moves the view along with the player, and resets what depended on the old view. Also returns
/// townspeople to their original positions.
void finish_player_warp(GameLib& app, int num, int x, int y) {
    app.scr_now_x = x;
    app.scr_now_y = y;
    gctrl_char_view_change(app, num);
    // The backup value takes effect once and is then cleared, so a second warp would set the flag
    // to 0.
    app.player_walk_end_flg = app.player_walk_end_flg_bk;
    app.player_walk_end_flg_bk = 0;
    set(app, saved::script_controls_view, 0);
    app.view_x = app.view_y = app.view_object_x = app.view_object_y = 0;
    ClearViewMove(app);
    update_area_music(app);
    if (!get(app, saved::no_save_area)) return_townspeople(app);
}

}  // namespace

void worp_make_ctrl(GameLib& app) {
    const int max_warps = static_cast<int>(app.worp_flg.size());
    const int script_count = std::clamp(app.makWorpCnt, 0, max_warps);
    for (int i = 0; i < script_count; ++i) {
        const int record = app.makWorpIdx[i];
        // Only a change between no record and a record matters. A filled slot keeps its warp until
        // its record has been 0 for one call.
        if (warp_exists(app, i) && record == 0) {
            app.worp_flg[i] = 0;
        } else if (!warp_exists(app, i) && record != 0) {
            create_warp_from_script(app, i, record);
        }
    }
    // Warps from the file get the slots that the script leaves over, so the two together never
    // exceed the arrays.
    const int file_count = std::clamp<int>(
        app.map_worp_cnt, 0, std::min<int>(app.map_worp.size(), max_warps - script_count));
    // Runs once until `doors_created` is reset. The slots depend on the number of script warps at
    // that moment, so that number has to stay the same while the flag is set.
    if (!std::exchange(app.doors_created, true)) {
        for (int k = 0; k < file_count; ++k) create_warp_from_file(app, script_count + k, k);
    }
    // The count includes empty slots of the script, which is why loops over the warps have to call
    // `warp_exists`.
    app.worp_chr_cnt = script_count + file_count;
}

PixelRect warp_area(const GameLib& app, int warp) {
    return {app.worp_x[warp], app.worp_y[warp], app.worp_atr_size_x[warp],
            app.worp_atr_size_y[warp]};
}

PixelPosition warp_exit(const GameLib& app, int warp) {
    const auto& values = app.worp_para[warp];
    const PixelPosition target{values[kTargetX], values[kTargetY]};
    if (app.worp_flg[warp] != kFromFile) return target;
    // The target is another warp of the file. The player arrives beside it.
    const Direction towards = direction_of(values[kTargetFacing] % kNeedsKey);
    // Takes the size along the axis in which the player leaves the destination.
    const int size =
        towards.x ? app.worp_target_atr_size_x[warp] : app.worp_target_atr_size_y[warp];
    // The target is the middle cell, so the distance has to reach past the edge. A destination of
    // three cells gives (3 + 1) / 2 = 2 cells: from the second cell to the first one outside. Up
    // to one cell, a single cell is enough.
    const int distance = size > kCellSize ? (size + kCellSize) / 2 : kCellSize;
    return target + distance * towards;
}

std::optional<int> warp_exit_map(const GameLib& app, int warp) {
    if (app.worp_para_cnt[warp] != kOtherMapValues) return std::nullopt;
    return map_from_code(app.worp_para[warp][kTargetMap]);
}

int gctrl_worp_hit_chk(GameLib& app, int num, int x, int y) {
    const bool is_townsperson = app.gchr_char_type[num] == character_type::townsperson;
    const bool can_use_warps = num == app.plyIdx || is_townsperson;
    if (!can_use_warps) {
        const int character = app.worp_chr_idx;
        // Calling this for a character that can't use warps also switches the warp character off,
        // even if the player has just touched a warp.
        if (character >= 0)
            app.gchr_flg[character] = character_flag::in_use | character_flag::off_map;
        return -1;
    }
    // Going backwards, a later slot wins where warps overlap, so warps from the file come before
    // those of the script.
    for (int i = app.worp_chr_cnt - 1; i >= 0; --i) {
        if (!warp_exists(app, i)) continue;
        const PixelRect warp_rect = warp_area(app, i);
        // A rough test with some tolerance: a warp at x = 100 with a width of 30 is touched from x
        // = 85 over a width of 60. For townspeople this is sufficient, while the player also has
        // to pass `worp_area_in_chk`.
        const PixelRect touched = {warp_rect.x - kTouchMargin, warp_rect.y - kTouchMargin,
                                   warp_rect.w + 2 * kTouchMargin, warp_rect.h + 2 * kTouchMargin};
        if (!touched.contains({x, y})) continue;
        if (is_townsperson) return i;
        // Without a warp character, the map has no event that could start the journey.
        if (app.worp_chr_idx < 0 || !worp_area_in_chk(app, num, i)) continue;
        // A closed gate ends the search, so no other warp at this position is tried.
        if (is_gate_closed(app, {x, y})) return -1;
        set_up_warp_character(app, i);
        return app.worp_chr_idx;
    }
    return -1;
}

int gctrl_worp_idx_search(const GameLib& app, int num, int x, int y) {
    const PixelRect mover = body_at(app, num, x, y);
    for (int i = app.worp_chr_cnt - 1; i >= 0; --i) {
        if (warp_exists(app, i) && mover.overlaps(warp_area(app, i))) return i;
    }
    return -1;
}

bool is_blocked_by_warp(const GameLib& app, int num, int x, int y) {
    // Any direction key opens the warp, not just the one that matches its facing. A warp that has
    // already been hit doesn't block either.
    if (app.now_worp_hit || (app.joy & kDirections)) return false;
    const int warp = gctrl_worp_idx_search(app, num, x, y);
    // Only the last touched warp is examined. If the player tapped exactly this door, walking
    // there counts as intent and no key is needed.
    return warp >= 0 && needs_direction_key(app, warp) && walk_target(app).door != warp;
}

int map_worp_chk(const GameLib& app, int x, int y) {
    for (int i = app.worp_chr_cnt - 1; i >= 0; --i) {
        if (warp_exists(app, i) &&
            warp_area(app, i).contains({x + kCellSize / 2, y + kCellSize / 2}))
            return i;
    }
    return -1;
}

namespace {

/// A warp between two scroll areas of the same map.
struct Door {
    int warp, from, to;
    bool is_locked;
};

std::vector<Door> doors_between_areas(const GameLib& app) {
    std::vector<Door> doors;
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        // Warps to other maps are left out, because their target positions don't belong to this
        // map's areas.
        if (!warp_exists(app, i) || app.worp_para_cnt[i] == kOtherMapValues) continue;
        const auto& values = app.worp_para[i];
        doors.push_back({.warp = i,
                         .from = map_stop_area_chk2(app, app.worp_x[i], app.worp_y[i]),
                         .to = map_stop_area_chk2(app, values[kTargetX], values[kTargetY]),
                         .is_locked = is_warp_blocked(app, i)});
    }
    return doors;
}

}  // namespace

std::vector<int> doors_to_areas(const GameLib& app) {
    constexpr int kOutside = 0;
    // Collected once for both passes, so each warp is tested for a lock a single time.
    const std::vector<Door> doors = doors_between_areas(app);
    const int visible_area = GetMapStopAreaView(app);
    std::vector<int> first_doors(static_cast<std::size_t>(app.scr_stop_cnt), -1);
    // Locked doors are only used for areas to which no other door leads.
    for (const bool include_locked : {false, true}) {
        // Each pass starts at the visible area. The second also starts from all areas that the
        // first one reached, so that locked doors behind them are found as well.
        std::vector<int> reached{visible_area};
        for (int area = 0; area < app.scr_stop_cnt; ++area) {
            if (first_doors[area] >= 0) reached.push_back(area);
        }
        // The list grows during the loop and serves as the queue of a breadth-first search. An
        // index stays valid when `push_back` reallocates; an iterator wouldn't.
        for (std::size_t i = 0; i < reached.size(); ++i) {
            for (const Door& door : doors) {
                if (door.from != reached[i] || (door.is_locked && !include_locked)) continue;
                // The first door found for an area is kept, so the second pass can't replace an
                // unlocked route with a locked one. No route passes through area 0 unless it is
                // the visible one.
                if (door.to <= kOutside || door.to == visible_area || first_doors[door.to] >= 0)
                    continue;
                // Hands on the door in the visible area, not the last one on the route. If area 1
                // is visible, door A leads from 1 to 2 and door B from 2 to 3, both areas 2 and 3
                // get door A.
                first_doors[door.to] =
                    door.from == visible_area ? door.warp : first_doors[door.from];
                reached.push_back(door.to);
            }
        }
    }
    return first_doors;
}

void worp_chr_clr(GameLib& app) {
    if (app.worp_chr_idx > 0 && app.worp_chr_idx < kFieldCharacters) {
        set_flags(app, app.worp_chr_idx, character_flag::off_map);
    }
}

bool isAirShipWorpType(const GameLib& app) {
    // `worp_hit_idx` refers to the warp set up last, so the answer concerns that warp even if the
    // player has moved on.
    return app.worp_chr_idx >= 0 && app.worp_type[app.worp_hit_idx] == 1;
}

PixelPosition map_entrance(const GameLib& app, PixelPosition fallback) {
    const auto entrance =
        std::ranges::find(SYSDAT::map_escape_tbl, get(app, saved::map), &WarpDestination::map);
    // The table is in cells, while callers work in pixels; the fallback is returned as it is.
    if (entrance == SYSDAT::map_escape_tbl.end()) return fallback;
    return {entrance->cell.x * kCellSize, entrance->cell.y * kCellSize};
}

void chara_worp(GameLib& app, int x, int y, int facing) {
    // While the iris is closing, the request is just stored and nothing moves yet. A second
    // request in that time replaces the first.
    if (app.efe_wait_pha == iris_step::closing) {
        app.efe_wait_worp_x = static_cast<std::int16_t>(x);
        app.efe_wait_worp_y = static_cast<std::int16_t>(y);
        app.efe_wait_worp_muki = static_cast<std::int8_t>(facing);
        return;
    }
    gctrl_chara_worp(app, app.plyIdx, x, y, facing);
    ply_next_pos_init(app);
    ignore_taps_after_warp(app);
    fairy_init(app);
    constexpr int kMaxOutsideSteps = 16;  // as if the party had left the last area long ago
    set(app, saved::steps_outside_areas, kMaxOutsideSteps);
}

namespace {

void prepare_player_warp(GameLib& app, int x, int y, int facing) {
    app.key_dir_wait = kIgnoredKeyFrames;
    app.key_dir_wait_muki = facing;
    app.first_suberi_flg = 0;
    // A press stored on slippery ground would otherwise go on changing the speed at the new place.
    spc_key_init(app);
    fukidasi_ctrl(app, kAllBalloons);
    // A party that falls into a hole returns to this position.
    set(app, saved::pair_entry_x[app.plyIdx], x);
    set(app, saved::pair_entry_y[app.plyIdx], y);
}

}  // namespace

void gctrl_chara_worp(GameLib& app, int num, int x, int y, int facing) {
    if (num == app.plyIdx) prepare_player_warp(app, x, y, facing);
    end_fall(app, num);
    // Updates the shared offset for the new position. It has to come before the next two lines,
    // which store that offset as the character's base.
    chk_area_move(app, x, y);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
    jump_to_target(app);
    set_character_position(app, num, x, y);
    // Compares with the old facing, so this has to happen before `set_facing` overwrites it.
    if (app.gchr_muki[num] == facing::up && facing == facing::down) {
        app.reverse_warp_delete_move_key_flg = true;
        app.reverse_warp_delete_move_key_time = kReverseFrames;
    }
    set_facing(app, num, facing);
    chr_height_set(app, num);
    // The view follows the leader, so moving another character leaves the view and the townspeople
    // alone.
    if (num == get(app, saved::pair_leader)) finish_player_warp(app, num, x, y);
}

void worp_char_make_set(GameLib& app) {
    app.chr_make_pos_typ = kAppearsAtWarp;
    ply_next_pos_init(app);
}

void reverse_warp_delete_move_key(GameLib& app) {
    if (!app.reverse_warp_delete_move_key_flg) return;
    int& frames = app.reverse_warp_delete_move_key_time;
    // Five frames are set, so at least five calls discard the keys. After that, the lock lasts for
    // as long as up is held. The test must come before the keys are cleared below, or up would
    // look released.
    if (frames <= 1 && !(app.joy & kUp)) app.reverse_warp_delete_move_key_flg = false;
    frames = std::max(0, frames - 1);
    // The keys are cleared in the releasing call too. This only works if it runs after the frame's
    // keys have been read and before anything uses them.
    app.joyCnt = app.joy = app.joyTrg = 0;
}

}  // namespace seirinki
