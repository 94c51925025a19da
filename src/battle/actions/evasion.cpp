/*
 * Decides whether skills fail to affect their targets. Evasion takes two steps: one function rolls
 * for the targeted party members on an enemy's turn and records the results in two flag arrays,
 * one for physical and one for energy skills; a later query reads the array that matches the
 * current command. Misses from darkness are rolled separately and don't touch these flags.
 */
#include "battle/actions/evasion.h"

#include "battle/actions/skill_properties.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {

void BtlSkillMukoukaChk(GameLib& app) {
    if (!IsBtlEmyActionTurn(app) || IsSupportTypeSkill(app.selectSkillIdx)) return;
    const bool is_physical = app.btl_com_dat == command::physical_skill;
    auto& evaded = is_physical ? app.btl_bkaihi_flg : app.btl_kaihi_flg;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx == -1 || !IsBtlChr(app, idx)) continue;
        // With an effect of 30, rolls 1 to 29 succeed; with 0, none do.
        const auto evades = [&](GearEffect effect) {
            const int roll = srnd(app) % 100 + 1;  // so the chance is 1 % less than the effect says
            return roll < soubi_kouka_chk(app, idx, effect);
        };
        // The general effect gets its own roll only if the specific one fails: values of 30 and 20
        // give 29 % + 71 % * 19 %, about 42 %.
        if (evades(is_physical ? GearEffect::physical_skill_evasion
                               : GearEffect::energy_skill_evasion)) {
            evaded[idx] = true;
        } else if (evades(GearEffect::skill_evasion)) {
            app.btl_bkaihi_flg[idx] = app.btl_kaihi_flg[idx] = true;
        }
    }
}

bool IsBtlKoukaMukou(GameLib& app, int idx) {
    constexpr int kPartyEvasionEffect = 437, kEnemyEvasionEffect = 440;
    const bool is_physical = app.btl_com_dat == command::physical_skill;
    if (!is_physical && app.btl_com_dat != command::energy_skill) return false;
    // Such skills ignore evasion that was already recorded.
    if (skill_row(app.selectSkillIdx).effect1 == SkillCode::guard_removal) return false;
    const auto& evaded = is_physical ? app.btl_bkaihi_flg : app.btl_kaihi_flg;
    if (!evaded[idx]) return false;
    show_battler_effect(app, IsBtlChr(app, idx) ? kPartyEvasionEffect : kEnemyEvasionEffect, idx);
    return true;
}

bool roll_miss_in_darkness(GameLib& app) {
    constexpr int kChance = 50, kSevereChance = 75;
    const int status = app.btl_chr_stat[acting_battler(app)];
    const bool is_severe = status & ailment::severe_darkness;
    // If both ailments are set, the severe one decides the chance.
    if (!is_severe && !(status & ailment::darkness)) return false;
    return srnd(app) % 100 < (is_severe ? kSevereChance : kChance);
}

}  // namespace seirinki
