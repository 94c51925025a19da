#include "runtime/devices.h"

#include <algorithm>

namespace rt {
namespace {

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

}  // namespace

void Devices::begin_frame() {
    for (Press& key : keys_) settle(key);
    for (Press& button : buttons_) settle(button);
    settle(left_button_);
    wheel_ = 0;
    typed_.clear();
    std::erase_if(touches_, over);
    for (Touch& touch : touches_) touch.phase = TouchPhase::stationary;
}

void Devices::feed(const DeviceEvent& event) {
    switch (event.kind) {
        case DeviceEvent::Kind::key:
            put_at(keys_, event.code, event.down);
            break;
        case DeviceEvent::Kind::pad_button:
            put_at(buttons_, event.code, event.down);
            break;
        case DeviceEvent::Kind::stick:
            stick_ = event.position;
            break;
        case DeviceEvent::Kind::pointer:
            pointer_ = event.position;
            break;
        case DeviceEvent::Kind::mouse_button:
            pointer_ = event.position;
            put(left_button_, event.down);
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
    // A touch that began in this frame is told as beginning, even when it has moved since.
    if (event.phase != TouchPhase::moved || touch->phase != TouchPhase::began) {
        touch->phase = event.phase;
    }
}

void Devices::release_all() {
    for (Press& key : keys_) put(key, false);
    for (Press& button : buttons_) put(button, false);
    put(left_button_, false);
    stick_ = {0, 0};
    composing_.clear();
    for (Touch& touch : touches_) touch.phase = TouchPhase::cancelled;
}

}  // namespace rt
