#pragma once

#include <vector>

#include "state/types.h"

namespace seirinki {

/// One step of a path along which a script moves a character: the destination, how to get there,
/// and what the character does there. The default values mean "nothing".
struct MoveStep {
    int pos_x = 0, pos_y = 0;  ///< dots
    int spd = 10;              ///< dots per frame
    int wait = 0;              ///< frames before the next step; -1: the step only shows a balloon
    int jmp = 0;               ///< 1 jumps there at once, and the view follows; 2 the view stays
    int height = 0;            ///< level of the map
    int muki = 127;            ///< facing; 127 where it walks; + 16 turns slowly
    int looked_at = -1;        ///< character to turn to, wherever both are by then; -1 none
    int muki_wait = 0;         ///< frames for each part of a slow turn
    int muki_cnt = 0;          ///< the same for turning endlessly
    /// Rotation of the picture in quarters; turns + 10 × frames for each.
    int ang = 0, ang_cnt = 0;
    int flg_set = 0, flg_clr = 0, flg2_set = 0, flg2_clr = 0;

    int pyon_cnt = 0, pyon_wait = 0;  ///< hops: kind × 10 + number; frames between pictures
    int pyon_rot = 0;                 ///< turns in the air, or spins on the ground
    int pyon_rot_cnt = 0, pyon_rot_frame = 0;
    int pru_cnt = 0;       ///< how often it shivers
    int furu_dat = 0;      ///< looks around: times × 10 + wait, or × 100
    int kubifuri_cnt = 0;  ///< how often it nods
    int draw_ofx = 0, draw_ofy = 0;
    int pos_z = 0, zspd = 4096;  ///< height to rise by, and its speed, in 1/4096 dots

    // Changes over time. Durations above 100 stand for that many frames less 100, and the path
    // continues meanwhile.
    /// Opacity in percent and frames; for a balloon its kind and frames.
    int alpha = -1, alpha_time = 0;
    int blend_add = -1, blend_add_cnt = 0, blend_add_time = 0;
    float scaleW = 1, scaleH = 1;
    int scale_time = 0;
    Colour color = {1, 1, 1, 1};
    int color_time = 0;

    int ptn_num = -1, ptn_spd = 1;  ///< an animation in place of walking; 0 ends it
    int pefe_req = -1, pefe_x = 0, pefe_y = 0, pefe_id = 0, pefe_chr = -1;  ///< an effect
    /// Pictures over, before and in place of the character.
    int worn = -1, carried = -1, pose = -1;
    int thread = -1;                 ///< character at the end of a red thread, + 1; 0 removes it
    int thrown = 0, thrown_at = -1;  ///< picture to throw, and the character hit
    int thrown_x = 0, thrown_y = 0;  ///< or where it lands; 0, 0 is far away
    Array<int, 7> efe_para{};        ///< a transition of the screen
    Array<int, 2> snd_para{99, 0};   ///< channel and sound
    /// A flag and a variable to set, each with its value.
    Array<int, 2> fset_para{-1, 0}, hset_para{-1, 0};
    int vibration = 0;
};

/// A value that changes at a constant speed, in 1/4096.
struct MoveFade {
    int obj = 0, now = 0, spd = 0;
};

/// The path of one character, or of all characters from `MoveChr` to `MoveChrRangeMax`.
struct MoveSlot {
    int MoveChr = -1, MoveChrRangeMax = -1;
    std::vector<MoveStep> steps;
    int pos_idx = 0;  ///< index of the next step
    int lop_flg = 0;
    bool meanwhile = false;  ///< the script doesn't wait for the end of this path
    int wait_time = 0;
    int chr_spd_mem = 0;  ///< usual walking speed, restored afterwards
    MoveFade alpha, blend_add;
    int blend_add_base = 0;
};

}  // namespace seirinki
