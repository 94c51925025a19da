#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
struct Dot;

// Turns the player's keys into steps: in which direction, how fast, and on which grid.

/// The facing for this frame's direction keys, -1 for none. `pressed` holds the keys that have just
/// gone down. While the same keys are held the facing stays; when they change, an older key only
/// counts as part of a diagonal.
int walking_direction(GameLib& app, std::int64_t pressed);

/// Ends a walk that goes on by itself after its key was released; true if there was one. Such a
/// walk stops at the edge of a hole or at a block. Only a key that is still held goes further
/// there.
bool end_keeping_on(GameLib& app);

/// The player's speed in dots per frame.
int chr_mov_spd_get(GameLib& app);

/// Whether a character can stand at a place: on firm ground, with nothing in the way.
bool may_stand(GameLib& app, int num, Dot at);

/// Moves a character back onto the grid that its speed requires. If there is no room on that grid,
/// the character makes this step at its previous pace.
void ply_pos_correct(GameLib& app, int num, int speed);

// On slippery ground and at counters, a push of the direction keys stays stored for some frames and
// changes the player's speed meanwhile. Only one push is stored at a time.
enum class KeyQueue { push, shorten, clear };
void spc_key_set(GameLib& app, std::int64_t key, int frames, KeyQueue what);
void spc_key_init(GameLib& app);

/// The facing in which a character looks at `other`, -1 if it never turns.
int talk_dir_chk(const GameLib& app, int num, int other);

}  // namespace seirinki
