#include "battle/actions/standing_effects.h"

#include "battle/actions/ailments.h"
#include "battle/actions/changes.h"
#include "battle/actions/counters.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/chains.h"
#include "battle/flow/enemies.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// The bits that an enemy trait sets in `btl_chr_flg`, `btl_chr_flg2` and `btl_chr_flg3`, and the
/// counter of the state (-1 = none).
struct Trait {
    int bit, mark, mark2, mark3, counter;
};
constexpr Trait kTraits[] = {
    {enemy_trait::acts_twice, 0, mark2::two_actions, 0, -1},
    {enemy_trait::returns_energy, mark::reflects_energy, 0, 0, counter::guard},
    {enemy_trait::returns_blow, mark::reflects_blow, 0, 0, counter::guard},
    {enemy_trait::strikes_back, mark::counters, 0, 0, counter::counters},
    {enemy_trait::heals_more, 0, 0, mark3::heals_by_turn, counter::heals_by_turn},
    {enemy_trait::fire_heals, 0, 0, mark3::absorbs_fire, -1},
    {enemy_trait::water_heals, 0, 0, mark3::absorbs_water, -1},
    {enemy_trait::wind_heals, 0, 0, mark3::absorbs_wind, -1},
};

/// Gives an enemy one or two random resistances: two are picked, but they can be the same. If the
/// battle is retried, the enemy gets the same ones.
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

/// Raises DEF and MDEF for the whole battle. Used by equipment with this effect.
void hold_defences(GameLib& app, int idx, int amount) {
    constexpr int kLater = 14;
    for (const int value : {changing::def, changing::mdef}) {
        BtlStatusFlgOff(app, idx, change_bits(value));
        BtlStatusChangeCtrl(app, idx,
                            {.value = value,
                             .amount = amount,
                             .wait = value == changing::def ? 0 : kLater,
                             .start = kForGood,
                             .end = kForGood});
    }
}

/// Marks a battler as a target for the whole battle. Used by equipment that makes enemies aim at
/// its wearer more often.
void draw_attention(GameLib& app, int idx, int wait) {
    if (app.btl_chr_stat[idx] & ailment::severe_target) return;
    BtlStatusFlgOff(app, idx, ailment::target);
    BtlBadStatusSet(app, idx, ailment_no::target, {.wait = wait});
    BtlStatusCounterSet(app, idx, counter::target, kForGood, kForGood);
}

}  // namespace

void BtlJyouchuuKoukaChk(GameLib& app, int idx, bool at_start) {
    constexpr int kAfterDefences = 28;
    BtlStatChgEfeReqFlgReset(app);
    if (IsBtlEnemy(app, idx)) {
        apply_enemy_traits(app, idx);
    } else {
        const int amount = soubi_kouka_chk(app, idx, WornEffect::holds_defences);
        if (amount) hold_defences(app, idx, amount);
        if (!at_start && soubi_kouka_chk(app, idx, WornEffect::stays_marked)) {
            draw_attention(app, idx, amount ? kAfterDefences : 0);
        }
    }
    BtlStatChgEfeReqFlgReset(app);
}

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
