/*
 * Moves the view along paths of steps, one frame at a time. `view_scrl_ctrl` selects the view
 * whose path is active, and `move_view` then advances the movement, waits, starts the next step or
 * ends the path. The current position is `view_x` and `view_y`, the target `view_object_x` and
 * `view_object_y`; steady movements also keep fractions of pixels in `m_ViewPosition`. For
 * `kEventViewId`, `m_ViewMoveX` and `m_ViewMoveY` add up the distance moved, which tells other
 * code that the view is away. `return_view` brings the view back to the party.
 */
#include "field/map/view_moves.h"

#include <algorithm>
#include <cmath>

#include "common/easing.h"
#include "field/actors/character_flags.h"
#include "field/actors/move_slots.h"
#include "field/map/views.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kWaitsForView = 3;  ///< value of `scr_msg_wait`

Vec3 to_vec3(int x, int y) { return {static_cast<float>(x), static_cast<float>(y), 0}; }

/// Whether the view is still moving at a constant speed. `m_TargetViewPosition`, in fractions of
/// pixels, is only the target of such movements; eased movements have another target.
bool is_gliding(const GameLib& app) {
    const Vec3 remaining = app.sys->m_TargetViewPosition - app.sys->m_ViewPosition;
    // This is the square of the distance, so anything closer than 0.00001 pixels counts as
    // arrived.
    constexpr float kMinSquaredDistance = 1e-10F;
    return remaining.x * remaining.x + remaining.y * remaining.y >= kMinSquaredDistance;
}

// Takes the speed from `view_spd`, which must therefore be set before. It is at least 1, so that
// every glide comes to an end.
void start_glide(GameLib& app, int view, PixelPosition from, PixelPosition to) {
    gameSystem& sys = *app.sys;
    sys.m_ViewPosition = to_vec3(from.x, from.y);
    sys.m_TargetViewPosition = to_vec3(to.x, to.y);
    sys.m_ViewIdx = view;
    sys.m_ViewSpeed = static_cast<float>(std::max(1, app.view_spd));
}

PixelPosition next_eased_position(GameLib& app) {
    // The first call still has a count of 0 and returns the start itself. The count is limited to
    // `view_time`, so later calls stay on the target.
    const float progress =
        Easing::SineInOut(static_cast<float>(std::min(app.view_count, app.view_time)),
                          static_cast<float>(app.view_time), 0, 1);
    ++app.view_count;
    const auto between = [&](int from, int to) {
        return static_cast<int>(std::lround(static_cast<float>(to - from) * progress)) + from;
    };
    return {between(app.view_start_x, app.view_object_x),
            between(app.view_start_y, app.view_object_y)};
}

PixelPosition next_steady_position(GameLib& app) {
    gameSystem& sys = *app.sys;
    const Vec3 remaining = sys.m_TargetViewPosition - sys.m_ViewPosition;
    const float length = std::hypot(remaining.x, remaining.y);
    // The last, shorter step lands exactly on the target. As the speed is at least 1, this also
    // catches a length of 0, which would otherwise be a divisor below.
    if (length <= sys.m_ViewSpeed || get(app, saved::is_skipping_text)) {
        sys.m_ViewPosition = sys.m_TargetViewPosition;
    } else {
        // With (30, 40) remaining, the length is 50, and a speed of 5 moves the view by (3, 4).
        sys.m_ViewPosition = sys.m_ViewPosition + remaining * (sys.m_ViewSpeed / length);
    }
    // Only the returned pixels are cut off. The fractions stay in `m_ViewPosition`, so slow or
    // diagonal movements don't lose them.
    return {static_cast<int>(sys.m_ViewPosition.x), static_cast<int>(sys.m_ViewPosition.y)};
}

/// Whether a view moves with an eased start and end. `kEventViewId` always moves at a constant
/// speed.
bool is_eased(const GameLib& app, int view) {
    return get(app, saved::eased_view_moves) && view != kEventViewId;
}

/// Moves a view by one frame. For `kEventViewId`, also adds up how far the view has moved.
void advance_view(GameLib& app, int view) {
    const PixelPosition at =
        is_eased(app, view) ? next_eased_position(app) : next_steady_position(app);
    // The difference has to be added before `view_x` and `view_y` are overwritten below.
    if (view == kEventViewId) {
        app.sys->m_ViewMoveX += at.x - app.view_x;
        app.sys->m_ViewMoveY += at.y - app.view_y;
    }
    app.view_x = at.x;
    app.view_y = at.y;
}

// While text is skipped, a wait of 30 frames drops to 1 here and ends in the next frame.
void update_wait(GameLib& app, MoveSlot& slot) {
    constexpr int kNoWaits = 2;
    --slot.wait_time;
    if (get(app, saved::scene_fast_forward) == kNoWaits) slot.wait_time = 0;
    if (get(app, saved::is_skipping_text)) slot.wait_time = std::min(slot.wait_time, 1);
}

/// Ends the path of a view. If the player is skipping text, `kEventViewId` has jumped to the
/// end of its path. The map usually scrolls along with this view step by step, so it has to be
/// scrolled to the new position here.
void end_path(GameLib& app, int view) {
    if (view == kEventViewId && get(app, saved::is_skipping_text)) {
        // Uses the old scroll position, so it must come before the two assignments below.
        app.sys->m_ViewMoveX += app.scr_now_x - app.view_x;
        app.sys->m_ViewMoveY += app.scr_now_y - app.view_y;
        app.scr_now_x = app.view_x;
        app.scr_now_y = app.view_y;
    }
    move_chr_kill(app, view);
}

/// Starts an eased movement. `speed` is its average speed in pixels per frame.
void start_eased_move(GameLib& app, PixelPosition to, int speed) {
    app.view_start_x = app.view_x;
    app.view_start_y = app.view_y;
    app.view_count = 0;
    const double distance = std::hypot(to.x - app.view_x, to.y - app.view_y);
    // 300 pixels at speed 4 take 75 frames. At least one frame is needed, because the easing
    // divides by this time.
    app.view_time = std::max(1, static_cast<int>(distance / speed));
}

// Needs a step at `pos_idx`. Sets the target, then either jumps there or leaves the movement to
// the following frames.
void start_next_step(GameLib& app, int view, MoveSlot& slot) {
    const MoveStep& step = slot.steps[slot.pos_idx];
    PixelPosition to = {step.pos_x, step.pos_y};
    // Steps of this view name the point to be centred; for other views they are the position of
    // the view itself.
    if (view == kCellViewId) {
        gctrl_map_stop_set(app, to.x, to.y);  // the target may be in a room with other edges
        to = centred_view(app, to);
    }
    const int speed = std::max(1, step.spd);
    const bool eased = is_eased(app, view);
    // Has to come before the jump below, because it records the current position as the start.
    if (eased) start_eased_move(app, to, speed);
    app.view_object_x = to.x;
    app.view_object_y = to.y;
    if (step.jmp || get(app, saved::is_skipping_text)) {
        app.view_x = to.x;
        app.view_y = to.y;
    }
    app.view_spd = speed;
    // Set right away, but `move_view` finishes the movement first, so the wait counts from the
    // arrival.
    slot.wait_time = step.wait;
    ++slot.pos_idx;
    const bool must_move = app.view_x != to.x || app.view_y != to.y;
    if (must_move) {
        if (!eased) start_glide(app, view, {app.view_x, app.view_y}, to);
        return;
    }
    // Reached only if the view is already on the target. If nothing is left to do, the path ends
    // in this frame instead of the next.
    const bool continues = slot.lop_flg || slot.wait_time || slot.pos_idx < std::ssize(slot.steps);
    if (!continues) end_path(app, view);
}

// Does one thing per frame, in this order: movement, wait, next step, then loop or end. A looping
// path starts over in the next frame.
void move_view(GameLib& app, int view, MoveSlot& slot) {
    if (IsMoveViewPosition(app)) return advance_view(app, view);
    if (slot.wait_time >= 1) return update_wait(app, slot);
    if (slot.pos_idx < std::ssize(slot.steps)) return start_next_step(app, view, slot);
    if (slot.lop_flg) {
        slot.pos_idx = 0;
    } else {
        move_chr_kill(app, view);
    }
}

void jump_view_to(GameLib& app, PixelPosition position) {
    ClearViewMove(app);
    // Position and target become equal and the glide is cleared, so no movement is left over.
    app.view_x = app.view_object_x = position.x;
    app.view_y = app.view_object_y = position.y;
    constexpr int kFramesToJump = 2;
    app.next_sroll_init = kFramesToJump;
}

}  // namespace

PixelPosition view_centre(const GameLib& app) {
    return {app.view_x + app.scr_put_dot_size_x / 2, app.view_y + app.scr_put_dot_size_y / 2};
}

// Start, position and target move by the same amount, so a movement in progress keeps its
// remaining distance. `m_ViewMoveX` is itself a distance and needs no shift.
void shift_view(GameLib& app, int dx) {
    for (int* x : {&app.view_x, &app.view_object_x, &app.view_start_x}) *x += dx;
    for (Vec3* at : {&app.sys->m_ViewPosition, &app.sys->m_TargetViewPosition})
        at->x += static_cast<float>(dx);
}

void view_scrl_ctrl(GameLib& app) {
    const bool is_waited_for = app.scr_msg_wait == kWaitsForView || app.mov_next_flg;
    // Only the first view that has a slot gets a turn, even if it isn't allowed to move now. A
    // path of `kEventViewId` thus holds up the other two.
    for (const int view : {kEventViewId, kCellViewId, kFirstViewId}) {
        MoveSlot* slot = move_chr_chk(app, view);
        if (!slot) continue;
        if (is_waited_for || slot->runs_in_background) move_view(app, view, *slot);
        return;
    }
}

// Returns true if a glide has started, and false if the view has jumped or had nothing to return
// from.
bool return_view(GameLib& app) {
    constexpr int kFrames = 40, kMinSpeed = 6;
    const PixelPosition party = position_of(app, app.v2_scr_chr);
    const bool same_area = map_stop_area_chk(app, party.x, party.y) ==
                           map_stop_area_chk(app, view_centre(app).x, view_centre(app).y);
    const bool is_visible = same_area && !get(app, saved::screen_fill) && !app.mes_worp_flg;
    // Sets the edges around the party before the view is centred on it.
    gctrl_map_stop_set(app, party.x, party.y);
    const PixelPosition home = centred_view(app, party);
    const int distance =
        static_cast<int>(std::hypot(app.scr_now_x - home.x, app.scr_now_y - home.y));
    const bool was_moved = get(app, saved::script_controls_view) || IsViewMove(app);
    if (!was_moved || distance == 0) return false;
    // Only glide over a short distance, because moving quickly across two screens gives some
    // players motion sickness.
    if (is_visible && distance <= app.scr_put_dot_size_x) {
        // 400 pixels take 40 frames at speed 10. 120 pixels would give speed 3, which is raised to
        // 6, so they take 20 frames.
        app.view_spd = std::max(distance / kFrames, kMinSpeed);
        CreateResetEventViewMove(app);
        return true;
    }
    jump_view_to(app, home);
    return false;
}

void CreateResetEventViewMove(GameLib& app) {
    const PixelPosition now = {app.scr_now_x, app.scr_now_y};
    const PixelPosition home = centred_view(app, position_of(app, app.v2_scr_chr));
    // `advance_view` adds each step to this offset. From 500 to a home of 420 it starts at 80, the
    // steps add up to -80, and it is 0 on arrival.
    app.sys->m_ViewMoveX = now.x - home.x;
    app.sys->m_ViewMoveY = now.y - home.y;
    app.view_x = now.x;
    app.view_y = now.y;
    app.view_object_x = home.x;
    app.view_object_y = home.y;
    start_glide(app, kEventViewId, now, home);

    MoveSlot* slot = move_chr_make_idx_get(app, kEventViewId);
    if (!slot) return;
    // Without steps, wait or loop, `move_view` only finishes the glide and then frees the slot.
    slot->steps.clear();
    slot->wait_time = slot->pos_idx = slot->lop_flg = 0;
    app.scr_msg_wait = kWaitsForView;
}

bool IsMoveViewPosition(const GameLib& app) {
    // Whole pixels alone aren't enough: a glide at 100.4 towards 100 already shows 100 but still
    // has a fraction to go.
    return app.view_x != app.view_object_x || app.view_y != app.view_object_y || is_gliding(app);
}

// Asking also refills the counter while the view is away or gliding, so the answer stays true
// until the counter has run down after the return.
bool IsViewMove(GameLib& app) {
    gameSystem& sys = *app.sys;
    const bool away = sys.m_ViewMoveX != 0 || sys.m_ViewMoveY != 0;
    constexpr int kExtraFrames = 2;
    if (away || (sys.m_ViewIdx == kEventViewId && is_gliding(app)))
        sys.m_ViewMoveCnt = kExtraFrames;
    return sys.m_ViewMoveCnt > 0;
}

bool IsViewScroll(GameLib& app) {
    return get(app, saved::script_controls_view) || IsViewMove(app) || IsMoveViewPosition(app);
}

bool IsScrollStop(GameLib& app) { return !get(app, saved::free_scroll) && !IsViewMove(app); }

void ClearViewPosition(GameLib& app) {
    // Equal values mean that no glide is in progress. The visible position in `view_x` and
    // `view_y` doesn't change.
    app.sys->m_ViewPosition = app.sys->m_TargetViewPosition = {};
}

// Leaves `m_ViewMoveCnt` as it is, so `IsViewMove` can still be true just after this.
void ClearViewMove(GameLib& app) {
    app.sys->m_ViewMoveX = app.sys->m_ViewMoveY = 0;
    ClearViewPosition(app);
}

}  // namespace seirinki
