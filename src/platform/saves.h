#pragma once

#include <cstdint>
#include <string_view>

#include "platform/records.h"

// Saves: slots 0 to 4, and slot 100 for the automatic save. A slot contains the two arrays of
// `SavedGame` unchanged (29,000 bytes), without a header. See `core/save_upgrades.h` for saves of
// older versions.

namespace seirinki {
struct GameLib;
struct SavedGame;

inline constexpr int kSaveSlots = 5, kAutoSlot = 100;

enum class SlotState { empty, damaged, unreadable, saved };

/// Reads a slot. A record only counts as saved if it has the right length and its play time and
/// party are plausible. Otherwise `game` stays unchanged.
SlotState read_slot(const GameLib& app, int slot, SavedGame& game,
                    RecordCopy copy = RecordCopy::current);
/// Whether the slot is corrupted, but the previous save is intact.
bool is_only_backup_intact(const GameLib& app, int slot);

/// Stores the time at which a new game begins. It distinguishes the saves of different games.
void store_game_start_time(GameLib& app);
/// Saves the current game. Returns the number of bytes written, or -1.
int game_save(GameLib& app, std::int64_t play_time, int slot);
/// Makes the automatic save in the background, so that no frame waits for the disk. Call when
/// no scene is running, for example when the party has stopped walking or has won a battle.
void autosave(GameLib& app);
/// Tells the player if the automatic save has failed. Call once per frame, because this also keeps
/// the background writing going and notes when a save has succeeded.
void update_autosave_status(GameLib& app);
/// Whether there is an automatic save and the last attempt to make one succeeded.
bool has_current_autosave(const GameLib& app);
/// Whether the automatic save contains progress, or a game, that no manual save contains.
bool has_progress_only_in_autosave(const GameLib& app);
/// Whether the current game has ever been saved. Until then, the automatic save belongs to another
/// game.
bool has_been_saved(const GameLib& app);
/// Whether there is any save, manual or automatic.
bool has_any_save(const GameLib& app);
/// Saves the game from a save menu: stores it in a slot and in the automatic slot, and updates the
/// list of slots. Returns false if the slot could not be written.
bool save_manually(GameLib& app, int slot);

/// Ends the current event, so that a save doesn't continue in the middle of it.
void end_event(GameLib& app);
/// Stores everything that a purchase has changed, immediately and either completely or not at all:
/// the purse, the system record, and the game in the automatic slot, and also in `slot` if that is
/// a valid slot.
bool requestSaveKakinShop(GameLib& app, int slot);

/// Loads a save and continues from it. If the result isn't `saved`, the current game stays
/// unchanged.
SlotState game_load(GameLib& app, int slot, RecordCopy copy = RecordCopy::current);

/// Returns the message that explains why a slot can't be loaded.
std::string_view load_error_message(SlotState state);

/// Whether there is an automatic save.
bool quick_save_chk(const GameLib& app);

/// Updates the list of slots in `sav_tmp_dat`, and their labels in `menu_one_page_data`.
void save_item_make(GameLib& app);

/// Indices of the values that `sav_tmp_dat` stores for each slot. For `line_up`, `level` to
/// `character` and `summary`, this is the index of the first of six values, one for each party
/// slot.
namespace slot_entry {
/// Bit 0: slot is used; bits 1 and 2: how often the story was completed, modulo 4.
inline constexpr int state = 0;
inline constexpr int map_name = 1, hours = 2, minutes_seconds = 3, quest = 4;
/// 0 = none, 1 = the record contains no valid save, 2 = the record can't be read
inline constexpr int load_error = 5;
inline constexpr int gold = 6, line_up = 8, level = 16, hp = 24, ep = 32, max_hp = 48, max_ep = 56;
inline constexpr int companion_trust = 64, hp_high = 89, max_hp_high = 97, break_gauge = 105;
inline constexpr int character = 113, difficulty = 121, floor = 122, energy_elements = 125,
                     summary = 127;
inline constexpr int guide_step = 134;   ///< the party's next task
inline constexpr int after_story = 135;  ///< whether the story is over
}  // namespace slot_entry

/// Remembers the current state as the one that was last saved or loaded.
void remember_last_saved_game(GameLib& app);

}  // namespace seirinki
