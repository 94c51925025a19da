#pragma once

#include "field/actors/bodies.h"

namespace seirinki {

/// Whom or what to look for ahead of somebody.
enum class TalkTo {
    things,    ///< events that lie on the ground, warps too
    vehicles,  ///< the same and the ship, without warps
    next,      ///< anybody one step ahead, on the same level
};
/// Who is ahead of `num` at a place: a character, or -1.
int talk_chk(GameLib& app, int num, int x, int y, int facing, TalkTo whom);

/// Wells and beds are larger than a cell: the part of them that is next to one.
Dot nearest_part(const GameLib& app, int other, Dot from);

/// How well somebody hears a player who stands at a place and looks that way: 0 from right before
/// them, more from the side, from half a cell away or across a counter, -1 not at all.
int hearing_distance(GameLib& app, Dot at, int facing, int other);
/// Whoever answers when the player speaks, or -1.
int listener(GameLib& app);
/// Who stands beside the party and only half ahead of it: they answer when nobody else does.
int listener_aside(GameLib& app);

/// What the land ahead is: the rank of water, a counter or a marked spot, or -1. Water is in reach
/// only near its middle, a counter only with the whole body before it.
int land_ahead(GameLib& app, int num, int x, int y, int facing);

/// A floor switch: it says when nobody and when somebody stands on it.
void switch_on_chr_chk(GameLib& app, int num);

}  // namespace seirinki
