#include "field/actors/balloons.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "field/actors/collisions.h"
#include "field/actors/drawing.h"
#include "render/patterns.h"
#include "render/sprite_tables.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kOutlinePattern = 112, kTalkIcon = 1, kFirstNoticePattern = 108,
              kNoticeIconPattern = 116;
constexpr int kNoBalloonAbove = -1;  ///< value of `gchr_fuk`
constexpr int kPopUpFrames = 12, kNoticeDistance = 120;
/// Distance from a character's position up to the centre of its balloon, chosen so that the head
/// stays visible.
constexpr float kBalloonHeight = 94;
/// While a notice pops up, its pictures 0 to 3 are shown, each for some frames. Afterwards it
/// sways.
constexpr int kLastPopUpPicture = 3, kFramesPerPopUpPicture = 4;
constexpr std::array kSwayingPictures{3, 4};

void remove_balloon(GameLib& app, int num) {
    app.gchr_fuk[num] = kNoBalloonAbove;
    app.gchr_fuk_move_cnt[num] = 0;
}

/// Counts down the frames that a character's balloon stays, and then removes it. Some balloons have
/// no time limit: their `gchr_fuk_mode` is the event that ends them (see balloons.h).
void update_balloon_timer(GameLib& app, int num) {
    if (app.gchr_fuk[num] == kNoBalloonAbove) return;
    std::int16_t& frames_left = app.gchr_fuk_mode[num];
    const bool has_time_limit =
        frames_left != kUntilMessageEnds && frames_left != kUntilNextMessage;
    if (has_time_limit && frames_left > 0) {
        --frames_left;
    } else if (has_time_limit) {
        frames_left = -1;
        app.gchr_fuk[num] = kNoBalloonAbove;
    }
    if (app.gchr_fuk_move_cnt[num] > 0) --app.gchr_fuk_move_cnt[num];
}

void draw_pattern(GameLib& app, int pattern, float x, float y) {
    draw_ptn_sub2(app, pattern, x, y);
}

void draw_balloon(GameLib& app, int num, int kind, Vec2 at) {
    draw_pattern(app, kOutlinePattern, at.x + 3, at.y - kBalloonHeight);
    if (app.gchr_fuk_move_cnt[num] != 0 || kind >= SYSDAT::hukidasi_ptn_tbl.size()) return;
    const Balloon balloon = SYSDAT::hukidasi_ptn_tbl[kind];
    const bool shows_second = app.sysTim / 8 % 2 != 0 && balloon.second_pattern != -1;
    const int icon = shows_second ? balloon.second_pattern : balloon.pattern;
    if (icon != -1) draw_pattern(app, icon, at.x + 4, at.y - kBalloonHeight);
}

/// Returns by how many pixels a character is taller than a person. Its balloon is drawn that much
/// higher, so that it doesn't cover the face of a large spirit. The value is negative for objects
/// on the ground, so their balloon is drawn lower.
float extra_height(const GameLib& app, int num) {
    constexpr int kMin = -40, kMax = 90;
    return static_cast<float>(
        std::clamp(height_above_cell(app, num) - kPersonHeightAboveCell, kMin, kMax));
}

/// Values of `gchr_fuk_move_cnt` for a notice. Other values are the frames until it is complete.
constexpr int kHiddenNotice = 0, kSwayingNotice = -1;

/// Shows the notice of a character when the player comes near, and hides it when the player leaves.
void update_notice(GameLib& app, int num) {
    std::int8_t& count = app.gchr_fuk_move_cnt[num];
    const float dx = app.gchr_x[num] - app.gchr_x[app.plyIdx];
    const float dy = app.gchr_y[num] - app.gchr_y[app.plyIdx];
    if (static_cast<int>(std::hypot(dx, dy)) >= kNoticeDistance) {
        count = kHiddenNotice;
    } else if (count == kHiddenNotice) {
        count = kPopUpFrames;
    } else if (count > 0) {
        count = count == 1 ? kSwayingNotice : static_cast<std::int8_t>(count - 1);
    }
}

/// Draws the marker that pops up above a character when the player comes near.
void draw_notice(GameLib& app, int num, Vec2 at) {
    constexpr int kFramesPerSwayingPicture = 8;
    const int frames_left = app.gchr_fuk_move_cnt[num];  // or `kHiddenNotice` or `kSwayingNotice`
    if (frames_left == kHiddenNotice) return;
    const bool is_popping_up = frames_left > 0;
    const int picture = is_popping_up ? kLastPopUpPicture - frames_left / kFramesPerPopUpPicture
                                      : kSwayingPictures[app.sysTim / kFramesPerSwayingPicture % 2];
    const int pop_up_offset = SYSDAT::fuki_ptn_ofs_y_tbl[picture];
    draw_pattern(app, kFirstNoticePattern + picture, at.x,
                 at.y - static_cast<float>(pop_up_offset) - kBalloonHeight);
    if (picture >= kLastPopUpPicture)
        draw_pattern(app, kNoticeIconPattern, at.x, at.y - kBalloonHeight);
}

}  // namespace

void fukidasi_ctrl(GameLib& app, int mode) {
    for (int num = 0; num < kFieldCharacters; ++num) {
        if (mode == kAllBalloons || app.gchr_fuk_mode[num] == mode) {
            remove_balloon(app, num);
        } else if (mode == kBalloonTick) {
            update_balloon_timer(app, num);
        }
    }
}

int check_up_ptn(GameLib& app, int num) {
    if (num < 0) return -1;
    const int event = app.gchr_eve[num];
    int balloon = event > 0 ? get(app, saved::event_balloons[event - 1]) : 0;
    // During a scene, the balloons of events disappear, at once or (during hints) after a moment.
    // That moment is counted down here.
    if (balloon && is_scene_running(app)) {
        if (app.fuki_disp_cancel_wait > 0) --app.fuki_disp_cancel_wait;
        if (app.fuki_disp_cancel_wait == 0) balloon = 0;
    }
    if (num == app.gchr_rinsetu_idx) return kTalkIcon;
    if (app.gchr_fuk[num] != kNoBalloonAbove) return app.gchr_fuk[num];
    return balloon ? balloon : -1;
}

void fukidasi_draw(GameLib& app) {
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (!is_present(app, num) || !is_near_view(app, num)) {
            continue;
        }
        Vec2 at = screen_position(app, app.gchr_x[num], app.gchr_y[num]);
        at.y -= static_cast<float>(app.gchr_z[num] / kHeightUnit);
        const float height_offset = extra_height(app, num);
        const int kind = app.gchr_image_num[num] ? check_up_ptn(app, num) : -1;
        if (kind != -1) draw_balloon(app, num, kind, {at.x, at.y - height_offset});
        if (!has_flags(app, num, character_flag::shows_notice) || is_scene_running(app)) continue;
        update_notice(app, num);
        draw_notice(app, num, {at.x, at.y - std::max(height_offset, 0.0F)});
    }
}

}  // namespace seirinki
