#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki::SYSDAT {

// Tactics of the auto-battle.
extern const List<int> SakusenListNarabi;  ///< kinds of action that a tactic rates, as listed
extern const List<std::string_view> sakusen_name_tbl;

// Options.

// Icons of a status panel: speed, attack, defence, mind, mental defence.

// By grade of a crafted piece.

// Where buttons and dialogs of the star stone shop stand.

}  // namespace seirinki::SYSDAT
