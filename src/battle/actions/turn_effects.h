#pragma once

namespace seirinki {
struct GameLib;

/// The steps at the start of a turn (`btlStatusChkPha`).
namespace status_step {
enum : int {
    begin = 0,
    announce_skill = 1,
    skip_states = 2,
    wait_for_effects = 3,
    apply_gains = 5,
    apply_losses = 6,
    count_down_states = 7,
    start_command = 8
};
}

/// Handles the start of a battler's turn: the battler recovers HP and EP, takes poison damage, its
/// states are counted down, and it may be unable to act. Call once per frame until the battle phase
/// changes.
void BtlStatusChk(GameLib& app);

/// Returns the HP that poison takes per turn, or 0 if `poisoner` is -1 (no battler inflicted the
/// poison).
int GetPoisonDamage(const GameLib& app, int idx, int poisoner);

}  // namespace seirinki
