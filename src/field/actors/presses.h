#pragma once

#include <cstdint>
#include <optional>

#include "field/actors/bodies.h"

namespace seirinki {
struct GameLib;

// Which presses count on the map. Who is quick presses before the party can hear it: that is kept,
// and counts as soon as it can. And who has just read, chosen or closed something easily presses
// once too often: that means nothing here. For how long either holds stands at the head of
// presses.cpp.

// Too early

/// While a step or something else is under way, a click, however short, counts at its end.
void keep_click(GameLib& app);
/// So do the field's buttons, also within a hop.
void keep_buttons(GameLib& app);
/// And within a step the key that runs and walks: behind a scene it may still mean to skip words.
void keep_pace_key(GameLib& app);
/// The keys for the field's bar and for both maps, which `joyTrg` lacks.
std::int64_t bar_and_map_keys(const GameLib& app);
/// While the map still comes into sight: what is clicked on it and the field's buttons count as
/// soon as that is over.
void hear_early(GameLib& app);
/// The party is free: what was kept of the buttons is pressed now.
void press_kept_buttons(GameLib& app);
/// What was clicked while it wasn't.
std::optional<Dot> kept_click(const GameLib& app);
/// The same, or where the map was clicked in this very frame.
std::optional<Dot> clicked_now(const GameLib& app);
/// Who confirms while a step is still under way speaks at its end, unless that key was meant for
/// something else.
void note_confirm_key(GameLib& app);

// Once too often

/// The finger has pressed something above the map. Whoever taps on in that place means it for
/// another second, also when it is gone.
void refuse_reading_taps(GameLib& app);
/// The party goes through a door. Whoever clicks on and on there means nothing beyond it.
void refuse_taps_on_way_out(GameLib& app);
/// It enters a place of the world. Whoever holds a button on that lets go once they see that they
/// are in; who leaves it with the button down goes on.
void refuse_taps_on_way_in(GameLib& app);
/// A finger is on the map: elsewhere it means the ground, also right after reading.
void hear_click_elsewhere(GameLib& app);
/// Right after a page was read, or a key has ended a way, no tap counts.
bool refuses_taps(const GameLib& app);
/// Who has read to the end may press the confirm key once more: it speaks to nobody.
void let_press_on(GameLib& app);

}  // namespace seirinki
