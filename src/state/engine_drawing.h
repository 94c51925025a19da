#pragma once

// Drawing state that several parts of the code share. Requests and materials are private to the
// renderer.

#include <string>

#include "state/types.h"

namespace seirinki {

/// The texture slots, indexed by slot number.
struct Textures {
    Array<bool, 200> isTexLoadSuccess{}, cobj_tex_del_flg{};
    Array<int, 200> tex_width{}, tex_height{};
    Array<std::string, 200> keep_read_tex_name{};
};

inline constexpr int kMapLayer = 1;  ///< the layer that shows the map or the battle

/// The eleven layers of the screen, 1 to 11. Each has a camera.
struct Layers {
    Array<float, 12> layer_zoom{}, gcam_zomm_keep{}, gcam_keepCamPosX{}, gcam_keepCamPosY{};
    Array<bool, 12> gcam_orthographic_mode{};
    int cam_layer = 0, set_col_per = 100, final_gage_len = -1, old_font_size = -1;
    Colour yugata_color{0.3f, 0, 0.5f, 1};
};

/// The requested effects (up to 200), and flashes and shaking of the camera.
struct Effects {
    Vec3 _cam{};
    Quat _rot{1, 0, 0, 0};
    float field_of_view = 0, ply_speed = 1, old_ply_speed = 1;
    int req_efe_idx = 0, req_efe_idx2 = 0, requestEfectCounter = 0, cam_shake_time = 0;
    uint8_t zoom_normal_flg = 0;
    bool cam_shake_flg = false;
    bool game_btl_flg = false;
    Array<bool, 3> cam_flush_flg{};
    Array<uint8_t, 3> cam_flush_num{}, cam_flush_tim{};
    Array<Colour, 3> cam_flush_col{};
};

}  // namespace seirinki
