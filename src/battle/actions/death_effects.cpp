/*
 * Carries out the prepared last actions of battlers whose real HP has run out.
 * `trigger_death_effects` goes through all battlers, clears the flags that prepared them, and
 * starts either a counterattack or an explosion. Both choose a command and a skill, calculate
 * damage and queue it as requests of the kind `redirected`, which can't be reflected or shared
 * again. If anything was triggered, the battle continues with the phase `after_effects`.
 */
#include "battle/actions/death_effects.h"

#include <algorithm>

#include "battle/action.h"
#include "battle/actions/counterattack.h"
#include "battle/actions/damage.h"
#include "battle/actions/damage_modifiers.h"
#include "battle/actions/damage_requests.h"
#include "battle/actions/skill_power.h"
#include "battle/actions/skill_properties.h"
#include "battle/flow/battler_effects.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "messages/battle.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

void counterattack_on_death(GameLib& app, int idx) {
    constexpr int kFrames = 120, kWait = 160;
    const int target = app.keep_act_chr_idx;
    show_battler_effect(app, kEffectCounterattack, idx);
    // The displayed HP counts here, because it already includes hits that have been shown but not
    // yet applied. Without a living target, only a message appears.
    if (!is_battler(target) || app.btl_chr_hp_write[target] < 1) {
        return BtlMessageReq(app, message::nobody_to_strike_back, {}, kFrames);
    }
    app.btl_com_dat = command::physical_skill;
    app.selectSkillIdx = kCounterattackSkill;
    BtlSkillCriticalChk(app, idx, target);
    std::int64_t damage = BtlBaceDamageGet(app, idx, target, AttackKind::physical);
    if (damage > 1) {  // 0 and 1, the usual damage to metal bodies, don't depend on the power
        const int power = skill_row(kCounterattackSkill).power;
        // A base damage of 240 with a power of 150 becomes 240 * 150 / 100 = 360. The lower limit
        // keeps a weak hit from being rounded down to 0.
        damage = damage * SkillPowerGet(app, idx, kCounterattackSkill, power, target) / 100;
        damage = std::clamp<std::int64_t>(damage, 1, kMaxDamage);
    }
    if (app.atk_critical_flg) app.btlCritiaclVibrationWait = kWait;
    BtlDamageReqCtrl_O(app, target,
                       {.amount = -damage, .kind = damage_kind::redirected, .wait = kWait});
    app.battle_efe_idx =
        static_cast<std::int16_t>(show_battler_effect(app, kEffectCounterattack, target));
    BtlMessageReq(app, message::counter, {}, kFrames);
}

void explode_on_death(GameLib& app, int idx) {
    constexpr int kFirstDelayFrames = 45, kIntervalFrames = 5;
    app.btl_com_dat = command::energy_skill;
    app.selectSkillIdx = special_skill::blast;
    int wait = kFirstDelayFrames;
    // Each target starts from the exploding battler's full maximum HP, so one target's reductions
    // don't carry over to the next.
    const int base_damage = app.btl_chr_hp_max[idx];
    for (int target = 0; target < app.btl_ply_max; ++target) {
        if (app.btl_chr_hp_write[target] < 1) continue;
        const Hit hit{current_action(app), idx, target};
        std::int64_t damage = BtlDamageChangeKoukaChk(app, hit, base_damage);
        if (app.btl_chr_flg[target] & battler_flag::guarding) damage /= 2;
        damage = std::clamp<std::int64_t>(damage, 1, kMaxDamage);
        BtlDamageReqCtrl_O(app, target,
                           {.amount = -damage, .kind = damage_kind::redirected, .wait = wait});
        // Defeated members take up no time: if the second of four is down, the others are hit
        // after 45, 50 and 55 frames.
        wait += kIntervalFrames;
    }
}

}  // namespace

bool trigger_death_effects(GameLib& app) {
    constexpr int kDeathEffectFlags =
        battler_flag2::counter_on_death | battler_flag2::explodes_on_death;
    const bool is_party_defeated = app.btl_ply_death == app.btl_ply_max;
    if (is_party_defeated) return false;
    bool any = false;
    for (int idx = 0; idx < app.btl_chr_max; ++idx) {
        int& flags = app.btl_chr_flg2[idx];
        if (app.btl_chr_hp[idx] > 0 || !(flags & kDeathEffectFlags)) continue;
        const bool is_counterattack =
            (flags & battler_flag2::counter_on_death) && IsBtlChr(app, idx);
        // Clearing both flags makes the effect happen once, even if this function is called again
        // while the battler is still down. `is_counterattack` has to be read before this.
        flags &= ~kDeathEffectFlags;
        if (is_counterattack) {
            counterattack_on_death(app, idx);
        } else {
            explode_on_death(app, idx);
        }
        any = true;
    }
    if (any) app.btl_pha = battle_phase::after_effects;
    return any;
}

}  // namespace seirinki
