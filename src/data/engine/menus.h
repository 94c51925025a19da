#pragma once

#include "data/table.h"

namespace seirinki::SYSDAT {

// Tactics of the auto-battle.
extern const List<int> SakusenListNarabi;  ///< kinds of action that a tactic rates, as listed
extern const List<std::string_view> sakusen_name_tbl;
/// By fixed tactic and kind of action: 0 most likely to 3 never.
extern const Table<int> sakusen_type_tbl;

extern const List<int> SoundConvertTable;  ///< by sound of a screen: its number
extern const List<int> gatya_wep_add_tbl;  ///< by rank: levels that each further piece adds

}  // namespace seirinki::SYSDAT
