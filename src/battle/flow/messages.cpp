/*
 * Keeps the message lines, speech timer, hit counter and displayed turn order of a battle moving
 * from frame to frame. Requests store a text and its time in `GameLib`, and the per-frame
 * functions run these times down by the step from `message_speed`. Hits have a running count, and
 * a displayed count that follows its own target. The turn order is shown from a copy, whose
 * sliding rows take over the battlers of `btl_act_order_tbl` when the slide ends, or at once in
 * automatic battle.
 */
#include "battle/flow/messages.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <string>

#include "battle/flow/battlers.h"
#include "battle/flow/phases.h"
#include "data/tables/skills.h"
#include "effects/battle_effects.h"
#include "input/keys.h"
#include "messages/battle.h"
#include "party/equipped_gear.h"
#include "party/items.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kExtraFrames = 10, kMaxHits = 999, kHitFadeFrames = 3;

/// Columns of the displayed turn order (`keep_act_order_tbl`).
enum IconColumn { battler, slide_frames, previous_row, is_new_turn };
constexpr int kRows = 30, kSlidingRows = 15, kMaxSlideFrames = 5;
constexpr std::int16_t kNoRow = -1;  ///< value of `previous_row` if an icon hasn't moved

// A time below 1 stays unchanged, and `count_down` ignores such times, so the message remains
// until it is replaced or cleared. A request for 60 frames becomes 70.
std::int16_t display_frames(int frames) {
    return static_cast<std::int16_t>(frames < 1 ? frames : frames + kExtraFrames);
}

/// Returns the row of a battler whose icon doesn't move.
Array<std::int16_t, 4> unmoved_icon(std::int16_t idx) {
    Array<std::int16_t, 4> row{};
    row[battler] = idx;
    // Row 0 would pass as an origin in `is_sliding`, so leaving the initial zero here would make a
    // resting icon count as moving.
    row[previous_row] = kNoRow;
    return row;
}

/// Counts down the display time of a message line. Returns true if it has just run out.
bool count_down(std::int16_t& frames, int step) {
    // A time that has already run out reports nothing, so the caller clears its text just once.
    // With 3 left and a step of 4, the time stops at 0 and the result is true.
    if (frames < 1) return false;
    frames = static_cast<std::int16_t>(std::max(0, frames - step));
    return frames == 0;
}

std::int16_t add_hits(int hits, int added) {
    return static_cast<std::int16_t>(std::min(kMaxHits, hits + added));
}

bool is_sliding(const std::array<std::int16_t, 4>& row) {
    return row[is_new_turn] || row[previous_row] != kNoRow;
}

/// Returns the row in which a battler's icon continues in the new turn order: the first one with
/// this battler that isn't matched with another icon yet, or `kNoRow`.
int find_new_row(const GameLib& app, int idx) {
    for (int row = 1; row < kSlidingRows; ++row) {
        if (!app.sys->isChk[row] && app.btl_act_order_tbl[row] == idx) return row;
    }
    return kNoRow;
}

/// Counts down the time of an enemy's speech. The confirm key ends the speech once it has been
/// shown for a short time.
void count_down_speech(GameLib& app, int step) {
    constexpr int kMinFrames = 20;
    // `BtlTimeCtrl` has already counted this frame, so speech ends twice as fast without effects.
    if (!IsBtlEffectDrawOk(app)) app.btlCountTime -= step;
    // This measures counted time, not frames: at a step of 1 it takes 20 frames with effects and
    // 10 without.
    const bool long_enough = app.startBtlCountTime - app.btlCountTime >= kMinFrames;
    if (long_enough && (app.joyTrg & kSelect)) app.btlCountTime = 0;
}

}  // namespace

int battle_speed(const GameLib& app) {
    const float speed = app.sys->ply_speed;
    // Converting NaN or infinity to `int` is undefined, so such a speed becomes 0, which makes the
    // message timers stand still.
    return std::isfinite(speed) ? static_cast<int>(speed) : 0;
}

int message_speed(const GameLib& app) {
    const int step = battle_speed(app);
    return app.kaiwa_flg && !app.btl_auto_flg ? std::min(step, 1) : step;
}

void BtlMessageReq(GameLib& app, std::string_view first, std::string_view rest, int frames) {
    // `rest` must not point into `btl_msg_log_tbl`, because `assign` overwrites that string before
    // `append` reads it.
    app.btl_msg_log_tbl.assign(first).append(rest);
    app.moji_time = frames + kExtraFrames;
    app.btl_msg_log_time = display_frames(frames);
    app.btl_skl_msg_flg = false;
}

void BtlMessageReq2(GameLib& app, std::string_view text, int frames) {
    // Without effects, the text replaces both lines and goes to the first one. Otherwise it goes
    // to the second line and leaves the first as it is.
    if (!IsBtlEffectDrawOk(app)) {
        BtlMessageClear(app);
        return BtlMessageReq(app, text, {}, frames);
    }
    app.btl_msg_log_tbl2 = text;
    app.btl_msg_log_time2 = display_frames(frames);
    app.moji_time = frames + kExtraFrames;
}

void BtlMessageClear(GameLib& app) {
    app.btl_msg_log_time = app.btl_msg_log_time2 = 0;
    app.btl_msg_log_tbl.clear();
    app.btl_msg_log_tbl2.clear();
    app.btl_skl_msg_flg = false;
}

void BtlMessageCtrl(GameLib& app) {
    const int step = message_speed(app);
    if (count_down(app.btl_msg_log_time, step)) {
        app.btl_msg_log_tbl.clear();
        app.btl_skl_msg_flg = false;
    }
    if (count_down(app.btl_msg_log_time2, step)) app.btl_msg_log_tbl2.clear();
}

void BtlTimeCtrl(GameLib& app) {
    if (app.btl_pha != battle_phase::action && app.btl_pha != battle_phase::event) return;
    const int step = message_speed(app);
    if (app.btlCountTime >= 1) {
        app.btlCountTime -= step;
        if (app.kaiwa_flg) count_down_speech(app, step);
        // Speech without effects subtracts the step twice, so a count of 1 can reach -1.
        app.btlCountTime = std::max<std::int16_t>(0, app.btlCountTime);
    }
    if (app.btl_result_end_cnt >= 1) {
        app.btl_result_end_cnt =
            static_cast<std::int16_t>(std::max(0, app.btl_result_end_cnt - step));
    }
}

int GetBtlComboAddNum(const GameLib& app, int idx, int skill) {
    const bool is_longer = skill_row(skill).effect1 == SkillCode::chain_hit_bonus;
    return 1 + soubi_kouka_chk(app, idx, GearEffect::chain_hit_bonus) + is_longer;
}

// Raises only the running count. The target of the displayed count is raised separately, while
// `extend_combo` raises both.
void BtlComboNumAdd(GameLib& app, int idx) {
    app.skl_combo_num =
        add_hits(app.skl_combo_num, GetBtlComboAddNum(app, idx, app.selectSkillIdx));
}

void BtlComboNumForDrawCtrlAdd(GameLib& app, int hits) {
    app.skl_combo_draw_num_sub = add_hits(app.skl_combo_draw_num_sub, hits);
}

void extend_combo(GameLib& app, int hits) {
    constexpr int kMessageFrames = 90;
    BtlComboNumForDrawCtrlAdd(app, hits);
    app.skl_combo_num = add_hits(app.skl_combo_num, hits);
    BtlMessageReq2(app, message::more_hits(std::to_string(hits)), kMessageFrames);
}

void BtlComboResetChk(GameLib& app) {
    if (IsBtlChr(app, app.act_chr_idx) == IsBtlChrActionTurn(app)) return;
    // The displayed count and its target must be reset together. With only the target at 0,
    // `BtlComboDrawControl` would see a negative difference and leave the old number standing.
    app.skl_combo_num = app.skl_combo_draw_num = app.skl_combo_draw_num_sub = 0;
}

void BtlComboDrawControl(GameLib& app) {
    const int missing = app.skl_combo_draw_num_sub - app.skl_combo_draw_num;
    if (missing <= 0 || app.hitFadeTime) return;
    // The number climbs by at most 2, then waits until `hitFadeTime` is 0 again. A target of 5 is
    // shown as 2, 4, 5.
    app.skl_combo_draw_num += std::min(missing, 2);
    app.hitFadeTime = kHitFadeFrames;
}

void BtlItemKoukaMesageSet(GameLib& app, int item) {
    BtlMessageReq(app, message::thing_takes_effect(GetItemName(item)), {}, 60);
}

void BtlActTblCopy(GameLib& app) {
    for (int row = 0; row < kRows; ++row) {
        app.keep_act_order_tbl[row] = unmoved_icon(app.btl_act_order_tbl[row]);
    }
}

void move_icons_for_new_turn(GameLib& app) {
    // Marks all rows, including the first and those from `kSlidingRows` on, so that rows without a
    // matching icon are also refreshed from the new order.
    for (auto& row : app.keep_act_order_tbl) row[is_new_turn] = 1;
}

// Needs the new order in `btl_act_order_tbl` while `keep_act_order_tbl` still holds the old one.
void ActMoveChgChk(GameLib& app) {
    // The first row is the battler whose turn it is. It never moves.
    auto& matched = app.sys->isChk;
    matched = {};
    for (int old_row = 1; old_row < kSlidingRows; ++old_row) {
        const int new_row = find_new_row(app, app.keep_act_order_tbl[old_row][battler]);
        if (new_row == kNoRow) continue;
        // Claimed even if the icon stays put, so that a later icon of the same battler can't take
        // this row. If battler 3 goes from rows 2 and 5 to rows 1 and 5, row 2 claims 1 and row 5
        // keeps 5.
        matched[new_row] = true;
        if (new_row == old_row) continue;
        // The `battler` column keeps the old order, which later passes of this loop still read.
        app.keep_act_order_tbl[new_row][previous_row] = static_cast<std::int16_t>(old_row);
        app.keep_act_order_tbl[new_row][slide_frames] = 0;
    }
}

void BtlActIcomMoveTimeCtrl(GameLib& app) {
    if (app.btl_auto_flg) return BtlActTblCopy(app);
    for (int i = 0; i < kRows; ++i) {
        auto& row = app.keep_act_order_tbl[i];
        if (!is_sliding(row)) continue;
        ++row[slide_frames];
        // The frame count runs from 1 to 5, and the call that raises it to 6 puts the row to rest
        // with its new battler.
        if (row[slide_frames] > kMaxSlideFrames) row = unmoved_icon(app.btl_act_order_tbl[i]);
    }
}

bool IsBtlActIconMove(const GameLib& app) {
    return std::ranges::any_of(app.keep_act_order_tbl, is_sliding);
}

}  // namespace seirinki
