/*
 * Turns the marks of fallen battlers into one closing attack each. deal_last_blows scans party and
 * enemies, uses up the marks and passes the index to strike_back or blow_up. Both put a command
 * and a skill number into app before they calculate damage, then queue it as a delayed request for
 * each target.
 */
#include "battle/actions/last_blows.h"

#include <algorithm>

#include "battle/action.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_points.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_rows.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "party/skills.h"
#include "say/battle.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

constexpr int kStrikesBack = 564;  ///< number of the effect for a counterattack

void strike_back(GameLib& app, int idx) {
    constexpr int kCounterSkill = 350, kFrames = 120, kWait = 160;
    const int target = app.keep_act_chr_idx;
    show_on_battler(app, kStrikesBack, idx);
    // The attacker may itself have fallen by now. The marks are already cleared, so the chance is
    // spent with only a message.
    if (!is_battler(target) || app.btl_chr_hp_write[target] < 1) {
        return BtlMessageReq(app, say::nobody_to_strike_back, {}, kFrames);
    }
    app.btl_com_dat = command::body_skill;
    app.selectSkillIdx = kCounterSkill;
    BtlSkillCriticalChk(app, idx, target, false);
    std::int64_t damage = BtlBaceDamageGet(app, idx, target, false);
    // A base of 0 or 1 is queued as it is, while scaled damage is at least 1. A base of 150 at 130
    // percent gives 150 * 130 / 100 = 195.
    if (damage > 1) {
        const int power = skill_row(kCounterSkill).power;
        damage = damage * SkillPowerGet(app, idx, kCounterSkill, power, target) / 100;
        damage = std::clamp<std::int64_t>(damage, 1, kMostDamage);
    }
    if (app.atk_critical_flg) app.btlCritiaclVibrationWait = kWait;
    BtlDamageReqCtrl_O(app, target,
                       {.amount = -damage, .kind = damage_kind::returned, .wait = kWait});
    app.battle_efe_idx = static_cast<std::int16_t>(show_on_battler(app, kStrikesBack, target));
    BtlMessageReq(app, say::counter, {}, kFrames);
}

void blow_up(GameLib& app, int idx) {
    constexpr int kBlast = 320, kFirst = 45, kNext = 5;
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = kBlast;
    int wait = kFirst;
    for (int target = 0; target < app.btl_ply_max; ++target) {
        if (app.btl_chr_hp_write[target] < 1) continue;
        std::int64_t damage =
            BtlDamageChangeKoukaChk(app, {action_now(app), idx, target}, app.btl_chr_hp_max[idx]);
        // Halving comes before the clamp, so a guarded hit of 1 becomes 0 and then 1 again.
        if (app.btl_chr_flg[target] & mark::guards) damage /= 2;
        damage = std::clamp<std::int64_t>(damage, 1, kMostDamage);
        BtlDamageReqCtrl_O(app, target,
                           {.amount = -damage, .kind = damage_kind::returned, .wait = wait});
        // Only living targets advance the delay: if battler 1 is down, battlers 0 and 2 get 45 and
        // 50 frames.
        wait += kNext;
    }
}

}  // namespace

bool deal_last_blows(GameLib& app) {
    constexpr int kPrepared = mark2::counter_on_death | mark2::blast_on_death;
    if (app.btl_ply_death == app.btl_ply_max) return false;
    bool any = false;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        int& marks = app.btl_chr_flg2[idx];
        if (app.btl_chr_hp[idx] > 0 || !(marks & kPrepared)) continue;
        const bool strikes = (marks & mark2::counter_on_death) && IsBtlChr(app, idx);
        // Cleared before the blow, so a later call can't trigger it again.
        marks &= ~kPrepared;
        strikes ? strike_back(app, idx) : blow_up(app, idx);
        any = true;
    }
    if (any) app.btl_pha = battle_phase::action_over;
    return any;
}

}  // namespace seirinki
