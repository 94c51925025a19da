#pragma once

// The battlers in a battle. Arrays with 15 elements are indexed by battler: first the party, then
// the enemies.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// The turn order: the queue, and how long each battler still has to wait. This struct is small, so
/// that the preview of the turn order can copy it and simulate the next turns.
struct Timeline {
    Array<int16_t, 15> btl_act_que_tbl{};
    Array<int, 15> btl_act_que_time_cnt{};
    Array<int16_t, 15> btl_chr_add_agl{};  ///< change of its speed, in percent
};

/// The position of each battler: first the party, then the enemies.
struct BattlerPositions {
    Array<int16_t, 15> btl_chr_pos{}, btl_chr_area{}, btl_chr_keep_area{};
    Array<int16_t, 15> btl_chr_down_x{}, btl_chr_down_y{}, btl_chr_cen_x{};
    Array<int16_t, 15> btl_chr_cen_y{};
    Array<int16_t, 15> btl_chr_init_tairetu{}, btl_chr_tairetu{}, btl_chr_tairetu_keep{};
};

/// HP and other points, stats and ailments of each battler.
struct BattlerStats {
    Array<int, 15> btl_chr_hp_keep{}, btl_chr_hp{}, btl_chr_hp_write{}, btl_chr_hp_max{};
    Array<int, 15> btl_chr_sp{}, btl_chr_sp_max{}, btl_chr_sp_write{}, btl_chr_bp_write{};
    Array<int, 15> btl_chr_bp_gauge_write{}, btl_chr_flg{}, btl_chr_flg2{}, btl_chr_flg3{};
    Array<int, 15> btl_chr_rerays_value{}, btl_chr_charge_add{}, btl_chr_heni_use_idx{};
    Array<int64_t, 15> dam_keep_tbl{};
    Array<int16_t, 15> btl_chr_atk{}, btl_chr_atk2{}, btl_chr_atk3{}, btl_chr_def{}, btl_chr_def2{};
    Array<int16_t, 15> btl_chr_def3{}, btl_chr_mnd{}, btl_chr_mnd2{}, btl_chr_mnd3{};
    Array<int16_t, 15> btl_chr_mdef{}, btl_chr_mdef2{}, btl_chr_mdef3{}, btl_chr_agl{};
    Array<int16_t, 15> btl_chr_agl2{}, btl_chr_agl3{}, paraDownSum{};
    Array<int, 15> btl_chr_stat{};
    Array<int16_t, 15> btl_chr_size{}, btl_hitogata_idx{}, btl_chr_turn{}, btl_chr_skill{};
    Array<int16_t, 15> btl_chr_img_no{}, btl_chr_col_no{}, btl_chr_add_str{}, btl_chr_add_def{};
    Array<int16_t, 15> btl_chr_add_mnd{}, btl_chr_add_mdef{}, btl_chr_add_str2{};
    Array<int16_t, 15> btl_chr_add_def2{}, btl_chr_add_agl2{}, btl_chr_add_mnd2{};
    Array<int16_t, 15> btl_chr_add_mdef2{}, btl_chr_atk_keep{}, btl_chr_def_keep{};
    Array<int16_t, 15> btl_chr_mnd_keep{}, btl_chr_mdef_keep{}, btl_chr_agl_keep{};
    Array<int16_t, 15> btl_chr_atk_keep2{}, btl_chr_def_keep2{}, btl_chr_mnd_keep2{};
    Array<int16_t, 15> btl_chr_mdef_keep2{}, btl_chr_agl_keep2{};
};

/// How each battler is shown: size, colour, and movements and rotations over time.
struct BattlerAppearance {
    Array<int16_t, 15> btl_chr_width{}, btl_chr_height{}, btl_chr_dam_posY{}, btl_chr_pos_ofs_x{};
    Array<int16_t, 15> btl_chr_alpha{}, btl_chr_act_cnt{};
    Array<float, 15> btl_chr_alpha_now{};
    Array<int16_t, 15> btl_chr_dam_ofx{}, btl_chr_dam_ofy{};
    Array<float, 15, 3> btl_chr_col{}, btl_chr_scale{}, btl_nakama_scale{}, btl_chr_scale_kp{};
    Array<int8_t, 15, 60> btl_chr_stat_counter{}, btl_stat_chk_start_cnt{}, btl_stat_chk_max_cnt{};
    Array<int8_t, 15> btl_chr_skill_tag{};
    Array<int16_t, 15> btl_chr_lv{};
    Array<int8_t, 9> btl_emy_tag_thk{};
    Array<int8_t, 9> btl_emy_zoku{};
    Array<int, 9, 8> btl_emy_act_keep{};
    Array<int8_t, 15> btl_chr_vector{};
    Array<int16_t, 15> over_kill_num{};
    Array<int8_t, 15> renkei_atk_chr_idx{}, skl_count{};
    Array<bool, 15, 6> nor_atk_hit_flg{}, nor_atk_cri_flg{};
    Array<bool, 15, 2> btl_stat_chg_efe_req_flg{};
    Array<bool, 15, 6> renkei_atk_clr_flg{};
    Array<int16_t, 15> btl_chr_kisuu_turn_cnt{};
    Array<int16_t, 30, 5> btl_chr_alpha_req{};
    Array<int16_t, 30, 4> btl_chr_destroy_req{};
    Array<int16_t, 30, 7> btl_chr_color_req{};
    Array<int16_t, 60, 7> btl_chr_trans_req{};
    Array<Vec3, 60, 2> btl_chr_trans_reqf{};
    Array<int16_t, 30, 4> btl_chr_rotate_req{};
    Array<Quat, 30, 2> btl_chr_rotate_reqf{};
    Array<int16_t, 30, 4> btl_chr_scale_req{};
    Array<Vec3, 60, 2> btl_chr_scale_reqf{};
    Array<float, 6, 6> btl_chr_pos_dat{};
    Array<ObjAniReq, 36> btl_obj_ani_req{};
    Array<int8_t, 36, 3> chr_ani_end_req{};
};

/// The targets of an action, and the damage they take.
struct BattleTargets {
    Array<int16_t, 15> btl_master_idx{};
    Array<int, 15> tag_idx{};
    Array<bool, 15> btlCriticalFlgKeep{}, btlCriticalDrawReqFlg{}, btlJakutenDrawReqFlg{};
    int16_t btlTagRange = 0;
    Array<int8_t, 4> shortTimeDrawObjectValue{};
    Array<bool, 4> isSTDrawObjLoad{};
    Array<int16_t, 500, 9> req_dam_tbl{};
    Array<int16_t, 15> btl_random_tag_tbl{};
    Array<int16_t, 9, 5> btl_emy_skill{};
    Array<bool, 15> btlSkillKoukaChk{};
    Array<int16_t, 9> btl_emy_thk{};
    int16_t atc_end_idx = 0;
    std::string btl_msg_log_tbl, btl_msg_log_tbl2;
    int16_t btl_msg_log_time = 0, btl_msg_log_time2 = 0;
    bool btl_skl_msg_flg = false;
    bool big_emy_flg = false;
    Array<bool, 9, 5> kp_idaten_emy_flg{}, kp_big_emy_flg{};
    int btl_keep_hp = 0, btl_keep_bp = 0;
    Array<int8_t, 9> area_emy_idx_tbl{};
};

/// The followers who walk behind the leader on the map, and the order in which characters are
/// drawn.
struct Followers {
    Array<int16_t, 6> fairy_x{}, fairy_y{}, fairy_narabi{};
    Array<int16_t, 235> chr_sort_tbl{};
    Array<int8_t, 84> fairy_vec_muki{};
    Array<int16_t, 84> fairy_log_x{}, fairy_log_y{};
    Array<int16_t, 6> fairy_h{};
    Array<int16_t, 84> fairy_log_h{};
};

}  // namespace seirinki
