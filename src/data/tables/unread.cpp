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

constexpr List<int> shop_zakka_idx_tbl{"shop_zakka_idx_tbl", {
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1,
    -1, -1, -1, -1, -1, -1, -1, -1, -1,
}, -1};

constexpr Table<int> sub_quest_hensu_tbl{"sub_quest_hensu_tbl", {
    {1, 129, 99, 0, 469, 3, 1, 272, 0},
    {1, 130, 99, 0, 470, 3, 1, 273, 0},
    {1, 131, 99, 0, 471, 3, 1, 274, 0},
    {1, 132, 99, 0, 472, 3, 1, 275, 0},
    {1, 133, 99, 0, 473, 3, 1, 276, 0},
    {1, 134, 99, 0, 474, 3, 1, 277, 0},
    {1, 135, 99, 0, 475, 3, 1, 278, 0},
    {1, 136, 99, 0, 476, 3, 1, 279, 0},
    {1, 137, 99, 0, 477, 3, 1, 280, 0},
    {1, 138, 99, 0, 478, 3, 1, 281, 0},
    {1, 139, 99, 0, 479, 3, 1, 282, 0},
    {1, 140, 99, 0, 480, 3, 1, 283, 0},
    {1, 141, 99, 0, 481, 3, 1, 284, 0},
    {1, 142, 99, 0, 482, 3, 1, 285, 0},
    {1, 143, 99, 0, 483, 3, 1, 286, 0},
    {1, 144, 99, 0, 484, 3, 1, 287, 0},
    {1, 145, 99, 0, 485, 3, 1, 288, 0},
    {1, 146, 99, 0, 486, 3, 1, 289, 0},
    {1, 147, 99, 0, 487, 3, 1, 290, 0},
    {1, 148, 99, 0, 488, 3, 1, 291, 0},
    {1, 149, 99, 0, 489, 3, 1, 292, 0},
    {1, 150, 99, 0, 490, 3, 1, 293, 0},
    {1, 151, 99, 0, 491, 3, 1, 294, 0},
    {1, 152, 99, 0, 492, 3, 1, 295, 0},
    {1, 153, 99, 0, 493, 3, 1, 296, 0},
    {1, 154, 99, 0, 494, 3, 1, 297, 0},
    {1, 155, 99, 0, 495, 3, 1, 298, 0},
    {1, 156, 99, 0, 496, 3, 1, 299, 0},
    {1, 157, 99, 0, 497, 3, 1, 300, 0},
    {1, 89, 99, 0, 559, 3, 1, 301, 0},
    {0, 560, 3},
    {0, 561, 3},
    {0, 562, 3},
    {0, 560, 3},
    {0, 561, 3},
    {0, 562, 3},
}};

constexpr Table<int> sub_quest_item_cnt{"sub_quest_item_cnt", {}};

// ---- words

constexpr List<std::string_view> ask_str2{"ask_str2", {"は　い", "いいえ"}};

constexpr List<std::string_view> item_tab_str{"item_tab_str", {
    "消耗品", "武　器", "防　具", "装飾品", "貴重品",
}};

constexpr List<std::string_view> soubi_tab_str{"soubi_tab_str", {"武　器", "防　具", "装飾品"}};
constexpr List<std::string_view> soubi_tab_str2{"soubi_tab_str2", {"武器", "防具", "装飾品"}};

constexpr List<std::string_view> slot_str{"slot_str", {"なし", "ＬＯＣＫ"}};

constexpr List<std::string_view> skillAreaStr{"skillAreaStr", {
    "単体", "召喚者", "自身", "前列", "前２列", "後列", "中央列", "横１列", "横１列", "横１列",
    "縦１列", "縦２列", "前後列", "十字マス", "十字マス", "縦横１列", "十字マス", "４方隣接",
    "１ｘ２マス", "２ｘ１マス", "２ｘ２マス", "全体", "敵味方全体", "敵味方前列",
}};

constexpr List<std::string_view> startOptionHeader{"startOptionHeader", {
    "戦闘で出現する敵の難易度を選択して下さい。",
    "グラフィックのクオリティを選択して下さい。",
    "移動時の操作タイプを選択して下さい。画面が大きい端末は小サイズがオススメです。",
    "会話中の文字スピードを選択して下さい。",
    "設定に問題がなければ『決定』ボタンを選択して下さい。",
}};

constexpr List<std::string_view> gatya_menu_str{"gatya_menu_str", {
    "説明", "リスト", "〇〇キップ１枚で１回挑戦！", "〇〇キップ１０枚で１０回挑戦！",
}};

constexpr List<std::string_view> gatya_top_str{"gatya_top_str", {
    "ここでしか手に入らない特殊な武器や",
    "防具を手に入れることができます。",
    "〇〇キップを消費して、武器や防具入手できます。",
    "ときどき希少な武器や防具も・・・！？",
}};

constexpr List<std::string_view> shopPointInMessageTable{"shopPointInMessageTable", {
    "一時的にゲームを中断して通信を行い、\n星晶石購入画面に進みます。\n \n"
    "購入結果が反映されない場合、\n｢星晶石情報の更新｣を行ってみて下さい。\n"
    "どうしてもうまくいかない場合、タイトル画面の\n"
    "｢攻略/お問合せ｣からサポートへご連絡下さい。",
    " \n一時的にゲームを中断して通信を行い、\n星晶石購入情報を更新します。\n \n"
    "購入結果が反映されない場合、タイトル画面の\n"
    "｢攻略/お問合せ｣からサポートへご連絡下さい。",
}};

// clang-format on

}  // namespace seirinki::GDAT
