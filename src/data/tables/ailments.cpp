/*
 * Translates ailment numbers 0-4 and stat numbers 0-4 into status bits, resistance bits, turn
 * counters, icons and curing items. The lists for one numbering are parallel, so a new ailment or
 * stat needs an entry at the same index in each of them.
 */
#include "data/tables/ailments.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> stat_darw_list{"stat_darw_list", {0x800, 0x200000, 0x80000, 0x1000, 0x4000}};

constexpr List<int> stat_taisei_darw_list{"stat_taisei_darw_list", {0x1000, 0, 0x8000, 0x2000, 0x80000}};

// Status, resistance and trait bits are numbered separately: 0x8000 is poison here, but darkness
// in `stat_taisei_darw_list`.
constexpr List<int> mon_taisei_set{"mon_taisei_set", {0x8000, 0, 0x800, 0x10000, 0x20000}};

// Poison and severe poison share counter 0.
constexpr List<int> sta_ijyou_tim_flg_tbl{"sta_ijyou_tim_flg_tbl", {0, 0, 1, 5, 4}};

constexpr List<int> stat_darw_icon_tbl{"stat_darw_icon_tbl", {491, 502, 521, 503, 493}};

constexpr List<int> stat_darw_ticon_tbl{"stat_darw_ticon_tbl", {491, 502, 521, 503, 493}};

constexpr List<std::string_view> stat_taisei_str_list{"stat_taisei_str_list", {
    "毒･猛毒", "毒･猛毒", "暗闇", "麻痺", "睡眠",
}};

// Item 19 is in every row, but last, so that the item for the single ailment is preferred.
constexpr Table<int> heal_item_tbl{"heal_item_tbl", {
    {18, 19},
    {18, 19},
    {16, 19},
    {17, 19},
    {15, 19},
}};

// The bits of `stat_taisei_darw_list` without its 0, which would be a resistance to nothing.
constexpr List<int> all_taisei_list{"all_taisei_list", {0x1000, 0x8000, 0x2000, 0x80000}};

constexpr List<int> stat_chk_jyunban{"stat_chk_jyunban", {3, 4, 2, 0, 1}};

constexpr List<int> stat_get_tbl{"stat_get_tbl", {6, 2, 3, 4, 5}};

constexpr List<int> stat_up_flg_list{"stat_up_flg_list", {0x1, 0x2, 0x4, 0x8, 0x10}};

// Each bit is the raised stat's bit shifted left by five: ATK is 0x2 raised and 0x40 lowered.
constexpr List<int> stat_down_flg_list{"stat_down_flg_list", {0x20, 0x40, 0x80, 0x100, 0x200}};

constexpr List<int> stat_moji_icon_list{"stat_moji_icon_list", {279, 276, 277, 278, 296}};

constexpr List<int> btl_stat_updown_icon{"btl_stat_updown_icon", {279, 276, 277, 278, 296}};

// Subtract 11 from the effect: effect 14 is at index 3 and gives 4, sleep.
constexpr List<int> stat_chk_tbl_idx{"stat_chk_tbl_idx", {0, 3, 0, 4, 0, 0, 0, 0, 2}};

constexpr List<int> sta_dowm_tim_flg_tbl{"sta_dowm_tim_flg_tbl", {12, 10, 11, 13, 49}};

// clang-format on

}  // namespace seirinki::GDAT
