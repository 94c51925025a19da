#pragma once

#include <cstdint>
#include <optional>

#include "field/actors/bodies.h"

namespace seirinki {
struct GameLib;

// Decides which presses count on the map. Some presses come before the party can react: they are
// kept, and count as soon as it can. Others come too late: after reading, choosing or closing
// something a player easily presses once too often, and that press is ignored. The times for both
// stand at the head of presses.cpp.

// Too early

/// Keeps a click that comes during a step or the like, however short it is; it counts at the end of
/// the step.
void keep_click(GameLib& app);
/// Does the same with presses of the field's buttons, also during a hop.
void keep_buttons(GameLib& app);
/// Does the same with the key that switches between running and walking, but only during a step:
/// right after a scene, that press may still have been meant to skip its text.
void keep_pace_key(GameLib& app);
/// The keys for the field's bar and for both maps that are pressed now, as bits of `joyTrg`, which
/// lacks them.
std::int64_t bar_and_map_keys(const GameLib& app);
/// Keeps clicks on the map and presses of the field's buttons while the map is still fading in;
/// they count as soon as that is over.
void hear_early(GameLib& app);
/// Lets the kept presses of buttons count, now that the party is free.
void press_kept_buttons(GameLib& app);
/// The place on the map that was clicked while the party wasn't free.
std::optional<Dot> kept_click(const GameLib& app);
/// The place on the map that is clicked in this very frame, or else the kept one.
std::optional<Dot> clicked_now(const GameLib& app);
/// Keeps a press of the confirm key during a step, so that the party speaks to somebody at its end,
/// unless that key was meant for something else.
void note_confirm_key(GameLib& app);

// Once too often

/// Ignores taps in the place of the last one for a second. Call it when the finger has pressed
/// something above the map: further taps there are still meant for that, even if it is already
/// gone.
void refuse_reading_taps(GameLib& app);
/// Ignores further taps in the same place when the party goes through a door: they aren't meant for
/// the map behind it.
void refuse_taps_on_way_out(GameLib& app);
/// The same when the party enters a place from the world map. If the button is still held down,
/// taps are ignored for longer: the player only releases it on seeing the new place. On the way
/// out, a button that is held down keeps the party walking.
void refuse_taps_on_way_in(GameLib& app);
/// Accepts taps again when the finger is on another part of the map: there it means the ground,
/// even right after reading.
void hear_click_elsewhere(GameLib& app);
/// Whether taps are ignored now: right after a page was read, or after a key has ended a way.
bool refuses_taps(const GameLib& app);
/// Ignores the confirm key for a moment: a player who has read to the end may press it once more,
/// which isn't meant to speak to anybody.
void let_press_on(GameLib& app);

}  // namespace seirinki
