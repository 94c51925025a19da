#pragma once

namespace seirinki {

/// Makes the shaders of this room known to all materials. Calling it again does nothing.
void add_effect_shaders();

}  // namespace seirinki
