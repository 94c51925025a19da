#pragma once

#include <span>
#include <vector>

#include "common/numbers.h"
#include "party/gear_records.h"
#include "party/item_ids.h"

// Weapons and armour in the bag, on offer in shops, and worn.
//
// Lists name a piece by a position: 0-149 in the bag, 150-185 on offer in a shop, 186 and up worn
// by character position - 186.

namespace seirinki {

inline constexpr int kBagPlaces = 150, kStockPlaces = kStockRecords, kWornFrom = 186;

/// The kind of a weapon or armour.
constexpr Gear gear_of(int item) { return IsWeapon(item) ? Gear::weapon : Gear::armour; }
/// First item id of a kind, and whether an item is of it.
int first_item_of(Gear gear);
bool is_gear(Gear gear, int item);

/// What stands behind a position.
struct Piece {
    int item = -1;
    int record = 0;
    int character = -1;  ///< who wears it
    int style = 0;       ///< and in which outfit
};
Piece piece_at(const GameLib& app, Gear gear, int position);
/// The position of what a character wears in an outfit, -1 for nothing.
int worn_position(const GameLib& app, Gear gear, CharacterNo character, int style = 0);
/// The level of the piece at a position, 0 when it has no record.
int gear_level(const GameLib& app, Gear gear, int position);

/// What a full bag does with a new piece. What comes only once, a gift or the prize of a fight that
/// nobody can fight again, gets a place beyond its limit; when there is none it waits
/// (`party/waiting_gear.h`).
enum class WhenFull { refuses, takes, lets_wait };
/// Puts a new piece into the bag: its level, then kind and value of each slot. Its position, or -1
/// when it isn't there.
int add_new_gear(GameLib& app, Gear gear, int item, std::span<const int> values = {},
                 WhenFull full = WhenFull::refuses);
/// Puts a piece that has a record back into the bag, even into one that has grown too small.
int put_gear_back(GameLib& app, Gear gear, int item, int record);
/// Takes a piece out of the bag, which closes up. Its record stays: it is going to be worn.
void take_gear_out(GameLib& app, Gear gear, int position);
/// Takes several out of the bag for good.
void discard_gear(GameLib& app, Gear gear, std::span<const int> positions);
/// Where in the bag the piece with this record lies, or -1.
int find_in_bag(const GameLib& app, Gear gear, int record);
/// A new record for a piece that is worn without ever having been in the bag; 0 when all are taken.
int new_gear_record(GameLib& app, Gear gear);

/// Pieces owned and how many there may be. Both leave out one piece for each character who isn't in
/// the party, so they are good for comparing with each other.
int get_have_gear_num(const GameLib& app, Gear gear);
int get_now_gear_max(const GameLib& app, Gear gear);
/// Pieces of one item, with those being worn or without.
int get_have_gear_num(const GameLib& app, Gear gear, int item, bool with_worn);

/// Empties the bag and frees all records.
void gear_work_init(GameLib& app, Gear gear);
/// Gives every piece a record of its own and frees those that nobody uses.
void gear_work_err_chk(GameLib& app, Gear gear);

/// Puts a piece on offer in a map's shop; `stock` is 0 to 35.
void set_stock_gear(GameLib& app, Gear gear, int stock, int item, int level);

/// Attack or defence that a piece gives.
int gear_value(const GameLib& app, Gear gear, int item, int record, int more_levels = 0);
int gear_value_at(const GameLib& app, Gear gear, int position, int more_levels = 0);
/// What the bare item gives.
int base_value(Gear gear, int item);
/// Experience that a piece of this value needs for its next level, and what the piece at a position
/// needs; 0 at the last level.
int gear_next_exp(int value);
int gear_next_exp(const GameLib& app, Gear gear, int position);

/// The order of all lists: by item, then from few filled slots and a low level upwards.
void sort_gear(const GameLib& app, Gear gear, std::span<int> positions);
/// The positions of all pieces in the bag in this order. Those in a bag that has become too small
/// belong to them: what no list shows couldn't even be sold.
std::vector<int> sorted_bag(const GameLib& app, Gear gear);

// The same under the names of each kind.

inline int get_have_wep_num(const GameLib& app) { return get_have_gear_num(app, Gear::weapon); }
inline int get_have_amr_num(const GameLib& app) { return get_have_gear_num(app, Gear::armour); }
inline int get_now_wep_have_max(const GameLib& app) { return get_now_gear_max(app, Gear::weapon); }
inline int get_now_amr_have_max(const GameLib& app) { return get_now_gear_max(app, Gear::armour); }
inline void wep_work_err_chk(GameLib& app) { gear_work_err_chk(app, Gear::weapon); }

}  // namespace seirinki
