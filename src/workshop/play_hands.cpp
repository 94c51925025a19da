/*
 * Turns the key presses and taps of a play into device events for the machine, with human-like
 * variation. Key presses pass through `hold`, which picks touch, gamepad or keyboard; taps go
 * straight to `touch`, which sends mouse events instead if devices are mixed. Lengths, slips and
 * device changes draw on one random sequence, so an added or reordered draw alters everything
 * after it for the same seed.
 */
#include "workshop/play_hands.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "runtime/machine.h"
#include "state/engine_canvas.h"
#include "workshop/play_menu.h"

namespace seirinki {

using Kind = rt::DeviceEvent::Kind;

// The position in `kNames` is cast to `Hand`, so both must keep the same order: "pad" is at 2,
// which is `Hand::pad`.
Hand hand_named(const std::string& name) {
    constexpr std::array kNames{"finger", "keys", "pad", "mixed"};
    const auto found = std::ranges::find(kNames, name);
    if (found == kNames.end())
        fail("--hand must be finger, keys, pad or mixed, not \"" + name + "\"");
    return static_cast<Hand>(found - kNames.begin());
}

bool is_arrow(rt::Key key) {
    constexpr std::array kArrows{rt::Key::left, rt::Key::right, rt::Key::up, rt::Key::down};
    return std::ranges::count(kArrows, key) > 0;
}

// Both ends are included, and `most` must not be below `least`: `drawn(5, 9)` adds a remainder of
// 0 to 4 to 5.
int PlayHands::drawn(int least, int most) {
    return least + static_cast<int>(chance_() % static_cast<unsigned>(most - least + 1));
}

void PlayHands::change() {
    // Draws finger, keys or pad, but never `mixed`, which isn't a device.
    if (mixes) kind = static_cast<Hand>(drawn(0, 2));
}

// At 60 frames a second, 5 to 9 frames are about 83 to 150 ms.
int PlayHands::time_for(rt::Key key) { return is_arrow(key) ? drawn(5, 9) : drawn(6, 15); }

rt::Vec2 PlayHands::slipped(rt::Vec2 pixel) {
    constexpr int kSeldom = 4, kDots = 4;
    // Three touches in four stay exactly where they began.
    if (drawn(1, kSeldom) > 1) return pixel;
    const int across = drawn(-kDots, kDots), along = drawn(-kDots, kDots);
    return pixel +
           rt::Vec2(across, along) * (static_cast<float>(machine_.height()) / kPictureHeight);
}

void PlayHands::press(rt::Key key, int frames, const Frame& frame) {
    hold(key, true);
    while (frames-- > 0) frame();
    hold(key, false);
    // Lets the game run a frame with the key up, so that a following press counts as a new one.
    frame();
}

void PlayHands::tap(rt::Vec2 pixel, const Frame& frame) {
    const rt::Vec2 end = slipped(pixel);
    const int frames = time_for(rt::Key::enter);
    touch(rt::TouchPhase::began, pixel);
    for (int i = 0; i < frames; ++i) {
        // Slips halfway through: of 9 frames, before the fifth.
        if (i == frames / 2 && end != pixel) touch(rt::TouchPhase::moved, end);
        frame();
    }
    touch(rt::TouchPhase::ended, end);
    frame();
}

void PlayHands::hold(rt::Key key, bool down) {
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
    // Without a place on the screen for this key, it is sent as a keyboard key below.
    if (kind == Hand::finger && down && on_screen) pressed_ = on_screen(key);
    // The release uses the remembered place, even if `on_screen` would now return another.
    if (pressed_) {
        touch(down ? rt::TouchPhase::began : rt::TouchPhase::ended, *pressed_);
        if (!down) pressed_.reset();
        return;
    }
    const auto* found = std::ranges::find(kButtons, key, &std::pair<rt::Key, Button>::first);
    // Keys without a gamepad button go to the keyboard even when `kind` is `pad`.
    if (kind != Hand::pad || found == std::end(kButtons)) {
        machine_.send({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
        return;
    }
    // The gamepad has to be plugged in before its first button event.
    if (!machine_.devices.has(rt::DeviceEvent::pad))
        machine_.send({.kind = Kind::plugged, .code = rt::DeviceEvent::pad, .down = true});
    machine_.send(
        {.kind = Kind::pad_button, .code = static_cast<int>(found->second), .down = down});
}

void PlayHands::touch(rt::TouchPhase phase, rt::Vec2 pixel) {
    if (!mixes) return machine_.send({.kind = Kind::touch, .phase = phase, .position = pixel});
    // The mouse moves before its button changes; `moved` sends only the movement.
    machine_.send({.kind = Kind::pointer, .position = pixel});
    const bool down = phase == rt::TouchPhase::began;
    if (down || phase == rt::TouchPhase::ended)
        machine_.send({.kind = Kind::mouse_button, .down = down, .position = pixel});
}

}  // namespace seirinki
