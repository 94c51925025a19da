#pragma once

// Drawing state that all parts of the code share: the virtual screen, offsets, colour, clipping and
// font.

#include "state/types.h"

namespace seirinki {

/// The size in virtual pixels for which all drawing is laid out. A wider or taller window shows
/// more around this area.
inline constexpr int kCanvasWidth = 1136, kCanvasHeight = 640;
inline constexpr int kCentreX = kCanvasWidth / 2, kCentreY = kCanvasHeight / 2;

/// The virtual screen. It is 640 pixels high and at least 1136 wide, with the 1136 × 640 area in
/// its centre.
struct VirtualScreen {
    int screen_width = kCanvasWidth, screen_height = kCanvasHeight;
    int screen_ofx = 0, screen_ofy = 0;  ///< margins to the left of and above the 1136 × 640 area
    int disp_size_ofs = 0;               ///< the same as `screen_ofx`
    int limit_1136_screen_ofx = 0;
    int kadomaruFlg = 0;  ///< the screen is wider than 16:9
    bool frame_flg = false, frame_flg_wide = false;
    uint8_t screen_rotate = 0;  ///< the screen is shown upside down

    int disp_width = kCanvasWidth,
        disp_height = kCanvasHeight;  ///< size of the area that the layers' cameras show
    float view_scale = 1;             ///< window pixels per virtual pixel
    float view_x = 0, view_y = 0;     ///< left and bottom margin in window pixels
};

/// Settings for the 2D drawing requests that follow.
struct Canvas {
    float draw_ofx = 0, draw_ofy = 0;  ///< added to every position
    float pofs = 0;                  ///< pixels cut off at each edge of the drawn part of an image
    Colour req_col2{1, 1, 1, 1};     ///< colour of fills and texts
    Colour mapwritecol{1, 1, 1, 1};  ///< colour applied to map cells
    int clip_x = 0, clip_y = 0, clip_w = kCanvasWidth, clip_h = kCanvasHeight;
    bool clip_enable_flg = true;
    int font_size = 18;
    /// 1 = field characters are drawn at half size, 2 = even smaller.
    int chr_draw_scale_half_flg = 0;

    int req_cnt = 0, g3d_req_cnt = 0;  ///< number of 2D and 3D requests on the current layer
    int end_cam_layer = 1;             ///< last layer used in this frame
    int below_screens = 0;             ///< the menus' screens are drawn above this layer
    bool isCamChkStart = false;  ///< if false, cameras are adjusted even if nothing has changed
};

}  // namespace seirinki
