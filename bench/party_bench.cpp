#include <benchmark/benchmark.h>

#include <filesystem>
#include <memory>

#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/inventory_lists.h"
#include "party/new_game.h"
#include "party/roster.h"
#include "state/game_system.h"
#include "state/save_layout.h"

using namespace seirinki;

namespace {

/// A game with all party members and a full bag.
struct FullBag {
    std::unique_ptr<gameSystem> sys = std::make_unique<gameSystem>();
    GameLib& app = sys->gameLibWork;

    FullBag() {
        sys->mem_path = (std::filesystem::temp_directory_path() / "seirinki-bench-").string();
        game_data_init(app);
        for (int i = 0; i < 6; ++i) SetCharaID(app, i, i);
        set(app, saved::sys_byte(275), 5);  // the boost that gives the bag 50 more places
        set(app, saved::sys_byte(276), 5);
        for (int i = 0; i < kBagSlots; ++i) {
            add_new_gear(app, GearKind::weapon, 66 + i % 131);
            add_new_gear(app, GearKind::armour, 197 + i % 59);
        }
    }
};

}  // namespace

static void EffectOfTheWholeParty(benchmark::State& state) {
    FullBag game;
    for (auto _ : state)
        benchmark::DoNotOptimize(soubi_kouka_chk(game.app, -1, GearEffect::energy_damage));
}
BENCHMARK(EffectOfTheWholeParty);

/// Measures how long it takes to create one of the item lists that screens show, with 150 weapons
/// and 150 pieces of armour.
static void List(benchmark::State& state, HaveItems (*make)(const GameLib& app)) {
    FullBag game;
    std::size_t rows = 0;
    for (auto _ : state) rows = make(game.app).size();
    state.counters["rows"] = static_cast<double>(rows);
}
#define LIST(name, call)                                   \
    BENCHMARK_CAPTURE(List, name, [](const GameLib& app) { \
        return call;                                       \
    })->Unit(benchmark::kMicrosecond)
LIST(weapons, GetItemWepList(app));
LIST(armour, GetItemAmrList(app));
LIST(weapons_to_wear, GetEquipWeaList(app, 0));
LIST(armour_to_wear, GetEquipArmList(app, 0));
LIST(weapons_to_enhance, GetCustomWepList(app, 0));
LIST(armour_to_enhance, GetCustomArmList(app));
LIST(weapons_as_material, GetKyoukaWepList(app, 0));
LIST(armour_as_material, GetKyoukaArmList(app));
