#include "field/actors/behaviour.h"

#include "field/actors/character_table.h"
#include "field/actors/collisions.h"
#include "field/actors/floors.h"
#include "field/actors/jumps.h"
#include "field/actors/motions.h"
#include "field/actors/move_slots.h"
#include "field/actors/steps.h"
#include "field/actors/talk.h"
#include "field/actors/treasure_boxes.h"
#include "field/map/ground.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool is_at_rest(const GameLib& app, int num) {
    return has_arrived(app, num) && app.ply_fmov_x[num] == app.gchr_object_x[num] * kSubpixels &&
           app.ply_fmov_y[num] == app.gchr_object_y[num] * kSubpixels;
}

/// Ends the push of a block. Returns true if this starts an event.
bool finish_push(GameLib& app, int num) {
    std::int8_t& pushability = app.gchr_muki[num];  // blocks have no facing
    if (pushability == kPushableOnce) pushability = kNotPushable;
    end_push(app);
    push_onto_ice(app, num, app.gchr_old_move[num]);
    const bool slides_on = mov_yuka_chk(app, num);
    if (slides_on) return false;
    return handle_stopped_block(app, num);
}

/// Runs a character's movement and animations for this frame. Returns `idle` if a new step may
/// start in the same frame.
MoveResult continue_movement(GameLib& app, int num, MoveSlot* slot) {
    const bool was_moving = !has_arrived(app, num);
    const bool at_target = gchr_move_add(app, num) == MoveProgress::arrived;
    if (slot) move_char_exec(app, *slot, num);
    update_animations(app, num);
    // A pushed block ends its push in the frame in which it arrives.
    if (at_target && num == app.pshChr) return MoveResult::idle;
    return was_moving ? MoveResult::moved : MoveResult::idle;
}

/// Whether a character starts its next step in the same frame in which the last one ends, as it
/// does on a scripted path.
bool can_start_step(const GameLib& app, int num, const MoveSlot* slot) {
    if (num == app.pshChr) return true;
    return slot && !is_animating(app, num) &&
           !move_char_exec_chk(app, slot, num, FadeFilter::blocking);
}

/// Moves a character back by one step to make room for the player. The character keeps its facing.
void step_back(GameLib& app, int num) {
    const std::int8_t facing = app.gchr_muki[num];
    const int speed = step_length(app);
    clear_flags(app, num, character_flag::knocked_back);
    gctrl_gchr_move(app, num, opposite_facing(facing), kCellSize / 2, speed);
    app.gchr_muki[num] = facing;
}

/// Starts the next action of a character that stands still.
MoveResult start_next_action(GameLib& app, int num, MoveSlot* slot) {
    if (has_flags(app, num, character_flag::takes_no_steps)) return MoveResult::idle;
    if (has_flags(app, num, character_flag::knocked_back) && !mov_yuka_chk(app, num))
        step_back(app, num);
    const int movement_type = app.gchr_move_type[num];
    if (movement::walks_straight(movement_type))
        gctrl_gchr_move(app, num, app.gchr_move_muki[num], kCellSize, app.gchr_spd[num]);
    if (num == app.pshChr) {
        const bool has_started_event = finish_push(app, num);
        if (has_started_event) return MoveResult::moved;
    }
    constexpr bool kInRange = true;
    if (slot) {
        update_path(app, *slot, num);
    } else if (const MoveSlot* range_slot = move_chr_chk(app, num, kInRange)) {
        // All characters of a range hop at the same height as the first one.
        app.gchr_z[num] = app.gchr_z[range_slot->MoveChr];
        app.gchr_object_z[num] = app.gchr_object_z[range_slot->MoveChr];
    } else if (movement_type == movement::floor_plate) {
        switch_on_chr_chk(app, num);
    } else if (movement_type == movement::temporary_box) {
        tbox_tmp_think(app, num);
    }
    return MoveResult::idle;
}

}  // namespace

bool update_leader_movement(GameLib& app) {
    const int num = app.plyIdx;
    if (!gchr_chk_life(app, num) || !is_active(app, num)) return true;
    if (is_jumping(app)) {
        update_jump(app);
        return true;
    }
    if (is_carried_by_floor(app, num)) return true;
    if (is_at_rest(app, num)) return false;
    gctrl_gchr_move_add_sub(app, num, Arrival::resets_slip);
    app.gchr_stp_cnt[num] = 0;
    return true;
}

MoveResult gchr_think(GameLib& app, int num) {
    MoveSlot* slot = move_chr_chk(app, num);
    if (!has_arrived(app, num) || is_animating(app, num) ||
        move_char_exec_chk(app, slot, num, FadeFilter::all)) {
        app.gchr_stp_cnt[num] = 0;
        const MoveResult result = continue_movement(app, num, slot);
        if (result == MoveResult::moved || !can_start_step(app, num, slot))
            return MoveResult::moved;
    }
    return start_next_action(app, num, slot);
}

}  // namespace seirinki
