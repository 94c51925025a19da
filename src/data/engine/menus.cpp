/*
 * Holds the settings behind several menus: tactics, sounds, options, the crafting draw, stat icons
 * and the shop.
 */
#include "data/engine/menus.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<int> SakusenListNarabi{"SakusenListNarabi", {0, 3, 4, 5}};

// The columns are kinds of action 0 to 5. Kinds 1 and 2 are rated here too, although
// `SakusenListNarabi` leaves them out of the screen. For example, tactic 1 never uses kind 2, as
// its rating is 3.
constexpr Table<int> sakusen_type_tbl{"sakusen_type_tbl", {
    {1, 1, 1, 1, 1, 3}, {1, 0, 3, 0, 3, 3}, {3, 3, 0, 3, 0, 0}, {0, 2, 3, 2, 3, 3},
}};

constexpr List<int> SoundConvertTable{"SoundConvertTable", {27, 27, 26, 35, 15}};

// Three additional copies of a rank 4 weapon add 3 * 30 = 90 levels; rank 0 adds none.
constexpr List<int> gatya_wep_add_tbl{"gatya_wep_add_tbl", {0, 10, 10, 15, 30}};

constexpr List<int> nonDrawOptionDat{"nonDrawOptionDat", {1, 2, 0, 5}};

constexpr List<int> nonTitleChageOption{"nonTitleChageOption", {11}};

constexpr List<int> stat_up_list{"stat_up_list", {3, 0, 1, 2, 4}};

// Each icon is the one in `stat_up_list` plus 5, in the same order of stats.
constexpr List<int> stat_down_list{"stat_down_list", {8, 5, 6, 7, 9}};

constexpr List<int> gatyaEfeTime{"gatyaEfeTime", {300, 400, 400, 600, 600}};

constexpr List<Position> layoutItemButtonKakinPointShop{"layoutItemButtonKakinPointShop", {
    {28, 586}, {40, 494},
}};

constexpr List<Position> layoutItemThanksDialog{"layoutItemThanksDialog", {{568, 320}}};

constexpr List<int> strLabelColTbl{"strLabelColTbl", {0xFFFF00, 0x7E7EFF}};

// clang-format on

}  // namespace seirinki::SYSDAT
