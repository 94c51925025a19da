/*
 * Turns SDL's controller events into device events for a single virtual gamepad. Connection events
 * maintain the list of open devices, and axis events update the stick stored for their device.
 * Buttons are passed on without saying which gamepad they came from, while the stick that is
 * pushed furthest wins.
 */
#include "runtime/graphics/gamepads.h"

#include <algorithm>

#include "runtime/graphics/keys.h"

namespace rt {

using Kind = DeviceEvent::Kind;

void Gamepads::close() {
    for (const Gamepad& gamepad : gamepads_) SDL_GameControllerClose(gamepad.device);
    gamepads_.clear();
}

bool Gamepads::handle_event(const SDL_Event& event, std::vector<DeviceEvent>& events) {
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED:
            // SDL passes a device index when a gamepad is added, but an instance ID when it is
            // removed.
            connect(event.cdevice.which, events);
            return false;
        case SDL_CONTROLLERDEVICEREMOVED:
            disconnect(event.cdevice.which, events);
            return false;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            for (const auto& [sdl_button, button] : kPadButtons) {
                if (sdl_button != event.cbutton.button) continue;
                events.push_back({Kind::pad_button, static_cast<int>(button),
                                  event.type == SDL_CONTROLLERBUTTONDOWN});
            }
            // Buttons missing from kPadButtons add no event, but still count as use of the
            // gamepad.
            return true;
        case SDL_CONTROLLERAXISMOTION: {
            const Vec2 stick = move_stick(event.caxis);
            events.push_back({.kind = Kind::stick, .position = stick});
            return glm::length(stick) > 0.5f;
        }
        default:
            return false;
    }
}

void Gamepads::connect(int index, std::vector<DeviceEvent>& events) {
    SDL_GameController* device = SDL_GameControllerOpen(index);
    // Devices that fail to open are never listed, so a null result from SDL's lookup in disconnect
    // matches no entry.
    if (!device) return;
    gamepads_.push_back({device});
    events.push_back({Kind::connection, DeviceEvent::pad, true});
}

/// Reports that the gamepad was disconnected, which releases its buttons. If other gamepads are
/// still connected, reports afterwards that there is one.
void Gamepads::disconnect(SDL_JoystickID which, std::vector<DeviceEvent>& events) {
    const auto found =
        std::ranges::find(gamepads_, SDL_GameControllerFromInstanceID(which), &Gamepad::device);
    if (found == gamepads_.end()) return;
    SDL_GameControllerClose(found->device);
    gamepads_.erase(found);
    events.push_back({Kind::connection, DeviceEvent::pad, false});
    if (!gamepads_.empty()) events.push_back({Kind::connection, DeviceEvent::pad, true});
}

Vec2 Gamepads::move_stick(const SDL_ControllerAxisEvent& event) {
    // SDL's range is -32768 to 32767, so the lowest value comes out slightly below -1.
    const float value = static_cast<float>(event.value) / 32767.0f;
    SDL_GameController* device = SDL_GameControllerFromInstanceID(event.which);
    Vec2 furthest{0};
    for (Gamepad& gamepad : gamepads_) {
        if (gamepad.device == device && event.axis == SDL_CONTROLLER_AXIS_LEFTX)
            gamepad.stick.x = value;
        // SDL's y axis points down, so the sign is flipped to make up positive.
        if (gamepad.device == device && event.axis == SDL_CONTROLLER_AXIS_LEFTY)
            gamepad.stick.y = -value;
        // Axis events from other sticks or triggers change nothing above, but still return the
        // current furthest position.
        if (glm::length(gamepad.stick) > glm::length(furthest)) furthest = gamepad.stick;
    }
    return furthest;
}

}  // namespace rt
