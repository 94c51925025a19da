/*
 * Checks whether a reward fits, gives it, and records what was received. `has_room_for` and
 * `give_reward` choose by the same item numbers, so a new reward that doesn't go into the bag
 * needs a case in both. `give_reward` doesn't check for room, so ask `has_room_for` first. Call
 * `set_obtained_items` last, when the gear is in the bag.
 */
#include "activities/rewards.h"

#include <algorithm>
#include <array>

#include "activities/purchase.h"
#include "activities/roulette.h"
#include "party/gear.h"
#include "party/gold_and_statistics.h"
#include "party/item_ids.h"
#include "party/items.h"
#include "platform/purse.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// Returns the position of the last piece of this item in the bag, or -1 if there is none.
std::int16_t last_bag_position(const GameLib& app, GearKind gear, int item) {
    // Thanks to this check, `set_obtained_items` can ask for both a weapon and an armour position
    // for any item.
    if (!is_gear_of_kind(gear, item)) return -1;
    std::int16_t position = kBagSlots - 1;
    while (position >= 0 && gear_piece_at(app, gear, position).item != item) --position;
    return position;
}

}  // namespace

bool has_room_for(const GameLib& app, const ItemCount& reward) {
    constexpr int kMaxCards = 99;
    switch (reward.item) {
        case item_id::gold:
            return true;
        case item_id::energy_element:
        case item_id::arena_coin:
            return get(app, saved::energy_elements) + reward.count <= kMaxEnergyElements;
        case item_id::star_stones:
            return kakin_dat_get(app) + reward.count <= kMaxStones;
        case item_id::roulette_card:
            return GetRouletCount(app) + reward.count <= kMaxCards;
        case item_id::draw_ticket:
            return get(app, saved::prize_draw_tickets) + reward.count <= kMaxCards;
        default:
            return ItemGetEmpty(app, reward.item) >= reward.count;
    }
}

void give_reward(GameLib& app, const ItemCount& reward, int level) {
    // Gear with a level is added piece by piece. At level 0, gear takes the `default` case below
    // like any other item.
    if (level > 0 && (IsWeapon(reward.item) || IsArmor(reward.item))) {
        for (int i = 0; i < reward.count; ++i)
            add_new_gear(app, gear_kind(reward.item), reward.item, std::array{level});
        return;
    }
    switch (reward.item) {
        case item_id::gold:
            return hen_gold_add(app, reward.count);
        case item_id::energy_element:
        case item_id::arena_coin:
            return add_energy_elements(app, reward.count);
        case item_id::star_stones:
            // The caller has to store the purse, as `GetSubReward` does by committing its
            // `Transaction`.
            return void(kakin_dat_add(app, reward.count, kStoreLater));
        case item_id::roulette_card:
            return RouletteCntAdd(app, reward.count);
        case item_id::draw_ticket:
            return AddTicket(app, reward.count);
        default:
            AddItem(app, reward.item, reward.count);
    }
}

void set_obtained_items(GameLib& app, std::vector<ItemCount> rewards) {
    std::ranges::stable_sort(rewards, {}, &ItemCount::item);
    // Rewards that don't fit into `getItem` are left out of the list. After sorting, those are the
    // ones with the highest item numbers.
    const std::size_t count = std::min(rewards.size(), app.getItem.size());
    app.get_item_cnt = static_cast<std::int16_t>(count);
    for (std::size_t i = 0; i < count; ++i) {
        const auto [item, amount] = rewards[i];
        app.getItem[i] = static_cast<std::int16_t>(item);
        app.getItemCount[i] = amount;
        app.getWepSetIdx[i] = last_bag_position(app, GearKind::weapon, item);
        app.getAmrSetIdx[i] = last_bag_position(app, GearKind::armour, item);
    }
}

}  // namespace seirinki
