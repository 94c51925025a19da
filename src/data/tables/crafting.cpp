/*
 * Holds the numbers behind random equipment and the crafting draw. The rarity of a find decides
 * how many levels it can gain and how likely a big bonus is, while the kind of a slot decides its
 * range of values and its rank. Kinds of slots count from 1 and the tables from 0, so a lookup by
 * kind subtracts 1.
 */
#include "data/tables/crafting.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> lv_hiritu_tbl{"lv_hiritu_tbl", {10, 7, 4, 4}};

// If the highest possible level is 40, `lv_hiritu_tbl` gives 4, 5, 10 and 10 by rarity in whole
// numbers, beside these minimums of 0, 5, 10 and 10.
constexpr List<int> lv_hoshou_tbl{"lv_hoshou_tbl", {0, 5, 10, 10}};

// A smaller number is a better chance: 1 in 100 at rarity 0, but 1 in 10 at rarity 2 and 3.
constexpr List<int> ooatari_rnd_tbl{"ooatari_rnd_tbl", {100, 30, 10, 10}};

constexpr List<ValueRange> slot_param_min_max_tbl{"slot_param_min_max_tbl", {
    {50, 9999},  // 1
    {50, 9999},  // 2
    {50, 9999},  // 3
    { 5,  100},  // 4
    { 5,  100},  // 5
    { 5,  100},  // 6
    { 5,  100},  // 7
    { 5,  999},  // 8
    { 5,  999},  // 9
    { 5,  999},  // 10
    { 5,  999},  // 11
    { 5,  999},  // 12
    {50, 9999},  // 13
    {25,  999},  // 14
    {50, 9999},  // 15
    {25,  999},  // 16
}};

constexpr List<int> slot_rank_tbl{"slot_rank_tbl", {
    1, 1, 1, 2, 2, 4, 4, 4, 4, 4, 4, 4, 3, 3, 5, 5,
}};

// Index 3 serves both uses, so changing its 8 recolours pieces with three filled slots as well as
// single slots at their highest value.
constexpr List<int> col_idx_tbl{"col_idx_tbl", {0, 9, 3, 8}};

// Position and weapon number differ in the middle: position 13 holds 15, because 15 and 16 have
// less attack than 13 and 14.
constexpr List<int> wep_atk_upper_idx{"wep_atk_upper_idx", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 15, 16, 13, 14, 17, 18, 19, 20, 21, 22, 23,
}};

constexpr List<int> amr_def_upper_idx{"amr_def_upper_idx", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 29, 30, 22, 31,
    23, 24, 25, 26, 27, 28, 29, 30, 31,
}};

constexpr List<int> gatya_price_tbl{"gatya_price_tbl", {100, 100, 100, 100}};

constexpr List<int> gatya_10_price_tbl{"gatya_10_price_tbl", {10, 1000, 1000}};

constexpr Table<int> gatya_category_tbl{"gatya_category_tbl", {{0, -1, -1}, {0, -1, -1}}};

constexpr Table<int> gatya_non_weapon_item_list{"gatya_non_weapon_item_list", {{}, {}}};

constexpr List<int> gatya_start_effect{"gatya_start_effect", {243, 244}};

// Ten prizes leave the centre free and spread out in pairs, 80 apart, from 40 and -40 to 360 and
// -360.
constexpr List<int> gatya_offset_X_10{"gatya_offset_X_10", {
    40, -40, 120, -120, 200, -200, 280, -280, 360, -360,
}};

constexpr List<int> gatya_offset_Y_10{"gatya_offset_Y_10", {0, 0, 0, 0, 0, 0, 0, 0, 0, 0}};

// With eleven, the first prize takes the centre, and steps of 60 keep the row within 300 on each
// side.
constexpr List<int> gatya_offset_X_11{"gatya_offset_X_11", {
    0, 60, -60, 120, -120, 180, -180, 240, -240, 300, -300,
}};

constexpr List<int> gatya_offset_Y_11{"gatya_offset_Y_11", {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}};

// Unity adds "(Clone)" to the name of an object that is instantiated from a prefab, so a search by
// name needs the suffix.
constexpr List<std::string_view> gatya_efe_names{"gatya_efe_names", {
    "ef406(Clone)", "ef407(Clone)", "ef408(Clone)", "ef409(Clone)", "ef410(Clone)", "ef417(Clone)",
    "ef418(Clone)", "ef419(Clone)", "ef420(Clone)", "ef421(Clone)", "ef422(Clone)", "ef423(Clone)",
    "ef426(Clone)", "ef427(Clone)", "ef428(Clone)", "ef429(Clone)", "ef430(Clone)", "ef245(Clone)",
    "ef246(Clone)", "ef247(Clone)", "ef248(Clone)", "ef249(Clone)",
}};

constexpr List<int> helm_def_upper_idx{"helm_def_upper_idx", {
    0, 1, 2, 7, 3, 4, 5, 6, 8, 16, 17, 19, 18, 9, 10, 11, 12, 13, 14, 15,
}};

constexpr List<int> kouka_hoshou_tbl{"kouka_hoshou_tbl", {0, 3, 6, 6}};

constexpr List<int> slot_hoshou_tbl{"slot_hoshou_tbl", {0, 1, 2, 3}};

constexpr List<int> slot_rnd_tbl{"slot_rnd_tbl", {40, 80, 100}};

// The chance falls as the rank in `slot_rank_tbl` rises: 50, 40, 30, 15 and 5 for ranks 1 to 5.
constexpr List<int> slot_param_mode_rnd_tbl_amr{"slot_param_mode_rnd_tbl_amr", {
    50, 50, 50, 40, 40, 15, 15, 15, 15, 15, 15, 15, 30, 30, 5, 5,
}};

constexpr List<int> slot_type_tbl_amr{"slot_type_tbl_amr", {
    1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16,
}};

constexpr List<int> rank_slot_price_tbl{"rank_slot_price_tbl", {
    105, 367, 245, 857, 385, 1347, 539, 1898, 700, 2450,
}};

// clang-format on

}  // namespace seirinki::GDAT
