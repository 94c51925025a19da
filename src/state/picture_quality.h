#pragma once

#include "state/save_map.h"

namespace seirinki {

/// The graphics quality that the player has chosen, with the values of the option.
enum class PictureQuality { low, standard, high };

inline PictureQuality picture_quality(const GameLib& app) {
    return static_cast<PictureQuality>(get(app, place::option_quality));
}

}  // namespace seirinki
