/*
 * Turns the damage of a draining skill into gains for its user or the user's side.
 * `BtlActionDrain` goes through the targets of the action and calls `DrainCtrl` for each one that
 * the effect reaches, with a growing delay so that the gains appear one after another. `DrainCtrl`
 * reads from the skill's parameters who gains what, and the helpers queue the gains as positive
 * requests. The two functions at the end are separate checks of battler flags.
 */
#include "battle/actions/drain.h"

#include <algorithm>

#include "battle/actions/companions.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/evasion.h"
#include "battle/actions/living_battlers.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "data/tables/ailments.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// `kFramesAfterHit` delays the drain effect after the hit, and `kGainFrames` is how long most EP
// and gauge gains are shown.
constexpr int kFramesAfterHit = 46, kGainFrames = 40;

/// Shows that a battler gains what a skill has drained, once per battler and action.
void show_drain_effect(GameLib& app, int idx, int wait) {
    constexpr int kSummonedDrainEffect = 80, kDrainEffect = 926;
    if (!IsBtlEffectDrawOk(app) || app.BtlDrainEfeDrawflg[idx]) return;
    app.BtlDrainEfeDrawflg[idx] = true;
    const int effect_id =
        app.selectSkillIdx == kFourCompanionsSkill ? kSummonedDrainEffect : kDrainEffect;
    request_effect_on(app, idx, {.effect_id = effect_id, .wait = wait}, kCurrentPosition);
}

/// Returns a drained amount, increased by the actor's equipment. Returns at least 1.
std::int64_t with_gear_bonus(const GameLib& app, std::int64_t amount) {
    // A drain of 7 with a bonus of 20 becomes 7 + 140 / 100 = 8. The minimum of 1 means that a
    // drain whose percentage rounds down to 0 still restores a point.
    amount += amount * soubi_kouka_chk(app, acting_battler(app), GearEffect::drain_bonus) / 100;
    return std::max<std::int64_t>(1, amount);
}

/// Returns 0 if the divisor isn't positive.
std::int64_t quotient(std::int64_t damage, int divisor) {
    return divisor > 0 ? damage / divisor : 0;
}

void give_drained_ep(GameLib& app, const SkillRow& skill, std::int64_t amount, int wait) {
    constexpr int kOnlyParty[] = {99, 100}, kRaisesAtk = 98, kDelayFrames = 14;
    const int actor = acting_battler(app);
    const bool only_party = std::ranges::count(kOnlyParty, skill.param3) > 0;
    // With these two values of `param3`, an enemy's drain gives nothing and shows no effect.
    if (only_party && !IsBtlChrActionTurn(app)) return;
    show_drain_effect(app, actor, wait);
    const auto queued_amount = BtlDamageReqCtrl(
        app, actor,
        {.amount = amount, .kind = damage_kind::ep, .frames = kGainFrames, .wait = wait});
    // The request is only queued, so the displayed EP don't include it yet and it has to be added
    // here. With 180 EP shown, 30 queued and a maximum of 200, the EP count as filled. The
    // returned amount is used because the target's protections may have changed the original one.
    const bool fills_ep = app.btl_chr_sp_write[actor] + queued_amount >= app.btl_chr_sp_max[actor];
    if (skill.param3 != kRaisesAtk || !fills_ep) return;
    BtlStatusChangeCtrl(
        app, actor, {.stat = stat_id::atk, .amount = kMaxStatChange, .wait = wait + kDelayFrames});
}

/// Returns the amount that each battler gets from a drain for the whole side. Skills that restore
/// HP and EP give everyone the full amount. All others split it among the living battlers.
std::int64_t ally_share(const SkillRow& skill, std::int64_t damage, int living_count) {
    constexpr int kRateIsDivisor = 99;
    const int rate = skill.param2;
    const std::int64_t percentage = damage * rate / 100;
    if (skill.param1 == drain_gain::all_hp_and_ep) return percentage;
    // For 1000 damage, a rate of 20 and 4 living battlers, the percentage is 200, so each gets 50.
    // If `param3` is 99, the rate is a divisor instead: 1000 / 20 = 50, so each gets 12.
    return quotient(skill.param3 == kRateIsDivisor ? quotient(damage, rate) : percentage,
                    living_count);
}

void give_ally_share(GameLib& app, const SkillRow& skill, int idx, std::int64_t damage,
                     int living_count, int wait) {
    constexpr int kDelayFrames = 48, kEpDelayFrames = 63;
    // Has to come before `with_gear_bonus`, which would turn a drain of 0 into 1 point.
    if (damage == 0) return MissDrawRequest(app, idx, wait + kDelayFrames);
    const auto share = with_gear_bonus(app, ally_share(skill, damage, living_count));
    const bool gives_only_ep = skill.param1 > drain_gain::all_hp;  // no skill has such a value yet
    if (gives_only_ep) {
        BtlDamageReqCtrl(app, idx,
                         {.amount = share, .kind = damage_kind::ep, .wait = wait + kDelayFrames});
        return;
    }
    BtlDamageReqCtrl_O(app, idx, {.amount = share, .wait = wait + kDelayFrames});
    // Summoned battlers receive the HP but no EP.
    if (skill.param1 != drain_gain::all_hp_and_ep || is_summoned(app, idx)) return;
    const int ep_divisor = skill.param3;
    // The EP come from the whole damage, not from the HP share: 1000 damage with a divisor of 50
    // gives 20 EP. They appear 15 frames after the HP.
    BtlDamageReqCtrl(app, idx,
                     {.amount = with_gear_bonus(app, quotient(damage, ep_divisor)),
                      .kind = damage_kind::ep,
                      .frames = kGainFrames,
                      .wait = wait + kEpDelayFrames});
}

void give_shares_to_side(GameLib& app, const SkillRow& skill, std::int64_t damage, int wait) {
    constexpr int kIntervalFrames = 10;
    const int actor = acting_battler(app);
    const bool party = IsBtlChrActionTurn(app);
    // Counted once before the loop, so the share of an ally that blocks energy is lost rather than
    // split among the others.
    const int living_count =
        BtlLivingCountGet(app, party ? BattlerGroup::party : BattlerGroup::enemies);
    const int end = party ? app.btl_ply_max : app.btl_chr_max;
    for (int idx = party ? 0 : app.btl_ply_max; idx < end; ++idx) {
        int receiver = idx;  // or the actor, if this ally reflects energy
        if ((app.btl_chr_flg2[idx] & battler_flag2::energy_mirror) && idx != actor) {
            BtlReflectEffect(app, idx, wait + kFramesAfterHit);
            // The reflection takes time, so this also delays all allies that come after this one.
            wait += kReflectionFrames;
            receiver = actor;
        } else if (app.btl_chr_flg[idx] & battler_flag::blocks_energy) {
            MissDrawRequest(app, idx, 0);
            // Skips the interval below, so a blocking ally doesn't delay the others.
            continue;
        }
        if (app.btl_chr_hp[receiver] > 0) {
            show_drain_effect(app, receiver, wait + kFramesAfterHit);
            give_ally_share(app, skill, receiver, damage, living_count, wait);
        }
        wait += kIntervalFrames;
    }
}

}  // namespace

void BtlActionDrain(GameLib& app) {
    constexpr int kIntervalFrames = 15, kSideIntervalFrames = 45;
    BtlEffectWaitClear(app);
    const bool heals_side = skill_row(app.selectSkillIdx).param1 == drain_gain::all_hp_and_ep;
    // Starts from the delay of the last damage, so the gains follow the hits.
    int wait = app.lastDamageWait;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx == -1 || IsBtlKoukaMukou(app, idx)) continue;
        // The stored damage may be negative, but `DrainCtrl` calculates gains from a positive
        // amount. For a drain that restores the whole side, every target here leads to another
        // round of shares.
        DrainCtrl(app, std::abs(app.btl_chr_drain_damage[idx]), wait);
        wait += heals_side ? kSideIntervalFrames : kIntervalFrames;
    }
    app.btlCountTime = 0;
    app.btl_damage_point = 0;
    app.btl_pha = battle_phase::after_effects;
}

void DrainCtrl(GameLib& app, std::int64_t damage, int wait) {
    const int actor = acting_battler(app);
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const int gain = skill.param1, drained_percent = skill.param2;
    const auto amount = with_gear_bonus(app, damage * drained_percent / 100);
    // The old target isn't restored, so a caller that still needs it has to keep it.
    app.Attack_Target = actor;
    switch (gain) {
        case drain_gain::own_hp:
            show_drain_effect(app, actor, wait + kFramesAfterHit);
            BtlDamageReqCtrl_O(app, actor, {.amount = amount, .wait = wait + kFramesAfterHit});
            break;
        case drain_gain::own_ep:
            give_drained_ep(app, skill, amount, wait + kFramesAfterHit);
            break;
        case drain_gain::own_gauge:
            if (!IsBtlChrActionTurn(app)) break;  // enemies have no break gauge
            // The gauge gets the damage itself. The skill's percentage and the equipment bonus in
            // `amount` don't apply.
            BtlDamageReqCtrl(app, actor,
                             {.amount = std::max<std::int64_t>(1, damage),
                              .kind = damage_kind::gauge,
                              .frames = kGainFrames,
                              .wait = wait + kFramesAfterHit});
            break;
        default:
            give_shares_to_side(app, skill, damage, wait);
    }
}

// One flag from any of the three groups is enough. They also include guards that aren't limited to
// energy, such as `physical_mirror`, `blocks_damage` and `hit_immune`.
bool IsMagicReflectAndMukouFlg(const GameLib& app, int idx) {
    constexpr int kGuardFlags =
        battler_flag::reflects_energy | battler_flag::blocks_energy | battler_flag::blocks_damage;
    constexpr int kGuardFlags2 = battler_flag2::energy_mirror | battler_flag2::physical_mirror;
    constexpr int kGuardFlags3 = battler_flag3::skill_immune_once | battler_flag3::absorbs_fire |
                                 battler_flag3::absorbs_water | battler_flag3::energy_immune_once |
                                 battler_flag3::absorbs_wind | battler_flag3::hit_immune;
    return (app.btl_chr_flg[idx] & kGuardFlags) || (app.btl_chr_flg2[idx] & kGuardFlags2) ||
           (app.btl_chr_flg3[idx] & kGuardFlags3);
}

bool IsAllowedToEmyTaiseiGet(const GameLib& app, int idx) {
    // Keeps the bits that the target has and the actor lacks: 0110 against 0010 leaves 0100. The
    // list then filters out the flags that aren't resistances.
    const int missing_resistances = app.btl_chr_flg3[idx] & ~app.btl_chr_flg3[acting_battler(app)];
    return std::ranges::any_of(GDAT::stat_taisei_darw_list,
                               [&](int resistance) { return missing_resistances & resistance; });
}

}  // namespace seirinki
