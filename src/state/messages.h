#pragma once

// Messages, the message log and portraits.

#include <string>

#include "state/types.h"

namespace seirinki {

/// The current message, and the message log: the last 150 lines, including names and gaps.
struct MessageLog {
    Array<std::string, 150> scr_keep_msg{};
    int scr_msg_draw_chk = 0, scr_msg_record = 0;
    int16_t scr_keep_msg_idx = 0;
    Array<int16_t, 150> scr_keep_name_idx{};
    int key_zero_cnt_time = 0, spc_key_zero_cnt_time = 0, not_key_zero_cnt_time = 0;
    int scr_msg_draw_cnt = 0, scr_msg_draw_cnt_old = 0, not_scr_msg_draw_cnt = 0;
    uint8_t rireki_disp_flg = 0;
    int keep_scr_name_idx = 0;
};

/// Up to three portraits next to a message.
struct Portraits {
    Array<int16_t, 3> bupNum{}, bupPosX{}, bupPosY{};
    Array<int8_t, 3> bupOldNum{}, bupImg{};
    int16_t bup_active_pos = 0;
    /// The portrait that hops because its character has started to speak, and the remaining frames
    /// of the hop.
    int hopping_portrait = -1, portrait_hop = 0;
    int bup_active_alpha = 0;
    int16_t msg_draw_wait = 0;
    Array<int8_t, 3> face_type{}, mouth_type{}, tere_type{};
    /// Something that each speaker wears, drawn over the portrait: 0 = nothing, 1 = snow on the
    /// hair, 2 = a sticking plaster.
    Array<int8_t, 3> portrait_overlay{};
    int8_t bup_all_clr_flg = 0, bup_update_flg = 0;
};

}  // namespace seirinki
