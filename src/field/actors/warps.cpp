#include "field/actors/warps.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "data/engine/world.h"
#include "field/actors/balloons.h"
#include "field/actors/behaviour.h"
#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/falls.h"
#include "field/actors/followers.h"
#include "field/actors/hits.h"
#include "field/actors/land.h"
#include "field/actors/presses.h"
#include "field/actors/rides.h"
#include "field/actors/steps.h"
#include "field/actors/tap_walk.h"
#include "field/actors/walking.h"
#include "field/map/map_music.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFromScript = 1, kFromFile = 8;
constexpr int kThisMap = 207;  ///< map number in a script's warp that leads to the same map
constexpr int kAirshipMark = 216;
constexpr int kSamePlaceValues = 3, kOtherMapValues = 4;
constexpr int kTouchMargin = 15, kRefusedFrames = 30, kArrivalFrames = 16, kReverseFrames = 5;

Body area(const GameLib& app, int warp) {
    return {app.worp_x[warp], app.worp_y[warp], app.worp_atr_size_x[warp],
            app.worp_atr_size_y[warp]};
}

bool open(const GameLib& app, int warp) { return app.worp_flg[warp] != 0; }

/// Whether something stands in a warp and locks it, such as a guard or the panel of a locked door.
/// Characters that are just walking by don't count.
bool locked(const GameLib& app, int warp) {
    const Body way = area(app, warp);
    for (int num = 1; num < app.eveChrCnt; ++num) {
        if (num == app.plyIdx || num == app.worp_chr_idx || !gchr_chk_life(app, num)) continue;
        if (has(app, num, flag::hidden) || lies_flat(app.gchr_char_type[num])) continue;
        if (app.gchr_char_type[num] == kind::ghost || app.gchr_move_type[num] == movement::follows)
            continue;
        if (arrived(app, num) && way.overlaps(body(app, num))) return true;
    }
    return false;
}

/// The size of a warp, in pixels, computed from a number of cells. Numbers above 50 have a special
/// meaning: the size is the number minus 50, and the area begins half a cell further on.
struct Extent {
    int size, shift;
};
constexpr Extent extent(int cells) {
    if (cells > 50) return {(cells - 50) * kCell, kCell / 2};
    return {cells * kCell, 0};
}

void make_from_script(GameLib& app, int i, int record) {
    const auto byte = [&](int at) {
        const std::size_t index = static_cast<std::size_t>(record + at);
        return index < app.scr_data.size() ? static_cast<std::uint8_t>(app.scr_data[index]) : 0;
    };
    const auto number = [&](int at) { return byte(at) | byte(at + 1) << 8; };
    const auto fine = [&](int at) { return byte(at) / 15 * 15; };
    const int offset_x = app.map_move_ofs_x, offset_y = app.map_move_ofs_y;
    chk_area_move(app, number(4) * kCell, number(6) * kCell);
    const int mx = number(4) + app.map_move_ofs_x / kCell;
    const int my = number(6) + app.map_move_ofs_y / kCell;
    app.map_move_ofs_x = static_cast<std::int16_t>(offset_x);
    app.map_move_ofs_y = static_cast<std::int16_t>(offset_y);

    const Extent across = extent(byte(8)), down = extent(byte(9));
    app.worp_flg[i] = kFromScript;
    app.worp_x[i] = static_cast<std::int16_t>(mx * kCell + across.shift);
    app.worp_y[i] = static_cast<std::int16_t>(my * kCell + down.shift);
    app.worp_atr_size_x[i] = across.size;
    app.worp_atr_size_y[i] = down.size;
    app.worp_muki[i] = static_cast<std::int8_t>(byte(2));
    app.worp_type[i] = byte(3) == kAirshipMark;
    app.worp_height[i] = static_cast<std::int8_t>(std::max(0, map_dat_height_get(app, mx, my, -1)));
    app.worp_para[i] = {number(10) * kCell + fine(16), number(12) * kCell + fine(17),
                        static_cast<std::int8_t>(byte(14)), byte(15)};
    app.worp_para_cnt[i] = byte(15) == kThisMap ? kSamePlaceValues : kOtherMapValues;
    app.worp_map_name[i] = static_cast<std::int8_t>(byte(18));
    app.worp_bit_num[i] = static_cast<std::int8_t>(byte(19));
    app.worp_target_atr_size_x[i] = app.worp_target_atr_size_y[i] = kCell;
}

void make_from_file(GameLib& app, int i, int record) {
    const auto& row = app.map_worp[record];
    const auto number = [&](int at) {
        return static_cast<std::uint8_t>(row[at]) | static_cast<std::uint8_t>(row[at + 1]) << 8;
    };
    const auto middle = [](int cells) { return cells < 1 ? 0 : (cells - 1) * kCell / 2; };
    app.worp_flg[i] = kFromFile;
    app.worp_x[i] = static_cast<std::int16_t>(number(0) * kCell);
    app.worp_y[i] = static_cast<std::int16_t>(number(2) * kCell);
    app.worp_map_name[i] = app.worp_bit_num[i] = app.worp_type[i] = 0;
    app.worp_muki[i] = row[4];
    app.worp_atr_size_x[i] = row[5] * kCell;
    app.worp_atr_size_y[i] = row[6] * kCell;
    app.worp_height[i] = row[7];
    app.worp_para[i] = {number(8) * kCell + middle(row[13]), number(10) * kCell + middle(row[14]),
                        row[4], 0};
    app.worp_para_cnt[i] = kSamePlaceValues;
    app.worp_target_atr_size_x[i] = row[13] * kCell;
    app.worp_target_atr_size_y[i] = row[14] * kCell;
}

/// Whether the player's middle is inside a warp, not only at its edge. If two warps are side by
/// side, exactly one contains a player who walks along their common edge.
bool worp_area_in_chk(const GameLib& app, int num, int warp) {
    const Body mover = body(app, num), there = area(app, warp);
    const int x = mover.x + mover.w / 2 - there.x, y = mover.y + mover.h / 2 - there.y;
    const bool sideways = step_towards(app.gchr_muki[num]).x != 0;
    return x >= (sideways ? 1 : 0) && x < there.w && y >= (sideways ? 0 : 1) && y < there.h;
}

/// Moves the destination out of the area at the other end of the warp, so that the player arrives
/// beside that area.
void step_out(GameLib& app, int warp, int facing) {
    const int size =
        facing % 2 ? app.worp_target_atr_size_y[warp] : app.worp_target_atr_size_x[warp];
    const int way = size > kCell ? (size + kCell) / 2 : kCell;
    const Step towards = step_towards(facing);
    app.makParDat[0] += towards.x * way;
    app.makParDat[1] += towards.y * way;
}

/// Whether a one-way gate blocks the warp at a position. This only happens while the party rides a
/// vehicle and `place::slide_fast` is set. The gate's facing determines which directions are
/// blocked.
bool shut_for_riders(const GameLib& app, Dot at) {
    constexpr int kGate = 2;
    constexpr int kShut[4][3] = {{2, 5, 6}, {3, 6, 7}, {0, 4, 7}, {1, 4, 5}};
    if (on_foot(app) || get(app, place::slide_fast) <= 0) return false;
    for (int num = app.eveChrCnt - 1; num >= 2; --num) {
        const bool gate = app.gchr_spc[num] == kGate && gchr_chk_life(app, num) &&
                          !has(app, num, flag::hidden) && body(app, num).holds(at);
        if (!gate) continue;
        const auto& shut = kShut[app.gchr_muki[num] & 3];
        return std::ranges::find(shut, app.gchr_move_muki[app.plyIdx]) != std::end(shut);
    }
    return false;
}

/// Gives the warp character the position and the destination of a warp.
void prepare(GameLib& app, int warp) {
    const int c = app.worp_chr_idx;
    const int facing = app.worp_muki[warp] % 4;
    app.worp_hit_idx = warp;
    app.gchr_flg[c] = flag::in_use;
    place_character(app, c, app.worp_x[warp], app.worp_y[warp]);
    app.gchr_muki[c] = static_cast<std::int8_t>(facing);
    gchr_hig_set(app, c, app.worp_height[warp]);
    app.gchr_atr_size_x[c] = app.worp_atr_size_x[warp];
    app.gchr_atr_size_y[c] = app.worp_atr_size_y[warp];

    app.makParCnt = app.worp_para_cnt[warp];
    std::copy(app.worp_para[warp].begin(), app.worp_para[warp].end(), app.makParDat.begin());
    if (app.makParDat[2] > 3) app.makParDat[2] -= 4;
    if (app.worp_flg[warp] == kFromFile) step_out(app, warp, app.makParDat[2]);
    if (app.worp_map_name[warp] > 0) {
        app.worp_name_bk = static_cast<std::int8_t>(app.worp_map_name[warp] - 1);
    }
    if (app.worp_bit_num[warp] > 0) app.worp_bit_bk = app.worp_bit_num[warp];
}

void reset_scroll(GameLib& app) {
    app.next_sroll_init = 2;
    app.scr_x = app.scr_y = -9999;
}

/// Moves the view along with the player, and resets what depended on the old view. Also returns
/// townspeople to their original positions.
void follow_with_view(GameLib& app, int num, int x, int y) {
    app.scr_now_x = x;
    app.scr_now_y = y;
    gctrl_char_view_change(app, num);
    app.player_walk_end_flg = app.player_walk_end_flg_bk;
    app.player_walk_end_flg_bk = 0;
    set(app, place::view_held, 0);
    app.view_x = app.view_y = app.view_object_x = app.view_object_y = 0;
    ClearViewMove(app);
    follow_with_music(app);
    if (get(app, place::no_save_area)) return;
    for (int n = 0; n < app.eveChrCnt; ++n) {
        if (!has(app, n, flag::in_use) || app.gchr_char_type[n] != kind::townsperson) continue;
        app.gchr_x[n] = app.gchr_object_x[n] = app.gchr_make_x[n];
        app.gchr_y[n] = app.gchr_object_y[n] = app.gchr_make_y[n];
        chr_height_set(app, n);
    }
}

}  // namespace

void worp_make_ctrl(GameLib& app) {
    const int most = static_cast<int>(app.worp_flg.size());
    const int scripted = std::clamp(app.makWorpCnt, 0, most);
    for (int i = 0; i < scripted; ++i) {
        const int record = app.makWorpIdx[i];
        if (open(app, i) && record == 0) {
            app.worp_flg[i] = 0;
        } else if (!open(app, i) && record != 0) {
            make_from_script(app, i, record);
        }
    }
    const int filed =
        std::clamp<int>(app.map_worp_cnt, 0, std::min<int>(app.map_worp.size(), most - scripted));
    if (!std::exchange(app.doors_made, true)) {
        for (int k = 0; k < filed; ++k) make_from_file(app, scripted + k, k);
    }
    app.worp_chr_cnt = scripted + filed;
}

int gctrl_worp_hit_chk(GameLib& app, int num, int x, int y) {
    const bool townsperson = app.gchr_char_type[num] == kind::townsperson;
    if (num != app.plyIdx && !townsperson) {
        if (app.worp_chr_idx >= 0) app.gchr_flg[app.worp_chr_idx] = flag::in_use | flag::off;
        return -1;
    }
    for (int i = app.worp_chr_cnt - 1; i >= 0; --i) {
        if (!open(app, i)) continue;
        const Body there = area(app, i);
        const Body touched = {there.x - kTouchMargin, there.y - kTouchMargin,
                              there.w + 2 * kTouchMargin, there.h + 2 * kTouchMargin};
        if (!touched.holds({x, y})) continue;
        if (townsperson) return i;
        // Without a warp character, the map has no event that could start the journey.
        if (app.worp_chr_idx < 0 || !worp_area_in_chk(app, num, i)) continue;
        if (shut_for_riders(app, {x, y})) return -1;
        prepare(app, i);
        return app.worp_chr_idx;
    }
    return -1;
}

int gctrl_worp_idx_search(const GameLib& app, int num, int x, int y) {
    const Body mover = body_at(app, num, x, y);
    for (int i = app.worp_chr_cnt - 1; i >= 0; --i) {
        if (open(app, i) && mover.overlaps(area(app, i))) return i;
    }
    return -1;
}

bool held_by_warp(const GameLib& app, int num, int x, int y) {
    if (app.now_worp_hit || (app.joy & kDirections)) return false;
    const int warp = gctrl_worp_idx_search(app, num, x, y);
    return warp >= 0 && app.worp_muki[warp] > 3 && app.ply_next_talk_id != kTappedWarp + warp;
}

int map_worp_chk(const GameLib& app, int x, int y) {
    for (int i = app.worp_chr_cnt - 1; i >= 0; --i) {
        if (open(app, i) && area(app, i).holds({x + kCell / 2, y + kCell / 2})) return i;
    }
    return -1;
}

std::vector<int> doors_to_areas(const GameLib& app) {
    constexpr int kOutside = 0;
    struct Door {
        int number, from, to;
        bool locked;
    };
    std::vector<Door> doors;
    for (int i = 0; i < app.worp_chr_cnt; ++i) {
        if (!open(app, i) || app.worp_para_cnt[i] == kOtherMapValues) continue;
        doors.push_back({i, map_stop_area_chk2(app, app.worp_x[i], app.worp_y[i]),
                         map_stop_area_chk2(app, app.worp_para[i][0], app.worp_para[i][1]),
                         locked(app, i)});
    }
    const int shown = GetMapStopAreaView(app);
    std::vector<int> first(static_cast<std::size_t>(app.scr_stop_cnt), -1);
    // Locked doors are only used for areas to which no other door leads.
    for (const bool any : {false, true}) {
        std::vector<int> reached{shown};
        for (int area = 0; area < app.scr_stop_cnt; ++area) {
            if (first[area] >= 0) reached.push_back(area);
        }
        for (std::size_t i = 0; i < reached.size(); ++i) {
            for (const Door& door : doors) {
                if (door.from != reached[i] || (door.locked && !any)) continue;
                if (door.to <= kOutside || door.to == shown || first[door.to] >= 0) continue;
                first[door.to] = door.from == shown ? door.number : first[door.from];
                reached.push_back(door.to);
            }
        }
    }
    return first;
}

void worp_chr_clr(GameLib& app) {
    if (app.worp_chr_idx > 0 && app.worp_chr_idx < kFieldCharacters) {
        raise(app, app.worp_chr_idx, flag::off);
    }
}

bool isAirShipWorpType(const GameLib& app) {
    return app.worp_chr_idx >= 0 && app.worp_type[app.worp_hit_idx] == 1;
}

Dot map_entrance(const GameLib& app, Dot otherwise) {
    const auto entrance =
        std::ranges::find(SYSDAT::map_escape_tbl, get(app, place::map), &WarpDestination::map);
    if (entrance == SYSDAT::map_escape_tbl.end()) return otherwise;
    return {entrance->cell.x * kCell, entrance->cell.y * kCell};
}

void chara_worp(GameLib& app, int x, int y, int facing) {
    if (app.efe_wait_pha == 1) {
        app.efe_wait_worp_x = static_cast<std::int16_t>(x);
        app.efe_wait_worp_y = static_cast<std::int16_t>(y);
        app.efe_wait_worp_muki = static_cast<std::int8_t>(facing);
        return;
    }
    gctrl_chara_worp(app, app.plyIdx, x, y, facing);
    ply_next_pos_init(app);
    refuse_taps_on_way_out(app);
    fairy_init(app);
    set(app, place::steps_outside_areas, kArrivalFrames);
}

void gctrl_chara_worp(GameLib& app, int num, int x, int y, int facing) {
    const bool player = num == app.plyIdx;
    if (player) {
        app.key_dir_wait = kRefusedFrames;
        app.key_dir_wait_muki = facing;
        app.first_suberi_flg = 0;
        spc_key_init(app);
        fukidasi_ctrl(app, kAllBalloons);
        // A party that falls into a hole returns to this position.
        set(app, place::pair_entry_x[num], x);
        set(app, place::pair_entry_y[num], y);
    }
    end_fall(app, num);
    chk_area_move(app, x, y);
    app.gchr_make_base_x[num] = app.map_move_ofs_x;
    app.gchr_make_base_y[num] = app.map_move_ofs_y;
    reset_scroll(app);
    move_character(app, num, x, y);
    if (app.gchr_muki[num] == 1 && facing == 3) {
        app.reverse_warp_delete_move_key_flg = true;
        app.reverse_warp_delete_move_key_time = kReverseFrames;
    }
    face(app, num, facing);
    chr_height_set(app, num);
    if (num == get(app, place::pair_leader)) follow_with_view(app, num, x, y);
}

void worp_char_make_set(GameLib& app) {
    app.chr_make_pos_typ = 1;
    ply_next_pos_init(app);
}

void reverse_warp_delete_move_key(GameLib& app) {
    if (!app.reverse_warp_delete_move_key_flg) return;
    int& time = app.reverse_warp_delete_move_key_time;
    if (time <= 1 && !(app.joy & kUp)) app.reverse_warp_delete_move_key_flg = false;
    time = std::max(0, time - 1);
    app.joyCnt = app.joy = app.joyTrg = 0;
}

}  // namespace seirinki
