#pragma once

#include "common/numbers.h"
#include "state/battler_marks.h"

namespace seirinki {
struct GameLib;

/// An action that a battler carries out, or could carry out. Rules that take an `Action` can also
/// be asked about one that never happens: that changes nothing.
struct Action {
    BattlerNo actor;  ///< whose turn it is
    int command;      ///< see `command`
    int skill;        ///< 0 for normal attacks and items
    int targets = 1;  ///< how many battlers it reaches

    bool uses_skill() const {
        return command == command::energy_skill || command == command::body_skill;
    }
};

/// The action that the battle is carrying out now, from `btl_com_dat`, `selectSkillIdx` and the
/// like.
Action action_now(const GameLib& app);

/// One hit of an action.
struct Hit {
    Action action;
    BattlerNo user;  ///< the battler who acts, or who strikes back
    BattlerNo target;
    bool energy = false;  ///< counts as an energy attack, whatever the command
    bool critical = false;
};

}  // namespace seirinki
