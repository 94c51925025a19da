#pragma once

namespace seirinki {
struct GameLib;

// Shows the damage that the party takes on the map: the screen turns red, the leader flinches, and
// a number with the lost HP rises. A row at the bottom shows the HP of all members unless all of
// them have full HP.

/// Starts showing damage. `loss` is the HP that the leader has lost to the ground or a fall.
void show_field_damage(GameLib& app, int loss);
/// Returns how far a flinch moves the leader to the side, in pixels; 0 for other characters.
int flinch_offset(const GameLib& app, int character);

/// Draws the damage and the HP over the map. Call once in each frame in which the player controls
/// the party.
void draw_health(GameLib& app);

}  // namespace seirinki
