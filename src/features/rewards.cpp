#include "features/rewards.h"

#include <algorithm>

#include "features/purchase.h"
#include "features/roulette.h"
#include "party/counters.h"
#include "party/gear.h"
#include "party/goods.h"
#include "party/items.h"
#include "platform/purse.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

enum : int { kElement = 321, kTicket = 380, kCoins, kStones, kCard, kGold = 386 };

}  // namespace

bool has_room(const GameLib& app, const ItemCount& reward) {
    constexpr int kMostCoins = 9'999, kMostStones = 99'999, kMostCards = 99;
    switch (reward.item) {
        case kGold:
            return true;
        case kElement:
        case kCoins:
            return get(app, place::guild_points) + reward.count <= kMostCoins;
        case kStones:
            return kakin_dat_get(app) + reward.count <= kMostStones;
        case kCard:
            return GetRouletCount(app) + reward.count <= kMostCards;
        case kTicket:
            return get(app, place::draw_tickets) + reward.count <= kMostCards;
        default:
            return ItemGetEmpty(app, reward.item) >= reward.count;
    }
}

void give(GameLib& app, const ItemCount& reward) {
    switch (reward.item) {
        case kGold:
            return hen_gold_add(app, reward.count);
        case kElement:
        case kCoins:
            return add(app, place::guild_points, reward.count);
        case kStones:
            return void(kakin_dat_add(app, reward.count, false));
        case kCard:
            return RouletteCntAdd(app, reward.count);
        case kTicket:
            return AddTicket(app, reward.count);
        default:
            AddItem(app, reward.item, reward.count);
    }
}

void list_obtained(GameLib& app, const std::vector<ItemCount>& all) {
    // Each thing once; weapons and armour are single pieces.
    std::vector<ItemCount> rewards;
    for (const ItemCount& one : all) {
        const auto same = std::ranges::find(rewards, one.item, &ItemCount::item);
        if (same == rewards.end() || IsWeapon(one.item) || IsArmor(one.item)) {
            rewards.push_back(one);
        } else {
            same->count += one.count;
        }
    }
    std::vector<Good> goods;
    for (const ItemCount& reward : rewards)
        goods.push_back({.item = reward.item, .count = reward.count});
    lay_out(app, goods);
}

}  // namespace seirinki
