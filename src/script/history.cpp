/*
 * Keeps a log of the text the player has read and runs the screen that shows it. Pages and single
 * lines both end up in two parallel arrays, one for texts and one for line kinds, with
 * `scr_keep_msg_idx` as the next free place in both. `keep_scr_name_idx` remembers who spoke last,
 * which decides between a name line, a gap or neither. While `rireki_disp_flg` is set,
 * `update_message` does nothing, so the message stands still until the screen is gone.
 */
#include "script/history.h"

#include <algorithm>

#include "field/actors/move_slots.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "party/names.h"
#include "render/requests.h"
#include "script/field_lock.h"
#include "script/interpreter.h"
#include "script/message.h"
#include "script/message_pages.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "state/window_flags.h"
#include "ui/framework/bridge.h"

namespace seirinki {
namespace {

namespace Bridge = XdGUI::Bridge;

void add_line(GameLib& app, std::string text, int kind) {
    auto& lines = app.scr_keep_msg;
    auto& kinds = app.scr_keep_name_idx;
    if (app.scr_keep_msg_idx >= static_cast<int>(lines.size())) {
        std::rotate(lines.begin(), lines.begin() + 1, lines.end());
        std::rotate(kinds.begin(), kinds.begin() + 1, kinds.end());
        --app.scr_keep_msg_idx;
    }
    const auto at = app.scr_keep_msg_idx++;
    lines[at] = std::move(text);
    kinds[at] = static_cast<std::int16_t>(kind);
}

/// Whether the page only repeats the last lines of the history. A shopkeeper asks the same question
/// after every trade, and the history only needs it once.
bool repeats_last_lines(const GameLib& app) {
    if (!app.scr_msg_shop_msg_flg || app.name_win_idx != app.keep_scr_name_idx) return false;
    int at = app.scr_keep_msg_idx;  // the next free line; the last one is before it
    for (auto line = app.a_msg.rbegin(); line != app.a_msg.rend(); ++line) {
        if (is_blank(*line)) continue;
        // The page has more lines than the history, so it can't be a repeat.
        if (at == 0) return false;
        --at;
        // Stored lines have already been through `get_pname_chg`, so the page's line must be
        // converted too before the two can match.
        if (app.scr_keep_msg[at] != get_pname_chg(app, *line)) return false;
    }
    return true;
}

/// Closes the history and continues the message. Also removes the back button, because the player
/// can't go back from a message.
void close_history(GameLib& app) {
    Bridge::UiSleepPop(app, XdGUI::EPrefab::Menu08_Rireki);
    Bridge::BackBtn::End(app);
    app.rireki_disp_flg = 0;
    app.sys->shared_data.sys_window_flg &= ~window_flag::field_covered;
    // The message has stored this value before it opened the history.
    if (app.itemIdxKeepFlag && !app.menu_memo_jump) app.genFlg = app.genFlgKeep;
    // Cleared even if `genFlg` wasn't restored, so that a later closing can't bring back an
    // outdated value.
    app.itemIdxKeepFlag = false;
    clearKeyData(app);
}

}  // namespace

void msg_rireki_init(GameLib& app) {
    app.scr_keep_msg.fill({});
    app.scr_keep_name_idx.fill(kLogText);
    app.scr_keep_msg_idx = 0;
    app.name_win_idx = -1;
    app.keep_scr_name_idx = -1;
}

void msg_rireki_set(GameLib& app) {
    // `close_name_window` resets only `name_win_cod`, so the index alone doesn't show that
    // somebody is speaking.
    const bool has_speaker = app.name_win_idx != -1 && app.name_win_cod != kNoSpeaker;
    const auto first = std::ranges::find_if_not(app.a_msg, is_blank);
    // Must come before the first `add_line`, or a blank or repeated page would leave a stray gap
    // or name behind.
    if (first == app.a_msg.end() || repeats_last_lines(app)) return;
    if (!has_speaker)
        add_line(app, {}, kLogGap);
    else if (app.name_win_idx != app.keep_scr_name_idx)
        add_line(app, get_chr_name(app, app.name_win_idx), kLogName);
    // Speaker 4 on two pages gets one name line. After a page without a speaker this is -1, so the
    // name appears again on 4's next page.
    app.keep_scr_name_idx = has_speaker ? app.name_win_idx : -1;
    for (const std::string& line : app.a_msg) {
        if (!is_blank(line)) add_line(app, get_pname_chg(app, line), kLogText);
    }
}

void log_line(GameLib& app, std::string text) {
    add_line(app, {}, kLogGap);
    add_line(app, std::move(text), kLogText);
    // Makes the next page with a speaker show the name again, even if the same character goes on
    // talking.
    app.keep_scr_name_idx = -1;
}

void rireki_init(GameLib& app) {
    constexpr int kFadeSpeed = 10;
    Bridge::SetFadeSpeed(app, kFadeSpeed);
    Bridge::UiSleepPush(app, XdGUI::EPrefab::Menu08_Rireki);
    const XdGUI::ScreenRequest screen_request{.screen = XdGUI::EPrefab::Menu08_Rireki,
                                              .phase = kLogOpenedFromMessage,
                                              .trans = XdGUI::ETransition::FadeLayer};
    if (!Bridge::XdGUIBegin(app, screen_request)) Bridge::XdGUIAdd(app, screen_request);
    app.sftKeyChg = app.sftKeyChg2 = 0;
    app.scr_msg_skip_disp_flg = 0;
    app.rireki_disp_flg = 1;
}

void rireki_draw(GameLib& app) {
    constexpr int kVisibleKeyFrames = 3;
    // Renewed in each frame, so the countdown in `update_key_hiding` doesn't run out while the
    // history is open.
    keep_keys_visible(app, kVisibleKeyFrames);
    // Don't treat the message's text as new, because new text hides key presses.
    app.scr_msg_draw_cnt = app.scr_msg_draw_cnt_old = 0;
    int& window_flags = app.sys->shared_data.sys_window_flg;
    window_flags &= ~window_flag::tap_anywhere;
    window_flags |= window_flag::field_covered;
    raise_ui_screens(app);
    // Closing is noticed only by the screen's absence.
    if (!Bridge::IsContainPrefab(app, XdGUI::EPrefab::Menu08_Rireki)) close_history(app);
}

bool can_open_history(const GameLib& app) {
    constexpr int kFastForward = 2;
    const bool is_scene_hurrying = is_chase_running(app) || get(app, saved::is_skipping_text) ||
                                   get(app, saved::scene_fast_forward) == kFastForward;
    const bool is_at_counter = app.scr_msg_shop_msg_flg || app.scr_msg_arena_msg_flg ||
                               app.yad_plate_flg || app.mes_quest_data_draw;
    const bool has_feature =
        get(app, saved::feature_request_state) || get(app, saved::shop_request);
    return !get(app, saved::log_blocked) && !app.rireki_disp_flg && !is_scene_hurrying &&
           !is_at_counter && !has_feature;
}

}  // namespace seirinki
