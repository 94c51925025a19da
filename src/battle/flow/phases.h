#pragma once

namespace seirinki {
struct GameLib;

/// Phases of a battle (`btl_pha`).
namespace battle_phase {
enum : int {
    opening = 0,
    turn_start = 1,
    command = 2,
    action = 4,
    turn_over = 5,
    choose_of_party = 6,
    choose_enemy = 7,
    item_list = 8,
    skill_list = 9,
    escape = 12,
    line_up = 14,
    formation = 15,
    over = 16,
    leaving = 17,
    result_set_up = 18,
    result = 19,
    status_check = 26,
    won = 27,
    lost = 28,
    event_check = 29,
    event = 30,
    action_over = 32,
    commit = 33,
    escape_question = 49,
    wait_for_effects = 53,
};
}

/// Runs one frame of the battle.
void btl_main_ctrl(GameLib& app);

/// Whether an action or its after-effects are playing, so that the player can only watch.
bool is_only_watched(const GameLib& app);

/// Finishes the action and switches to phase `turn_over`, which handles its consequences.
void close_action(GameLib& app);

}  // namespace seirinki
