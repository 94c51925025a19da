#include <benchmark/benchmark.h>

#include <filesystem>

#include "allocations.h"
#include "core/host.h"
#include "core/phases.h"
#include "runtime/machine.h"
#include "state/game_system.h"

namespace {

/// The engine's share of a displayed frame while the title is up: input, sound, phase, and the
/// queueing of all its pictures. Uploading and drawing them is not part of it.
void title_pass(benchmark::State& state) {
    const auto storage = std::filesystem::temp_directory_path() / "seirinki-bench";
    rt::Machine machine({.headless = true, .assets = SEIRINKI_ASSETS});
    seirinki::Host host(machine, {storage, 1});
    while (host.app().gamPha != seirinki::kPhaseTitle || host.app().fade_cnt > 0) {
        host.app().tapStartFlg = false;
        machine.run_frame();
    }
    for (int i = 0; i < 100; ++i) machine.run_frame();

    const long before = allocations;
    for (auto _ : state) machine.host.frame();
    state.counters["allocations"] = static_cast<double>(allocations - before);
}
BENCHMARK(title_pass)->Unit(benchmark::kMicrosecond);

}  // namespace
