#include "battle/actions/status_counters.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/ailments.h"
#include "battle/actions/damage_requests.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "party/equipped_gear.h"
#include "state/battler_flags.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

std::int8_t to_turn_count(int turns) {
    return static_cast<std::int8_t>(std::clamp(turns, -99, 127));
}

/// Whether a counter belongs to a helpful state, which equipment can prolong for the party. A few
/// harmful states count as helpful, too, because their counters come after `heals_each_turn`.
bool is_helpful_state(int counter) {
    return counter == counter::guard ||
           (counter >= counter::heals_each_turn && counter != counter::mdef);
}

int actor_gear_value(const GameLib& app, GearEffect effect) {
    return soubi_kouka_chk(app, acting_battler(app), effect);
}

bool is_enemy_ailment(const GameLib& app, int idx, int counter) {
    return !IsBtlChr(app, idx) &&
           std::ranges::count(kAilmentKinds, counter, &AilmentKind::counter) > 0;
}

/// Returns the number of turns by which the acting battler's equipment prolongs a state: a helpful
/// state of the party, or an ailment of an enemy.
int extra_turns(const GameLib& app, int idx, int counter) {
    if (is_enemy_ailment(app, idx, counter))
        return actor_gear_value(app, GearEffect::ailment_and_debuff_duration);
    const bool is_supported =
        IsBtlChr(app, idx) && is_helpful_state(counter) && app.btl_com_dat == command::energy_skill;
    return is_supported ? actor_gear_value(app, GearEffect::support_state_duration) : 0;
}

/// Rolls whether a state ends this turn. This is possible once `count` reaches `start`, and becomes
/// more likely until `count` reaches `end`. Chances of up to 5 % count as 0.
bool roll_state_end(GameLib& app, int count, int start, int end) {
    if (count < start) return false;
    constexpr int kNegligibleChance = 5;
    const int chance = (count - start + 1) * (100 / std::max(1, end - start + 1));
    const bool succeeded = srnd(app) % 100 >= 100 - chance;
    return succeeded && chance > kNegligibleChance;
}

/// Ends an ailment. Enemies become resistant to it, and so do party members with the right
/// equipment.
void end_ailment(GameLib& app, int idx, int counter, int bits) {
    const bool had_ailment = app.btl_chr_stat[idx] & bits;
    const bool becomes_resistant =
        IsBtlEnemy(app, idx) ||
        (idx < app.player_max && soubi_kouka_chk(app, idx, GearEffect::resistance_after_ailment));
    // Only these can be blocked, although `BtlStatusCounterSet` also flags sleep.
    constexpr int kBlockableResistances[] = {counter::poison, counter::darkness, counter::rampage,
                                             counter::mark};
    const bool is_resistance_blocked = std::ranges::count(kBlockableResistances, counter) > 0 &&
                                       std::exchange(app.BtlIjyouNotTaiseiFlg[idx][counter], false);
    BtlStatusFlgOff(app, idx, bits);
    if (had_ailment && becomes_resistant && !is_resistance_blocked)
        app.btl_chr_flg3[idx] |= GetIjyouTaiseiFlg(bits);
}

}  // namespace

int& flag_word(GameLib& app, int idx, FlagWord word) {
    switch (word) {
        case FlagWord::flags:
            return app.btl_chr_flg[idx];
        case FlagWord::flags2:
            return app.btl_chr_flg2[idx];
        case FlagWord::flags3:
            return app.btl_chr_flg3[idx];
        default:
            return app.btl_chr_stat[idx];
    }
}

void BtlStatusCounterSet(GameLib& app, int idx, int counter, int start, int end) {
    const bool can_change = start >= 1 && end != kPermanent;
    const int reduction = can_change && is_enemy_ailment(app, idx, counter)
                              ? actor_gear_value(app, GearEffect::enemy_ailment_shortening)
                              : 0;
    const int extra = can_change ? extra_turns(app, idx, counter) - reduction : 0;
    // An enemy doesn't become resistant to an ailment that equipment has shortened. There are flags
    // for the first five counters. `end_ailment` ignores that of sleep.
    if (reduction && counter <= counter::sleep) app.BtlIjyouNotTaiseiFlg[idx][counter] = true;
    app.btl_chr_stat_counter[idx][counter] = 0;
    app.btl_stat_chk_start_cnt[idx][counter] = to_turn_count(start + extra);
    app.btl_stat_chk_max_cnt[idx][counter] = to_turn_count(end + extra);
}

void reset_counter(GameLib& app, int idx, int counter) {
    BtlStatusCounterSet(app, idx, counter, 0, 0);
}

bool BtlStatusCounterCtrl(GameLib& app, int idx, const TimedState& state) {
    constexpr int kAnyMark = ailment::mark | ailment::severe_mark;
    std::int8_t& count = app.btl_chr_stat_counter[idx][state.counter];
    const int start = app.btl_stat_chk_start_cnt[idx][state.counter];
    const int end = app.btl_stat_chk_max_cnt[idx][state.counter];
    const bool is_ailment = state.word == FlagWord::status;
    // Even permanent sleep is counted, so that it ends at some point.
    const bool is_sleep = is_ailment && state.bits == ailment::sleep;
    if (end != kPermanent || is_sleep) count = to_turn_count(count + 1);
    if (!roll_state_end(app, count, start, end)) return false;

    if (is_ailment) {
        end_ailment(app, idx, state.counter, state.bits);
    } else {
        flag_word(app, idx, state.word) &= ~state.bits;
    }
    reset_counter(app, idx, state.counter);
    // Equipment that marks its wearer as a target does so again as soon as the mark has ended.
    if (is_ailment && (state.bits & kAnyMark) && idx < app.player_max &&
        soubi_kouka_chk(app, idx, GearEffect::permanent_mark)) {
        mark_as_permanent_target(app, idx);
    }
    return true;
}

void copy_counter(GameLib& app, int from, int to, int counter) {
    for (auto* counts :
         {&app.btl_chr_stat_counter, &app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
        (*counts)[to][counter] = (*counts)[from][counter];
    }
}

void prolong_state(GameLib& app, int idx, int counter, int turns) {
    for (auto* counts : {&app.btl_stat_chk_start_cnt, &app.btl_stat_chk_max_cnt}) {
        auto& count = (*counts)[idx][counter];
        count = static_cast<std::int8_t>(std::clamp(count + turns, 0, kPermanent));
    }
}

int GetBtlRemainingStatusCounter(const GameLib& app, int idx, int counter) {
    return app.btl_stat_chk_start_cnt[idx][counter] - app.btl_chr_stat_counter[idx][counter];
}

void BtlCountDownSet(GameLib& app, int idx, int turns, int wait, bool ignores_protection) {
    if (!ignores_protection && soubi_kouka_chk(app, idx, GearEffect::death_countdown_immunity)) {
        MissDrawRequest(app, idx, wait);
        return;
    }
    app.btl_chr_flg[idx] |= battler_flag::death_countdown;
    BtlStatusCounterSet(app, idx, counter::death_countdown, turns, turns);
}

}  // namespace seirinki
