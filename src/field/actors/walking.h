#pragma once

#include <cstdint>

namespace seirinki {
struct GameLib;
struct Dot;

// From keys to steps: which way, how fast, and on which dots.

/// The direction of this frame's keys, -1 for none. `pressed` are the direction keys that went
/// down; a key that is held longer only counts as part of a diagonal.
int walking_direction(GameLib& app, std::int64_t pressed);

/// Ends a walk that goes on by itself, after its key was let go. True if it was one: it leads up to
/// a brink or a block, and only who still presses goes on there.
bool end_keeping_on(GameLib& app);

/// Dots a frame.
int chr_mov_spd_get(GameLib& app);

/// On firm ground, with nothing in the way.
bool may_stand(GameLib& app, int num, Dot at);

/// Moves somebody back onto the grid of their speed. Where there is no room on it, they take this
/// step at their pace before.
void ply_pos_correct(GameLib& app, int num, int speed);

// On slippery ground and at counters, a push goes on for a while by itself: a key of its own that
// is held for some frames, one at a time.
enum class KeyQueue { push, shorten, clear };
void spc_key_set(GameLib& app, std::int64_t key, int frames, KeyQueue what);
void spc_key_init(GameLib& app);

/// The facing with which somebody looks at another, -1 for who never turns.
int talk_dir_chk(const GameLib& app, int num, int other);

}  // namespace seirinki
