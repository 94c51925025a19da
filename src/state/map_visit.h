#pragma once

#include <vector>

#include "state/types.h"

namespace seirinki {

/// A hole in the floor: the cells that it covers, and the cell where a falling character lands.
struct Pit {
    int x, y, width, height, to_x, to_y;
};

/// A floor that moves between two cells. If it has a `flag`, it starts moving once that byte of the
/// save is set.
struct MovingFloor {
    int x, y, to_x, to_y, speed, pause, flag;
};

/// State that lasts for one visit to a map. `gctrl_gchr_init` (field/actors/character_table.h)
/// resets it to the defaults below, also after a save has been loaded. Values that have to last
/// longer belong in the save.
struct MapVisit {
    // Characters with a special role, as field character numbers; -1 = none.
    int16_t eveChrCnt = 0;
    int tboxIdx = -1;       ///< the first treasure box; the others follow it
    int worp_chr_idx = -1;  ///< the character that represents the warp touched by the party
    int mst_chr_idx = 229, mst_chr_cnt = 0, obj_chr_idx = 229, obj_chr_cnt = 0;
    int gchr_rinsetu_idx = -1;  ///< the character that the party can talk to across a table
    int gchr_talk_id = -1;
    int last_talked_to = -1;  ///< the character that the party last talked to
    /// Frames for which the confirm button can't start a conversation with `last_talked_to` again.
    int16_t talk_cooldown = 0;
    /// Frames for which the confirm button is ignored on the map after a text.
    int16_t confirm_cooldown = 0;
    int gchr_tbox_flg = 0, itemNumTbxTblMax = 0;
    int squ_hit_cnt = 0;

    // Warps and events. A warp or event doesn't start again while the party is still standing on
    // it.
    Array<int8_t, 120> worp_flg{};
    int worp_chr_cnt = 0, worp_hit_idx = 0, worp_ret = 0, now_worp_hit = 0;
    bool doors_created = false;
    int16_t now_hit_worp_idx = -1, now_hit_chr_num = -1;
    int bk_talk_id = -1, m_MoveHitEve = -1;
    int8_t worp_name_bk = -1, worp_bit_bk = -1;

    // What the player character is doing.
    int8_t movKey = 0, magTrg = 0, iniMesFlg = 0, jidou_muki = -1;
    int mov_vec = 0, mov_joy_old = 0;
    int player_walk_end_flg = 0, player_walk_end_flg_bk = 0;
    int cntPlayMoveStop = 0;  ///< frames in which the player tried to walk but was blocked
    int8_t ply_jmp_cnt = 0;
    int ply_hit_mst = 0;
    int pshChr = -1, pshCnt = -1;  ///< the block that is being pushed, and for how many frames
    int ply_act_flg = -1, ply_act_time_out = 0;  ///< the current jump or other action
    int ply_act_num = -1;                        ///< the character that is being carried
    int ply_sub_num = -1;  ///< the second character that the player controls; not used yet

    // Switching to the next party member as leader.
    int16_t top_chg_flg = 0, top_chg_wait = 0;
    int top_chg_x = -1, top_chg_y = -1, leader_tap_frame = 0;
    /// Frames for which the hint about the new leader has been shown.
    int16_t new_leader_hint_frames = 0;

    // The ground.
    int8_t dmg_yuka_chk = 0;
    /// Where the party last took damage from the ground.
    int16_t yuka_dam_posx = -1, yuka_dam_posy = -1, yuka_dam_ptn = -1;
    /// Direction + 1 in which a conveyor belt or ice moves each character, 0 = none.
    Array<int8_t, 229> ground_direction{};
    Array<int8_t, 229> fall_frame{};  ///< current frame of each character's fall, 0 = isn't falling
    /// Flags for each floor plate: 1 = it has been checked, 2 = the party is on it, 4 = other
    /// characters or objects are on it.
    Array<int8_t, 229> plate_flags{};
    /// Characters that other characters can walk on where there is no floor.
    std::vector<int16_t> kotei_flo_num;

    std::vector<Pit> pits;
    std::vector<MovingFloor> flo_thk_tbl;
    /// The rail on which the player is riding, and the progress along it, from 0 to 1.
    int rail = -1;
    float rail_progress = 0;
    bool is_moving_on_rail = false;  ///< the player is moving along a rail in this frame

    int ship_btn_ctrl_typ = 0;

    // What is drawn over the map.
    int16_t damage_display_frames = 0;  ///< frames for which the last damage is still shown
    int displayed_damage = 0;
    /// Frames since a new player could first walk; after a while, a hint explains how.
    int16_t walk_hint_frames = 0;
    int16_t run_hint_frames = 0;  ///< frames for which the hint about running has been shown
    /// Frames for which the button bar ignores late clicks that were meant for a battle.
    int16_t button_bar_cooldown = 0;
    /// Frames of the fade from black if a scene follows a battle.
    int16_t after_battle_fade_frames = 0;
};

}  // namespace seirinki
