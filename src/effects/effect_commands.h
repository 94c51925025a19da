#pragma once

namespace seirinki {

/// Registers this game's additional commands for `.effect` files, which are listed in
/// docs/effects.md. Further calls do nothing.
void add_effect_commands();

}  // namespace seirinki
