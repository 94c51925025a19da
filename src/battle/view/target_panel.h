#pragma once

namespace seirinki {
struct GameLib;

/// Whether the player is choosing a target now.
bool is_choosing_target(const GameLib& app);
/// Whether the command covers an area from the cursor (`selAreaPtnID`).
namespace area_coverage {
enum : int { none = -1, cursor = 0, covered = 1 };
}
/// Sets in `selAreaPtnID` which areas the command covers from the cursor.
void update_target_range(GameLib& app);

/// Draws frames around the battlers that the command would reach, or around the enemy that the
/// caption describes.
void draw_target_frames(GameLib& app);
/// While a target is being chosen, draws a grid of the targeted side, with the cursor and all cells
/// that the action would reach. The cells can be tapped.
void draw_target_panel(GameLib& app);
/// Lets the player tap an enemy while the command menu is open, to read what the enemy's icons
/// mean.
void make_inspected_enemies_tappable(GameLib& app);

/// Returns the left edge (x) of the row of the party's panels.
int party_panels_left(const GameLib& app);

}  // namespace seirinki
