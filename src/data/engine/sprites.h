#pragma once

#include "data/table.h"

// Numbers of patterns in the system pictures, which screens show as sprites; -1 is blank.
namespace seirinki::SYSDAT {

// Digits 0-9, a blank, then signs.
extern const List<int> menu_num;
extern const List<int> menu_num_red;
extern const List<int> menu_num_blue;
extern const List<int> menu_sign;
extern const List<int> btl_number_tbl;
extern const List<int> btl_tdamage_number_tbl;

extern const List<int> menu_status_mj;
extern const List<int> face_icon_tbl;   ///< the five party members who give hints
extern const List<int> tab_face_icon;   ///< faces, by character; from 6 on: for the battle panel
extern const Table<int> sub_menu_icon;  ///< icons of the status menu, by party slot
extern const List<int> item_icon;       ///< icons of items, by icon index
extern const List<int> menu_item_use_tab;
extern const List<int> skill_cockpit_icon;
extern const List<int> quest_icon_tbl;
extern const List<int> zukan_zoku_icon;  ///< icons of elements; the last is for an unknown one
extern const List<int> item_rarity;
extern const List<int> kakin_top_icon;

// Not used yet: the table below.
/// By character: the first weapon of the kind that they use.
extern const List<int> chr_wep_start_no;

}  // namespace seirinki::SYSDAT
