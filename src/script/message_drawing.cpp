#include "script/message_drawing.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "data/engine/scripts.h"
#include "field/map/map_drawing.h"
#include "field/map/map_names.h"
#include "field/map/mini_map.h"
#include "input/keys.h"
#include "party/names.h"
#include "render/colours.h"
#include "render/numbers.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/banners.h"
#include "script/choices.h"
#include "script/field_lock.h"
#include "script/history.h"
#include "script/message.h"
#include "script/message_buttons.h"
#include "script/message_pages.h"
#include "script/portraits.h"
#include "script/quest_notice.h"
#include "script/scene_tint.h"
#include "script/story_picture.h"
#include "script/text_pass.h"
#include "script/transitions.h"
#include "script/triggers.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kWindowHeight = 160;
constexpr int kTextTop = 472, kTextX = 200, kLineHeight = 32;
constexpr int kTextFont = 24, kNameFont = 20, kDefaultFont = 18;
constexpr int kAllLetters = 9999;

bool is_facility_question(const GameLib& app) {
    return app.scr_msg_shop_msg_flg || app.scr_msg_arena_msg_flg || app.yad_plate_flg;
}
bool in_choice(const GameLib& app) { return app.scr_msg_wait == kWaitForChoice; }
bool is_spoken(const GameLib& app) {
    return app.name_win_idx != -1 &&
           (app.name_win_cod != kNoSpeaker || app.name_win_cod_old != kNoSpeaker);
}

// Colours over the whole screen.

enum class FillLayer { behind_window, in_front_of_window };

struct ScreenFill {
    std::uint32_t colour;
    FillLayer layer = FillLayer::in_front_of_window;
    bool leaves_window_free = false;
};

/// Returns how a kind of `saved::screen_fill` is drawn.
ScreenFill screen_fill_of(int kind) {
    constexpr std::uint32_t kBlack = 0xff000000, kWhite = 0xffffffff;
    switch (kind) {
        case fill::black_behind_window:
            return {kBlack, FillLayer::behind_window};
        case fill::white_behind_window:
            return {kWhite, FillLayer::behind_window};
        case fill::black_above_window:
            return {.colour = kBlack, .leaves_window_free = true};
        case fill::white_above_window:
            return {.colour = kWhite, .leaves_window_free = true};
        case fill::white:
            return {kWhite};
        default:
            return {kBlack};
    }
}

/// Fills the screen with the colour of `saved::screen_fill`, if it belongs to this layer.
void draw_screen_fill(GameLib& app, FillLayer layer) {
    const int kind = get(app, saved::screen_fill);
    const ScreenFill fill = screen_fill_of(kind);
    if (kind == fill::none || fill.layer != layer) return;
    if (!fill.leaves_window_free)
        return fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight, fill.colour);
    constexpr int kOverhang = 5;  // beyond both sides of the screen
    const int margin_x = app.sys->screen_ofx + kOverhang, margin_y = app.sys->screen_ofy;
    fillRectRGB(app, -margin_x, -margin_y, kCanvasWidth + 2 * margin_x, 2 * margin_y + kTextTop,
                fill.colour);
}

// The window.

void draw_window(GameLib& app) {
    const gameSystem& sys = *app.sys;
    if (!is_message_window_visible(app) || app.mes_quest_data_draw || app.scr_tbox_msg_flg) return;
    if (!has_visible_line(app) && !get(app, saved::is_skipping_text)) return;
    window_draw(app, -sys.screen_ofx, sys.screen_ofy + kMessageWindowTop,
                2 * sys.screen_ofx + kCanvasWidth, kWindowHeight, kWindowMessage,
                {.part = WindowPart::dense});
}

void scr_name_draw(GameLib& app) {
    constexpr int kNamePlatePattern = 221, kPlateX = 108, kNameX = 160, kNameOffsetY = 7;
    if (!is_spoken(app) || !is_message_window_visible(app) || app.scr_tbox_msg_flg) return;
    const int y = app.sys->screen_ofy + kTextTop;
    // The name stays visible when the speaker is reset.
    if (app.name_win_cod != kNoSpeaker) app.name_win_cod_old = app.name_win_cod;
    draw_ptn(app, kNamePlatePattern, kPlateX, static_cast<float>(y));
    setFont(app, kNameFont);
    constexpr bool kByGroup = true;
    setColor(app, SYSDAT::chr_name_col[chk_name_col_idx(app.name_win_idx, kByGroup)]);
    drawString_sub(app, get_chr_name(app, app.name_win_idx), kNameX,
                   static_cast<float>(y + kNameOffsetY), kShadowed);
    setFont(app, kDefaultFont);
}

constexpr int kOffsetBelowName = 54;

/// Returns the distance from `kTextTop` to the first line of a page. Pages with one or two lines
/// start lower.
int first_line_offset(int lines) {
    if (lines == 1) return 109;
    return lines == 2 ? 90 : 71;
}

/// Returns the number of lines in the question above the answers.
int question_lines(const GameLib& app) {
    const auto& page = app.sys->sel_a_msg;
    return static_cast<int>(std::ranges::count_if(page, std::not_fn(&std::string::empty)));
}

/// Returns the distance from `kTextTop` to the text. Counts the lines of a new page first, because
/// the distance stays the same while a page is shown.
int update_text_offset(GameLib& app) {
    if (is_spoken(app) || is_facility_question(app)) return kOffsetBelowName;
    if (in_choice(app) || answer_count(app)) return first_line_offset(question_lines(app));
    if (!app.msg_locate_flg) {
        const int lines = scr_msg_line_chg(app);
        // Without text, the page starts where the previous one did, if that had a single line.
        if (lines < 1) return app.msg_locate_line == 1 ? first_line_offset(1) : kOffsetBelowName;
        app.msg_locate_line = lines;
        app.msg_locate_flg = 1;
    }
    return first_line_offset(app.msg_locate_line);
}

Point message_position(GameLib& app) {
    constexpr int kBoxMiddle = 331, kHalfLine = 13;
    constexpr int kRaise = 20, kRaiseForTwoAnswers = 10, kRaiseWithoutName = 16;
    const int top = app.sys->screen_ofy + kTextTop;
    if (app.scr_tbox_msg_flg) return {kTextX, kBoxMiddle - kHalfLine * (app.scr_msg_line + 1)};
    if (app.scr_msg_user_x >= 0) return {app.scr_msg_user_x, top + app.scr_msg_user_y};
    int y = top + update_text_offset(app);
    if (app.scr_msg_up_flg) y -= app.uin_cnt_max == 2 ? kRaiseForTwoAnswers : kRaise;
    if (!is_spoken(app)) y -= kRaiseWithoutName;
    return {kTextX, y};
}

struct PageLines {
    const Array<std::string, 10>&source_lines, &visible_lines;
};

/// Draws a complete page: the previous page, or the question above the answers.
void draw_whole_page(GameLib& app, const PageLines& page, Point at) {
    if (app.scr_tbox_msg_flg) return;
    for (std::size_t i = 0; i < page.source_lines.size(); ++i) {
        if (page.visible_lines[i].empty()) continue;
        app.cur_msg_len = static_cast<std::int16_t>(str_getWidth(app, page.visible_lines[i]));
        _code_drawString(app, {.text = page.source_lines[i],
                               .x = static_cast<float>(at.x),
                               .y = static_cast<float>(at.y + kLineHeight * static_cast<int>(i)),
                               .mode = PassMode::draw_first_letters,
                               .max_letters = kAllLetters});
    }
}

/// Draws the question of a shopkeeper or innkeeper, below the greeting.
void draw_keeper_question(GameLib& app, Point page) {
    setColor(app, 0xffffff);
    drawString_sub(app, keeper_question(app), static_cast<float>(page.x),
                   static_cast<float>(page.y + kLineHeight * question_lines(app)), kShadowed);
}

/// Draws the letters of the page that have appeared so far.
void draw_page(GameLib& app, Point at) {
    constexpr int kUnitsPerLetter = 20, kMaxLines = 10, kDimmedBrightness = 72;
    int letters = app.scr_msg_put_cnt / kUnitsPerLetter;
    const int lines = std::min(app.scr_msg_line + 1, kMaxLines);
    for (int i = 0; i < lines; ++i) {
        if (i > 0 && letters <= 0 && !in_choice(app)) return;
        const int answer = i - app.rnd_line_sta;
        const bool is_answer = in_choice(app) && answer >= 0 && i <= app.rnd_line_end;
        const Point position =
            is_answer ? answer_position(app, answer) : Point{at.x, at.y + kLineHeight * i};
        app.cur_msg_len = static_cast<std::int16_t>(str_getWidth(app, app.a_msg[i]));
        _code_drawString(
            app,
            {.text = app.scr_msg[i],
             .x = static_cast<float>(position.x),
             .y = static_cast<float>(position.y),
             .mode = PassMode::draw_first_letters,
             .max_letters = in_choice(app) ? kAllLetters : letters,
             .brightness = is_answer && !is_answer_available(app, answer) ? kDimmedBrightness : 100,
             .draw = !app.scr_tbox_msg_flg});
        letters -= app.scr_msg_cnt[i];  // the rest is left for the next lines
    }
}

/// Adds the page to the history once it has been complete for a few frames.
void log_page(GameLib& app) {
    const bool is_complete = app.scr_msg_put_cnt >= app.scr_msg_cnt_max;
    const bool is_frame_hidden = app.not_flip_cnt || app.not_flip_cnt_w;
    if (app.scr_msg_draw_chk == 0 || !is_complete || is_frame_hidden) return;
    --app.scr_msg_draw_chk;
    if (app.scr_msg_draw_chk == 0 && !in_choice(app)) msg_rireki_set(app);
}

/// Draws the marker for the next page, and makes a tap anywhere act as the confirm key. The marker
/// moves down briefly when a key was pressed too early.
void draw_next_page_marker(GameLib& app) {
    constexpr int kMarkerPattern = 141, kMarkerX = 970, kMarkerY = 566, kEarlyPressOffset = 10;
    if (app.scr_msg_wait != kWaitForKey || app.rireki_disp_flg) return;
    sys_key_req(app, KEY_DIR_SELECT, -app.sys->screen_ofx, 0,
                kCanvasWidth + 2 * app.sys->screen_ofx, kCanvasHeight);
    const bool complete = app.scr_msg_put_cnt >= app.scr_msg_cnt_max;
    const bool turns_automatically = app.next_key_wait_off || !app.page_pauses.empty();
    if (!complete || turns_automatically || is_transition_running(app) || app.mov_next_flg) return;
    if (app.scr_tbox_msg_flg) return;  // the window of a treasure box has its own marker
    const float y_offset = app.sys->early_press_frames ? kEarlyPressOffset : app.curMov;
    draw_ptn(app, kMarkerPattern, kMarkerX,
             static_cast<float>(app.sys->screen_ofy + kMarkerY) + y_offset);
}

/// Draws the party's money or points beside the question of a shop, an inn or the arena.
void draw_purse(GameLib& app) {
    constexpr int kGoldPattern = 249, kPointsPattern = 250, kExchangeShop = 2, kTicketShop = 3;
    if (!is_facility_question(app) && !app.enazi_plate_flg) return;
    const int y = -app.sys->screen_ofy, kind = get(app, saved::shop_kind);
    const bool is_exchange =
        app.scr_msg_shop_msg_flg && (kind == kExchangeShop || kind == kTicketShop);
    const bool shows_points = app.enazi_plate_flg || is_exchange;
    constexpr int kLeft = 848, kWidth = 210, kHeight = 42, kIconX = 868, kLastDigitX = 1022;
    window_draw(app, kLeft, y + 5, kWidth, kHeight, kWindowPanel);
    draw_ptn(app, shows_points ? kPointsPattern : kGoldPattern, kIconX, static_cast<float>(y + 11));
    constexpr int kMinDigits = 1;
    const int amount = get(app, shows_points ? saved::energy_elements : saved::gold);
    draw_kazu(app, amount, kMinDigits, kLastDigitX, y + 18);
}

/// Sets the height of the question (`msg_locate_old_y`). A question that somebody speaks is drawn
/// below the speaker's name, even if the page before it was the narrator's and started at a
/// different height. A narrator's question, or a question on the very first page, is drawn at
/// `page_y`.
void set_question_height(GameLib& app, int page_y) {
    if (app.msg_locate_old_y == 0 || !is_spoken(app))
        app.msg_locate_old_y = page_y;
    else if (!app.scr_tbox_msg_flg && app.scr_msg_user_x < 0)
        app.msg_locate_old_y = app.sys->screen_ofy + kTextTop + kOffsetBelowName;
}

/// Draws a question, its answers, and what belongs to them.
void draw_choice(GameLib& app, Point at) {
    const gameSystem& sys = *app.sys;
    app.uin_cnt = 0;  // `draw_page` counts the marks of the answers
    if (app.mes_quest_data_draw) draw_quest_notice(app);
    draw_answer_rows(app);
    draw_purse(app);
    set_question_height(app, at.y);
    const Point page{at.x, app.msg_locate_old_y};
    if (!app.mes_quest_data_draw) draw_whole_page(app, {sys.sel_scr_msg, sys.sel_a_msg}, page);
    draw_keeper_question(app, page);
    draw_page(app, at);
    app.uin_cnt_copy = app.uin_cnt;
}

/// Draws the current page. While the message reads the next page, the previous one stays visible.
void draw_text(GameLib& app, Point at) {
    app.msg_locate_old_y = at.y;
    const bool is_next_page_pending = app.scr_msg_wait == kNotWaiting && app.old_scr_msg_wait;
    if (is_next_page_pending && app.scr_msg_idx != -1 && !is_facility_question(app))
        draw_whole_page(app, {app.bk_scr_msg, app.bk_a_msg}, at);
    else
        draw_page(app, at);
}

void scr_msg_draw(GameLib& app) {
    gameSystem& sys = *app.sys;
    constexpr int kVisibleFrames = 4, kIgnoredTouchFrames = 10;
    sys.msg_show_flg = kVisibleFrames;
    sys.msg_bust_clr_flg = 0;
    const bool was_hidden = std::exchange(sys.msg_show_not_flg, 0) == -1;  // in the last frame
    if (was_hidden) sys.msg_touch_clear = kIgnoredTouchFrames;
    if (app.msg_draw_wait > 0) return;
    app.cur_ofs_x = 0;  // a page may have moved its own text to the side
    setFont(app, app.scr_tbox_msg_flg ? kDefaultFont : kTextFont);
    const Point at = message_position(app);
    if (app.scr_msg_put_cnt > 0) ++app.scr_msg_draw_cnt;
    in_choice(app) ? draw_choice(app, at) : draw_text(app, at);
    log_page(app);
    draw_next_page_marker(app);
    setFont(app, kDefaultFont);
}

/// Draws the parts selected by `bits` (`kDrawText` and others).
void cock_wrt(GameLib& app, int bits) {
    if (bits & kDrawText && does_transition_hide_window(app)) bits &= ~kDrawWindow;
    if (!(bits & kNoTint)) draw_scene_tint(app);
    draw_map_lights(app);
    draw_field_mini_map(app);  // above the tint, so that it stays readable at night
    draw_screen_fill(app, FillLayer::behind_window);
    const bool is_window_visible =
        (bits & kDrawWindow && !(bits & kWindowHiddenMask)) || app.scr_msg_win_put_flg;
    draw_story_picture(app, is_window_visible);
    if (bits & kDrawPortraits && !get(app, saved::is_skipping_text) &&
        (is_window_visible || app.bup_disp_no_msg))
        draw_portraits(app);
    // While text is skipped, the window stays visible until the end. Otherwise it would flicker
    // with every page.
    if (is_window_visible || (get(app, saved::is_skipping_text) && is_message_open(app)))
        draw_window(app);
    if (!is_window_visible) return;
    scr_msg_draw(app);
    if (has_visible_line(app)) scr_name_draw(app);
    draw_message_buttons(app);
}

/// Fades the picture in after a battle within a scene. The scene continues at once, and its first
/// lines move the characters to where the battle has left them. The black screen hides this. A
/// transition can't be used, because it would end with the first of these lines.
void draw_after_battle_fade(GameLib& app) {
    if (app.after_battle_fade_frames <= 0) return;
    const int alpha = std::min<int>(app.after_battle_fade_frames, kBattleFadeInFrames) * 255 /
                      kBattleFadeInFrames;
    fill_screen(app, static_cast<std::uint32_t>(alpha) << 24);
    if (!app.sys->not_render_flg)
        --app.after_battle_fade_frames;  // count only passes that show a frame
}

}  // namespace

void cock_disp(GameLib& app) {
    const int bits = app.cptDrw;
    app.cptDrw &= ~kNoTint;  // only valid for this frame
    cock_wrt(app, bits);
    draw_screen_fill(app, FillLayer::in_front_of_window);
    if (is_transition_running(app)) efe_draw(app);
    draw_after_battle_fade(app);
    map_name_ctrl(app);
    draw_map_name(app);
    if (app.top_msg_tbl_cnt > 0) top_msg_draw(app);
    if (app.rireki_disp_flg) rireki_draw(app);
    mes_chr_make_chk(app);
}

void cptDraw_clr(GameLib& app, bool keep_portraits) {
    if (!app.sys->flagDrawSelScrMsg) app.cptDrw &= ~app.msgFlg;
    if (keep_portraits) app.cptDrw |= kDrawPortraits;
    if (app.name_win_cod != kHideWindowDuringMoves && (app.mov_next_chk || app.mov_next_flg))
        app.cptDrw |= kDrawWindow | kDrawText;
}

bool does_transition_hide_window(const GameLib& app) {
    const int transition = app.efe_draw_flg;
    const bool is_flash_or_bars =
        transition == kFlash || transition == kBarsOpen || transition == kBarsClose;
    return is_flash_or_bars && !app.mov_next_flg;
}

int chk_name_col_idx(int name, bool by_group) {
    constexpr int kOtherSpeakersRow = 12;
    if (name < 0) return kOtherSpeakersRow;
    return by_group ? std::min(name, kOtherSpeakersRow) : name;
}

}  // namespace seirinki
