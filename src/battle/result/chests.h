#pragma once

namespace seirinki {
struct GameLib;

// Chests stand among the enemies and do nothing. The first five kinds are mimics, which reveal
// themselves and fight once they have been hit.

/// Pick at random which kind of chest or rock joins an encounter. `best_kind` is the best possible
/// kind.
int BtlEmyHakoNoGet(GameLib& app, int best_kind);
int BtlEmyIwaNoGet(GameLib& app, int best_kind);

/// Picks the contents of a chest at random. `enemy_index` is the chest's index among the enemies.
/// If a battle is fought again, the chests have the same contents as before.
void BtlEmyTakaraItemSet(GameLib& app, int enemy_index);
/// Opens a chest and gives its contents to the party.
void BtlEmyHakoOpen(GameLib& app, int idx);
/// Reveals a mimic that was hit. From then on, it fights.
void BtlEmyMimikkuOpen(GameLib& app, int idx);

// After an action, the screen shows what the party has found in chests. Then the opened chests
// disappear.

/// Starts showing what was found in chests. Returns false if nothing was found. Empty chests
/// disappear immediately.
bool start_chest_display(GameLib& app);
/// Whether the player has confirmed what was found, or enough time has passed. Call once per frame.
bool update_chest_display(GameLib& app);

}  // namespace seirinki
