#pragma once

#include "data/table.h"

namespace seirinki {

/// A formation that a character masters after `battles` battles.
struct FormationGoal {
    int battles;
    int battles_shown;
    int formation;
};

namespace GDAT {

/// By formation 0-20 and position in the line-up: the battle row; 0 = front.
extern const Table<int> jinkei_narabi_tbl;
extern const List<int> jinkei_menu_narabi_tbl;
/// By character.
extern const Table<FormationGoal> jinkei_exp_tbl;
/// By formation: the condition for its second hint, as {0 = saved short or 1 = saved byte, element,
/// threshold}; -1 = no second hint.
extern const Table<int> jinkei_learning_str_index_chg_tbl;

}  // namespace GDAT

/// Returns the highest number of won battles that counts towards a character's formations. The
/// second formation becomes available late in the story, and arena battles only count towards the
/// first.
int formation_battle_cap(bool second_open, bool arena, bool knows_first);

/// Returns the number of counted battles after an escape. An escape never completes a formation,
/// because the last battle for it has to be won.
int formation_battles_after_escape(int battles, bool second_open, bool knows_first);

}  // namespace seirinki
