#pragma once

#include "data/engine/position.h"
#include "data/table.h"

namespace seirinki::SYSDAT {

// Tactics of the auto-battle.
/// The kinds of action that a tactic rates, in the order in which the tactics screen lists them.
extern const List<int> SakusenListNarabi;
extern const List<std::string_view> sakusen_name_tbl;
/// By tactic and kind of action: how likely the action is, from 0 (most likely) to 3 (never). The
/// fifth tactic isn't included, because the player edits it.
extern const Table<int> sakusen_type_tbl;

extern const List<int> SoundConvertTable;  ///< by `ESound`: number of the sound
/// By rank of a prize from the crafting draw: how many levels each additional copy adds to a weapon
/// or armour.
extern const List<int> gatya_wep_add_tbl;

/// Options without left and right arrows.
extern const List<int> nonDrawOptionDat;
/// Options that can't be changed from the title.
extern const List<int> nonTitleChageOption;

// Not used yet: everything below.
/// By stat: the icon for a raised stat; battles show letters instead.
extern const List<int> stat_up_list;
extern const List<int> stat_down_list;  ///< like `stat_up_list`, but for lowered stats
extern const List<int> gatyaEfeTime;    ///< frames for which a drawn prize is presented, by rank
/// Positions of the buttons in the premium shop. Unused, because the template of the shop's screen
/// defines them.
extern const List<Position> layoutItemButtonKakinPointShop;
extern const List<Position> layoutItemThanksDialog;  ///< positions in the shop's thank-you dialog
extern const List<int> strLabelColTbl;               ///< colours of labels

}  // namespace seirinki::SYSDAT
