/*
 * Rumbles both motors of each connected controller that is already open, at about half strength
 * for a fifth of a second, skipping the others.
 */
#include "platform/device.h"

#include <SDL_gamecontroller.h>

namespace seirinki {

void vibrate(GameLib&) {
    constexpr Uint16 kStrength = 0x8000;
    constexpr Uint32 kMilliseconds = 200;
    for (int i = 0; i < SDL_NumJoysticks(); ++i) {
        SDL_GameController* pad =
            SDL_GameControllerFromInstanceID(SDL_JoystickGetDeviceInstanceID(i));
        if (pad) SDL_GameControllerRumble(pad, kStrength, kStrength, kMilliseconds);
    }
}

}  // namespace seirinki
