#pragma once

namespace seirinki {
struct GameLib;

// Every timed state of a battler has a counter. It goes up once in each of the battler's turns;
// from its start on the state may end, and at its end it does.

/// Counters by the state that they hold.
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
};
}

/// The end of a state that lasts for the whole battle.
inline constexpr int kForGood = 99;

/// The words of bits that hold timed states.
enum class Word : int { status, marks, marks2, marks3 };
int& word_of(GameLib& app, int idx, Word word);

/// A state with its counter.
struct TimedState {
    int counter;
    Word word;
    int bits;
};

/// Starts a counter; equipment of whoever acts changes how long the state lasts. Set to 0 it rests.
void BtlStatusCounterSet(GameLib& app, int idx, int counter, int start, int end);
/// Counts one turn. True when the state has ended: its bits are gone, and whoever recovers from an
/// ailment may resist it from now on.
bool BtlStatusCounterCtrl(GameLib& app, int idx, const TimedState& state);
/// Turns that a state still lasts.
int GetBtlRemainingStatusCounter(const GameLib& app, int idx, int counter);

// Nobody calls these yet; each says what it is for.

/// Starts the count-down of a battler's fate. Equipment spares a member, unless it is `certain`.
void BtlCountDownSet(GameLib& app, int idx, int turns, int wait, bool certain);

}  // namespace seirinki
