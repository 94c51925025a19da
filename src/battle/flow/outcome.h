#pragma once

namespace seirinki {
struct GameLib;

// How a battle ends.

/// Whether the battle is won or lost after this action; if so, starts the victory or defeat. Also
/// true while a victory still waits for the last enemies to go.
bool decide_outcome(GameLib& app);

/// Run one frame of the party's victory (phase `won`), and of its defeat (phase `lost`).
void celebrate(GameLib& app);
void mourn(GameLib& app);

/// Ends the battle: shows its result, or darkens the screen if there is none to show.
void end_battle(GameLib& app);
/// Runs one frame of the result (phase `result`).
void show_result(GameLib& app);
/// Leads back to the field, or to the next battle of a chain.
void leave_battle(GameLib& app);

}  // namespace seirinki
