#include "data/tables/battle_cast.h"

namespace seirinki::GDAT {

// clang-format off

constexpr Table<ItemWeight> iwa_tbl{"iwa_tbl", {}};

constexpr List<int> takara_amr_max{"takara_amr_max", {7, 16, 24, 32, 39, 7, 16, 24, 32, 39}};

constexpr List<int> takara_amr_idx_tbl{"takara_amr_idx_tbl", {
    0, 1, 2, 3, 4, 5, 6, 7, 28, 29, 8, 9, 10, 11, 30, 31, 12, 13, 14, 15, 16, 17, 18, 32, 20, 21,
    22, 19, 33, 24, 25, 26, 23, 34, 27, 35, 36, 37, 38,
}};

constexpr List<MonsterChange> y_mon_idx_tbl{"y_mon_idx_tbl", {
    {82, 73},
    {83, 74},
    {84, 75},
    {85, 76},
    {86, 77},
    {87, 78},
    {88, 79},
    {89, 80},
}};

constexpr List<MonsterChange> uni_mon_idx_tbl{"uni_mon_idx_tbl", {{203, 204}}};

constexpr List<int> mon_icon_tbl{"mon_icon_tbl", {
    375, 376, 377, 378, 379, 380, 381, 382, 383, 384,  // 0
    385, 386, 387, 388, 389, 390, 391, 392, 393, 394,  // 10
    395, 396, 397, 398, 399, 400, 401, 402, 403, 404,  // 20
    405, 406, 407, 408, 409, 410, 411, 412, 413, 414,  // 30
    415, 416, 417, 418, 419, 420, 421, 422, 423, 424,  // 40
    425,  // 50
}};

constexpr List<EnemyIcon> mon_irregular_icon_tbl{"mon_irregular_icon_tbl", {{999, 375}}};

constexpr List<int> mon_target_icon_tbl{"mon_target_icon_tbl", {
    362, 361, 362, 362, 362, 362, 511, 368,
}};

constexpr List<int> hanten_emy_model_tbl{"hanten_emy_model_tbl", {
    40, 41, 42, 43, 44, 20, 21, 22, 23, 24, 25, 26, 27, 28, 29, 30, 31,
}};

constexpr List<int> hanten_otomo_model_tbl{"hanten_otomo_model_tbl", {}};

constexpr List<int> emy_lv_late{"emy_lv_late", {100, 100, 160, 230}};

constexpr List<int> slv_late{"slv_late", {80, 100, 120, 140}};

constexpr List<EnemySpeech> msg_tbl_idx_tbl{"msg_tbl_idx_tbl", {
    {177, 271,  45},
    {177, 274,  65},
    {177, 276,  82},
    {177, 279, 100},
    {178, 276,  81},
    {178, 278,  95},
    {179, 271,  46},
    {180, 271,  48},
    {180, 273,  60},
    {180, 276,  83},
    {181, 275,  74},
    {182, 274,  67},
    {182, 276,  84},
    {183, 271,  47},
    {183, 275,  72},
    {184, 277,  89},
    {184, 279, 101},
    {185, 270,  39},
    {185, 273,  59},
    {185, 277,  92},
    {185, 278,  96},
    {186, 277,  91},
    {187, 275,  73},
    {188, 274,  66},
    {188, 277,  90},
    {189, 272,  55},
    {190, 270,  38},
    {190, 272,  53},
    {191, 272,  54},
}};

constexpr List<BattleSpeech> fast_msg_tbl{"fast_msg_tbl", {
    {270, 34, 37},
    {271, 40, 44},
    {272, 49, 52},
    {273, 56, 58},
    {274, 61, 64},
    {275, 68, 71},
    {276, 75, 80},
    {277, 85, 88},
    {278, 93, 94},
    {279, 97, 99},
    { -1,  0,  1},
    { -1,  0,  1},
    { -1,  0,  1},
    { -1,  0,  1},
    { -1,  0,  1},
}};

constexpr List<int> not_center_area_btl_no_tbl{"not_center_area_btl_no_tbl", {
    151, 153, 157, 161, 169, 170, 171,
}};

constexpr List<int> game_lv_late{"game_lv_late", {60, 100, 150, 260}};

// clang-format on

}  // namespace seirinki::GDAT
