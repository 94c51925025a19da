#pragma once

namespace seirinki {
struct GameLib;

// Every timed state of a battler has a counter, which goes up by 1 in each of the battler's turns.
// From its start value on the state may end; at its end value it does.

/// The counters, named after the state that each one times.
namespace counter {
enum : int {
    poison = 0,
    darkness = 1,
    rampage = 2,
    target = 3,
    sleep = 4,
    paralysis = 5,
    seal = 6,
    slow_skills = 7,
    confusion = 8,
    guard = 9,  ///< reflections and guards that work once
    atk = 10,
    def = 11,
    agl = 12,
    mnd = 13,
    heals_by_turn = 14,
    double_damage = 15,
    blocks_energy = 16,
    flinched = 17,
    counts_down = 18,
    mirror = 19,
    blocks_damage = 20,
    does_1 = 21,
    always_critical = 24,
    berserk = 25,
    counters = 26,
    less_damage = 28,
    no_energy = 29,
    critical = 30,
    covers_front = 32,
    rock = 33,
    critical_up = 34,
    no_blows = 37,
    next_damage_up = 39,
    harder_if_repeated = 40,
    hunted = 41,
    critical_chance = 42,
    half_speed = 44,
    isolated = 46,
    mdef = 49,
    covers_all = 50,
    energy_up = 51,
    provoked = 52,
    no_ailments = 53,
    covers_two_rows = 54,
    thorns = 56,
    reckless = 57,
    cautious = 58,
    hurt_at_turn = 59,
};
}

/// The end value of a counter whose state lasts for the whole battle.
inline constexpr int kForGood = 99;

/// The bit fields of a battler that hold timed states: `btl_chr_stat`, `btl_chr_flg`,
/// `btl_chr_flg2` and `btl_chr_flg3`.
enum class Word : int { status, marks, marks2, marks3 };
int& word_of(GameLib& app, int idx, Word word);

/// A state with its counter.
struct TimedState {
    int counter;
    Word word;
    int bits;
};

/// Starts the counter of a state. The equipment of the battler whose turn it is can change how long
/// the state lasts. `start` and `end` are 0 for a state that is over.
void BtlStatusCounterSet(GameLib& app, int idx, int counter, int start, int end);
/// Counts one turn of a state. Returns true when the state has ended: its bits are cleared, and a
/// battler that recovers from an ailment may resist it from now on.
bool BtlStatusCounterCtrl(GameLib& app, int idx, const TimedState& state);
/// Turns left until a state may end.
int GetBtlRemainingStatusCounter(const GameLib& app, int idx, int counter);

// Nobody calls these yet; each says what it is for.

/// Starts the countdown to a battler's fall. Equipment can spare a party member, unless the
/// countdown is `certain`.
void BtlCountDownSet(GameLib& app, int idx, int turns, int wait, bool certain);

}  // namespace seirinki
