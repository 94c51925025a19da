#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {

// Each person and object on a map has one of 229 slots. Slot 0 is the party, 1 the ship and 2 the
// airship on the world map. Treasure boxes come after the characters of the script.

/// Resets the field for a new visit to a map: no characters, nothing in progress, no open menu.
/// Also called when a save is loaded (state/map_visit.h).
void gctrl_gchr_init(GameLib& app);
void gctrl_game_init(GameLib& app);

/// Returns a character to the position and the facing with which it was created.
void gchr_Reset(GameLib& app, int num);

/// Value of `chr_make_pos_typ` after a warp. The player's character then appears at the warp's
/// destination.
inline constexpr int kAppearsAtWarp = 1;
/// Places the player's character at its current position or, after a warp, at the warp's
/// destination. `num` is its slot, which is always 0 at present.
void gctrl_play_make(GameLib& app, int num);

/// Moves a character to a position at once. The position also becomes the character's target, so
/// that the character stays there.
void set_character_position(GameLib& app, int num, int x, int y);
/// Like `set_character_position`, but `gchr_Reset` also returns the character to this position from
/// now on.
void set_position_and_home(GameLib& app, int num, int x, int y);
void set_facing(GameLib& app, int num, int facing);

// The player's position is also stored exactly, in 1/65536 pixels, so that the player can walk at
// any speed. Call these functions after changing a character's position or facing: they copy it to
// the exact position and to the facing stored with it.
void gctrl_play_pos_set(GameLib& app, int num);
void gctrl_play_muki_set(GameLib& app, int num);

/// Whether the player's body is shorter by the length of a step, so that it fits through gaps more
/// easily. This is the case on foot, except on the world map, while the player steers freely
/// instead of following a route.
bool isPlayerHoseiY(const GameLib& app, int num);
void ResetAtrSizePlayer(GameLib& app);

/// Most characters are drawn this many pixels above their position.
inline constexpr int DispHoseiY = 10;
bool isDispHoseiY(const GameLib& app, int num);

/// Returns the cell size, in pixels, of the grid on which the player walks to a tapped place.
int route_cell_size(const GameLib& app);

}  // namespace seirinki
