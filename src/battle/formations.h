#pragma once

#include "common/numbers.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Formations while a battle goes on. How they are learned and arranged is in party/formations.h.

/// Takes over the chosen formation when a battle begins.
void JinkeiSet(GameLib& app);
/// Sets the formation in force to the learned one that the party stands in, 0 for none.
void NowBtlJinkeiTypeSet(GameLib& app);

/// Moves a battler of the party to another cell, which becomes its place from now on.
void move_to_cell(GameLib& app, SlotNo slot, int cell, int frames = 30);
/// Moves a member one row back, from the last row to the first.
void BtlTaireruChange(GameLib& app, SlotNo slot);
/// The column in which a character stands now, or -1.
int BtlTairetuchrIdxGet(const GameLib& app, CharacterNo character);

// The functions below serve the phase `formation`, in which the player chooses a formation. Its
// screen previews the formation under the cursor by moving the party to its places.

/// Remembers where the party stands, so that it can return there if the player cancels.
void keep_formation(GameLib& app);
/// Moves the party to the places of a formation as a preview. The formation in force doesn't
/// change.
void BtlJinkeiChange(GameLib& app, int formation);
/// Ends the choice: from now on the party fights in this formation, or in none while a member is
/// fallen.
void BtlJinkeiEnd(GameLib& app, int formation);
/// Runs a frame of the choice: the back key cancels it and returns the party to where it stood.
void BtlJinkeiCtrl(GameLib& app);

/// Updates what the formation in force adds to a battler's stats, or with -1 to those of the whole
/// party.
void JinkeiParaChangeSet(GameLib& app, BattlerNo battler);

/// The number of the pattern (picture) that shows an enemy or a companion in the turn order.
int BtlActQueEmyIconGet(const GameLib& app, BattlerNo battler);

}  // namespace seirinki
