#pragma once

#include <string_view>

namespace seirinki {
struct GameLib;

/// Computes this frame's key masks from the touched keys and from the back and menu keys: `joy`
/// (held), `joyNowTrg` (just pressed), `joyTrg` (tapped: the finger was lifted on the key) and the
/// masks derived from them.
void key_ctrl(GameLib& app);

/// Clears all masks and forgets all fingers and keys.
void clearKeyData(GameLib& app);

/// Whether the directions in `joyCnt` are only repeats of held keys, not new presses.
bool is_only_repeat(const GameLib& app);
/// Returns the item reached by a step from item `current` in a list of `count` items. At either
/// end, a new press wraps around, while a held key stays. In a list of two items only a new press
/// moves the cursor, because a key held slightly too long would move it back to the first item.
int next_index(int current, int step, int count, bool is_repeat);

/// Whether a key is held and should be drawn as pressed.
bool IsKeyOshikomi(const GameLib& app, int key);

/// Labels of the soft keys, as indices in `GDAT::sftKeyTbl`. `sftKeyChg` requests the label of the
/// left soft key, `sftKeyChg2` that of the right one.
namespace soft_key_label {
enum : int { none = 0, menu = 1, back = 2, cancel = 3, map = 4, history = 12 };
}
/// Sets the label of the left (0) or right (1) soft key; `table_index` is the index of the label in
/// `GDAT::sftKeyTbl`. If the label means "back", the back key also presses this soft key.
void _setSoftLabel(GameLib& app, int side, std::string_view text, int table_index);

/// Returns a value that oscillates between `sizeMin` and `sizeMax` with a period of `ampTime`
/// seconds, starting in the middle. `cntTime` is the current time in seconds; if it is negative,
/// `timeAmplitude` is used instead.
float getAmplitude(const GameLib& app, float sizeMin, float sizeMax, float ampTime,
                   float cntTime = -1);

}  // namespace seirinki
