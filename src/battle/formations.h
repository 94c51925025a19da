#pragma once

#include "common/number_types.h"
#include "state/types.h"

namespace seirinki {
struct GameLib;

// Formations during a battle. For how they are learned and arranged, see party/formations.h.

/// Applies the chosen formation at the start of a battle.
void JinkeiSet(GameLib& app);
/// Sets the active formation to the learned one that matches the party's current positions, or to 0
/// if none matches.
void NowBtlJinkeiTypeSet(GameLib& app);

/// Moves a battler of the party to another cell and makes that cell its new home position.
void move_to_cell(GameLib& app, PartySlot slot, int cell, int frames = 30);
/// Moves a member one row back, or from the last row to the first.
void BtlTaireruChange(GameLib& app, PartySlot slot);
/// Returns the column in which a character currently stands, or -1.
int BtlTairetuchrIdxGet(const GameLib& app, CharacterId character);

// The functions below implement the phase `formation`, in which the player chooses a formation. Its
// screen previews the selected formation by moving the party into position.

/// Saves the party's positions, so that they can be restored if the player cancels.
void save_party_positions(GameLib& app);
/// Moves the party into a formation as a preview, without changing the active formation.
void BtlJinkeiChange(GameLib& app, int formation);
/// Confirms the choice: the party now fights in this formation, or in none while any member has
/// fallen.
void BtlJinkeiEnd(GameLib& app, int formation);
/// Runs one frame of choosing a formation. The back key cancels the choice and restores the party's
/// positions.
void BtlJinkeiCtrl(GameLib& app);

/// Passed to `JinkeiParaChangeSet` for all battlers of the party.
inline constexpr int kAllPartyBattlers = -1;
/// Recalculates the active formation's stat bonuses for a battler, or for `kAllPartyBattlers`.
void JinkeiParaChangeSet(GameLib& app, BattlerIndex battler);

/// Returns the number of the pattern (image) that represents an enemy or a companion in the turn
/// order.
int BtlActQueEmyIconGet(const GameLib& app, BattlerIndex battler);

}  // namespace seirinki
