#pragma once

// Touches, drags and keys, before the game sees them.

#include <vector>

#include "state/types.h"

namespace seirinki {

/// Up to three fingers.
struct Touches {
    Array<int, 3> touch_pos_x{}, touch_pos_y{}, last_touch_pos_x{}, last_touch_pos_y{};
    Array<int, 3> first_touch_pos_x{}, first_touch_pos_y{}, old_mv_x{}, old_mv_y{}, old_mv_x2{};
    Array<int, 3> old_mv_y2{};
    Array<float, 3> double_touch_chk_time{};
    Array<uint8_t, 3> double_touch_stat{};
    Array<int, 4> flick_start_x{}, flick_start_y{}, flick_time{};
    uint8_t touch_mode = 1;
    float canvas_scale = 1, canvas_rotate = 0;
    int touch_screen_width = 1136, touch_screen_height = 640, touch_offwidth = 0;
    int touch_offheight = 0;
    int calac_key_x = -9999, calac_key_y = -9999;
    Array<int64_t, 3, 5> touch_posi_work{};
    Array<int, 2, 150, 3> sys_touch_on_buff{};
    Array<int, 2> sys_touch_on_cnt{}, sys_touch_off_cnt{};
};

/// Lists that a finger scrolls, three at once.
struct DragLists {
    Array<int, 3> drag_set_flg{}, drag_area_x{}, drag_area_y{}, drag_area_wh{}, drag_area_ht{};
    Array<int, 3> drag_area_x2{}, drag_area_y2{}, drag_area_wh2{}, drag_area_ht2{}, drag_start_x{};
    Array<int, 3> drag_start_y{}, drag_idx{}, drag_mode{}, drag_time{}, drag_key_area_max{};
    Array<int, 3> drag_key_area_xlen{}, drag_key_area_addx{}, drag_key_area_addy{};
    Array<int, 3> drag_key_area_width{}, drag_key_area_height{}, drag_key_area_ofx{};
    Array<int, 3> drag_key_area_ofy{}, drag_reset_flg{}, drag_end_x{}, drag_end_y{}, drag_wait{};
    Array<int, 3> drag_sub_dist_x{}, drag_sub_dist_y{};
    Array<int, 3> drag_btn_mode{}, drag_btn_stat{}, drag_btn_width{}, drag_btn_height{};
    Array<int, 3> drag_btn_list_all_num{}, drag_btn_retu{}, drag_btn_gyo{}, drag_btn_idx{};
    Array<int, 3> drag_btn_add_idx{}, drag_btn_spdx{}, drag_btn_spdy{}, drag_btn_addx{};
    Array<int, 3> drag_btn_addy{}, drag_btn_hoseix{}, drag_btn_hoseiy{}, drag_btn_hosei_addx{};
    Array<int, 3> drag_btn_hosei_addy{}, drag_btn_add_posx{}, drag_btn_add_posy{};
    Array<int, 3> drag_btn_select_idx{}, drag_btn_select_roll_cnt{};
    Array<int8_t, 3> dram_roll_move_flg{};
};

/// Keys drawn on the screen, up to 122, and the buttons of a gamepad.
struct VirtualKeys {
    Array<int64_t, 4> cancel_area_key{};
    Array<int8_t, 12> gpad_joy_data_idx{}, gpad_joy_act{}, gpad_joy_act_chk{};
    Array<bool, 12> gpad_button_selected{};
    Array<int16_t, 12> gpad_button_type{};
    Array<int, 12> m_SysKeyFlg{};
    Array<std::vector<int>, 10> check_key_dim_tbl{};
    Array<int64_t, 2> sys_on_key_buff{}, sys_off_key_buff{}, last_sys_key_buff{}, up_sys_key_buff{};
    Array<int64_t, 122, 16> sys_button_key{};
    Array<int64_t, 122> sys_req_release_req{};
    Array<int, 122, 2> sys_key_ana{};
    Array<int, 122> sys_button_set_idx{};
    Array<int, 122, 3, 2> sys_button_set_move{};
    Array<int, 122, 3> sys_buton_old_posi{};
    Array<int, 122> sys_key_proc{}, sys_key_draw_proc{};
    Array<int, 3> key_newx{}, key_newy{}, key_newidx{}, key_flgp{};
    int64_t old_key = 0;
    int back_sys_key_mode = -1, sys_key_clr_time = 0, l2r2_flg = 0, not_back_cnt = 0;
    int key_back_flg = 0, old_ev_time = 0, sys_key_old_cnt = 0, sys_key_old_cnt_w = 0;
    int key_up_down_flg = 0;
    float timeAmplitude = 0;
};

}  // namespace seirinki
