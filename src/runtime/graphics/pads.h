#pragma once

#include <SDL.h>

#include <vector>

#include "runtime/devices.h"

namespace rt {

/// All pads that are plugged in. Whichever is used plays, so that the game sees one: a handheld
/// lists its own first, and the one in the hand second.
class Pads {
  public:
    /// Before the library ends, which closes them itself.
    void close();
    /// Adds what an event means, if it is a pad's. True when somebody has used one.
    bool take(const SDL_Event& event, std::vector<DeviceEvent>& told);

  private:
    struct Pad {
        SDL_GameController* device;
        Vec2 stick{0};
    };

    void plug(int index, std::vector<DeviceEvent>& told);
    void unplug(SDL_JoystickID which, std::vector<DeviceEvent>& told);
    /// The stick that is pushed furthest.
    Vec2 move_stick(const SDL_ControllerAxisEvent& event);

    std::vector<Pad> pads_;
};

}  // namespace rt
