#pragma once

#include <chrono>
#include <cstdint>

#include "state/place.h"

// Gold, and what the game counts about the player.

namespace seirinki {

inline constexpr int kMostGold = 99'999'999, kMostElements = 9'999;

/// Adds gold, or pays it when `gold` is below 0. The purse always holds between 0 and `kMostGold`;
/// only gold that was really there counts as spent.
void hen_gold_add(GameLib& app, std::int64_t gold);
/// Adds or pays energy elements, the money of guilds and arenas (`place::guild_points`).
void add_elements(GameLib& app, int elements);

/// Adds to a counter, or keeps the highest value if it is a record. The records are
/// `place::best_overkill` and `place::best_combo`; the counters are `place::break_skill_count`,
/// `place::steps_walked`, `place::enemies_defeated`, `place::skill_count` and
/// `place::boxes_opened`.
void Update_Counter(GameLib& app, Place counter, int data);

/// Updates the achievements from the counters.
void trophy_data_chk(GameLib& app);

/// How often an item was used, or worn in a battle.
void AddItemUseCount(GameLib& app, int item, int times);
int GetItemUseCount(const GameLib& app, int item);
/// Counts a battle for every item that the party wears.
void BtlSoubiUseCounterAdd(GameLib& app);

/// Starts the effect of an item that makes every enemy drop something, for an hour of play.
void drop_item_use_time_save(GameLib& app);
/// Whether the item that makes every enemy drop something still works.
bool drop_item_use_time_chk(GameLib& app);
/// Whether it still works at a given time of play, in seconds.
bool drop_item_use_time_chk(GameLib& app, std::int64_t now);
/// How much of the hour is left at that time, 0 if the item isn't working.
std::chrono::seconds GetDropTime(GameLib& app, std::int64_t now);

/// Enters a monster in the monster book.
void mon_zukan_set(GameLib& app, int monster);
/// Whether a monster is in the monster book.
bool IsEmyZukanTouroku(const GameLib& app, int monster);

}  // namespace seirinki
