#pragma once

#include <chrono>
#include <cstdint>

#include "state/saved_value.h"

// Gold, energy elements and play statistics.

namespace seirinki {

inline constexpr int kMaxGold = 99'999'999, kMaxEnergyElements = 9'999;

/// Adds gold, or removes it if `gold` is negative. The party's gold stays between 0 and
/// `kMaxGold`. If the party has less gold than should be removed, `gold_spent` only increases by
/// the amount that it had.
void hen_gold_add(GameLib& app, std::int64_t gold);
/// Adds energy elements, or removes them if `elements` is negative. They are the currency of guilds
/// and arenas (`saved::energy_elements`).
void add_energy_elements(GameLib& app, int elements);

/// Adds `value` to a counter, or stores `value` as the new record if it is higher. The records are
/// `saved::best_overkill` and `saved::best_combo`; the counters are `saved::break_skill_count`,
/// `saved::steps_walked`, `saved::enemies_defeated`, `saved::skill_count` and
/// `saved::opened_box_count`.
void Update_Counter(GameLib& app, SavedValue counter, int value);

/// Updates the achievements from the counters.
void trophy_data_chk(GameLib& app);

/// Raise and return how often an item was used, or worn in a battle.
void AddItemUseCount(GameLib& app, int item, int times);
int GetItemUseCount(const GameLib& app, int item);
/// Adds one use to every item that the party wears. Call once per battle.
void BtlSoubiUseCounterAdd(GameLib& app);

/// Starts the effect of an item that makes every enemy drop something. It lasts for one hour of
/// play time.
void drop_item_use_time_save(GameLib& app);
/// Whether the effect started by `drop_item_use_time_save` is still active.
bool drop_item_use_time_chk(GameLib& app);
/// Like the overload above, but at the play time `now`, in seconds.
bool drop_item_use_time_chk(GameLib& app, std::int64_t now);
/// Returns the remaining time of the effect started by `drop_item_use_time_save`, at the play time
/// `now` in seconds. Returns 0 if the effect isn't active.
std::chrono::seconds GetDropTime(GameLib& app, std::int64_t now);

/// Adds a monster to the monster book.
void mon_zukan_set(GameLib& app, int monster);
/// Whether a monster is in the monster book.
bool IsEmyZukanTouroku(const GameLib& app, int monster);

}  // namespace seirinki
