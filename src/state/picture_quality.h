#pragma once

#include "state/save_layout.h"

namespace seirinki {

/// The graphics quality selected by the player. The values are those of `saved::option_quality`.
enum class GraphicsQuality { low, standard, high };

inline GraphicsQuality graphics_quality(const GameLib& app) {
    return static_cast<GraphicsQuality>(get(app, saved::option_quality));
}

}  // namespace seirinki
