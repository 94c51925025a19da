#include "field/actors/character_table.h"

#include <algorithm>

#include "field/actors/balloons.h"
#include "field/actors/boxes.h"
#include "field/actors/crossings.h"
#include "field/actors/hits.h"
#include "field/actors/map_sprites.h"
#include "field/actors/rides.h"
#include "field/actors/tap_walk.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kRouteCell = 30, kFixed = 65536;

void clear_looks(GameLib& app) {
    app.gchr_flg.fill(0);
    app.gchr_flg2.fill(0);
    for (auto* scale :
         {&app.gchr_scaleW, &app.gchr_scaleH, &app.gchr_make_scaleW, &app.gchr_make_scaleH}) {
        scale->fill(1);
    }
    app.gchr_scaleW_add.fill(0);
    app.gchr_scaleH_add.fill(0);
    app.gchr_scale_wait_cnt.fill(0);
    app.gchr_scaleW_cnt.fill(0);
    app.gchr_scaleH_cnt.fill(0);
    app.gchr_color.fill(Colour(1));
}

/// Nobody is acted upon: no push, slide, fall, lift or talk goes on.
void forget_actions(GameLib& app) {
    app.pshCnt = app.pshChr = -1;
    app.ply_ent_flg = app.ply_srp_flg = app.ply_jmp_cnt = 0;
    app.ply_sub_num = app.ply_srp_cnt = app.ply_hit_mst = 0;
    app.chr_eve_fal_siz = 0;
    app.ply_act_flg = app.ply_act_num = app.old_ply_act_num = -1;
    constexpr int kFalling = 5;
    if (app.ply_efe_num != kFalling) app.ply_efe_num = app.ply_efe_cnt = -1;
    app.draw_fall_line = 0;
    app.draw_fall_line_fall.fill(0);
    app.flo_idx_max = 0;
    app.flo_ply_sub_flg = app.lif_thw_flg = 0;
    if (app.gchr_talk_id != -1) app.gchr_talk_flg[app.gchr_talk_id] = -1;
    app.gchr_talk_id = -1;
    app.sys->cntPlayMoveStop = 0;
    app.sys->m_PlyActSeReqPool = -1;
}

void forget_warps(GameLib& app) {
    app.worp_chr_idx = -1;
    app.worp_flg.fill(0);
    app.now_hit_worp_idx = app.now_hit_chr_num = app.worpMukiSub = -1;
    app.worpPosXSub = app.worpPosYSub = -1;
    app.worpPosAddX = app.worpPosAddY = 0;
    app.worp_name_bk = app.worp_bit_bk = -1;
    app.bk_talk_id = -1;
}

/// A hurting floor that the party stood on goes on hurting after a battle.
void recall_hurting_floor(GameLib& app) {
    app.yuka_dam_posx = app.yuka_dam_posy = app.yuka_dam_ptn = -1;
    const int pattern = get(app, place::hurt_tile);
    if (pattern < 1) return;
    app.yuka_dam_posx = static_cast<std::int16_t>(get(app, place::hurt_tile_x));
    app.yuka_dam_posy = static_cast<std::int16_t>(get(app, place::hurt_tile_y));
    app.yuka_dam_ptn = static_cast<std::int16_t>(pattern);
    set(app, place::hurt_tile, 0);
}

}  // namespace

int step_length(const GameLib& app) {
    return app.sys->cel_move_cnt > 0 ? kCell / app.sys->cel_move_cnt : 0;
}

void gctrl_gchr_init(GameLib& app) {
    app.sys->gchr_rinsetu_idx = -1;
    app.move_masu_flg = 0;
    app.chr_disp_off_x = app.chr_disp_off_y = 0;
    app.omori_wit = app.omori_wit_old = -1;
    app.movKey = app.magTrg = app.play_lock_cnt = app.iniMesFlg = 0;
    set(app, place::no_save_area, 0);
    app.selEqu = app.selItm = app.selMnu = app.selSys = app.mnuFlg = 0;
    app.brkChrIdx = -1;
    app.squ_hit_cnt = 0;
    app.item_chk_cnt = 1;
    clear_looks(app);
    app.eveChrCnt = 0;
    app.tboxIdx = -1;
    app.mov_vec = 0;
    app.mov_joy_old = 0;
    app.player_walk_end_flg = app.player_walk_end_flg_bk;
    app.player_walk_end_flg_bk = 0;
    for (auto& column : app.map_data) {
        for (int& cell : column) cell &= ~0x2000;
    }
    app.next_sroll_init = 2;
    app.scr_x = app.scr_y = -9999;
    app.map_jamp_flg = true;
    app.add_scr_x = app.add_scr_y = 0;
    forget_actions(app);
    forget_warps(app);
    app.ply_npc_num = app.ply_npc_img = 0;
    app.ply_npc_muki = 3;
    ply_next_pos_init(app);
    app.top_chg_flg = app.top_chg_wait = 0;
    app.top_chg_x = app.top_chg_y = -1;
    recall_hurting_floor(app);
}

void gchr_init(GameLib& app) {
    char_map_spr_init(app);
    app.sys->itemNumTbxTblMax = 0;
    app.sys->gchr_tbox_flg = 0;
    app.sys->gchr_rinsetu_idx = -1;
    app.ply_atr_now_eve = -1;
    app.movKey = app.magTrg = app.iniMesFlg = 0;
    set(app, place::no_save_area, 0);
    app.selItm = app.selMnu = app.selSys = app.cptDrw = app.mnuFlg = 0;
    app.gchr_flg.fill(0);
    app.gchr_flg2.fill(0);
    forget_map_boxes(app);
    app.player_walk_end_flg = 0;
    app.eveChrCnt = 0;
    app.pshChr = app.tboxIdx = app.worp_chr_idx = -1;
    app.mov_vec = 0;
    app.mov_joy_old = 0;
    app.worp_flg.fill(0);
    app.obj_chr_idx = app.mst_chr_idx = kFieldCharacters;
    fukidasi_ctrl(app, kAllBalloons);
    app.kakoi_cnt = app.kotei_flo_cnt = 0;
    app.kotei_flo_num.fill(-1);
    app.ship_btn_ctrl_typ = 0;
    app.jidou_muki = -1;
    app.ply_next_move_not_cnt = 0;
    app.efe_end_next_pha = 0;
    app.tbox_wep_idx = app.tbox_amr_idx = 0;
}

void gctrl_game_init(GameLib& app) {
    app.local_map_jmp = 0;
    app.chr_make_pos_typ = 0;
    app.sys->hitAirShipWorp2Char = app.sys->statAirShipWorp2Char = false;
}

void gchr_Reset(GameLib& app, int num) {
    place_character(app, num, app.gchr_make_x[num], app.gchr_make_y[num]);
    app.gchr_muki[num] = app.gchr_move_muki[num] = app.gchr_make_muki[num];
    app.gchr_ang[num] = app.gchr_make_ang[num];
}

void move_character(GameLib& app, int num, int x, int y) {
    app.gchr_x[num] = app.gchr_object_x[num] = static_cast<std::int16_t>(x);
    app.gchr_y[num] = app.gchr_object_y[num] = static_cast<std::int16_t>(y);
    if (num > 1) return;
    app.ply_fmov_x[num] = x * kFixed;
    app.ply_fmov_y[num] = y * kFixed;
}

void place_character(GameLib& app, int num, int x, int y) {
    move_character(app, num, x, y);
    app.gchr_make_x[num] = app.gchr_old_x[num] = app.gchr_x[num];
    app.gchr_make_y[num] = app.gchr_old_y[num] = app.gchr_y[num];
}

void face(GameLib& app, int num, int facing) {
    app.gchr_muki[num] = app.gchr_move_muki[num] = static_cast<std::int8_t>(facing);
    gctrl_play_muki_set(app, num);
}

void gctrl_play_make(GameLib& app, int num) {
    int x = app.gchr_x[num], y = app.gchr_y[num];
    if (app.chr_make_pos_typ == 1) {
        app.sys->outside.map_area(app, app.worpPosX, app.worpPosY);
        x = app.worpPosX + app.map_move_ofs_x;
        y = app.worpPosY + app.map_move_ofs_y;
    }
    app.chr_make_pos_typ = 0;
    const int step = std::max(1, step_length(app));  // none is set before the first map
    place_character(app, num, on_grid(x, step), on_grid(y, step));
    gctrl_play_muki_set(app, num);
    if (num == app.plyIdx) app.ply_sub_num = kFieldCharacters - 1;
    set(app, place::pair_map[num], get(app, place::map_part) | (get(app, place::map) & 63) << 2);
    set(app, place::pair_entry_x[num], app.gchr_x[num]);
    set(app, place::pair_entry_y[num], app.gchr_y[num]);
}

void gctrl_play_pos_set(GameLib& app, int num) {
    if (num > 1) return;
    app.ply_fmov_x[num] = app.gchr_x[num] * kFixed;
    app.ply_fmov_y[num] = app.gchr_y[num] * kFixed;
    chr_height_set(app, num);
}

void gctrl_play_muki_set(GameLib& app, int num) {
    if (num <= 1) app.ply_fmov_muki[num] = app.gchr_muki[num];
}

bool isPlayerHoseiY(const GameLib& app, int num) {
    return num == app.plyIdx && on_foot(app) && !on_world_map(app) &&
           get(app, place::option_move_mode) != 0;
}

void ResetAtrSizePlayer(GameLib& app) {
    app.gchr_atr_size_y[app.plyIdx] =
        kCell - (isPlayerHoseiY(app, app.plyIdx) ? step_length(app) : 0);
}

bool isDispHoseiY(const GameLib& app, int num) {
    if (on_world_map(app)) return false;
    constexpr int kRock = 57, kJar = 60;
    const int image = app.gchr_image_num[num];
    return (num == app.plyIdx && on_foot(app)) || image < kRock || image > kJar;
}

int route_cell(const GameLib& app) {
    return isPlayerHoseiY(app, app.plyIdx) ? step_length(app) : kRouteCell;
}

}  // namespace seirinki
