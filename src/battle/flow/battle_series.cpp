/*
 * Keeps the state of a chain of battles and picks the monster group of each battle in it. Setting
 * up a battle goes through `start_or_advance_chain`, which opens a chain, moves its index on by
 * one, or resets the index outside of chains. The other functions only read what it leaves behind,
 * so their answers describe the current battle only after that call.
 */
#include "battle/flow/battle_series.h"

#include "field/map/encounters.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kArenaSeriesBattles = 5;
/// Means that the actual group is stored in `saved::chain_group`.
constexpr int kChainPlaceholderGroup = 300;

void start_chain(GameLib& app, int battle_count) {
    app.mayose_btl_flg = true;
    app.mayose_btl_num = static_cast<std::int8_t>(battle_count);
    app.mayose_btl_chk = 0;
}

}  // namespace

bool is_arena_series(const GameLib& app) {
    constexpr int kSeries = 2;
    return get(app, saved::arena_battle) == kSeries;
}

int active_lure_price(const GameLib& app) {
    const bool is_precious = app.mayose_btl_flg && is_precious_lure(get(app, saved::chain_group));
    return is_precious ? kPreciousLurePrice : 0;
}

int chain_battle_index(const GameLib& app) { return app.mayose_btl_flg ? app.mayose_btl_chk : 0; }

bool is_chain_retry(const GameLib& app) {
    // The kept index is the last battle reached before. If it is 2, the battles with index 0, 1
    // and 2 are retries, and index 3 is new.
    return app.mayose_btl_retry_flg && app.mayose_btl_chk_keep >= app.mayose_btl_chk;
}

bool is_retry(const GameLib& app) { return app.btl_retry_flg || is_chain_retry(app); }

void start_or_advance_chain(GameLib& app) {
    const int group = get(app, saved::monster_group);
    const bool is_first_lure_battle = group == kChainPlaceholderGroup;
    // A new attempt at an arena series starts with its first battle again.
    const bool is_first_arena_battle =
        is_arena_series(app) && (!app.mayose_btl_flg || app.btl_retry_flg);
    if (is_first_lure_battle) {
        // This overwrites the placeholder, so a second call for the same battle would take the
        // branch below and skip a battle.
        const int actual_group = get(app, saved::chain_group);
        set(app, saved::monster_group, actual_group);
        app.normalBtlMode = true;
        const bool is_precious = actual_group >= kFirstPreciousLure;
        start_chain(app, is_precious ? 1 : kLureBattles);
    } else if (is_first_arena_battle) {
        set(app, saved::chain_group, group);
        start_chain(app, kArenaSeriesBattles);
    } else if (app.mayose_btl_flg) {  // the next battle of the chain
        if (!is_arena_series(app) && statue_encounter_area(app) != -1) {
            app.normalBtlMode = true;
        }
        ++app.mayose_btl_chk;
    } else {
        app.mayose_btl_chk = 0;
    }
}

int next_chain_group(GameLib& app) {
    // The groups of an arena series are numbered consecutively.
    if (is_arena_series(app)) return get(app, saved::monster_group) + 1;
    // A negative area means that there is no statue encounter to draw a new group from.
    const int area = statue_encounter_area(app);
    return area < 0 ? -1 : int{GetMapMonsterGroup(app, area)};
}

}  // namespace seirinki
