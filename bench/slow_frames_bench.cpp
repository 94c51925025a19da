#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <functional>

#include "bench_game.h"
#include "common/travel.h"
#include "data/engine/world.h"
#include "field/actors/character_flags.h"
#include "platform/saves.h"
#include "runtime/devices.h"
#include "state/save_layout.h"

namespace {

using namespace seirinki;

void press(rt::Machine& machine, rt::Key key, bool down) {
    machine.inject_event(
        {.kind = rt::DeviceEvent::Kind::key, .code = static_cast<int>(key), .down = down});
}

/// Whether the game is loading something behind the loading sign or a black screen.
bool is_loading(const GameLib& app) {
    constexpr int kLoading[] = {kPhaseMapChange,  kPhaseMapLoad,     kPhaseBattleScene,
                                kPhaseBattleData, kPhasePartyModels, kPhasePartyBattlers,
                                kPhaseEnemies,    kPhaseFirstTurn};
    return std::ranges::count(kLoading, app.gamPha) > 0;
}

void travel_to_map(GameLib& app, int map, int x, int y) {
    travel_to(app, map, {x, y}, 3, MapEntry::walk_in);
}

/// Measures the longest frame in the first two seconds after `begin`. "hold" is its time in ms, and
/// "fills" compares it with the time that it takes to fill the screen with one colour. Frames in
/// which the game shows that it is loading are counted separately: "loading" is the longest of
/// them, in ms.
void hold(
    benchmark::State& state, const std::function<void(WarmedUpGame&)>& begin,
    const std::function<void(WarmedUpGame&)>& prepare = [](WarmedUpGame&) {}) {
    WarmedUpGame game(StartPoint{.cell = {{3, 25, 33}}, .quest = 20});
    ColourFill fill;
    travel_to_map(game.host.app(), 3, 25, 33);
    double last_frame_ms = 0;
    game.machine.host.on_measured = [&](double work) { last_frame_ms = work; };
    for (int i = 0; i < 120; ++i) game.machine.run_frame();
    prepare(game);
    for (int i = 0; i < 120; ++i) game.machine.run_frame(), measure_frame(fill.machine);
    double longest_ms = 0, longest_loading_ms = 0, fill_ms = 0;
    for (auto _ : state) {
        // Wall-clock time instead of processor time, because saving also waits for the disk.
        using Clock = std::chrono::steady_clock;
        const Clock::time_point start = Clock::now();
        begin(game);
        longest_ms = std::chrono::duration<double, std::milli>(Clock::now() - start).count();
        for (int i = 0; i < 120; ++i) {
            const bool loading = is_loading(game.host.app());
            game.machine.run_frame();
            double& max_ms = loading ? longest_loading_ms : longest_ms;
            max_ms = std::max(max_ms, last_frame_ms);
            fill_ms += measure_frame(fill.machine) / 120;
        }
    }
    state.counters["hold"] = longest_ms;
    state.counters["loading"] = longest_loading_ms;
    state.counters["fills"] = longest_ms / fill_ms;
}

void tap(WarmedUpGame& game, rt::Key key) {
    press(game.machine, key, true);
    game.machine.run_frame();
    press(game.machine, key, false);
}
void menu(WarmedUpGame& game) { tap(game, rt::Key::m); }

BENCHMARK_CAPTURE(hold, menu, menu)->Iterations(1);
BENCHMARK_CAPTURE(hold, menu_again, menu, [](WarmedUpGame& game) {
    menu(game);
    for (int i = 0; i < 120; ++i) game.machine.run_frame();
    tap(game, rt::Key::escape);
})->Iterations(1);
BENCHMARK_CAPTURE(hold, map, [](WarmedUpGame& game) {
    travel_to_map(game.host.app(), 14, 50, 45);
})->Iterations(1);
BENCHMARK_CAPTURE(hold, battle, [](WarmedUpGame& game) {
    set(game.host.app(), saved::monster_group, 21);
    game.host.app().gamPha = kPhaseBattleStart;
})->Iterations(1);
BENCHMARK_CAPTURE(hold, saving_symbol_seconds, [](WarmedUpGame& game) {
    save_manually(game.host.app(), 0);
})->Iterations(1);

}  // namespace
