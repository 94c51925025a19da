#pragma once

#include "state/save_map.h"

namespace seirinki {

/// How richly the player wants things drawn; the option's values.
enum class PictureQuality { low, standard, high };

inline PictureQuality picture_quality(const GameLib& app) {
    return static_cast<PictureQuality>(get(app, place::option_quality));
}

}  // namespace seirinki
