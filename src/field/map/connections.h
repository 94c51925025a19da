#pragma once

namespace seirinki {
struct gameSystem;

/// Events, those who walk and the map each know only what they ask of the others. Here they get it.
/// Once, at start-up.
void connect_field(gameSystem& sys);

}  // namespace seirinki
