#include "field/actors/carrying.h"

#include "field/actors/character_table.h"
#include "field/actors/crossings.h"
#include "field/actors/hits.h"
#include "field/actors/kept_objects.h"
#include "field/actors/land.h"
#include "platform/sound.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLiftSound = 31, kSetDownSound = 24;
constexpr int kAboveHead = 58;

void note_carried(GameLib& app, int num) {
    const Place state = place::player_action_status[3];
    set(app, state, num > 0);
    set(app, place::carried_character, num > 0 ? num : 0);
    app.ply_act_num = num > 0 ? num : -1;
}

/// Returns the cell that contains most of the leader's body.
Dot own_cell(const GameLib& app) {
    const int num = app.plyIdx;
    return {on_grid(app.gchr_x[num] + kCell / 2, kCell),
            on_grid(app.gchr_y[num] + kCell / 2, kCell)};
}

bool room_at(GameLib& app, int num, Dot at) {
    const int mx = at.x / kCell, my = at.y / kCell;
    const int rank = map_hit_get(app, num, mx, my, true, -1);
    const int level = map_dat_height_get(app, mx, my, -1);
    const int other = squ_hit_chk(app, num, at.x, at.y);
    return passable(app, rank) && !is_hole(app, rank) && (other < 0 || other == app.plyIdx) &&
           level == GetGchrHeightLow(app, app.plyIdx);
}

}  // namespace

bool carries(const GameLib& app) { return app.ply_act_num > 0; }

void lift(GameLib& app, int num) {
    if (carries(app) || num <= 0 || num >= kFieldCharacters) return;
    snd_req_sub(app, kLiftSound, kChannelEffect);
    note_carried(app, num);
    keep_carried(app);
}

bool set_down(GameLib& app) {
    const int num = app.ply_act_num;
    const Dot here = own_cell(app);
    const Step way = step_towards(app.gchr_muki[app.plyIdx] & 3);
    const Dot at = {here.x + way.x * kCell, here.y + way.y * kCell};
    if (!carries(app) || !room_at(app, num, at)) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        return false;
    }
    snd_req_sub(app, kSetDownSound, kChannelEffect);
    note_carried(app, 0);
    app.gchr_ofy[num] = 0;
    lower(app, num, flag::no_shadow);
    move_character(app, num, at.x, at.y);
    chr_height_set(app, num);
    sp_chr_keep(app, num);
    // If the leader stands partly on the next cell, it steps back to make room.
    app.gchr_object_x[app.plyIdx] = static_cast<std::int16_t>(here.x);
    app.gchr_object_y[app.plyIdx] = static_cast<std::int16_t>(here.y);
    return true;
}

void keep_carried(GameLib& app) {
    if (!carries(app)) return;
    const int num = app.ply_act_num, leader = app.plyIdx;
    if (!gchr_chk_life(app, num)) return note_carried(app, 0);
    // Place the carried character one pixel further down than the leader, so that the leader's head
    // isn't drawn over it.
    move_character(app, num, app.gchr_x[leader], app.gchr_y[leader] + 1);
    app.gchr_ofy[num] = kAboveHead;
    app.gchr_ofy_tim[num] = 0;
    raise(app, num, flag::no_shadow);
}

void leave_carried(GameLib& app) {
    if (carries(app)) note_carried(app, 0);
}

void carried_comes(GameLib& app, int num) {
    if (get(app, place::carried_character) == num) note_carried(app, num);
}

}  // namespace seirinki
