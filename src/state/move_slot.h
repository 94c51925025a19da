#pragma once

#include <vector>

#include "state/types.h"

namespace seirinki {

/// One step of a way on which a script sends somebody: a place, how to get there, and what they do
/// there. Numbers that stand for "nothing" are the ones here.
struct MoveStep {
    int pos_x = 0, pos_y = 0;  ///< dots
    int spd = 10;              ///< dots a frame
    int wait = 0;              ///< frames before the next step; -1 only shows a balloon
    int jmp = 0;               ///< 1 is there at once, and the view follows; 2 without the view
    int height = 0;            ///< level of the map
    int muki = 127;            ///< facing; 127 the way it goes, 16 more turns slowly
    int looked_at = -1;        ///< who, wherever both are by then; -1 nobody
    int muki_wait = 0;         ///< frames for each part of a slow turn
    int muki_cnt = 0;          ///< the same for turning without end
    int ang = 0, ang_cnt = 0;  ///< quarter of the picture; turns + 10 × frames for each
    int flg_set = 0, flg_clr = 0, flg2_set = 0, flg2_clr = 0;

    int pyon_cnt = 0, pyon_wait = 0;  ///< hops: kind × 10 + number, frames between their pictures
    int pyon_rot = 0;                 ///< turns in the air, or spins on the ground
    int pyon_rot_cnt = 0, pyon_rot_frame = 0;
    int pru_cnt = 0;       ///< shivers
    int furu_dat = 0;      ///< looks around: times × 10 + wait, or × 100
    int kubifuri_cnt = 0;  ///< nods
    int draw_ofx = 0, draw_ofy = 0;
    int pos_z = 0, zspd = 4096;  ///< rises, in 1/4096 dots

    // Frames above 100 count from there, and the way goes on meanwhile.
    int alpha = -1, alpha_time = 0;  ///< percent; for a balloon its kind and frames
    int blend_add = -1, blend_add_cnt = 0, blend_add_time = 0;
    float scaleW = 1, scaleH = 1;
    int scale_time = 0;
    Colour color = {1, 1, 1, 1};
    int color_time = 0;

    int ptn_num = -1, ptn_spd = 1;  ///< an animation in place of the walk, 0 ends it
    int pefe_req = -1, pefe_x = 0, pefe_y = 0, pefe_id = 0, pefe_chr = -1;  ///< an effect
    int worn = -1, carried = -1, pose = -1;  ///< pictures over, before and in place of them
    int thread = -1;                         ///< a red thread to whom, counted from 1; 0 lets go
    int thrown = 0, thrown_at = -1;          ///< a picture, and who is hit
    int thrown_x = 0, thrown_y = 0;          ///< or where it lands; 0 is far away
    Array<int, 7> efe_para{};                ///< a transition of the screen
    Array<int, 2> snd_para{99, 0};           ///< channel and sound
    Array<int, 2> fset_para{-1, 0}, hset_para{-1, 0};  ///< a flag, a variable and their values
    int vibration = 0;
};

/// Something that changes evenly, in 1/4096.
struct MoveFade {
    int obj = 0, now = 0, spd = 0;
};

/// The way of somebody, or of everybody from `MoveChr` to `MoveChrRangeMax`.
struct MoveSlot {
    int MoveChr = -1, MoveChrRangeMax = -1;
    std::vector<MoveStep> steps;
    int pos_idx = 0;  ///< the next step
    int lop_flg = 0;
    bool meanwhile = false;  ///< nobody waits for it
    int wait_time = 0;
    int chr_spd_mem = 0;  ///< how fast they walk otherwise
    MoveFade alpha, blend_add;
    int blend_add_base = 0;
};

}  // namespace seirinki
