#include "core/save_upgrades.h"

#include <algorithm>
#include <iterator>

#include "activities/battle_pass.h"
#include "activities/crafting_draw.h"
#include "party/formations.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Never reorder or remove steps, because each save stores how many of them were applied to it. Add
/// new steps at the end.
constexpr void (*kUpgrades[])(GameLib&) = {
    [](GameLib& app) {
        merge_duplicate_gear(app);      // older versions kept duplicates from prize draws
        update_story_pass_points(app);  // older versions gave no points for the story
        init_standard_formation(
            app);  // older versions put everybody into the front row of formation 0
    },
    [](GameLib& app) {
        constexpr int kNormalRate = 2;
        add_energy_elements(app, item_get(app, item_id::energy_element));
        // The elements were in the bag, where the party can't pay with them.
        item_set(app, item_id::energy_element, 0);
        // In older versions, distant statues could change the encounter rate of the first area.
        // Reset it.
        set(app, saved::lure_encounter_rate[0], kNormalRate);
    },
    // Places that the party had reached without passing through a gate were missing on the world
    // map.
    [](GameLib& app) {
        constexpr int kSnoelLair = 24, kChromPass = 32, kChromTown = 10, kChromSiltCastle = 36;
        struct Visit {
            // A party that has reached `step` in this `chapter` has visited `point` on the world
            // map.
            int point, chapter, step;
        };
        constexpr Visit kVisits[] = {{kSnoelLair, 6, 60},
                                     {kChromPass, 7, 80},
                                     {kChromTown, 7, 90},
                                     {kChromSiltCastle, 10, 61}};
        for (const auto& [point, chapter, step] : kVisits) {
            if (get(app, saved::story_progress[chapter]) >= step)
                set(app, saved::open_warp_points[point], 1);
        }
        // A party that was saved in this lair has found it, whatever step of the story it has
        // reached.
        constexpr int kLairMap = 21;
        if (get(app, saved::map) == kLairMap) set(app, saved::open_warp_points[kSnoelLair], 1);
    },
    // Adds エナジー１１００ to the monster book of players who bowed to it in the last castle
    // instead of fighting it. Older versions didn't do this.
    [](GameLib& app) {
        constexpr int kLastTowers = 10, kEnergyPassed = 66, kEnergy5200 = 157, kEnergy1100 = 158;
        const bool passed = get(app, saved::story_progress[kLastTowers]) >= kEnergyPassed;
        // The party always meets エナジー５２００ before エナジー１１００. If the book doesn't
        // contain エナジー５２００, the player has started the game at a later quest (`--quest`),
        // and the party has met neither monster.
        if (passed && IsEmyZukanTouroku(app, kEnergy5200)) mon_zukan_set(app, kEnergy1100);
    },
};

}  // namespace

int latest_save_version() { return static_cast<int>(std::size(kUpgrades)); }

void register_upgrades(GameLib& app) {
    app.sys->after_load.push_back([](GameLib& game, int) { upgrade_save(game); });
    app.sys->after_new_game.push_back(
        [](GameLib& game) { set(game, saved::save_version, latest_save_version()); });
}

void upgrade_save(GameLib& app) {
    const int version = std::max(0, get(app, saved::save_version));
    for (int i = version; i < latest_save_version(); ++i) kUpgrades[i](app);
    set(app, saved::save_version, std::max(version, latest_save_version()));
}

}  // namespace seirinki
