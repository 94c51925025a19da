#include <benchmark/benchmark.h>

#include "bench_game.h"

namespace {

/// Measures frames at one place. "ratio" is the time of a frame relative to filling the screen with
/// one colour. "ahead" is how many times faster than real time the game runs if nothing is drawn.
void place(benchmark::State& state, const std::optional<seirinki::StartPoint>& start) {
    Visit game(start);
    BareFill fill;
    frame(game.machine), frame(fill.machine);
    double drawn = 0, filled = 0, unseen = 0;
    for (auto _ : state) {
        drawn += frame(game.machine);
        filled += frame(fill.machine);
        const double before = milliseconds();
        game.machine.run_frame();
        unseen += milliseconds() - before;
    }
    const auto frames = static_cast<double>(state.iterations());
    state.counters["ms"] = drawn / frames;
    state.counters["ratio"] = drawn / filled;
    state.counters["ahead"] = 1000.0 / 60 / (unseen / frames);
    state.counters["MiB"] = memory_in_mib();
}
BENCHMARK_CAPTURE(place, title, std::nullopt)->Iterations(300);
BENCHMARK_CAPTURE(place, village, seirinki::StartPoint{.cell = {{3, 25, 33}}})->Iterations(300);
BENCHMARK_CAPTURE(place, battle,
                  seirinki::StartPoint{.level = 10, .monster_group = 21, .party = "2"})
    ->Iterations(300);
BENCHMARK_CAPTURE(place, last_battle,
                  seirinki::StartPoint{.level = 140, .monster_group = 175, .party = "all"})
    ->Iterations(300);

}  // namespace
