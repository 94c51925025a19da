#pragma once

namespace seirinki {
struct GameLib;

/// Whether the player aims at somebody now.
bool chooses_target(const GameLib& app);
/// Writes what the range covers from the cursor to `selAreaPtnID`: 0 the cursor, 1 the rest.
void mark_range(GameLib& app);

/// Frames whoever the command would reach, or the enemy that the caption tells about.
void frame_targets(GameLib& app);
/// While a target is chosen: a plan of the side that is aimed at, with the cursor and everything
/// that the action would reach. Its cells can be touched.
void draw_target_panel(GameLib& app);
/// From the menu of commands a finger touches an enemy to read what its signs mean.
void register_enemies_to_look_at(GameLib& app);

/// Where the row of the party's panels begins.
int panels_left(const GameLib& app);

}  // namespace seirinki
