#include "battle/actions/permanent_effects.h"

#include "battle/actions/ailments.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_counters.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battle_series.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "common/random.h"
#include "data/tables/ailments.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// The bits that an enemy trait sets in `btl_chr_flg`, `btl_chr_flg2` and `btl_chr_flg3`, and the
/// counter of the state (-1 = none).
struct Trait {
    int bit, flags, flags2, flags3, counter;
};
constexpr Trait kTraits[] = {
    {enemy_trait::double_action, 0, battler_flag2::two_actions, 0, -1},
    {enemy_trait::one_time_energy_mirror, battler_flag::reflects_energy, 0, 0, counter::guard},
    {enemy_trait::one_time_physical_mirror, battler_flag::reflects_physical_hit, 0, 0,
     counter::guard},
    {enemy_trait::counterattack, battler_flag::counterattacks, 0, 0, counter::counterattacks},
    {enemy_trait::regeneration, 0, 0, battler_flag3::heals_each_turn, counter::heals_each_turn},
    {enemy_trait::fire_absorption, 0, 0, battler_flag3::absorbs_fire, -1},
    {enemy_trait::water_absorption, 0, 0, battler_flag3::absorbs_water, -1},
    {enemy_trait::wind_absorption, 0, 0, battler_flag3::absorbs_wind, -1},
};

/// Gives an enemy one or two random resistances: two are picked, but they can be the same. If the
/// battle is retried, the enemy gets the same ones.
void give_random_resistances(GameLib& app, int idx) {
    constexpr int kPickCount = 2;
    int& saved_flags = app.kp_btl_chr_flg3[idx][chain_battle_index(app)];
    int& flags = app.btl_chr_flg3[idx];
    if (is_retry(app)) {
        flags = saved_flags;
        return;
    }
    for (int i = 0; i < kPickCount; ++i)
        flags |= GDAT::all_taisei_list[srnd(app) % GDAT::all_taisei_list.size()];
    saved_flags = flags;
}

/// Raises DEF and MDEF for the whole battle. Used by equipment with this effect.
void raise_defences_for_battle(GameLib& app, int idx, int amount) {
    for (const int stat : {stat_id::def, stat_id::mdef}) {
        BtlStatusFlgOff(app, idx, stat_change_flags(stat));
        BtlStatusChangeCtrl(app, idx,
                            {.stat = stat,
                             .amount = amount,
                             .wait = stat == stat_id::def ? 0 : kStatChangeFrames,
                             .min_turns = kPermanent,
                             .max_turns = kPermanent});
    }
}

/// Marks a battler as a target for the whole battle. Used by equipment that makes enemies aim at
/// its wearer more often.
void mark_wearer_as_target(GameLib& app, int idx, int wait) {
    if (app.btl_chr_stat[idx] & ailment::severe_mark) return;
    BtlStatusFlgOff(app, idx, ailment::mark);
    BtlBadStatusSet(app, idx, ailment_id::mark, {.wait = wait});
    BtlStatusCounterSet(app, idx, counter::mark, kPermanent, kPermanent);
}

}  // namespace

void BtlJyouchuuKoukaChk(GameLib& app, int idx, bool at_start) {
    constexpr int kDefenceFrames = 28;
    BtlStatChgEfeReqFlgReset(app);  // allows the effect of raised stats to be shown again
    if (IsBtlEnemy(app, idx)) {
        apply_enemy_traits(app, idx);
    } else {
        const int amount = soubi_kouka_chk(app, idx, GearEffect::protected_def_and_mdef_buff);
        if (amount) raise_defences_for_battle(app, idx, amount);
        if (!at_start && soubi_kouka_chk(app, idx, GearEffect::permanent_mark)) {
            mark_wearer_as_target(app, idx, amount ? kDefenceFrames : 0);
        }
    }
    BtlStatChgEfeReqFlgReset(app);
}

void apply_enemy_traits(GameLib& app, int idx) {
    constexpr int kNoCounter = -1;
    const int traits = enemy_traits(app, idx);
    for (const Trait& trait : kTraits) {
        if (!(traits & trait.bit)) continue;
        app.btl_chr_flg[idx] |= trait.flags;
        app.btl_chr_flg2[idx] |= trait.flags2;
        app.btl_chr_flg3[idx] |= trait.flags3;
        if (trait.counter == kNoCounter) continue;
        app.btl_stat_chk_start_cnt[idx][trait.counter] =
            app.btl_stat_chk_max_cnt[idx][trait.counter] = kPermanent;
    }
    if (app.btl_chr_flg2[idx] & battler_flag2::large_variant) give_random_resistances(app, idx);
    // Both lists contain the resistances in the same order: as a trait, and as a battler flag.
    for (int i = 0; i < GDAT::mon_taisei_set.size(); ++i) {
        if (traits & GDAT::mon_taisei_set[i]) {
            app.btl_chr_flg3[idx] |= GDAT::stat_taisei_darw_list[i];
        }
    }
}

}  // namespace seirinki
