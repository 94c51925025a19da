#pragma once

#include <vector>

#include "state/types.h"

namespace seirinki {

/// A hole in the floor: the cells that it covers, and the cell where a character who falls into it
/// lands.
struct MapFall {
    int x, y, width, height, to_x, to_y;
};

/// A floor that travels between two cells. If it has a `flag`, it starts only once that saved byte
/// is set.
struct MapFloor {
    int x, y, to_x, to_y, speed, pause, flag;
};

/// State that lasts for one visit to a map. `gctrl_gchr_init` (field/actors/character_table.h)
/// resets it to the defaults below, also when a saved game is loaded. Values that have to last
/// longer belong in the save areas.
struct MapVisit {
    // Characters with a special part, as field character numbers; -1 for none.
    int16_t eveChrCnt = 0;
    int tboxIdx = -1;       ///< the first treasure box; the others follow it
    int worp_chr_idx = -1;  ///< the character that represents the warp that the party has touched
    int mst_chr_idx = 229, mst_chr_cnt = 0, obj_chr_idx = 229, obj_chr_cnt = 0;
    int gchr_rinsetu_idx = -1;  ///< the character that the party can speak to across a table
    int gchr_talk_id = -1;
    int heard_id = -1;       ///< the character spoken to last
    int16_t heard_rest = 0;  ///< frames for which confirm doesn't start that talk again
    int16_t read_rest = 0;   ///< frames for which confirm is ignored on the map after a text
    int gchr_tbox_flg = 0, itemNumTbxTblMax = 0;
    int squ_hit_cnt = 0;

    // Warps and events. A warp or event that the party already stands on doesn't start again.
    Array<int8_t, 120> worp_flg{};
    int worp_chr_cnt = 0, worp_hit_idx = 0, worp_ret = 0, now_worp_hit = 0;
    bool doors_made = false;
    int16_t now_hit_worp_idx = -1, now_hit_chr_num = -1;
    int bk_talk_id = -1, m_MoveHitEve = -1;
    int8_t worp_name_bk = -1, worp_bit_bk = -1;

    // What the player character is doing.
    int8_t movKey = 0, magTrg = 0, iniMesFlg = 0, jidou_muki = -1;
    int mov_vec = 0, mov_joy_old = 0;
    int player_walk_end_flg = 0, player_walk_end_flg_bk = 0;
    int cntPlayMoveStop = 0;  ///< frames in which it tried to walk but couldn't move
    int8_t ply_jmp_cnt = 0;
    int ply_hit_mst = 0;
    int pshChr = -1, pshCnt = -1;  ///< the block being pushed, and for how many frames
    int ply_act_flg = -1, ply_act_time_out = 0;  ///< the jump or other action that is going on
    int ply_act_num = -1;                        ///< the character being carried
    int ply_sub_num = -1;  ///< the partner, while the player steers two characters

    // Changing the leader to the next member of the party.
    int16_t top_chg_flg = 0, top_chg_wait = 0;
    int top_chg_x = -1, top_chg_y = -1, leader_tapped_at = 0;
    /// Frames for which the hint about the new leader has been shown.
    int16_t another_leads_for = 0;

    // The ground.
    int8_t dmg_yuka_chk = 0;
    /// Where the ground hurt the party last.
    int16_t yuka_dam_posx = -1, yuka_dam_posy = -1, yuka_dam_ptn = -1;
    Array<int8_t, 229> ground_way{};     ///< direction + 1 in which a belt or ice moves it, 0 none
    Array<int8_t, 229> fall_frame{};     ///< frame of a character's fall, 0 while it isn't falling
    Array<int8_t, 229> pressed{};        ///< floor plates: bits 2 the party, 4 others stand on it
    std::vector<int16_t> kotei_flo_num;  ///< characters that serve as floor where there is none

    std::vector<MapFall> falls;
    std::vector<MapFloor> flo_thk_tbl;
    int rail = -1;  ///< the rail that the player rides, and the way done, from 0 to 1
    float rail_at = 0;
    bool rail_glides = false;  ///< the player moves along a rail in this frame

    int ship_btn_ctrl_typ = 0;

    // What is drawn over the map.
    int16_t harm_frames = 0;  ///< frames left in which the last damage is shown
    int harm_loss = 0;
    int16_t stood_frames = 0;  ///< frames since a new player could walk; then a hint explains how
    int16_t run_told_for = 0;  ///< frames for which the hint about running has been shown
    int16_t buttons_rest = 0;  ///< frames for which the bar ignores late clicks meant for a battle
    int16_t after_battle = 0;  ///< frames of the fade from black when a scene follows a battle
};

}  // namespace seirinki
