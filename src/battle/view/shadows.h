#pragma once

#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Everybody in a battle has a shadow on the ground: a round one or, with the highest quality, that
// of their own figure, which moves as they do.

/// Whether figures cast shadows of their own.
bool IsRealShadowDraw(const GameLib& app);
/// Whether this battle shows any.
bool has_shadows(const GameLib& app);

/// What a shadow follows, and how.
struct ShadowLook {
    int slot;               ///< the model's place
    int shadow_slot;        ///< the shadow's own
    std::string_view bone;  ///< the part of the model that it lies under
    Vec2 offset{0};         ///< along the ground: x and z
    Vec2 size{1};
    std::string model = {};  ///< its file, if it can cast a shadow of its own
};
/// Lays a shadow under a model.
void add_shadow(GameLib& app, const ShadowLook& look);
/// Changes what only tables know. Without a shadow it does nothing.
void change_shadow(GameLib& app, int shadow_slot, const Vec2& offset, const Vec2& size);

}  // namespace seirinki
