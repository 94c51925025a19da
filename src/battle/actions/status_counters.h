#pragma once

namespace seirinki {
struct GameLib;

// Every timed state of a battler has a counter that increases by 1 in each of the battler's turns.
// Once the counter reaches its start value, the state may end. At the end value, it always ends.

/// The counters, named after the states that they time.
namespace counter {
enum : int {
    poison = 0,
    darkness = 1,
    rampage = 2,
    mark = 3,
    sleep = 4,
    paralysis = 5,
    seal = 6,
    slow_skills = 7,
    confusion = 8,
    guard = 9,  ///< reflections and guards that work only once
    atk = 10,
    def = 11,
    agl = 12,
    mnd = 13,
    heals_each_turn = 14,
    double_damage = 15,
    blocks_energy = 16,
    flinched = 17,
    death_countdown = 18,
    mirror = 19,
    blocks_damage = 20,
    damage_is_one = 21,
    always_critical = 24,
    berserk = 25,
    counterattacks = 26,
    damage_reduced = 28,
    energy_immune = 29,
    critical = 30,
    covers_front = 32,
    petrified = 33,
    critical_up = 34,
    physical_immune = 37,
    next_damage_up = 39,
    stronger_if_repeated = 40,
    hunted = 41,
    critical_chance = 42,
    half_speed = 44,
    isolated = 46,
    mdef = 49,
    covers_all = 50,
    energy_damage_up = 51,
    provoked = 52,
    ailment_immune = 53,
    covers_two_rows = 54,
    thorns = 56,
    reckless = 57,
    cautious = 58,
    damaged_each_turn = 59,
};
}

/// The end value of a counter whose state lasts for the whole battle.
inline constexpr int kPermanent = 99;
/// The start and end value of a counter whose state still applies in the battler's next turn, and
/// ends when the turn after that begins.
inline constexpr int kThroughNextTurn = 2;

/// Selects one of the bit fields that hold a battler's timed states: `btl_chr_stat`, `btl_chr_flg`,
/// `btl_chr_flg2` or `btl_chr_flg3`.
enum class FlagWord : int { status, flags, flags2, flags3 };
int& flag_word(GameLib& app, int idx, FlagWord word);

/// A timed state and its counter.
struct TimedState {
    int counter;
    FlagWord word;
    int bits;
};

/// Starts the counter of a state. Equipment of the acting battler can change the duration.
void BtlStatusCounterSet(GameLib& app, int idx, int counter, int start, int end);
/// Resets the counter of a state that is over.
void reset_counter(GameLib& app, int idx, int counter);
/// Advances the counter of a state by one turn. Returns true if the state has ended. In that case
/// its bits are cleared, and a battler that recovers from an ailment may become resistant to it.
bool BtlStatusCounterCtrl(GameLib& app, int idx, const TimedState& state);
/// Copies the counter of a state from one battler to another.
void copy_counter(GameLib& app, int from, int to, int counter);
/// Makes a state last longer, up to the rest of the battle.
void prolong_state(GameLib& app, int idx, int counter, int turns);
/// Returns the number of turns until a state can end.
int GetBtlRemainingStatusCounter(const GameLib& app, int idx, int counter);

// Not called yet: the function below.

/// Starts a countdown after which a battler dies. Equipment can protect a party member from it
/// unless `ignores_protection` is true.
void BtlCountDownSet(GameLib& app, int idx, int turns, int wait, bool ignores_protection);

}  // namespace seirinki
