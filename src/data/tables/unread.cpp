/*
 * Constant tables and display texts in four namespaces; nothing here computes or changes anything
 * at run time. Each table is built from its own name as a string, followed by its entries, and the
 * string has to follow when a table is renamed. Many tables belong together by position: entry n
 * of one goes with entry n of another, or a row number carries the meaning. Rows of a `Table` may
 * differ in length or be empty, so the length of one row says nothing about the next.
 */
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

// The first 48 values rise from 0 to 318, but the last two are 0 again. A binary search over the
// whole list would therefore go wrong.
constexpr List<int> mon_zukan_atama_tbl2{"mon_zukan_atama_tbl2", {
    0, 9, 12, 16, 21, 24, 28, 33, 37, 39, 42, 51, 55, 59, 62, 68, 72, 78, 81, 86, 89, 95, 98, 101,
    106, 111, 116, 122, 128, 134, 140, 145, 149, 151, 157, 163, 178, 184, 190, 196, 208, 227, 246,
    267, 300, 306, 312, 318, 0, 0,
}};

constexpr List<int> emyAreaValueX{"emyAreaValueX", {1, 2, 3, 1, 3, 3, 2, 1, 1}};

constexpr List<int> game_lv_def_late{"game_lv_def_late", {70, 100, 140, 160}};

// Agrees with `game_lv_def_late` in the first two steps and is lower in the last two: 130 and 155
// instead of 140 and 160.
constexpr List<int> game_lv_spd_late{"game_lv_spd_late", {70, 100, 130, 155}};

constexpr List<int> soubi_icon_tbl{"soubi_icon_tbl", {2, 3, 4, 4, 4, 4, 4}};

// The last row has a single value, so columns 1 and 2 exist just for rows 0-4. Those two columns
// rise by 8 through rows 0, 1, 4, 2, not in row order, so an entry can't be computed from its row
// number.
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

// Within a row the values rise evenly, by 25 in rows 0, 1, 2 and 4 and by 50 in the others. The
// rows themselves aren't sorted: row 4 starts at 175, below the 200 of row 3.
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

// Rows 0-6 raise one column each, but not the column of the same number: row 0 raises column 5 and
// row 5 raises column 0. Row 9 raises all seven columns at once, by more than the single rows do
// (3000 instead of 1000 in column 0). Rows 7, 8 and 10 change nothing, but keep the later row
// numbers in place.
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

// A reordering of 0-19 in which each number occurs once. Position 3 holds 7, which moves 3-6 back
// by one place. When editing, swap entries instead of overwriting one, or a number gets lost and
// another appears twice.
constexpr List<int> helm_def_upper_idx{"helm_def_upper_idx", {
    0, 1, 2, 7, 3, 4, 5, 6, 8, 16, 17, 19, 18, 9, 10, 11, 12, 13, 14, 15,
}};

constexpr List<int> layerKoteiBtlTbl{"layerKoteiBtlTbl", {999, 25}};

// Row n holds n + 2 positions, so the row to use follows from the number of positions needed:
// three of them are in row 1. The gaps are 400 or 380, not quite even.
constexpr Table<int> btlCutinEfePosX{"btlCutinEfePosX", {
    {-200,  200},
    {-400,    0, 380},
    {-600, -200, 180, 580},
}};

// Both rows begin with 900 and then go their own ways, 901-903 and 904-906. The last value is
// repeated up to column 5, so the higher columns still find an entry.
constexpr Table<int> btlCutinEfeID{"btlCutinEfeID", {
    {900, 901, 902, 903, 903, 903},
    {900, 904, 905, 906, 906, 906},
}};

constexpr Table<int> resonionMoveEfeID{"resonionMoveEfeID", {{909, 910}, {911, 912, 913}}};

// The first column holds bits, and 192 in the last row is 128 + 64. Rows 2 and 3 both have 128
// there and differ just in the second column, so a row can't be recognized by its first value
// alone.
constexpr Table<int> make_flg_tbl{"make_flg_tbl", {
    { 64, 0},
    {256, 0},
    {128, 0},
    {128, 8},
    {192, 0},
}};

// Maps each of 0-43 to itself, so at present a lookup changes nothing.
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

// Rows 2 and 3 repeat rows 0 and 1. The numbers 15-24 also appear as shifts in `b_key_on_chk_tbl`,
// where 15 corresponds to the mask 1 << 15.
constexpr Table<int> b_key_tbl{"b_key_tbl", {
    {15, 16, 17, 18, 19, 20, 21},
    {22, 23, 24},
    {15, 16, 17, 18, 19, 20, 21},
    {22, 23, 24},
}};

// A flat list of eight pairs; pair n is at 2n and 2n + 1. The pairs go once around the edge of a 3
// by 3 grid and leave out the middle (1, 1). For example, pair 3 is at positions 6 and 7 and gives
// (2, 0).
constexpr List<int> rlt_panel_pos_tbl{"rlt_panel_pos_tbl", {
    0, 1, 0, 0, 1, 0, 2, 0, 2, 1, 2, 2, 1, 2, 0, 2,
}};

constexpr List<std::string_view> tansaku_item_kouka_tbl{"tansaku_item_kouka_tbl", {
    "【１歩でエンカウント】", "【エンカウント率ダウン】", "", "", "",
}};

constexpr List<int> gatya_price_tbl{"gatya_price_tbl", {100, 100, 100, 100}};

// Has three entries, one fewer than `gatya_price_tbl`, so index 3 is valid there but not here.
// 1000 is ten times the 100 in that list.
constexpr List<int> gatya_10_price_tbl{"gatya_10_price_tbl", {10, 1000, 1000}};

constexpr Table<int> gatya_category_tbl{"gatya_category_tbl", {{0, -1, -1}, {0, -1, -1}}};

constexpr Table<int> gatya_non_weapon_item_list{"gatya_non_weapon_item_list", {{}, {}}};

constexpr List<int> gatya_start_effect{"gatya_start_effect", {243, 244}};

constexpr List<int> kouka_hoshou_tbl{"kouka_hoshou_tbl", {0, 3, 6, 6}};

constexpr List<int> slot_hoshou_tbl{"slot_hoshou_tbl", {0, 1, 2, 3}};

// Rises to 100. Read as running totals, the entries have shares of 40, 40 and 20 percent.
constexpr List<int> slot_rnd_tbl{"slot_rnd_tbl", {40, 80, 100}};

// Sixteen values, as many as `slot_type_tbl_amr` has. They go up and down, so they aren't running
// totals like `slot_rnd_tbl`, and they add up to 405, not 100. Used as weights, the first entry
// would have 50 chances in 405.
constexpr List<int> slot_param_mode_rnd_tbl_amr{"slot_param_mode_rnd_tbl_amr", {
    50, 50, 50, 40, 40, 15, 15, 15, 15, 15, 15, 15, 30, 30, 5, 5,
}};

constexpr List<int> slot_type_tbl_amr{"slot_type_tbl_amr", {
    1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16,
}};

// Taken in pairs, the second number is 3.5 times the first, rounded down, in four of the five: 105
// * 3.5 = 367.5 gives 367. The pair 539 and 1898 doesn't follow this, so the list can't be
// replaced by the formula.
constexpr List<int> rank_slot_price_tbl{"rank_slot_price_tbl", {
    105, 367, 245, 857, 385, 1347, 539, 1898, 700, 2450,
}};

// Unlike the other tables here, this one gets a further argument after its entries, the same -1
// that fills the list. As an index -1 is out of range, so a value from here has to be checked
// before it is used as one.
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

// The rows consist of groups of three. The first 30 rows have the groups {1, x, 99}, {0, y, 3} and
// {1, z, 0}; the last six have just the middle kind. Row 2 gives {1, 131, 99}, {0, 471, 3} and {1,
// 274, 0}. In rows 0-28 the numbers x, y and z go up by one per row, but row 29 jumps to 89 and
// 559 while z continues with 301. Rows 33-35 repeat rows 30-32.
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

// The wide space stretches two-character words to the width of the three-character ones, so that
// the tabs line up. Entries 1-3 are the same words as entries 0-2 of `soubi_tab_str`, one position
// later.
constexpr List<std::string_view> item_tab_str{"item_tab_str", {
    "消耗品", "武　器", "防　具", "装飾品", "貴重品",
}};

constexpr List<std::string_view> soubi_tab_str{"soubi_tab_str", {"武　器", "防　具", "装飾品"}};
// The same words as in `soubi_tab_str` without the wide space, so the two lists don't compare as
// equal text.
constexpr List<std::string_view> soubi_tab_str2{"soubi_tab_str2", {"武器", "防具", "装飾品"}};

constexpr List<std::string_view> slot_str{"slot_str", {"なし", "ＬＯＣＫ"}};

// Some texts occur several times, such as "横１列" at 7, 8 and 9, so a text can't be turned back into
// its position. Entry 2, "自身", agrees with the range 2 that summoning skills use for the user.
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

// Entries 0 and 1 are two halves of one sentence, so they have to stay together and in this order.
constexpr List<std::string_view> gatya_top_str{"gatya_top_str", {
    "ここでしか手に入らない特殊な武器や",
    "防具を手に入れることができます。",
    "〇〇キップを消費して、武器や防具入手できます。",
    "ときどき希少な武器や防具も・・・！？",
}};

// Two entries, each joined from adjacent string literals. The commas separate the entries: one too
// many would split a text and shift the index of the second. A line with a single space keeps an
// empty line between paragraphs.
constexpr List<std::string_view> shopPointInMessageTable{"shopPointInMessageTable", {
    "一時的にゲームを中断して通信を行い、\n星晶石購入画面に進みます。\n \n"
    "購入結果が反映されない場合、\n｢星晶石情報の更新｣を行ってみて下さい。\n"
    "どうしてもうまくいかない場合、タイトル画面の\n"
    "｢攻略/お問合せ｣からサポートへご連絡下さい。",
    " \n一時的にゲームを中断して通信を行い、\n星晶石購入情報を更新します。\n \n"
    "購入結果が反映されない場合、タイトル画面の\n"
    "｢攻略/お問合せ｣からサポートへご連絡下さい。",
}};

// The number behind each line is the index of its first entry: {2.32, 0.08} is the last of the
// line marked 30, so it is entry 34. Inserting an entry moves all that follow it and makes these
// numbers wrong.
constexpr List<Place2> zukan_mon_cam_tbl{"zukan_mon_cam_tbl", {
    {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f},  // 0
    {2.18f, -0.38f}, {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f},  // 5
    {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.18f}, {2.18f, -0.28f}, {2.18f, -0.38f},  // 10
    {2.18f, -0.18f}, {2.18f, -0.38f}, {2.18f, -0.18f}, {2.18f, -0.28f}, {2.18f, -0.38f},  // 15
    {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.48f},  // 20
    {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.48f},  // 25
    {2.18f, -0.48f}, {2.18f, -0.48f}, {2.18f, -0.05f}, {2.18f,  0.03f}, {2.32f,  0.08f},  // 30
    {2.18f, -0.12f}, {2.18f, -0.38f}, {2.26f, -0.18f}, {2.32f, -0.18f}, {2.35f, -0.02f},  // 35
    {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f}, {2.18f, -0.58f},  // 40
    {2.25f, -0.08f}, {2.18f, -0.08f}, {2.18f, -0.08f}, {2.27f,  0.13f}, {2.18f, -0.58f},  // 45
    {2.18f, -0.58f}, {2.22f, -0.78f}, {2.22f, -0.78f}, {2.22f, -0.78f}, {2.22f, -0.78f},  // 50
    {2.22f, -0.78f}, {2.22f, -0.78f}, {2.22f, -0.78f},  // 55
}};

// Ordered by counter, not by bit: bit value 1 comes third, with counter 12.
constexpr List<StatusBit> chk_stup_list{"chk_stup_list", {
    { 2, 10},
    { 4, 11},
    { 1, 12},
    { 8, 13},
    {16, 49},
}};

// A stat has the same counter here as in `chk_stup_list`, so raising and lowering it can't run for
// separate numbers of turns.
constexpr List<StatusBit> chk_stdown_list{"chk_stdown_list", {
    { 64, 10},
    {128, 11},
    { 32, 12},
    {256, 13},
    {512, 49},
}};

constexpr List<int> stat_Ijou_skill_flg_list{"stat_Ijou_skill_flg_list", {11, 19, 17, 10}};

constexpr Table<int> sklKoteiUpTbl{"sklKoteiUpTbl", {}};

constexpr List<int> hitogataLvKyoukaTbl{"hitogataLvKyoukaTbl", {}};

constexpr List<int> monster_shoukan_chk_list{"monster_shoukan_chk_list", {0, 9, 3, 7, 1, 2, 8, 4}};

constexpr List<int> stat_chk_tbl_idx{"stat_chk_tbl_idx", {0, 3, 0, 4, 0, 0, 0, 0, 2}};

// The counters of `chk_stup_list` by bit number: bit value 1 is bit 0 and has counter 12, bit
// value 16 is bit 4 and has counter 49.
constexpr List<int> sta_dowm_tim_flg_tbl{"sta_dowm_tim_flg_tbl", {12, 10, 11, 13, 49}};

constexpr List<int> soubi_type_tbl{"soubi_type_tbl", {0, 1, 2, 3, 4, 5, 6}};

// Single bits. The last four entries share 512, so the bit alone doesn't tell which of the
// positions 3-6 it came from.
constexpr List<int> item_type_tbl{"item_type_tbl", {1, 4, 32, 512, 512, 512, 512}};

// The last entry is 6, not 4, so a position can't be used in place of its value.
constexpr List<int> item_grp_tbl{"item_grp_tbl", {0, 1, 2, 3, 6}};

// Ten places to both sides of the middle, 80 apart from -360 to 360. With an even number none is
// at 0; the innermost are at 40 and -40. The list goes from the inside outwards, alternating
// sides.
constexpr List<int> gatya_offset_X_10{"gatya_offset_X_10", {
    40, -40, 120, -120, 200, -200, 280, -280, 360, -360,
}};

constexpr List<int> gatya_offset_Y_10{"gatya_offset_Y_10", {0, 0, 0, 0, 0, 0, 0, 0, 0, 0}};

// Eleven places, so the first is exactly in the middle. The distance is 60 instead of 80, which
// makes the row narrower than that of ten: -300 to 300.
constexpr List<int> gatya_offset_X_11{"gatya_offset_X_11", {
    0, 60, -60, 120, -120, 180, -180, 240, -240, 300, -300,
}};

// One zero for each entry of `gatya_offset_X_11`; both lists need the same length to be read with
// one index.
constexpr List<int> gatya_offset_Y_11{"gatya_offset_Y_11", {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}};

// Unity adds "(Clone)" to the name of an object that it instantiates, so these match instances and
// not the plain names. The numbers have gaps, for example from 410 to 417, so the names can't be
// generated from one range.
constexpr List<std::string_view> gatya_efe_names{"gatya_efe_names", {
    "ef406(Clone)", "ef407(Clone)", "ef408(Clone)", "ef409(Clone)", "ef410(Clone)", "ef417(Clone)",
    "ef418(Clone)", "ef419(Clone)", "ef420(Clone)", "ef421(Clone)", "ef422(Clone)", "ef423(Clone)",
    "ef426(Clone)", "ef427(Clone)", "ef428(Clone)", "ef429(Clone)", "ef430(Clone)", "ef245(Clone)",
    "ef246(Clone)", "ef247(Clone)", "ef248(Clone)", "ef249(Clone)",
}};

// Symmetric: row a, column b equals row b, column a, so the order of the two doesn't matter. 0-3
// each belong to one pair, such as 3 to the pair 2 and 3. 127 stands for the rest: the diagonal
// and the pairs 0 and 3, 1 and 2. A change has to be made on both sides of the diagonal.
constexpr Table<int> chr_ver_chk_tbl{"chr_ver_chk_tbl", {
    {127,   1,   2, 127},
    {  1, 127, 127,   0},
    {  2, 127, 127,   3},
    {127,   0,   3, 127},
}};

constexpr List<DotOffset> jmp_chk_hosei_tbl{"jmp_chk_hosei_tbl", {
    { 0, 59},
    {59,  0},
    { 0, 59},
    {59,  0},
}};

// Row n has n + 5 values in rising order, so the last valid column depends on the row: 4 in row 0,
// 7 in row 3.
constexpr Table<int> ply_act_ach_tbl{"ply_act_ach_tbl", {
    {-6, -4, -2, 4, 6},
    {-6, -2, 4, 6, 8, 12},
    {-5, -3, -2, 2, 6, 10, 14},
    {-6, -4, -2, 0, 3, 6, 10, 14},
}};

constexpr Table<int> map_flo_max_tbl{"map_flo_max_tbl", {{0, -1}}};

constexpr Table<int> fall_area_tbl{"fall_area_tbl", {{-1, 0, 0, 0, 0, 0}}};

constexpr Table<int> fall_worp_tbl{"fall_worp_tbl", {{0}}};

constexpr Table<ItemWeight> takara_tbl{"takara_tbl", {}};

// The second half repeats the first. The numbers fit as lengths counted from the start of
// `takara_wep_idx_tbl`: 5 stops before its 2, 10, 11, and 20 takes in the whole list.
constexpr List<int> takara_wep_max{"takara_wep_max", {5, 8, 14, 17, 20, 5, 8, 14, 17, 20}};

// Contains each of 0-19 once. The order matters if just the beginning is used: the first five are
// 0, 1, 7, 8 and 9, not 0-4.
constexpr List<int> takara_wep_idx_tbl{"takara_wep_idx_tbl", {
    0, 1, 7, 8, 9, 2, 10, 11, 3, 12, 13, 4, 14, 15, 5, 16, 17, 6, 18, 19,
}};

// Ten entries in two equal halves, like `takara_wep_max`.
constexpr List<int> non_kara_percent{"non_kara_percent", {75, 76, 77, 78, 79, 75, 76, 77, 78, 79}};

constexpr List<int> btl_pha_tbl{"btl_pha_tbl", {7, 9, 9, 8, 14, 32, 15, 49, 2, 2}};

// All rows are the same, so the choice of a row makes no difference until one of them is changed.
constexpr Table<float> btlAmbientLightTbl{"btlAmbientLightTbl", {
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212},
}};

constexpr List<int> btbgLightType{"btbgLightType", {
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
}};

// Has rows, but they are empty: a row number can be valid although the row has no first element.
// `btbgLightTypeException` below doesn't even have rows.
constexpr Table<AreaStage> btlLightUseScrollStopTbl{"btlLightUseScrollStopTbl", {
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
}};

constexpr List<int> btbgLightTypeException{"btbgLightTypeException", {}};

constexpr List<float> btl_chr_angle_data{"btl_chr_angle_data", {-14, 5, 0}};

constexpr List<std::string_view> sortLayerNameTbl{"sortLayerNameTbl", {
    "AllLowLayer", "Default", "MiddleLayer", "TopLayer", "AllTopLayer", "AllTopLayer2",
    "AllTopLayer3",
}};

constexpr List<int> heel_skill_tbl{"heel_skill_tbl", {731, 731, 731, 21, 21}};

// Goes with `heel_skill_tbl` by position: -1 stands exactly where that list has 21.
constexpr List<int> heel_skill_other_chk_tbl{"heel_skill_other_chk_tbl", {1, 1, 2, -1, -1}};

constexpr List<int> heel_skill_tbl2{"heel_skill_tbl2", {413, 413, 413, 413, 413}};

constexpr List<SupportChoice> stat_skill_tbl{"stat_skill_tbl", {}};

constexpr List<int> btl_com_tbl{"btl_com_tbl", {0, 1, 2, 3, 4, 5, 6, 7, 8, 9}};

// One row with the masks for bits 15-25. A plain int is wide enough for these shifts;
// `key_def_tbl` goes up to bit 31 and needs 1LL, because 1 << 31 as an int is negative and would
// fill the upper half when widened to 64 bits.
constexpr Table<std::int64_t> b_key_on_chk_tbl{"b_key_on_chk_tbl", {{
    1 << 15, 1 << 16, 1 << 17, 1 << 18, 1 << 19, 1 << 20, 1 << 21, 1 << 22, 1 << 23, 1 << 24, 1 << 25,
}}};

// Row n is {1734 + n, 110, 0}: row 10 starts with 1744, and the last, row 67, with 1801.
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

// The rows have six and three values, and both end with 4.
constexpr Table<int> get_res_mode_tbl{"get_res_mode_tbl", {{1, 2, 3, 7, 9, 4}, {11, 8, 4}}};

constexpr List<int> logo_pha_chg{"logo_pha_chg", {5}};

constexpr List<Place2> titleLogoPosData{"titleLogoPosData", {{1060, 550}, {950, 550}}};

// Both columns rise from row to row, so a search for the last row within a limit can stop at the
// first larger value. The steps are uneven, for example from 40 to 70. `tougijyou_jyouken_list`
// has the same number of entries.
constexpr List<ArenaRank> tougijyou_info_tbl{"tougijyou_info_tbl", {
    { 30,  1000},
    { 35,  1500},
    { 40,  2000},
    { 70,  5000},
    { 80,  6500},
    { 90,  8000},
    {110, 10000},
    {120, 15000},
    {130, 20000},
    {140, 30000},
    {150, 40000},
    {160, 50000},
}};

// Rows 0-2 have one, two and three values, and so do rows 3-5. Each row counts down and ends with
// 0: row 2 gives 50, 25, 0 and row 5 gives 2, 1, 0.
constexpr Table<int> norAtkDamageTiming{"norAtkDamageTiming", {
    {0},
    {40, 0},
    {50, 25, 0},
    {0},
    {1, 0},
    {2, 1, 0},
}};

constexpr List<Place2> renkeiHoseiPos{"renkeiHoseiPos", {
    {0.25f, -0.5f},
    { 0.5f,  0.5f},
    {0.75f, 0.01f},
    {    0, 0.01f},
    {    0, 0.01f},
    {    0, 0.01f},
}};

constexpr List<int> liteParticleTbl{"liteParticleTbl", {86, 703, 84, 442, 441, 484, 485, 486, 487}};

constexpr List<int> gatya_efe_wait_tbl{"gatya_efe_wait_tbl", {
    160, 160, 160, 160, 160, 160, 160, 160, 160, 160, 160, 160,
}};

constexpr List<std::string_view> matNameTbl{"matNameTbl", {
    "cha_00", "cha_01", "cha_02", "cha_03", "cha_04", "cha_05", "cha_06", "cha_07",
}};

// As long as `matNameTbl`, with the same running number: entry 3 is 103 here and "cha_03" there.
constexpr List<int> itbl{"itbl", {100, 101, 102, 103, 104, 105, 106, 107}};

constexpr List<int> multiMaterialChkObjTbl{"multiMaterialChkObjTbl", {}};

constexpr Table<int> multiMaterialChkTexTbl{"multiMaterialChkTexTbl", {}};

constexpr Table<std::string_view> multiMaterialTbl{"multiMaterialTbl", {}};

// The second number is the first plus 10, which leaves room for ten consecutive numbers before it:
// 679-688, then 689. In the last row the second and third numbers are the same.
constexpr List<NumberGlyphs> num_col_chg_tbl{"num_col_chg_tbl", {
    {679, 689, 690},
    {664, 674, 675},
    {694, 704, 704},
}};

// Here the second number is the first plus 11, one more than in `num_col_chg_tbl`, so the distance
// can't be shared between the two lists.
constexpr List<NumberGlyphs> num_col_chg_tbl_L{"num_col_chg_tbl_L", {
    {722, 733, 734},
    {709, 720, 721},
    {748, 759, 759},
}};

constexpr List<Place3> efePointLightPosTbl{"efePointLightPosTbl", {
    {-0.55f, 99.0f, 16.5f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  9.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
    {  0.0f, 99.0f,  0.0f},
}};

// Matches `efePointLightPosTbl` row by row. Where the third value isn't 0, it is negative here and
// positive there. It isn't an exact mirror image: row 0 has -14.5 against 16.5, so neither list
// can be computed from the other.
constexpr List<Place3> efePointLightPosEmyTbl{"efePointLightPosEmyTbl", {
    {-0.4f, 99.0f, -14.5f},
    {-2.3f, 99.0f,   0.0f},
    { 0.0f, 99.0f,  -9.0f},
    { 0.0f, 99.0f,  -9.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
    { 0.0f, 99.0f,   0.0f},
}};

constexpr List<int> item_heal_hmp_add_tbl{"item_heal_hmp_add_tbl", {1000, 2500, 3500}};

constexpr Table<int> map_png_chg_tbl{"map_png_chg_tbl", {{-1}}};

constexpr Table<int> writeMapScrlStopTbl{"writeMapScrlStopTbl", {{-1, 0}}};

// The names count from 1 and the list from 0: entry 0 is "Layer1" and entry 35 is "Layer36".
constexpr List<std::string_view> layerNameTbl{"layerNameTbl", {
    "Layer1", "Layer2", "Layer3", "Layer4", "Layer5", "Layer6", "Layer7", "Layer8", "Layer9",
    "Layer10", "Layer11", "Layer12", "Layer13", "Layer14", "Layer15", "Layer16", "Layer17",
    "Layer18", "Layer19", "Layer20", "Layer21", "Layer22", "Layer23", "Layer24", "Layer25",
    "Layer26", "Layer27", "Layer28", "Layer29", "Layer30", "Layer31", "Layer32", "Layer33",
    "Layer34", "Layer35", "Layer36",
}};

constexpr List<std::string_view> tougijyou_jyouken_list{"tougijyou_jyouken_list", {
    "", "", "", "", "", "", "", "", "", "", "", "",
}};

constexpr Table<ProfileChange> parsonalJyoukenTbl{"parsonalJyoukenTbl", {{}, {}, {}, {}, {}, {}}};

constexpr Table<TitleStep> shougouNameJyoukenTbl{"shougouNameJyoukenTbl", {{}, {}, {}, {}, {}, {}}};

// clang-format on

}  // namespace seirinki::GDAT

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<std::int64_t> key_def_tbl{"key_def_tbl", {
    1LL << 14, 1LL << 15, 1LL << 16, 1LL << 17, 1LL << 18, 1LL << 19,
    1LL << 20, 1LL << 21, 1LL << 22, 1LL << 23, 1LL << 24, 1LL << 25,
    1LL << 26, 1LL << 27, 1LL << 28, 1LL << 29, 1LL << 30, 1LL << 31,
}};

// The values rise from 51 to 99, then -1 closes the list. It is smaller than all the others, so a
// loop that compares values has to test for it first.
constexpr List<int> b_up_col_par_tbl{"b_up_col_par_tbl", {
    51, 55, 60, 65, 70, 75, 80, 85, 90, 95, 99, -1,
}};

constexpr List<int> chrSelectAreaOfsX{"chrSelectAreaOfsX", {0, 100, 200}};

// The gaps are 78, 90, 95, 90 and 90, so the offsets can't be replaced by a multiplication.
constexpr List<int> chrSelectAreaOfsY{"chrSelectAreaOfsY", {0, 78, 168, 263, 353, 443}};

constexpr List<int> emySelectAreaOfs{"emySelectAreaOfs", {125, 140, 155}};

constexpr List<int> efe_use_tbl{"efe_use_tbl", {
    18, 403, 19, 404, 20, 405, 400, 451, 454, 401, 452, 455, 480, 481, 482, 402, 453, 456, 6, 990,
    991,
}};

constexpr List<Spot> vect_spd_tbl{"vect_spd_tbl", {
    {65536, 0}, {0, -65536}, {-65536, 0}, {0, 65536}, {49152, -49152}, {-49152, -49152},
    {-49152, 49152}, {49152, 49152},
}};

// Maps each number to itself except 13 and 19, which give 0. The result 0 therefore has three
// possible sources.
constexpr List<int> escape_idx_tbl{"escape_idx_tbl", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 0, 14, 15, 16, 17, 18, 0, 20, 21, 22, 23, 24, 25, 26,
    27, 28, 29, 30, 31, 32, 33, 34, 35,
}};

constexpr List<int> mapImageTbl{"mapImageTbl", {2, 15, 16}};

constexpr List<int> nonDrawOptionDat{"nonDrawOptionDat", {1, 2, 0, 5}};

constexpr List<int> nonTitleChageOption{"nonTitleChageOption", {11}};

constexpr List<int> stat_up_list{"stat_up_list", {3, 0, 1, 2, 4}};

// Same order as `stat_up_list`, with 5 added to each entry: 3 becomes 8.
constexpr List<int> stat_down_list{"stat_down_list", {8, 5, 6, 7, 9}};

constexpr List<int> gatyaEfeTime{"gatyaEfeTime", {300, 400, 400, 600, 600}};

constexpr List<Spot> layoutItemButtonKakinPointShop{"layoutItemButtonKakinPointShop", {
    {28, 586}, {40, 494},
}};

constexpr List<Spot> layoutItemThanksDialog{"layoutItemThanksDialog", {{568, 320}}};

constexpr List<int> strLabelColTbl{"strLabelColTbl", {0xFFFF00, 0x7E7EFF}};

constexpr List<int> dmapIdlingChk{"dmapIdlingChk", {0, 0, 0, 0, 0, 0, 42}};

// Rising start numbers; the distances to the next start are 23, 23, 23, 22 and 20. They differ, so
// a range has to end where the next one starts, and the last range needs its end from elsewhere.
constexpr List<int> chr_wep_start_no{"chr_wep_start_no", {66, 89, 112, 135, 157, 177}};

// clang-format on

}  // namespace seirinki::SYSDAT

namespace seirinki::MSTR {

// clang-format off

constexpr List<std::string_view> help_head_setumei{"help_head_setumei", {
    "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "", "",
}};

// clang-format on

}  // namespace seirinki::MSTR

namespace seirinki::QDAT {

// clang-format off

constexpr List<int> day_quest_narabi_tbl{"day_quest_narabi_tbl", {160, 161, 162}};

// The rows exist but are empty, so check the length of a row before reading its first element.
constexpr Table<QuestWarpLock> sub_quest_rura_seigen_tbl{"sub_quest_rura_seigen_tbl", {
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
}};

// clang-format on

}  // namespace seirinki::QDAT
