#include "field/actors/carrying.h"

#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/crossings.h"
#include "field/actors/land_types.h"
#include "field/actors/saved_objects.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kLiftSound = 31, kSetDownSound = 24;
constexpr int kCarryHeight = 58;

void store_carried(GameLib& app, int num) {
    const SavedValue state = saved::player_action_status[3];
    set(app, state, num > 0);
    set(app, saved::carried_character, num > 0 ? num : 0);
    app.ply_act_num = num > 0 ? num : -1;
}

/// Returns the cell that contains most of the leader's body.
PixelPosition own_cell(const GameLib& app) {
    const int num = app.plyIdx;
    return {round_down(app.gchr_x[num] + kCellSize / 2, kCellSize),
            round_down(app.gchr_y[num] + kCellSize / 2, kCellSize)};
}

bool can_put_down_at(GameLib& app, int num, PixelPosition at) {
    const int mx = at.x / kCellSize, my = at.y / kCellSize;
    const int rank = map_hit_get(app, num, mx, my, true, -1);
    const int level = map_dat_height_get(app, mx, my, -1);
    const int other = squ_hit_chk(app, num, at.x, at.y);
    return is_passable(app, rank) && !is_hole(app, rank) && (other < 0 || other == app.plyIdx) &&
           level == GetGchrHeightLow(app, app.plyIdx);
}

}  // namespace

bool is_carrying(const GameLib& app) { return app.ply_act_num > 0; }

void lift_character(GameLib& app, int num) {
    if (is_carrying(app) || num <= 0 || num >= kFieldCharacters) return;
    snd_req_sub(app, kLiftSound, kChannelEffect);
    store_carried(app, num);
    update_carried(app);
}

bool put_down_carried(GameLib& app) {
    const int num = app.ply_act_num;
    const PixelPosition here = own_cell(app);
    const Direction direction = direction_of(app.gchr_muki[app.plyIdx] & 3);
    const PixelPosition at = {here.x + direction.x * kCellSize, here.y + direction.y * kCellSize};
    if (!is_carrying(app) || !can_put_down_at(app, num, at)) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        return false;
    }
    snd_req_sub(app, kSetDownSound, kChannelEffect);
    store_carried(app, 0);
    app.gchr_ofy[num] = 0;
    clear_flags(app, num, character_flag::no_shadow);
    set_character_position(app, num, at.x, at.y);
    chr_height_set(app, num);
    sp_chr_keep(app, num);
    // If the leader stands partly on the next cell, it steps back to make room.
    app.gchr_object_x[app.plyIdx] = static_cast<std::int16_t>(here.x);
    app.gchr_object_y[app.plyIdx] = static_cast<std::int16_t>(here.y);
    return true;
}

void update_carried(GameLib& app) {
    if (!is_carrying(app)) return;
    const int num = app.ply_act_num, leader = app.plyIdx;
    if (!gchr_chk_life(app, num)) return store_carried(app, 0);
    // Place the carried character one pixel further down than the leader, so that the leader's head
    // isn't drawn over it.
    set_character_position(app, num, app.gchr_x[leader], app.gchr_y[leader] + 1);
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
