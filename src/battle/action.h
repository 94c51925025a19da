#pragma once

#include "common/numbers.h"
#include "state/battler_marks.h"

namespace seirinki {
struct GameLib;

/// An action that a battler carries out, or a hypothetical one. Functions that take an `Action` can
/// also evaluate one that never happens, without side effects.
struct Action {
    BattlerNo actor;  ///< the battler whose turn it is
    int command;      ///< a value of the namespace `command`
    int skill;        ///< 0 for items and normal attacks, except for counterattacks
    int targets = 1;  ///< number of targets; a battler counts again for every further hit

    bool uses_skill() const {
        return command == command::energy_skill || command == command::body_skill;
    }
};

/// Returns the action that the battle is carrying out now, read from `btl_com_dat`,
/// `selectSkillIdx` and related fields.
Action action_now(const GameLib& app);

/// One hit of an action.
struct Hit {
    Action action;
    BattlerNo user;  ///< the battler that acts or counterattacks
    BattlerNo target;
    bool energy = false;  ///< counts as an energy attack, regardless of the command
    bool critical = false;
};

}  // namespace seirinki
