#pragma once

#include "common/numbers.h"

// Who is in the party and where they stand. Characters are 0 to 5, and -1 stands for nobody. The
// six party slots are the columns of the battle grid and may have gaps; the line-up lists the
// members without gaps.

namespace seirinki {
struct GameLib;

inline constexpr int kCharacters = 6, kPartySlots = 6;

/// The character in a party slot.
CharacterNo GetCharaID(const GameLib& app, SlotNo slot);
/// Puts a character into a party slot and into the same place of the line-up.
void SetCharaID(GameLib& app, SlotNo slot, CharacterNo character);

/// The number of filled party slots.
int leader_num_get(const GameLib& app);
inline int tairetu_num_get(const GameLib& app) { return leader_num_get(app); }

/// The number of characters in the line-up; in mode 1, in the party of save slot `save_no` as the
/// list of saved games has it.
int player_num_get(const GameLib& app, int mode = 0, int save_no = -1);

/// The party slot of a character, or its place in the line-up; `absent` if it has none.
SlotNo hen_tairetu_idx_get(const GameLib& app, CharacterNo character, int absent = -1);
int hen_narabi_idx_get(const GameLib& app, CharacterNo character, int absent = -1);
/// The party slot of a character. Searches only as many slots as the line-up has members; -1 if it
/// isn't there.
SlotNo GetCharaIdx(const GameLib& app, CharacterNo character);

inline bool IsChrInParty(const GameLib& app, CharacterNo character) {
    return hen_tairetu_idx_get(app, character) >= 0;
}

/// Fills the line-up from the party slots. If the leader isn't in it, its first member becomes the
/// leader.
void hen_player_reset(GameLib& app);

/// Moves a character to a cell of the battle grid: row x 6 + column.
void SetNarabiPos(GameLib& app, CharacterNo character, CellNo cell);
CellNo cell_of(const GameLib& app, CharacterNo character);
/// The character in a cell, -1 for none.
CharacterNo GetNarabiPosChr(const GameLib& app, CellNo cell);
/// Moves the character in cell `from` to cell `to`. The character in `to`, or else the one in the
/// column of `to`, moves to `from`.
void ChangeNarabiPos(GameLib& app, int to, int from);
/// Whether moving the character in cell `from` to cell `to` would leave the front row empty.
bool IsNarabiFowardChrNone(const GameLib& app, int from, int to);

/// Sets the order in which scripts address the party. The member who stands on the map as field
/// character `top` comes first; 0 is for the first of the line-up, 99 for the plain order by
/// number.
void set_party_work(GameLib& app, int top);

// Nobody calls these yet; each says what it is for.

/// The party slot of a character, now or in the copy of the party that scripts keep.
SlotNo tairetu_idx_get(const GameLib& app, CharacterNo character, bool kept);
/// The place of a character in the party of save slot `save_no` as the list of saved games has it,
/// or -1.
int sav_tairetu_idx_get(const GameLib& app, CharacterNo character, int save_no);
/// Moves the only member of a party to the first party slot.
void tairetu_tandoku_chk(GameLib& app);

}  // namespace seirinki
