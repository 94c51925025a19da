#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki::SYSDAT {

// Tactics of the auto-battle.
extern const List<int> SakusenListNarabi;  ///< kinds of action that a tactic rates, as listed
extern const List<std::string_view> sakusen_name_tbl;
extern const Table<int> sakusen_type_tbl;  ///< by tactic and action: 0 most likely … 3 never

// Options.
extern const List<int> nonDrawOptionDat;     ///< without arrows left and right
extern const List<int> nonTitleChageOption;  ///< not to be changed from the title

extern const List<int> SoundConvertTable;  ///< by screen sound: number in the sound table

// Icons of a status panel: speed, attack, defence, mind, mental defence.
extern const List<int> stat_up_list;
extern const List<int> stat_down_list;

// By grade of a crafted piece.
extern const List<int> gatyaEfeTime;       ///< frames of its show
extern const List<int> gatya_wep_add_tbl;  ///< strength that each further one adds

// Where buttons and dialogs of the star stone shop stand.
extern const List<Spot> layoutItemButtonKakinPointShop;
extern const List<Spot> layoutItemThanksDialog;
extern const List<int> strLabelColTbl;

}  // namespace seirinki::SYSDAT
