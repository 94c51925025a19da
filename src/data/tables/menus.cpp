#include "data/tables/menus.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<ChoiceButtons> sel_btn_pos_tbl{"sel_btn_pos_tbl", {
    {468, 200, 220},
    {358, 200, 220},
    {248, 200, 220},
    {138, 200, 220},
    {118, 180, 180},
    {490, 156, 216},
    {382, 156, 216},
    {274, 156, 216},
    {166, 156, 216},
    {118, 156, 186},
    {491, 130, 160},
    {411, 130, 160},
    {331, 130, 160},
}};

constexpr List<MenuButton> menu_item_tbl{"menu_item_tbl", {
    {-1, -1,  2},  // 0
    {-1, -1, -1},  // 1
    {53, 53, -1},  // 2
    {-1, -1, -1},  // 3
    {-1, -1, -1},  // 4
    {-1, -1, -1},  // 5
    {86, 86, 12},  // 6
    {-1, -1, -1},  // 7
    {-1, -1, -1},  // 8
    { 1,  1,  7},  // 9
    { 0,  0,  8},  // 10
}};

constexpr List<HelpPictures> help_img_tbl{"help_img_tbl", {
    {40, -1},
    {40, -1},
    {41, -1},
    {41, 42},
    {41, -1},
    {40, -1},
    {43, -1},
    {42, -1},
    {42, -1},
    {42, 43},
    {42, -1},
    {42, -1},
}};

constexpr List<int> tut_col_tbl{"tut_col_tbl", {0xFFBA00, 0x00A345, 0xFF7CFF, 0x00B0FF, 0x4BECFF, 0x00FF00}};

constexpr List<PlayRecord> jyouhouHensuuTbl{"jyouhouHensuuTbl", {
    {1258, 1, 0},  // steps walked
    {1260, 1, 0},  // enemies defeated
    {1246, 1, 0},  // special-skill uses
    {1262, 1, 0},  // energy-skill uses
    {1213, 0, 0},  // longest hit chain
    {1181, 0, 0},  // longest overkill chain
    {1264, 3, 0},  // largest damage dealt in one action
    {1182, 3, 0},  // largest damage taken in one action
    {1267, 0, 0},  // treasure boxes opened
}};

constexpr List<StoryCheck> storyHensuChkTbl{"storyHensuChkTbl", {
    {0,   1,  10},  // 0 daily status
    {0,   4, 130},  // 1 enemy set-up, treasure boxes in battle
    {0,   2, 135},  // 2 big hits of customisation
    {0,   1,  10},  // 3
    {0,   1,  10},  // 4 boarding the airship
    {0,   2,  60},  // 5 shop rank 4
    {0,   4,  70},  // 6 shop rank 8
    {0,   5,  20},  // 7 shop rank 16
    {0,   5,  70},  // 8 shop rank 32
    {0,   6,  40},  // 9 shop rank 64
    {0,   6,  90},  // 10 shop rank 128
    {0,   7,  30},  // 11 shop rank 256
    {0,   7,  60},  // 12 shop rank 512
    {0,   8,  20},  // 13 shop rank 1024
    {0,   9,  10},  // 14 shop rank 2048
    {0,  10,  80},  // 15 shop rank 4096
    {0,   2, 150},  // 16
    {0,   2, 135},  // 17
    {0,   2, 135},  // 18
    {0,   1,  50},  // 19 dash shoes
    {0,   1,  40},  // 20 repelling shoes
    {0,   1,  40},  // 21 luring shoes
    {0,   8,  40},  // 22 choice of enemy groups
    {0,   4,  10},  // 23 menu tab 1, character 1's own command
    {0, 195,  10},  // 24 character 2's own command
    {0,   1,  40},  // 25
    {0,   1,  75},  // 26
    {0,   1,  90},  // 27
    {0,   6,  10},  // 28 warp to map 12
    {0,  11,  60},  // 29 warp to map 10
}};

constexpr List<int> msgDrw{"msgDrw", {0x0608, 0x0430}};

constexpr List<Place2> titlePosData{"titlePosData", {
    {644,  26},
    {416, -32},
    {324, 178},
    {176, 306},
    { 12, 320},
    {728,  99},
    {718,  18},
}};

// clang-format on

}  // namespace seirinki::GDAT
