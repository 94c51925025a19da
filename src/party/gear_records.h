#pragma once

#include <span>

// Each weapon or armour that the party owns has a record of its own, which stores its level,
// experience and slots. Records are numbered from 1; 0 means that a piece has no record. Records 1
// to 150 are for the party's pieces, the next 36 for pieces in shops.

namespace seirinki {
struct GameLib;

/// The two kinds of gear. The same rules apply to both.
enum class GearKind : int { weapon, armour };

/// Parts of a record, for `get_gear_param` and `set_gear_param`.
namespace gear_field {
inline constexpr int experience = 0;  ///< gained since the last level; -1 marks a free record
inline constexpr int level = 1;       ///< 0 to 99
inline constexpr int slot_value = 2;  ///< value in slot 0; add 1 to 5 for the other slots
/// Kind of effect in slot 0 (1 to 16), or one of the next two values. Add 1 to 5 for the other
/// slots.
inline constexpr int slot_kind = 14;
inline constexpr int slot_open = 0, slot_locked = 17;
inline constexpr int bonus = 20;  ///< additional attack or defence; 1 stands for 30 points
/// Whether the piece is a favourite, which can't be sold or used up: 0 = no, 1 = marked by the
/// player, 2 = contained in an outfit.
inline constexpr int lock = 21;
inline constexpr int locked_by_outfit = 2;  ///< value of `lock`
}  // namespace gear_field

inline constexpr int kEnhancementSlots = 6;
inline constexpr int kPartyRecords = 150, kStockRecords = 36;

/// Returns one part of a record, or -1 if the record doesn't exist.
int get_gear_param(const GameLib& app, GearKind gear, int record, int field);
void set_gear_param(GameLib& app, GearKind gear, int record, int field, int value);

bool is_free_record(const GameLib& app, GearKind gear, int record);
/// Returns the first free record, or 0 if none is free.
int find_free_record(const GameLib& app, GearKind gear);
/// Frees a record of one of the party's pieces.
void free_record(GameLib& app, GearKind gear, int record);
/// Initialises the record of a new piece, with no experience. The first `open_slots` slots are
/// open, the others locked. `values` holds the level, followed by the kind and value of each slot.
void init_record(GameLib& app, GearKind gear, int record, std::span<const int> values = {},
                 int open_slots = 2);
void copy_record(GameLib& app, GearKind gear, int from, int to);

}  // namespace seirinki
