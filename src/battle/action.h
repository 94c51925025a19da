#pragma once

#include "common/numbers.h"
#include "state/battler_marks.h"

namespace seirinki {
struct GameLib;

/// What somebody does, or could do. Rules that take it as a value can be asked about any action:
/// nothing changes by that.
struct Action {
    BattlerNo actor;  ///< whose turn it is
    int command;      ///< see `command`
    int skill;        ///< 0 for blows and things
    int targets = 1;  ///< how many it reaches

    bool uses_skill() const {
        return command == command::energy_skill || command == command::body_skill;
    }
};

/// The one that the battle is at: `btl_com_dat`, `selectSkillIdx` and their like.
Action action_now(const GameLib& app);

/// One hit of an action.
struct Hit {
    Action action;
    BattlerNo user;  ///< whoever acts, or strikes back
    BattlerNo target;
    bool energy = false;  ///< the mind strikes, whatever the command
    bool critical = false;
};

}  // namespace seirinki
