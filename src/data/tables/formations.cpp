#include "data/tables/formations.h"

#include <algorithm>

namespace seirinki::GDAT {

// clang-format off

constexpr Table<int> jinkei_narabi_tbl{"jinkei_narabi_tbl", {
    {0, 1, 0, 1, 0, 1},  // 0
    {0, 0, 0, 0, 0, 0},  // 1
    {0, 1, 2, 2, 1, 0},  // 2
    {0, 1, 0, 0, 1, 0},  // 3
    {1, 0, 0, 0, 0, 1},  // 4
    {0, 0, 1, 1, 2, 2},  // 5
    {2, 1, 0, 0, 1, 2},  // 6
    {0, 1, 2, 0, 1, 2},  // 7
    {2, 2, 0, 0, 2, 2},  // 8
    {0, 2, 0, 2, 0, 2},  // 9
    {0, 0, 2, 0, 0, 0},  // 10
    {2, 2, 0, 2, 2, 2},  // 11
    {0, 2, 2, 2, 2, 0},  // 12
    {0, 1, 1, 1, 1, 1},  // 13
    {0, 2, 1, 1, 2, 0},  // 14
    {0, 1, 1, 1, 1, 2},  // 15
    {0, 0, 0, 0, 0, 2},  // 16
    {2, 0, 0, 0, 0, 0},  // 17
    {0, 1, 0, 1, 0, 2},  // 18
    {1, 0, 2, 1, 0, 2},  // 19
    {2, 0, 1, 2, 0, 1},  // 20
}};

constexpr List<int> jinkei_menu_narabi_tbl{"jinkei_menu_narabi_tbl", {
    0, 1, 2, 3, 11, 4, 5, 6, 8, 10, 14, 12, 13, 7, 9, 15, 19, 20, 18, 17, 16,
}};

constexpr Table<FormationGoal> jinkei_exp_tbl{"jinkei_exp_tbl", {
    {{20, 20, 11}, {50, 50, 4}},
    {{20, 20, 5}, {50, 50, 6}},
    {{20, 20, 8}, {50, 50, 10}},
    {{20, 20, 14}, {50, 50, 12}},
    {{20, 20, 13}, {50, 50, 7}},
    {{20, 20, 9}, {50, 50, 15}},
}};

constexpr Table<int> jinkei_learning_str_index_chg_tbl{"jinkei_learning_str_index_chg_tbl", {
    {-1},  // 0
    {-1},  // 1
    {-1},  // 2
    {-1},  // 3
    {0, 7, 40},  // 4
    {-1},  // 5
    {0, 7, 40},  // 6
    {0, 7, 40},  // 7
    {-1},  // 8
    {-1},  // 9
    {0, 7, 40},  // 10
    {-1},  // 11
    {0, 7, 40},  // 12
    {-1},  // 13
    {-1},  // 14
    {0, 7, 40},  // 15
    {0, 205, 1},  // 16
    {0, 205, 1},  // 17
    {0, 205, 1},  // 18
    {0, 10, 70},  // 19
    {0, 10, 70},  // 20
}};

// clang-format on

}  // namespace seirinki::GDAT

namespace seirinki {

int formation_battle_cap(int story, bool arena, bool knows_first) {
    if (arena && !knows_first) return 20;
    return story < 40 ? 20 : 50;
}

int formation_battles_after_escape(int battles, int story, bool knows_first) {
    if (!knows_first) return std::min(battles, 19);
    return std::min(battles, formation_battle_cap(story, false, true));
}

}  // namespace seirinki
