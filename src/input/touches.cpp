#include "input/touches.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "input/buttons.h"
#include "input/cursor.h"
#include "input/devices.h"
#include "input/gamepad.h"
#include "input/keys.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Converts pixels to coordinates of the virtual screen, whose y axis points down.
Point canvas_position(const gameSystem& sys, Vec2 pixels) {
    // The height of the window: the canvas, with equal margins above and below it.
    const float height = 2 * sys.view_y + sys.view_scale * static_cast<float>(sys.disp_height);
    return {static_cast<int>((pixels.x - sys.view_x) / sys.view_scale),
            static_cast<int>((height - pixels.y - sys.view_y) / sys.view_scale)};
}

/// Returns the slot that tracks this finger, or -1 if there is none. If `can_add` is set, a new
/// finger gets a free slot.
int find_or_add_slot(TouchTracker& touches, int finger, bool can_add) {
    auto& slots = touches.tracked_finger;
    auto found = std::ranges::find(slots, finger);
    if (found == slots.end() && can_add) {
        found = std::ranges::find(slots, -1);
        if (found != slots.end()) *found = finger;
    }
    return found == slots.end() ? -1 : static_cast<int>(found - slots.begin());
}

/// Whether the touch in slot `hand` began long before the one in slot `finger`. It is then treated
/// as the hand that holds the device.
bool is_resting_hand(const gameSystem& sys, int hand, int finger) {
    constexpr int kRestingFrames = 40;
    return sys.tracked_since_frame[finger] - sys.tracked_since_frame[hand] > kRestingFrames;
}

/// Handles the start of a touch. The new finger steers the party from now on, unless another finger
/// touched the screen shortly before.
void on_touch_start(GameLib& app, int slot) {
    gameSystem& sys = *app.sys;
    sys.tracked_since_frame[slot] = app.sysTim;
    for (int other = 0; other < static_cast<int>(sys.tracked_position.size()); ++other) {
        const bool is_touching = other != slot && sys.tracked_position[other].is_set();
        if (is_touching && !is_resting_hand(sys, other, slot)) return;
    }
    sys.steering_finger = slot;
    sys.nowTapMoveCancelArea = false;  // it was set for the previous finger
}

void store_position(const gameSystem& sys, Array<int, 3>& xs, Array<int, 3>& ys, int slot,
                    Point at) {
    xs[slot] = std::clamp(at.x, 0, sys.disp_width);
    ys[slot] = std::clamp(at.y, 0, sys.disp_height);
}

/// Stores the position of the finger that steers the party. At the left or upper edge of the
/// screen, the finger doesn't count.
void set_steering_position(gameSystem& sys, Point at) {
    const bool is_at_edge = at.x == 0 || at.y == 0;
    sys.all_touch_pos_x = is_at_edge ? -1 : at.x;
    sys.all_touch_pos_y = is_at_edge ? -1 : at.y;
}

void on_touch_end(GameLib& app, int slot, Point at) {
    gameSystem& sys = *app.sys;
    store_position(sys, sys.last_touch_pos_x, sys.last_touch_pos_y, slot, at);
    sys_key_button_off(app, slot, at);
    sys.tracked_position[slot] = {};
    sys.tracked_finger[slot] = -1;
}

void update_touch(GameLib& app, const TouchRecord& touch) {
    gameSystem& sys = *app.sys;
    const bool is_ending = touch.phase == TouchRecord::Phase::ended;
    const int slot = find_or_add_slot(sys, touch.finger, !is_ending);
    if (slot < 0) return;
    const Point at = canvas_position(sys, touch.position);
    const Point before = sys.tracked_position[slot];
    // A finger that was already on the screen when `touch_ctrl_init` forgot it doesn't count as a
    // new touch. Otherwise it would press a new key just by resting there.
    const bool is_new_touch = !before.is_set() && touch.phase == TouchRecord::Phase::began;
    if (is_new_touch) on_touch_start(app, slot);
    if (slot == sys.steering_finger) set_steering_position(sys, at);

    if (is_ending) return on_touch_end(app, slot, at);
    store_position(sys, sys.touch_pos_x, sys.touch_pos_y, slot, at);
    constexpr int kTremblePixels = 2;  // a resting finger trembles slightly
    const bool is_resting = before.is_set() && std::abs(at.x - before.x) <= kTremblePixels &&
                            std::abs(at.y - before.y) <= kTremblePixels;
    if (is_resting) return;
    sys.tracked_position[slot] = at;
    sys.last_tap_x = at.x;
    sys.last_tap_y = at.y;
    sys.has_new_touch_position = true;
    if (is_new_touch) {
        store_position(sys, sys.first_touch_pos_x, sys.first_touch_pos_y, slot, at);
        sys_key_button_on(app, slot, at);
    } else {
        sys_key_button_move(app, slot, at);
    }
}

/// Returns the index of the first of two fingers that touched the screen together, among the
/// touches of this frame, or -1 if there are none. A finger that slides beside a resting hand
/// steers the party instead of pinching, and so does a thumb on the virtual pad.
int first_pinching_touch(gameSystem& sys) {
    const auto slot = [&](int i) {
        constexpr bool kCanAdd = false;
        return find_or_add_slot(sys, sys.touch_records[i].finger, kCanAdd);
    };
    if (!sys.pinch_flg && std::ranges::count(sys.finger_key, int{KEY_DIR_MOVE})) return -1;
    for (int i = 0; i + 1 < sys.touchCount; ++i) {
        const int first = slot(i), second = slot(i + 1);
        if (first < 0 || second < 0 || !is_resting_hand(sys, first, second)) return i;
    }
    return -1;
}

constexpr float kNoPinchDistance = 9999;  ///< value of `pinch_old_dist` before a pinch

int pinch_direction(float change) {
    constexpr float kSteadyDistance = 3;
    if (change > kSteadyDistance) return pinch::opening;
    return change < -kSteadyDistance ? pinch::closing : pinch::steady;
}

void update_pinch(GameLib& app) {
    constexpr float kMinStartDistance = 50;
    gameSystem& sys = *app.sys;
    const int first = first_pinching_touch(sys);
    if (first < 0) {
        if (sys.pinch_flg) touch_pos_clr(app);
        sys.pinch_flg = pinch::none;
        sys.pinch_old_dist = kNoPinchDistance;
        return;
    }
    const Vec2 offset = sys.touch_records[first].position - sys.touch_records[first + 1].position;
    sys.pinch_dist = std::hypot(offset.x, offset.y);
    const bool is_first_frame = sys.pinch_old_dist == kNoPinchDistance;
    const float change = is_first_frame ? 0 : sys.pinch_dist - sys.pinch_old_dist;
    if (sys.pinch_flg) {
        sys.pinch_flg = pinch_direction(change);
    } else if (std::abs(change) > kMinStartDistance) {
        sys.pinch_flg = pinch::steady;
        touch_pos_clr(app);
    }
    // Cancels the walk that one of the two fingers has started, and ignores the remaining finger
    // when the other one is lifted.
    if (sys.pinch_flg) sys.nowTapMoveCancelArea = true;
    if (sys.pinch_flg || is_first_frame) sys.pinch_old_dist = sys.pinch_dist;
}

bool is_finger_down(const TouchTracker& touches) {
    return std::ranges::any_of(touches.tracked_position, &Point::is_set);
}

/// Handles a press of the menu key: presses the soft keys in `menuKeyChk`, which the previous frame
/// has set, and shows the menu's cursor at once. Ignores further presses for some frames, because a
/// worn key that bounces would close the menu again.
void onKeyEventMenu(GameLib& app) {
    constexpr int kDebounceFrames = 6;
    gameSystem& sys = *app.sys;
    begin_button_use(sys);
    if (sys.not_back_cnt > 0) return;
    const std::int64_t keys = std::exchange(sys.shared_data.menuKeyChk, 0);
    sys.backKeyTrg |= keys;
    if (keys) sys.not_back_cnt = kDebounceFrames;
}

}  // namespace

void onTouchEvent(GameLib& app, bool can_walk) {
    gameSystem& sys = *app.sys;
    if (sys.not_back_cnt > 0) --sys.not_back_cnt;
    touch_pos_clr(app);
    if (GKEY::GetKeyDown(app, rt::Key::escape)) sys.on_back_pressed(app, BackSource::keyboard);
    // Like a gamepad button, a right click never asks whether to quit the game.
    if (sys.devices && sys.devices->right_button().pressed)
        sys.on_back_pressed(app, BackSource::pad);
    if (Input_GetButtonDown(app, Button::right_stick)) onKeyEventMenu(app);
    gpad_key_event_chk(app, can_walk);

    sys.was_touching = is_finger_down(sys);
    for (int i = 0; i < sys.touchCount; ++i) update_touch(app, sys.touch_records[i]);
    update_pinch(app);
}

void sys_touch_ctrl(GameLib& app) {
    const Box pad = app.sys->sys_button_key[KEY_DIR_MOVE].drawn_area;
    if (!pad.is_set() || !app.sys->shared_data.analog_key_dir_flg) return;
    const bool is_held = std::ranges::any_of(app.sys->tracked_position, [&](Point finger) {
        return finger.is_set() && pad.contains(finger);
    });
    if (is_held) return;
    release_virtual_pad(app);
    app.sys->sys_on_key_buff = 0;
}

void touch_pos_clr(GameLib& app) {
    gameSystem& sys = *app.sys;
    for (auto* positions : {&sys.touch_pos_x, &sys.touch_pos_y, &sys.first_touch_pos_x,
                            &sys.first_touch_pos_y, &sys.last_touch_pos_x, &sys.last_touch_pos_y}) {
        positions->fill(-1);
    }
}

bool touch_posi_ctrl(const GameLib& app) {
    return app.sys->was_touching || is_finger_down(*app.sys);
}

bool has_second_finger(const GameLib& app) {
    const gameSystem& sys = *app.sys;
    const auto is_touching = [&](int slot) {
        return sys.touch_pos_x[slot] != -1 || sys.last_touch_pos_x[slot] != -1;
    };
    if (!is_touching(sys.steering_finger)) return false;
    for (int slot = 0; slot < static_cast<int>(sys.tracked_position.size()); ++slot) {
        if (slot != sys.steering_finger && is_touching(slot) &&
            !is_resting_hand(sys, slot, sys.steering_finger))
            return true;
    }
    return false;
}

bool is_long_touch(const GameLib& app) {
    constexpr int kMaxTapFrames = 21;
    const gameSystem& sys = *app.sys;
    return sys.tracked_position[sys.steering_finger].is_set() &&
           app.sysTim - sys.tracked_since_frame[sys.steering_finger] > kMaxTapFrames;
}

void touch_ctrl_init(GameLib& app) {
    app.sys->tracked_finger.fill(-1);
    app.sys->tracked_position.fill({});
    app.sys->finger_key.fill(-1);
    app.sys->was_touching = false;
}

}  // namespace seirinki
