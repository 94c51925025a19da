#pragma once

// Characters on the map. Arrays with 229 elements are indexed by field character number.

#include "state/types.h"

namespace seirinki {

/// Image of party member 0 on the map. The images of the other members follow. The image of the
/// leader is also stored in `image_ptn[1]`.
inline constexpr int kFirstMemberImage = 139;

/// All characters and objects on the map.
struct FieldCharacters {
    int16_t bk_HenMsgGamNum = 0;
    bool IsGchrPlyMove = false;
    int ply_move_wait = 0;
    Array<int, 229> gchr_atr_size_x{}, gchr_atr_size_y{}, gchr_flg{}, gchr_flg2{};
    Array<int16_t, 229> gchr_x{}, gchr_y{}, gchr_make_base_x{}, gchr_make_base_y{};
    Array<int16_t, 229> gchr_ofy{};
    Array<int8_t, 229> gchr_ofy_tim{};
    Array<int, 229> gchr_z{};
    Array<int, 229> gchr_old_z{};
    Array<int16_t, 229> gchr_object_x{}, gchr_object_y{};
    Array<int, 229> gchr_object_z{};
    Array<int, 229> gchr_bef_z{};
    Array<int16_t, 229> gchr_add_pru{}, gchr_kubifuri_cnt{}, gchr_kubifuri_wait{};
    Array<int, 229> gchr_pyon_wait{}, gchr_pyon_wait_add{};
    Array<int16_t, 229> gchr_start_x{}, gchr_start_y{};
    Array<int, 229> gchr_curve_count{}, gchr_curve_time{}, gchr_curve_mode{};
    int event_after_chk_time = 0;
    Array<ObjectRef, 229> gchr_efe_obj{};
    Array<int8_t, 229> gchr_add_pru_cnt{}, gchr_rot_add{}, gchr_rot_muki{};
    Array<int16_t, 229> gchr_image_num{};
    Array<int8_t, 229> gchr_char_type{}, gchr_muki{};
    Array<int, 229> gchr_muki_cnt{}, gchr_muki_add{};
    Array<int16_t, 229> gchr_object_muki{}, gchr_object_muki_add{};
    Array<int8_t, 229> gchr_object_muki_cnt{}, gchr_object_muki_wait{}, gchr_move_muki{};
    Array<int8_t, 229> gchr_move_type{}, gchr_ofs_x{}, gchr_ofs_y{};
    Array<int16_t, 229> gchr_make_x{}, gchr_make_y{};
    Array<int, 229> gchr_make_z{};
    Array<int16_t, 229> gchr_spd{};
    Array<int8_t, 229> gchr_ptn_cnt{}, gchr_make_muki{}, gchr_old_move{}, gchr_think_cnt{};
    Array<int8_t, 229> gchr_act_cnt{}, gchr_eve{}, gchr_fuk{};
    Array<int16_t, 229> gchr_fuk_mode{};
    Array<int8_t, 229> gchr_fuk_move_cnt{}, gchr_ang_wait{};
    Array<int8_t, 229> gchr_ang_wait_cnt{}, gchr_ang_cnt{}, gchr_ang_idx{}, gchr_ang{};
    Array<int8_t, 229> gchr_make_ang{};
    Array<int8_t, 229> gchr_rot_add_frame{}, gchr_rot_add_frame_add{};
    Array<int, 229> gchr_add_z{}, gchr_add_zspd{};
    int16_t ply_old_x = 0, ply_old_y = 0;
    Array<int8_t, 229> gchr_stp_cnt{};
    Array<int16_t, 229> gchr_hp{};
    Array<int8_t, 229> gchr_spc_type{};
    Array<int, 229> gchr_para1{};
    Array<int8_t, 229> gchr_blend_add_cnt{}, gchr_blend_add_num{};
    Array<int, 229> gchr_scale_wait_cnt{};
    Array<float, 229> gchr_scaleW{};
    Array<int, 229> gchr_scaleW_cnt{};
    Array<float, 229> gchr_scaleW_add{}, gchr_scaleH{};
    Array<int, 229> gchr_scaleH_cnt{};
    Array<float, 229> gchr_scaleH_add{}, gchr_make_scaleW{}, gchr_make_scaleH{};
    Array<int, 229> gchr_color_wait_cnt{};
    Array<Colour, 229> gchr_color{}, gchr_color_add{};
    Array<int, 229> gchr_color_cnt{};
};

/// An object thrown in a scene, which flies in an arc.
struct ThrownObject {
    int image = 0;  ///< image number, 0 = unused entry
    int from_x = 0, from_y = 0, to_x = 0, to_y = 0;
    int target = -1;  ///< field character that the object hits, -1 = none
    int frame = 0, frames = 0;
};

/// Images of the things that characters wear and carry in a scene, and of their poses. 0 = none.
struct FieldProps {
    Array<int16_t, 229> gchr_worn{}, gchr_carried{};
    Array<int16_t, 229> gchr_pose{};  ///< shown instead of the character's normal image
    /// If a thread is drawn from this character's hand to another character's hand, the number + 1
    /// of the other character.
    Array<int16_t, 229> gchr_thread{};
    Array<ThrownObject, 12> thrown_objects{};
};

/// Speed, behaviour and shaking of the characters on the map.
struct FieldBodies {
    Array<int, 229> gchr_spd_y{};
    Array<int16_t, 229> gchr_wait_cnt{}, gchr_think_val{};
    Array<int8_t, 229> gchr_bur_chr{}, gchr_talk_flg{}, gchr_spc{}, gchr_alpha{};
    Array<int8_t, 229> gchr_out_cnt{};
    Array<int8_t, 229, 4> gchr_height{};
    Array<int8_t, 229> gchr_rot_add_cnt{}, gchr_furu_idx{}, gchr_furu_cnt{}, gchr_furu_wait{},
        gchr_furu_wait_cnt{}, gchr_furu_muki{};
};

}  // namespace seirinki
