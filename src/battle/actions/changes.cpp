/*
 * Puts a battler's flags, stats and counters back to their starting point, strips helpful states,
 * and moves the break gauge. Nearly all of this state sits in `GameLib` arrays indexed by battler,
 * so each function edits one slot in place. The full clear and the buff removal work on the same
 * three flag words from opposite sides: one lists the bits that survive, the other the bits that
 * go. The gauge is instead saved per character and then copied to the battler's slot.
 */
#include "battle/actions/changes.h"

#include <algorithm>

#include "battle/actions/standing_effects.h"
#include "battle/flow/battlers.h"
#include "battle/formations.h"
#include "party/formations.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

void BtlChangeParameterClear(GameLib& app, int idx, bool keeps_some) {
    constexpr int kKept = mark::revival_ready;
    constexpr int kKept2 = mark2::counter_on_death | mark2::rapid | mark2::large | mark2::summoned |
                           mark2::metal_like | mark2::blast_on_death;
    constexpr int kKept3 = mark3::revival_armed | mark3::reraise;
    // Without `keeps_some` the mask is 0, so the whole word is emptied; the ailments in
    // `btl_chr_stat` go either way.
    app.btl_chr_flg[idx] &= keeps_some ? kKept : 0;
    app.btl_chr_flg2[idx] &= keeps_some ? kKept2 : 0;
    app.btl_chr_flg3[idx] &= keeps_some ? kKept3 : 0;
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
    // The `_keep` arrays are only read here, so they must already hold the battler's base stats;
    // their `_keep2` counterparts were zeroed above.
    app.btl_chr_atk[idx] = app.btl_chr_atk_keep[idx];
    app.btl_chr_def[idx] = app.btl_chr_def_keep[idx];
    app.btl_chr_mnd[idx] = app.btl_chr_mnd_keep[idx];
    app.btl_chr_mdef[idx] = app.btl_chr_mdef_keep[idx];
    app.btl_chr_agl[idx] = app.btl_chr_agl_keep[idx];
    app.AtkPerUpValue[idx] = app.HpTurnDamNum[idx] = 0;

    app.btl_chr_alpha[idx] = 100;
    app.btl_chr_alpha_now[idx] = 1;
    // Counters and their limits are emptied together for all of the battler's states, since a
    // counter only has meaning against its limit.
    app.btl_chr_stat_counter[idx] = app.btl_stat_chk_start_cnt[idx] =
        app.btl_stat_chk_max_cnt[idx] = {};
    app.btl_ijou_huyo_chk[idx] = {};
}

void BtlDeleteBuff(GameLib& app, int idx) {
    // A bit missing from these three masks survives, so a new helpful state has to be added here
    // to be removable.
    constexpr int kMarks = mark::no_ailments | mark::thorns | mark::counters | mark::covers_all |
                           mark::blocks_damage | mark::revival_ready | mark::reckless;
    constexpr int kMarks2 = mark2::blows_do_1 | mark2::berserk | mark2::always_critical |
                            mark2::armed | mark2::damage_heals | mark2::mirror |
                            mark2::energy_does_1 | mark2::next_critical | mark2::damage_gives_ep |
                            mark2::critical | mark2::rises_next_turn | mark2::critical_chance;
    constexpr int kMarks3 = mark3::skill_guard | mark3::less_damage | mark3::cautious |
                            mark3::no_energy | mark3::formation_up | mark3::heals_by_turn |
                            mark3::absorbs_fire | mark3::double_damage | mark3::absorbs_water |
                            mark3::no_blows | mark3::no_energy_once | mark3::blow_guard_once |
                            mark3::absorbs_wind | mark3::next_damage_up | mark3::no_hits;
    app.btl_chr_flg[idx] &= ~kMarks;
    app.btl_chr_flg2[idx] &= ~kMarks2;
    app.btl_chr_flg3[idx] &= ~kMarks3;
    app.BtlNextDamUpValue[idx] = 0;
    app.BtlDamDownValue[idx] = 0;
    // Both calls must follow the masking, which would otherwise wipe any listed bit they set
    // again.
    if (IsBtlChr(app, idx) && app.IsBtlUseJinkei) JinkeiParaChangeSet(app, idx);
    BtlJyouchuuKoukaChk(app, idx, false);
}

void BtlStatChgEfeReqFlgReset(GameLib& app) { app.btl_stat_chg_efe_req_flg = {}; }

void BtlBpAdd(GameLib& app, int idx, int add) {
    const int character = GetCharaID(app, idx);
    // A negative id has no entry in `place::break_gauge`, so this must come before the lookup.
    if (character < 0) return;
    if (add > 0 && app.player_max >= kCharacters &&
        Formation{app.btl_jinkei_type} == Formation::special_attacker) {
        // Only gains are scaled, and the division drops fractions: with a bonus of 50, adding 3
        // gives 3 + 150 / 100 = 4.
        add += add * jinkei_kouka_up_chk(app, idx, 100) / 100;
    }
    const Place gauge = place::break_gauge[character];
    set(app, gauge, std::clamp(get(app, gauge) + add, 0, kFullGauge));
    // Reading the saved gauge back gives the battler's copy the clamped value: 40 plus 5 shows as
    // 42.
    app.btl_chr_bp_gauge_write[idx] = get(app, gauge);
}

}  // namespace seirinki
