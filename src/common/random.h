#pragma once

#include <array>
#include <cstdint>

namespace seirinki {
struct GameLib;

/// The two streams of random numbers. The crafting draw, in which the player buys random equipment,
/// has a stream of its own, which is saved and continues after a restart. Everything else uses
/// `game`.
enum class RandomStream : int { game, prize_draws };

/// The state of a stream: the four words from which it makes the next number.
using Seed = std::array<std::int64_t, 4>;

/// Returns the next number of the game's stream: 0 to 2,147,483,647.
int srnd(GameLib& app);
/// Like the overload above, but takes the number from `seed`. For rules that may not change the
/// game's stream.
int srnd(Seed& seed);

/// Returns the next number of a stream, below `max`. If `max` is 0, returns any 32-bit number.
int srnd_i(GameLib& app, RandomStream stream, std::int64_t max);

/// Returns the initial state of a stream for `seed`. The same seed always gives the same numbers.
Seed initial_seed(int seed);
/// Sets a stream to the initial state for a seed, or to a given state.
void set_seed(GameLib& app, RandomStream stream, int seed);
void set_seed(GameLib& app, RandomStream stream, const Seed& seed);
/// Returns the current state of a stream.
Seed get_seed(const GameLib& app, RandomStream stream = RandomStream::game);
/// Runs a rule that takes its random numbers from a `Seed&`, and makes it use the game's stream:
/// `with_game_seed(app, [&](Seed& luck) { … })`.
template <class Rule>
auto with_game_seed(GameLib& app, Rule rule) {
    Seed seed = get_seed(app);
    const auto result = rule(seed);
    set_seed(app, RandomStream::game, seed);
    return result;
}

/// Seeds both streams from the time of day, and stores the state of `RandomStream::prize_draws` in
/// the system record.
void seed_random_streams(GameLib& app, int minute, int second, int millisecond);

/// Restores `RandomStream::prize_draws` from the system record. If the record contains no state,
/// seeds the stream from `millisecond` and returns false. The caller then has to store the record.
bool restore_prize_draw_seed(GameLib& app, int millisecond);

}  // namespace seirinki
