#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Computes the key masks of this frame from the fingers on keys and from the back and menu keys:
/// `joy` (held), `joyNowTrg` (went down), `joyTrg` (chosen: a tap that ended on its key) and the
/// masks that follow from them.
void key_ctrl(GameLib& app);

/// Empties all masks and forgets fingers and keys.
void clearKeyData(GameLib& app);

/// Whether the directions in `joyCnt` are only repeats of held keys, not new presses.
bool only_held(const GameLib& app);
/// Returns the item that a step from item `now` leads to in a list of `count`. Beyond either end a
/// new press goes on at the other one, while a held key stays. Between two items only a new press
/// moves: a player who held the key a moment too long would be back at the first.
int next_place(int now, int step, int count, bool held);

/// Whether a key is held and should look pressed.
bool IsKeyOshikomi(const GameLib& app, int key);

/// Sets the label of the left (0) or right (1) soft key; `table_index` is its place in
/// `GDAT::sftKeyTbl`. If the label means "back", the back key presses this soft key.
void _setSoftLabel(GameLib& app, int side, std::string_view text, int table_index);

/// Returns a value that swings from `sizeMin` to `sizeMax` and back in `ampTime` seconds, starting
/// in the middle. `cntTime` is the time in seconds; if negative, `timeAmplitude` is used.
float getAmplitude(const GameLib& app, float sizeMin, float sizeMax, float ampTime,
                   float cntTime = -1);

}  // namespace seirinki
