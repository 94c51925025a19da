#include "field/actors/carrying.h"

#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/saved_objects.h"
#include "field/actors/terrain.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kLiftSound = 31, kSetDownSound = 24;
constexpr int kCarryHeight = 58;

/// Stores which character the party carries, or 0 if it carries none.
void store_carried(GameLib& app, int num) {
    constexpr SavedValue carrying_flag = saved::player_action_status[3];
    const bool carries = num > 0;
    set(app, carrying_flag, carries);
    set(app, saved::carried_character, carries ? num : 0);
    app.ply_act_num = carries ? num : -1;
}

/// Returns the cell that contains most of the leader's body.
PixelPosition leader_cell(const GameLib& app) {
    const int num = app.plyIdx;
    return {round_down(app.gchr_x[num] + kCellSize / 2, kCellSize),
            round_down(app.gchr_y[num] + kCellSize / 2, kCellSize)};
}

bool can_put_down_at(GameLib& app, int num, PixelPosition at) {
    const int mx = at.x / kCellSize, my = at.y / kCellSize;
    const int terrain = terrain_on_foot(app, num, mx, my);
    const int level = map_dat_height_get(app, mx, my);
    const int other = squ_hit_chk(app, num, at.x, at.y);
    return is_passable(app, terrain) && !is_hole(app, terrain) &&
           (other < 0 || other == app.plyIdx) && level == GetGchrHeightLow(app, app.plyIdx);
}

}  // namespace

bool is_carrying(const GameLib& app) { return app.ply_act_num > 0; }
bool is_carried(const GameLib& app, int num) { return is_carrying(app) && num == app.ply_act_num; }

void lift_character(GameLib& app, int num) {
    if (is_carrying(app) || num <= 0 || num >= kFieldCharacters) return;
    snd_req_sub(app, kLiftSound, kChannelEffect);
    store_carried(app, num);
    update_carried(app);
}

bool put_down_carried(GameLib& app) {
    const int num = app.ply_act_num;
    const PixelPosition cell = leader_cell(app);
    const PixelPosition target =
        cell + kCellSize * direction_of(straight_facing(app.gchr_muki[app.plyIdx]));
    if (!is_carrying(app) || !can_put_down_at(app, num, target)) {  // only acknowledge the input
        snd_req_sub(app, sound::confirm, kChannelEffect);
        return false;
    }
    snd_req_sub(app, kSetDownSound, kChannelEffect);
    store_carried(app, 0);
    app.gchr_ofy[num] = 0;
    clear_flags(app, num, character_flag::no_shadow);
    set_character_position(app, num, target.x, target.y);
    chr_height_set(app, num);
    sp_chr_keep(app, num);
    // If the leader stands partly on the next cell, it steps back to make room.
    set_target(app, app.plyIdx, cell);
    return true;
}

void update_carried(GameLib& app) {
    if (!is_carrying(app)) return;
    const int num = app.ply_act_num, player = app.plyIdx;
    if (!gchr_chk_life(app, num)) return store_carried(app, 0);
    // Place the carried character one pixel further down than the leader, so that the leader's head
    // isn't drawn over it.
    set_character_position(app, num, app.gchr_x[player], app.gchr_y[player] + 1);
    app.gchr_ofy[num] = kCarryHeight;
    app.gchr_ofy_tim[num] = 0;
    set_flags(app, num, character_flag::no_shadow);
}

void clear_carried(GameLib& app) {
    if (is_carrying(app)) store_carried(app, 0);
}

void restore_carried(GameLib& app, int num) {
    if (get(app, saved::carried_character) == num) store_carried(app, num);
}

}  // namespace seirinki
