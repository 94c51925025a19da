#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// How enemies arrive in a running battle. Each is shown anew first, in its own size.

/// From where another battler stands, or from outside the picture (-1), behind its own side.
void arrive(GameLib& app, int battler, int from, int frames);
/// Grows from the ground after some frames.
void rise(GameLib& app, BattlerNo battler, int wait);

/// Shows a companion, `height` dots high, who comes out of nowhere.
void arrive_as_companion(GameLib& app, int battler, int kind, int height);
/// A fallen companion fades and leaves its place.
void leave_as_companion(GameLib& app, int battler);

}  // namespace seirinki
