#include "party/new_gear.h"

#include <algorithm>

#include "common/random.h"
#include "data/tables/crafting.h"
#include "data/tables/difficulty.h"
#include "data/tables/equipment.h"
#include "party/boosts.h"
#include "party/equipped_gear.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/story_points.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns how much lower an item's attack or defence is than that of the weakest gear for this
/// point in the story. Negative for stronger items, but at least -50.
int value_deficit(const GameLib& app, int item) {
    constexpr int kMinDeficit = -50;
    const int rank = StoryShopRankIdxGet(app);
    const int deficit = IsWeapon(item)
                            ? GDAT::wepLowestAtkTbl[rank] - base_gear_value(GearKind::weapon, item)
                            : GDAT::amrLowestDefTbl[rank] - base_gear_value(GearKind::armour, item);
    return std::max(kMinDeficit, deficit);
}

/// Picks a random number below `end`, with low numbers more likely: a number is rejected more often
/// the higher it is, and then another one is picked.
int random_low_number(GameLib& app, int end) {
    for (;;) {
        const int number = srnd(app) % end;
        if (srnd(app) % (number / 8 + 1) == 0) return number;
    }
}

bool roll_jackpot(GameLib& app, int rarity) {
    return has_reached(app, StoryPoint::jackpot_gear) &&
           srnd(app) % GDAT::ooatari_rnd_tbl[rarity] == 0;
}

int difficulty_bonus(const GameLib& app) {
    const int difficulty = get(app, saved::difficulty);
    if (difficulty == kVeryHard) return 5;
    return difficulty == kHard ? 2 : 0;
}

}  // namespace

int random_gear_level(GameLib& app, const NewGear& gear) {
    constexpr int kJackpotLevels = 5, kPercentOfEnemyLevel = 150, kMinRange = 2, kReduction = 5;
    const int jackpot = roll_jackpot(app, gear.rarity) ? kJackpotLevels : 0;
    // The random part is higher against strong enemies and on high difficulties.
    const int max_level = std::max(1, gear.enemy_level * kPercentOfEnemyLevel / 100);
    const int range =
        max_level / GDAT::lv_hiritu_tbl[gear.rarity] + difficulty_bonus(app) + kMinRange;
    // Items that are weak for this point in the story get higher levels.
    int level = value_deficit(app, gear.item) + random_low_number(app, range) - kReduction;
    if (gear.finder_slot >= 0)
        level += soubi_kouka_chk(app, gear.finder_slot, GearEffect::found_gear_level);
    level = std::max(0, level) + GDAT::lv_hoshou_tbl[gear.rarity] + jackpot +
            CheatValueGet(app, Cheat::found_gear);
    return std::min(level, GetSoubiLvMax());
}

}  // namespace seirinki
