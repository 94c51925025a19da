#include "battle/result/formation_experience.h"

#include <algorithm>

#include "data/tables/formations.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/story.h"
#include "party/worn.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

bool second_open(const GameLib& app) { return has_passed(app, Gate::second_formation); }

bool knows_first(const GameLib& app, CharacterNo character) {
    return IsJinkeiMaster(app, GDAT::jinkei_exp_tbl[character][0].formation);
}

bool wears_scarf(const GameLib& app, CharacterNo character) {
    constexpr int kScarf = 311, kSlots[] = {2, 3};
    return std::ranges::any_of(
        kSlots, [&](int slot) { return GetNowUseSoubiID(app, character, slot) == kScarf; });
}

}  // namespace

void SetJinkeiExp(GameLib& app) {
    constexpr int kFirstGoal = 20;
    const bool arena = get(app, place::arena_battle) != 0;
    for (int character = 0; character < kCharacters; ++character) {
        const Place stored = place::formation_experience[character];
        if (hen_narabi_idx_get(app, character) < 0 || !wears_scarf(app, character)) continue;
        if (get(app, stored) >= kFirstGoal && !second_open(app)) continue;
        const int most = formation_battle_cap(second_open(app), arena, knows_first(app, character));
        set(app, stored, std::min(get(app, stored) + 1, arena ? most - 1 : most));
    }
}

void BtlEscapeJinkeiExpReset(GameLib& app) {
    for (int character = 0; character < kCharacters; ++character) {
        const Place stored = place::formation_experience[character];
        set(app, stored,
            formation_battles_after_escape(get(app, stored), second_open(app),
                                           knows_first(app, character)));
    }
}

void jinkei_master_chk(GameLib& app, CharacterNo character) {
    for (const FormationGoal& goal : GDAT::jinkei_exp_tbl[character]) {
        if (get(app, place::formation_experience[character]) < goal.battles) continue;
        if (IsJinkeiMaster(app, goal.formation)) continue;
        SetJinkeiMaster(app, goal.formation);
        app.sys->get_jinkei_list[character].push_back(goal.formation);
        ++app.sys->get_jinkei_max[character];
        ++app.get_jinkei_cnt;
    }
}

}  // namespace seirinki
