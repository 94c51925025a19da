#pragma once

#include <SDL.h>

#include <vector>

#include "runtime/devices.h"

namespace rt {

/// Combines all connected gamepads into one, so that the player can use any of them. This is needed
/// because a handheld lists its built-in buttons as the first gamepad, even if the player uses
/// another one.
class Gamepads {
  public:
    /// Closes all gamepads. Call before SDL shuts down, because SDL then frees them by itself.
    void close();
    /// If an event comes from a gamepad, appends the matching device events to `events`. Returns
    /// true if a button was used or a stick was pushed more than halfway.
    bool handle_event(const SDL_Event& event, std::vector<DeviceEvent>& events);

  private:
    struct Gamepad {
        SDL_GameController* device;
        Vec2 stick{0};
    };

    void connect(int index, std::vector<DeviceEvent>& events);
    void disconnect(SDL_JoystickID which, std::vector<DeviceEvent>& events);
    /// Stores the new position of a stick. Returns the position of the stick that is pushed
    /// furthest, among all gamepads.
    Vec2 move_stick(const SDL_ControllerAxisEvent& event);

    std::vector<Gamepad> gamepads_;
};

}  // namespace rt
