#pragma once

namespace seirinki {
struct GameLib;

/// One frame of everybody on the map, in the order in which they may disturb each other. While an
/// event or a menu holds the field, the party takes no orders but finishes its step.
void run_characters(GameLib& app, bool party_is_free);

}  // namespace seirinki
