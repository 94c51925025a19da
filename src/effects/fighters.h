#pragma once

#include <optional>

#include "state/types.h"

namespace rt {
class Renderer;
}

namespace seirinki {
struct GameLib;
class EffectPlayer;

// Positions of the fighters in a battle, in scene units, for placing effects.

/// Returns the current centre of a battler's body, or nothing if the battler has no position.
std::optional<Vec3> battler_centre(const GameLib& app, int battler);
/// Which position of a battler's feet to use: the current one or the default one.
enum class PositionKind { current, home };
std::optional<Vec3> feet_position(const GameLib& app, int battler,
                                  PositionKind kind = PositionKind::current);

/// Sets the drawing order of an effect's part relative to the fighters: in front of the effect's
/// target or, if `order` is negative, behind it.
void set_effect_order(const EffectPlayer& effect, rt::Renderer& part, int order);

}  // namespace seirinki
