#pragma once

#include <cstdint>
#include <optional>

#include "field/actors/character_flags.h"

namespace seirinki {
struct GameLib;

// Decides which presses count on the map. Some presses come before the party can react. They are
// stored, and count as soon as the party can react. Others come too late: after reading, choosing
// or closing something, a player easily presses once too often, and that press is ignored. The
// times for both cases are at the top of press_buffer.cpp.

// Presses that come too early

/// Stores a click that comes during a step or a similar movement, however short the click is. It
/// counts at the end of the step.
void buffer_click(GameLib& app);
/// Like `buffer_click`, but stores presses of the field's buttons, also during a hop.
void buffer_buttons(GameLib& app);
/// Like `buffer_click`, but stores a press of the key that switches between running and walking,
/// and only during a step. Right after a scene, that press may still have been meant to skip the
/// scene's text.
void buffer_pace_key(GameLib& app);
/// Returns which keys for the menu bar, the mini map and the world map are pressed now. The result
/// has the format of `joyTrg`, which doesn't contain these keys itself.
std::int64_t bar_and_map_keys(const GameLib& app);
/// Stores clicks on the map and presses of the field's buttons while the map is still fading in.
/// They count as soon as the fade is over.
void buffer_early_input(GameLib& app);
/// Makes the stored button presses count. Call when the party can react.
void apply_buffered_buttons(GameLib& app);
/// Returns the stored position of a click on the map that came before the party could react, or no
/// value.
std::optional<PixelPosition> buffered_click(const GameLib& app);
/// Returns the position on the map that is clicked in this frame, or else the stored one.
std::optional<PixelPosition> current_click(const GameLib& app);
/// Stores a press of the confirm key during a step, so that the party speaks to the character ahead
/// when the step ends, unless the key was meant for something else.
void buffer_confirm_key(GameLib& app);

// Presses that come once too often

/// Ignores taps in the same place as the last one for a second. Call when the finger has pressed
/// something above the map: further taps there are still meant for it, even if it has already
/// disappeared.
void ignore_taps_after_reading(GameLib& app);
/// Ignores further taps in the same place when the party goes through a door, because they aren't
/// meant for the map behind it.
void ignore_taps_after_warp(GameLib& app);
/// Ignores further taps in the same place when the party enters a place from the world map. If the
/// player is still holding the button down, taps are ignored for longer, because the player only
/// releases it on seeing the new place. On the way out, a button that is held down keeps the party
/// walking.
void ignore_taps_on_entry(GameLib& app);
/// Accepts taps again if the finger is on another part of the map. There, a tap is meant for the
/// ground, even right after reading.
void accept_taps_elsewhere(GameLib& app);
/// Whether taps are ignored now: right after the player has read a page, or after a key has ended a
/// walk.
bool ignores_taps(const GameLib& app);
/// Ignores the confirm key for a moment. A player who has finished reading may press it once more,
/// without wanting to speak to a character.
void ignore_confirm_key(GameLib& app);

}  // namespace seirinki
