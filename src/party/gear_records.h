#pragma once

#include <span>

// Every weapon and armour is a single piece with a record of its own, which holds its level,
// experience and slots. Records are numbered from 1; 0 stands for a piece without one. The records
// of shop goods come after those of the player's pieces.

namespace seirinki {
struct GameLib;

/// The two kinds of gear. The same rules apply to both.
enum class Gear : int { weapon, armour };

/// Parts of a record, for `get_gear_param` and `set_gear_param`.
namespace gear_part {
inline constexpr int experience = 0;  ///< towards the next level; -1 marks a free record
inline constexpr int level = 1;       ///< 0 to 99
inline constexpr int slot_value = 2;  ///< + slot 0 to 5
inline constexpr int slot_kind = 14;  ///< + slot 0 to 5: kind of effect, 1-16, or one of these:
inline constexpr int slot_open = 0, slot_locked = 17;
inline constexpr int bonus = 20;  ///< in steps of 30 attack or defence
inline constexpr int lock = 21;   ///< a favourite, never sold or used up: 1 if the player wants it,
inline constexpr int locked_by_outfit = 2;  ///< or this if an outfit has the piece
}  // namespace gear_part

inline constexpr int kGearSlots = 6;
inline constexpr int kOwnRecords = 150, kStockRecords = 36;

/// A part of a record; -1 for a record that doesn't exist.
int get_gear_param(const GameLib& app, Gear gear, int record, int part);
void set_gear_param(GameLib& app, Gear gear, int record, int part, int value);

bool is_free_record(const GameLib& app, Gear gear, int record);
/// The first free record, 0 when all are taken.
int find_free_record(const GameLib& app, Gear gear);
/// Frees one of the player's own records.
void free_record(GameLib& app, Gear gear, int record);
/// Fills the record of a new piece, which has no experience and some slots open, the rest locked.
/// `values` are its level, then kind and value of each slot.
void begin_record(GameLib& app, Gear gear, int record, std::span<const int> values = {},
                  int open_slots = 2);
void copy_record(GameLib& app, Gear gear, int from, int to);

}  // namespace seirinki
