#pragma once

// The state of the current map.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// The layers of the map, and the scroll positions of its two views.
struct MapLayers {
    int16_t map_size_x = 0, map_size_y = 0, map_move_ofs_x = 0, map_move_ofs_y = 0;
    int16_t map_area_addx = 0, map_area_addy = 0;
    Array<int8_t, 300, 300> map_emy_data{};
    Array<int16_t, 300, 300> map_ex_data{}, map_ex2_data{};
    Array<int16_t, 300, 300> map_ex_data_hit{};
    Array<int16_t, 300, 300> map_ex_data2{}, map_ex_data2_hit{};
    Array<int16_t, 300, 300> mapMoveData{};
    int16_t map_cel_size = 0, map_cel_line_x = 0;
    int16_t mini_map_pos = 0;
    int8_t mini_map_wait = 0;
    int16_t map_emy_flg = 0;
    int all_scr_size = 0, scr_loop_flg = 0, scr_x = 0;
    int scr_y = 0;
    bool isMini44DrawArea = false;
    int scr_min_x = 0, scr_min_y = 0, scr_max_x = 0, scr_max_y = 0, scr_min_base_x = 0;
    int scr_min_base_y = 0, scr_max_base_x = 0, scr_max_base_y = 0;
    int8_t ippoEncWait = 0;
    int scr_put_dot_size_x = 0, scr_put_dot_size_y = 0, scr_ofs_x = 0, scr_ofs_y = 0;
    int v2_scr_chr = 0;
    Array<int, 2> v2_scr_x{}, v2_scr_y{}, v2_scr_min_x{}, v2_scr_min_y{}, v2_scr_max_x{};
    Array<int, 2> v2_scr_max_y{}, v2_scr_ofs_x{};
    Array<int, 2> v2_scr_ofs_y{}, v2_scr_put_dot_size_x{}, v2_scr_put_dot_size_y{};
    int8_t scr_stop_cnt = 0;
    Array<int16_t, 50, 4> scr_stop{};
    int map_emy_data_x_ed = 0, map_emy_data_y_ed = 0;
    int mapNum = 0, fldNum = 0, plaNum = 0;
};

/// The warp points of the map, and a warp that starts once a fade has ended.
struct WarpPoints {
    Array<int16_t, 120> worp_x{}, worp_y{};
    Array<int, 120> worp_atr_size_x{}, worp_atr_size_y{};
    Array<int8_t, 120> worp_muki{}, worp_height{}, worp_para_cnt{};
    Array<int, 120, 4> worp_para{};
    Array<int8_t, 120> worp_map_name{}, worp_bit_num{}, worp_type{};
    Array<int, 120> worp_target_atr_size_x{}, worp_target_atr_size_y{};
    int8_t efe_wait_pha = 0, efe_wait_worp_muki = 0;
    int16_t efe_wait_worp_x = 0, efe_wait_worp_y = 0;
};

/// The position of the view, the name of the place, and the objects that the map's script has
/// created.
struct MapView {
    int8_t encounter_init_flg = 0, niku_reset_cancel_flg = 0;
    int view_x = 0, view_y = 0, view_object_x = 0, view_object_y = 0;
    int view_spd = 0, view_start_x = 0, view_start_y = 0, view_time = 0, view_count = 0;
    int16_t map_name_x = 0, map_name_y = 0;
    std::string map_draw_req_name;
    int map_name_idx = 0, map_name_idx2 = 0;
    int8_t map_name_pha = 0;
    int map_name_cnt = 0, map_name_cnt_ofs = 0;
    int8_t map_name_cancel = 0;
    bool isTopMsgMapNameSet = false;
    int mini_map_alpha = 0;
    int16_t makFlgCnt = 0, makSprCnt = 0, makChrOfsCnt = 0;
    Array<int16_t, 120> makMapOfsSX{}, makMapOfsSY{}, makMapOfsADDX{}, makMapOfsADDY{};
    Array<int16_t, 120> makMapOfsADDAREAX{}, makMapOfsADDAREAY{}, makMapOfsSZX{}, makMapOfsSZY{};
    Array<int, 229> makFlgIdx{};
    Array<int, 200> makSprIdx{};
    int makWorpCnt = 0;
    Array<int, 120> makWorpIdx{};
    int makMstCnt = 0;
    Array<int, 10> makMstIdx{};
    int makObjCnt = 0;
    Array<int, 60> makObjIdx{};
    int makParCnt = 0;
    Array<int, 64> makParDat{};
    float bk_layer_zoom = 0;
    int8_t mini_map_draw_wait = 0;
    Array<int8_t, 4, 2> map_item_max_keep_tbl{};
    int map_png_idx = 0, map_scale = 0;
};

/// Clouds, shadows, the airship and other objects that are drawn above the map.
struct MapObjects {
    bool shadow_use_flg = false, shadowOffBtlFlg = false, isAutoSaveRestart = false;
    int16_t efe_end_next_pha = 0;
    int8_t map_top_obj_on = 0;
    int16_t map_top_obj_make_time = 0;
    Array<int8_t, 400> map_top_obj_use{};
    Array<float, 400> map_top_obj_x{}, map_top_obj_y{};
    Array<int, 400> map_top_obj_ptn{};
    Array<float, 400> map_top_obj_spdx{}, map_top_obj_spdy{};
    Array<int16_t, 400> map_top_obj_alpha{};
    int scr_work32 = 0, ship_chk_cancel = 0;
    int16_t air_ship_obj_x = 0, air_ship_obj_y = 0;
    int16_t top_draw_cnt = 0;
    Array<int, 2> top_draw_idx{}, top_draw_x{}, top_draw_y{};
    Array<int16_t, 2> top_draw_pat{};
    Array<int, 2> top_draw_alpha{}, top_draw_rgb_alpha{};
    Array<int16_t, 2> top_draw_mode{};
    int16_t air_ship_ofy = 0;
    int8_t air_ship_addy = 0;
};

/// Value in `map_dat_heightMLC` for cells without a bridge above them.
inline constexpr int8_t kNoCrossing = 99;

/// Tile and height of each cell, and the parts of the map that are drawn above its characters.
struct MapCells {
    Array<int, 300, 300> map_data{}, map_data_put{};
    Array<int8_t, 300, 300> map_dat_height{}, map_dat_heightMLC{};
    std::vector<Array<int16_t, 4>> map_dat_put_parts, map_dat_put_k_parts, map_dat_put_k2_parts;
    std::vector<Array<int16_t, 4>> map_dat_put_k3_parts;
    std::vector<Array<int16_t, 4>> map_dat_put_mlc1_parts;
    std::vector<Array<int16_t, 4>> map_dat_put_mlc2_parts;
    bool map_convert_flg = false;
    Array<int16_t, 20, 4> mini_map_sisetu_data_tbl{};
    int8_t mini_map_sisetu_data_idx = 0;
};

}  // namespace seirinki
