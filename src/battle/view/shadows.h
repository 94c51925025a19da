#pragma once

#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Everybody in a battle has a round shadow on the ground: flat figures cast none of their own.

/// Whether this battle shows them.
bool has_shadows(const GameLib& app);

/// What a shadow follows, and how.
struct ShadowLook {
    int slot;               ///< the model's place
    int shadow_slot;        ///< the shadow's own
    std::string_view bone;  ///< the part of the model that it lies under
    Vec2 offset{0};         ///< along the ground: x and z
    Vec2 size{1};
};
/// Lays a shadow under a model.
void add_shadow(GameLib& app, const ShadowLook& look);
/// Changes what only tables know. Without a shadow it does nothing.
void change_shadow(GameLib& app, int shadow_slot, const Vec2& offset, const Vec2& size);
/// The shadow follows nobody any more.
void release_shadow(GameLib& app, int shadow_slot);

}  // namespace seirinki
