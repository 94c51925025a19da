#pragma once

#include <SDL.h>

#include <vector>

#include "runtime/devices.h"

namespace rt {

/// Makes one pad of all that are plugged in, so that the player can use any of them. A handheld
/// lists its own buttons first, even if the player holds another pad.
class Pads {
  public:
    /// Closes all pads. Call this before SDL ends, which would close them itself.
    void close();
    /// If an event comes from a pad, adds what it means to `told`. Returns true when a button was
    /// used or a stick was pushed far.
    bool take(const SDL_Event& event, std::vector<DeviceEvent>& told);

  private:
    struct Pad {
        SDL_GameController* device;
        Vec2 stick{0};
    };

    void plug(int index, std::vector<DeviceEvent>& told);
    void unplug(SDL_JoystickID which, std::vector<DeviceEvent>& told);
    /// Notes how a stick was moved. Returns the position of the stick that is pushed furthest, of
    /// all pads.
    Vec2 move_stick(const SDL_ControllerAxisEvent& event);

    std::vector<Pad> pads_;
};

}  // namespace rt
