#include "input/devices.h"

#include <algorithm>
#include <span>

#include "input/pad.h"
#include "input/touches.h"
#include "state/game_system.h"

namespace seirinki::GKEY {
namespace {

using TouchPhase = TouchRecord::Phase;

const rt::Press& press_of(const GameLib& app, rt::Key key) {
    static const rt::Press none;
    return app.sys->devices && !app.sys->typing ? app.sys->devices->key(key) : none;
}

const rt::Press& press_of(const GameLib& app, rt::PadButton button) {
    static const rt::Press none;
    using enum rt::PadButton;
    if ((button == south || button == east) && confirms_with_right(app))
        button = button == south ? east : south;
    return app.sys->devices && uses_pad(app) ? app.sys->devices->button(button) : none;
}

std::uint32_t bit_of(const rt::Touch& touch) { return 1U << (touch.slot & 31); }

TouchRecord* known(InputReader& in, int finger) {
    const std::span down(in.down.data(), static_cast<std::size_t>(in.down_count));
    const auto found = std::ranges::find(down, finger, &TouchRecord::finger);
    return found == down.end() ? nullptr : &*found;
}

void report(InputReader& in, const TouchRecord& touch) {
    if (in.touchCount < InputReader::TAPMAX) in.touch_records[in.touchCount++] = touch;
}

/// Stores the position of a finger and reports the touch as begun or moved. A touch that began and
/// ended between two frames counts as down for one frame.
void see(InputReader& in, int finger, Vec2 position, bool ending) {
    TouchRecord* before = known(in, finger);
    if (before && ending) {
        before->position = position;
        return;  // `InputControl` reports the end, as for all fingers that were lifted
    }
    if (!before) {
        if (in.down_count == InputReader::TAPMAX) return;
        before = &in.down[in.down_count++];
        *before = {finger, position, TouchPhase::began};
    } else {
        *before = {finger, position, TouchPhase::moved};
    }
    report(in, *before);
}

/// Ignores fingers that have rested on the screen for a long time, until they touch it again.
/// Called on a mouse click, because the mouse only counts while no finger is on the screen. A
/// resting finger may be a thumb that holds the device, or a touch whose end the device never
/// reported.
void forget_resting_fingers(InputReader& in, const TouchTracker& tracker, int now) {
    constexpr int kLong = 40;  // frames
    for (const rt::Touch& touch : in.devices->touches()) {
        const auto slot = std::ranges::find(tracker.tracked_finger, touch.slot);
        const bool fresh =
            slot != tracker.tracked_finger.end() &&
            now - tracker.tracked_since[slot - tracker.tracked_finger.begin()] <= kLong;
        if (touch.phase != rt::TouchPhase::stationary || fresh) continue;
        in.unheard |= bit_of(touch);
        // Move the finger off the screen first. Otherwise, the end of its touch would press the key
        // below it.
        if (TouchRecord* finger = known(in, touch.slot)) finger->position = Vec2(-1000);
    }
}

}  // namespace

void init(GameLib& app) {
    InputReader& in = *app.sys;
    in.down_count = in.touchCount = 0;
    in.unheard = 0;
    touch_ctrl_init(app);
    if (!in.devices) return;
    for (const rt::Touch& touch : in.devices->touches()) in.unheard |= bit_of(touch);
}

void InputControl(GameLib& app) {
    InputReader& in = *app.sys;
    in.touchCount = 0;
    if (!in.devices) return;

    constexpr int kMouse = 1000;  // finger number that stands for the mouse
    const rt::Press& mouse = in.devices->left_button();
    if (mouse.pressed) forget_resting_fingers(in, *app.sys, app.sysTim);
    bool touched = false;
    for (const rt::Touch& touch : in.devices->touches()) {
        if (touch.phase == rt::TouchPhase::began) in.unheard &= ~bit_of(touch);
        if (in.unheard & bit_of(touch)) continue;
        touched = true;
        const bool ending =
            touch.phase == rt::TouchPhase::ended || touch.phase == rt::TouchPhase::cancelled;
        see(in, touch.slot, touch.position, ending);
    }
    if (!touched && (mouse.held || (mouse.pressed && !known(in, kMouse)))) {
        see(in, kMouse, in.devices->pointer(), false);
    }

    int kept = 0;
    const int reported = in.touchCount;
    for (int i = 0; i < in.down_count; ++i) {
        const TouchRecord touch = in.down[i];
        const std::span here(in.touch_records.data(), static_cast<std::size_t>(reported));
        if (std::ranges::find(here, touch.finger, &TouchRecord::finger) != here.end()) {
            in.down[kept++] = touch;
        } else {
            report(in, {touch.finger, touch.position, TouchPhase::ended});
        }
    }
    in.down_count = kept;
}

bool GetKey(const GameLib& app, rt::Key key) { return press_of(app, key).held; }
bool GetKeyDown(const GameLib& app, rt::Key key) { return press_of(app, key).pressed; }
bool GetKeyUp(const GameLib& app, rt::Key key) { return press_of(app, key).released; }

bool CheckGamePad(const GameLib& app, rt::PadButton button) { return press_of(app, button).held; }
bool CheckGamePadDown(const GameLib& app, rt::PadButton button) {
    return press_of(app, button).pressed;
}
bool CheckGamePadUp(const GameLib& app, rt::PadButton button) {
    return press_of(app, button).released;
}

}  // namespace seirinki::GKEY
