#include "script/choices.h"

#include <algorithm>
#include <array>
#include <limits>

#include "common/random.h"
#include "data/engine/scripts.h"
#include "data/tables/shops.h"
#include "data/texts/battle.h"
#include "field/actors/press_buffer.h"
#include "input/buttons.h"
#include "input/devices.h"
#include "input/key_masks.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/text.h"
#include "render/windows.h"
#include "script/covered_people.h"
#include "script/message.h"
#include "script/message_pages.h"
#include "script/portraits.h"
#include "script/quest_notice.h"
#include "script/sections.h"
#include "state/event_kinds.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRowPitch = 80, kQuestRowPitch = 52, kShopRowPitch = 88, kAnswerX = 200;
constexpr int kConfirmFrames = 15;
constexpr int kLastPageLine = 9;
constexpr int kFirstAnswerSection = 98'990;

/// Bright choices don't darken the picture. Their answers are short and are shown beside the
/// speaker.
constexpr int kMaxBrightChoiceWidth = 400, kBrightRowPitch = 52, kBrightChoiceMargin = 32;

int row_pitch(const GameLib& app) {
    if (app.has_bright_choice) return kBrightRowPitch;
    if (app.mes_quest_data_draw) return kQuestRowPitch;
    return app.scr_msg_shop_msg_flg ? kShopRowPitch : kRowPitch;
}

struct RowSpan {
    int left, width;
};

/// Returns the width of a bright choice (one that doesn't darken the picture), which is a quarter
/// wider than its longest answer, plus the margins.
int bright_choice_width(const GameLib& app) {
    int max_text_width = 0;
    for (int line = app.rnd_line_sta; line <= std::min(app.rnd_line_end, kLastPageLine); ++line) {
        max_text_width =
            std::max(max_text_width, str_getWidth(app, app.a_msg[static_cast<std::size_t>(line)]));
    }
    return std::min(max_text_width * 5 / 4 + 2 * kBrightChoiceMargin, kMaxBrightChoiceWidth);
}

constexpr int kRowMargin = 40;

/// Returns the height of all answers of a bright choice (one that doesn't darken the picture), one
/// below the other.
int bright_choice_height(const GameLib& app) {
    return kBrightRowPitch * (app.rnd_line_end - app.rnd_line_sta + 1);
}

/// Returns the top edge of a bright choice, which ends just above the message window.
int bright_choice_top(const GameLib& app, int left) {
    constexpr int kGap = 10, kNameTabHeight = 30;
    const int name_height =
        left < kCanvasWidth / 2 ? kNameTabHeight : 0;  // the speaker's name is on the left
    const int bottom = app.sys->screen_ofy + kMessageWindowTop - kGap - name_height;
    return bottom - bright_choice_height(app);
}

/// Returns the left edge for a bright choice (one that doesn't darken the picture). Chooses the
/// position beside the portraits at which the answers cover the fewest people.
int find_bright_choice_left(const GameLib& app) {
    const int width = bright_choice_width(app), middle = (kCanvasWidth - width) / 2;
    int best = middle, min_covered = std::numeric_limits<int>::max();
    const auto try_at = [&](int left) {
        const int top = bright_choice_top(app, left);
        const int covered =
            count_covered_people(app, {left, top, width, bright_choice_height(app)});
        if (covered < min_covered) min_covered = covered, best = left;
    };
    if (app.bupNum[kRightPlace] == 0) try_at(kCanvasWidth - kRowMargin - width);
    if (app.bupNum[kLeftPlace] == 0) try_at(kRowMargin);
    try_at(middle);
    return best;
}

RowSpan row_span(const GameLib& app) {
    if (app.mes_quest_data_draw) return {kNoticeLeft, kNoticeWidth};
    if (!app.has_bright_choice) return {kRowMargin, kCanvasWidth - 2 * kRowMargin};
    return {app.bright_choice_x, bright_choice_width(app)};
}

int first_row_y(const GameLib& app) {
    // Bright answers don't need `answer_count`, which is still 0 in their first frame.
    if (app.has_bright_choice) return bright_choice_top(app, app.bright_choice_x);
    constexpr int kShopBottom = 293, kShopRisePerRow = 36;
    constexpr int kLastQuestRowY = 586, kScreenMiddleY = 309;
    const int rows = answer_count(app);
    const int distance_to_last_row = row_pitch(app) * (rows - 1);
    if (app.scr_msg_shop_msg_flg) return kShopBottom - kShopRisePerRow * rows;
    // On a quest board, the answers are below the notice.
    if (app.mes_quest_data_draw) return kLastQuestRowY - distance_to_last_row;
    if (!is_message_window_visible(app)) return kScreenMiddleY - distance_to_last_row / 2;
    switch (rows) {  // above the message window
        case 2:
            return 220;
        case 4:
            return 140;
        case 5:
            return 100;
        default:
            return 180;
    }
}

bool is_cancel_pressed(const GameLib& app) {
    return app.joyTrg & kSoftKey1 || IsButtonDownSoftKey(app, soft_key::cancel_choice);
}

/// Returns the row that was tapped or whose number key was pressed, or -1 if there is none. Moving
/// the cursor takes precedence.
int pressed_row(const GameLib& app) {
    if (app.joyCnt & kDirections) return -1;
    for (int row = 0; row < answer_count(app); ++row) {
        const auto number_key = static_cast<rt::Key>(static_cast<int>(rt::Key::n1) + row);
        if (app.joyTrg & key_bits(KEY_DIR_0 + row) || GKEY::GetKeyDown(app, number_key)) return row;
    }
    return -1;
}

/// Whether the player was too late to answer a timed choice.
bool is_time_up(const GameLib& app) {
    return app.kaiwa_sel_flg && app.kaiwa_time >= kChoiceTimeoutFrame;
}

void move_cursor(GameLib& app) {
    const bool side_by_side =
        app.scr_tbox_msg_flg;  // the answers of a treasure box are side by side
    const std::int64_t forward_keys = side_by_side ? kDown | kRight : kDown,
                       back_keys = side_by_side ? kUp | kLeft : kUp;
    const bool is_forward = app.joyCnt & forward_keys;
    if (!is_forward && !(app.joyCnt & back_keys)) return;
    if (is_time_up(app)) return;
    const int next =
        next_index(app.sel_idx, is_forward ? 1 : -1, answer_count(app), is_only_repeat(app));
    if (next == app.sel_idx) return;
    app.sel_idx = static_cast<std::int16_t>(next);
    snd_req_sub(app, sound::cursor, kChannelEffect);
}

/// Returns the section at which the message continues after an answer. Choices within the answers
/// of another choice have sections of their own at each depth.
int answer_section(const GameLib& app, int answer) {
    constexpr int kSectionsPerDepth = 10;
    return kFirstAnswerSection + kSectionsPerDepth * app.uin_sindo + answer;
}

/// Lets `scr_msg_clr` make the unavailable answers available again.
void release_unavailable_answers(GameLib& app) {
    for (int i = 0; i < saved::choice_states.count; ++i) {
        if (get(app, saved::choice_states[i]) == kUnavailable)
            set(app, saved::choice_states[i], kWasUnavailable);
    }
}

/// Continues the message at the section of the answer in this row.
void apply_answer(GameLib& app, int row) {
    const bool is_shuffled = app.rnd_idx != -1;
    const int answer = is_shuffled ? SYSDAT::rnd_sel_tbl[app.rnd_idx][row] : row;
    set(app, saved::choice_answer, answer);
    app.scr_msg_arena_msg_flg = app.scr_msg_shop_msg_flg = 0;
    release_unavailable_answers(app);
    scr_msg_clr(app);
    app.scr_msg_idx = chk_scr_msg(app, app.scr_msg_idx, answer_section(app, answer));
    app.uin_cnt_copy = 0;
    app.cptDrw &= ~kDrawWindow;
    bup_set(app, kNoPortrait, kAllPositions);
    app.not_flip_cnt = 3;
    if (app.scr_msg_idx != -1) return;
    // There is no section for this answer, so the message ends.
    app.scr_msg_wait = kWaitForKey;
    next_msg_set(app);
}

/// Returns the answer that the cancel key selects, or -1 if it selects none.
int cancel_answer(const GameLib& app) {
    constexpr int kLastAnswerOfInn = 1, kLastAnswerOfShop = 3;
    // Further kinds of events with four answers, the last of which means "back".
    constexpr int kSpecialShop = 45, kSpecialShop2 = 47;
    const int kind = get(app, saved::event_kind);
    if (kind == event_kind::inn) return kLastAnswerOfInn;
    const bool is_shop =
        event_kind::is_at_counter(kind) || kind == kSpecialShop || kind == kSpecialShop2;
    return is_shop ? kLastAnswerOfShop : app.can_idx;
}

constexpr bool kByKey = true, kByTap = false;

void confirm_answer(GameLib& app, int row, bool by_key) {
    app.sel_idx = static_cast<std::int16_t>(row);
    if (!is_answer_available(app, row)) {
        app.joyTrg = 0;  // the key press has no other effect
        return;
    }
    snd_req_sub(app, sound::confirm, kChannelEffect);
    app.tap_key_select = by_key;
    ignore_taps_after_reading(app);
    const bool is_shop_or_arena = app.scr_msg_shop_msg_flg || app.scr_msg_arena_msg_flg;
    app.scr_msg_sel_wait = is_shop_or_arena ? 1 : kConfirmFrames;
}

/// Advances the time of the choice. Returns whether the choice has been visible for long enough
/// that the player has noticed it. Each press of the confirm key restarts this wait, because the
/// player may still be turning pages. In a timed choice a press doesn't restart it, so that the
/// player doesn't lose time: only the first `kAnswerDelayFrames` frames ignore keys.
bool update_choice_timer(GameLib& app) {
    const bool is_timed = app.kaiwa_sel_flg != 0;
    if (app.kaiwa_time < kChoiceTimeoutFrame) app.kaiwa_time += is_timed ? app.kaiwa_time_add : 1;
    if (app.answer_delay_frames > 0) {
        --app.answer_delay_frames;
        return false;
    }
    if (is_timed || app.kaiwa_time > kAnswerDelayFrames) return true;
    if (app.joyNowTrg & kSelect) app.kaiwa_time = 0;
    return false;
}

/// Keeps the chosen row highlighted for some frames before its answer takes effect. Returns true
/// during that time.
bool update_confirmation(GameLib& app) {
    if (!app.scr_msg_sel_wait) return false;
    --app.scr_msg_sel_wait;
    if (app.scr_msg_sel_wait == 0) apply_answer(app, app.sel_idx);
    return true;
}

/// Draws the details of an arena rank: the required level and the party's progress.
void draw_arena_rank(GameLib& app, int rank, int y) {
    constexpr int kFontSize = 18, kCrownPattern = 256, kMaxWins = 5;
    constexpr int kLevelX = 64, kWinsX = 880, kCrownX = 840;
    const int arena = app.scr_msg_arena_msg_flg;
    if (arena < 1 || arena > saved::arena_wins.rows || rank >= saved::arena_wins.columns) return;
    const int wins = std::clamp(get(app, saved::arena_wins[arena - 1][rank]), 0, kMaxWins);
    const auto text_y = static_cast<float>(y + 3);
    setFont(app, kFontSize);
    setColor(app, 0xffffff);
    drawString_sub(app, GDAT::arena_lv_str_tbl[arena][rank], kLevelX, text_y, kShadowed);
    drawString_sub(app,
                   is_answer_available(app, rank) ? GDAT::arena_win_num_str_tbl[wins]
                                                  : std::string_view("上の全戦攻略で開く"),
                   kWinsX, text_y, kShadowed);
    if (wins == kMaxWins) draw_ptn(app, kCrownPattern, kCrownX, static_cast<float>(y - 4));
}

/// The kinds of counters, in the order of the columns of `shop_sel_msg_tbl`.
enum class Counter { inn, goods, arms, exchange, seeds, seeds_for_gold };

Counter current_counter(const GameLib& app) {
    constexpr int kGoods = 0, kArms = 1, kGuild = 2, kTickets = 3;  // kinds of shops
    if (!app.scr_msg_shop_msg_flg) return Counter::inn;
    switch (get(app, saved::shop_kind)) {
        case kGoods:
            return Counter::goods;
        case kArms:
            return Counter::arms;
        case kGuild:
        case kTickets:
            return Counter::exchange;
        default: {
            const bool takes_gold = get(app, saved::shop_variant) == 1;
            return takes_gold ? Counter::seeds_for_gold : Counter::seeds;
        }
    }
}

/// Darkens the picture behind the answers, down to the message window if that is visible.
void draw_choice_shade(GameLib& app) {
    constexpr std::uint32_t kShadeColour = 0xe5000000;
    if (app.mes_quest_data_draw || app.has_bright_choice) return;
    if (!is_message_window_visible(app)) return fill_screen(app, kShadeColour);
    constexpr int kOverhang = 1;  // beyond both sides of the screen
    const int margin_x = app.sys->screen_ofx + kOverhang, margin_y = app.sys->screen_ofy;
    fillRectRGB(app, -margin_x, -margin_y, kCanvasWidth + 2 * margin_x,
                2 * margin_y + kMessageWindowTop, kShadeColour);
}

/// On a quest board, the first answer takes the reward of a finished quest, and the second one
/// shows the next notice. Either may be unavailable. Moves the cursor to the first available
/// answer.
void skip_unavailable_board_answers(GameLib& app) {
    if (!app.mes_quest_data_draw || app.sel_idx != 0 || is_answer_available(app, 0)) return;
    app.sel_idx = is_answer_available(app, 1) ? 1 : 2;
}

/// Draws the remaining time of a timed choice as a bar above the answers.
void draw_remaining_time(GameLib& app, RowSpan span) {
    constexpr int kFontSize = 18, kBarHeight = 6, kBarDistance = 40;
    constexpr std::uint32_t kColour = 0xffe9bd62;
    const int bar_y = answer_position(app, 0).y - kBarDistance,
              previous_font = setFont(app, kFontSize);
    setColor(app, kColour);
    drawString_sub(app, "残り時間", span.left + span.width / 2, bar_y - kFontSize - 6,
                   kOutlined | kCentred);
    setFont(app, previous_font);
    const int remaining_frames =
        std::clamp(kChoiceTimeoutFrame - app.kaiwa_time, 0, kChoiceTimeoutFrame);
    const int bar_width = remaining_frames * span.width / kChoiceTimeoutFrame;
    fillRectRGB(app, span.left + (span.width - bar_width) / 2, bar_y, bar_width, kBarHeight,
                kColour);
}

}  // namespace

void shuffle_answers(GameLib& app) {
    const int count = app.rnd_line_end - app.rnd_line_sta + 1;
    // The first two rows of `rnd_sel_tbl` only reorder the first two answers, so they are also
    // valid if there are no others.
    const int permutation_count = count == 2 ? 2 : 8;
    // Taken before the check, so that every choice uses up one random number.
    const int permutation = srnd(app) % permutation_count;
    if (count < 2 || count > 4) return;
    app.rnd_idx = permutation;
    const auto first = static_cast<std::size_t>(app.rnd_line_sta);
    const auto reorder = [&](auto& lines) {
        const auto original_lines = lines;
        for (int i = 0; i < count; ++i) {
            const auto from = static_cast<std::size_t>(SYSDAT::rnd_sel_tbl[app.rnd_idx][i]);
            lines[first + static_cast<std::size_t>(i)] = original_lines[first + from];
        }
    };
    reorder(app.scr_msg);
    reorder(app.a_msg);
    reorder(app.scr_msg_cnt);
}

int answer_count(const GameLib& app) { return std::max(app.uin_cnt_copy / kMarksPerAnswer, 0); }

bool is_answer_available(const GameLib& app, int answer) {
    return get(app, saved::choice_states[answer]) == kAvailable;
}

Point answer_position(const GameLib& app, int answer) {
    const int y = first_row_y(app) + row_pitch(app) * answer;
    if (app.scr_msg_shop_msg_flg) {
        const auto line = std::clamp(app.rnd_line_sta + answer, 0, kLastPageLine);
        const RowSpan row = row_span(app);
        return {row.left + (row.width - str_getWidth(app, app.a_msg[line])) / 2, y};
    }
    if (app.has_bright_choice || app.mes_quest_data_draw)
        return {row_span(app).left + kBrightChoiceMargin, y};
    return {app.scr_msg_user_x >= 0 ? app.scr_msg_user_x : kAnswerX, y};
}

std::string_view keeper_question(const GameLib& app) {
    constexpr int kTownCount = 12;
    if (!app.scr_msg_shop_msg_flg && !app.yad_plate_flg) return {};
    const int map = get(app, saved::map);
    const int shopkeeper = get(app, saved::shopkeeper);
    // The maps 1 to 12 are the towns. The rows of the table are their shopkeepers.
    const bool is_town = map >= 1 && map <= kTownCount;
    const int row = shopkeeper == 0 && is_town ? map - 1 : shopkeeper;
    return GDAT::shop_sel_msg_tbl[row][static_cast<int>(current_counter(app))];
}

void draw_answer_rows(GameLib& app) {
    constexpr int kTextOffset = 6, kTouchOffset = 13, kRowHeight = 34, kTouchHeight = 48;
    if (app.scr_tbox_msg_flg) return;  // the window of a treasure box has its own rows
    const bool is_first_frame = answer_count(app) == 0;  // the answers are counted afterwards
    if (is_first_frame) app.bright_choice_x = find_bright_choice_left(app);
    draw_choice_shade(app);
    const RowSpan span = row_span(app);
    if (app.kaiwa_sel_flg) draw_remaining_time(app, span);
    for (int row = 0; row < answer_count(app); ++row) {
        const bool has_cursor = row == app.sel_idx;
        const bool is_lit =
            has_cursor && (get(app, saved::is_using_buttons) || app.scr_msg_sel_wait);
        const int y = answer_position(app, row).y;
        window_draw(app, span.left, y - kTextOffset, span.width, kRowHeight,
                    is_lit ? kWindowBar | kWindowLit : kWindowBar);
        draw_arena_rank(app, row, y);
        if (app.rireki_disp_flg || app.scr_msg_sel_wait) continue;
        const RowSpan touch_span = app.has_bright_choice ? span : RowSpan{0, kCanvasWidth};
        sys_key_req(app, KEY_DIR_0 + row, touch_span.left, y - kTouchOffset, touch_span.width,
                    kTouchHeight);
    }
}

void choose_answer(GameLib& app, int answer) {
    if (answer_count(app) > 0 && !app.scr_msg_sel_wait) confirm_answer(app, answer, kByTap);
}

void update_choice(GameLib& app) {
    if (answer_count(app) == 0) return;
    const bool is_being_confirmed = update_confirmation(app);
    if (is_being_confirmed) return;
    app.joy_wait = app.sys->msg_touch_clear = 0;  // accept input as soon as answers are visible
    skip_unavailable_board_answers(app);

    const int row = pressed_row(app);
    // A click on an answer of a bright choice always counts, because these answers are not where
    // players click to turn pages.
    if (row != -1 && app.has_bright_choice) return confirm_answer(app, row, kByTap);
    if (!update_choice_timer(app)) return move_cursor(app);
    if (is_time_up(app) && app.can_idx != -1) {
        app.rnd_idx = -1;  // `can_idx` is an answer's number, not a row
        app.timed_out_choices.push_back(app.scr_msg_idx);
        return apply_answer(app, app.can_idx);
    }
    const int cancelling_answer = is_cancel_pressed(app) ? cancel_answer(app) : -1;
    if (cancelling_answer != -1) {
        snd_req_sub(app, sound::confirm, kChannelEffect);
        app.rnd_idx = -1;         // this is an answer's number, not a row
        ignore_confirm_key(app);  // the same press mustn't also change the party's leader
        return apply_answer(app, cancelling_answer);
    }
    if (row != -1) return confirm_answer(app, row, kByTap);
    if (app.joyTrg & kSelect) return confirm_answer(app, app.sel_idx, kByKey);
    move_cursor(app);
}

}  // namespace seirinki
