#pragma once

// Notices, downloads and what else the engine keeps for its host.

#include <string>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

/// Notices that wait to be shown.
struct Notices {
    Array<std::string, 10> notify_tit{}, notify_mes{};
    Array<bool, 10> notify_lok{};
    int story_notify_cnt = 0;
    Array<std::string, 5> story_notify_titile{}, story_notify_msg{};
    std::string sys_dialog_titile, sys_dialog_msg;
    int dialog_draw_out = 0, dialog_trg = 0;
};

/// Data bundles to fetch, and the version text.
struct Downloads {
    Array<int16_t, 6> data_download_tbl{}, data_download_sub_idx{}, data_download_sub_max{};
    Array<int16_t, 6, 10> data_download_sub_tbl{};
    Array<VersionData, 30> ver_data{};
    int www_load_size = 0;
    int8_t host_load_req = 0, host_load_pha = 0;
};

/// Requests between the frame body and its host.
struct HostFlags {
    bool japan = true, requestedActionFlag = false;
    int not_render_flg = 0, map_img_set_flg = 0, map_img_set_cnt = 0, no_sys_touch_cnt = 0;
    int no_sys_touch_cnt_add = 0, kakin_point_add_req = 0, share_updateFlag = 0, bgm_req_wait = 0;
    int bgm_req_wait_no = 0, screen_shot_timer = 0, fukugou_chart_flag = 0, draw_btn_spc = 0;
};

/// Texts being put together, kept so that no frame has to make new ones.
struct TextWork {
    std::string fStr, fStr2, fStr3, fStr4, pname_chg_str;
    Array<std::string, 3> retDescriptStr{};
    Array<std::string, 5> retFlaverStr{};
};

}  // namespace seirinki
