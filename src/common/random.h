#pragma once

#include <array>
#include <cstdint>

namespace seirinki {
struct GameLib;

/// The two streams of random numbers. The crafting draws have a stream of their own, which is
/// stored and goes on where it stood after a restart; everything else shares `game`.
enum class Stream : int { game, draws };

/// The state of a stream: the four words from which it makes the next number.
using Seed = std::array<std::int64_t, 4>;

/// The next number of the game's stream: 0 to 2,147,483,647.
int srnd(GameLib& app);
/// Returns the next number from `luck` instead. Rules that may not change the game take their
/// random numbers this way.
int srnd(Seed& luck);

/// The next number of a stream, below `max`. With a `max` of 0 it is any 32-bit number.
int srnd_i(GameLib& app, Stream stream, std::int64_t max);

/// Returns the state in which a stream starts for `seed`; the same seed gives the same numbers.
Seed seed_of(int seed);
/// Puts a stream into the state of a seed, or into a given state.
void set_seed(GameLib& app, Stream stream, int seed);
void set_seed(GameLib& app, Stream stream, const Seed& seed);
/// Returns the current state of a stream.
Seed get_seed(const GameLib& app, Stream stream = Stream::game);
/// Runs a rule that takes its random numbers from a `Seed&`, and has it use the game's stream:
/// `with_luck(app, [&](Seed& luck) { … })`.
template <class Rule>
auto with_luck(GameLib& app, Rule rule) {
    Seed luck = get_seed(app);
    const auto result = rule(luck);
    set_seed(app, Stream::game, luck);
    return result;
}

/// Seeds both streams from the time of day and notes the state of the draws in the system record.
void seed_streams(GameLib& app, int minute, int second, int millisecond);

/// Restores the stream of the draws from the system record. Returns false when the record holds no
/// state: the stream then starts from `millisecond`, and the record needs to be stored.
bool restore_draws(GameLib& app, int millisecond);

}  // namespace seirinki
