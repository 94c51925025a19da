#pragma once

namespace seirinki {
struct GameLib;

/// Has the party follow what happens elsewhere. Once for every engine object, at start-up.
void party_init(GameLib& app);

/// Tickets belong to the player, not to one game: the bag only shows them.
void show_tickets(GameLib& app);

/// Counts finished story quests in `quest_clear_num` and finished sub-quests in `quest_clear_num2`.
void quest_clear_reset(GameLib& app);
/// The story's quest that is under way, or -1.
int get_now_quest(const GameLib& app);

}  // namespace seirinki
