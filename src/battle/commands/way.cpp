/*
 * Stores the phase being left in `ret_btl_pha` on each step forward, so that the steps can be
 * undone in reverse order. `ret_btl_pha_idx` counts the valid entries; going back and forgetting
 * only lower it and leave the array as it is.
 */
#include "battle/commands/way.h"

#include <algorithm>
#include <span>

#include "battle/flow/phases.h"
#include "input/keys.h"
#include "state/game_lib.h"

namespace seirinki {

void go_on_to(GameLib& app, int phase) {
    auto& way = app.ret_btl_pha;
    if (app.ret_btl_pha_idx == std::ssize(way)) {
        std::shift_left(way.begin(), way.end(), 1);
        --app.ret_btl_pha_idx;
    }
    way[app.ret_btl_pha_idx++] = app.btl_pha;
    app.btl_pha = phase;
    app.not_flip_cnt = 1;
}

void go_back(GameLib& app) {
    if (!leads_back(app)) return;
    // The index points past the newest entry, so it drops first: from 3 to 2, then entry 2 is
    // read. `leads_back` has ruled out 0.
    app.btl_pha = app.ret_btl_pha[--app.ret_btl_pha_idx];
    app.not_flip_cnt = 1;
}

void forget_way(GameLib& app) { app.ret_btl_pha_idx = 0; }

bool is_asked(const GameLib& app) {
    namespace phase = battle_phase;
    constexpr int kAsks[] = {phase::command,         phase::item_list,    phase::skill_list,
                             phase::formation,       phase::choose_enemy, phase::choose_of_party,
                             phase::escape_question, phase::line_up};
    return std::ranges::count(kAsks, app.btl_pha) > 0;
}

bool came_by(const GameLib& app, int phase) {
    const auto way = std::span(app.ret_btl_pha).first(app.ret_btl_pha_idx);
    return is_asked(app) && std::ranges::count(way, phase) > 0;
}

// Outside the phases in `kAsks`, stored steps don't count.
bool leads_back(const GameLib& app) { return is_asked(app) && app.ret_btl_pha_idx > 0; }

bool asks_back(const GameLib& app) { return app.joyOldOffTrg & (kSoft1 | kSoft2); }

}  // namespace seirinki
