#pragma once

namespace seirinki {
struct GameLib;

// How a battle ends.

/// After an action: whether the battle is won or lost now. It also holds while a victory still
/// waits for the last enemies to go.
bool decide_outcome(GameLib& app);

/// A frame of the party's joy (phase `won`), and of its defeat (phase `lost`).
void celebrate(GameLib& app);
void mourn(GameLib& app);

/// The battle is over; the screen darkens unless a result is shown.
void end_battle(GameLib& app);
/// A frame of the result (phase `result`).
void show_result(GameLib& app);
/// Leads back to the field, or to the next battle of a chain.
void leave_battle(GameLib& app);

}  // namespace seirinki
