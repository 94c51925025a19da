#pragma once

#include <array>
#include <cstdint>

namespace seirinki {
struct GameLib;

/// The streams of random numbers. The crafting draws have one of their own, which goes on where it
/// stood after a restart; everything else shares the other.
enum class Stream : int { game, draws };

/// The four words a stream goes on from.
using Seed = std::array<std::int64_t, 4>;

/// The next number of the game's stream: 0 to 2,147,483,647.
int srnd(GameLib& app);
/// The same for rules that leave the game alone: they draw from luck that somebody lends them.
int srnd(Seed& luck);

/// The next number of a stream, below `max`. With a `max` of 0 it is any 32-bit number.
int srnd_i(GameLib& app, Stream stream, std::int64_t max);

/// Starts a stream anew; the same seed gives the same numbers.
Seed seed_of(int seed);
void set_seed(GameLib& app, Stream stream, int seed);
void set_seed(GameLib& app, Stream stream, const Seed& seed);
Seed get_seed(const GameLib& app, Stream stream = Stream::game);
/// Lends the game's stream to such a rule: `with_luck(app, [&](Seed& luck) { … })`.
template <class Rule>
auto with_luck(GameLib& app, Rule rule) {
    Seed luck = get_seed(app);
    const auto result = rule(luck);
    set_seed(app, Stream::game, luck);
    return result;
}

/// Seeds both streams from the time of day and remembers that of the draws in the system record.
void seed_streams(GameLib& app, int minute, int second, int millisecond);

/// Goes on with the draws as the system record remembers them. False when it remembers none: then
/// the stream starts from `millisecond`, and the record needs to be stored.
bool restore_draws(GameLib& app, int millisecond);

}  // namespace seirinki
