#pragma once

namespace seirinki {
struct GameLib;

// Chests stand among the enemies and do nothing. The first five kinds are mimics: hit once, they
// show themselves and fight.

/// Draws which kind of chest, or of rock, joins an encounter; `best` is the best kind possible.
int BtlEmyHakoNoGet(GameLib& app, int best);
int BtlEmyIwaNoGet(GameLib& app, int best);

/// Draws what is in a chest; `number` is its number among the enemies. When a battle is fought
/// again, the chests hold the same things as before.
void BtlEmyTakaraItemSet(GameLib& app, int number);
/// Opens a chest and hands out what it holds.
void BtlEmyHakoOpen(GameLib& app, int idx);
/// Reveals a mimic that was hit: from now on it fights.
void BtlEmyMimikkuOpen(GameLib& app, int idx);

// After an action, the screen shows what the party has found in chests. Then the opened ones
// disappear.

/// Starts to show what was found; false if there was nothing. Empty chests disappear at once.
bool shows_contents(GameLib& app);
/// Once a frame: true when the player has confirmed what was found, or enough time has passed.
bool contents_are_read(GameLib& app);

}  // namespace seirinki
