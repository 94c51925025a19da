#pragma once

#include <array>
#include <cstdint>

namespace seirinki {
struct GameLib;

/// The two streams of random numbers. The crafting draw, in which the player buys random equipment,
/// has a stream of its own, which is saved and continues after a restart. Everything else uses
/// `game`.
enum class Stream : int { game, draws };

/// The state of a stream: the four words from which it makes the next number.
using Seed = std::array<std::int64_t, 4>;

/// Returns the next number of the game's stream: 0 to 2,147,483,647.
int srnd(GameLib& app);
/// Like the overload above, but takes the number from `luck`. For rules that may not change the
/// game's stream.
int srnd(Seed& luck);

/// Returns the next number of a stream, below `max`. If `max` is 0, returns any 32-bit number.
int srnd_i(GameLib& app, Stream stream, std::int64_t max);

/// Returns the initial state of a stream for `seed`. The same seed always gives the same numbers.
Seed seed_of(int seed);
/// Sets a stream to the initial state for a seed, or to a given state.
void set_seed(GameLib& app, Stream stream, int seed);
void set_seed(GameLib& app, Stream stream, const Seed& seed);
/// Returns the current state of a stream.
Seed get_seed(const GameLib& app, Stream stream = Stream::game);
/// Runs a rule that takes its random numbers from a `Seed&`, and makes it use the game's stream:
/// `with_luck(app, [&](Seed& luck) { … })`.
template <class Rule>
auto with_luck(GameLib& app, Rule rule) {
    Seed luck = get_seed(app);
    const auto result = rule(luck);
    set_seed(app, Stream::game, luck);
    return result;
}

/// Seeds both streams from the time of day, and stores the state of `Stream::draws` in the system
/// record.
void seed_streams(GameLib& app, int minute, int second, int millisecond);

/// Restores `Stream::draws` from the system record. If the record contains no state, seeds the
/// stream from `millisecond` and returns false. The caller then has to store the record.
bool restore_draws(GameLib& app, int millisecond);

}  // namespace seirinki
