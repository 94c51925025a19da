#pragma once

#include <chrono>
#include <cstdint>

#include "state/place.h"

// Gold, and what the game counts about the player.

namespace seirinki {

inline constexpr int kMostGold = 99'999'999, kMostElements = 9'999;

/// Earns gold, or pays it when `gold` is below 0. The purse keeps between 0 and `kMostGold`; only
/// what was really there counts as spent.
void hen_gold_add(GameLib& app, std::int64_t gold);
/// The same for energy elements, the money of guilds and arenas (`place::guild_points`).
void add_elements(GameLib& app, int elements);

/// Adds to a counter, or keeps the highest value of a record: `place::best_overkill`,
/// `place::best_combo`, `place::break_skill_count`, `place::steps_walked`,
/// `place::enemies_defeated`, `place::skill_count` or `place::boxes_opened`.
void Update_Counter(GameLib& app, Place counter, int data);

/// Brings the achievements up to the counters.
void trophy_data_chk(GameLib& app);

/// How often an item was used, or worn in a battle.
void AddItemUseCount(GameLib& app, int item, int times);
int GetItemUseCount(const GameLib& app, int item);
/// Counts a battle for everything that the party wears.
void BtlSoubiUseCounterAdd(GameLib& app);

/// An item that makes every enemy drop something works for an hour of play.
void drop_item_use_time_save(GameLib& app);
bool drop_item_use_time_chk(GameLib& app);
/// The same at another time of play, in seconds.
bool drop_item_use_time_chk(GameLib& app, std::int64_t now);
/// How much of that hour is left, 0 when none runs.
std::chrono::seconds GetDropTime(GameLib& app, std::int64_t now);

/// The monster book.
void mon_zukan_set(GameLib& app, int monster);
bool IsEmyZukanTouroku(const GameLib& app, int monster);

}  // namespace seirinki
