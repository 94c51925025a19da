#pragma once

#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Every battler has a shadow on the ground: a round one or, at the highest picture quality, one in
// the shape of its figure, which moves as the figure does.

/// Whether shadows have the shapes of the figures.
bool IsRealShadowDraw(const GameLib& app);
/// Whether this battle shows shadows at all.
bool has_shadows(const GameLib& app);

/// What a shadow follows, and how.
struct ShadowLook {
    int slot;               ///< place of the battler's model
    int shadow_slot;        ///< place of the shadow's model
    std::string_view bone;  ///< the part of the model that it lies under
    Vec2 offset{0};         ///< along the ground: x and z
    Vec2 size{1};
    std::string model = {};  ///< file of the model, if its shadow can have its shape
};
/// Lays a shadow under a model.
void add_shadow(GameLib& app, const ShadowLook& look);
/// Changes where a round shadow lies and how large it is. Does nothing if there is none.
void change_shadow(GameLib& app, int shadow_slot, const Vec2& offset, const Vec2& size);

}  // namespace seirinki
