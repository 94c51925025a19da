#include "field/actors/balloons.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "field/actors/drawing.h"
#include "field/actors/hits.h"
#include "render/patterns.h"
#include "render/sprite_tables.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kFramePattern = 112, kTalkMark = 1, kFirstNotice = 108, kNoticeMark = 116;
constexpr int kPopUpFrames = 12, kNear = 120;
/// Distance from a character's position up to the centre of its balloon, chosen so that the head
/// stays visible.
constexpr float kBalloonHeight = 94;
constexpr std::array kPopUp{0, 1, 2, 3};
constexpr std::array kSwaying{3, 4};

void remove(GameLib& app, int num) {
    app.gchr_fuk[num] = -1;
    app.gchr_fuk_move_cnt[num] = 0;
}

void age(GameLib& app, int num) {
    std::int16_t& tag = app.gchr_fuk_mode[num];
    if (app.gchr_fuk[num] == -1) return;
    if (tag != kUntilMessageEnds && tag != kUntilNextMessage && --tag < 0) {
        tag = -1;
        app.gchr_fuk[num] = -1;
    }
    if (app.gchr_fuk_move_cnt[num] > 0) --app.gchr_fuk_move_cnt[num];
}

void draw(GameLib& app, int pattern, float x, float y) { draw_ptn_sub2(app, pattern, x, y); }

void draw_balloon(GameLib& app, int num, int kind, Vec2 at) {
    draw(app, kFramePattern, at.x + 3, at.y - kBalloonHeight);
    if (app.gchr_fuk_move_cnt[num] != 0 || kind >= SYSDAT::hukidasi_ptn_tbl.size()) return;
    const Balloon balloon = SYSDAT::hukidasi_ptn_tbl[kind];
    const bool second = app.sysTim / 8 % 2 != 0 && balloon.second != -1;
    const int icon = second ? balloon.second : balloon.pattern;
    if (icon != -1) draw(app, icon, at.x + 4, at.y - kBalloonHeight);
}

/// Returns by how many pixels a character is taller than a person. Its balloon is drawn that much
/// higher, so that it doesn't cover the face of a large spirit. The value is negative for objects
/// on the ground, so their balloon is drawn lower.
float taller(const GameLib& app, int num) {
    constexpr int kLeast = -40, kMost = 90;
    return static_cast<float>(std::clamp(drawn_above(app, num) - kPersonAbove, kLeast, kMost));
}

/// Draws the marker that pops up above a character when the player comes near.
void draw_notice(GameLib& app, int num, Vec2 at) {
    std::int8_t& count = app.gchr_fuk_move_cnt[num];
    const float dx = app.gchr_x[num] - app.gchr_x[app.plyIdx];
    const float dy = app.gchr_y[num] - app.gchr_y[app.plyIdx];
    if (static_cast<int>(std::hypot(dx, dy)) >= kNear) {
        count = 0;
        return;
    }
    if (count == 0) {
        count = kPopUpFrames;
    } else if (count > 0) {
        count = count == 1 ? -1 : static_cast<std::int8_t>(count - 1);
    }
    const int picture = count > 0 ? kPopUp[(count / 4 & 3) ^ 3] : kSwaying[app.sysTim / 8 % 2];
    const int raised = SYSDAT::fuki_ptn_ofs_y_tbl[picture];
    draw(app, kFirstNotice + picture, at.x, at.y - static_cast<float>(raised) - kBalloonHeight);
    if (picture > 2 || count < 0) draw(app, kNoticeMark, at.x, at.y - kBalloonHeight);
}

}  // namespace

void fukidasi_ctrl(GameLib& app, int mode) {
    for (int num = 0; num < kFieldCharacters; ++num) {
        if (mode == kAllBalloons || app.gchr_fuk_mode[num] == mode) {
            remove(app, num);
        } else if (mode == kBalloonFrame) {
            age(app, num);
        }
    }
}

int check_up_ptn(GameLib& app, int num) {
    if (num < 0) return -1;
    const int event = app.gchr_eve[num];
    int balloon = event > 0 ? get(app, place::event_balloons[event - 1]) : 0;
    if (balloon && scene_runs(app)) {
        if (app.fuki_disp_cancel_wait > 0) --app.fuki_disp_cancel_wait;
        if (app.fuki_disp_cancel_wait == 0) balloon = 0;
    }
    if (num == app.gchr_rinsetu_idx) return kTalkMark;
    if (app.gchr_fuk[num] != -1) return app.gchr_fuk[num];
    return balloon ? balloon : -1;
}

void fukidasi_draw(GameLib& app) {
    for (int num = app.eveChrCnt - 1; num >= 0; --num) {
        if (!gchr_chk_life(app, num) || has(app, num, flag::hidden) || !is_drawn(app, num)) {
            continue;
        }
        Vec2 at = on_screen(app, app.gchr_x[num], app.gchr_y[num]);
        at.y -= static_cast<float>(app.gchr_z[num] / 4096);
        const float above = taller(app, num);
        const int kind = app.gchr_image_num[num] ? check_up_ptn(app, num) : -1;
        if (kind != -1) draw_balloon(app, num, kind, {at.x, at.y - above});
        if (has(app, num, flag::shows_notice) && !scene_runs(app))
            draw_notice(app, num, {at.x, at.y - std::max(above, 0.0F)});
    }
}

}  // namespace seirinki
