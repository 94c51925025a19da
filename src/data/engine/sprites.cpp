/*
 * Maps small indices, such as digits, element numbers or icon indices, to the pattern numbers of
 * sprites. The header declares each list `extern`, which gives these `constexpr` definitions
 * external linkage, so the include has to stay. An index outside a list is logged and returns the
 * fallback 0, which is a pattern number and not the blank -1.
 */
#include "data/engine/sprites.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<int> menu_num{"menu_num", {
    639, 640, 641, 642, 643, 644, 645, 646, 647, 648, -1, 651, 652, 650, -1, -1, 649, -1, 656, 657,
    -1, -1,
}};

// Ends after the two signs at 11 and 12, so index 13, which gives 650 in `menu_num`, is out of
// range here.
constexpr List<int> menu_num_red{"menu_num_red", {
    639, 640, 641, 642, 643, 644, 645, 646, 647, 648, -1, 651, 652,
}};

constexpr List<int> menu_num_blue{"menu_num_blue", {
    639, 640, 641, 642, 643, 644, 645, 646, 647, 648, -1, 651, 652,
}};

// The signs are in the opposite order to `menu_num`, where 651 comes before 652.
constexpr List<int> menu_sign{"menu_sign", {652, 651}};

constexpr List<int> btl_number_tbl{"btl_number_tbl", {314, 315, 316, 317, 318, 319, 320, 321, 322, 323, -1}};

constexpr List<int> btl_tdamage_number_tbl{"btl_tdamage_number_tbl", {
    776, 777, 778, 779, 780, 781, 782, 783, 784, 785, -1,
}};

constexpr List<int> menu_status_mj{"menu_status_mj", {
    709, 710, 718, 711, 712, 713, 715, 716, 717, 921, 922,
}};

constexpr List<int> face_icon_tbl{"face_icon_tbl", {188, 189, 190, 191, 192}};

// The battle panel's face of character c is at 6 + c: character 2 has 759 here and 802 at index 8.
constexpr List<int> tab_face_icon{"tab_face_icon", {
    757, 758, 759, 760, 761, 799, 800, 801, 802, 803, 804, 805,
}};

constexpr Table<int> sub_menu_icon{"sub_menu_icon", {
    {31, 720, 26, 748, 15, 733}, {31, 720, 26, 748, 15, 733}, {31, 720, 26, 748, 15, 733},
    {31, 720, 26, 748, 15, 733}, {31, 720, 26, 748, 15, 733}, {31, 720, 26, 748, 15, 733},
}};

constexpr List<int> item_icon{"item_icon", {
    0, 94, 49, 50, 17, 18, 19, 16, 195, 196, 3, 4, 6, 5, 200, 201, 202, 199, 197, 198, 9, 10, 11,
    13, 14, 7, 8,
}};

constexpr List<int> menu_item_use_tab{"menu_item_use_tab", {0, 1, 31, 31}};

constexpr List<int> skill_cockpit_icon{"skill_cockpit_icon", {20, 21, 22, 23}};

constexpr List<int> quest_icon_tbl{"quest_icon_tbl", {40, 41}};

constexpr List<int> zukan_zoku_icon{"zukan_zoku_icon", {24, 20, 21, 22, 23, 78, 79, 248}};

constexpr List<int> item_rarity{"item_rarity", {986, 990, 989, 988, 987}};

constexpr List<int> kakin_top_icon{"kakin_top_icon", {991, 992, 994, 993, 997, 996}};

// The steps between the starts vary (23, then 22 and 20), so a start can't be calculated from the
// character number.
constexpr List<int> chr_wep_start_no{"chr_wep_start_no", {66, 89, 112, 135, 157, 177}};

// clang-format on

}  // namespace seirinki::SYSDAT
