/*
 * Sorts rewards by item number: a few numbers stand for things that are kept as counters outside
 * the bag, the rest are ordinary items and equipment. `has_room` and `give` make the same split,
 * so a new special kind needs a case in both. `give` doesn't ask for room itself. `list_obtained`
 * comes after giving, because it looks up the equipment in the bag.
 */
#include "features/rewards.h"

#include <algorithm>
#include <array>

#include "features/purchase.h"
#include "features/roulette.h"
#include "party/counters.h"
#include "party/gear.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Returns the position of a piece of this equipment in the bag, or -1 if there is none.
std::int16_t position_in_bag(const GameLib& app, Gear gear, int item) {
    // Items of another kind start at -1 and skip the search. It runs from the last place down, so
    // of several equal pieces the one furthest back is found.
    std::int16_t position = is_gear(gear, item) ? kBagPlaces - 1 : -1;
    while (position >= 0 && piece_at(app, gear, position).item != item) --position;
    return position;
}

}  // namespace

bool has_room(const GameLib& app, const ItemCount& reward) {
    constexpr int kMostCards = 99;
    switch (reward.item) {
        case thing::gold:
            return true;
        // Elements and coins share one counter and therefore one limit.
        case thing::energy_element:
        case thing::arena_coin:
            return get(app, place::guild_points) + reward.count <= kMostElements;
        case thing::star_stones:
            return kakin_dat_get(app) + reward.count <= kMostStones;
        case thing::roulette_card:
            return GetRouletCount(app) + reward.count <= kMostCards;
        case thing::draw_ticket:
            return get(app, place::draw_tickets) + reward.count <= kMostCards;
        default:
            return ItemGetEmpty(app, reward.item) >= reward.count;
    }
}

void give(GameLib& app, const ItemCount& reward, int strength) {
    // Without a strength, equipment goes through `AddItem` below like any other item.
    if (strength > 0 && (IsWeapon(reward.item) || IsArmor(reward.item))) {
        for (int i = 0; i < reward.count; ++i)
            add_new_gear(app, gear_of(reward.item), reward.item, std::array{strength});
        return;
    }
    switch (reward.item) {
        case thing::gold:
            return hen_gold_add(app, reward.count);
        case thing::energy_element:
        case thing::arena_coin:
            return add_elements(app, reward.count);
        case thing::star_stones:
            return void(kakin_dat_add(app, reward.count, false));
        case thing::roulette_card:
            return RouletteCntAdd(app, reward.count);
        case thing::draw_ticket:
            return AddTicket(app, reward.count);
        default:
            AddItem(app, reward.item, reward.count);
    }
}

void list_obtained(GameLib& app, std::vector<ItemCount> rewards) {
    // Sorting comes before the cut to the size of the list, so of too many rewards those with the
    // highest item numbers are left out. `rewards` is a copy; the caller's order stays.
    std::ranges::stable_sort(rewards, {}, &ItemCount::item);
    const std::size_t count = std::min(rewards.size(), app.getItem.size());
    app.get_item_cnt = static_cast<std::int16_t>(count);
    for (std::size_t i = 0; i < count; ++i) {
        const auto [item, amount] = rewards[i];
        app.getItem[i] = static_cast<std::int16_t>(item);
        app.getItemCount[i] = amount;
        app.getWepSetIdx[i] = position_in_bag(app, Gear::weapon, item);
        app.getAmrSetIdx[i] = position_in_bag(app, Gear::armour, item);
    }
}

}  // namespace seirinki
