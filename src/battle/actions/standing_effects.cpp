#include "battle/actions/standing_effects.h"

#include "battle/battler_marks.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/enemies.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr std::int8_t kForGood = 99;

/// What a trait sets in the three words of marks, and the counter that holds it.
struct Trait {
    int bit, mark, mark2, mark3, counter;
};
constexpr Trait kTraits[] = {
    {0x20, 0, mark2::two_actions, 0, -1},       {0x40, mark::reflects_energy, 0, 0, 9},
    {0x80, mark::reflects_blow, 0, 0, 9},       {0x1000, mark::counters, 0, 0, 26},
    {0x100000, 0, 0, mark3::heals_by_turn, 14}, {0x200000, 0, 0, mark3::absorbs_fire, -1},
    {0x400000, 0, 0, mark3::absorbs_water, -1}, {0x800000, 0, 0, mark3::absorbs_wind, -1},
};

/// The same ones when the battle is fought again.
void draw_resistances(GameLib& app, int idx) {
    int& kept = app.kp_btl_chr_flg3[idx][chain_column(app)];
    int& marks = app.btl_chr_flg3[idx];
    if (is_fought_again(app)) {
        marks = kept;
        return;
    }
    for (int i = 0; i < 2; ++i) marks |= GDAT::all_taisei_list[srnd(app) % 4];
    kept = marks;
}

}  // namespace

void apply_enemy_traits(GameLib& app, int idx) {
    const int traits = app.monster_dat_tbl[idx - app.btl_ply_max][enemy_row::flags];
    for (const Trait& trait : kTraits) {
        if (!(traits & trait.bit)) continue;
        app.btl_chr_flg[idx] |= trait.mark;
        app.btl_chr_flg2[idx] |= trait.mark2;
        app.btl_chr_flg3[idx] |= trait.mark3;
        if (trait.counter < 0) continue;
        app.btl_stat_chk_start_cnt[idx][trait.counter] =
            app.btl_stat_chk_max_cnt[idx][trait.counter] = kForGood;
    }
    if (app.btl_chr_flg2[idx] & mark2::large) draw_resistances(app, idx);
    for (int i = 0; i < GDAT::mon_taisei_set.size(); ++i) {
        if (traits & GDAT::mon_taisei_set[i]) {
            app.btl_chr_flg3[idx] |= GDAT::stat_taisei_darw_list[i];
        }
    }
}

}  // namespace seirinki
