#pragma once

#include <span>
#include <vector>

#include "common/numbers.h"
#include "party/gear_records.h"
#include "party/item_ids.h"

// Weapons and armour in the bag, on offer in shops, and worn.
//
// Lists refer to a piece by its position: 0-149 in the bag, 150-185 on offer in a shop, 186 and up
// worn by the character whose number is position - 186.

namespace seirinki {

inline constexpr int kBagPlaces = 150, kStockPlaces = kStockRecords, kWornFrom = 186;

/// The kind of a weapon or armour.
constexpr Gear gear_of(int item) { return IsWeapon(item) ? Gear::weapon : Gear::armour; }
/// The first item id of a kind, and whether an item is of that kind.
int first_item_of(Gear gear);
bool is_gear(Gear gear, int item);

/// The weapon or armour at a position.
struct Piece {
    int item = -1;
    int record = 0;
    int character = -1;  ///< the character who wears it, -1 for none
    int style = 0;       ///< the outfit in which it is worn
};
Piece piece_at(const GameLib& app, Gear gear, int position);
/// The position of the piece that a character wears in an outfit, -1 for none.
int worn_position(const GameLib& app, Gear gear, CharacterNo character, int style = 0);
/// The level of the piece at a position, 0 when it has no record.
int gear_level(const GameLib& app, Gear gear, int position);

/// What happens to a new piece when the bag is full. A piece that comes only once, as a gift or as
/// the prize of a fight that can't be repeated, gets a place beyond the bag's limit. If there is
/// none either, it waits (`party/waiting_gear.h`).
enum class WhenFull { refuses, takes, lets_wait };
/// Puts a new piece into the bag and returns its position, or -1 if it didn't get into the bag.
/// `values` are its level, then kind and value of each slot.
int add_new_gear(GameLib& app, Gear gear, int item, std::span<const int> values = {},
                 WhenFull full = WhenFull::refuses);
/// Puts a piece that has a record back into the bag, even if the bag is over its limit. Returns the
/// position, or -1 if all places are taken.
int put_gear_back(GameLib& app, Gear gear, int item, int record);
/// Takes a piece out of the bag and closes the gap. The piece keeps its record, because it is going
/// to be worn.
void take_gear_out(GameLib& app, Gear gear, int position);
/// Removes several pieces from the bag for good. Waiting pieces take their places.
void discard_gear(GameLib& app, Gear gear, std::span<const int> positions);
/// Where in the bag the piece with this record lies, or -1.
int find_in_bag(const GameLib& app, Gear gear, int record);
/// A new record for a piece that is worn without ever having been in the bag; 0 when all are taken.
int new_gear_record(GameLib& app, Gear gear);

/// The number of pieces that the party owns, and the most that it may own. Both leave out one piece
/// for each character who isn't in the party, so use them only to compare one with the other.
int get_have_gear_num(const GameLib& app, Gear gear);
int get_now_gear_max(const GameLib& app, Gear gear);
/// The number of pieces of one item, with those being worn or without.
int get_have_gear_num(const GameLib& app, Gear gear, int item, bool with_worn);

/// Empties the bag and frees all records.
void gear_work_init(GameLib& app, Gear gear);
/// Gives every piece a record of its own and frees the records that no piece uses.
void gear_work_err_chk(GameLib& app, Gear gear);

/// Puts a piece on offer in a map's shop; `stock` is 0 to 35.
void set_stock_gear(GameLib& app, Gear gear, int stock, int item, int level);

/// Attack or defence that a piece gives.
int gear_value(const GameLib& app, Gear gear, int item, int record, int more_levels = 0);
int gear_value_at(const GameLib& app, Gear gear, int position, int more_levels = 0);
/// Attack or defence of the bare item.
int base_value(Gear gear, int item);
/// Experience that a piece with this attack or defence needs for its next level.
int gear_next_exp(int value);
/// Experience that the piece at a position needs for its next level; 0 at the last level.
int gear_next_exp(const GameLib& app, Gear gear, int position);

/// Sorts positions into the order that all lists have: by item, then from few filled slots to many,
/// then from low levels to high.
void sort_gear(const GameLib& app, Gear gear, std::span<int> positions);
/// The positions of all pieces in the bag in the order of `sort_gear`. Pieces beyond the bag's
/// limit are included: if no list showed them, they couldn't even be sold.
std::vector<int> sorted_bag(const GameLib& app, Gear gear);

// Some of these functions for a single kind.

inline int get_have_wep_num(const GameLib& app) { return get_have_gear_num(app, Gear::weapon); }
inline int get_have_amr_num(const GameLib& app) { return get_have_gear_num(app, Gear::armour); }
inline int get_now_wep_have_max(const GameLib& app) { return get_now_gear_max(app, Gear::weapon); }
inline int get_now_amr_have_max(const GameLib& app) { return get_now_gear_max(app, Gear::armour); }
inline void wep_work_err_chk(GameLib& app) { gear_work_err_chk(app, Gear::weapon); }

}  // namespace seirinki
