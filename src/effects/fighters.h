#pragma once

#include <optional>

#include "state/types.h"

namespace rt {
class Renderer;
}

namespace seirinki {
struct GameLib;
class ShownEffect;

// Where effects find the fighters of a battle, in scene units.

/// The middle of a battler's body where it is now; none without a place.
std::optional<Vec3> middle_of(const GameLib& app, int battler);
/// Its feet, where they are now or where it belongs.
enum class Feet { now, at_home };
std::optional<Vec3> feet_of(const GameLib& app, int battler, Feet when = Feet::now);

/// Gives a part of an effect its place among the fighters' pictures: before the one whom it
/// concerns, or behind with an `order` below 0.
void paint_effect(const ShownEffect& effect, rt::Renderer& part, int order);

}  // namespace seirinki
