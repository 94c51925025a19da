#pragma once

// Movement on the map.

#include "state/move_slot.h"
#include "state/types.h"

namespace seirinki {

/// The paths along which scripts move characters (up to 32 at the same time), and the call stack of
/// the script.
struct MovementScripts {
    Array<MoveSlot, 32> move_slots{};
    int move_chr_cnt = 0;  ///< number of slots in use
    /// While a message is shown: 0 = only characters with a path move, 1 = all.
    int move_act_flg = 0;
    /// Character whose event starts at the end of its path. Its number is then moved to
    /// `npc_eve_req`.
    int move_aft_eve = -1;
    int npc_eve_req = -1;
    int wk_scr_ofs_x = 0, wk_scr_ofs_y = 0, wk_scr_ofs_chr = 0;
    Array<int, 10> wk_scr_gosub{};
    int wk_scr_gosub_cnt = 0, wk_scr_gosub_chr = 0;
};

/// State of the walk to the position that the player tapped.
struct TapRoute {
    int16_t ply_next_pos_set_wait = 0, ply_next_pos_wait = 0, ply_next_pos_x = 0;
    int16_t ply_next_pos_y = 0, ply_next_pos_old_x = 0, ply_next_pos_old_y = 0;
    int16_t ply_next_key_dir_cnt = 0, ply_next_pos_disp_x = 0, ply_next_pos_disp_y = 0;
    int8_t ply_next_move_not_cnt = 0;
    int16_t ply_next_talk_id = 0;
    int64_t ply_next_pos_key = 0;
};

/// How the player steers the party's leader.
struct FieldControl {
    int key_dir_wait = 0, key_dir_wait_muki = 0;
    Array<int, 2> ply_fmov_x{}, ply_fmov_y{};
    Array<int8_t, 2> ply_fmov_muki{};
    Array<int16_t, 2> chr_ptn_lock_wait{}, ply_spd_chg{};
};

/// The player character and its surroundings on the map.
struct FieldState {
    int64_t chg_key_flg = 0, chg_key_flgw = 0;
    int plyIdx = 0;
    int map_haba = 0;
    int not_srip_cnt = 0;
    int scr_now_x = 0, scr_now_y = 0;
    int scr_stop_idx = 0, next_sroll_init = 0;
    int16_t scr_move_flg = 0;
    int16_t chr_make_pos_typ = 0;
    int8_t worpWalkOld = 0, first_suberi_flg = 0;
    int16_t chr_mov_x = 0, chr_mov_y = 0;
    Array<int16_t, 6> ply_act_mov_pos{}, ply_act_mov_sub{};
    Array<int16_t, 5000> atrWlk{}, atrWlkCnt{}, atrWlkSta{}, chgWlk{};
    int16_t atrWlkStiStart = 0;
    int atrCnt_hedge_hit = 0, atrCnt_L_hit = 0, atrCnt_blk_hit = 0;
    int map_hit_umi = 0, map_hit_base = 0;
};

}  // namespace seirinki
