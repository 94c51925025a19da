/*
 * Keeps the earlier steps of giving a command as a stack, so that the player can retrace them.
 * `ret_btl_pha` holds the phases oldest first, and `ret_btl_pha_idx` is both their number and the
 * next free entry. Entering a phase pushes the current one, and going back pops it into `btl_pha`.
 */
#include "battle/commands/phase_history.h"

#include <algorithm>
#include <span>

#include "battle/flow/phases.h"
#include "input/keys.h"
#include "state/game_lib.h"

namespace seirinki {

void enter_phase(GameLib& app, int phase) {
    auto& history = app.ret_btl_pha;
    // A full array has no entry at this index, so all move down by one and the write below fills
    // the last.
    if (app.ret_btl_pha_idx == std::ssize(history)) {  // forget the oldest phase
        std::shift_left(history.begin(), history.end(), 1);
        --app.ret_btl_pha_idx;
    }
    history[app.ret_btl_pha_idx] = app.btl_pha;
    ++app.ret_btl_pha_idx;
    app.btl_pha = phase;
    app.not_flip_cnt = 1;  // keep the old picture until the new phase has been drawn
}

void go_back(GameLib& app) {
    if (!can_go_back(app)) return;
    --app.ret_btl_pha_idx;
    app.btl_pha = app.ret_btl_pha[app.ret_btl_pha_idx];
    app.not_flip_cnt = 1;
}

void clear_phase_history(GameLib& app) { app.ret_btl_pha_idx = 0; }

bool is_player_choosing(const GameLib& app) {
    namespace phase = battle_phase;
    constexpr int kChoicePhases[] = {
        phase::command,        phase::item_list,           phase::skill_list,
        phase::formation,      phase::choose_enemy_target, phase::choose_party_target,
        phase::confirm_escape, phase::change_row};
    return std::ranges::count(kChoicePhases, app.btl_pha) > 0;
}

bool came_through_phase(const GameLib& app, int phase) {
    // Entries from the index on are leftovers of steps already undone or cleared.
    const auto history = std::span(app.ret_btl_pha).first(app.ret_btl_pha_idx);
    return is_player_choosing(app) && std::ranges::count(history, phase) > 0;
}

bool can_go_back(const GameLib& app) { return is_player_choosing(app) && app.ret_btl_pha_idx > 0; }

bool is_back_pressed(const GameLib& app) { return app.joyOldOffTrg & (kSoftKey1 | kSoftKey2); }

}  // namespace seirinki
