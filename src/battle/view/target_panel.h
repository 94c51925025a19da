#pragma once

namespace seirinki {
struct GameLib;

/// Whether the player is choosing a target now.
bool chooses_target(const GameLib& app);
/// Marks in `selAreaPtnID` which areas the command covers from the cursor: 0 the cursor's, 1 the
/// others, -1 not covered.
void mark_range(GameLib& app);

/// Draws frames around the battlers that the command would reach, or around the enemy that the
/// caption describes.
void frame_targets(GameLib& app);
/// Draws, while a target is being chosen, a plan of the side that is aimed at, with the cursor and
/// all cells that the action would reach. The cells can be tapped.
void draw_target_panel(GameLib& app);
/// Lets the player tap an enemy from the command menu, to read what its icons mean.
void register_enemies_to_look_at(GameLib& app);

/// The left edge (x) of the row of the party's panels.
int panels_left(const GameLib& app);

}  // namespace seirinki
