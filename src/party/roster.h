#pragma once

#include "common/number_types.h"

// The members of the party and their order. Characters are numbered 0 to 5; -1 means no character.
// The six party slots are the columns of the battle grid and may have gaps. The line-up lists the
// same members without gaps.

namespace seirinki {
struct GameLib;

inline constexpr int kCharacters = 6, kPartySlots = 6;

/// The character in a party slot.
CharacterId GetCharaID(const GameLib& app, PartySlot slot);
/// Puts a character into a party slot, and at the same index into the line-up. The line-up may then
/// have gaps until `hen_player_reset` rebuilds it.
void SetCharaID(GameLib& app, PartySlot slot, CharacterId character);

/// The number of filled party slots.
int leader_num_get(const GameLib& app);
inline int tairetu_num_get(const GameLib& app) { return leader_num_get(app); }

/// Returns the number of characters in the line-up. In mode 1, returns the number in the party of
/// save slot `save_no`, as read for the list of saves.
int player_num_get(const GameLib& app, int mode = 0, int save_no = -1);

/// Return the party slot of a character, or the character's index in the line-up. `default_value`
/// is returned for a character who isn't in the party.
PartySlot hen_tairetu_idx_get(const GameLib& app, CharacterId character, int default_value = -1);
int hen_narabi_idx_get(const GameLib& app, CharacterId character, int default_value = -1);
/// Like `hen_tairetu_idx_get`, but if the party has N members, only searches the first N slots.
/// Returns -1 if the character isn't in one of them, even if it is in a later slot.
PartySlot GetCharaIdx(const GameLib& app, CharacterId character);

inline bool IsChrInParty(const GameLib& app, CharacterId character) {
    return hen_tairetu_idx_get(app, character) >= 0;
}

/// Rebuilds the line-up from the party slots. If the leader has left the party, the first member
/// becomes the leader.
void hen_player_reset(GameLib& app);

/// Moves a character to a cell of the battle grid: row x 6 + column.
void SetNarabiPos(GameLib& app, CharacterId character, FormationCell cell);
FormationCell grid_cell(const GameLib& app, CharacterId character);
/// Returns the character in a cell, or -1 if the cell is empty.
CharacterId GetNarabiPosChr(const GameLib& app, FormationCell cell);
/// Moves the character in cell `from` to cell `to`. Each column holds only one character, so a
/// character who is already in the column of `to` moves to `from`.
void ChangeNarabiPos(GameLib& app, int to, int from);
/// Whether moving the character in cell `from` to cell `to` would leave the front row empty.
bool IsNarabiFowardChrNone(const GameLib& app, int from, int to);

/// Sets the order in which scripts refer to the characters: one character comes first, the others
/// follow by character number. `top` selects the first one: 0 = the first member of the line-up,
/// 99 = character 0, any other value = the character with this number on the map. If that character
/// isn't on the map, the order consists of 99 only.
void set_party_work(GameLib& app, int top);

// Not called yet: all functions below.

/// Returns the party slot of a character, in the current party or, if `saved_copy`, in the copy
/// that scripts have saved.
PartySlot tairetu_idx_get(const GameLib& app, CharacterId character, bool saved_copy);
/// Returns the party slot of a character in save slot `save_no`, as read for the list of saves, or
/// -1.
int sav_tairetu_idx_get(const GameLib& app, CharacterId character, int save_no);
/// If the party has only one member, moves that member to the first party slot.
void tairetu_tandoku_chk(GameLib& app);

}  // namespace seirinki
