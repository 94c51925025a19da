#pragma once

namespace seirinki {
struct GameLib;

// Victory, defeat, and the end of a battle.

/// Whether the battle is won or lost after this action. If so, starts the victory or defeat. Also
/// true if the counters of the enemies were wrong. They are correct in the next frame, in which
/// this has to be called again.
bool start_outcome_if_decided(GameLib& app);

/// Run one frame of the party's victory (phase `victory`), and of its defeat (phase `defeat`).
void run_victory(GameLib& app);
void run_defeat(GameLib& app);

/// Ends the battle: shows its result, or fades to black if there is none to show.
void end_battle(GameLib& app);
/// Runs one frame of the result screen (phase `result`).
void run_result(GameLib& app);
/// Returns to the field, or continues with the next battle of a chain.
void leave_battle(GameLib& app);

}  // namespace seirinki
