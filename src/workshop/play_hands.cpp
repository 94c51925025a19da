#include "workshop/play_hands.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <utility>

#include "runtime/machine.h"
#include "workshop/play_menu.h"

namespace seirinki {

using Kind = rt::DeviceEvent::Kind;

Hand hand_named(const std::string& name) {
    constexpr std::array<const char*, 3> kNames{"finger", "keys", "pad"};
    const auto found = std::ranges::find(kNames, name);
    if (found == kNames.end()) fail("a hand is finger, keys or pad, not \"" + name + "\"");
    return static_cast<Hand>(found - kNames.begin());
}

void PlayHands::hold(rt::Key key, bool down) {
    constexpr std::pair<rt::Key, rt::PadButton> kButtons[] = {
        {rt::Key::left, rt::PadButton::left},   {rt::Key::right, rt::PadButton::right},
        {rt::Key::up, rt::PadButton::up},       {rt::Key::down, rt::PadButton::down},
        {rt::Key::enter, rt::PadButton::south}, {rt::Key::b, rt::PadButton::east},
    };
    const auto* found = std::ranges::find(kButtons, key, &std::pair<rt::Key, rt::PadButton>::first);
    if (found != std::end(kButtons)) return hold(key, found->second, down);
    machine_.send({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
}

void PlayHands::hold(rt::Key key, rt::PadButton button, bool down) {
    if (kind != Hand::pad) {
        machine_.send({.kind = Kind::key, .code = static_cast<int>(key), .down = down});
        return;
    }
    if (!machine_.devices.has(rt::DeviceEvent::pad))
        machine_.send({.kind = Kind::plugged, .code = rt::DeviceEvent::pad, .down = true});
    machine_.send({.kind = Kind::pad_button, .code = static_cast<int>(button), .down = down});
}

void PlayHands::touch(rt::TouchPhase phase, rt::Vec2 pixel) {
    machine_.send({.kind = Kind::touch, .phase = phase, .position = pixel});
}

}  // namespace seirinki
