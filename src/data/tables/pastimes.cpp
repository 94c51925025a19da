/*
 * Fixed data for the roulette, the composting pot and the thaw room. The roulette's tables share
 * the prize numbers 0 to 7, and the chances in `rlt_item_tbl` add up to 100.
 */
#include "data/tables/pastimes.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> rlt_item_tbl{"rlt_item_tbl", {23, 3, 5, 19, 7, 17, 14, 12}};

constexpr List<ItemCount> rouletteItemTbl{"rouletteItemTbl", {
    {  3,  1},
    {380,  1},
    {382, 50},
    {  8,  1},
    { 22,  1},
    { 40,  1},
    { 55,  1},
    { 56,  1},
}};

// Prize 1, with a chance of 3 percent, has its name at index 2; blanks fill the odd positions.
constexpr List<std::string_view> roulette_odai_tbl{"roulette_odai_tbl", {
    "７等賞", " ", "特　賞", " ", "１等賞", " ", "６等賞", " ", "２等賞", " ", "５等賞", " ",
    "４等賞", " ", "３等賞", " ",
}};

constexpr List<int> rlt_panelTbl{"rlt_panelTbl", {7, 0, 1, 6, 2, 5, 4, 3}};

constexpr List<int> enazi_tubo_all_select_tbl{"enazi_tubo_all_select_tbl", {
    -1, 1, 10, -1, -1, -1, 1,
}};

constexpr List<int> tansakuItemTbl{"tansakuItemTbl", {0}};

// The weights are relative, not percentages: the first five alone add up to 1650.
constexpr List<ItemWeight> hyoukaisitu_item_tbl{"hyoukaisitu_item_tbl", {
    {0, 350}, {5, 250}, {18, 300}, {16, 300}, {1, 450},
    {6, 350}, {19, 250}, {20, 200}, {10, 200}, {2, 150},  // one more with each chapter
    {7, 150}, {11, 80}, {21, 40}, {381, 30},
    {369, 200}, {279, 150}, {280, 150},  // what ジョー polishes, and his powder
}};

// The pairs run around a 3 x 3 grid and leave out its centre (1, 1).
constexpr List<int> rlt_panel_pos_tbl{"rlt_panel_pos_tbl", {
    0, 1, 0, 0, 1, 0, 2, 0, 2, 1, 2, 2, 1, 2, 0, 2,
}};

constexpr List<std::string_view> tansaku_item_kouka_tbl{"tansaku_item_kouka_tbl", {
    "【１歩でエンカウント】", "【エンカウント率ダウン】", "", "", "",
}};

// clang-format on

}  // namespace seirinki::GDAT
