#pragma once

#include <string>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

// Structs that the engine, its host (the code that runs the frame loop) and the screens share.

namespace seirinki {

/// State of drawing, sound and keys that all parts of the code share.
struct SHARED_DATA {
    int64_t menuKeyChk = 0;  ///< soft keys that the menu key presses
    int64_t analog_key_dir_flg = 0;
    Array<int, 256> all_img{};  ///< texture slot of each image, -1 = not loaded
    int bgm_no = 0;             ///< music track that is playing, -1 = none
    int sys_key_req_wait = 0;   ///< frames for which the on-screen keys are disabled
    int sys_window_flg = 0;
    Array<int, 13> sys_tex_font{};  ///< texture slots of the key images, -1 = not loaded
    int key_spr_not_draw = 0;
    int key_off_stop_cnt = 0;
    int map_write_texture = 0;
    int now_col = 0;    ///< 0xRRGGBB
    int now_alpha = 0;  ///< 0 to 255
    /// Cursor position in the title screen, the quit dialog and other menus that the engine draws
    /// itself, -1 = none.
    int _selNum = 0;
    int key_deg = 0;  ///< direction of the analog stick, 4096 = a full turn, -1 = none
    Array<KeyOfs, 11> key_disp_ofs{};
    int8_t alpha_mode = 0;
    int8_t sprite_hanten_flg = 0;
    int effect_req_cnt = 0;  ///< number of effects requested since the last reset
};

/// The keys pressed in this frame, and whether the game has started.
struct GameWork {
    int64_t key = 0, up_key = 0;
    int gameMode = 0;  ///< 0 = not started, 4 = running
};

/// Requests from a screen to the engine.
enum class GCOM : int {
    GUICOM_NONE,
    GUICOM_SETTING,
    GUICOM_MAPWORP_INI,
    GUICOM_MAPWORP_EXEC,
    GUICOM_MAPWORP_END,
    GUICOM_TITLE_RET,
    GUICOM_TITLE_RET_EXEC,
};

/// Data that the host, the engine and the screens exchange.
struct Wk {
    int GameMode = -1;  ///< -1 = the host hasn't started, 2 = it is running
    int depth_mul = 10;
    bool menu_soft_key_draw = false, menu_soft_key_draw_onetime = false;
    bool menu_soft_key_draw_title = false;
    /// The back button was pressed, and no screen has handled the press yet.
    bool menu_soft_key_button = false;
    /// Like `menu_soft_key_button`, but for the button that leads back to the title screen.
    bool menu_soft_key_title = false;
    GCOM gui_command = GCOM::GUICOM_NONE;
    Array<int, 10> gui_command_param{};

    // Items that the party has just received, or the goods of a shop. Each item has one entry in
    // each of these lists.
    int get_item_list_cnt = 0;
    std::vector<int> get_item_list, get_item_list_num, get_item_list_price, get_item_list_add;
    std::vector<int> get_item_list_soubi_idx, get_item_list_shop_hensu_idx;
};

/// State of the host: whether the game is paused, and the loaded models by slot.
struct GSYS {
    bool XD_pause = false;  ///< the screens ignore input for a short time after a pause
    int XD_pause_wait = 0;

    Array<bool, 120> isCobj3dLoad{};
    Array<std::string, 120> cobj_ply_motion_name{};
};

}  // namespace seirinki
