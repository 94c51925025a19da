#pragma once

#include "data/table.h"

namespace seirinki {

/// A formation that a character masters after so many battles.
struct FormationGoal {
    int battles;
    int battles_shown;
    int formation;
};

namespace GDAT {

/// By formation 0-20 and place in the line-up: row, 0 the front.
extern const Table<int> jinkei_narabi_tbl;
extern const List<int> jinkei_menu_narabi_tbl;
/// By character.
extern const Table<FormationGoal> jinkei_exp_tbl;
/// By formation: {0 shorts or 1 bytes, element, threshold} of its second hint; -1 there is none.
extern const Table<int> jinkei_learning_str_index_chg_tbl;

}  // namespace GDAT

/// The most won battles that count towards a character's formations. The second formation opens
/// late in the story, and no arena battle leads past the first.
int formation_battle_cap(bool second_open, bool arena, bool knows_first);

/// What an escape leaves of them: the last step to a formation must be won.
int formation_battles_after_escape(int battles, bool second_open, bool knows_first);

}  // namespace seirinki
