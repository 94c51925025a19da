#pragma once

#include "data/table.h"

namespace seirinki {

/// A formation that a character learns by winning `battles` battles. Hints use the number
/// `battles_shown`.
struct FormationGoal {
    int battles;
    int battles_shown;
    int formation;
};

namespace GDAT {

/// By formation 0-20 and column of the battle grid: the row in which the character stands;
/// 0 = front.
extern const Table<int> jinkei_narabi_tbl;
extern const List<int> jinkei_menu_narabi_tbl;
/// The formations that each character can learn, indexed by character.
extern const Table<FormationGoal> jinkei_exp_tbl;
/// By formation: the condition for its second hint, as {0 = saved short or 1 = saved byte, its
/// index, threshold}; -1 = no second hint.
extern const Table<int> jinkei_learning_str_index_chg_tbl;

}  // namespace GDAT

/// Returns how far the counter of won battles for a character's formations can rise: to 20, which
/// teaches the first formation, or to 50, which teaches the second. The second formation becomes
/// available late in the story. In the arena, the limit is 20 until the character knows the first
/// formation.
int formation_battle_cap(bool second_formation_unlocked, bool in_arena, bool knows_first_formation);

/// Returns the counter of won battles for a character's formations after an escape. It stays below
/// 20 until the character knows the first formation, because the last battle for it has to be won.
int formation_battles_after_escape(int battles, bool second_formation_unlocked,
                                   bool knows_first_formation);

}  // namespace seirinki
