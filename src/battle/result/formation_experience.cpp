/*
 * Keeps one count of won battles per character in the save data and turns it into learned
 * formations. `SetJinkeiExp` raises the count up to a limit, and `BtlEscapeJinkeiExpReset`
 * recalculates it after an escape. `jinkei_master_chk` compares the count with the goals in
 * `jinkei_exp_tbl` and records new formations for the result screen. Learning a formation doesn't
 * use up the count.
 */
#include "battle/result/formation_experience.h"

#include <algorithm>

#include "data/tables/formations.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/story_points.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

bool is_second_formation_unlocked(const GameLib& app) {
    return has_reached(app, StoryPoint::second_formation);
}

bool knows_first_formation(const GameLib& app, CharacterId character) {
    const FormationGoal first_goal = GDAT::jinkei_exp_tbl[character][0];
    return IsJinkeiMaster(app, first_goal.formation);
}

bool wears_scarf(const GameLib& app, CharacterId character) {
    constexpr int kScarf = 311, kSlots[] = {equip_slot::accessory1, equip_slot::accessory2};
    return std::ranges::any_of(
        kSlots, [&](int slot) { return GetNowUseSoubiID(app, character, slot) == kScarf; });
}

}  // namespace

void SetJinkeiExp(GameLib& app) {
    constexpr int kFirstFormationBattles = 20;
    const bool is_arena = get(app, saved::arena_battle) != 0;
    for (int character = 0; character < kCharacters; ++character) {
        const SavedValue battles = saved::formation_battles[character];
        if (hen_narabi_idx_get(app, character) < 0 || !wears_scarf(app, character)) continue;
        // Until the second formation is unlocked, a count of 20 or more stays exactly as it is, so
        // the limit below can't lower it either.
        if (get(app, battles) >= kFirstFormationBattles && !is_second_formation_unlocked(app))
            continue;
        // If the cap is 20, a count of 19 becomes 20 after a normal battle but stays 19 in the
        // arena.
        const int max_battles = formation_battle_cap(is_second_formation_unlocked(app), is_arena,
                                                     knows_first_formation(app, character));
        // The last battle for a formation has to be won outside the arena.
        const int limit = is_arena ? max_battles - 1 : max_battles;
        set(app, battles, std::min(get(app, battles) + 1, limit));
    }
}

void BtlEscapeJinkeiExpReset(GameLib& app) {
    for (int character = 0; character < kCharacters; ++character) {
        const SavedValue battles = saved::formation_battles[character];
        set(app, battles,
            formation_battles_after_escape(get(app, battles), is_second_formation_unlocked(app),
                                           knows_first_formation(app, character)));
    }
}

void jinkei_master_chk(GameLib& app, CharacterId character) {
    for (const FormationGoal& goal : GDAT::jinkei_exp_tbl[character]) {
        if (get(app, saved::formation_battles[character]) < goal.battles) continue;
        // Skipping known formations keeps repeated calls from listing one twice. `get_jinkei_cnt`
        // is the sum over all characters, and the formation screen is left out if it is 0.
        if (IsJinkeiMaster(app, goal.formation)) continue;
        SetJinkeiMaster(app, goal.formation);
        app.sys->get_jinkei_list[character].push_back(goal.formation);
        ++app.sys->get_jinkei_max[character];
        ++app.get_jinkei_cnt;
    }
}

}  // namespace seirinki
