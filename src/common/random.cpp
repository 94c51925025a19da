/*
 * Draws repeatable random numbers from two xorshift128 streams, whose state lies in four parallel
 * arrays of `GameLib`, one for each word, indexed by stream. A draw copies the four words into a
 * `Seed`, advances it and writes it back. Draws from `prize_draws` also copy the new state to the
 * saved record, from which `restore_prize_draw_seed` can continue the sequence.
 */
#include "common/random.h"

#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

std::uint32_t low(std::int64_t word) { return static_cast<std::uint32_t>(word); }

/// Advances a stream by one step of xorshift128 and returns the new word.
std::int64_t advance(Seed& seed) {
    const auto [x, y, z, w] = seed;
    const std::int64_t t = x ^ (low(x) << 11);
    // The words move up one place and the oldest, `x`, drops out. `low` cuts the shifts to 32
    // bits, because the words are 64 bits wide.
    seed = {y, z, w, t ^ (low(t) >> 8) ^ w ^ (low(w) >> 19)};
    return seed[3];
}
std::int64_t advance(GameLib& app, RandomStream stream) {
    Seed seed = get_seed(app, stream);
    const std::int64_t word = advance(seed);
    set_seed(app, stream, seed);
    return word;
}

void store_prize_draw_seed(GameLib& app) {
    const Seed words = get_seed(app, RandomStream::prize_draws);
    for (int i = 0; i < 4; ++i)
        set(app, saved::prize_draw_random_state[i],
            static_cast<int>(words[static_cast<std::size_t>(i)]));
}

}  // namespace

int srnd(GameLib& app) {
    return with_game_seed(app, [](Seed& seed) { return srnd(seed); });
}

// The mask clears bit 31 and everything above, so the result is never negative: 0xFFFFFFFF gives
// 2,147,483,647.
int srnd(Seed& seed) { return static_cast<int>(advance(seed) & 0x7FFFFFFF); }

int srnd_i(GameLib& app, RandomStream stream, std::int64_t max) {
    const std::int64_t word = advance(app, stream);
    if (stream == RandomStream::prize_draws) store_prize_draw_seed(app);
    return static_cast<int>(max == 0 ? word : word % max);
}

Seed initial_seed(int seed) {
    // The products are cut off to 32 bits. The sums may need one more bit, but a `Seed` has room
    // for it.
    constexpr std::uint32_t kFactor = 1812433253;
    const auto mix = [](std::int64_t word) {
        return std::int64_t{low(word ^ (word >> 30)) * kFactor};
    };
    const std::int64_t x = mix(seed), y = mix(x) + 1, z = mix(y) + 2, w = mix(z) + 3;
    return {x, y, z, w};
}

void set_seed(GameLib& app, RandomStream stream, int seed) {
    set_seed(app, stream, initial_seed(seed));
}

void set_seed(GameLib& app, RandomStream stream, const Seed& seed) {
    const auto i = static_cast<std::size_t>(stream);
    app.srnd_x[i] = seed[0];
    app.srnd_y[i] = seed[1];
    app.srnd_z[i] = seed[2];
    app.srnd_w[i] = seed[3];
}

Seed get_seed(const GameLib& app, RandomStream stream) {
    const auto i = static_cast<std::size_t>(stream);
    return {app.srnd_x[i], app.srnd_y[i], app.srnd_z[i], app.srnd_w[i]};
}

void seed_random_streams(GameLib& app, int minute, int second, int millisecond) {
    set_seed(app, RandomStream::prize_draws, millisecond + 1);
    store_prize_draw_seed(app);
    // For example, 12 s and 345 ms give the seed 12,346.
    set_seed(app, RandomStream::game, second * 1000 + millisecond + 1);
    // Skips one number for each minute, so that the minute also changes the numbers that follow.
    for (int i = 0; i < minute; ++i) srnd(app);
}

bool restore_prize_draw_seed(GameLib& app, int millisecond) {
    Seed words{};
    // Words are stored as `int`, so a large one comes back negative. `low` turns -1 into
    // 4,294,967,295 again, which keeps `word % max` in `srnd_i` from becoming negative.
    for (int i = 0; i < 4; ++i)
        words[static_cast<std::size_t>(i)] = low(get(app, saved::prize_draw_random_state[i]));
    // From four zero words xorshift would produce only zeros, so they can mark a record without a
    // state.
    const bool is_stored = words != Seed{};
    if (is_stored) {
        set_seed(app, RandomStream::prize_draws, words);
        return true;
    }
    set_seed(app, RandomStream::prize_draws, millisecond + 1);
    store_prize_draw_seed(app);
    return false;
}

}  // namespace seirinki
