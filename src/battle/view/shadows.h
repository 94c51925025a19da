#pragma once

#include <string>
#include <string_view>

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Every battler has a shadow on the ground. It is round or, at the highest graphics quality, has
// the shape of the battler's figure and moves with it.

/// Whether shadows have the shapes of the battlers' figures.
bool IsRealShadowDraw(const GameLib& app);
/// Whether this battle shows shadows at all.
bool has_shadows(const GameLib& app);

/// The model that a shadow follows, and the shadow's appearance.
struct ShadowSettings {
    int slot;               ///< place of the battler's model
    int shadow_slot;        ///< place of the shadow's model
    std::string_view bone;  ///< the part of the model above the shadow
    Vec2 offset{0};         ///< offset along the ground: x and z
    Vec2 size{1};
    std::string model = {};  ///< file of the model, if the shadow can have the model's shape
};
/// Adds a shadow below a model.
void add_shadow(GameLib& app, const ShadowSettings& settings);
/// Changes the position and size of a round shadow. Does nothing if there is none.
void change_shadow(GameLib& app, int shadow_slot, const Vec2& offset, const Vec2& size);

}  // namespace seirinki
