/*
 * Turns one effect of a skill into results on its target: messages, timed changes of values,
 * healing requests and state bits. Requests for changes and healing start at `at()`, and of these
 * helpers only `change` moves `wait` forward, so the order of calls decides what shows when.
 */
#include "battle/actions/skill_effect.h"

#include "battle/actions/damage_requests.h"
#include "battle/actions/stat_changes.h"
#include "battle/flow/battlers.h"
#include "battle/flow/messages.h"
#include "common/random.h"
#include "party/worn.h"
#include "state/game_lib.h"

namespace seirinki {

int SkillEffect::worn(WornEffect effect) const { return soubi_kouka_chk(app, actor, effect); }
bool SkillEffect::by_luck(int chance) const { return srnd(app) % 100 < chance; }
bool SkillEffect::is_enemy() const { return IsBtlEnemy(app, target); }
bool SkillEffect::spares_target() const { return is_enemy() && !app.normalBtlMode; }
void SkillEffect::hit() const { app.attack_hit_flg = true; }

void SkillEffect::tell(std::string_view text, int time) const {
    BtlMessageReq(app, text, {}, time);
}

// Uses the current delay first and lengthens it afterwards. With `base` 20 and `wait` 0, two calls
// with `next` 14 start at frames 20 and 34.
void SkillEffect::change(int which, int amount, int next, int end) {
    BtlStatusChangeCtrl(app, target,
                        {.value = which, .amount = amount, .wait = at(), .start = 5, .end = end});
    wait += next;
}

void SkillEffect::heal_hp(std::int64_t amount, int later) const {
    BtlDamageReqCtrl_O(app, target, {.amount = amount, .wait = at() + later});
    app.isBtlDamageReq = true;
}

void SkillEffect::heal_ep(std::int64_t amount, int later) const {
    BtlDamageReqCtrl_O(app, target,
                       {.amount = amount, .kind = damage_kind::ep, .wait = at() + later});
    app.isBtlDamageReq = true;
}

// A negative `counter` marks a state without a turn counter, so `turns` is then ignored.
void SkillEffect::give(const TimedState& state, int turns) const {
    word_of(app, target, state.word) |= state.bits;
    if (state.counter >= 0) BtlStatusCounterSet(app, target, state.counter, turns, turns);
    hit();
}

// Only exactly one rank is doubled: 10 stays 10 even with the equipment.
int SkillEffect::raise_amount(int amount) const {
    return amount == kRank && worn(WornEffect::raises_more) ? kTopRank : amount;
}

int SkillEffect::lower_amount(int amount) const {
    return amount == kRank && worn(WornEffect::lowers_more) ? -kTopRank : -amount;
}

}  // namespace seirinki
