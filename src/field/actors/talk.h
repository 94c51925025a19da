#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

/// What to look for ahead of a character.
enum class TalkTo {
    things,    ///< events that lie on the ground, warps too
    vehicles,  ///< the same and the ship, without warps
    next,      ///< any character one step ahead, on the same level
};
/// The character ahead of `num` if that stands at (x, y), or -1.
int talk_chk(GameLib& app, int num, int x, int y, int facing, TalkTo whom);

/// The part of a character that is nearest to `from`, one cell large. Wells and beds are larger
/// than a cell.
Dot nearest_part(const GameLib& app, int other, Dot from);

/// How far a character is from hearing a player who stands at a place and looks in a direction: 0
/// right in front of the player, more from the side, from half a cell away or across a counter, -1
/// if it can't hear.
int hearing_distance(GameLib& app, Dot at, int facing, int other);
/// The character that answers when the player speaks, or -1.
int listener(GameLib& app);
/// A character beside the party, and only half ahead of it, or -1. It answers when no other one
/// does.
int listener_aside(GameLib& app);

/// The rank of the special land ahead: water, a counter or a marked spot, or -1. Water counts only
/// near its middle, a counter only if the whole body stands in front of it.
int land_ahead(GameLib& app, int num, int x, int y, int facing);

/// Runs a floor plate: starts its event when it is pressed and when it is released.
void switch_on_chr_chk(GameLib& app, int num);

}  // namespace seirinki
