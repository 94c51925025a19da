#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// How enemies arrive in a running battle. Each is shown anew first, in its own size.

/// From a place on the ground to its own.
void arrive_from(GameLib& app, int battler, const Vec3& place);
/// From outside the picture, on the right.
void arrive_from_outside(GameLib& app, int battler);
/// Grows from the ground after some frames.
void rise(GameLib& app, int battler, int wait);

}  // namespace seirinki
