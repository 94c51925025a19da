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

void put(Press& press, bool down) {
    if (press.held == down) return;
    press.held = down;
    (down ? press.pressed : press.released) = true;
}

void settle(Press& press) { press.pressed = press.released = false; }

template <class Presses>
void put_at(Presses& presses, int code, bool down) {
    if (code < 0 || code >= static_cast<int>(presses.size())) return;
    put(presses[static_cast<std::size_t>(code)], down);
}

bool over(const Touch& touch) {
    return touch.phase == TouchPhase::ended || touch.phase == TouchPhase::cancelled;
}

/// Whether the event is a press or release of a finger, key or button.
bool is_press(const DeviceEvent& event) {
    using enum DeviceEvent::Kind;
    return event.kind == key || event.kind == pad_button || event.kind == mouse_button ||
           (event.kind == touch && event.phase != TouchPhase::moved);
}

}  // namespace

std::vector<DeviceEvent> next_press(std::deque<DeviceEvent>& waiting) {
    constexpr int kMostPresses = 8;
    auto end = waiting.end();
    if (std::ranges::count_if(waiting, is_press) <= kMostPresses) {
        end = std::ranges::find_if(waiting, is_press);
        if (end != waiting.end()) ++end;
    }
    std::vector<DeviceEvent> heard(std::move_iterator(waiting.begin()), std::move_iterator(end));
    waiting.erase(waiting.begin(), end);
    return heard;
}

Key key_named(std::string_view name) {
    const auto found = std::ranges::find(kKeyNames, name);
    return found == std::end(kKeyNames) ? Key::none : Key(found - kKeyNames);
}

PadButton pad_button_named(std::string_view name) {
    return PadButton(std::ranges::find(kPadButtonNames, name) - kPadButtonNames);
}

std::string text_of_event(const DeviceEvent& event) {
    std::ostringstream line;
    line << kKindNames[static_cast<std::size_t>(event.kind)] << ' ' << event.code << ' '
         << event.down << ' ' << static_cast<int>(event.phase) << ' ' << event.position.x << ' '
         << event.position.y << ' ' << event.text;
    return line.str();
}

DeviceEvent event_of_text(const std::string& text) {
    std::istringstream line(text);
    std::string kind;
    DeviceEvent event;
    int phase = 0;
    line >> kind >> event.code >> event.down >> phase >> event.position.x >> event.position.y;
    const auto known = std::ranges::find(kKindNames, kind);
    if (!line || known == std::end(kKindNames) || phase < 0 || phase > 5) {
        throw std::runtime_error("not a recorded input event: " + text);
    }
    event.kind = DeviceEvent::Kind(known - kKindNames);
    event.phase = TouchPhase(phase);
    line.ignore(1);
    std::getline(line, event.text);
    return event;
}

void Devices::begin_frame() {
    for (Press& key : keys_) settle(key);
    for (Press& button : buttons_) settle(button);
    for (Press& button : mouse_buttons_) settle(button);
    wheel_ = 0;
    typed_.clear();
    std::erase_if(touches_, over);
    for (Touch& touch : touches_) touch.phase = TouchPhase::stationary;
}

void Devices::feed(const DeviceEvent& event) {
    switch (event.kind) {
        case DeviceEvent::Kind::key:
            // Keys without a name here, such as Alt and the volume keys, are reported as `none`.
            // Pressing one of them doesn't mean that the player has stopped using the gamepad.
            if (event.code == static_cast<int>(Key::none)) break;
            put_at(keys_, event.code, event.down);
            pad_in_hand_ = false;
            keyboard_used_ = true;
            break;
        case DeviceEvent::Kind::pad_button:
            put_at(buttons_, event.code, event.down);
            pad_in_hand_ = true;
            break;
        case DeviceEvent::Kind::stick:
            stick_ = event.position;
            if (glm::length(stick_) > 0.5f) pad_in_hand_ = true;  // sticks may jitter at rest
            break;
        case DeviceEvent::Kind::pointer:
            pointer_ = event.position;
            break;
        case DeviceEvent::Kind::mouse_button:
            pointer_ = event.position;
            put_at(mouse_buttons_, event.code, event.down);
            break;
        case DeviceEvent::Kind::wheel:
            wheel_ += event.position.y;
            break;
        case DeviceEvent::Kind::touch:
            touch(event);
            break;
        case DeviceEvent::Kind::text:
            typed_ += event.text;
            break;
        case DeviceEvent::Kind::composing:
            composing_ = event.text;
            break;
        case DeviceEvent::Kind::plugged:
            if (event.code < 0 || event.code >= static_cast<int>(there_.size())) break;
            there_[static_cast<std::size_t>(event.code)] = event.down;
            if (event.code == DeviceEvent::pad && !event.down) {
                for (Press& button : buttons_) put(button, false);
                stick_ = {0, 0};
            }
            break;
    }
}

void Devices::touch(const DeviceEvent& event) {
    there_[DeviceEvent::touchscreen] = true;
    const auto same = [&](const Touch& touch) { return touch.slot == event.code && !over(touch); };
    auto touch = std::ranges::find_if(touches_, same);
    if (touch == touches_.end()) {
        if (event.phase != TouchPhase::began || touches_.size() >= kMostTouches) return;
        touches_.push_back({event.code, TouchPhase::began, event.position, 1});
        return;
    }
    touch->position = event.position;
    // A touch that began in this frame keeps the phase `began`, even if it has moved since.
    if (event.phase != TouchPhase::moved || touch->phase != TouchPhase::began) {
        touch->phase = event.phase;
    }
}

bool Devices::take_presses() {
    bool any = false;
    const auto take = [&any](Press& press) {
        if (!press.pressed) return;
        press = {};
        any = true;
    };
    const auto take_all_but = [&](auto& presses, auto first_arrow, auto last_arrow) {
        for (std::size_t i = 0; i < presses.size(); ++i) {
            const auto code = decltype(first_arrow)(i);
            if (code < first_arrow || code > last_arrow) take(presses[i]);
        }
    };
    take_all_but(keys_, Key::up, Key::right);
    take_all_but(buttons_, PadButton::up, PadButton::right);
    for (Press& button : mouse_buttons_) take(button);
    const auto began = [](const Touch& touch) { return touch.phase == TouchPhase::began; };
    return std::erase_if(touches_, began) > 0 || any;
}

void Devices::release_all() {
    for (Press& key : keys_) put(key, false);
    for (Press& button : buttons_) put(button, false);
    for (Press& button : mouse_buttons_) put(button, false);
    stick_ = {0, 0};
    composing_.clear();
    for (Touch& touch : touches_) touch.phase = TouchPhase::cancelled;
}

}  // namespace rt
