/*
 * Keeps the progress of arena battles in the save and combines it with the game's tables.
 * `choose_trial` stores a level in `saved::arena_cup`, and `trial_enemy_level` later reads it back
 * to find the enemies' level, but only while `saved::arena_battle` marks a trial battle. Levels
 * open one after another, depending on the cleared flags.
 */
#include "activities/arena.h"

#include <algorithm>

#include "battle/flow/battle_series.h"
#include "data/tables/arena.h"
#include "data/tables/equipment.h"
#include "data/texts/battle.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Values of `saved::arena_battle` in a trial: the battle against the first team, and those against
/// the second and third teams.
enum TrialBattle : int { kFirstTeam = 1, kSecondOrThirdTeam = 3 };

}  // namespace

void record_arena_win(GameLib& app) {
    const SavedValue wins =
        saved::arena_wins(get(app, saved::arena_cup), get(app, saved::arena_rank));
    if (!is_arena_series(app) || wins.type == SavedValue::Type::none) return;
    // If `mayose_btl_chk` is 2, this victory counts as 3: it replaces a stored 2, but a stored 4
    // stays.
    const int victories = app.mayose_btl_chk + 1;  // earlier battles of the series, and this one
    set(app, wins, std::max(get(app, wins), victories));
}

int GetArenaLevelNum(const GameLib& app) {
    constexpr int kLevelsAfterEnding = 2;
    const int all_levels = GDAT::tougijyou_lv_cap.size();
    return get(app, saved::clear_count) ? all_levels : all_levels - kLevelsAfterEnding;
}

// Stops at the first level that isn't cleared and includes it. With levels 0 and 1 cleared, the
// result is 3, whatever the flags of later levels say.
int GetArenaSelectMax(const GameLib& app) {
    const int levels = GetArenaLevelNum(app);
    for (int level = 0; level < levels; ++level) {
        if (!ChkArenaClear(app, level)) return level + 1;
    }
    return levels;
}

bool ChkArenaClear(const GameLib& app, int level) {
    return get(app, saved::save_byte(GDAT::tougijyou_lv_cap[level].cleared_flag));
}

int trial_enemy_level(const GameLib& app) {
    const bool is_trial =
        is_first_trial_battle(app) || get(app, saved::arena_battle) == kSecondOrThirdTeam;
    return is_trial ? GetArenaLvCap(get(app, saved::arena_cup)) : -1;
}

bool is_first_trial_battle(const GameLib& app) {
    return get(app, saved::arena_battle) == kFirstTeam;
}

int GetArenaLvCap(int level) {
    return level < GDAT::tougijyou_lv_cap.size() ? GDAT::tougijyou_lv_cap[level].level_cap : -1;
}

std::string GetArenaTeamName(int level, int team) {
    constexpr int kTeamsPerTrial = 3;
    // The names of all levels are in one list, so team 1 of level 2 is at index 7.
    return std::string(GDAT::tougijyou_emy_grp_name[kTeamsPerTrial * level + team]);
}

int GetArenaCoin(int level) { return GDAT::tougijyou_syouhin_coin_num[level]; }

int GetArenaBuguSetLv(int item) {
    for (const ItemLevel& prize : GDAT::arena_bugu_add_tbl)
        if (prize.item == item) return prize.level;
    return 0;
}

void choose_trial(GameLib& app, int level) {
    set(app, saved::arena_cup, level);
    set(app, saved::arena_rank, 0);
}

}  // namespace seirinki
