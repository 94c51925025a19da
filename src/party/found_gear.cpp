#include "party/found_gear.h"

#include <algorithm>

#include "common/random.h"
#include "data/tables/crafting.h"
#include "data/tables/equipment.h"
#include "party/boosts.h"
#include "party/gear.h"
#include "party/items.h"
#include "party/story.h"
#include "party/worn.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns how much lower an item's attack or defence is than that of the weakest gear for this
/// point in the story. Negative for stronger items, but at least -50.
int missing_value(const GameLib& app, int item) {
    constexpr int kLeast = -50;
    const int rank = StoryShopRankIdxGet(app);
    const int missing = IsWeapon(item)
                            ? GDAT::wepLowestAtkTbl[rank] - base_value(Gear::weapon, item)
                            : GDAT::amrLowestDefTbl[rank] - base_value(Gear::armour, item);
    return std::max(kLeast, missing);
}

/// Picks a random number below `end`, with low numbers more likely: a number is rejected more often
/// the higher it is, and then another one is picked.
int low_number(GameLib& app, int end) {
    for (;;) {
        const int number = srnd(app) % end;
        if (srnd(app) % (number / 8 + 1) == 0) return number;
    }
}

bool is_jackpot(GameLib& app, int rarity) {
    return has_passed(app, Gate::great_finds) && srnd(app) % GDAT::ooatari_rnd_tbl[rarity] == 0;
}

int more_for_difficulty(const GameLib& app) {
    const int difficulty = get(app, place::difficulty);
    return difficulty == 3 ? 5 : difficulty == 2 ? 2 : 0;
}

}  // namespace

int found_level(GameLib& app, const Find& find) {
    constexpr int kJackpot = 5;
    const int jackpot = is_jackpot(app, find.rarity) ? kJackpot : 0;
    const int highest = std::max(1, find.enemy_level * 150 / 100);
    const int end = highest / GDAT::lv_hiritu_tbl[find.rarity] + more_for_difficulty(app) + 2;
    int level = missing_value(app, find.item) + low_number(app, end) - 5;
    if (find.finder >= 0) level += soubi_kouka_chk(app, find.finder, WornEffect::better_finds);
    level = std::max(0, level) + GDAT::lv_hoshou_tbl[find.rarity] + jackpot +
            CheatValueGet(app, Cheat::found_gear);
    return std::min(level, GetSoubiLvMax());
}

}  // namespace seirinki
