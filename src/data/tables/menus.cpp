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

constexpr List<HelpImages> help_img_tbl{"help_img_tbl", {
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
    {0,   1,  10},  // 0 daily quests
    {0,   4, 130},  // 1 large and fast enemies, more kinds of chest enemies
    {0,   2, 135},  // 2 big bonuses on found weapons and armour
    {0,   1,  10},  // 3
    {0,   1,  10},  // 4
    {0,   2,  60},  // 5 new goods in shops (bit 4 of `item_shop_tbl`)
    {0,   4,  70},  // 6 new goods in shops (bit 8 of `item_shop_tbl`)
    {0,   5,  20},  // 7 new goods in shops (bit 16 of `item_shop_tbl`)
    {0,   5,  70},  // 8 new goods in shops (bit 32 of `item_shop_tbl`)
    {0,   6,  40},  // 9 new goods in shops (bit 64 of `item_shop_tbl`)
    {0,   6,  90},  // 10 new goods in shops (bit 128 of `item_shop_tbl`)
    {0,   7,  30},  // 11 new goods in shops (bit 256 of `item_shop_tbl`)
    {0,   7,  60},  // 12 new goods in shops (bit 512 of `item_shop_tbl`)
    {0,   8,  20},  // 13 new goods in shops (bit 1024 of `item_shop_tbl`)
    {0,   9,  10},  // 14 new goods in shops (bit 2048 of `item_shop_tbl`)
    {0,  10,  80},  // 15 new goods in shops (bit 4096 of `item_shop_tbl`)
    {0,   2, 150},  // 16
    {0,   2, 135},  // 17
    {0,   2, 135},  // 18
    {0,   1,  50},  // 19 dash shoes
    {0,   1,  40},  // 20 repelling shoes
    {0,   1,  40},  // 21 luring shoes
    {0,   8,  40},  // 22 other monsters at a shrine
    {0,   4,  10},  // 23 the pot that turns items into energy elements
    {0, 195,  10},  // 24
    {0,   1,  40},  // 25
    {0,   1,  75},  // 26
    {0,   1,  90},  // 27
    {0,   6,  10},  // 28 warp to the western laboratory
    {0,  11,  60},  // 29 warp to the castle town
}};

constexpr List<int> msgDrw{"msgDrw", {0x0608, 0x0430}};

constexpr List<Point2> titlePosData{"titlePosData", {
    {644,  26},
    {416, -32},
    {324, 178},
    {176, 306},
    { 12, 320},
    {728,  99},
    {718,  18},
}};

constexpr List<int> rainbow_col_tbl{"rainbow_col_tbl", {
    0xFF8000, 0xFFA500, 0xFFFF00, 0x00FFA5, 0x00FF80, 0x8080FF, 0xA580FF,
}};

constexpr List<int> hex_ptn_col_tbl{"hex_ptn_col_tbl", {0xFFFFFF, 0x800080, 0x00FF00, 0xFFFF00}};

constexpr List<int> menu_lock_chk_tbl{"menu_lock_chk_tbl", {
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
}};

constexpr List<int> softButtonPosTbl{"softButtonPosTbl", {68, 2, 70, 52}};

constexpr List<int> bup10PosData{"bup10PosData", {1116, 514}};

constexpr List<int> draw_data_tbl{"draw_data_tbl", {4, 5, 7, 8}};

constexpr List<int> logo_cnt_tim{"logo_cnt_tim", {45}};

constexpr Table<int> help_ptn_tbl{"help_ptn_tbl", {
    {1734, 110, 0}, {1735, 110, 0}, {1736, 110, 0}, {1737, 110, 0}, {1738, 110, 0},
    {1739, 110, 0}, {1740, 110, 0}, {1741, 110, 0}, {1742, 110, 0}, {1743, 110, 0},
    {1744, 110, 0}, {1745, 110, 0}, {1746, 110, 0}, {1747, 110, 0}, {1748, 110, 0},
    {1749, 110, 0}, {1750, 110, 0}, {1751, 110, 0}, {1752, 110, 0}, {1753, 110, 0},
    {1754, 110, 0}, {1755, 110, 0}, {1756, 110, 0}, {1757, 110, 0}, {1758, 110, 0},
    {1759, 110, 0}, {1760, 110, 0}, {1761, 110, 0}, {1762, 110, 0}, {1763, 110, 0},
    {1764, 110, 0}, {1765, 110, 0}, {1766, 110, 0}, {1767, 110, 0}, {1768, 110, 0},
    {1769, 110, 0}, {1770, 110, 0}, {1771, 110, 0}, {1772, 110, 0}, {1773, 110, 0},
    {1774, 110, 0}, {1775, 110, 0}, {1776, 110, 0}, {1777, 110, 0}, {1778, 110, 0},
    {1779, 110, 0}, {1780, 110, 0}, {1781, 110, 0}, {1782, 110, 0}, {1783, 110, 0},
    {1784, 110, 0}, {1785, 110, 0}, {1786, 110, 0}, {1787, 110, 0}, {1788, 110, 0},
    {1789, 110, 0}, {1790, 110, 0}, {1791, 110, 0}, {1792, 110, 0}, {1793, 110, 0},
    {1794, 110, 0}, {1795, 110, 0}, {1796, 110, 0}, {1797, 110, 0}, {1798, 110, 0},
    {1799, 110, 0}, {1800, 110, 0}, {1801, 110, 0},
}};

constexpr Table<int> get_res_mode_tbl{"get_res_mode_tbl", {{1, 2, 3, 7, 9, 4}, {11, 8, 4}}};

constexpr List<int> logo_pha_chg{"logo_pha_chg", {5}};

constexpr List<Point2> titleLogoPosData{"titleLogoPosData", {{1060, 550}, {950, 550}}};

// clang-format on

}  // namespace seirinki::GDAT
