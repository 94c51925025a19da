#pragma once

namespace seirinki {

/// Phases of a battle (`btl_pha`) that actions hand over to.
namespace battle_phase {
enum : int {
    command = 2,
    action = 4,
    turn_over = 5,
    status_check = 26,
    action_over = 32,
    wait_for_effects = 53,
};
}

}  // namespace seirinki
