#pragma once

// Sub-quests, numbered from 0 to 28. Their quest ids follow the ids of the story quests.

namespace seirinki {
struct GameLib;

inline constexpr int kFirstSubQuest = 69, kSubQuests = 29;

/// Counts a defeated enemy for the sub-quests that require it, and for a daily quest in the party's
/// current area. `battler` is the enemy's number in the battle.
void sub_quest_count_up(GameLib& app, int battler);

/// Requests a quest event on the map if a sub-quest in progress has reached its goal. With
/// `after_battle`, quests that require defeated monsters are checked only if one of these monsters
/// was in this battle. Quests that require items are checked only if `has_dropped_items` is true,
/// with or without `after_battle`.
void sub_quest_event_chk(GameLib& app, bool after_battle, bool has_dropped_items);

/// Whether a sub-quest's conditions are met.
bool SubQuestClearCheck(const GameLib& app, int number);
/// Whether a request in progress needs this item.
bool is_needed_for_quest(const GameLib& app, int item);
/// Whether the party can report any finished sub-quest or daily quest now.
bool SubQuestClearCheck(const GameLib& app);
/// Whether a client at this destination on the world map has this request: it is available at this
/// point of the story, and its reward hasn't been taken yet.
bool has_request(const GameLib& app, int number, int destination);
/// Whether the client of a quest is currently away, so that the party can't warp there. `row` is
/// the quest's row in the quest book.
bool IsWarpLockQuest(const GameLib& app, int row);

/// Starts the quest event requested by `sub_quest_event_chk`. Returns true if there was one.
bool sub_quest_event_set(GameLib& app);

/// `set_eat_data` queues a message which tells the player that the effect of a used item has ended.
/// The messages appear one at a time while the party is on a map. At most six can wait.
void eat_data_init(GameLib& app);  ///< not called yet
enum class EffectSource : int { item, skill };
void set_eat_data(GameLib& app, EffectSource kind, int id);

}  // namespace seirinki
