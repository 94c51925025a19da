#include "script/message_pages.h"

#include <algorithm>
#include <utility>

#include "common/name_slots.h"
#include "data/tables/menus.h"
#include "field/actors/balloons.h"
#include "field/actors/move_slots.h"
#include "field/actors/press_buffer.h"
#include "field/actors/script_interface.h"
#include "field/map/map_entry.h"
#include "field/map/map_music.h"
#include "field/map/view_moves.h"
#include "field/map/views.h"
#include "platform/sound.h"
#include "render/images.h"
#include "render/text.h"
#include "script/choices.h"
#include "script/message.h"
#include "script/portraits.h"
#include "script/sections.h"
#include "script/story_picture.h"
#include "script/text_arguments.h"
#include "script/text_pass.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

constexpr int kZoomFrames = 15;

/// Lets the view follow the party again. If the scene has moved the view, or if characters are
/// still walking, the message first waits for these moves.
void release_view(GameLib& app) {
    set(app, saved::free_scroll, 0);  // a scene may have moved the view past a room's edges
    const bool must_wait_for_moves = has_awaited_paths(app) || return_view(app);
    if (must_wait_for_moves)
        app.scr_msg_wait = kWaitForMoves;
    else
        set(app, saved::script_controls_view, 0);
}

/// Closes the window that shows the content of a treasure box.
void close_found_item(GameLib& app) {
    app.scr_tbox_msg_flg = 0;
    if (!XdGUI::Bridge::IsActive(app)) return;
    XdGUI::Bridge::SetFadeSpeed(app, 1);
    XdGUI::Bridge::XdGUIEnd(app, XdGUI::ETransition::FadeLayer);
}

/// Ends the message and lets the player control the party again.
void end_message(GameLib& app) {
    gameSystem& sys = *app.sys;
    app.mov_next_chk = app.mov_next_flg = false;
    app.event_after_chk_time = 5;  // frames in which the party may be aligned to the cells
    ignore_confirm_key(app);
    set(app, saved::event_target, kNoEventCharacter);
    set(app, saved::event_initiator, kNoEventCharacter);
    app.cptDrw &= ~kDrawWindow;
    close_name_window(app);
    bup_set(app, kNoPortrait, kAllPositions);
    app.yad_plate_flg = 0;
    app.scr_msg_disp_up_flg = 0;
    app.scr_msg_win_put_flg = 0;
    set(app, saved::message_event, 0);
    bup_init(app);
    release_view(app);
    app.scr_unprotect_flg = 0;
    set(app, saved::reward_amount, 0);
    set(app, saved::box_message_mode, 0);
    app.player_walk_end_flg = app.player_walk_end_flg_bk = 0;
    close_found_item(app);
    clearUpdateBustupPosition(app);
    end_story_picture(app);
    zoom_to_default(app, kZoomFrames);  // a scene may have zoomed in
    sys.scrViewX = sys.scrViewY = kUnsetView;
    initSelScrMsg(app);
    app.bk_scr_msg.fill({});
    app.bk_a_msg.fill({});
    sys.m_IsBupKeep = false;
    show_message_window(app, true);
    set(app, saved::is_skipping_text, 0);
    app.scr_msg_skip_disp_flg = 0;
    SMINC_Clear(app);
    clean_up_after_message(app);
}

/// Carries out a warp or jump that the page has requested. If the message has ended and this starts
/// another one at once, text skipping continues there. If it doesn't, the map's music restarts if a
/// scene has requested this.
void follow_warp_or_jump(GameLib& app) {
    const bool ended = app.scr_msg_idx == -1;
    mes_worp_chk(app);
    msg_jmp_chk(app);
    if (!ended) return;
    if (app.scr_msg_idx != -1) {
        set(app, saved::is_skipping_text, app.sys->m_IsEnableScriptSkip);
    } else if (!get(app, saved::map_change_request) && app.map_bgm_req_flg) {
        app.map_bgm_req_flg = false;
        map_bgm_req_set(app);
    }
}

/// Keeps a copy of the page, which stays visible while the next one is read, and empties it.
void clear_lines(GameLib& app) {
    setSelScrMsg(app);
    if (!std::ranges::all_of(app.a_msg, is_blank)) {
        app.bk_scr_msg = app.scr_msg;
        app.bk_a_msg = app.a_msg;
    }
    app.scr_msg.fill({});
    app.a_msg.fill({});
    app.scr_msg_cnt.fill(0);
    app.scr_msg_cnt_max = app.scr_msg_put_cnt = app.scr_msg_line = 0;
}

void clear_choice(GameLib& app) {
    for (int i = 0; i < saved::choice_states.count; ++i) {
        const SavedValue state = saved::choice_states[i];
        if (get(app, state) == kWasUnavailable) set(app, state, kAvailable);
    }
    app.rnd_idx = app.can_idx = -1;
    app.rnd_line_sta = 10;  // after the last line, until an answer is found
    app.rnd_line_end = app.sel_cnt = app.sel_idx = 0;
    app.uin_cnt = app.uin_cnt_max = 0;
    app.uin_posi[0][2] = 0;  // x at the end of the first answer
    app.kaiwa_sel_flg = app.mes_quest_data_draw = 0;
    app.answer_delay_frames = 0;
    app.has_bright_choice = false;
    app.scr_msg_sel_wait = 0;
}

}  // namespace

void scr_msg_clr(GameLib& app) {
    gameSystem& sys = *app.sys;
    constexpr int kTurnDelayFrames = 5;
    sys.msg_skip_wait = get(app, saved::is_skipping_text) ? 0 : kTurnDelayFrames;
    sys.early_press_frames = 0;
    app.scr_msg_draw_cnt = app.scr_msg_draw_cnt_old = 0;
    app.scr_msg_draw_chk = app.scr_msg_record = 0;
    app.page_commands.clear();
    app.page_pauses.clear();
    clear_lines(app);
    clear_choice(app);
    app.scr_msg_wait = kNotWaiting;
    app.scr_msg_wait_cnt = app.scr_msg_wait_mode = 0;
    app.next_key_wait_off = false;
    app.msg_null_flg = 1;
    constexpr int kWindowOnField = 0, kWindowOverMenu = 1;
    const int window = get(app, saved::field_menu_open) ? kWindowOverMenu : kWindowOnField;
    app.msgFlg = static_cast<std::int16_t>(GDAT::msgDrw[window]);
    app.cur_ofs_x = 0;
    app.scr_msg_up_flg = 0;
    app.scr_work32 = 0;
    app.scr_msg_user_x = -1;
    app.tbox_wep_param.fill(0);
    app.tbox_amr_param.fill(0);
    app.bup_all_clr_flg = app.bup_update_flg = app.msg_locate_flg = 0;
}

void scr_msg_code_set(GameLib& app) {
    while (app.scr_msg_wait_time <= 0 && !app.page_commands.empty()) {
        const std::string line = std::move(app.page_commands.front());
        app.page_commands.erase(app.page_commands.begin());
        _code_drawString(app, {.text = line, .mode = PassMode::run_commands});
    }
}

int scr_msg_line_chg(GameLib& app) {
    const auto has_answer = [](const std::string& line) { return line.find("%@") != line.npos; };
    if (std::ranges::any_of(app.scr_msg, has_answer)) return -1;
    const auto first = std::ranges::find_if_not(app.a_msg, is_blank);
    if (first == app.a_msg.end()) return -1;
    if (const auto blank = first - app.a_msg.begin(); blank > 0) {
        const auto shift_up = [blank](auto& lines) {
            std::shift_left(lines.begin(), lines.end(), blank);
            std::fill(lines.end() - blank, lines.end(),
                      typename std::decay_t<decltype(lines)>::value_type{});
        };
        shift_up(app.a_msg);
        shift_up(app.scr_msg);
        shift_up(app.scr_msg_cnt);
        app.scr_msg_line -= static_cast<int>(blank);
    }
    const auto last = std::find_if_not(app.a_msg.rbegin(), app.a_msg.rend(), is_blank);
    return static_cast<int>(app.a_msg.rend() - last);
}

bool is_blank(std::string_view line) { return line.empty() || line == " " || line == "　"; }

bool has_visible_line(const GameLib& app) {
    return !std::ranges::all_of(app.a_msg, is_blank) ||
           !std::ranges::all_of(app.bk_a_msg, is_blank);
}

void next_msg_set(GameLib& app) {
    clearMapInEveTyp(app);
    fukidasi_ctrl(app, kUntilNextMessage);
    app.next_key_wait_off = app.bup_not_clr = app.bup_disp_no_msg = false;
    if (!app.mov_next_flg) app.efe_draw_flg = app.efe_draw_key_wait = 0;
    app.msg_null_flg = 1;
    if (app.scr_msg_wait == kNotWaiting) {
        app.scr_msg_spd = 0;
        return;
    }
    constexpr int kIgnoredKeyFrames = 3, kHiddenFrames = 2;
    if (app.scr_msg_wait == kWaitForKey) SMINC_ActiveReset(app);
    if (app.gamPha == kPhaseField)
        app.joy_wait = kIgnoredKeyFrames;
    else
        app.not_flip_cnt = kHiddenFrames;
    const int mode = app.scr_msg_wait_mode;
    scr_msg_clr(app);
    app.scr_msg_wait_mode = mode;
    app.old_scr_msg_wait = 1;
    if (app.scr_msg_idx == -1) end_message(app);
    follow_warp_or_jump(app);
    app.tbox_wep_idx = 0;
}

void initSelScrMsg(GameLib& app) {
    app.sys->sel_scr_msg.fill({});
    app.sys->sel_a_msg.fill({});
    app.sys->flagDrawSelScrMsg = false;
}

void setSelScrMsg(GameLib& app) {
    if (std::ranges::all_of(app.a_msg, &std::string::empty)) return;
    app.sys->sel_scr_msg = app.scr_msg;
    app.sys->sel_a_msg = app.a_msg;
    app.sys->flagDrawSelScrMsg = false;
}

}  // namespace seirinki
