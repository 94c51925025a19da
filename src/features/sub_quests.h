#pragma once

// Sub-quests by number, 0 to 28; their ids follow those of the story.

namespace seirinki {
struct GameLib;

inline constexpr int kFirstSubQuest = 69, kSubQuests = 29;

/// Counts an enemy that was defeated in the party's area for the quests that ask for it. `battler`
/// is the enemy's number in the battle.
void sub_quest_count_up(GameLib& app, int battler);

/// Asks for a quest event on the map when a running quest has reached its goal. With `battle_end`,
/// a quest for monsters counts only if one of them was in this battle. Quests for items are checked
/// only if something was `dropped`.
void sub_quest_event_chk(GameLib& app, bool battle_end, bool dropped);

/// Whether a sub-quest's conditions are met.
bool SubQuestClearCheck(const GameLib& app, int number);
/// Whether a running request needs this item.
bool is_asked_for(const GameLib& app, int item);
/// Whether the party can report any finished sub-quest or hunt of the day now.
bool SubQuestClearCheck(const GameLib& app);
/// Whether a client at a destination of the world map has this request now. Each request waits for
/// its moment in the story.
bool has_request(const GameLib& app, int number, int destination);
/// Whether the client of a quest is away for now, so that the party can't warp there. `row` is the
/// quest's row in the quest book.
bool IsWarpLockQuest(const GameLib& app, int row);

/// Starts the quest event that `sub_quest_event_chk` has asked for; true when there was one.
bool sub_quest_event_set(GameLib& app);

/// Items whose effect has ended. The field tells of them one by one; at most six can wait.
void eat_data_init(GameLib& app);  ///< nobody calls it yet
enum class Obtained : int { item, skill };
void set_eat_data(GameLib& app, Obtained kind, int id);

}  // namespace seirinki
