/*
 * Manages the slots that hold scripted paths: for a character, a range of characters or, with
 * numbers from `kFieldCharacters` up, the view. `move_chr_make_idx_get` claims a slot;
 * `move_chr_kill` gives the character its old speed back and frees the slot, keeping
 * `move_chr_cnt` in step. Other functions tell whether paths are running, awaited or skipped.
 * `chr_move_finish` fast-forwards the paths, and `move_char_exec` applies a slot's fades to a
 * character.
 */
#include "field/actors/move_slots.h"

#include <algorithm>

#include "field/actors/animation.h"
#include "field/actors/behaviour.h"
#include "field/actors/collisions.h"
#include "field/actors/motions.h"
#include "field/map/view_moves.h"
#include "render/event_patterns.h"
#include "script/banners.h"
#include "script/message.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFreeSlot = -1;

bool runs_during_messages(const GameLib& app) {
    return app.scr_msg_wait == kWaitForMoves || app.mov_next_flg;
}

bool is_waited_for(const MoveSlot& slot) {
    return slot.MoveChr != kFreeSlot && slot.lop_flg != kLoopForever && !slot.runs_in_background;
}

/// Releases a character that a script has moved: restores its previous speed, and requests the
/// event that was waiting for it, if any.
void release_character(GameLib& app, int num, const MoveSlot& slot) {
    if (num == app.plyIdx) app.worpWalk = 0;
    if (num == app.move_aft_eve) {
        app.npc_eve_req = num;
        app.move_aft_eve = -1;
    }
    app.gchr_spd[num] = static_cast<std::int16_t>(slot.chr_spd_mem);
    app.gchr_move_muki[num] = app.gchr_muki[num];
}

/// Changes a fading value by one frame. Returns true while the fade is running.
bool update_fade(MoveFade& fade) {
    if (fade.spd == 0) return false;
    fade.now += fade.spd;
    // A step may overshoot: 90 + 20 with a goal of 100 gives 110, which is then set to 100.
    const bool is_finished = fade.spd > 0 ? fade.now >= fade.obj : fade.now <= fade.obj;
    if (!is_finished) return true;
    fade.now = fade.obj;
    fade.spd = 0;
    return false;
}

/// Fast-forwards a transition by this number of frames. A closing transition then keeps showing its
/// last frame; `removes_last_frame` removes that, too.
void fast_forward_transition(GameLib& app, int frames, bool removes_last_frame) {
    if (!app.efe_draw_flg) return;
    int frames_left = frames;
    while (is_transition_running(app) && frames_left > 0) {
        disp_efe_ctrl(app);
        --frames_left;
    }
    if (removes_last_frame && !is_transition_running(app)) app.efe_draw_flg = 0;
}

}  // namespace

// Returns the first slot that matches, or null. With `in_range`, a slot for the characters 5 to 8
// is also found for 7.
MoveSlot* move_chr_chk(GameLib& app, int num, bool in_range) {
    const auto found = std::ranges::find_if(app.move_slots, [&](const MoveSlot& slot) {
        if (slot.MoveChr == kFreeSlot) return false;
        return slot.MoveChr == num ||
               (in_range && slot.MoveChr <= num && num <= slot.MoveChrRangeMax);
    });
    if (found == app.move_slots.end()) return nullptr;
    app.sys->move_chr_chk_wait = 1;  // for one frame: a path was looked up
    return &*found;
}

MoveSlot* move_chr_make_idx_get(GameLib& app, int num, int last) {
    // An existing slot is returned unchanged, so `last` has no effect then.
    if (MoveSlot* slot = move_chr_chk(app, num)) return slot;
    // Numbers of the view aren't in the character table, so they need no `in_use` flag.
    if (num < 0 || (num < kFieldCharacters && !has_flags(app, num, character_flag::in_use)))
        return nullptr;
    const auto free = std::ranges::find(app.move_slots, kFreeSlot, &MoveSlot::MoveChr);
    if (free == app.move_slots.end()) return nullptr;
    *free = {};
    free->MoveChr = num;
    free->MoveChrRangeMax = last == -1 ? num : last;
    ++app.move_chr_cnt;
    return &*free;
}

// `num` must not be -1, which would match the free slots.
void move_chr_kill(GameLib& app, int num) {
    for (MoveSlot& slot : app.move_slots) {
        if (slot.MoveChr != num) continue;
        // The slot still holds the speed to restore, so it is cleared afterwards.
        if (num < kFieldCharacters) release_character(app, num, slot);
        slot = {};
    }
    // Counts again instead of subtracting, because `num` may have had no slot at all.
    app.move_chr_cnt = static_cast<int>(std::ranges::count_if(
        app.move_slots, [](const MoveSlot& slot) { return slot.MoveChr != kFreeSlot; }));
    if (app.move_chr_cnt > 0) return;
    app.move_act_flg = 0;
}

// A path that loops forever or runs in the background survives, unless `for_one_scene` is set.
void end_path_on_removal(GameLib& app, int num, bool for_one_scene) {
    const MoveSlot* slot = move_chr_chk(app, num);
    if (slot && (for_one_scene || is_waited_for(*slot))) move_chr_kill(app, num);
}

void end_party_actions(GameLib& app) {
    const int num = app.plyIdx;
    // End a nod, and make the leader stand up if a scene has seated it.
    app.gchr_kubifuri_cnt[num] = app.gchr_ofs_x[num] = app.gchr_ofs_y[num] = 0;
    const MoveSlot* slot = move_chr_chk(app, num);
    if (!slot) return;
    // Copied, because `move_chr_kill` clears the slot and the goal of the fade is needed below.
    const MoveFade opacity = slot->alpha;
    move_chr_kill(app, num);
    stop_animations(app, num);
    EvePtnCtrl::Free(app, num);
    // A fade that was cut short jumps to its goal.
    if (opacity.spd) app.gchr_alpha[num] = static_cast<std::int8_t>(opacity.obj / kFadeUnit);
}

bool catch_character(GameLib& app, int num) {
    MoveSlot* slot = num < 0 ? nullptr : move_chr_chk(app, num);
    if (!slot || slot->lop_flg != kLoopUntilCaught) return false;
    // Makes the present position the target, so that the character stops here instead of finishing
    // its step.
    app.gchr_object_x[num] = app.gchr_x[num];
    app.gchr_object_y[num] = app.gchr_y[num];
    move_chr_kill(app, num);
    return true;
}

// Drops the paths without restoring any speeds, unlike `move_chr_kill`.
void move_chr_init(GameLib& app) {
    app.move_slots.fill({});
    app.move_chr_cnt = app.move_act_flg = 0;
    app.move_aft_eve = app.npc_eve_req = -1;
}

bool is_chase_running(const GameLib& app) {
    return std::ranges::find(app.move_slots, int{kLoopUntilCaught}, &MoveSlot::lop_flg) !=
           app.move_slots.end();
}

bool has_awaited_paths(const GameLib& app) {
    return std::ranges::any_of(app.move_slots, is_waited_for);
}

bool is_path_skipped(const GameLib& app, const MoveSlot& slot) {
    return get(app, saved::is_skipping_text) && !slot.runs_in_background && slot.lop_flg == kNoLoop;
}

bool chr_move_chk(const GameLib& app, bool include_pending) {
    if (IsMoveViewPosition(app)) return true;
    return std::ranges::any_of(app.move_slots, [&](const MoveSlot& slot) {
        const int num = slot.MoveChr;
        if (num < 0 || num >= kFieldCharacters) return false;
        if (!has_arrived(app, num)) return true;
        // A character that has arrived still counts if it is turning slowly or has steps of its
        // path left.
        return include_pending &&
               (app.gchr_object_muki[num] != -1 || slot.pos_idx < std::ssize(slot.steps));
    });
}

bool move_play_chk(GameLib& app, int num) {
    if (!runs_during_messages(app)) return false;
    // During a chase, this holds just for the leader, and just while it has a path.
    return !is_chase_running(app) || (num == app.plyIdx && move_chr_chk(app, num));
}

bool move_char_chk(GameLib& app, int num) {
    if (!runs_during_messages(app) && app.move_chr_cnt < 1) return false;
    return app.move_act_flg || move_chr_chk(app, num);
}

void chr_move_finish(GameLib& app, int frames) {
    // With 0 frames, one frame still runs, but a finished transition keeps its last frame.
    const int frame_count = std::max(1, frames);
    const bool removes_last_frame = frames > 0;
    fast_forward_transition(app, frame_count, removes_last_frame);
    for (const MoveSlot& slot : app.move_slots) {
        const int num = slot.MoveChr, start_time = app.sysTim;
        const bool moves_view = num >= kFieldCharacters;
        // Stops as soon as the slot no longer belongs to this number, for example because the path
        // has ended.
        for (int i = 0; i < frame_count && num != kFreeSlot && slot.MoveChr == num; ++i) {
            if (moves_view)
                view_scrl_ctrl(app);
            else
                gchr_think(app, num);
            ++app.sysTim;  // some animations only advance in every second frame
        }
        // Resets the clock, so that the next path starts from the same frame.
        app.sysTim = start_time;
    }
    for (int i = 0; i < frame_count && app.top_msg_tbl_cnt > 0; ++i) top_msg_draw(app);
}

void move_char_exec(GameLib& app, MoveSlot& slot, int num) {
    // An opacity fade goes first, and the blend waits until it is done. This must be a reference:
    // the fade advances in the slot, and its address tells below which of the two it is.
    MoveFade& fade = slot.alpha.spd ? slot.alpha : slot.blend_add;
    if (fade.spd == 0) return;
    if (!update_fade(fade)) clear_flags2(app, num, character_flag2::fades_in_background);
    const auto now = static_cast<std::int8_t>(fade.now / kFadeUnit);
    if (&fade == &slot.alpha) {
        app.gchr_alpha[num] = now;
    } else {
        app.gchr_blend_add_cnt[num] = now;
        app.gchr_blend_add_num[num] = static_cast<std::int8_t>(slot.blend_add_base);
    }
}

// Any filter but `all` leaves out characters whose fades run in the background.
bool move_char_exec_chk(const GameLib& app, const MoveSlot* slot, int num, FadeFilter filter) {
    if (!slot || (slot->alpha.spd == 0 && slot->blend_add.spd == 0)) return false;
    return filter == FadeFilter::all || !has_flags2(app, num, character_flag2::fades_in_background);
}

}  // namespace seirinki
