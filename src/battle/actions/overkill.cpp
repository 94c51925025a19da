/*
 * Keeps a running total of queued damage in `dam_keep_tbl` and compares it with the battler's
 * current HP to recognise overkill. `BtlTotalDamageSet` has to add a hit before `BtlOverKillChk`
 * judges it, since the check reads only the total. The other functions decide why a battler keeps
 * 1 HP, and collect received healing that equipment later turns into damage. All running amounts
 * live in `GameLib` and are capped at `kMaxDamage`.
 */
#include "battle/actions/overkill.h"

#include <algorithm>

#include "battle/actions/damage_requests.h"
#include "battle/flow/battlers.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

bool is_overkilled(const GameLib& app, int idx) {
    return app.dam_keep_tbl[idx] >= app.btl_chr_hp[idx];
}

/// Restores EP of the actor for an overkill hit if its equipment has this effect.
void restore_ep_for_overkill(GameLib& app, int actor) {
    // The shared wait grows by this much after each restore, so several overkill hits in one
    // action queue their EP gains 20 frames apart: w, w + 20, w + 40.
    constexpr int kIntervalFrames = 20;
    const int percent = soubi_kouka_chk(app, actor, GearEffect::ep_recovery_on_overkill);
    if (!percent) return;
    app.btl_damage_point = BtlHpCalc(app.btl_chr_sp_max[actor], percent);
    BtlDamageReqCtrl_O(app, actor,
                       {.amount = app.btl_damage_point,
                        .kind = damage_kind::ep,
                        .wait = app.BtlOverKillHealWait + kDamageFrames});
    app.BtlOverKillHealWait += kIntervalFrames;
}

/// Whether this kind of loss leaves at least 1 HP.
bool is_harmless(int kind) {
    using namespace damage_kind;
    return kind == non_lethal || kind == non_lethal_hit || kind == non_lethal_critical;
}

}  // namespace

void BtlTotalDamageSet(GameLib& app, int idx, std::int64_t amount) {
    const bool heals = amount > 0;
    // Healing lowers the total, but once the total has reached the HP it no longer counts, so an
    // enemy already due to fall stays overkilled.
    if (heals && is_overkilled(app, idx)) return;
    const std::int64_t damage = -amount;
    auto& total_damage = app.dam_keep_tbl[idx];
    total_damage = std::min(total_damage + damage, kMaxDamage);
}

void BtlOverKillChk(GameLib& app, int idx, int kind) {
    // Battlers that can't die don't give a reward for overkill, and neither do redirected hits.
    if (BtlNonDeathChk(app, idx) || kind == damage_kind::redirected ||
        kind == damage_kind::never_reflected)
        return;
    if (!is_overkilled(app, idx)) return;
    if (!is_harmless(kind)) {
        ++app.over_kill_num[idx];
        return restore_ep_for_overkill(app, acting_battler(app));
    }
    // This hit leaves the enemy with 1 HP, so only count the damage up to there. If earlier hits
    // have already reduced its HP to 0, the total stays as it is.
    if (app.over_kill_num[idx] == 0) app.dam_keep_tbl[idx] = app.btl_chr_hp[idx] - 1;
}

bool BtlNonDeathChk(const GameLib& app, int idx) {
    return (app.btl_chr_flg[idx] & battler_flag::substitute) ||
           soubi_kouka_chk(app, idx, GearEffect::immortality);
}

SurvivalReason survival_reason(const GameLib& app, int idx, int damage_kind, bool is_cover_unused) {
    // The order matters: equipment that works once is reported only if neither the kind of loss
    // nor a lasting protection already explains the survival.
    if (is_harmless(damage_kind)) return SurvivalReason::harmless_loss;
    const bool is_saved_by_cover =
        is_cover_unused && (app.btl_chr_flg[idx] & battler_flag::covers_all);
    if (is_saved_by_cover || BtlNonDeathChk(app, idx)) return SurvivalReason::protection;
    const bool is_saved_by_gear =
        app.BtlNotDeathFlg[idx] && soubi_kouka_chk(app, idx, GearEffect::one_time_survival);
    return is_saved_by_gear ? SurvivalReason::one_time_gear : SurvivalReason::none;
}

void SetOverHealDamUpValue(GameLib& app, int idx, std::int64_t healing) {
    if (!IsBtlChr(app, idx) || healing <= 0) return;
    // The sum is formed in 64 bits and capped before it is narrowed to `int`.
    const auto add = [&](int& sum) { sum = static_cast<int>(std::min(sum + healing, kMaxDamage)); };
    add(app.BtlOverHealDamUpValue[idx]);
    if (soubi_kouka_chk(app, idx, GearEffect::received_healing_as_damage))
        add(app.BtlSoubiOverHealDamUpValue[idx]);
}

std::int64_t use_received_healing(GameLib& app, int idx) {
    const int rate = soubi_kouka_chk(app, idx, GearEffect::received_healing_as_damage);
    const std::int64_t damage = std::int64_t{app.BtlSoubiOverHealDamUpValue[idx]} * rate;
    // This only marks the stored healing as used and leaves the sum alone, so a second call
    // returns the same damage. A sum of 300 at rate 2 gives 600.
    if (damage > 0) app.BtlSoubiOverHealDamUpUse = true;
    return damage;
}

void BtlSoubiKoukaHealSet(GameLib& app, int idx, int percent, int wait) {
    constexpr int kEpDelayFrames = 20;
    BtlDamageReqCtrl(app, idx,
                     {.amount = BtlHpCalc(app.btl_chr_hp_max[idx], percent), .wait = wait});
    BtlDamageReqCtrl(app, idx,
                     {.amount = BtlHpCalc(app.btl_chr_sp_max[idx], percent),
                      .kind = damage_kind::ep,
                      .wait = wait + kEpDelayFrames});
}

}  // namespace seirinki
