#include "battle/actions/drain.h"

#include <algorithm>
#include <utility>

#include "battle/actions/damage_requests.h"
#include "battle/actions/evasion.h"
#include "battle/actions/living.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "data/tables/ailments.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "effects/requests.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kAfterHit = 46, kGainFrames = 40;

/// What a drain restores, as given by the first parameter of the skill. `all_hp_and_ep` and the
/// values after it affect the user's whole side.
enum Gives : int { own_hp = 0, own_ep = 1, own_gauge = 2, all_hp_and_ep = 3, all_hp = 4 };

void show_drain(GameLib& app, int idx, int wait) {
    constexpr int kFirstTurnSkill = 999, kShadow = 80, kDrain = 926;
    if (!IsBtlEffectDrawOk(app) || std::exchange(app.BtlDrainEfeDrawflg[idx], true)) return;
    const int number = app.selectSkillIdx == kFirstTurnSkill ? kShadow : kDrain;
    request_effect_on(app, idx, {.number = number, .wait = wait}, kWhereItIs);
}

/// Returns `part`, increased by the actor's equipment and at least 1.
std::int64_t with_gear(const GameLib& app, std::int64_t part) {
    part += part * soubi_kouka_chk(app, acting_battler(app), WornEffect::drains_more) / 100;
    return std::max<std::int64_t>(1, part);
}

std::int64_t part_of(std::int64_t damage, int divisor) {
    return divisor > 0 ? damage / divisor : 0;
}

void give_ep(GameLib& app, const SkillRow& skill, std::int64_t amount, int wait) {
    constexpr int kOnlyParty[] = {99, 100}, kStrengthens = 98, kLater = 14;
    const int actor = acting_battler(app);
    const bool only_party = std::ranges::count(kOnlyParty, skill.param3) > 0;
    if (only_party && !IsBtlChrActionTurn(app)) return;
    show_drain(app, actor, wait);
    const auto filed = BtlDamageReqCtrl(
        app, actor, {.amount = amount, .kind = damage_kind::ep, .time = kGainFrames, .wait = wait});
    if (skill.param3 != kStrengthens) return;
    if (app.btl_chr_sp_write[actor] + filed < app.btl_chr_sp_max[actor]) return;
    BtlStatusChangeCtrl(app, actor,
                        {.value = changing::atk, .amount = kTopRank, .wait = wait + kLater});
}

/// Returns the amount that each battler gets from a drain for the whole side.
std::int64_t share_of(const SkillRow& skill, std::int64_t damage, int living) {
    constexpr int kDivides = 99;
    if (skill.param1 == all_hp_and_ep) return damage * skill.param2 / 100;
    const auto all =
        skill.param3 == kDivides ? part_of(damage, skill.param2) : damage * skill.param2 / 100;
    return part_of(all, living);
}

void give_share(GameLib& app, const SkillRow& skill, int idx, std::int64_t damage, int living,
                int wait) {
    constexpr int kLater = 48, kEpLater = 63;
    if (damage == 0) return MissDrawRequest(app, idx, wait + kLater);
    const auto share = with_gear(app, share_of(skill, damage, living));
    if (skill.param1 > all_hp) {
        BtlDamageReqCtrl(app, idx,
                         {.amount = share, .kind = damage_kind::ep, .wait = wait + kLater});
        return;
    }
    BtlDamageReqCtrl_O(app, idx, {.amount = share, .wait = wait + kLater});
    if (skill.param1 != all_hp_and_ep || is_summoned(app, idx)) return;
    BtlDamageReqCtrl(app, idx,
                     {.amount = with_gear(app, part_of(damage, skill.param3)),
                      .kind = damage_kind::ep,
                      .time = kGainFrames,
                      .wait = wait + kEpLater});
}

void give_all(GameLib& app, const SkillRow& skill, std::int64_t damage, int wait) {
    constexpr int kNext = 10;
    const int actor = acting_battler(app);
    const bool party = IsBtlChrActionTurn(app);
    const int living = BtlLivingCountGet(app, party ? Living::party : Living::enemies);
    const int end = party ? app.btl_ply_max : app.btl_chr_max;
    for (int idx = party ? 0 : app.btl_ply_max; idx < end; ++idx) {
        int receiver = idx;
        if ((app.btl_chr_flg2[idx] & mark2::mirror) && idx != actor) {
            BtlReflectEffect(app, idx, wait + kAfterHit);
            wait += kAfterMirror;
            receiver = actor;
        } else if (app.btl_chr_flg[idx] & mark::blocks_energy) {
            MissDrawRequest(app, idx, 0);
            continue;
        }
        if (app.btl_chr_hp[receiver] > 0) {
            show_drain(app, receiver, wait + kAfterHit);
            give_share(app, skill, receiver, damage, living, wait);
        }
        wait += kNext;
    }
}

}  // namespace

void BtlActionDrain(GameLib& app) {
    constexpr int kNext = 15, kNextForAll = 45;
    BtlEffectWaitClear(app);
    const bool for_all = skill_row(app.selectSkillIdx).param1 == all_hp_and_ep;
    int wait = app.lastDamageWait;
    for (int i = 0; i < app.tag_set_idx_max; ++i) {
        const int idx = app.btl_tag_set_tbl[i];
        if (idx == -1 || IsBtlKoukaMukou(app, idx)) continue;
        DrainCtrl(app, std::abs(app.btl_chr_drain_damage[idx]), wait);
        wait += for_all ? kNextForAll : kNext;
    }
    app.btlCountTime = 0;
    app.btl_damage_point = 0;
    app.btl_pha = battle_phase::action_over;
}

void DrainCtrl(GameLib& app, std::int64_t damage, int wait) {
    const int actor = acting_battler(app);
    const SkillRow skill = skill_row(app.selectSkillIdx);
    const auto part = with_gear(app, damage * skill.param2 / 100);
    app.Attack_Target = actor;
    if (skill.param1 == own_hp) {
        show_drain(app, actor, wait + kAfterHit);
        BtlDamageReqCtrl_O(app, actor, {.amount = part, .wait = wait + kAfterHit});
    } else if (skill.param1 == own_ep) {
        give_ep(app, skill, part, wait + kAfterHit);
    } else if (skill.param1 != own_gauge) {
        give_all(app, skill, damage, wait);
    } else if (IsBtlChrActionTurn(app)) {
        BtlDamageReqCtrl(app, actor,
                         {.amount = std::max<std::int64_t>(1, damage),
                          .kind = damage_kind::gauge,
                          .time = kGainFrames,
                          .wait = wait + kAfterHit});
    }
}

bool IsMagicReflectAndMukouFlg(const GameLib& app, int idx) {
    constexpr int kMarks = mark::reflects_energy | mark::blocks_energy | mark::blocks_damage;
    constexpr int kMarks2 = mark2::mirror | mark2::blow_mirror;
    constexpr int kMarks3 = mark3::skill_guard | mark3::absorbs_fire | mark3::absorbs_water |
                            mark3::no_energy_once | mark3::absorbs_wind | mark3::no_hits;
    return (app.btl_chr_flg[idx] & kMarks) || (app.btl_chr_flg2[idx] & kMarks2) ||
           (app.btl_chr_flg3[idx] & kMarks3);
}

bool IsAllowedToEmyTaiseiGet(const GameLib& app, int idx) {
    const int missing = app.btl_chr_flg3[idx] & ~app.btl_chr_flg3[acting_battler(app)];
    return std::ranges::any_of(GDAT::stat_taisei_darw_list,
                               [&](int resistance) { return missing & resistance; });
}

}  // namespace seirinki
