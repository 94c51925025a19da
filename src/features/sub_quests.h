#pragma once

// Sub-quests by number, 0 to 28; their ids follow those of the story.

namespace seirinki {
struct GameLib;

inline constexpr int kFirstSubQuest = 69, kSubQuests = 29;

/// Counts an enemy that was defeated where the party stands. `battler` is its place in the fight.
void sub_quest_count_up(GameLib& app, int battler);

/// After a battle: has a quest reached its goal? Quests for things are looked at only when
/// something was dropped.
void sub_quest_event_chk(GameLib& app, bool battle_end, bool dropped);

/// Whether a sub-quest's conditions are met.
bool SubQuestClearCheck(const GameLib& app, int number);
/// Whether a request that runs now waits for this thing.
bool is_asked_for(const GameLib& app, int item);
/// Whether any can be reported now, hunts of the day included.
bool SubQuestClearCheck(const GameLib& app);
/// Whether somebody at a destination of the world map has this request; each has its moment in the
/// story.
bool has_request(const GameLib& app, int number, int destination);
/// Whether the client is away for now, so that nobody can warp there, by its row in the quest book.
bool IsWarpLockQuest(const GameLib& app, int row);

/// Starts the event of such a quest on the map; true when there was one.
bool sub_quest_event_set(GameLib& app);

/// Things and skills just obtained, which the field shows one by one. Six find room.
void eat_data_init(GameLib& app);  ///< nobody calls it yet
enum class Obtained : int { item, skill };
void set_eat_data(GameLib& app, Obtained kind, int id);

}  // namespace seirinki
