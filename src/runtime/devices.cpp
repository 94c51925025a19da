/*
 * Keeps the state of the input devices for one frame and updates it from events. `begin_frame` has
 * to run before the events of a frame are passed to `handle_event`, because it clears the presses
 * and releases that those events set. Keys and buttons store both whether they are down and what
 * changed in this frame, while a touch has a single phase for both. Events can also be written as
 * a line of text and read back.
 */
#include "runtime/devices.h"

#include <algorithm>
#include <iterator>
#include <sstream>
#include <stdexcept>

namespace rt {
namespace {

// The names are in the order of the enums `Key` and `PadButton`.
// clang-format off
constexpr std::string_view kKeyNames[] = {
    "none", "enter", "escape", "space", "tab", "backspace", "delete", "insert", "home", "end",
    "up", "down", "left", "right", "0", "1", "2", "3", "4", "5", "6", "7", "8", "9",
    "a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l", "m",
    "n", "o", "p", "q", "r", "s", "t", "u", "v", "w", "x", "y", "z",
    "f1", "f2", "f3", "f4", "f5", "f6", "left_shift", "right_shift", "left_control", "right_control",
    "pad_period", "pad_divide", "pad_multiply", "pad_minus", "pad_plus", "pad_enter", "pad_equals",
};
// The position in the list is the value in the enum, so a new name has to go in the same place in
// both. The assertions below notice a different length, but not a different order.
constexpr std::string_view kPadButtonNames[] = {
    "south", "east", "west", "north", "left_shoulder", "right_shoulder", "left_stick", "right_stick",
    "start", "select", "up", "down", "left", "right",
};
// clang-format on
static_assert(std::size(kKeyNames) == static_cast<std::size_t>(Key::count));
static_assert(std::size(kPadButtonNames) == static_cast<std::size_t>(PadButton::count));

// In the order of `DeviceEvent::Kind`.
constexpr std::string_view kKindNames[] = {"key",          "pad_button", "stick", "pointer",
                                           "mouse_button", "wheel",      "touch", "text",
                                           "composing",    "plugged"};

void set_held(Press& press, bool down) {
    // Repeated down events of a held key change nothing, so `pressed` is set once per press. Down
    // and up in the same frame leave `held` false with both changes set.
    if (press.held == down) return;
    press.held = down;
    if (down)
        press.pressed = true;
    else
        press.released = true;
}

void clear_changes(Press& press) { press.pressed = press.released = false; }

template <class Presses>
void set_held_at(Presses& presses, int code, bool down) {
    // The code comes from the event and may be out of range, as `PadButton::count` is. Such an
    // event is dropped.
    if (code < 0 || code >= static_cast<int>(presses.size())) return;
    set_held(presses[static_cast<std::size_t>(code)], down);
}

bool has_ended(const Touch& touch) {
    return touch.phase == TouchPhase::ended || touch.phase == TouchPhase::cancelled;
}

/// Whether the event is a press or release of a finger, key or button.
bool is_press_or_release(const DeviceEvent& event) {
    using enum DeviceEvent::Kind;
    return event.kind == key || event.kind == pad_button || event.kind == mouse_button ||
           (event.kind == touch && event.phase != TouchPhase::moved);
}

}  // namespace

std::vector<DeviceEvent> take_frame_events(std::deque<DeviceEvent>& queue) {
    constexpr int kMaxPresses = 8;  // if more are waiting, all events are taken
    auto end = queue.end();
    if (std::ranges::count_if(queue, is_press_or_release) <= kMaxPresses) {
        // If a pointer event, a key down and a key up are waiting, this frame gets the first two
        // and the next frame the key up. Without a press or release, the whole queue is taken.
        end = std::ranges::find_if(queue, is_press_or_release);
        if (end != queue.end()) ++end;
    }
    std::vector<DeviceEvent> events(std::move_iterator(queue.begin()), std::move_iterator(end));
    queue.erase(queue.begin(), end);
    return events;
}

Key key_named(std::string_view name) {
    const auto found = std::ranges::find(kKeyNames, name);
    return found == std::end(kKeyNames) ? Key::none : Key(found - kKeyNames);
}

PadButton pad_button_named(std::string_view name) {
    // An unknown name gives the length of the list, which the assertion above keeps equal to
    // `PadButton::count`.
    return PadButton(std::ranges::find(kPadButtonNames, name) - kPadButtonNames);
}

std::string text_of_event(const DeviceEvent& event) {
    std::ostringstream line;
    line << kKindNames[static_cast<std::size_t>(event.kind)] << ' ' << event.code << ' '
         << event.down << ' ' << static_cast<int>(event.phase) << ' ' << event.position.x << ' '
         << event.position.y << ' ' << event.text;
    return line.str();
}

DeviceEvent parse_event(const std::string& text) {
    std::istringstream line(text);
    std::string kind;
    DeviceEvent event;
    int phase = 0;
    line >> kind >> event.code >> event.down >> phase >> event.position.x >> event.position.y;
    const auto found = std::ranges::find(kKindNames, kind);
    // The kind and the phase become enums below, so they are checked first. The code isn't checked
    // here; `handle_event` ignores keys, buttons and devices that are out of range.
    if (!line || found == std::end(kKindNames) || phase < 0 ||
        phase > static_cast<int>(TouchPhase::stationary)) {
        throw std::runtime_error("not a recorded input event: " + text);
    }
    event.kind = DeviceEvent::Kind(found - kKindNames);
    event.phase = TouchPhase(phase);
    // Skips just the one space written before the text, so that spaces at the start of the text
    // itself are kept.
    line.ignore(1);
    std::getline(line, event.text);
    return event;
}

void Devices::begin_frame() {
    for (Press& key : keys_) clear_changes(key);
    for (Press& button : buttons_) clear_changes(button);
    for (Press& button : mouse_buttons_) clear_changes(button);
    wheel_ = 0;
    typed_text_.clear();
    // Ended touches are removed before the others become stationary. The other way round, they
    // would lose their phase and stay in the list.
    std::erase_if(touches_, has_ended);
    for (Touch& touch : touches_) touch.phase = TouchPhase::stationary;
}

void Devices::handle_event(const DeviceEvent& event) {
    switch (event.kind) {
        case DeviceEvent::Kind::key:
            // Keys without a name here, such as Alt and the volume keys, are reported as `none`.
            // Pressing one of them doesn't mean that the player has stopped using the gamepad.
            if (event.code == static_cast<int>(Key::none)) break;
            set_held_at(keys_, event.code, event.down);
            uses_gamepad_ = false;
            keyboard_used_ = true;
            break;
        case DeviceEvent::Kind::pad_button:
            set_held_at(buttons_, event.code, event.down);
            uses_gamepad_ = true;
            break;
        case DeviceEvent::Kind::stick:
            stick_ = event.position;
            if (glm::length(stick_) > 0.5f) uses_gamepad_ = true;  // sticks may jitter at rest
            break;
        case DeviceEvent::Kind::pointer:
            pointer_ = event.position;
            break;
        case DeviceEvent::Kind::mouse_button:
            pointer_ = event.position;
            set_held_at(mouse_buttons_, event.code, event.down);
            break;
        case DeviceEvent::Kind::wheel:
            wheel_ += event.position.y;
            break;
        case DeviceEvent::Kind::touch:
            handle_touch(event);
            break;
        case DeviceEvent::Kind::text:
            typed_text_ += event.text;
            break;
        case DeviceEvent::Kind::composing:
            composing_text_ = event.text;
            break;
        case DeviceEvent::Kind::connection:
            if (event.code < 0 || event.code >= static_cast<int>(connected_.size())) break;
            connected_[static_cast<std::size_t>(event.code)] = event.down;
            // A pad that is gone can't report releases, so its held buttons and its stick would
            // otherwise stay as they were.
            if (event.code == DeviceEvent::pad && !event.down) {
                for (Press& button : buttons_) set_held(button, false);
                stick_ = {0, 0};
            }
            break;
    }
}

void Devices::handle_touch(const DeviceEvent& event) {
    connected_[DeviceEvent::touchscreen] = true;
    const auto is_same_finger = [&](const Touch& touch) {
        // An ended touch stays in the list until the next frame. If its slot is used again before
        // that, the new touch needs an entry of its own.
        return touch.slot == event.code && !has_ended(touch);
    };
    auto touch = std::ranges::find_if(touches_, is_same_finger);
    if (touch == touches_.end()) {
        // An unknown finger is only accepted when it begins. This also hides the later moves and
        // the release of a touch that `consume_presses_except_arrows` has erased.
        if (event.phase != TouchPhase::began || touches_.size() >= kMaxTouches) return;
        touches_.push_back({.slot = event.code,
                            .phase = TouchPhase::began,
                            .position = event.position,
                            .taps = 1});
        return;
    }
    touch->position = event.position;
    // A touch that began in this frame keeps the phase `began`, even if it has moved since.
    if (event.phase != TouchPhase::moved || touch->phase != TouchPhase::began) {
        touch->phase = event.phase;
    }
}

bool Devices::consume_presses_except_arrows() {
    bool any = false;
    const auto consume = [&any](Press& press) {
        if (!press.pressed) return;
        // This clears `held` as well, so `set_held` sees no change when the key goes up, and
        // `released` stays false.
        press = {};
        any = true;
    };
    const auto consume_except_arrows = [&]<class Code>(auto& presses, Code first_arrow,
                                                       Code last_arrow) {
        for (std::size_t i = 0; i < presses.size(); ++i) {
            const auto code = static_cast<Code>(i);
            // This relies on the four arrows being neighbours in both enums, from `up` to `right`.
            if (code < first_arrow || code > last_arrow) consume(presses[i]);
        }
    };
    consume_except_arrows(keys_, Key::up, Key::right);
    consume_except_arrows(buttons_, PadButton::up, PadButton::right);
    for (Press& button : mouse_buttons_) consume(button);
    const auto began = [](const Touch& touch) { return touch.phase == TouchPhase::began; };
    // The touches are erased in a separate step because `||` would skip this once a key or button
    // had been consumed.
    const bool has_erased_touches = std::erase_if(touches_, began) > 0;
    return any || has_erased_touches;
}

void Devices::release_all() {
    for (Press& key : keys_) set_held(key, false);
    for (Press& button : buttons_) set_held(button, false);
    for (Press& button : mouse_buttons_) set_held(button, false);
    stick_ = {0, 0};
    composing_text_.clear();
    // The touches stay in the list as cancelled, so that other code can notice it, until
    // `begin_frame` removes them.
    for (Touch& touch : touches_) touch.phase = TouchPhase::cancelled;
}

}  // namespace rt
