#pragma once

#include <cstdint>
#include <string_view>

#include "platform/records.h"

// Games on disk: slots 0 to 4, and slot 100, which the game stores by itself. A slot holds the two
// save areas as they are (29,000 bytes), without a header. What games of older versions need is
// told in `core/upgrades.h`.

namespace seirinki {
struct GameLib;
struct SavedGame;

inline constexpr int kSlots = 5, kAutoSlot = 100;

enum class SlotState { empty, damaged, unreadable, saved };

/// Reads a slot. Only a record of the right length whose play time and party make sense counts as
/// saved; otherwise `game` stays as it was.
SlotState read_slot(const GameLib& app, int slot, SavedGame& game, Copy copy = Copy::last);
/// Whether the slot is damaged, but the game that lay there before is whole.
bool only_previous_whole(const GameLib& app, int slot);

/// Stores the game being played; the bytes written, or -1.
int game_save(GameLib& app, std::int64_t play_time, int slot);
/// The automatic save of a player who has just stopped walking, or come back from a fight. No frame
/// waits for the disk.
void save_on_the_way(GameLib& app);
/// Tells the player when that has failed. Once a frame.
void watch_automatic_save(GameLib& app);
/// Whether one can go on from the last place where the game was saved by itself.
bool automatic_save_holds(const GameLib& app);
/// Whether the automatic save is further than, or another game than, all that was saved by hand.
bool only_saved_by_itself(const GameLib& app);
/// Whether the game being played has ever been saved: until a new one has, the automatic save is
/// still another's.
bool was_ever_saved(const GameLib& app);
/// Whether any game is stored, by hand or by itself.
bool anything_saved(const GameLib& app);
/// What the save menus do: stores it in a slot and in the automatic one, and lists the slots anew.
/// False when the slot could not be written.
bool save_by_hand(GameLib& app, int slot);

/// The talk that runs is over, so that nobody goes on in the middle of it.
void leave_event(GameLib& app);
/// Stores at once, and whole or not at all, what something bought has changed: the purse, what all
/// slots share, and the game in its automatic slot and in `slot`, if that is one.
bool requestSaveKakinShop(GameLib& app, int slot);

/// Goes on with a stored game. Unless the answer is `saved`, the game being played stays.
SlotState game_load(GameLib& app, int slot, Copy copy = Copy::last);

/// What to tell the player of a slot that can't be loaded.
std::string_view message_of(SlotState state);

/// Is there an automatic save?
bool quick_save_chk(const GameLib& app);

/// Lists the slots in `sav_tmp_dat`, with their labels in `menu_one_page_data`.
void save_item_make(GameLib& app);

/// Where the list keeps what. From `level` on there is one entry for each of the six party slots.
namespace slot_entry {
inline constexpr int state = 0;  ///< bit 0: there is a game; from bit 1: how often it was cleared
inline constexpr int map_name = 1, hours = 2, minutes_seconds = 3, quest = 4;
/// 1: there is a record, but no game in it; 2: this player may not read it
inline constexpr int damaged = 5;
inline constexpr int gold = 6, line_up = 8, level = 16, hp = 24, ep = 32, max_hp = 48, max_ep = 56;
inline constexpr int companion = 64, hp_high = 89, max_hp_high = 97, break_gauge = 105;
inline constexpr int character = 113, difficulty = 121, floor = 122, guild_points = 125,
                     summary = 127;
inline constexpr int guide_step = 134;  ///< what the party says to do next
inline constexpr int after_story = 135;  ///< whether there is nothing but the free time after it
}  // namespace slot_entry

/// The game as it stands is what was last saved or loaded.
void copy_to_memory(GameLib& app);

}  // namespace seirinki
