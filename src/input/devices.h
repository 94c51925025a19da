#pragma once

#include "runtime/devices.h"

namespace seirinki {
struct GameLib;

/// The devices as the game polls them: the same answers whichever is plugged in.
namespace GKEY {

/// Forgets every finger, as after a pause. Those on the screen mean nothing until they lift.
void init(GameLib& app);

/// Reads the fingers of this frame. Each is reported as begun once and as ended once, also when it
/// was shorter than a frame or when its end got lost. The left mouse button is a finger too.
void InputControl(GameLib& app);

bool GetKey(const GameLib& app, rt::Key key);
bool GetKeyDown(const GameLib& app, rt::Key key);
bool GetKeyUp(const GameLib& app, rt::Key key);  ///< nobody calls it yet

bool CheckGamePad(const GameLib& app, rt::PadButton button);
bool CheckGamePadDown(const GameLib& app, rt::PadButton button);
bool CheckGamePadUp(const GameLib& app, rt::PadButton button);  ///< nobody calls it yet

}  // namespace GKEY
}  // namespace seirinki
