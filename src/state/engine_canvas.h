#pragma once

// Drawing state that all rooms (folders of the code) share: the virtual screen, offsets, colour,
// clip, font.

#include "state/types.h"

namespace seirinki {

/// The size of the picture for which all drawing is laid out. A wider or higher window shows more
/// around it.
inline constexpr int kPictureWidth = 1136, kPictureHeight = 640;
inline constexpr int kMiddleX = kPictureWidth / 2, kMiddleY = kPictureHeight / 2;

/// The virtual screen: 640 lines and at least 1136 columns, the 1136 × 640 picture in its middle.
struct VirtualScreen {
    int screen_width = kPictureWidth, screen_height = kPictureHeight;
    int screen_ofx = 0, screen_ofy = 0;  ///< margins beside and above the 1136 × 640 picture
    int disp_size_ofs = 0;               ///< the same as `screen_ofx`
    int limit_1136_screen_ofx = 0;
    int kadomaruFlg = 0;  ///< the screen is wider than 16:9
    bool frame_flg = false, frame_flg_wide = false;
    uint8_t screen_rotate = 0;  ///< the picture stands upside down

    int disp_width = kPictureWidth,
        disp_height = kPictureHeight;  ///< the screen as the layers show it
    float view_scale = 1;              ///< virtual units to pixels
    float view_x = 0, view_y = 0;      ///< left and bottom margin of the picture in pixels
};

/// Settings that the next 2D drawing requests use.
struct Canvas {
    float draw_ofx = 0, draw_ofy = 0;  ///< added to every position
    float pofs = 0;               ///< dots left out at each edge of the part cut out of a picture
    Colour req_col2{1, 1, 1, 1};  ///< colour of fills and texts
    Colour mapwritecol{1, 1, 1, 1};  ///< colour of map cells
    int clip_x = 0, clip_y = 0, clip_w = kPictureWidth, clip_h = kPictureHeight;
    bool clip_enable_flg = true;
    int font_size = 18;
    int chr_draw_scale_half_flg = 0;  ///< 1 draws field characters at half size, 2 smaller still

    int req_cnt = 0, g3d_req_cnt = 0;  ///< requests on the current layer, 2D and 3D
    int end_cam_layer = 1;             ///< last layer that the frame used
    int below_screens = 0;             ///< a layer above which screens have to be drawn
    bool isCamChkStart = false;        ///< a layer's camera is fitted only when something changed
};

}  // namespace seirinki
