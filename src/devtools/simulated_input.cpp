/*
 * Turns simulated key presses and taps into input events for the machine, in the form that the
 * current device would produce. `press` and `tap` spread an action over several frames by calling
 * `run_frame` between its start and its end, while `hold` and `touch` only inject events.
 * Durations, slips and device changes all draw from one random generator, so a seed reproduces a
 * run only if the calls come in the same order.
 */
#include "devtools/simulated_input.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "devtools/menu_navigator.h"
#include "runtime/machine.h"
#include "state/engine_canvas.h"

namespace seirinki {

using Kind = rt::DeviceEvent::Kind;

// The names must stay in the order of `InputDevice`, because the index becomes the enum value:
// "finger" is 0, `touch`, and "pad" is 2.
InputDevice input_device_named(const std::string& name) {
    constexpr std::array kNames{"finger", "keys", "pad", "mixed"};
    const auto found = std::ranges::find(kNames, name);
    if (found == kNames.end())
        fail("--hand must be finger, keys, pad or mixed, not \"" + name + "\"");
    return static_cast<InputDevice>(found - kNames.begin());
}

bool is_arrow(rt::Key key) {
    constexpr std::array kArrows{rt::Key::left, rt::Key::right, rt::Key::up, rt::Key::down};
    return std::ranges::count(kArrows, key) > 0;
}

int SimulatedInput::random_between(int min, int max) {
    // Both ends are included: for 5 and 9, the remainder is 0 to 4 and the result 5 to 9. `max`
    // must not be less than `min`.
    return min + static_cast<int>(random_() % static_cast<unsigned>(max - min + 1));
}

void SimulatedInput::pick_device() {
    // Draws `touch`, `keys` or `pad`, never `mixed` itself. In mixed mode, `touch` then acts as
    // the mouse.
    if (is_mixed) device = static_cast<InputDevice>(random_between(0, 2));
}

int SimulatedInput::press_frames(rt::Key key) {
    return is_arrow(key) ? random_between(5, 9) : random_between(6, 15);
}

rt::Vec2 SimulatedInput::touch_end_position(rt::Vec2 pixel) {
    constexpr int kSlipChance = 4, kMaxSlip = 4;
    if (random_between(1, kSlipChance) > 1) return pixel;
    const int dx = random_between(-kMaxSlip, kMaxSlip), dy = random_between(-kMaxSlip, kMaxSlip);
    // The slip is measured in canvas units. If the machine is twice as high as the canvas, a slip
    // of 4 becomes 8 pixels.
    return pixel + rt::Vec2(dx, dy) * (static_cast<float>(machine_.height()) / kCanvasHeight);
}

void SimulatedInput::press(rt::Key key, int frames, const RunFrame& run_frame) {
    hold(key, true);
    while (frames-- > 0) run_frame();
    hold(key, false);
    // Gives the game a frame with the key up, so that another press right afterwards is seen as a
    // new one.
    run_frame();
}

void SimulatedInput::tap(rt::Vec2 pixel, const RunFrame& run_frame) {
    const rt::Vec2 end = touch_end_position(pixel);
    const int frames = press_frames(rt::Key::enter);
    touch(rt::TouchPhase::began, pixel);
    for (int i = 0; i < frames; ++i) {
        // The finger slips halfway through: with 9 frames, after the fourth.
        if (i == frames / 2 && end != pixel) touch(rt::TouchPhase::moved, end);
        run_frame();
    }
    touch(rt::TouchPhase::ended, end);
    run_frame();
}

void SimulatedInput::hold(rt::Key key, bool down) {
    using Button = rt::PadButton;
    constexpr std::pair<rt::Key, Button> kButtons[] = {{rt::Key::left, Button::left},
                                                       {rt::Key::right, Button::right},
                                                       {rt::Key::up, Button::up},
                                                       {rt::Key::down, Button::down},
                                                       {rt::Key::enter, Button::south},
                                                       {rt::Key::escape, Button::east},
                                                       {rt::Key::b, Button::east},
                                                       {rt::Key::x, Button::west},
                                                       {rt::Key::c, Button::north},
                                                       {rt::Key::l, Button::left_shoulder},
                                                       {rt::Key::r, Button::right_shoulder},
                                                       {rt::Key::p, Button::left_stick},
                                                       {rt::Key::s, Button::start}};
    if (device == InputDevice::touch && down && screen_key_position)
        touched_key_ = screen_key_position(key);
    // The position is kept from press to release, so the touch ends where it began even if the
    // layout or `device` has changed meanwhile. Without a position, the key is sent as a keyboard
    // event.
    if (touched_key_) {
        touch(down ? rt::TouchPhase::began : rt::TouchPhase::ended, *touched_key_);
        if (!down) touched_key_.reset();
        return;
    }
    const auto* found = std::ranges::find(kButtons, key, &std::pair<rt::Key, Button>::first);
    // Keys without a gamepad button also go to the keyboard.
    if (device != InputDevice::pad || found == std::end(kButtons)) {
        machine_.inject_event({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
        return;
    }
    if (!machine_.devices.has(rt::DeviceEvent::pad))
        machine_.inject_event(
            {.kind = Kind::connection, .code = rt::DeviceEvent::pad, .down = true});
    machine_.inject_event(
        {.kind = Kind::pad_button, .code = static_cast<int>(found->second), .down = down});
}

void SimulatedInput::touch(rt::TouchPhase phase, rt::Vec2 pixel) {
    const bool uses_mouse = is_mixed;  // `mixed` stands for mouse, keyboard and gamepad
    if (!uses_mouse)
        return machine_.inject_event({.kind = Kind::touch, .phase = phase, .position = pixel});
    // The pointer moves before the button changes, and a `moved` phase sends nothing else.
    machine_.inject_event({.kind = Kind::pointer, .position = pixel});
    const bool down = phase == rt::TouchPhase::began;
    if (down || phase == rt::TouchPhase::ended)
        machine_.inject_event({.kind = Kind::mouse_button, .down = down, .position = pixel});
}

}  // namespace seirinki
