#include "field/actors/behaviour.h"

#include "field/actors/boxes.h"
#include "field/actors/character_table.h"
#include "field/actors/floors.h"
#include "field/actors/hits.h"
#include "field/actors/jumps.h"
#include "field/actors/motions.h"
#include "field/actors/move_slots.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/map/ground.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

bool rests(const GameLib& app, int num) {
    return arrived(app, num) && app.ply_fmov_x[num] == app.gchr_object_x[num] * kFixed &&
           app.ply_fmov_y[num] == app.gchr_object_y[num] * kFixed;
}

/// Ends the push of a block. Returns true if this starts an event.
bool finish_push(GameLib& app, int num) {
    constexpr int kOnce = 1;
    if (app.gchr_muki[num] == kOnce) app.gchr_muki[num] = 0;
    end_push(app);
    push_onto_ice(app, num, app.gchr_old_move[num]);
    return !mov_yuka_chk(app, num) && block_rests(app, num);
}

/// Runs a character's movement and animations for this frame. Returns `stood` if a new step may
/// start in the same frame.
Frame go_on(GameLib& app, int num, MoveSlot* slot) {
    const bool walks = !arrived(app, num);
    const bool there = gchr_move_add(app, num) == Advance::arrived;
    if (slot) move_char_exec(app, *slot, num);
    run_motions(app, num);
    if (there && num == app.pshChr) return Frame::stood;
    return walks ? Frame::moved : Frame::stood;
}

/// Whether a character starts its next step in the same frame in which the last one ends, as it
/// does on a scripted path.
bool may_step(const GameLib& app, int num, const MoveSlot* slot) {
    if (num == app.pshChr) return true;
    return slot && !in_motion(app, num) && !move_char_exec_chk(app, slot, num, true);
}

/// Moves a character back by one step to make room for the player. The character keeps its facing.
void step_aside(GameLib& app, int num) {
    const std::int8_t facing = app.gchr_muki[num];
    const int unit = step_length(app);
    lower(app, num, flag::knocked_back);
    gctrl_gchr_move(app, num, (facing + 2) & 3, kCell / 2, unit);
    app.gchr_muki[num] = facing;
}

/// Starts the next action of a character that stands still.
Frame next_step(GameLib& app, int num, MoveSlot* slot) {
    if (has(app, num, flag::takes_no_steps)) return Frame::stood;
    if (has(app, num, flag::knocked_back) && !mov_yuka_chk(app, num)) step_aside(app, num);
    const int way = app.gchr_move_type[num];
    if (movement::goes_straight_on(way))
        gctrl_gchr_move(app, num, app.gchr_move_muki[num], kCell, app.gchr_spd[num]);
    if (num == app.pshChr && finish_push(app, num)) return Frame::moved;
    if (slot) {
        take_step(app, *slot, num);
    } else if (const MoveSlot* led = move_chr_chk(app, num, true)) {
        app.gchr_z[num] = app.gchr_z[led->MoveChr];
        app.gchr_object_z[num] = app.gchr_object_z[led->MoveChr];
    } else if (way == movement::plate) {
        switch_on_chr_chk(app, num);
    } else if (way == movement::fades) {
        tbox_tmp_think(app, num);
    }
    return Frame::stood;
}

}  // namespace

bool leader_is_busy(GameLib& app) {
    const int num = app.plyIdx;
    if (!gchr_chk_life(app, num) || app.gchr_hp[num] < 1) return true;
    if (jumping(app)) {
        continue_jump(app);
        return true;
    }
    if (travels_on_floor(app, num)) return true;
    if (rests(app, num)) return false;
    gctrl_gchr_move_add_sub(app, num, Arrival::resets_slip);
    app.gchr_stp_cnt[num] = 0;
    return true;
}

Frame gchr_think(GameLib& app, int num) {
    MoveSlot* slot = move_chr_chk(app, num);
    if (!arrived(app, num) || in_motion(app, num) || move_char_exec_chk(app, slot, num, false)) {
        app.gchr_stp_cnt[num] = 0;
        const Frame frame = go_on(app, num, slot);
        if (frame == Frame::moved || !may_step(app, num, slot)) return Frame::moved;
    }
    return next_step(app, num, slot);
}

}  // namespace seirinki
