#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Formations while a battle goes on. How they are learned and arranged is in party/formations.h.

/// Takes over the chosen formation when a battle begins.
void JinkeiSet(GameLib& app);
/// Finds out in which of the learned formations the party stands: 0 for none.
void NowBtlJinkeiTypeSet(GameLib& app);

/// Sends a battler of the party to another cell, where it stays.
void move_to_cell(GameLib& app, SlotNo slot, int cell, int frames = 30);
/// Moves a member one row back, from the last row to the first.
void BtlTaireruChange(GameLib& app, SlotNo slot);
/// The column in which a character stands now, or -1.
int BtlTairetuchrIdxGet(const GameLib& app, CharacterNo character);

// The player chooses a formation (phase `formation`). The screen sends the party to the places of
// the one under its cursor.

/// Remembers where everybody stands, to be able to go back.
void keep_formation(GameLib& app);
/// Sends the party to the places of a formation, as a preview; the one in force stays.
void BtlJinkeiChange(GameLib& app, int formation);
/// The party fights in this one from now on.
void BtlJinkeiEnd(GameLib& app, int formation);
/// A frame of the choice: back sends everybody to where they stood.
void BtlJinkeiCtrl(GameLib& app);

/// Works out anew what the formation in force adds to a battler's values, or to the whole party's
/// with -1.
void JinkeiParaChangeSet(GameLib& app, BattlerNo battler);

/// The battler's picture in the order of turns, by the engine's patterns.
int BtlActQueEmyIconGet(const GameLib& app, BattlerNo battler);

}  // namespace seirinki
