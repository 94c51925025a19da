#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

// Ailments with an icon: 0 = poison, 1 = severe poison, 2 = darkness, 3 = paralysis, 4 = sleep.
extern const List<int> stat_darw_list;         ///< status bit
extern const List<int> stat_taisei_darw_list;  ///< resistance bit, 0 = none
extern const List<int> mon_taisei_set;         ///< trait bit of monsters that resist the ailment
extern const List<int> sta_ijyou_tim_flg_tbl;  ///< index of the counter of its remaining turns
extern const List<int> stat_darw_icon_tbl;
extern const List<int> stat_darw_ticon_tbl;  ///< icon of the resistance
extern const List<std::string_view> stat_taisei_str_list;
extern const Table<int> heal_item_tbl;    ///< items that cure the ailment, best first
extern const List<int> all_taisei_list;   ///< resistances from which one is chosen at random
extern const List<int> stat_chk_jyunban;  ///< order in which auto-battle cures

// Stat changes: 0 = AGL, 1 = ATK, 2 = DEF, 3 = MND, 4 = MDEF.
extern const List<int> stat_get_tbl;        ///< stat number
extern const List<int> stat_up_flg_list;    ///< status bit of the raised stat
extern const List<int> stat_down_flg_list;  ///< status bit of the lowered stat
extern const List<int> stat_moji_icon_list;
extern const List<int> btl_stat_updown_icon;

// Not used yet: everything below.
/// By effect 11 to 19: the ailment that a skill with this effect cures or causes.
extern const List<int> stat_chk_tbl_idx;
/// Counters of lowered stats, in the order in which their letters are shown.
extern const List<int> sta_dowm_tim_flg_tbl;

}  // namespace seirinki::GDAT
