#include "battle/actions/damage_commit.h"

#include <algorithm>
#include <array>
#include <utility>

#include "battle/actions/ailments.h"
#include "battle/actions/counterattack.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/guards.h"
#include "battle/actions/normal_attack.h"
#include "battle/actions/overkill.h"
#include "battle/actions/poses.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battlers.h"
#include "battle/flow/defeat.h"
#include "battle/flow/enemies.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "battle/result/chests.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// A damage request that is being applied.
struct QueuedDamage {
    int target, kind;
    std::int64_t amount;
    /// Set by `defeat_or_save` if the target survives because of equipment that works only once.
    bool was_saved_by_gear = false;
};

/// Wakes a battler that has lost HP and turns it to face its opponents.
void wake_and_turn(GameLib& app, int idx) {
    if (app.other_flg & (action_flag::no_waking | action_flag::turn_start)) return;
    const int flags = app.btl_chr_flg[idx];
    if ((app.btl_chr_stat[idx] & ailment::sleep) && !(flags & battler_flag::just_asleep)) {
        BtlStatusFlgOff(app, idx, ailment::sleep);
        if (IsBtlEnemy(app, idx)) app.btl_chr_flg3[idx] |= battler_flag3::resists_sleep;
    }
    app.btl_chr_flg2[idx] &= ~battler_flag2::stats_rise_next_turn;
    if (app.btl_chr_vector[idx] && !(flags & battler_flag::turned_round)) face_opponents(app, idx);
}

void set_hp(GameLib& app, int idx, int hp) { app.btl_chr_hp[idx] = app.btl_chr_hp_write[idx] = hp; }

/// Kills a battler whose HP have reached 0, or leaves it 1 HP if anything saves it. Uses up
/// protections that work only once.
void defeat_or_save(GameLib& app, QueuedDamage& damage) {
    const int idx = damage.target;
    const SurvivalReason reason = survival_reason(app, idx, damage.kind, app.kuisibariFlg);
    if (reason == SurvivalReason::none) return BtlDeathSet(app, idx, DefeatReason::defeated);
    set_hp(app, idx, 1);
    if (reason == SurvivalReason::protection) app.kuisibariFlg = false;
    if (reason == SurvivalReason::one_time_gear) damage.was_saved_by_gear = true;
}

/// Returns the maximum HP of a battler whose equipment turns a tenth of the excess healing into
/// maximum HP. `hp` are its HP with the excess.
int grown_max_hp(int max_hp, std::int64_t hp) {
    constexpr int kMaxHp = 99'999;
    if (max_hp >= kMaxHp) return max_hp;
    return static_cast<int>(std::min<std::int64_t>(max_hp + (hp - max_hp) / 10, kMaxHp));
}

void apply_hp_change(GameLib& app, QueuedDamage& damage) {
    const int idx = damage.target;
    int& max_hp = app.btl_chr_hp_max[idx];
    std::int64_t hp = app.btl_chr_hp[idx] + damage.amount;
    if (is_practice_battle(app) && IsBtlEnemy(app, idx)) hp = max_hp;  // it can't be defeated
    if (hp > max_hp && soubi_kouka_chk(app, idx, GearEffect::max_hp_growth_on_overheal))
        max_hp = grown_max_hp(max_hp, hp);
    set_hp(app, idx, static_cast<int>(std::clamp<std::int64_t>(hp, 0, max_hp)));
    if (damage.amount >= 0) return;
    if (damage.kind != damage_kind::non_lethal && IsBtlEmyMimikku(app, idx))
        BtlEmyMimikkuOpen(app, idx);
    wake_and_turn(app, idx);
    if (app.btl_chr_hp[idx] <= 0) defeat_or_save(app, damage);
}

void apply_ep_change(GameLib& app, const QueuedDamage& damage) {
    const int idx = damage.target;
    app.btl_chr_sp[idx] = static_cast<int>(std::clamp<std::int64_t>(
        app.btl_chr_sp[idx] + damage.amount, 0, std::max(0, app.btl_chr_sp_max[idx])));
    app.btl_chr_sp_write[idx] = app.btl_chr_sp[idx];
}

/// Sets the counterattack flags if the equipment of a battler that was hit makes it counterattack.
void set_counterattack_flags(GameLib& app, int idx) {
    const bool can_react = !(app.btl_chr_stat[idx] & ailment::sleep) &&
                           !(app.btl_chr_flg3[idx] & battler_flag3::flinched);
    if (can_react && soubi_kouka_chk(app, idx, GearEffect::counter_on_hit)) {
        app.soubi_hangeki_flg = app.soubi_attack_hangeki_flg = true;
    }
    if (app.soubi_mcounter_flg && soubi_kouka_chk(app, idx, GearEffect::counter_on_block)) {
        app.soubi_hangeki_flg = app.soubi_dam_mukou_hangeki_flg = true;
    }
}

void apply_queued_damage(GameLib& app, QueuedDamage& damage) {
    const int idx = damage.target;
    if (app.btl_chr_hp[idx] < 1 || (app.btl_chr_flg[idx] & battler_flag::chest_opened)) return;
    if (is_gauge_kind(damage.kind)) {
        if (IsBtlChr(app, idx)) BtlBpAdd(app, idx, static_cast<int>(damage.amount));
    } else if (IsHpDamageType(damage.kind)) {
        apply_hp_change(app, damage);
    } else {
        apply_ep_change(app, damage);
    }
    const int character = IsBtlPlayer(app, idx) ? int{GetCharaID(app, idx)} : -1;
    if (character >= 0) set(app, saved::ep[character], app.btl_chr_sp[idx]);
    set_counterattack_flags(app, idx);
}

/// Whether a damage request allows its target to counterattack.
bool allows_counterattack(const GameLib& app, const QueuedDamage& damage,
                          bool always_counterattacks) {
    if (IsBtlChr(app, damage.target) == IsBtlChrActionTurn(app)) return false;
    if (always_counterattacks) return true;
    const bool is_attack =
        app.btl_com_dat == command::attack || app.soubi_hangeki_flg || app.soubi_ncounter_flg;
    const bool was_absorbed = app.nor_atk_heel_flg;
    const bool is_hit =
        damage.kind == damage_kind::hit || damage.kind == damage_kind::critical || was_absorbed;
    return is_attack && (is_hit || is_gear_counterattack(app));
}

void free_request(GameLib& app, int request) {
    auto& row = app.req_dam_tbl[request];
    row[request_column::target] = -1;
    row[request_column::actor] = row[request_column::kind] = 0;
}

/// Applies all queued damage requests. Returns the battler that may counterattack, or -1.
int apply_all_damage(GameLib& app, DamageCause cause) {
    int counterattacker = -1;
    // Equipment that works only once saves its wearer from all hits of this action.
    std::array<bool, kBattlers> saved_by_gear{};
    // The death of a battler can add more requests to the queue.
    for (int i = 0; i < app.dam_req_idx_max; ++i) {
        app.soubi_hangeki_flg = false;
        const auto& row = app.req_dam_tbl[i];
        const std::int64_t amount = std::exchange(app.req_dam_tbl_num[i], 0);
        QueuedDamage damage{row[request_column::target], row[request_column::kind], amount};
        if (damage.target == -1) continue;
        const bool always_counterattacks =
            IsBtlChr(app, damage.target) &&
            (app.btl_chr_flg[damage.target] & battler_flag::counterattacks);
        apply_queued_damage(app, damage);
        if (damage.was_saved_by_gear) saved_by_gear[damage.target] = true;
        if (cause == DamageCause::action &&
            allows_counterattack(app, damage, always_counterattacks)) {
            const bool has_one_target =
                BtlNormalAttackRangeGet(app, acting_battler(app)) == range_code::single;
            // Of several targets, only the first one counterattacks.
            if (has_one_target || counterattacker == -1) counterattacker = damage.target;
            app.nor_atk_heel_flg = false;
        }
        free_request(app, i);
    }
    for (int idx = 0; idx < kBattlers; ++idx) {
        if (saved_by_gear[idx]) app.BtlNotDeathFlg[idx] = false;
    }
    app.dam_req_idx_max = 0;
    return counterattacker;
}

void clear_action_flags(GameLib& app) {
    if (!(app.other_flg & action_flag::actor_is_gone)) {
        app.btl_chr_flg[acting_battler(app)] &= ~battler_flag::skill_prepared;
    }
    for (int& flags : app.btl_chr_flg) flags &= ~battler_flag::attacking;
    for (int& flags : app.btl_chr_flg2) flags &= ~battler_flag2::pursues;
    BtlNormalAttackFlgClear(app);
    app.other_flg &= ~(action_flag::critical_hit | action_flag::no_waking);
}

}  // namespace

void BtlDamageCommit(GameLib& app, DamageCause cause) {
    app.btl_pha = battle_phase::after_action;
    const int counterattacker = app.bcombo_ply_flg2 ? -1 : apply_all_damage(app, cause);
    if (counterattacker != -1) BtlCounterAttackChk(app, counterattacker);
    if (cause == DamageCause::action && app.btl_pha == battle_phase::after_action)
        clear_action_flags(app);
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {  // update their poses
        if (app.btl_chr_hp_write[idx] > 0) BtlChrStatusMotionChk(app, idx);
    }
}

}  // namespace seirinki
