#pragma once

#include "common/numbers.h"

// Who is in the party and where they stand. Characters are 0 to 5; the six party slots are the
// columns of the battle grid, and -1 stands for nobody.

namespace seirinki {
struct GameLib;

inline constexpr int kCharacters = 6, kPartySlots = 6;

/// The character in a party slot.
CharacterNo GetCharaID(const GameLib& app, SlotNo slot);
/// Puts somebody into a party slot and into the same place of the line-up.
void SetCharaID(GameLib& app, SlotNo slot, CharacterNo character);

/// Filled party slots.
int leader_num_get(const GameLib& app);
inline int tairetu_num_get(const GameLib& app) { return leader_num_get(app); }

/// Members of the line-up. In mode 1, of the party in save slot `save_no` as listed.
int player_num_get(const GameLib& app, int mode = 0, int save_no = -1);

/// The party slot or the place in the line-up where `character` is, or `absent`.
SlotNo hen_tairetu_idx_get(const GameLib& app, CharacterNo character, int absent = -1);
int hen_narabi_idx_get(const GameLib& app, CharacterNo character, int absent = -1);
/// The party slot, among as many slots as the line-up has members.
SlotNo GetCharaIdx(const GameLib& app, CharacterNo character);

inline bool IsChrInParty(const GameLib& app, CharacterNo character) {
    return hen_tairetu_idx_get(app, character) >= 0;
}

/// Fills the line-up from the party slots and makes sure that somebody in it leads.
void hen_player_reset(GameLib& app);

/// Moves somebody to a cell of the battle grid: row x 6 + column.
void SetNarabiPos(GameLib& app, CharacterNo character, CellNo cell);
CellNo cell_of(const GameLib& app, CharacterNo character);
/// Who stands in a cell, or -1.
CharacterNo GetNarabiPosChr(const GameLib& app, CellNo cell);
/// Moves whoever is in the cell `from` to the cell `to`; whoever is there, or else in that column,
/// comes the other way.
void ChangeNarabiPos(GameLib& app, int to, int from);
/// Whether that move would leave nobody in front.
bool IsNarabiFowardChrNone(const GameLib& app, int from, int to);

/// The order in which scripts address the party: the character `top` comes first. 0 takes the first
/// of the line-up, 99 everybody by number.
void set_party_work(GameLib& app, int top);

// Nobody calls these yet; each says what it is for.

/// The party slot, now or in the copy that scripts keep.
SlotNo tairetu_idx_get(const GameLib& app, CharacterNo character, bool kept);
/// The place of a character in the party of a save slot as listed, or -1.
int sav_tairetu_idx_get(const GameLib& app, CharacterNo character, int save_no);
/// Somebody who is alone goes to the first party slot.
void tairetu_tandoku_chk(GameLib& app);

}  // namespace seirinki
