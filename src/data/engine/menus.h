#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki::SYSDAT {

// Tactics of the auto-battle.
/// Kinds of action that a tactic rates, in the order of the list.
extern const List<int> SakusenListNarabi;
extern const List<std::string_view> sakusen_name_tbl;
/// By fixed tactic and kind of action: its rating, from 0 (most likely) to 3 (never).
extern const Table<int> sakusen_type_tbl;

extern const List<int> SoundConvertTable;  ///< by sound name of a screen: number of the sound
/// By rank: the number of levels that each additional copy of a piece adds.
extern const List<int> gatya_wep_add_tbl;

/// Options without left and right arrows.
extern const List<int> nonDrawOptionDat;
/// Options that can't be changed from the title.
extern const List<int> nonTitleChageOption;

// Not used yet.
/// By stat: the icon for a raised stat; battles show letters instead.
extern const List<int> stat_up_list;
extern const List<int> stat_down_list;  ///< like `stat_up_list`, but for lowered stats
extern const List<int> gatyaEfeTime;    ///< frames for which a drawn prize is presented, by rank
/// Positions of the buttons in the premium shop. Currently its template defines them.
extern const List<Spot> layoutItemButtonKakinPointShop;
extern const List<Spot> layoutItemThanksDialog;  ///< the same for its thank-you dialog
extern const List<int> strLabelColTbl;           ///< colours of labels

}  // namespace seirinki::SYSDAT
