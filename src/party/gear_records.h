#pragma once

#include <span>

// Each weapon or armour that the party owns has data of its own: its level,
// experience and slots. It is identified by a data id; 0 means that a piece has no data. Ids 1
// to 150 are for the party's pieces, the next 36 for pieces in shops.

namespace seirinki {
struct GameLib;

/// The two kinds of gear. The same rules apply to both.
enum class GearKind : int { weapon, armour };

/// The fields of gear data, for `get_gear_param` and `set_gear_param`.
namespace gear_field {
inline constexpr int experience = 0;  ///< gained since the last level; -1 marks a free data id
inline constexpr int level = 1;       ///< 0 to 99
inline constexpr int slot_value = 2;  ///< value in slot 0; add 1 to 5 for the other slots
/// Kind of effect in slot 0 (1 to 16), or one of the next two values. Add 1 to 5 for the other
/// slots.
inline constexpr int slot_kind = 14;
inline constexpr int slot_open = 0, slot_locked = 17;
inline constexpr int bonus = 20;  ///< additional attack or defence; 1 stands for 30 points
/// Whether the piece is a favourite, which can't be sold or used up: 0 = no, otherwise who marked
/// it.
inline constexpr int favourite_mark = 21;
inline constexpr int marked_by_player = 1, marked_by_outfit = 2;  ///< values of `favourite_mark`
}  // namespace gear_field

inline constexpr int kEnhancementSlots = 6;
inline constexpr int kPartyGearDataCount = 150, kStockGearDataCount = 36;

/// Returns one field of a piece's data, or -1 if the data id doesn't exist.
int get_gear_param(const GameLib& app, GearKind gear, int data_id, int field);
void set_gear_param(GameLib& app, GearKind gear, int data_id, int field, int value);

bool is_data_id_free(const GameLib& app, GearKind gear, int data_id);
/// Returns the first free data id, or 0 if none is free.
int find_free_data_id(const GameLib& app, GearKind gear);
/// Deletes the data of one of the party's pieces.
void delete_gear_data(GameLib& app, GearKind gear, int data_id);
/// Initialises the data of a new piece, with no experience. The first `open_slots` slots are
/// open, the others locked. `values` holds the level, followed by the kind and value of each slot.
void init_gear_data(GameLib& app, GearKind gear, int data_id, std::span<const int> values = {},
                    int open_slots = 2);
void copy_gear_data(GameLib& app, GearKind gear, int from, int to);

}  // namespace seirinki
