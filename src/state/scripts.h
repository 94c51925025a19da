#pragma once

// State of event scripts.

#include <string>
#include <vector>

#include "state/types.h"

namespace seirinki {

/// State of the script commands that move characters.
struct ScriptMoves {
    bool chrMakChk = false;  ///< check again which characters should be on the map
    bool mov_next_chk = false, mov_next_flg = false;
    bool bup_not_clr = false, next_key_wait_off = false;
    int set_par_flg = 0;
    bool bup_disp_no_msg = false;
    int8_t chr_mov_flg = 0, chr_mov_num = 0, chr_mov_cod = 0, chr_mov_ply = 0, chr_mov_spd = 0;
    int16_t chr_mov_dis = 0;
    int chr_mov_idx = 0;
    int eve_chr_num = 0;
    bool ply_atr_now_eve_set_flg = false;
};

/// The position in the running event script, the current speaker, and the state set by message
/// commands.
struct ScriptInterpreter {
    int scr_idx = 0, scr_msg_idx = 0;
    int scr_msg_idx_mem = 0, scr_msg_line = 0, scr_msg_wait_cnt = 0, scr_msg_wait = 0;
    int scr_msg_wait_mode = 0, old_scr_msg_wait = 0, scr_msg_spd = 0;
    int msg_skip_cnt = 0;
    Array<std::string, 10> scr_msg{}, bk_scr_msg{}, bk_a_msg{};
    int ret_cnt = 0;
    Array<int, 8> ret_idx{};
    Array<int16_t, 6, 4> uin_posi{};
    int16_t uin_cnt = 0, uin_cnt_max = 0, uin_sindo = 0, uin_cnt_copy = 0, sel_idx = 0;
    int16_t cur_ofs_x = 0, cur_msg_len = 0;
    int can_idx = 0, sel_cnt = 0, rnd_line_sta = 0, rnd_line_end = 0;
    int rnd_idx = 0;
    /// The commands of the current page, by line. Each is removed after it has run.
    std::vector<std::string> page_commands;
    struct TextPause {
        int at;      ///< the text pauses when `scr_msg_put_cnt` reaches this value
        int frames;  ///< remaining frames
    };
    std::vector<TextPause> page_pauses;
    int story_image = 0;  ///< image drawn behind the portraits
    /// Opacity in percent, and its change per frame.
    float story_image_opacity = 0, story_image_opacity_step = 0;
    int8_t mes_quest_data_draw = 0;
    int mes_worp_flg = 0, msgSendWait = 0, msg_null_flg = 0;
    Array<ObjectRef, 20> tefe_lock_tbl{};
    Array<int16_t, 20> tefe_chr_chase{};
    Array<Vec3, 20> tefe_chr_chase_vec{};
    int8_t tefe_lock_cnt = 0, fairy_end_flg = 0, yad_plate_flg = 0, enazi_plate_flg = 0;
    Array<int16_t, 30, 9> top_msg_tbl{};
    Array<std::string, 30> top_msg{};
    int8_t top_msg_tbl_cnt = 0, top_msg_flg = 0;
    bool move_chr_flg = false;
    int8_t msg_jmp_flg = 0;
    int scr_msg_wait_time = 0, msg_jmp_lavel = 0;
    std::string msg_jmp_lavel_str, msg_jmp_lavel_num;
    int msg_jmp_map = 0, msg_jmp_x = 0, msg_jmp_y = 0, msg_jmp_muki = 0;
    /// The jump selected by the conditions of a page. `msg_if_jyoken` is 0 if there is such a jump,
    /// otherwise -1.
    int msg_if_jmp_cnt = 0, msg_if_jyoken = 0;
    int msg_if_jmp_map = 0, msg_if_jmp_lavel = 0;
    int msg_if_jmp_x = 0, msg_if_jmp_y = 0, msg_if_jmp_muki = 0;
    /// Whether the jump selected by the conditions of a page leads to a position in the text
    /// instead of a section.
    bool msg_if_jmp_lavel_adr = false;
    int map_msg_eve = 0;
    Array<int, 10> scr_msg_cnt{};
    int scr_msg_cnt_max = 0, scr_msg_put_cnt = 0, scr_msg_cnt_add = 0, scr_msg_disp_up_flg = 0;
    int8_t scr_msg_up_flg = 0, scr_msg_win_put_flg = 0;
    int8_t scr_msg_shop_msg_flg = 0, scr_msg_arena_msg_flg = 0;
    /// Whether the shopkeeper has already asked what the party wants, so that only a goodbye
    /// follows.
    bool has_greeted_customer = false;
    int8_t fuki_disp_cancel_wait = 0;
    int item_col_idx2 = 0;
    Array<int, 10> code_put_work{};
    Array<std::string, 10> code_put_work_str{};
    int16_t scr_msg_sel_wait = 0;
    int8_t msg_locate_flg = 0;
    int msg_locate_line = 0, msg_locate_old_y = 0, scr_msg_skip_disp_flg = 0,
        scr_msg_skip_disp_wait = 0, scr_msg_skip_key_wait = 0;
    Array<std::string, 10> a_msg{};
    int8_t scr_unprotect_flg = 0, scr_tbox_msg_flg = 0, kaiwa_sel_flg = 0;
    /// Whether a choice leaves the scene bright and shows its short answers beside the speaker.
    bool has_bright_choice = false;
    /// X position of the answers if `has_bright_choice`, chosen so that they cover few
    /// characters.
    int bright_choice_x = 0;
    int scr_msg_user_x = 0, scr_msg_user_y = 0, kaiwa_time = 0, next_clear_pos = 0;
    int answer_delay_frames = 0;  ///< frames until a timed choice accepts an answer
    std::vector<int>
        timed_out_choices;  ///< script position of each choice whose time limit ran out
    int16_t kaiwa_time_add = 0, name_win_idx = 0, name_win_cod = 0, name_win_cod_old = 0,
            name_kao_set_flg = 0;
};

}  // namespace seirinki
