#pragma once

namespace seirinki {

/// Teaches the runtime's `.effect` files what effects do in this game; docs/effects.md lists the
/// words. Calling it again does nothing.
void add_effect_words();

}  // namespace seirinki
