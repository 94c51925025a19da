#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// The frame's key step: fingers on keys, and what back and menu had to say, become `joy` (held),
/// `joyNowTrg` (went down), `joyTrg` (chosen: a tap that ended on its key) and their companions.
void key_ctrl(GameLib& app);

/// Empties all masks and forgets fingers and keys.
void clearKeyData(GameLib& app);

/// Whether the directions of this frame only repeat what is held.
bool only_held(const GameLib& app);
/// A step through a list of `count`. A new press goes on at the other end; a held key stops there,
/// and moves only once between two. Else who holds it a moment too long would be back where they
/// were.
int next_place(int now, int step, int count, bool held);

/// Whether a key is held and should look pressed.
bool IsKeyOshikomi(const GameLib& app, int key);

/// Names the left (0) or right (1) soft key. With a name that means back, the back key presses it.
void _setSoftLabel(GameLib& app, int side, std::string_view text, int table_index);

/// From `sizeMin` to `sizeMax` and back in `ampTime` seconds, starting in the middle. The time is
/// the engine's swaying clock unless `cntTime` gives another.
float getAmplitude(const GameLib& app, float sizeMin, float sizeMax, float ampTime,
                   float cntTime = -1);

}  // namespace seirinki
