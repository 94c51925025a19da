#pragma once

#include "common/number_types.h"
#include "state/battler_flags.h"

namespace seirinki {
struct GameLib;

/// An action that a battler carries out, or a hypothetical one. Functions that take an `Action` can
/// also evaluate one that never happens, without side effects.
struct Action {
    BattlerIndex actor;    ///< the battler whose turn it is
    int command;           ///< a value of the namespace `command`
    int skill;             ///< 0 for items and normal attacks, except for counterattacks
    int target_count = 1;  ///< number of targets; a battler counts again for every further hit

    bool uses_skill() const {
        return command == command::energy_skill || command == command::physical_skill;
    }
};

/// Returns the action that the battle is carrying out now, read from `btl_com_dat`,
/// `selectSkillIdx` and related fields.
Action current_action(const GameLib& app);

/// One hit of an action.
struct Hit {
    Action action;
    BattlerIndex user;  ///< the battler that acts or counterattacks
    BattlerIndex target;
    bool is_energy = false;  ///< counts as an energy attack, regardless of the command
    bool is_critical = false;
};

}  // namespace seirinki
