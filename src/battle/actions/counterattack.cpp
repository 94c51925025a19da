/*
 * Turns the target of an attack into the attacker of a normal attack. `BtlCounterAttackChk` tests
 * whether the battler is able to strike back, lets `IsBtlCounter` roll, and then overwrites the
 * state of the running action in `GameLib`: actor, command, skill, target, hit counts and timer.
 * The original action's values are not kept.
 */
#include "battle/actions/counterattack.h"

#include <algorithm>
#include <string>

#include "battle/actions/normal_attack.h"
#include "battle/actions/poses.h"
#include "battle/flow/battlers.h"
#include "battle/flow/enemies.h"
#include "battle/flow/messages.h"
#include "battle/flow/phases.h"
#include "battle/flow/targets.h"
#include "common/random.h"
#include "effects/battle_effects.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/roster.h"
#include "party/skills.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

/// Resets the hit and damage counts for the counterattack.
void reset_hit_counts(GameLib& app) {
    app.skl_combo_num = app.skl_combo_draw_num = app.skl_combo_draw_num_sub = 0;
    app.btlTotalDamage = app.addBtlTotalDamageReqIdx = app.addBtlTotalDamageWait = 0;
    app.addBtlTotalDamageWaitMax = 3;  // the same values as at the start of a turn
    app.btl_total_dam_roop_cnt = 1;
    app.norAtkCount = 0;
    app.atk_critical_flg = false;  // set by the hit that triggered the counterattack
}

void start_attack_timer(GameLib& app, int idx) {
    constexpr int kEnemyFrames = 40, kFramesWithoutEffects = 6;
    // Without effects a fixed short wait is enough. For a party member, both timers start at the
    // frame count of its own attack.
    if (!IsBtlEffectDrawOk(app)) {
        app.btlCountTime = kFramesWithoutEffects;
    } else if (IsBtlChr(app, idx)) {
        app.btlCountTime = app.startBtlCountTime =
            static_cast<std::int16_t>(frames_until_hit(app, idx));
    } else {  // `btlCountTime` is set when the enemy's attack is shown
        app.startBtlCountTime = kEnemyFrames;
    }
}

void announce_counterattack(GameLib& app, int idx) {
    if (IsBtlChr(app, idx)) return BtlMessageReq(app, message::counter, {}, 60);
    BtlMessageReq(app, message::counter_of(BtlEmyNameGet(app, idx)), {}, 40);
}

}  // namespace

bool is_gear_counterattack(const GameLib& app) {
    return app.soubi_attack_hangeki_flg || app.soubi_natk_kaihi_hangeki_flg ||
           app.soubi_dam_mukou_hangeki_flg;
}

bool IsBtlCounter(GameLib& app, int idx) {
    constexpr int kPassiveCounterattackSkill = 111;
    // This state decides before a random number is drawn. For battlers that fail the next check,
    // it is the sole way to counterattack.
    if (app.btl_chr_flg[idx] & battler_flag::counterattacks) return true;
    if (!IsBtlChr(app, idx)) return false;
    const int character = GetCharaID(app, idx);
    const bool always_counterattacks =
        is_gear_counterattack(app) ||
        (character >= 0 && IsSkillMaster(app, character, kPassiveCounterattackSkill));
    const int chance =
        always_counterattacks ? 100 : soubi_kouka_chk(app, idx, GearEffect::counter_chance);
    // A chance of 100 always succeeds, because a remainder of 100 stays below it, but the random
    // number is used up all the same.
    return srnd(app) % 100 < chance;
}

void BtlCounterAttackChk(GameLib& app, int idx) {
    constexpr int kHelplessAilments = ailment::paralysis | ailment::petrified;
    constexpr int kPreventingFlags = action_flag::counterattack | action_flag::actor_is_gone;
    const bool is_turned_away = app.btl_chr_vector[idx];
    if (app.btl_chr_hp[idx] < 1 || is_turned_away) return;
    // These checks come before the roll, so a battler that can't strike back uses up no random
    // number. The flag set further down makes this line stop an answer to a counterattack.
    if ((app.btl_chr_stat[idx] & kHelplessAilments) || (app.other_flg & kPreventingFlags)) return;
    if (!IsBtlCounter(app, idx)) return;

    // The attacker has to be read before the lines below enter `idx` as the acting battler;
    // afterwards the counterattack would be aimed at the counterattacker itself.
    const int attacker = acting_battler(app);
    reset_hit_counts(app);
    app.btl_pha = battle_phase::action;
    app.other_flg |= action_flag::counterattack;
    app.btl_act_chr_idx = app.act_chr_idx = static_cast<std::int16_t>(idx);
    app.btl_com_dat = command::attack;
    app.selectSkillIdx = kCounterattackSkill;
    app.btlAction = IsBtlChr(app, idx) ? action::party_attack : action::attack;
    app.btl_chr_flg[idx] |= battler_flag::attacking;
    app.nor_atk_all_flg = false;

    // The targets of the original attack are dropped first, so that the counterattack is aimed at
    // the attacker alone.
    BtlTargetReset(app);
    BtlTargetSet(app, attacker);
    start_attack_timer(app, idx);
    roll_attack(app, idx, attacker);
    if (IsBtlChr(app, idx)) {
        app.btl_keep_sp = app.btl_chr_sp_write[idx];  // for bonuses that depend on it
    } else {
        app.btl_chr_flg[attacker] &= ~battler_flag::attacking;
    }
    announce_counterattack(app, idx);
    play_attack_animation(app, idx);
}

}  // namespace seirinki
