#include <benchmark/benchmark.h>

#include <filesystem>

#include "allocations.h"
#include "core/host.h"
#include "core/phases.h"
#include "runtime/machine.h"
#include "state/game_system.h"

namespace {

/// The game with its title up.
struct Title {
    rt::Machine machine{{.headless = true, .assets = SEIRINKI_ASSETS}};
    seirinki::Host host{machine, {std::filesystem::temp_directory_path() / "seirinki-bench", 1}};

    Title() {
        while (host.app().gamPha != seirinki::kPhaseTitle || host.app().fade_cnt > 0) {
            host.app().tapStartFlg = false;
            machine.run_frame();
        }
        for (int i = 0; i < 100; ++i) machine.run_frame();
    }
};

/// The engine's share of a displayed frame while the title is up: input, sound, phase, and the
/// queueing of all its pictures. Uploading and drawing them is not part of it.
void title_pass(benchmark::State& state) {
    Title title;
    const long before = allocations;
    for (auto _ : state) title.machine.host.frame();
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(title_pass)->Unit(benchmark::kMicrosecond);

/// The whole displayed frame, drawn in software by one thread.
void title_frame(benchmark::State& state) {
    Title title;
    for (auto _ : state) title.machine.run_frame();
}
BENCHMARK(title_frame)->Unit(benchmark::kMillisecond);

}  // namespace
