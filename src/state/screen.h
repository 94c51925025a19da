#pragma once

// The virtual screen, image parts and screen transitions.

#include "state/types.h"

namespace seirinki {

/// Size of the virtual screen and of a line of text.
struct ScreenMetrics {
    int fontHeight = 0, width = 0, height = 0;
    bool qualityLevelSetFlg = false;
};

/// The patterns: parts of images.
struct PatternTables {
    Array<int16_t, 7740> all_ptn{};    ///< x, y, width and height of each pattern in its image
    Array<int16_t, 1935> all_idx{};    ///< the image of each pattern
    Array<int8_t, 68> img_type_tbl{};  ///< for each image: `kImageInUse`, or 0
};
inline constexpr int8_t kImageInUse = 1;

/// Changes of the soft keys, full-screen transitions, and the tint of a scene.
struct ScreenTransition {
    int sftKeyChg = 0, sftKeyNum = 0, sftKeyChg2 = 0, sftKeyNum2 = 0;
    int8_t ttlDsp = 0;
    int8_t get_res_mode = 0;
    int efe_draw_time = 0, efe_draw_st_time = 0, efe_fade_draw_time = 0, efe_fade_draw_st_time = 0;
    int efe_fade_draw_next_bg = 0, efe_draw_flg = 0, efe_fade_draw_flg = 0, efe_draw_spd = 0;
    int efe_draw_next_bg = 0, efe_draw_key_wait = 0;
    Array<int16_t, 32> efe_draw_slide_x{};
    int16_t encounter_transition_mode = 0, draw_req_alpha = 0;
    int data_FlgHalfDrawAlphaObj = 0, data_FlgHalfDrawAlphaWork = 0, data_FlgHalfDrawAlphaAdd = 0,
        data_FlgHalfDrawAlphaWait = 0;
    int tint_fade_frames = 0, old_tint_colour = 0, old_tint_opacity = 0;
    bool fades_from_map_tint = false;
    Array<int, 4> efe_para_fix{};
};

}  // namespace seirinki
