/*
 * Times the states of battlers and ends them. `BtlStatusCounterSet` sets the count to 0 and stores
 * the turns between which the state may end, adjusted by equipment. `BtlStatusCounterCtrl` then
 * adds a turn per call, rolls with `ends_now`, and clears the state's bits, for ailments through
 * `recover`. The count and its two limits are separate arrays in `GameLib`, indexed by battler and
 * counter, and must be changed together.
 */
#include "battle/actions/counters.h"

#include <algorithm>
#include <cstdint>
#include <utility>

#include "battle/actions/ailment_kinds.h"
#include "battle/actions/ailments.h"
#include "battle/actions/damage_requests.h"
#include "battle/flow/battlers.h"
#include "common/random.h"
#include "party/worn.h"
#include "state/battler_marks.h"
#include "state/game_lib.h"

namespace seirinki {
namespace {

// Keeps the value within 8 bits: 300 becomes 127 instead of wrapping round. Negative values are
// allowed because equipment can shorten a state below 0 turns.
std::int8_t count_of(int turns) { return static_cast<std::int8_t>(std::clamp(turns, -99, 127)); }

/// Whether a counter belongs to a helpful state, which equipment can prolong for the party.
bool is_helpful(int counter) {
    // The test goes by number, so a new counter above `heals_by_turn` counts as helpful unless it
    // is excluded here as `mdef` is.
    return counter == counter::guard ||
           (counter >= counter::heals_by_turn && counter != counter::mdef);
}

/// Returns the number of turns by which the acting battler's equipment prolongs a state. Negative
/// if the equipment shortens it.
int more_turns(GameLib& app, int idx, int counter) {
    const auto worn = [&](WornEffect effect) {
        return soubi_kouka_chk(app, acting_battler(app), effect);
    };
    if (IsBtlChr(app, idx)) {
        return is_helpful(counter) && app.btl_com_dat == command::energy_skill
                   ? worn(WornEffect::longer_help)
                   : 0;
    }
    if (!std::ranges::count(kAilmentKinds, counter, &AilmentKind::counter)) return 0;
    const int fewer = worn(WornEffect::short_ailments);
    // For counters below `sleep`, `recover` reads this flag and then grants no resistance.
    if (fewer && counter <= counter::sleep) app.BtlIjyouNotTaiseiFlg[idx][counter] = true;
    return worn(WornEffect::longer_harm) - fewer;
}

/// Rolls whether a state ends this turn. This is possible once `count` reaches `start`, and becomes
/// more likely until `count` reaches `end`.
bool ends_now(GameLib& app, int count, int start, int end) {
    if (count < start) return false;
    constexpr int kHardlyAny = 5;
    // With start 2 and end 5, each turn adds 100 / 4 = 25: the chance is 25 % at count 2, 50 % at
    // 3, 75 % at 4 and 100 % at 5. A start and end of 0 give 100 % at once.
    const int chance = (count - start + 1) * (100 / std::max(1, end - start + 1));
    const int drawn = srnd(app) % 100;
    return chance > kHardlyAny && drawn >= 100 - chance;
}

/// Ends an ailment. Enemies become resistant to it, and so do party members with the right
/// equipment.
void recover(GameLib& app, int idx, int counter, int bits) {
    // Has to be read before `BtlStatusFlgOff` clears the bits.
    const bool held = app.btl_chr_stat[idx] & bits;
    const bool learns =
        IsBtlEnemy(app, idx) ||
        (idx < app.player_max && soubi_kouka_chk(app, idx, WornEffect::learns_resistance));
    // The exchange resets the flag while reading it, so it affects a single recovery.
    const bool barred =
        counter < counter::sleep && std::exchange(app.BtlIjyouNotTaiseiFlg[idx][counter], false);
    BtlStatusFlgOff(app, idx, bits);
    if (held && learns && !barred) app.btl_chr_flg3[idx] |= GetIjyouTaiseiFlg(bits);
}

}  // namespace

int& word_of(GameLib& app, int idx, Word word) {
    switch (word) {
        case Word::marks:
            return app.btl_chr_flg[idx];
        case Word::marks2:
            return app.btl_chr_flg2[idx];
        case Word::marks3:
            return app.btl_chr_flg3[idx];
        default:
            return app.btl_chr_stat[idx];
    }
}

void BtlStatusCounterSet(GameLib& app, int idx, int counter, int start, int end) {
    // A permanent state must keep its end value exactly: if equipment changed 99 to 98,
    // `BtlStatusCounterCtrl` would start to count it.
    const bool lengthens = start >= 1 && end != kForGood;
    const int more = lengthens ? more_turns(app, idx, counter) : 0;
    app.btl_chr_stat_counter[idx][counter] = 0;
    app.btl_stat_chk_start_cnt[idx][counter] = count_of(start + more);
    app.btl_stat_chk_max_cnt[idx][counter] = count_of(end + more);
}

bool BtlStatusCounterCtrl(GameLib& app, int idx, const TimedState& state) {
    constexpr int kTarget = ailment::target | ailment::severe_target;
    std::int8_t& count = app.btl_chr_stat_counter[idx][state.counter];
    const int start = app.btl_stat_chk_start_cnt[idx][state.counter];
    const int end = app.btl_stat_chk_max_cnt[idx][state.counter];
    const bool ailing = state.word == Word::status;
    // Permanent states stand still, except for the ailment sleep, whose count goes on.
    if (end != kForGood || (ailing && state.bits == ailment::sleep)) count = count_of(count + 1);
    if (!ends_now(app, count, start, end)) return false;

    if (ailing) {
        recover(app, idx, state.counter, state.bits);
    } else {
        word_of(app, idx, state.word) &= ~state.bits;
    }
    BtlStatusCounterSet(app, idx, state.counter, 0, 0);
    if (ailing && (state.bits & kTarget) && idx < app.player_max &&
        soubi_kouka_chk(app, idx, WornEffect::stays_marked)) {
        mark_for_good(app, idx);
    }
    return true;
}

int GetBtlRemainingStatusCounter(const GameLib& app, int idx, int counter) {
    // With start 3 and count 1, 2 turns are left. The result is negative once the count has passed
    // the start.
    return app.btl_stat_chk_start_cnt[idx][counter] - app.btl_chr_stat_counter[idx][counter];
}

void BtlCountDownSet(GameLib& app, int idx, int turns, int wait, bool certain) {
    if (!certain && IsBtlPlayer(app, idx) && soubi_kouka_chk(app, idx, WornEffect::no_countdown)) {
        MissDrawRequest(app, idx, wait);
        return;
    }
    app.btl_chr_flg[idx] |= mark::counts_down;
    // Equal limits leave no range for the roll: the chance jumps from 0 to 100 % when the count
    // reaches them.
    BtlStatusCounterSet(app, idx, counter::counts_down, turns, turns);
}

}  // namespace seirinki
