#pragma once

// Movement on the map.

#include "state/move_slot.h"
#include "state/types.h"

namespace seirinki {

/// The ways on which scripts send people (32 at once), and what a script's calls remember.
struct MovementScripts {
    Array<MoveSlot, 32> move_slots{};
    int move_chr_cnt = 0;   ///< slots in use
    int move_act_flg = 0;   ///< only those with a way act while a message is shown
    int move_lop_chr = -1;  ///< walks around and around until the player ends it
    int move_aft_eve = -1;  ///< whose event begins when their way ends, then `npc_eve_req`
    int npc_eve_req = -1;
    int wk_scr_ofs_x = 0, wk_scr_ofs_y = 0, wk_scr_ofs_chr = 0;
    Array<int, 10> wk_scr_gosub{};
    int wk_scr_gosub_cnt = 0, wk_scr_gosub_chr = 0, wk_scr_gosub_ret_key = 0;
    bool btl_start_mov = false;
};

/// The way to the place that was tapped.
struct TapRoute {
    int16_t ply_next_pos_set_wait = 0, ply_next_pos_wait = 0, ply_next_pos_x = 0;
    int16_t ply_next_pos_y = 0, ply_next_pos_old_x = 0, ply_next_pos_old_y = 0;
    int16_t ply_next_key_dir = 0, ply_next_key_dir_cnt = 0, ply_next_pos_start_x = 0;
    int16_t ply_next_pos_start_y = 0, ply_next_pos_disp_x = 0, ply_next_pos_disp_y = 0;
    int16_t ply_next_hosei_x = 0, ply_next_hosei_y = 0;
    int8_t ply_next_move_not_cnt = 0;
    int16_t ply_next_talk_id = 0;
    int64_t ply_next_pos_key = 0;
};

/// How the player is steered.
struct FieldControl {
    int key_dir_wait = 0, key_dir_wait_muki = 0;
    Array<int, 4, 4> chkID{};
    Array<int8_t, 4> savVer{};
    int16_t view_char = 0;
    Array<int, 2> ply_fmov_x{}, ply_fmov_y{}, ply_fmov_spd{};
    Array<int8_t, 2> ply_fmov_muki{};
    Array<int16_t, 2> chr_ptn_lock_wait{}, ply_spd_chg{}, ply_dam{};
};

/// What the player is doing on the map.
struct FieldState {
    int64_t chg_key_flg = 0, chg_key_flgw = 0;
    int plyIdx = 0, ply_sub_num = 0, ply_npc_num = 0, ply_npc_img = 0, ply_npc_muki = 0;
    int now_mov_flg = 0, map_haba = 0, game_think_cnt = 0, local_map_jmp = 0, worpPosAddX = 0;
    int worpPosAddY = 0, OldmapNum = 0, map_continue_flg = 0, player_walk_end_flg_bk = 0;
    int gchr_talk_id = 0, move_masu_flg = 0, worp_ret = 0, omori_wit = 0, omori_wit_old = 0;
    int brkChrIdx = 0, squ_hit_cnt = 0, pshCnt = 0, bk_talk_id = 0, not_srip_cnt = 0, old_speed = 0;
    int chr_ind_spd = 0, throw_ofs = 0, scr_now_x = 0, scr_now_y = 0, add_scr_x = 0, add_scr_y = 0;
    int scr_stop_idx = 0, next_sroll_init = 0, ply_hit_mv_cnt = 0, nuru_vec = 0;
    int16_t nuru_xw = 0, nuru_yw = 0;
    int now_worp_hit = 0;
    int16_t null_parts_map_num = 0, scr_move_flg = 0;
    int worpPosXSub = 0, worpPosYSub = 0;
    int16_t worpMukiSub = 0, now_chr_worp_flg = 0, now_hit_worp_idx = 0, now_hit_chr_num = 0;
    int16_t chr_disp_off_x = 0, chr_disp_off_y = 0, last_sepa_cnt = 0, msg_next_lock = 0;
    int16_t chr_make_pos_typ = 0;
    int8_t worpWalkOld = 0, move_add_muki = 0, first_suberi_flg = 0, play_lock_cnt = 0;
    int8_t chr_ind_muki = 0;
    int16_t chr_mov_x = 0, chr_mov_y = 0;
    int ply_efe_num = 0, ply_efe_cnt = 0;
    int16_t chr_eve_pos_x = 0, chr_eve_pos_y = 0;
    Array<int16_t, 2> chr_eve_pos_fall_x{}, chr_eve_pos_fall_y{};
    int16_t chr_eve_fal_siz = 0;
    int8_t ply_fal_flg = 0;
    int ply_act_flg = 0, ply_act_num = 0, old_ply_act_num = 0, ply_act_time_out = 0;
    Array<int16_t, 6> ply_act_mov_pos{}, ply_act_mov_sub{};
    Array<int, 2> oldMapX{}, oldMapY{};
    int ply_srp_cnt = 0, ply_hit_mst = 0;
    int8_t ply_ent_flg = 0, ply_srp_flg = 0, ply_jmp_cnt = 0;
    Array<int, 2> ply_slw_cnt{};
    int flo_start_idx = 0;
    int16_t flo_idx_max = 0;
    int8_t flo_ply_sub_flg = 0, lif_thw_flg = 0;
    Array<int16_t, 5000> atrWlk{}, atrWlkCnt{}, atrWlkSta{}, chgWlk{};
    int16_t atrWlkStiStart = 0, chgWlkCnt = 0;
    int atrCnt_hedge_hit = 0, atrCnt_L_hit = 0, atrCnt_blk_hit = 0;
    bool map_parts_up2_flg = false;
    int draw_fall_line = 0;
    Array<int, 2> draw_fall_line_fall{};
    int map_hit_umi = 0, map_hit_base = 0;
};

}  // namespace seirinki
