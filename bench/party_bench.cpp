#include <benchmark/benchmark.h>

#include <filesystem>
#include <memory>

#include "party/gear.h"
#include "party/lists.h"
#include "party/new_game.h"
#include "party/roster.h"
#include "party/worn.h"
#include "state/game_system.h"
#include "state/save_map.h"

using namespace seirinki;

namespace {

/// Everybody there, and a bag as full as it gets.
struct FullBag {
    std::unique_ptr<gameSystem> sys = std::make_unique<gameSystem>();
    GameLib& app = sys->gameLibWork;

    FullBag() {
        sys->mem_path = (std::filesystem::temp_directory_path() / "seirinki-bench-").string();
        game_data_init(app);
        for (int i = 0; i < 6; ++i) SetCharaID(app, i, i);
        set(app, place::sys_byte(275), 5);  // the boost that gives the bag 50 more places
        set(app, place::sys_byte(276), 5);
        for (int i = 0; i < kBagPlaces; ++i) {
            add_new_gear(app, Gear::weapon, 66 + i % 131);
            add_new_gear(app, Gear::armour, 197 + i % 59);
        }
    }
};

}  // namespace

static void EffectOfTheWholeParty(benchmark::State& state) {
    FullBag game;
    for (auto _ : state) benchmark::DoNotOptimize(soubi_kouka_chk(game.app, -1, 139));
}
BENCHMARK(EffectOfTheWholeParty);

static void ListOfAllWeapons(benchmark::State& state) {
    FullBag game;
    std::size_t rows = 0;
    for (auto _ : state) rows = GetItemWepList(game.app, ListMode::held).size();
    state.counters["rows"] = static_cast<double>(rows);
}
BENCHMARK(ListOfAllWeapons)->Unit(benchmark::kMicrosecond);
