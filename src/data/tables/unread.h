#pragma once

#include "data/table.h"

/// Design data that no rule of the game reads. It is kept so that the whole design stays together;
/// whoever finds a use for a table moves it to its family.
namespace seirinki::GDAT {

// Skills
extern const List<int> fukugouSklZokuTbl;  ///< by compound skill from 102: bits of its elements
extern const List<int> hitogataKyoukaUpTbl;

// Enemies
extern const List<int> golemHpReigaiBtlNoTbl;   ///< battles; 999 ends the list
extern const List<int> reraysSkillUseEmyGroup;  ///< monster groups; -1 ends the list
extern const List<int> boss_tex_chg_monster;
extern const List<int> chgTexTbl;
extern const List<int> mon_zukan_atama_tbl2;  ///< the monster book's headings
extern const List<int> emyAreaValueX;
extern const List<int> game_lv_def_late;  ///< by difficulty, in percent
extern const List<int> game_lv_spd_late;

// Characters and equipment
extern const List<int> soubi_icon_tbl;
extern const Table<int> stat_hen_idx;  ///< saved elements, by character
extern const List<int> wep_hensu_tbl;  ///< saved elements of one character's three styles
extern const List<int> hatake_grp_tbl;
extern const Table<int> soubi_seichou_tbl;
extern const Table<int> tinpin_up_stat_tbl;
extern const List<int> helm_def_upper_idx;

// Battle
extern const List<int> layerKoteiBtlTbl;
extern const Table<int> btlCutinEfePosX;
extern const Table<int> btlCutinEfeID;
extern const Table<int> resonionMoveEfeID;

// Maps
extern const Table<int> make_flg_tbl;
extern const List<int> mapTypeTable;

// Screens
extern const Table<int> vol_tbl;  ///< volume steps
extern const List<int> rainbow_col_tbl;
extern const List<int> hex_ptn_col_tbl;
extern const List<int> menu_lock_chk_tbl;
extern const List<int> softButtonPosTbl;
extern const List<int> bup10PosData;
extern const List<int> draw_data_tbl;
extern const List<int> logo_cnt_tim;
extern const Table<int> b_key_tbl;
extern const List<int> rlt_panel_pos_tbl;
extern const List<std::string_view> tansaku_item_kouka_tbl;

// Shops and lots
extern const List<int> gatya_price_tbl;
extern const List<int> gatya_10_price_tbl;
extern const Table<int> gatya_category_tbl;
extern const Table<int> gatya_non_weapon_item_list;
extern const List<int> gatya_start_effect;
extern const List<int> kouka_hoshou_tbl;
extern const List<int> slot_hoshou_tbl;
extern const List<int> slot_rnd_tbl;
extern const List<int> slot_param_mode_rnd_tbl_amr;
extern const List<int> slot_type_tbl_amr;
extern const List<int> rank_slot_price_tbl;
extern const List<int> shop_zakka_idx_tbl;  ///< by item; none has one

// Quests
extern const Table<int> sub_quest_hensu_tbl;  ///< by sub-quest: {kind, element, value} triples
extern const Table<int> sub_quest_item_cnt;

// Words
extern const List<std::string_view> ask_str2;
extern const List<std::string_view> item_tab_str;
extern const List<std::string_view> soubi_tab_str;
extern const List<std::string_view> soubi_tab_str2;
extern const List<std::string_view> slot_str;
extern const List<std::string_view> skillAreaStr;  ///< by range code
extern const List<std::string_view> startOptionHeader;
extern const List<std::string_view> gatya_menu_str;
extern const List<std::string_view> gatya_top_str;
extern const List<std::string_view> shopPointInMessageTable;

}  // namespace seirinki::GDAT
