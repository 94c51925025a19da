#pragma once

// State that the engine shares with its host (core/host.h), which runs the engine in a window:
// notices, downloads and requests.

#include <string>
#include <vector>

#include "state/engine_records.h"
#include "state/types.h"

namespace seirinki {

/// Story notices that haven't been shown yet, and the text of the system dialog.
struct Notices {
    int story_notify_cnt = 0;
    Array<std::string, 5> story_notify_titile{}, story_notify_msg{};
    /// 0 = the system dialog pauses the game, 1 = the game continues behind it, 2 = like 1, but
    /// with a lower icon
    int dialog_draw_out = 0;
};

/// Slow loading tasks that the engine passes to its host (`host_load_req`).
enum HostLoad : std::int8_t {
    kLoadNothing = 0,
    kLoadMap = 1,
    kFetchBundle = 3,
    kFetchDigest = 4,
    kFetchText = 5,
};

/// Data bundles to download, and the text that lists their versions.
struct Downloads {
    int16_t dl_all_size = 43, data_download_idx = 0, data_download_max = 0;
    int16_t data_download_progress = 0, data_download_progress_add = 0;
    int16_t data_download_progress_time_out = 0;
    int16_t data_download_retry_cnt = 0, data_download_end_flg = 0;
    std::string ver_str, ver_str2, ver_str_res;
    Array<int16_t, 6> data_download_tbl{};
    Array<VersionData, 30> ver_data{};
    int8_t host_load_req = 0, host_load_pha = 0;
};

/// Requests between the code that runs each frame and its host.
struct HostFlags {
    std::string mem_path;  ///< folder with the saves and the system record, with a slash at the end
    std::string model_name;
    uint8_t camResetCount = 0, plyKeepSeTime = 0;
    int kakin_req_flg = 0;
    int indexAutoSaveKakinShop = -1, select_save_no = 0;
    int spc_setting_flg = 0, plyKeepSe = 0, otoiawase_wait = 0, daily_bonus_flg = 0, news_flg = 0;
    int selNumMemEula = 0;
    int64_t game_q_save_data = 0;
    bool japan = true, requestedActionFlag = false;
    int not_render_flg = 0, kakin_point_add_req = 0, bgm_req_wait = 0;
    int bgm_req_wait_no = 0, draw_btn_spc = 0;
};

/// The Shift-JIS table, and a buffer for composing texts. The buffer is reused so that not every
/// frame allocates a new one.
struct TextWork {
    std::vector<char16_t> uni;  ///< the character for each Shift-JIS code
    std::string fStr;
};

}  // namespace seirinki
