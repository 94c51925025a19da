/*
 * Defines the skill-related constants that skill_lists.h declares. Including that header first
 * matters: a namespace-scope constexpr is internal to its source file unless an extern declaration
 * came before it. Several lists are matched by position rather than by a key, so inserting or
 * removing an entry shifts the meaning of those after it.
 */
#include "data/tables/skill_lists.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> nonEffectSkillTbl{"nonEffectSkillTbl", {999}};

constexpr List<int> bskillTypeTbl{"bskillTypeTbl", {999}};

constexpr List<int> mskillTypeTbl{"mskillTypeTbl", {999}};

constexpr List<int> waitSkillTbl{"waitSkillTbl", {999}};

// The ids lie in the break skill range 125-160. 131-136 are all six of the second character; the
// first and third characters have none here.
constexpr List<int> nonWaitSkillTbl{"nonWaitSkillTbl", {
    131, 132, 133, 134, 135, 136, 143, 145, 147, 148, 149, 151, 153, 155, 157, 159,
}};

constexpr List<int> nonHoseiSkillTbl{"nonHoseiSkillTbl", {999}};

constexpr List<int> lockSkillTypeTbl{"lockSkillTypeTbl", {3, 4, 13, 15, 5, 6, 8, 22, 26, 27, 9}};

// These are effect codes, not skill ids, although values such as 143 and 149 would be valid as
// both. The order isn't sorted.
constexpr List<int> non_rep_skl_tbl{"non_rep_skl_tbl", {
    86, 34, 204, 94, 62, 33, 101, 161, 149, 158, 152, 229, 141, 105, 43, 77, 24, 21, 184, 22, 66,
    264, 265, 143,
}};

// Earth comes before wind here, while the skill ids have wind before earth. Skill 104 is row 104 -
// 102 = 2: fire 18 and wind 18.
constexpr Table<int> sp_skill_master_lv_tbl{"sp_skill_master_lv_tbl", {
    // required ranks of fire, water, earth, wind, light, dark
    {15,  0, 15,  0,  0,  0},  // 102
    { 0, 16,  0,  0,  0, 16},  // 103
    {18,  0,  0, 18,  0,  0},  // 104
    { 0, 19, 19, 19,  0, 19},  // 105
    { 0, 20,  0,  0, 20,  0},  // 106
    {22, 22, 22, 22, 22, 22},  // 107
    { 0,  0, 23,  0, 23, 23},  // 108
    { 0, 24,  0, 24, 24,  0},  // 109
    {25,  0,  0,  0, 25, 25},  // 110
    {26,  0, 26, 26,  0,  0},  // 111
    {28, 28,  0, 28,  0,  0},  // 112
    {30,  0, 30, 30,  0, 20},  // 113
    {31, 31,  0,  0, 31, 31},  // 114
    {33,  0, 33,  0,  0, 33},  // 115
    { 0, 35,  0, 35, 35,  0},  // 116
    {36, 36, 36, 36, 36, 36},  // 117
    { 0, 39, 39, 39,  0, 39},  // 118
    { 0, 40, 40,  0, 40,  0},  // 119
    {42, 42, 42, 42, 42, 42},  // 120
    {44, 44,  0, 44, 44,  0},  // 121
    {45, 45, 45, 45, 45, 45},  // 122
    {47, 47, 47, 47, 47, 47},  // 123
    {50, 50, 50, 50, 50, 50},  // 124
}};

// Runs parallel to the 23 rows above, so change both together. "全" stands where all six ranks are
// required.
constexpr List<std::string_view> sp_skill_lock_text_tbl{"sp_skill_lock_text_tbl", {
    "火・土", "水・闇", "火・風", "水・風・土・闇", "水・光", "全", "土・光・闇", "水・風・光",
    "火・光・闇", "火・風・土", "火・水・風", "火・風・土・闇", "火・水・光・闇", "火・土・闇",
    "水・風・光", "全", "水・風・土・闇", "水・土・光", "全", "火・水・風・光", "全", "全", "全",
}};

// 4 means break level 3 and 7 means level 6.
constexpr List<int> break_skill_learning_lv{"break_skill_learning_lv", {0, 4, 7, 4, 7, 4}};

constexpr List<int> hitogataModelIdxTbl{"hitogataModelIdxTbl", {0, 1, 2, 3, 4, 5, 6, 7}};

constexpr Table<float> hitogataKageOfs{"hitogataKageOfs", {
    {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0},
}};

constexpr List<int> fukugouSklZokuTbl{"fukugouSklZokuTbl", {
    4, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 32, 0, 0, 0, 0, 32, 0, 0, 0, 0, 0, 0,
}};

constexpr List<int> hitogataKyoukaUpTbl{"hitogataKyoukaUpTbl", {}};

constexpr List<int> hitogataLvKyoukaTbl{"hitogataLvKyoukaTbl", {}};

constexpr List<int> monster_shoukan_chk_list{"monster_shoukan_chk_list", {0, 9, 3, 7, 1, 2, 8, 4}};

constexpr List<StatusBit> chk_stup_list{"chk_stup_list", {
    { 2, 10},
    { 4, 11},
    { 1, 12},
    { 8, 13},
    {16, 49},
}};

// Same order and counters as `chk_stup_list`, with the bits five places higher: 2 << 5 = 64.
constexpr List<StatusBit> chk_stdown_list{"chk_stdown_list", {
    { 64, 10},
    {128, 11},
    { 32, 12},
    {256, 13},
    {512, 49},
}};

constexpr List<int> stat_Ijou_skill_flg_list{"stat_Ijou_skill_flg_list", {11, 19, 17, 10}};

constexpr Table<int> sklKoteiUpTbl{"sklKoteiUpTbl", {}};

// clang-format on

}  // namespace seirinki::GDAT
