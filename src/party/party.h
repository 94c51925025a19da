#pragma once

namespace seirinki {
struct GameLib;

/// Connects the party to saving, loading, new games and deeds. Called once for every engine object,
/// at start-up.
void party_init(GameLib& app);

/// Sets the tickets in the bag to the number that the player has. They belong to the player, not to
/// one saved game; the bag only shows them.
void show_tickets(GameLib& app);

/// Counts finished story quests in `quest_clear_num` and finished sub-quests in `quest_clear_num2`.
void quest_clear_reset(GameLib& app);
/// The story's quest that is under way, or -1.
int get_now_quest(const GameLib& app);

}  // namespace seirinki
