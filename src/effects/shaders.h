#pragma once

namespace seirinki {

/// Makes the shaders of src/effects available to all materials. Calling it again does nothing.
void add_effect_shaders();

}  // namespace seirinki
