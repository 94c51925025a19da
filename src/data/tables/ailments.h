#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// Ailments with an icon: 0 poison, 1 severe poison, 2 darkness, 3 paralysis, 4 sleep.
extern const List<int> stat_darw_list;         ///< status bit
extern const List<int> stat_taisei_darw_list;  ///< resistance bit, 0 none
extern const List<int> mon_taisei_set;         ///< trait bit of a monster that resists it
extern const List<int> sta_ijyou_tim_flg_tbl;  ///< counter of its turns
extern const List<int> stat_darw_icon_tbl;
extern const List<int> stat_darw_ticon_tbl;  ///< icon of the resistance
extern const List<std::string_view> stat_taisei_str_list;
extern const Table<int> heal_item_tbl;    ///< items that cure it, best first
extern const List<int> all_taisei_list;   ///< resistances drawn at random
extern const List<int> stat_chk_jyunban;  ///< order in which auto-battle cures

// Stat changes: 0 AGL, 1 ATK, 2 DEF, 3 MND, 4 MDEF.
extern const List<int> stat_get_tbl;        ///< stat number
extern const List<int> stat_up_flg_list;    ///< status bit of the raise
extern const List<int> stat_down_flg_list;  ///< status bit of the lowering
extern const List<int> stat_moji_icon_list;
extern const List<int> btl_stat_updown_icon;

// Nobody asks for these yet; each says what it is for.
/// By effect 11 to 19: the ailment that such a skill cures or brings.
extern const List<int> stat_chk_tbl_idx;
/// Counters of lowered stats, in the order of their letters.
extern const List<int> sta_dowm_tim_flg_tbl;

}  // namespace seirinki::GDAT
