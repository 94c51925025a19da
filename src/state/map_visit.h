#pragma once

#include <vector>

#include "state/types.h"

namespace seirinki {

/// Where those come down who fall into a hole: cells of the hole, and the cell below it.
struct MapFall {
    int x, y, width, height, to_x, to_y;
};

/// A floor that travels between two cells. With a `flag` it waits until that saved byte is set.
struct MapFloor {
    int x, y, to_x, to_y, speed, pause, flag;
};

/// What holds for one visit of a map. `gctrl_gchr_init` (field/actors/character_table.h) sets it
/// back to what stands here, also when a saved game goes on: whatever has to live longer belongs
/// into the save areas.
struct MapVisit {
    // Who is there, by field character; -1 for nobody.
    int16_t eveChrCnt = 0;
    int tboxIdx = -1;       ///< the first treasure box
    int worp_chr_idx = -1;  ///< stands in for the warp that the party has touched
    int mst_chr_idx = 229, mst_chr_cnt = 0, obj_chr_idx = 229, obj_chr_cnt = 0;
    int gchr_rinsetu_idx = -1;  ///< may be spoken to across a table
    int gchr_talk_id = -1;
    int heard_id = -1;       ///< who was spoken to last, and for how many frames they rest: who
    int16_t heard_rest = 0;  ///< presses once too often doesn't hear the same again
    int16_t read_rest = 0;   ///< frames in which the key that has read to the end means nothing
    int gchr_tbox_flg = 0, itemNumTbxTblMax = 0;
    int squ_hit_cnt = 0;

    // Warps and events: one that the party stands on doesn't begin again.
    Array<int8_t, 120> worp_flg{};
    int worp_chr_cnt = 0, worp_hit_idx = 0, worp_ret = 0, now_worp_hit = 0;
    bool doors_made = false;
    int16_t now_hit_worp_idx = -1, now_hit_chr_num = -1;
    int bk_talk_id = -1, m_MoveHitEve = -1;
    int8_t worp_name_bk = -1, worp_bit_bk = -1;

    // What the player does.
    int8_t movKey = 0, magTrg = 0, iniMesFlg = 0, jidou_muki = -1;
    int mov_vec = 0, mov_joy_old = 0;
    int player_walk_end_flg = 0, player_walk_end_flg_bk = 0;
    int cntPlayMoveStop = 0;  ///< frames in which it tried to walk and didn't move
    int8_t ply_jmp_cnt = 0;
    int ply_hit_mst = 0;
    int pshChr = -1, pshCnt = -1;  ///< the block that is being pushed, and for how long
    int ply_act_flg = -1, ply_act_time_out = 0;  ///< a jump or another action
    int ply_act_num = -1;                        ///< who is carried
    int ply_sub_num = -1;                        ///< the partner, while there are two to be steered

    // The next member of the party comes to the front.
    int16_t top_chg_flg = 0, top_chg_wait = 0;
    int top_chg_x = -1, top_chg_y = -1, leader_tapped_at = 0;
    int16_t another_leads_for = 0;  ///< frames, until it has been explained

    // The ground.
    int8_t dmg_yuka_chk = 0;
    int16_t yuka_dam_posx = -1, yuka_dam_posy = -1, yuka_dam_ptn = -1;  ///< where it hurt last
    Array<int8_t, 229> ground_way{};     ///< belts and ice: the facing in which it carries, + 1
    Array<int8_t, 229> fall_frame{};     ///< of who is falling
    Array<int8_t, 229> pressed{};        ///< floor plates: who stands there
    std::vector<int16_t> kotei_flo_num;  ///< things that make a floor where there is none

    std::vector<MapFall> falls;
    std::vector<MapFloor> flo_thk_tbl;
    int rail = -1;  ///< that the player rides on, and how far, from 0 to 1
    float rail_at = 0;
    bool rail_glides = false;  ///< in this frame

    int ship_btn_ctrl_typ = 0;

    // What is shown over the map.
    int16_t harm_frames = 0;  ///< left of the last harm
    int harm_loss = 0;
    int16_t stood_frames = 0;  ///< since somebody new to the game could walk
    int16_t run_told_for = 0;  ///< frames, until it has been explained or the party has run
    int16_t buttons_rest = 0;  ///< frames: who clicked on at the end of a battle meant no button
    int16_t after_battle = 0;  ///< frames in which a scene comes out of the dark behind it
};

}  // namespace seirinki
