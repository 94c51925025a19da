/*
 * Returns a battler to a plainer state and keeps the break gauge in range. All functions work on
 * arrays in `GameLib`, where a battler's states are bits in four words and its stat changes,
 * counters and amounts are stored separately, so clearing a bit never resets the number that
 * belongs to it. The full reset wipes words, modifiers and counters together. The removal of
 * helpful states masks out chosen bits, then lets other modules put back what must stay.
 */
#include "battle/actions/status_reset.h"

#include <algorithm>

#include "battle/actions/permanent_effects.h"
#include "battle/flow/battlers.h"
#include "battle/formations.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

// With `keep`, the masks below decide which bits survive. With `clear`, the mask is 0 and the
// whole word is wiped. `btl_chr_stat` has no mask, so its bits are lost in both cases. A new state
// that must outlast this reset has to be added to the mask of its word.
void BtlChangeParameterClear(GameLib& app, int idx, PersistentStates persistent_states) {
    const bool keeps_persistent = persistent_states == PersistentStates::keep;
    constexpr int kPersistentFlags = battler_flag::will_revive_partly;
    constexpr int kPersistentFlags2 = battler_flag2::counter_on_death |
                                      battler_flag2::rapid_variant | battler_flag2::large_variant |
                                      battler_flag2::summoned | battler_flag2::metal_body |
                                      battler_flag2::explodes_on_death;
    constexpr int kPersistentFlags3 =
        battler_flag3::will_revive_with_full_hp | battler_flag3::will_revive_with_full_hp_and_ep;
    app.btl_chr_flg[idx] &= keeps_persistent ? kPersistentFlags : 0;
    app.btl_chr_flg2[idx] &= keeps_persistent ? kPersistentFlags2 : 0;
    app.btl_chr_flg3[idx] &= keeps_persistent ? kPersistentFlags3 : 0;
    app.btl_chr_stat[idx] = 0;

    for (auto* values : {&app.btl_chr_add_str,   &app.btl_chr_add_def,   &app.btl_chr_add_agl,
                         &app.btl_chr_add_mnd,   &app.btl_chr_add_mdef,  &app.btl_chr_add_str2,
                         &app.btl_chr_add_def2,  &app.btl_chr_add_agl2,  &app.btl_chr_add_mnd2,
                         &app.btl_chr_add_mdef2, &app.btl_chr_atk2,      &app.btl_chr_def2,
                         &app.btl_chr_mnd2,      &app.btl_chr_mdef2,     &app.btl_chr_agl2,
                         &app.btl_chr_atk3,      &app.btl_chr_def3,      &app.btl_chr_mnd3,
                         &app.btl_chr_mdef3,     &app.btl_chr_agl3,      &app.btl_chr_atk_keep2,
                         &app.btl_chr_def_keep2, &app.btl_chr_mnd_keep2, &app.btl_chr_mdef_keep2,
                         &app.btl_chr_agl_keep2, &app.paraDownSum}) {
        (*values)[idx] = 0;
    }
    // The modifiers are zero now, so the current stats must go back to the unmodified values as
    // well. This function reads the `_keep` arrays but doesn't change them, unlike the `_keep2`
    // arrays, which are zeroed above.
    app.btl_chr_atk[idx] = app.btl_chr_atk_keep[idx];
    app.btl_chr_def[idx] = app.btl_chr_def_keep[idx];
    app.btl_chr_mnd[idx] = app.btl_chr_mnd_keep[idx];
    app.btl_chr_mdef[idx] = app.btl_chr_mdef_keep[idx];
    app.btl_chr_agl[idx] = app.btl_chr_agl_keep[idx];
    app.AtkPerUpValue[idx] = app.HpTurnDamNum[idx] = 0;

    constexpr int kOpaquePercent = 100;
    constexpr float kOpaque = 1;
    // The two opacity arrays use different scales: 100 and 1 both stand for fully opaque.
    app.btl_chr_alpha[idx] = kOpaquePercent;
    app.btl_chr_alpha_now[idx] = kOpaque;
    // Empties the counters of all states of this battler at once, with their start and end values,
    // because the flags that they timed are gone.
    app.btl_chr_stat_counter[idx] = app.btl_stat_chk_start_cnt[idx] =
        app.btl_stat_chk_max_cnt[idx] = {};
    app.btl_ijou_huyo_chk[idx] = {};
}

// Leaves `btl_chr_stat` and the stat modifiers alone, which is why raised stats survive.
void BtlDeleteBuff(GameLib& app, int idx) {
    constexpr int kBuffFlags = battler_flag::ailment_immune | battler_flag::thorns |
                               battler_flag::counterattacks | battler_flag::covers_all |
                               battler_flag::blocks_damage | battler_flag::will_revive_partly |
                               battler_flag::reckless;
    constexpr int kBuffFlags2 = battler_flag2::takes_1_physical_damage | battler_flag2::berserk |
                                battler_flag2::always_critical | battler_flag2::boosts_side_damage |
                                battler_flag2::damage_heals | battler_flag2::energy_mirror |
                                battler_flag2::takes_1_energy_damage |
                                battler_flag2::next_critical | battler_flag2::damage_gives_ep |
                                battler_flag2::critical | battler_flag2::stats_rise_next_turn |
                                battler_flag2::next_critical_likely;
    constexpr int kBuffFlags3 = battler_flag3::skill_immune_once | battler_flag3::damage_reduced |
                                battler_flag3::cautious | battler_flag3::energy_immune |
                                battler_flag3::formation_bonus_up | battler_flag3::heals_each_turn |
                                battler_flag3::absorbs_fire | battler_flag3::double_damage |
                                battler_flag3::absorbs_water | battler_flag3::physical_immune |
                                battler_flag3::energy_immune_once |
                                battler_flag3::physical_guard_once | battler_flag3::absorbs_wind |
                                battler_flag3::next_damage_up | battler_flag3::hit_immune;
    app.btl_chr_flg[idx] &= ~kBuffFlags;
    app.btl_chr_flg2[idx] &= ~kBuffFlags2;
    app.btl_chr_flg3[idx] &= ~kBuffFlags3;
    // These amounts are stored outside the flag words, so the masks above don't reset them.
    app.BtlNextDamUpValue[idx] = 0;
    app.BtlDamDownValue[idx] = 0;
    // Both calls must come after the masks, which would otherwise remove the bits that they
    // restore.
    if (IsBtlChr(app, idx) && app.IsBtlUseJinkei) JinkeiParaChangeSet(app, idx);
    BtlJyouchuuKoukaChk(app, idx);
}

void BtlStatChgEfeReqFlgReset(GameLib& app) { app.btl_stat_chg_efe_req_flg = {}; }

// A negative `amount` drains the gauge. Battlers without a character index have no saved gauge and
// are skipped.
void BtlBpAdd(GameLib& app, int idx, int amount) {
    const int character = GetCharaID(app, idx);
    if (character < 0) return;
    const bool has_formation_bonus =
        app.player_max >= kCharacters &&  // formations only work for a full party
        Formation{app.btl_jinkei_type} == Formation::special_attacker;
    if (amount > 0 && has_formation_bonus) {
        // Integer division drops fractions: with a bonus of 50, an amount of 5 becomes 5 + 250 /
        // 100 = 7, while an amount of 1 stays 1. Losses are never scaled.
        amount += amount * jinkei_kouka_up_chk(app, idx, 100) / 100;
    }
    const SavedValue gauge = saved::break_gauge[character];
    set(app, gauge, std::clamp(get(app, gauge) + amount, 0, kFullBreakGauge));
    // Reads the gauge back after clamping, so this copy can't exceed the limits. From 40, adding 7
    // gives 42 in both places.
    app.btl_chr_bp_gauge_write[idx] = get(app, gauge);
}

}  // namespace seirinki
