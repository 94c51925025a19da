#include "activities/arena.h"

#include <algorithm>

#include "battle/flow/battle_series.h"
#include "data/tables/arena.h"
#include "data/tables/equipment.h"
#include "data/texts/battle.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {

void record_arena_win(GameLib& app) {
    const int arena = get(app, saved::arena_cup), rank = get(app, saved::arena_rank);
    if (!is_arena_series(app) || arena < 0 || arena > 3 || rank < 0 || rank > 3) return;
    const SavedValue wins = saved::arena_wins[arena][rank];
    set(app, wins, std::max(get(app, wins), app.mayose_btl_chk + 1));
}

int GetArenaLevelNum(const GameLib& app) {
    return GDAT::tougijyou_lv_cap.size() - (get(app, saved::clear_count) ? 0 : 2);
}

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
    constexpr int kLaterTeam = 3;
    const bool is_trial = is_first_trial_battle(app) || get(app, saved::arena_battle) == kLaterTeam;
    return is_trial ? GetArenaLvCap(get(app, saved::arena_cup)) : -1;
}

bool is_first_trial_battle(const GameLib& app) { return get(app, saved::arena_battle) == 1; }

int GetArenaLvCap(int level) {
    return level < GDAT::tougijyou_lv_cap.size() ? GDAT::tougijyou_lv_cap[level].level_cap : -1;
}

std::string GetArenaTeamName(int level, int team) {
    return std::string(GDAT::tougijyou_emy_grp_name[3 * level + team]);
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
