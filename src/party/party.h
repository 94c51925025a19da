#pragma once

namespace seirinki {
struct GameLib;

/// Registers the party's callbacks for saving, loading, new games and counted actions
/// (common/counted_actions.h). Call once per `GameLib` object, at start-up.
void party_init(GameLib& app);

/// Copies the player's numbers of lottery tickets and roulette cards into the bag, which only
/// displays them. All saves share these numbers.
void update_ticket_items(GameLib& app);

/// Counts finished story quests in `quest_clear_num` and finished sub-quests in `quest_clear_num2`.
void quest_clear_reset(GameLib& app);
/// Returns the story quest in progress. If there is none, returns quest 120 or 89 if that one is
/// completed, otherwise -1.
int get_now_quest(const GameLib& app);

}  // namespace seirinki
