#pragma once

#include <cstdint>
#include <optional>

namespace seirinki {
struct GameLib;

/// Sets the size of the virtual screen for a window of `width` by `height` pixels: always 640
/// lines, and at least 1136 columns.
void set_screen_size(GameLib& app, int width, int height);

/// Initialises the engine state, and the options in the system record.
void appCanvas(GameLib& app, std::optional<std::uint32_t> seed);

}  // namespace seirinki
