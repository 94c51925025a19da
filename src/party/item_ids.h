#pragma once

// Item ids. Each kind of item has its own range of ids.

namespace seirinki {

/// The number of item ids that a save can store. New key items (`content/data/key_items.txt`) get
/// the next free ids.
inline constexpr int kMaxItemIds = 441;
inline constexpr int kFirstWeapon = 66, kFirstArmour = 197;
inline constexpr int kFirstAccessory = 256, kFirstKeyItem = 321;

/// Items that the code refers to by name. Most of them are added to a counter, such as the party's
/// gold, instead of the bag. An arena coin is the same as an energy element.
namespace item_id {
inline constexpr int energy_element = 321, draw_ticket = 380, arena_coin = 381, star_stones = 382,
                     roulette_card = 383, one_star_stone = 384, ten_star_stones = 385, gold = 386;
}

constexpr bool IsShouhiItem(int item) { return item >= 0 && item < kFirstWeapon; }
constexpr bool IsWeapon(int item) { return item >= kFirstWeapon && item < kFirstArmour; }
constexpr bool IsArmor(int item) { return item >= kFirstArmour && item < kFirstAccessory; }
constexpr bool IsAce(int item) { return item >= kFirstAccessory && item < kFirstKeyItem; }
constexpr bool is_key_item(int item) { return item >= kFirstKeyItem && item < kMaxItemIds; }

/// Two groups of ordinary items: those that enhance weapons and armour, and gems, which the player
/// can only sell.
constexpr bool IsKyoukaItem(int item) { return item >= 41 && item <= 58; }
constexpr bool is_gem(int item) { return item >= 59 && item <= 61; }

}  // namespace seirinki
