/*
 * Brings dead battlers back and calculates the strength of healing. `BtlRevivalSet` clears the old
 * states, sets HP, puts the battler back into the turn queue and then branches into the steps for
 * party members or enemies. These rely on the states being cleared and the HP being set already.
 * The two healing functions at the end are independent of that and only read the state.
 */
#include "battle/actions/revival.h"

#include <algorithm>

#include "battle/actions/living_battlers.h"
#include "battle/actions/permanent_effects.h"
#include "battle/actions/poses.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/enemy_areas.h"
#include "battle/flow/timeline.h"
#include "battle/formations.h"
#include "battle/motions.h"
#include "data/tables/skills.h"
#include "party/equipped_gear.h"
#include "party/formations.h"
#include "state/battler_flags.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

/// Returns the HP of a revived battler: `percent` of its maximum HP, or `fixed_hp` if `percent` is
/// 0. The battler's own equipment can replace the percentage.
int revived_hp(const GameLib& app, int idx, int percent, int fixed_hp) {
    const int max_hp = app.btl_chr_hp_max[idx];
    // This effect comes first and overrides both the percentage and the fixed amount.
    if (soubi_kouka_chk(app, idx, GearEffect::frailty)) return kFrailMaxHp;
    // The inner `max` keeps the upper bound at 1 or more, because `std::clamp` requires bounds in
    // ascending order.
    if (percent < 1) return std::clamp(fixed_hp, 1, std::max(1, max_hp));
    // The equipment's percentage replaces the given one even if it is lower, and has no influence
    // on revivals with fixed HP.
    const int gear_percent = soubi_kouka_chk(app, idx, GearEffect::hp_on_own_revival);
    return std::max(1, BtlHpCalc(max_hp, std::min(100, gear_percent ? gear_percent : percent)));
}

/// Clears all states of a dead battler, except the flags for prepared revivals and explosions,
/// metal bodies, companions and enemy variants.
void clear_states_for_revival(GameLib& app, int idx) {
    app.btl_chr_flg[idx] &= battler_flag::will_revive_partly;
    app.btl_chr_flg2[idx] &= battler_flag2::explodes_on_death | battler_flag2::metal_body |
                             battler_flag2::summoned | battler_flag2::large_variant |
                             battler_flag2::rapid_variant;
    app.btl_chr_flg3[idx] &=
        battler_flag3::will_revive_with_full_hp | battler_flag3::will_revive_with_full_hp_and_ep;
    app.btl_chr_stat[idx] = 0;
}

void restore_party_member(GameLib& app, int idx) {
    --app.btl_ply_death;
    app.sys->stage.stop_party_animation(app, idx, party_motion::damage);
    app.sys->stage.stop_party_animation(app, idx, party_motion::death);
    const int percent = soubi_kouka_chk(app, idx, GearEffect::auto_revival_with_ep);
    // Without both the equipment and this flag, EP stays as it was.
    if (percent && app.mp_rereize_flg) {
        app.btl_chr_sp[idx] = app.btl_chr_sp_write[idx] =
            BtlHpCalc(app.btl_chr_sp_max[idx], percent);
    }
    // The permanent states from equipment were wiped with the others, so they are given again. The
    // pose is chosen last because it depends on the new HP and ailments.
    BtlJyouchuuKoukaChk(app, idx);
    BtlChrStatusMotionChk(app, idx);
}

void restore_enemy(GameLib& app, int idx) {
    const int enemy_index = idx - app.btl_ply_max;
    const auto& row = app.monster_dat_tbl[enemy_index];
    app.btl_chr_vector[idx] = 0;
    ++app.btl_emy_max;
    app.btl_chr_death_turn[enemy_index] = 0;
    app.btl_emy_zoku[enemy_index] = static_cast<std::int8_t>(row[enemy_row::element]);
    // A negative area means the enemy holds no place, so there is none to occupy.
    if (app.btl_chr_area[idx] >= 0) {
        BtlEmyAreaDataSet(app, app.btl_chr_area[idx], idx, app.btl_chr_size[idx]);
    }
    app.btl_emy_ev_cnt[enemy_index] = {};
    app.btl_emy_ev_chk[enemy_index] = {};
    app.btl_emy_act_keep[enemy_index] = {};
    // `two_actions` is not among the flags kept by `clear_states_for_revival`, so it is set again
    // from the enemy's traits.
    if (row[enemy_row::traits] & enemy_trait::double_action) {
        app.btl_chr_flg2[idx] |= battler_flag2::two_actions;
    }
    face_opponents(app, idx);
    app.sys->stage.raise_from_ground(app, idx, 0);
    app.sys->stage.animate_enemy(app, enemy_index, enemy_motion::reset);
}

}  // namespace

int BtlRevivalSet(GameLib& app, int idx, int percent, int fixed_hp) {
    if (is_isolated(app, idx)) return 0;  // isolated, but not dead
    // Must be read before `clear_states_for_revival`, which erases both the flag and the ailment
    // tested here.
    const bool stays_out_of_queue =
        (app.btl_chr_flg2[idx] & battler_flag2::reviving_with_full_hp_and_ep) &&
        (app.btl_chr_stat[idx] & ailment::petrified);
    clear_states_for_revival(app, idx);
    app.btl_act_que_time_cnt[idx] = average_turn_length(app);
    app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = revived_hp(app, idx, percent, fixed_hp);
    const int queue_end = queue_length(app);  // without the revived battler
    // The new entry goes to index `queue_end`, so a queue that already has `kBattlers` entries
    // must not be extended.
    const bool has_queue_room = queue_end < kBattlers;
    --app.btl_chr_death;
    if (!stays_out_of_queue && has_queue_room)
        app.btl_act_que_tbl[queue_end] = static_cast<std::int16_t>(idx);
    if (IsBtlChr(app, idx)) {
        restore_party_member(app, idx);
        NowBtlJinkeiTypeSet(app);
    } else {
        restore_enemy(app, idx);
    }
    return app.btl_chr_hp[idx];
}

// Adds up the actor's healing bonuses; actors that are not players get only their MND change. With
// an MND change of 20, a healing bonus of 10 and 5 from the first equipment effect, a normal skill
// gets 35, but one that heals a percentage gets 5. The formation's share is added in both cases.
int BtlHealPowUpValue(GameLib& app, int actor) {
    const int mnd_change = total_stat_change(app, actor, stat_id::mnd);
    if (!IsBtlPlayer(app, actor)) return mnd_change;
    int sum = soubi_kouka_chk(app, actor, GearEffect::healing_and_ep_refund_bonus);
    // Skills that heal a percentage of the maximum HP don't depend on MND.
    const bool heals_percentage = IsSkillFlgSame(app.selectSkillIdx, SkillCode::percent_heal);
    if (!heals_percentage)
        sum += mnd_change + soubi_kouka_chk(app, actor, GearEffect::healing_bonus);
    if (JinkeiKoukaChk(app, actor, Formation::life_save))
        sum += jinkei_kouka_up_chk(app, actor, 50);
    return sum;
}

int heal_hp_damage_get(const GameLib& app, int skill, int actor, int target) {
    const int mnd = app.btl_chr_mnd[actor] + app.btl_chr_mnd2[actor];
    const int power = SkillPowerGet(app, actor, skill, skill_row(skill).power, target);
    // Multiplying in 64 bits avoids an `int` overflow, and the division drops the fraction: MND
    // 150 with power 75 gives 112.
    return static_cast<int>(std::int64_t{mnd} * power / 100);
}

}  // namespace seirinki
