#include "battle/actions/multi_hit.h"

#include <algorithm>
#include <utility>

#include "battle/actions/damage.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/evasion.h"
#include "battle/actions/isolation.h"
#include "battle/actions/overkill.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/actions/stat_changes.h"
#include "battle/actions/status_reset.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "effects/skill_visuals.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// One hit of the skill: its index, the total number of hits, and its delay.
struct OneHit {
    int index, hit_count;
    int wait;  ///< frames until it is shown
};

/// Prepares the targets. Rolls once for each target whether all hits on it are critical.
void prepare_targets(GameLib& app) {
    app.tag_idx.fill(-1);
    app.btlCriticalFlgKeep = {};
    app.btlCriticalDrawReqFlg.fill(true);
    app.btlJakutenDrawReqFlg = {};
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx == -1) continue;
        BtlSkillCriticalChk(app, acting_battler(app), idx);
        app.btlCriticalFlgKeep[idx] = app.atk_critical_flg;
    }
    app.attack_hit_flg = true;
    app.other_flg &= ~action_flag::critical_hit;  // use the stored results instead
}

std::int64_t one_hit_damage(GameLib& app, int idx, const OneHit& hit) {
    const SkillRow skill = skill_row(app.selectSkillIdx);
    std::int64_t damage = 0;
    if (!IsBtlKoukaMukou(app, idx)) {
        damage = BtlSkillDamageGet(app, idx);
        damage += use_received_healing(app, acting_battler(app)) / hit.hit_count;
    }
    if (skill.effect1 == SkillCode::miss_chance) {
        if (srnd(app) % 100 < skill.param2) damage = 0;
    } else if (skill.effect2 == SkillCode::one_damage_first_hits && hit.index < skill.param2) {
        damage = 1;
    }
    if (!roll_miss_in_darkness(app)) return damage;
    ++app.BtlKurayamiMissCnt[idx];
    return 0;
}

void queue_marker(GameLib& app, int idx, int kind, int wait) {
    BtlDamageReqCtrl(app, idx, {.kind = kind, .frames = kMarkerFrames, .wait = wait});
}

/// Shows the markers for a weakness and a critical hit, each only once per target. Returns the
/// number of frames by which they delay the damage number.
int queue_hit_markers(GameLib& app, int idx, const OneHit& hit) {
    using namespace damage_kind;
    int extra_wait = 0, critical_kind = critical_marker;
    // `btlJakutenDrawReqFlg` is true once the marker has been shown. `btlCriticalDrawReqFlg` is the
    // opposite: true until its marker has been shown.
    if (app.isWeakAttack[idx] && !std::exchange(app.btlJakutenDrawReqFlg[idx], true)) {
        queue_marker(app, idx, weakness_marker, hit.wait);
        critical_kind = follow_up_critical_marker;
        extra_wait += kFramesAfterMarker;
    }
    if (!app.btlCriticalFlgKeep[idx]) return extra_wait;
    if (std::exchange(app.btlCriticalDrawReqFlg[idx], false)) {
        BtlCritiaclVibrationReq(app, hit.wait);
        queue_marker(app, idx, critical_kind, hit.wait);
    }
    return extra_wait + kFramesAfterMarker;
}

/// Some draining skills also raise the user's ATK if its EP were full at the start. Returns the
/// number of frames that this takes, or 0 if the skill doesn't do it.
int raise_atk_at_full_ep(GameLib& app, int wait) {
    constexpr int kRaisesAtk = 98, kAmount = 25;
    const int actor = acting_battler(app);
    const bool had_full_ep = app.btl_keep_sp == app.btl_chr_sp_max[actor];
    if (!had_full_ep || skill_row(app.selectSkillIdx).param3 != kRaisesAtk) return 0;
    BtlStatusChangeCtrl(app, actor, {.stat = stat_id::atk, .amount = kAmount, .wait = wait});
    app.attack_hit_flg = true;
    return kStatChangeFrames;
}

/// Queues the damage of a hit on one target and shows its effect. Returns the damage that the
/// target takes.
std::int64_t queue_one_hit(GameLib& app, int idx, const OneHit& hit) {
    app.atk_critical_flg = app.btlCriticalFlgKeep[idx];
    const std::int64_t damage = one_hit_damage(app, idx, hit);
    const bool is_critical = damage > 0 && app.btlCriticalFlgKeep[idx];
    const bool is_staggered = !IsBtlRandomSkill(app.selectSkillIdx) && IsBtlEffectDrawOk(app);
    int damage_wait = hit.wait + (is_staggered ? app.btl_req_wait_time[idx] : 0);
    if (damage > 0) damage_wait += queue_hit_markers(app, idx, hit);
    const std::int64_t queued_amount =
        BtlDamageReqCtrl_O(app, idx,
                           {.amount = -damage,
                            .kind = is_critical ? damage_kind::critical : damage_kind::hp,
                            .wait = damage_wait});
    app.btl_damage_point = queued_amount;
    app.lastDamageWait = damage_wait + kDamageFrames;
    if (IsBtlEffectDrawOk(app)) {
        const bool is_last = hit.index == hit.hit_count - 1;
        show_skill_hit(app, app.selectSkillIdx, idx, damage_wait, is_last);
    }
    return std::abs(queued_amount);
}

/// Deals a hit to one target. Returns by how many frames it delays the same hit on the next
/// targets.
int deal_one_hit(GameLib& app, int idx, const OneHit& hit) {
    const std::int64_t damage = queue_one_hit(app, idx, hit);
    if (damage) BtlComboNumAdd(app, acting_battler(app));
    if (!IsSkillFlgSame(app.selectSkillIdx, SkillCode::drain)) return 0;
    app.btl_chr_drain_damage[idx] += damage;  // for `BtlActionDrain`
    const int atk_frames = raise_atk_at_full_ep(app, hit.wait);
    app.lastDamageWait += atk_frames;
    return atk_frames;
}

/// Stores a copy of the target list in `btl_random_tag_tbl`, because `deal_all_hits` then replaces
/// the list with one that has an entry for each hit.
void copy_target_list(GameLib& app) {
    app.tag_set_idx_max_kp = app.tag_set_idx_max;
    std::copy_n(app.btl_tag_set_tbl.begin(),
                std::min<std::size_t>(app.tag_set_idx_max, app.btl_random_tag_tbl.size()),
                app.btl_random_tag_tbl.begin());
}

void deal_all_hits(GameLib& app, int flight_frames) {
    const int skill = app.selectSkillIdx, target_count = app.tag_set_idx_max;
    const bool picks_one_target = IsBtlRandomSkill(skill);
    copy_target_list(app);
    const int count = SklKougekiKaisuuGet(app, skill, acting_battler(app));
    BtlTargetReset(app);
    if (target_count < 1) return;
    if (skill_row(skill).effect1 == SkillCode::damage_at_hit_count) app.SkillHitNum = count;

    for (int index = 0; index < count; ++index) {
        OneHit hit{
            index, count,
            IsBtlEffectDrawOk(app) ? flight_frames + frames_to_damage(app, skill, index) : 0};
        // The hit lands on one random target or on all of them.
        const int first = picks_one_target ? srnd(app) % target_count : 0,
                  end = picks_one_target ? first + 1 : target_count;
        for (int i = first; i < end; ++i) {
            const int idx = BtlTargetSet(app, app.btl_random_tag_tbl[i]);
            if (idx == -1) continue;
            app.attack_hit_flg = true;
            if (IsDamageTypeSkill(skill)) hit.wait += deal_one_hit(app, idx, hit);
            ++app.BtlMultiAttackTargetCnt[idx];
        }
    }
    const bool were_all_hits_evaded = app.atk_kaihi_cnt == count;
    if (were_all_hits_evaded) app.atk_kaihi_flg = true;
}

}  // namespace

void BtlMultiAttackSkillCtrl(GameLib& app, int flight_frames) {
    if (IsBtlSkillMultiAttackType(app.selectSkillIdx)) {
        BtlEffectWaitClear(app);
        prepare_targets(app);
        deal_all_hits(app, flight_frames);
    }
    BtlStatChgEfeReqFlgReset(app);
}

}  // namespace seirinki
