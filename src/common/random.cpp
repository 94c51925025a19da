#include "common/random.h"

#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

std::uint32_t low(std::int64_t word) { return static_cast<std::uint32_t>(word); }

/// Advances a stream by one step of xorshift128 and returns the new word.
std::int64_t step(Seed& luck) {
    const auto [x, y, z, w] = luck;
    const std::int64_t t = x ^ (low(x) << 11);
    luck = {y, z, w, t ^ (low(t) >> 8) ^ w ^ (low(w) >> 19)};
    return luck[3];
}
std::int64_t step(GameLib& app, Stream stream) {
    Seed luck = get_seed(app, stream);
    const std::int64_t word = step(luck);
    set_seed(app, stream, luck);
    return word;
}

void remember_draws(GameLib& app) {
    const Seed words = get_seed(app, Stream::draws);
    for (int i = 0; i < 4; ++i)
        set(app, place::draw_random_state[i], static_cast<int>(words[static_cast<std::size_t>(i)]));
}

}  // namespace

int srnd(GameLib& app) {
    return with_luck(app, [](Seed& luck) { return srnd(luck); });
}

int srnd(Seed& luck) { return static_cast<int>(step(luck) & 0x7FFFFFFF); }

int srnd_i(GameLib& app, Stream stream, std::int64_t max) {
    const std::int64_t word = step(app, stream);
    if (stream == Stream::draws) remember_draws(app);
    return static_cast<int>(max == 0 ? word : word % max);
}

Seed seed_of(int seed) {
    // The products are cut off to 32 bits. The sums may need one more bit, but a `Seed` has room
    // for it.
    constexpr std::uint32_t kFactor = 1812433253;
    const auto mix = [](std::int64_t word) {
        return std::int64_t{low(word ^ (word >> 30)) * kFactor};
    };
    const std::int64_t x = mix(seed), y = mix(x) + 1, z = mix(y) + 2, w = mix(z) + 3;
    return {x, y, z, w};
}

void set_seed(GameLib& app, Stream stream, int seed) { set_seed(app, stream, seed_of(seed)); }

void set_seed(GameLib& app, Stream stream, const Seed& seed) {
    const auto i = static_cast<std::size_t>(stream);
    app.srnd_x[i] = seed[0];
    app.srnd_y[i] = seed[1];
    app.srnd_z[i] = seed[2];
    app.srnd_w[i] = seed[3];
}

Seed get_seed(const GameLib& app, Stream stream) {
    const auto i = static_cast<std::size_t>(stream);
    return {app.srnd_x[i], app.srnd_y[i], app.srnd_z[i], app.srnd_w[i]};
}

void seed_streams(GameLib& app, int minute, int second, int millisecond) {
    set_seed(app, Stream::draws, millisecond + 1);
    remember_draws(app);
    set_seed(app, Stream::game, second * 1000 + millisecond + 1);
    for (int i = 0; i < minute; ++i) srnd(app);
}

bool restore_draws(GameLib& app, int millisecond) {
    Seed words{};
    for (int i = 0; i < 4; ++i)
        words[static_cast<std::size_t>(i)] = low(get(app, place::draw_random_state[i]));
    if (words != Seed{}) {
        set_seed(app, Stream::draws, words);
        return true;
    }
    set_seed(app, Stream::draws, millisecond + 1);
    remember_draws(app);
    return false;
}

}  // namespace seirinki
