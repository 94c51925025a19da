/*
 * Carries out the steps that skill effects are built from, on one target and with the actor's gear
 * bonuses. Stat changes and healing are requested with a delay from `total_wait()`, while states
 * and flags are written at once. The hit, once-per-action and extra-action flags live in `app`, so
 * they outlast a single `SkillEffect`.
 */
#include "battle/actions/skill_effect_handlers.h"

#include <utility>

#include "battle/actions/damage_requests.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "party/equipped_gear.h"
#include "state/game_lib.h"

namespace seirinki {

int SkillEffect::gear_bonus(GearEffect effect) const { return soubi_kouka_chk(app, actor, effect); }
// The remainder is at most 99, so a chance of 100 or more always succeeds.
bool SkillEffect::roll_chance(int chance) const { return srnd(app) % 100 < chance; }
bool SkillEffect::is_target_enemy() const { return IsBtlEnemy(app, target); }
bool SkillEffect::is_enemy_in_story_battle() const {
    return is_target_enemy() && !app.normalBtlMode;
}
void SkillEffect::mark_as_hit() const { app.attack_hit_flg = true; }

void SkillEffect::show_message(std::string_view text, int frames) const {
    BtlMessageReq(app, text, {}, frames);
}

// Adds `delay_frames` only after the request, so it postpones the next effect and not this one.
void SkillEffect::change_stat(int stat, int amount, int delay_frames, int max_turns) {
    BtlStatusChangeCtrl(app, target,
                        {.stat = stat,
                         .amount = amount,
                         .wait = total_wait(),
                         .min_turns = 5,
                         .max_turns = max_turns});
    wait += delay_frames;
}

// Leaves `wait` unchanged, so an effect that follows starts from the same delay; `extra_wait`
// shifts this request alone.
void SkillEffect::heal_hp(std::int64_t amount, int extra_wait) const {
    BtlDamageReqCtrl_O(app, target, {.amount = amount, .wait = total_wait() + extra_wait});
    app.isBtlDamageReq = true;
}

void SkillEffect::heal_ep(std::int64_t amount, int extra_wait) const {
    BtlDamageReqCtrl_O(
        app, target,
        {.amount = amount, .kind = damage_kind::ep, .wait = total_wait() + extra_wait});
    app.isBtlDamageReq = true;
}

// Adds the bits without clearing other states in the same word. A negative `counter` means that no
// turn count is set.
void SkillEffect::give_state(const TimedState& state, int turns) const {
    flag_word(app, target, state.word) |= state.bits;
    if (state.counter >= 0) BtlStatusCounterSet(app, target, state.counter, turns, turns);
    mark_as_hit();
}

int SkillEffect::stat_increase(int amount) const {
    return amount == kStatStep && gear_bonus(GearEffect::buff_doubling) ? kMaxStatChange : amount;
}

// Expects a positive amount and returns it negated; only an amount equal to `kStatStep` can grow
// to the maximum.
int SkillEffect::stat_reduction(int amount) const {
    return amount == kStatStep && gear_bonus(GearEffect::debuff_doubling) ? -kMaxStatChange
                                                                          : -amount;
}

// Sets the flag and returns the opposite of its old value, so later calls return false until the
// flag is cleared.
bool claim_once_per_action(GameLib& app) { return !std::exchange(app.oneChkKoukaFlg, true); }

void give_extra_action(SkillEffect& effect) {
    constexpr int kActsAtOnce = 99;
    GameLib& app = effect.app;
    if (effect.skill.param3 == kActsAtOnce) {
        app.two_active_flg_renzoku = true;
    } else {
        app.two_active_flg = true;
    }
    effect.mark_as_hit();
}

}  // namespace seirinki
