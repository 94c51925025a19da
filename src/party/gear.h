#pragma once

#include <span>
#include <vector>

#include "common/number_types.h"
#include "party/gear_records.h"
#include "party/item_ids.h"

// Weapons and armour in the bag, in shops, and worn by the characters.
//
// Lists refer to a piece by its position: 0-149 in the bag, 150-185 on offer in a shop, 186-191
// worn by the character whose number is position - 186. Higher positions are pieces of the outfits
// that aren't being worn (see `equipped_position`).

namespace seirinki {

inline constexpr int kBagSlots = 150, kStockSlots = kStockGearDataCount,
                     kFirstEquippedPosition = 186;

/// The kind of a weapon or armour.
constexpr GearKind gear_kind(int item) {
    return IsWeapon(item) ? GearKind::weapon : GearKind::armour;
}
/// The first item id of a kind of gear, and whether an item belongs to that kind.
int first_item_of(GearKind gear);
bool is_gear_of_kind(GearKind gear, int item);

/// The weapon or armour at a position; `item` is -1 if there is none.
struct GearPiece {
    int item = -1;
    int data_id = 0;
    int character = -1;  ///< the character who wears it, -1 for none
    int style = 0;       ///< the outfit in which it is worn
};
GearPiece gear_piece_at(const GameLib& app, GearKind gear, int position);
/// Returns the position of the piece that a character wears in an outfit, or -1 if there is none.
int equipped_position(const GameLib& app, GearKind gear, CharacterId character, int style = 0);
/// Returns the level of the piece at a position, or 0 if it has no gear data.
int gear_level(const GameLib& app, GearKind gear, int position);

/// What `add_new_gear` does when the bag is at its limit: `reject` the piece; `exceed_limit` and
/// take it anyway, as long as one of the 150 places is free; or, if none is free, `defer` it until
/// there is room
/// (`party/waiting_gear.h`). The last is for pieces that the player can get only once, such as
/// gifts.
enum class WhenFull { reject, exceed_limit, defer };
/// Puts a new piece into the bag and returns its position, or -1 if it didn't get into the bag.
/// `values` holds the piece's level, followed by the kind and value of the effect in each of its
/// six slots (see `gear_field`).
int add_new_gear(GameLib& app, GearKind gear, int item, std::span<const int> values = {},
                 WhenFull when_full = WhenFull::reject);
/// Puts a piece that already has gear data into the bag, even if the bag is over its limit. Returns
/// the position, or -1 if all 150 places are taken.
int put_gear_in_bag(GameLib& app, GearKind gear, int item, int data_id);
/// Takes a piece out of the bag so that a character can wear it. The piece keeps its data, and
/// the pieces behind it move up.
void take_gear_from_bag(GameLib& app, GearKind gear, int position);
/// Deletes several pieces from the bag. Waiting pieces (`party/waiting_gear.h`) then move into the
/// bag.
void discard_gear(GameLib& app, GearKind gear, std::span<const int> positions);
/// Returns the position of the piece with this data id in the bag, or -1 if it isn't there.
int find_gear_in_bag(const GameLib& app, GearKind gear, int data_id);
/// Creates data for a piece that has none of its own, such as one that a character wears without it
/// ever having been in the bag. Returns its data id, or 0 if none is free.
int create_gear_data(GameLib& app, GearKind gear);

/// Return the number of pieces that the party owns, including worn ones, and the limit for that
/// number. Absent characters usually wear a piece, too, which the player can't use. So both results
/// are reduced by one for each absent character.
int get_have_gear_num(const GameLib& app, GearKind gear);
int get_now_gear_max(const GameLib& app, GearKind gear);
enum class CountedGear { in_bag, in_bag_and_equipped };
/// Returns how many pieces of one item the party has.
int get_have_gear_num(const GameLib& app, GearKind gear, int item, CountedGear counted);

/// Removes all pieces from the bag and deletes all gear data.
void gear_work_init(GameLib& app, GearKind gear);
/// Repairs the gear data: gives each piece data of its own if it has none or shares some, and
/// deletes the data that no piece uses.
void gear_work_err_chk(GameLib& app, GearKind gear);

/// Puts a new piece into the stock of a shop. `stock_slot` counts from 0 to 35.
void set_stock_gear(GameLib& app, GearKind gear, int stock_slot, int item, int level);

/// Attack or defence of a piece, including its level and bonus. `extra_levels` is added to the
/// level.
int gear_value(const GameLib& app, GearKind gear, int item, int data_id, int extra_levels = 0);
int gear_value_at(const GameLib& app, GearKind gear, int position, int extra_levels = 0);
/// Attack or defence of an item at level 0.
int base_gear_value(GearKind gear, int item);
/// Experience that a piece with this attack or defence needs to reach its next level. Rises with
/// the square of `value`, up to 999.
int gear_next_exp(int value);
/// Experience that the piece at a position needs for its next level; 0 at the last level.
int gear_next_exp(const GameLib& app, GearKind gear, int position);

/// Sorts positions into the order used by all lists: by item, then by number of filled slots, then
/// by level, both ascending.
void sort_gear(const GameLib& app, GearKind gear, std::span<int> positions);
/// Returns the positions of all pieces in the bag, sorted by `sort_gear`. Includes pieces beyond
/// the bag's limit, because the player couldn't sell them if they weren't listed.
std::vector<int> sorted_bag_positions(const GameLib& app, GearKind gear);

// The functions above for one kind of gear each.

inline int get_have_wep_num(const GameLib& app) { return get_have_gear_num(app, GearKind::weapon); }
inline int get_have_amr_num(const GameLib& app) { return get_have_gear_num(app, GearKind::armour); }
inline int get_now_wep_have_max(const GameLib& app) {
    return get_now_gear_max(app, GearKind::weapon);
}
inline int get_now_amr_have_max(const GameLib& app) {
    return get_now_gear_max(app, GearKind::armour);
}
inline void wep_work_err_chk(GameLib& app) { gear_work_err_chk(app, GearKind::weapon); }

}  // namespace seirinki
