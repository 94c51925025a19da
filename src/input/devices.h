#pragma once

#include "runtime/devices.h"

namespace seirinki {
struct GameLib;

/// Polls the input devices. Devices that aren't connected report no input.
namespace GKEY {

/// Forgets all touches, for example after a pause. Fingers that are on the screen at that moment
/// are ignored until they are lifted.
void init(GameLib& app);

/// Reads this frame's touches. Each touch is reported once as begun and once as ended, even if it
/// lasted less than a frame or the device never reported its end. The left mouse button counts as a
/// touch.
void InputControl(GameLib& app);

bool GetKey(const GameLib& app, rt::Key key);
bool GetKeyDown(const GameLib& app, rt::Key key);
bool GetKeyUp(const GameLib& app, rt::Key key);  ///< not called yet

bool CheckGamePad(const GameLib& app, rt::PadButton button);
bool CheckGamePadDown(const GameLib& app, rt::PadButton button);
bool CheckGamePadUp(const GameLib& app, rt::PadButton button);  ///< not called yet

}  // namespace GKEY
}  // namespace seirinki
