#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki::SYSDAT {

// Tactics of the auto-battle.
extern const List<int> SakusenListNarabi;  ///< kinds of action that a tactic rates, as listed
extern const List<std::string_view> sakusen_name_tbl;
/// By fixed tactic and kind of action: 0 most likely to 3 never.
extern const Table<int> sakusen_type_tbl;

extern const List<int> SoundConvertTable;  ///< by sound of a screen: its number
extern const List<int> gatya_wep_add_tbl;  ///< by rank: levels that each further piece adds

/// Options without arrows left and right.
extern const List<int> nonDrawOptionDat;
/// Options that can't be changed from the title.
extern const List<int> nonTitleChageOption;

// Nobody asks for these yet; each says what it is for.
/// By stat: its sign when raised; the battle's signs are letters.
extern const List<int> stat_up_list;
extern const List<int> stat_down_list;  ///< and when lowered
extern const List<int> gatyaEfeTime;    ///< frames of a drawn prize's show, by rank
/// Places of the shop's buttons; its template has them.
extern const List<Spot> layoutItemButtonKakinPointShop;
extern const List<Spot> layoutItemThanksDialog;  ///< and of its thanks
extern const List<int> strLabelColTbl;           ///< colours of labels

}  // namespace seirinki::SYSDAT
