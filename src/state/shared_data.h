#pragma once

#include <string>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

// Records that the engine, its host and the screens share.

namespace seirinki {

/// Drawing, sound and keys, as all rooms see them.
struct SHARED_DATA {
    int64_t menuKeyChk = 0;  ///< menu keys for the next frame
    int64_t analog_key_dir_flg = 0;
    Array<int, 256> all_img{};  ///< texture slot of each picture, -1 while it is not loaded
    int bgm_no = 0;             ///< music that plays, -1 for none
    int sys_key_req_wait = 0;   ///< frames without key requests
    int sys_window_flg = 0;
    Array<int, 13> sys_tex_font{};  ///< texture slots of the key pictures, -1 while not loaded
    int key_spr_not_draw = 0;
    int key_off_stop_cnt = 0;
    int map_write_texture = 0;
    int now_col = 0;    ///< 0xRRGGBB
    int now_alpha = 0;  ///< 0 to 255
    int _selNum = 0;    ///< remembered cursor of the title and the quit dialog, -1 for none
    int key_deg = 0;    ///< direction of the stick in 4096 steps, -1 for none
    Array<KeyOfs, 11> key_disp_ofs{};
    int8_t alpha_mode = 0;
    int8_t sprite_hanten_flg = 0;
    int effect_req_cnt = 0;  ///< counts up to 200
};

/// Keys of this frame and how far the frame body has started.
struct GameWork {
    int64_t key = 0, up_key = 0;
    int gameMode = 0;  ///< 0 not started, 4 running
};

/// What a screen asks of the engine.
enum class GCOM : int {
    GUICOM_NONE,
    GUICOM_SETTING,
    GUICOM_MAPWORP_INI,
    GUICOM_MAPWORP_EXEC,
    GUICOM_MAPWORP_END,
    GUICOM_TITLE_RET,
    GUICOM_TITLE_RET_EXEC,
};

/// The work area between the host, the engine and the screens.
struct Wk {
    int GameMode = -1;  ///< -1 before the host starts, 2 once it runs
    int depth_mul = 10;
    bool menu_soft_key_draw = false, menu_soft_key_draw_onetime = false;
    bool menu_soft_key_draw_title = false;
    bool menu_soft_key_button = false;  ///< back was pressed and nobody has taken it yet
    bool menu_soft_key_title = false;   ///< the same for the form that leads to the title
    GCOM gui_command = GCOM::GUICOM_NONE;
    Array<int, 10> gui_command_param{};

    // Items just obtained, or the goods of a shop; one entry in each list.
    int get_item_list_cnt = 0;
    std::vector<int> get_item_list, get_item_list_num, get_item_list_price, get_item_list_add;
    std::vector<int> get_item_list_soubi_idx, get_item_list_shop_hensu_idx;
};

/// The host's tables: models and their instances by slot, and where the frame loop stands.
struct GSYS {
    bool XD_pause = false;  ///< the screens take no input after a pause
    int XD_pause_wait = 0;

    Array<bool, 120> isCobj3dLoad{};
    Array<std::string, 120> cobj_ply_motion_name{};
};

}  // namespace seirinki
