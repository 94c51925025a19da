/*
 * Holds fixed settings for the composting pot, the exploration items and the roulette's panels.
 */
#include "data/tables/activities.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> enazi_tubo_all_select_tbl{"enazi_tubo_all_select_tbl", {
    -1, 1, 10, -1, -1, -1, 1,
}};

constexpr List<int> tansakuItemTbl{"tansakuItemTbl", {0}};

// Flat pairs: panel n is at 2 x n and 2 x n + 1, so panel 3 has column 2, row 0.
constexpr List<int> rlt_panel_pos_tbl{"rlt_panel_pos_tbl", {
    0, 1, 0, 0, 1, 0, 2, 0, 2, 1, 2, 2, 1, 2, 0, 2,
}};

constexpr List<std::string_view> tansaku_item_kouka_tbl{"tansaku_item_kouka_tbl", {
    "【１歩でエンカウント】", "【エンカウント率ダウン】", "", "", "",
}};

// clang-format on

}  // namespace seirinki::GDAT
