#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
struct PixelPosition;

// Converts the player's keys to steps: in which direction, how fast, and on which grid.

/// Returns the facing for this frame's direction keys, or -1 if there is none. `pressed` holds the
/// keys that were just pressed. While the same keys are held, the facing stays the same. A newly
/// pressed key replaces the one that was already held, unless the two make a diagonal.
int walking_direction(GameLib& app, std::int64_t pressed);

/// Ends a walk that continues automatically after its key was released. Returns true if there was
/// one. Such a walk stops at a ledge, at the edge of a hole or at a block; the player has to hold a
/// key to go further.
bool stop_automatic_walk(GameLib& app);

/// Returns the player's speed in pixels per frame.
int chr_mov_spd_get(GameLib& app);

/// Whether a character can stand at a position: on firm ground, with nothing in the way.
bool can_stand(GameLib& app, int num, PixelPosition position);

/// Moves a character back onto the grid that its speed requires. If there is no room on that grid,
/// the character makes this step at its previous speed.
void ply_pos_correct(GameLib& app, int num, int speed);

// On slippery ground, a press of the direction keys stays stored for some frames and changes the
// player's speed during that time. Only one press is stored at a time.

/// Stores a press. A press in the stored direction extends the stored one.
void spc_key_set(GameLib& app, std::int64_t key, int frames);
/// Lets the stored press expire in the next frame.
void shorten_slide_press(GameLib& app);
/// Removes the stored press.
void spc_key_init(GameLib& app);

/// Returns the facing in which a character looks at `other`, or -1 if it never turns.
int talk_dir_chk(const GameLib& app, int num, int other);

}  // namespace seirinki
