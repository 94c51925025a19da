#pragma once

// What the rooms share about drawing. Requests and materials are the renderer's own.

#include <string>

#include "state/types.h"

namespace seirinki {

/// Texture slots, by slot number.
struct Textures {
    Array<bool, 200> isTexLoadSuccess{}, cobj_tex_del_flg{};
    Array<int, 200> tex_width{}, tex_height{};
    Array<std::string, 200> keep_read_tex_name{};
    Array<int8_t, 256> img_load_type{};
};

/// Eleven layers of the picture, 1 to 11, each with a camera.
struct Layers {
    Array<float, 12> layer_zoom{}, gcam_zomm_keep{}, gcam_keepCamPosX{}, gcam_keepCamPosY{};
    Array<bool, 12> gcam_orthographic_mode{};
    int cam_layer = 0, set_col_per = 100, notchScreen = 0, final_gage_len = -1, old_font_size = -1;
    int draw_pos_bai_flg = 0, draw_cut_bai_flg = 0, text_mat_type = 0, font_reset_flg = 0;
    int text_font_start_flg = 0, idxSaveCharMsg = -1;
    bool is701SH = false;
    static constexpr int NameINputCamera = 3, GatyaEffectCamera = 3, OPT_PTN = 1352;
    static constexpr int OPT_PTN_X = 172, OPT_PTN_Y = 133, nPoly = 6, nMax = 5;
    Colour yugata_color{0.3f, 0, 0.5f, 1}, def_color{0, 0, 0, 0};
};

/// Effects asked for, up to 200.
struct Effects {
    Vec3 _cam{}, now_act_ply_pos{}, now_act_ply_scale{}, now_tag_pos{};
    Quat _rot{1, 0, 0, 0};
    float field_of_view = 0, ply_speed = 1, old_ply_speed = 1, req_efe_delay = 0, req_efe_size = 1;
    float efe_mov_chr_ofs_x = 0;
    int req_efe_idx = 0, req_efe_idx2 = 0, requestEfectCounter = 0, cam_shake_time = 0;
    uint8_t now_act_ply_obj_idx = 0, star_efe_destroy = 0, zoom_normal_flg = 0;
    int8_t back_shake = 0;
    std::string now_ply_motion_name, del_motion_name;
    ObjectRef now_tag_obj{};
    bool link2Flag = false, cam_shake_flg = false, req_star3_efe_delete = false;
    bool menuEfeAllDestroyFlg = false, game_btl_flg = false;
    Array<Vec3, 200> efe_buff_hatudou_pos{}, efe_buff_target_pos{}, kp_now_act_ply_pos{};
    Array<Vec3, 200> kp_now_act_ply_scale{};
    Array<uint8_t, 200> kp_now_act_ply_obj_idx{};
    Array<ObjectRef, 200> kp_now_act_ply_obj{};
    Array<std::string, 200> kp_now_ply_motion_name{};
    Array<bool, 3> cam_flush_flg{};
    Array<uint8_t, 3> cam_flush_num{}, cam_flush_tim{};
    Array<Colour, 3> cam_flush_col{};
    Array<bool, 200> efe_request_end_flg{};
    Array<int8_t, 200> efe_buff_data_mode{}, efe_buff_data_act_mode{}, efe_buff_data_mo_flg{};
    Array<int16_t, 200> efe_buff_data_mk_wait{};
    Array<float, 200> efe_buff_data_size{};
};

}  // namespace seirinki
