#pragma once

namespace seirinki {

/// Registers the shaders of src/effects, so that materials can use them. Further calls do nothing.
void add_effect_shaders();

}  // namespace seirinki
