#include "core/upgrades.h"

#include <algorithm>
#include <iterator>

#include "features/battle_pass.h"
#include "features/draw.h"
#include "party/counters.h"
#include "party/formations.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Never change the order, nor take one out: add at the end.
constexpr void (*kUpgrades[])(GameLib&) = {
    [](GameLib& app) {
        merge_drawn_gear(app);      // every piece that was drawn had been kept
        count_story_for_pass(app);  // the story had brought no points
        form_up(app);               // the free formation had no rows
    },
    [](GameLib& app) {
        constexpr int kUsual = 2;
        add_elements(app, item_get(app, thing::energy_element));
        item_set(app, thing::energy_element, 0);  // the bag had them, where no exchange takes any
        set(app, place::lure_level[0], kUsual);   // statues far away had changed it
    },
    [](GameLib& app) {  // who had come there by no gate didn't find them on the map of the world
        constexpr int kSnoelLair = 24, kChromPass = 32, kChromTown = 10, kChromSiltCastle = 36;
        struct Visit {
            int point, chapter, step;  // of the story: who has come so far has been there
        };
        constexpr Visit kVisits[] = {{kSnoelLair, 6, 60},
                                     {kChromPass, 7, 80},
                                     {kChromTown, 7, 90},
                                     {kChromSiltCastle, 10, 61}};
        for (const auto& [point, chapter, step] : kVisits) {
            if (get(app, place::story_progress[chapter]) >= step)
                set(app, place::open_warp_points[point], 1);
        }
        // Whoever has saved in the lair has its scene behind them, too.
        constexpr int kLairMap = 21;
        if (get(app, place::map) == kLairMap) set(app, place::open_warp_points[kSnoelLair], 1);
    },
    [](GameLib& app) {  // who bowed to it in the last castle had no page of it in the book
        constexpr int kLastTowers = 10, kPastIt = 66, kEnergy5200 = 157, kEnergy1100 = 158;
        const bool passed = get(app, place::story_progress[kLastTowers]) >= kPastIt;
        // The other wing has to be fought for first; a game begun later in the story met nobody.
        if (passed && IsEmyZukanTouroku(app, kEnergy5200)) mon_zukan_set(app, kEnergy1100);
    },
};

}  // namespace

int newest_game_version() { return static_cast<int>(std::size(kUpgrades)); }

void connect_upgrades(GameLib& app) {
    app.sys->after_load.push_back([](GameLib& game, int) { upgrade_game(game); });
    app.sys->game_begun.push_back(
        [](GameLib& game) { set(game, place::game_version, newest_game_version()); });
}

void upgrade_game(GameLib& app) {
    const int version = std::max(0, get(app, place::game_version));
    for (int i = version; i < newest_game_version(); ++i) kUpgrades[i](app);
    set(app, place::game_version, std::max(version, newest_game_version()));
}

}  // namespace seirinki
