#pragma once

#include "field/actors/character_flags.h"

namespace seirinki {

/// What to look for in front of a character.
enum class TalkTarget {
    ground_events,  ///< events on the ground, including warps
    vehicles,       ///< events on the ground and the ship, without warps
    characters,     ///< any character one step ahead, on the same level
};
/// Returns the character in front of `num` if `num` stands at (x, y), or -1.
int talk_chk(GameLib& app, int num, int x, int y, int facing, TalkTarget target);

/// Returns the part of a character that is closest to `from`, one cell large. Some characters, such
/// as wells and beds, are larger than a cell.
PixelPosition nearest_cell_of(const GameLib& app, int target, PixelPosition from);

/// Returns how far a character is from a player who stands at a position and wants to speak in a
/// direction: 0 = directly in front of the player; more if it is to the side, half a cell away or
/// across a counter; -1 = out of reach.
int talking_distance(GameLib& app, PixelPosition position, int facing, int other);
/// Whether anything happens when the player speaks to a character.
bool has_response(GameLib& app, int character);
/// Returns the character that responds when the player speaks, or -1.
int find_listener(GameLib& app);
/// Returns a character that is beside the party and only half ahead of it, or -1. It responds if no
/// other character does.
int find_listener_beside(GameLib& app);

/// Returns the terrain ahead if it is water, a hole, slippery ground or
/// `kOrdinaryGround`, otherwise -1. Water and holes only count if the character's feet are within
/// half a cell of the middle of their cell. Slippery ground only counts if enough corners of the
/// body are on it: all four if `facing` is left or right, otherwise two.
int terrain_ahead(GameLib& app, int num, int x, int y, int facing);

/// Runs a floor plate: starts its event when something steps onto it and when the plate is
/// released.
void switch_on_chr_chk(GameLib& app, int num);

}  // namespace seirinki
