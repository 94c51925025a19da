/*
 * Resets the field for a visit to a map and keeps the copies of a character's position and facing
 * in step. `set_character_position` writes the current and target position of a slot, and for
 * player slots the exact one too; `gchr_Reset` and `gctrl_play_make` both reach it through
 * `set_position_and_home`. The step length from `cel_move_cnt` sets the grid of the starting
 * position, the height of the walking player's body and the cell size of its routes.
 */
#include "field/actors/character_table.h"

#include <algorithm>

#include "field/actors/balloons.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/map_change.h"
#include "field/actors/map_sprites.h"
#include "field/actors/move_slots.h"
#include "field/actors/tap_walk.h"
#include "field/actors/treasure_boxes.h"
#include "field/map/views.h"
#include "menu/walk_mode.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRouteCellSize = 30;

void clear_characters(GameLib& app) {
    app.gchr_flg.fill(0);
    app.gchr_flg2.fill(0);
    for (auto* scale :
         {&app.gchr_scaleW, &app.gchr_scaleH, &app.gchr_make_scaleW, &app.gchr_make_scaleH}) {
        scale->fill(1);
    }
    app.gchr_scaleW_add.fill(0);
    app.gchr_scaleH_add.fill(0);
    app.gchr_scale_wait_cnt.fill(0);
    app.gchr_scaleW_cnt.fill(0);
    app.gchr_scaleH_cnt.fill(0);
    app.gchr_color.fill(Colour(1));
}

void reset_menu_state(GameLib& app) {
    set(app, saved::no_save_area, 0);
    set(app, saved::field_menu_locked, 0);
    app.cptDrw = app.mnuFlg = 0;
    app.tbox_wep_idx = app.tbox_amr_idx = 0;
    app.item_chk_cnt = 1;
    app.efe_end_next_pha = 0;
}

/// Restores the harmful floor that last hurt the party before the game was saved, so that it
/// doesn't hurt the party again at once.
void restore_harmful_floor(GameLib& app) {
    // A pattern below 1 means that no floor was saved. The saved pattern is zeroed after the copy,
    // so that it is restored only once.
    const int pattern = get(app, saved::damage_tile);
    if (pattern < 1) return;
    app.yuka_dam_posx = static_cast<std::int16_t>(get(app, saved::damage_tile_x));
    app.yuka_dam_posy = static_cast<std::int16_t>(get(app, saved::damage_tile_y));
    app.yuka_dam_ptn = static_cast<std::int16_t>(pattern);
    set(app, saved::damage_tile, 0);
}

}  // namespace

// The division drops the remainder, and a count of 0 gives 0, so a caller that needs a positive
// step must handle that itself.
int step_length(const GameLib& app) {
    return app.sys->cel_move_cnt > 0 ? kCellSize / app.sys->cel_move_cnt : 0;
}

// The base objects are replaced first, because doing so later would wipe what the calls below
// store in their members.
void gctrl_gchr_init(GameLib& app) {
    // Reset all members that these base classes of `GameLib` define.
    static_cast<MapVisit&>(app) = {};
    static_cast<FieldProps&>(app) = {};
    clear_characters(app);
    char_map_spr_init(app);
    reset_box_counts(app);
    move_chr_init(app);
    fukidasi_ctrl(app, kAllBalloons);
    ply_next_pos_init(app);
    reset_menu_state(app);
    jump_to_target(app);
    restore_harmful_floor(app);
}

void gctrl_game_init(GameLib& app) {
    app.chr_make_pos_typ = 0;
    app.sys->hitAirShipWorp2Char = app.sys->statAirShipWorp2Char = false;
}

void gchr_Reset(GameLib& app, int num) {
    set_position_and_home(app, num, app.gchr_make_x[num], app.gchr_make_y[num]);
    app.gchr_muki[num] = app.gchr_move_muki[num] = app.gchr_make_muki[num];
    app.gchr_ang[num] = app.gchr_make_ang[num];
}

void set_character_position(GameLib& app, int num, int x, int y) {
    app.gchr_x[num] = app.gchr_object_x[num] = static_cast<std::int16_t>(x);
    app.gchr_y[num] = app.gchr_object_y[num] = static_cast<std::int16_t>(y);
    // Only player slots have an exact position. It is computed from the stored 16-bit value, so
    // that both agree, and it fits 32 bits: 32767 * 65536 = 2147418112.
    if (!is_player_slot(num)) return;
    app.ply_fmov_x[num] = app.gchr_x[num] * kSubpixels;
    app.ply_fmov_y[num] = app.gchr_y[num] * kSubpixels;
}

void set_position_and_home(GameLib& app, int num, int x, int y) {
    set_character_position(app, num, x, y);
    app.gchr_make_x[num] = app.gchr_x[num];
    app.gchr_make_y[num] = app.gchr_y[num];
}

void set_facing(GameLib& app, int num, int facing) {
    app.gchr_muki[num] = app.gchr_move_muki[num] = static_cast<std::int8_t>(facing);
    gctrl_play_muki_set(app, num);
}

void gctrl_play_make(GameLib& app, int num) {
    int x = app.gchr_x[num], y = app.gchr_y[num];
    if (app.chr_make_pos_typ == kAppearsAtWarp) {
        chk_area_move(app, app.worpPosX, app.worpPosY);
        x = app.worpPosX + app.map_move_ofs_x;
        y = app.worpPosY + app.map_move_ofs_y;
    }
    // The warp is used up here, so that a later call starts from the current position.
    app.chr_make_pos_typ = 0;
    // A step of 1 keeps the position as it is. With a step of 8, x = 103 becomes 96, a multiple of
    // the step.
    const int step = std::max(1, step_length(app));  // 0 before the first map
    set_position_and_home(app, num, round_down(x, step), round_down(y, step));
    gctrl_play_muki_set(app, num);
    const int map = get(app, saved::map) & kMapNumberBits;
    set(app, saved::pair_map[num], map_code(map, get(app, saved::map_part)));
    set(app, saved::pair_entry_x[num], app.gchr_x[num]);
    set(app, saved::pair_entry_y[num], app.gchr_y[num]);
}

// Call this once `gchr_x` and `gchr_y` hold the new position. Unlike `set_character_position`, it
// also calls `chr_height_set`.
void gctrl_play_pos_set(GameLib& app, int num) {
    if (!is_player_slot(num)) return;
    app.ply_fmov_x[num] = app.gchr_x[num] * kSubpixels;
    app.ply_fmov_y[num] = app.gchr_y[num] * kSubpixels;
    chr_height_set(app, num);
}

void gctrl_play_muki_set(GameLib& app, int num) {
    if (is_player_slot(num)) app.ply_fmov_muki[num] = app.gchr_muki[num];
}

bool isPlayerHoseiY(const GameLib& app, int num) {
    return num == app.plyIdx && on_foot(app) && !on_world_map(app) && !taps_find_routes(app);
}

void ResetAtrSizePlayer(GameLib& app) {
    // The height is a stored copy, so call this again whenever the step length or a condition in
    // `isPlayerHoseiY` changes.
    app.gchr_atr_size_y[app.plyIdx] =
        kCellSize - (isPlayerHoseiY(app, app.plyIdx) ? step_length(app) : 0);
}

bool isDispHoseiY(const GameLib& app, int num) {
    if (on_world_map(app)) return false;
    constexpr int kRock = 57, kJar = 60;
    const int image = app.gchr_image_num[num];
    // Images 57 to 60 are drawn at their position, while 56 and 61 are raised. The player on foot
    // is raised whatever the image.
    return (num == app.plyIdx && on_foot(app)) || image < kRock || image > kJar;
}

int route_cell_size(const GameLib& app) {
    return isPlayerHoseiY(app, app.plyIdx) ? step_length(app) : kRouteCellSize;
}

}  // namespace seirinki
