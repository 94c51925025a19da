#include <benchmark/benchmark.h>

#include "bench_game.h"

namespace {

/// Measures frames at one place. "ratio" is the time of a frame relative to filling the screen with
/// one colour. "ahead" is how many times faster than real time the game runs if nothing is drawn.
void place(benchmark::State& state, const std::optional<seirinki::StartPoint>& start) {
    WarmedUpGame game(start);
    ColourFill fill;
    measure_frame(game.machine), measure_frame(fill.machine);
    double drawn_ms = 0, fill_ms = 0, undrawn_ms = 0;
    for (auto _ : state) {
        drawn_ms += measure_frame(game.machine);
        fill_ms += measure_frame(fill.machine);
        const double before = cpu_milliseconds();
        game.machine.run_frame();
        undrawn_ms += cpu_milliseconds() - before;
    }
    const auto frames = static_cast<double>(state.iterations());
    state.counters["ms"] = drawn_ms / frames;
    state.counters["ratio"] = drawn_ms / fill_ms;
    state.counters["ahead"] = 1000.0 / 60 / (undrawn_ms / frames);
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
