#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Ground that does something to whoever stands on it.

/// Patterns of the base layer at a place in dots: one, or the four quarters that a cell is put
/// together from. -1 where there is none.
Array<int, 4> ground_patterns(const GameLib& app, int x, int y);

/// Floors that hurt take a fifth of everybody's HP, once for each cell. Once a field frame.
void DamageYukaCtrl(GameLib& app);
/// Takes a share of their highest HP from a character, or with -1 from the party; nobody falls.
/// How many were hurt.
int party_dmg(GameLib& app, int character, int percent);

// Belts carry two characters at the most: the player, and one whom a script names.
void mov_yuka_chk_init(GameLib& app);
/// Has somebody carried from now on; false when two are already.
bool mov_yuka_ctrl_chr_set(GameLib& app, int num);
void mov_yuka_ctrl_chr_clr(GameLib& app, int num);
/// Whether a belt moves somebody.
bool mov_yuka_chk(const GameLib& app, int num);
/// Carries them on. Once a field frame.
void jidou_yuka_mov_chk(GameLib& app);

}  // namespace seirinki
