#include "data/tables/unread.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> fukugouSklZokuTbl{"fukugouSklZokuTbl", {
    4, 2, 0, 0, 0, 0, 0, 0, 0, 0, 0, 32, 0, 0, 0, 0, 32, 0, 0, 0, 0, 0, 0,
}};

constexpr List<int> hitogataKyoukaUpTbl{"hitogataKyoukaUpTbl", {}};

constexpr List<int> golemHpReigaiBtlNoTbl{"golemHpReigaiBtlNoTbl", {999}};

constexpr List<int> reraysSkillUseEmyGroup{"reraysSkillUseEmyGroup", {-1}};

constexpr List<int> boss_tex_chg_monster{"boss_tex_chg_monster", {}};

constexpr List<int> chgTexTbl{"chgTexTbl", {}};

constexpr List<int> mon_zukan_atama_tbl2{"mon_zukan_atama_tbl2", {
    0, 9, 12, 16, 21, 24, 28, 33, 37, 39, 42, 51, 55, 59, 62, 68, 72, 78, 81, 86, 89, 95, 98, 101,
    106, 111, 116, 122, 128, 134, 140, 145, 149, 151, 157, 163, 178, 184, 190, 196, 208, 227, 246,
    267, 300, 306, 312, 318, 0, 0,
}};

constexpr List<int> emyAreaValueX{"emyAreaValueX", {1, 2, 3, 1, 3, 3, 2, 1, 1}};

constexpr List<int> game_lv_def_late{"game_lv_def_late", {70, 100, 140, 160}};

constexpr List<int> game_lv_spd_late{"game_lv_spd_late", {70, 100, 130, 155}};

constexpr List<int> soubi_icon_tbl{"soubi_icon_tbl", {2, 3, 4, 4, 4, 4, 4}};

constexpr Table<int> stat_hen_idx{"stat_hen_idx", {
    { 635,  723, 1108},
    { 651,  731, 1116},
    { 659,  747, 1132},
    {1076, 1084, 1092},
    { 667,  739, 1124},
    { 563},
}};

constexpr List<int> wep_hensu_tbl{"wep_hensu_tbl", {675, 996, 1308}};

constexpr List<int> hatake_grp_tbl{"hatake_grp_tbl", {0, 2}};

constexpr Table<int> soubi_seichou_tbl{"soubi_seichou_tbl", {
    {100, 125, 150},
    {125, 150, 175},
    {150, 175, 200},
    {200, 250, 300},
    {175, 200, 225},
    {250, 300, 350},
    {300, 350, 400},
    {350, 400, 450},
}};

constexpr Table<int> tinpin_up_stat_tbl{"tinpin_up_stat_tbl", {
    {   0,   0,   0,   0,   0,  50,   0},
    {   0,   0,   0,   0,  50,   0,   0},
    {   0,   0,  50,   0,   0,   0,   0},
    {   0,   0,   0,  50,   0,   0,   0},
    {   0,   0,   0,   0,   0,   0,  50},
    {1000,   0,   0,   0,   0,   0,   0},
    {   0, 200,   0,   0,   0,   0,   0},
    {   0,   0,   0,   0,   0,   0,   0},
    {   0,   0,   0,   0,   0,   0,   0},
    {3000, 600, 200, 200, 200, 200, 200},
    {   0,   0,   0,   0,   0,   0,   0},
}};

constexpr List<int> helm_def_upper_idx{"helm_def_upper_idx", {
    0, 1, 2, 7, 3, 4, 5, 6, 8, 16, 17, 19, 18, 9, 10, 11, 12, 13, 14, 15,
}};

constexpr List<int> layerKoteiBtlTbl{"layerKoteiBtlTbl", {999, 25}};

constexpr Table<int> btlCutinEfePosX{"btlCutinEfePosX", {
    {-200,  200},
    {-400,    0, 380},
    {-600, -200, 180, 580},
}};

constexpr Table<int> btlCutinEfeID{"btlCutinEfeID", {
    {900, 901, 902, 903, 903, 903},
    {900, 904, 905, 906, 906, 906},
}};

constexpr Table<int> resonionMoveEfeID{"resonionMoveEfeID", {{909, 910}, {911, 912, 913}}};

constexpr Table<int> make_flg_tbl{"make_flg_tbl", {
    { 64, 0},
    {256, 0},
    {128, 0},
    {128, 8},
    {192, 0},
}};

constexpr List<int> mapTypeTable{"mapTypeTable", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25,
    26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43,
}};

constexpr Table<int> vol_tbl{"vol_tbl", {{20, 40, 60}, {20, 40, 60}}};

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

constexpr Table<int> b_key_tbl{"b_key_tbl", {
    {15, 16, 17, 18, 19, 20, 21},
    {22, 23, 24},
    {15, 16, 17, 18, 19, 20, 21},
    {22, 23, 24},
}};

constexpr List<int> rlt_panel_pos_tbl{"rlt_panel_pos_tbl", {
    0, 1, 0, 0, 1, 0, 2, 0, 2, 1, 2, 2, 1, 2, 0, 2,
}};

constexpr List<std::string_view> tansaku_item_kouka_tbl{"tansaku_item_kouka_tbl", {
    "【１歩でエンカウント】", "【エンカウント率ダウン】", "", "", "",
}};

constexpr List<int> gatya_price_tbl{"gatya_price_tbl", {100, 100, 100, 100}};

constexpr List<int> gatya_10_price_tbl{"gatya_10_price_tbl", {10, 1000, 1000}};

constexpr Table<int> gatya_category_tbl{"gatya_category_tbl", {{0, -1, -1}, {0, -1, -1}}};

constexpr Table<int> gatya_non_weapon_item_list{"gatya_non_weapon_item_list", {{}, {}}};

constexpr List<int> gatya_start_effect{"gatya_start_effect", {243, 244}};

constexpr List<int> kouka_hoshou_tbl{"kouka_hoshou_tbl", {0, 3, 6, 6}};

constexpr List<int> slot_hoshou_tbl{"slot_hoshou_tbl", {0, 1, 2, 3}};

constexpr List<int> slot_rnd_tbl{"slot_rnd_tbl", {40, 80, 100}};

constexpr List<int> slot_param_mode_rnd_tbl_amr{"slot_param_mode_rnd_tbl_amr", {
    50, 50, 50, 40, 40, 15, 15, 15, 15, 15, 15, 15, 30, 30, 5, 5,
}};

constexpr List<int> slot_type_tbl_amr{"slot_type_tbl_amr", {
    1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16,
}};

constexpr List<int> rank_slot_price_tbl{"rank_slot_price_tbl", {
    105, 367, 245, 857, 385, 1347, 539, 1898, 700, 2450,
}};

constexpr List<int> shop_zakka_idx_tbl{"shop_zakka_idx_tbl", {}, -1};

// clang-format on

}  // namespace seirinki::GDAT
