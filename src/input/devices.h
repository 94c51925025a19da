#pragma once

#include "runtime/devices.h"

namespace seirinki {
struct GameLib;

/// Polls the input devices. The answers don't depend on which ones are plugged in.
namespace GKEY {

/// Forgets every finger, for example after a pause. Fingers that are on the screen at that moment
/// are ignored until they lift.
void init(GameLib& app);

/// Reads the fingers of this frame. Each is reported once as begun and once as ended, even when it
/// touched for less than a frame or the device never told of its end. The left mouse button is a
/// finger too.
void InputControl(GameLib& app);

bool GetKey(const GameLib& app, rt::Key key);
bool GetKeyDown(const GameLib& app, rt::Key key);
bool GetKeyUp(const GameLib& app, rt::Key key);  ///< nobody calls it yet

bool CheckGamePad(const GameLib& app, rt::PadButton button);
bool CheckGamePadDown(const GameLib& app, rt::PadButton button);
bool CheckGamePadUp(const GameLib& app, rt::PadButton button);  ///< nobody calls it yet

}  // namespace GKEY
}  // namespace seirinki
