#include "input/devices.h"

#include <algorithm>
#include <span>

#include "input/gamepad.h"
#include "input/touches.h"
#include "state/game_system.h"

namespace seirinki::GKEY {
namespace {

using TouchPhase = TouchRecord::Phase;

const rt::Press& press_state(const GameLib& app, rt::Key key) {
    static const rt::Press none;
    return app.sys->devices && !app.sys->is_typing ? app.sys->devices->key(key) : none;
}

const rt::Press& press_state(const GameLib& app, rt::PadButton button) {
    static const rt::Press none;
    using enum rt::PadButton;
    if ((button == south || button == east) && are_pad_buttons_swapped(app))
        button = button == south ? east : south;
    return app.sys->devices && is_pad_enabled(app) ? app.sys->devices->button(button) : none;
}

std::uint32_t bit_of(const rt::Touch& touch) { return 1U << (touch.slot & 31); }

TouchRecord* find_touch(InputReader& reader, int finger) {
    const std::span down(reader.down.data(), static_cast<std::size_t>(reader.down_count));
    const auto found = std::ranges::find(down, finger, &TouchRecord::finger);
    return found == down.end() ? nullptr : &*found;
}

void report_touch(InputReader& reader, const TouchRecord& touch) {
    if (reader.touchCount < InputReader::TAPMAX) reader.touch_records[reader.touchCount++] = touch;
}

/// Stores the position of a finger and reports the touch as begun or moved. A touch that began and
/// ended between two frames counts as down for one frame.
void track_finger(InputReader& reader, int finger, Vec2 position, bool is_ending) {
    TouchRecord* tracked = find_touch(reader, finger);
    if (tracked && is_ending) {
        tracked->position = position;
        return;  // `InputControl` reports the end, as for all fingers that were lifted
    }
    if (!tracked) {
        if (reader.down_count == InputReader::TAPMAX) return;
        tracked = &reader.down[reader.down_count];
        ++reader.down_count;
        *tracked = {finger, position, TouchPhase::began};
    } else {
        *tracked = {finger, position, TouchPhase::moved};
    }
    report_touch(reader, *tracked);
}

/// Ignores fingers that have rested on the screen for a long time, until they touch it again.
/// A resting finger may be a thumb that holds the device, or a touch whose end the device never
/// reported.
void ignore_resting_fingers(InputReader& reader, const TouchTracker& tracker, int now) {
    constexpr int kRestingFrames = 40;
    const Vec2 kOffScreen(-1000);
    for (const rt::Touch& touch : reader.devices->touches()) {
        const auto slot = std::ranges::find(tracker.tracked_finger, touch.slot);
        const bool is_recent =
            slot != tracker.tracked_finger.end() &&
            now - tracker.tracked_since_frame[slot - tracker.tracked_finger.begin()] <=
                kRestingFrames;
        if (touch.phase != rt::TouchPhase::stationary || is_recent) continue;
        reader.ignored_touches |= bit_of(touch);
        // Move the finger off the screen first. Otherwise, the end of its touch would press the key
        // below it.
        if (TouchRecord* record = find_touch(reader, touch.slot)) record->position = kOffScreen;
    }
}

/// Keeps the fingers that were reported in this frame, and reports the end of all other touches.
void report_lifted_fingers(InputReader& reader) {
    int down_count = 0;
    const std::span reported_touches(reader.touch_records.data(),
                                     static_cast<std::size_t>(reader.touchCount));
    for (int i = 0; i < reader.down_count; ++i) {
        const TouchRecord touch = reader.down[i];
        const bool is_down = std::ranges::find(reported_touches, touch.finger,
                                               &TouchRecord::finger) != reported_touches.end();
        if (is_down) {
            reader.down[down_count] = touch;
            ++down_count;
        } else {
            report_touch(reader, {touch.finger, touch.position, TouchPhase::ended});
        }
    }
    reader.down_count = down_count;
}

}  // namespace

void init(GameLib& app) {
    InputReader& reader = *app.sys;
    reader.down_count = reader.touchCount = 0;
    reader.ignored_touches = 0;
    touch_ctrl_init(app);
    if (!reader.devices) return;
    for (const rt::Touch& touch : reader.devices->touches())
        reader.ignored_touches |= bit_of(touch);
}

void InputControl(GameLib& app) {
    InputReader& reader = *app.sys;
    reader.touchCount = 0;
    if (!reader.devices) return;

    constexpr int kMouseFinger = 1000;
    const rt::Press& mouse = reader.devices->left_button();
    // The mouse only counts while no other finger is on the screen.
    if (mouse.pressed) ignore_resting_fingers(reader, *app.sys, app.sysTim);
    bool has_touch = false;
    for (const rt::Touch& touch : reader.devices->touches()) {
        if (touch.phase == rt::TouchPhase::began) reader.ignored_touches &= ~bit_of(touch);
        if (reader.ignored_touches & bit_of(touch)) continue;
        has_touch = true;
        const bool is_ending =
            touch.phase == rt::TouchPhase::ended || touch.phase == rt::TouchPhase::cancelled;
        track_finger(reader, touch.slot, touch.position, is_ending);
    }
    const bool is_new_click = mouse.pressed && !find_touch(reader, kMouseFinger);
    if (!has_touch && (mouse.held || is_new_click)) {  // a new click may already be over
        constexpr bool kIsEnding = false;
        track_finger(reader, kMouseFinger, reader.devices->pointer(), kIsEnding);
    }

    report_lifted_fingers(reader);
}

bool GetKey(const GameLib& app, rt::Key key) { return press_state(app, key).held; }
bool GetKeyDown(const GameLib& app, rt::Key key) { return press_state(app, key).pressed; }
bool GetKeyUp(const GameLib& app, rt::Key key) { return press_state(app, key).released; }

bool CheckGamePad(const GameLib& app, rt::PadButton button) {
    return press_state(app, button).held;
}
bool CheckGamePadDown(const GameLib& app, rt::PadButton button) {
    return press_state(app, button).pressed;
}
bool CheckGamePadUp(const GameLib& app, rt::PadButton button) {
    return press_state(app, button).released;
}

}  // namespace seirinki::GKEY
