#pragma once

namespace seirinki {
struct GameLib;

// Chests stand among the enemies and do nothing. The first five kinds are mimics: hit once, they
// show themselves and fight.

/// The kind of a chest or of a rock that joins an encounter; `best` is the best one possible.
int BtlEmyHakoNoGet(GameLib& app, int best);
int BtlEmyIwaNoGet(GameLib& app, int best);

/// Fills a chest, by its number among the enemies. A battle fought again has the same ones.
void BtlEmyTakaraItemSet(GameLib& app, int number);
/// Opens a chest and hands out what it holds.
void BtlEmyHakoOpen(GameLib& app, int idx);
void BtlEmyMimikkuOpen(GameLib& app, int idx);

// After an action the party sees what it has found, and opened chests go.

/// True when there is something to be read; empty chests go at once.
bool shows_contents(GameLib& app);
/// True when it has been read.
bool contents_are_read(GameLib& app);

}  // namespace seirinki
