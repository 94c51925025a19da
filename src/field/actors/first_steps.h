#pragma once

namespace seirinki {
struct GameLib;

/// Who has just begun and stands there for a while is told how to walk, for what is in their hand.
/// Once a frame in which the party is free.
void tell_how_to_walk(GameLib& app);
/// In the first quests: who changed the one that walks ahead, perhaps unawares, reads how.
void tell_who_leads(GameLib& app);
/// Whoever has running shoes and hasn't run on this map yet reads how, for what is in their hand.
void tell_how_to_run(GameLib& app);

}  // namespace seirinki
