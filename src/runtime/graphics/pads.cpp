/*
 * Translates SDL's controller events into device events and merges all connected gamepads into
 * one. Connecting and disconnecting changes `pads_`, which holds the open devices and their stick
 * positions; buttons are translated with a table, and stick movements are combined across
 * gamepads. Each device stays open until it is unplugged or `close` is called.
 */
#include "runtime/graphics/pads.h"

#include <algorithm>

#include "runtime/graphics/keys.h"

namespace rt {

using Kind = DeviceEvent::Kind;

void Pads::close() {
    for (const Pad& pad : pads_) SDL_GameControllerClose(pad.device);
    pads_.clear();
}

bool Pads::take(const SDL_Event& event, std::vector<DeviceEvent>& told) {
    switch (event.type) {
        case SDL_CONTROLLERDEVICEADDED:
            // SDL passes a device index here, but an instance ID when a gamepad is removed.
            plug(event.cdevice.which, told);
            return false;
        case SDL_CONTROLLERDEVICEREMOVED:
            unplug(event.cdevice.which, told);
            return false;
        case SDL_CONTROLLERBUTTONDOWN:
        case SDL_CONTROLLERBUTTONUP:
            // A button that isn't in the table adds no event but still counts as used.
            for (const auto& [known, button] : kPadButtons) {
                if (known != event.cbutton.button) continue;
                told.push_back({Kind::pad_button, static_cast<int>(button),
                                event.type == SDL_CONTROLLERBUTTONDOWN});
            }
            return true;
        case SDL_CONTROLLERAXISMOTION: {
            const Vec2 stick = move_stick(event.caxis);
            told.push_back({.kind = Kind::stick, .position = stick});
            // Slight movements are reported too, but don't count as use.
            return glm::length(stick) > 0.5f;
        }
        default:
            return false;
    }
}

void Pads::plug(int index, std::vector<DeviceEvent>& told) {
    SDL_GameController* device = SDL_GameControllerOpen(index);
    if (!device) return;
    pads_.push_back({device});
    told.push_back({Kind::plugged, DeviceEvent::pad, true});
}

/// Reports that the gamepad was disconnected, which releases its buttons. If other gamepads are
/// still connected, reports afterwards that there is one.
void Pads::unplug(SDL_JoystickID which, std::vector<DeviceEvent>& told) {
    const auto gone =
        std::ranges::find(pads_, SDL_GameControllerFromInstanceID(which), &Pad::device);
    if (gone == pads_.end()) return;
    SDL_GameControllerClose(gone->device);
    pads_.erase(gone);
    told.push_back({Kind::plugged, DeviceEvent::pad, false});
    if (!pads_.empty()) told.push_back({Kind::plugged, DeviceEvent::pad, true});
}

Vec2 Pads::move_stick(const SDL_ControllerAxisEvent& event) {
    // SDL's values range from -32768 to 32767, so the result can be slightly below -1.
    const float value = static_cast<float>(event.value) / 32767.0f;
    SDL_GameController* device = SDL_GameControllerFromInstanceID(event.which);
    Vec2 furthest{0};
    for (Pad& pad : pads_) {
        if (pad.device == device && event.axis == SDL_CONTROLLER_AXIS_LEFTX) pad.stick.x = value;
        // SDL's vertical axis points down, so it is negated to make up positive.
        if (pad.device == device && event.axis == SDL_CONTROLLER_AXIS_LEFTY) pad.stick.y = -value;
        // Releasing one stick therefore doesn't cancel another that is still pushed.
        if (glm::length(pad.stick) > glm::length(furthest)) furthest = pad.stick;
    }
    return furthest;
}

}  // namespace rt
