/*
 * Tracks the progress of a battle chain in `GameLib`. Setting up a battle opens a chain, advances
 * its counter or resets it; the queries then read that shared state. They are therefore only right
 * for the current battle once `set_chain` has run.
 */
#include "battle/flow/chains.h"

#include "field/map/encounters.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLureGroup = 300;  ///< means that the actual group is stored in `place::chain_group`

void begin_chain(GameLib& app, int battles) {
    app.mayose_btl_flg = true;
    app.mayose_btl_num = static_cast<std::int8_t>(battles);
    app.mayose_btl_chk = 0;
}

}  // namespace

bool is_arena_series(const GameLib& app) {
    constexpr int kSeries = 2;
    return get(app, place::arena_battle) == kSeries;
}

int price_of_lure(const GameLib& app) {
    const bool precious = app.mayose_btl_flg && is_precious_lure(get(app, place::chain_group));
    return precious ? kPreciousLurePrice : 0;
}

int chain_column(const GameLib& app) { return app.mayose_btl_flg ? app.mayose_btl_chk : 0; }

bool replays_chain(const GameLib& app) {
    // With a kept value of 2, battles 0 to 2 count as replays and battle 3 is new.
    return app.mayose_btl_retry_flg && app.mayose_btl_chk_keep >= app.mayose_btl_chk;
}

bool is_fought_again(const GameLib& app) { return app.btl_retry_flg || replays_chain(app); }

void set_chain(GameLib& app) {
    const int group = get(app, place::monster_group);
    if (group == kLureGroup) {
        // The placeholder 300 must give way to the real group, so that the next call counts on
        // instead of starting over.
        const int real = get(app, place::chain_group);
        set(app, place::monster_group, real);
        app.normalBtlMode = true;
        // Group 309 gets three battles, 310 only one.
        begin_chain(app, real < kFirstPreciousLure ? 3 : 1);
    } else if (is_arena_series(app) && (!app.mayose_btl_flg || app.btl_retry_flg)) {
        set(app, place::chain_group, group);
        begin_chain(app, 5);
    } else if (app.mayose_btl_flg) {
        if (!is_arena_series(app) && area_of_statue(app) != -1) {
            app.normalBtlMode = true;
        }
        // The opening battle keeps number 0, so the second becomes 1.
        ++app.mayose_btl_chk;
    } else {
        app.mayose_btl_chk = 0;
    }
}

int next_group_of_chain(GameLib& app) {
    // Series use consecutive groups: 40 is followed by 41.
    if (is_arena_series(app)) return get(app, place::monster_group) + 1;
    const int area = area_of_statue(app);
    return area < 0 ? -1 : int{GetMapMonsterGroup(app, area)};
}

}  // namespace seirinki
