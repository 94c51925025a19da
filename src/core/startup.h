#pragma once

#include <cstdint>
#include <optional>

namespace seirinki {
struct GameLib;

/// Fixes the virtual screen for a picture of this size: 640 lines, and 1136 columns or more.
void set_screen_size(GameLib& app, int width, int height);

/// Gives the engine its start values and the system record its first options.
void appCanvas(GameLib& app, std::optional<std::uint32_t> seed);

}  // namespace seirinki
