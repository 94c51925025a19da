#pragma once

namespace seirinki {

/// Adds the commands for this game's effects to the runtime's `.effect` files; docs/effects.md
/// lists them. Calling it again does nothing.
void add_effect_words();

}  // namespace seirinki
