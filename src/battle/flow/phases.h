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
    after_action = 5,
    choose_party_target = 6,
    choose_enemy_target = 7,
    item_list = 8,
    skill_list = 9,
    escape = 12,
    change_row = 14,
    formation = 15,
    battle_end = 16,
    leaving = 17,
    result_set_up = 18,
    result = 19,
    status_check = 26,
    victory = 27,
    defeat = 28,
    event_check = 29,
    event = 30,
    after_effects = 32,
    commit = 33,
    confirm_escape = 49,
    status_damage = 53,
};
}

/// Runs one frame of the battle.
void btl_main_ctrl(GameLib& app);

/// Whether an action or its after-effects are playing, so that the player can only watch.
bool is_player_watching(const GameLib& app);

/// Removes looping effects and switches to phase `after_action`, which handles the consequences of
/// the action.
void start_after_action_phase(GameLib& app);

}  // namespace seirinki
