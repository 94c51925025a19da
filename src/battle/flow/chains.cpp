#include "battle/flow/chains.h"

#include "field/map/encounters.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kLureGroup = 300;  ///< stands for the group kept in the save
constexpr int kSeries = 2;       ///< `place::arena_battle`

void begin_chain(GameLib& app, int battles) {
    app.mayose_btl_flg = true;
    app.mayose_btl_num = static_cast<std::int8_t>(battles);
    app.mayose_btl_chk = 0;
}

/// The encounter area under the player, -1 for none.
int area_here(const GameLib& app) {
    const int player = app.plyIdx, cell = app.map_cel_size;
    if (cell <= 0) return -1;
    return monster_group_get(app, app.gchr_x[player] / cell, app.gchr_y[player] / cell);
}

}  // namespace

int chain_column(const GameLib& app) { return app.mayose_btl_flg ? app.mayose_btl_chk : 0; }

bool replays_chain(const GameLib& app) {
    return app.mayose_btl_retry_flg && app.mayose_btl_chk_keep >= app.mayose_btl_chk;
}

bool is_fought_again(const GameLib& app) { return app.btl_retry_flg || replays_chain(app); }

void set_chain(GameLib& app) {
    const int group = get(app, place::monster_group);
    if (group == kLureGroup) {
        const int real = get(app, place::chain_group);
        set(app, place::monster_group, real);
        app.normalBtlMode = true;
        begin_chain(app, real < kFirstPreciousLure ? 3 : 1);
    } else if (get(app, place::arena_battle) == kSeries &&
               (!app.mayose_btl_flg || app.btl_retry_flg)) {
        set(app, place::chain_group, group);
        begin_chain(app, 5);
    } else if (app.mayose_btl_flg) {
        if (get(app, place::arena_battle) != kSeries && area_here(app) != -1) {
            app.normalBtlMode = true;
        }
        ++app.mayose_btl_chk;
    } else {
        app.mayose_btl_chk = 0;
    }
}

int next_group_of_chain(GameLib& app) {
    if (get(app, place::arena_battle) == kSeries) return get(app, place::monster_group) + 1;
    const int area = area_here(app);
    return area < 0 ? -1 : int{GetMapMonsterGroup(app, area)};
}

}  // namespace seirinki
