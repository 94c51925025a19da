#pragma once

#include <cstdint>
#include <optional>

namespace seirinki {
struct GameLib;

/// Sets the size of the virtual screen to fit a picture of `width` by `height` pixels: always 640
/// lines, and 1136 columns or more.
void set_screen_size(GameLib& app, int width, int height);

/// Gives the engine its start values and the system record its first options.
void appCanvas(GameLib& app, std::optional<std::uint32_t> seed);

}  // namespace seirinki
