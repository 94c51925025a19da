#pragma once

#include <optional>
#include <vector>

#include "state/types.h"

namespace seirinki {

struct StepBalloon {
    int kind, frames;
};
/// A transition that a step starts; the members are the parameters of `efe_set`.
struct StepTransition {
    int kind = 0, time = 0, spd = 0, bg = 0, key_wait = 0;
};

/// One step of a path along which a script moves a character: the destination, how the character
/// gets there, and what it does there. The default values mean "nothing".
struct MoveStep {
    int pos_x = 0, pos_y = 0;  ///< in pixels
    int spd = 10;              ///< speed in pixels per frame
    int wait = 0;              ///< frames until the next step
    /// The balloon of a step that does nothing else.
    std::optional<StepBalloon> balloon;
    /// 1 = moves there immediately, and the view follows; 2 = the same, but the view stays.
    int jmp = 0;
    int height = 0;  ///< height level on the map
    int muki = 127;  ///< direction; 127 = the direction in which it walks; + 16 = turns slowly
    /// Character that it turns towards, wherever both are by then; -1 = none.
    int look_target = -1;
    int muki_wait = 0;  ///< for each stage of a slow turn, in units of three frames
    int muki_cnt = 0;   ///< turns round endlessly, with this many frames for each direction
    /// Rotation of the image in quarter turns. `ang_cnt` is the number of turns + 10 × the frames
    /// for each.
    int ang = 0, ang_cnt = 0;
    int flg_set = 0, flg_clr = 0, flg2_set = 0, flg2_clr = 0;

    int pyon_cnt = 0, pyon_wait = 0;  ///< kind of hop × 10 + number of hops; frames per image
    int pyon_rot = 0;                 ///< turns during the hops; without hops, spins on the ground
    int pyon_rot_cnt = 0, pyon_rot_frame = 0;
    int pru_cnt = 0;                       ///< how often it shivers
    int look_rounds = 0, look_frames = 0;  ///< how often it looks around, and frames for each look
    int kubifuri_cnt = 0;                  ///< how often it nods
    int draw_ofx = 0, draw_ofy = 0;
    int pos_z = 0, zspd = 4096;  ///< height by which it rises, and the speed in 1/4096 pixels

    // Changes over time. If `alpha_time` or `blend_add_time` is above 100, the duration is that
    // number minus 100 frames, and the path continues during the change.
    int alpha = -1, alpha_time = 0;  ///< opacity in percent, and the frames until it is reached
    int blend_add = -1, blend_add_cnt = 0, blend_add_time = 0;
    float scaleW = 1, scaleH = 1;
    int scale_time = 0;
    Colour color = {1, 1, 1, 1};
    int color_time = 0;

    int ptn_num = -1, ptn_spd = 1;  ///< an animation instead of walking; 0 = ends it
    int pefe_req = -1, pefe_x = 0, pefe_y = 0, pefe_id = 0, pefe_chr = -1;  ///< an effect to start
    /// Images that are drawn over the character, in front of it, and instead of it.
    int overlay_image = -1, carried_image = -1, pose_image = -1;
    /// Number + 1 of the character at the other end of a red thread; 0 = removes the thread.
    int thread = -1;
    int thrown_image = 0,
        throw_target = -1;          ///< image to throw, and the character that it hits, -1 = none
    int throw_x = 0, throw_y = 0;   ///< where a throw without a target lands; 0, 0 = far away
    StepTransition transition;      ///< a screen transition to start
    Array<int, 2> snd_para{99, 0};  ///< a sound to play: its channel and number
    /// A flag and a variable to set, each followed by its new value.
    Array<int, 2> fset_para{-1, 0}, hset_para{-1, 0};
    int vibration = 0;
};

/// A value that changes at a constant speed, in units of 1/4096.
struct MoveFade {
    int obj = 0, now = 0, spd = 0;
};

/// The path of one character, or of all characters from `MoveChr` to `MoveChrRangeMax`.
struct MoveSlot {
    int MoveChr = -1, MoveChrRangeMax = -1;
    std::vector<MoveStep> steps;
    int pos_idx = 0;  ///< index of the next step
    int lop_flg = 0;
    bool runs_in_background = false;  ///< the script doesn't wait until this path ends
    int wait_time = 0;
    int chr_spd_mem = 0;  ///< normal walking speed, restored at the end
    MoveFade alpha, blend_add;
    int blend_add_base = 0;
};

}  // namespace seirinki
