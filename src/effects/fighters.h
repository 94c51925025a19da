#pragma once

#include <optional>

#include "state/types.h"

namespace rt {
class Renderer;
}

namespace seirinki {
struct GameLib;
class ShownEffect;

// Places of a battle's fighters for effects, in scene units.

/// The middle of a battler's body where it is now; none without a place.
std::optional<Vec3> middle_of(const GameLib& app, int battler);
/// The place of a battler's feet: the current one, or the usual one.
enum class Feet { now, at_home };
std::optional<Vec3> feet_of(const GameLib& app, int battler, Feet when = Feet::now);

/// Sets when a part of an effect is drawn among the fighters: in front of the effect's target or,
/// with an `order` below 0, behind it.
void paint_effect(const ShownEffect& effect, rt::Renderer& part, int order);

}  // namespace seirinki
