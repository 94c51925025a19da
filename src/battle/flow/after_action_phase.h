#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// The steps of the phase after an action (`btlPhaEndChk`).
namespace after_action_step {
enum : int {
    begin = 0,
    thefts = 1,
    message = 2,
    death_effects = 3,
    chest_contents = 4,
    fade_out = 6,
    schedule_revivals = 7,
    waiting = 8,
    revivals = 10,
    outcome = 11,
    next_turn = 12,
};
}

/// Runs one frame of the phase after an action: fallen enemies fade out, some battlers are revived,
/// the battle may be won or lost, and the next turn begins. `btlPhaEndChk` is the current step.
void BtlPhaEnd(GameLib& app);

/// Copies the party's HP and EP from the battle to the save data.
void BtlChrHpHensuuKousin(GameLib& app);

/// Columns of the commands that `BtlChrCommandKeep` stores (`main_koudou_data`).
namespace kept_command {
enum : int {
    battler,
    command,  ///< a `menu_command`
    area,
    choice,  ///< the chosen skill or item
};
}

/// Stores the command that a battler was given, for rules that depend on it later in its turn.
void BtlChrCommandKeep(GameLib& app, int idx, int command, int choice, BattleArea area);
void BtlChrCommandKeepReset(GameLib& app);

}  // namespace seirinki
