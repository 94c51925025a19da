#include "field/actors/walking.h"

#include <algorithm>
#include <cstdlib>

#include "field/actors/animation.h"
#include "field/actors/character_table.h"
#include "field/actors/current_ride.h"
#include "field/actors/floors.h"
#include "field/actors/steps.h"
#include "field/actors/terrain.h"
#include "field/map/views.h"
#include "input/keys.h"
#include "platform/sound.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

/// The stored press of the direction keys (see `spc_key_set`). Assigning to the members changes the
/// values in `GameLib`.
struct SlidePress {
    std::int64_t &key, &frames, &repeats, &last_key;
};
SlidePress slide_press(GameLib& app) {
    auto& entry = app.sys->spc_key_buff[0];
    return {entry[0], entry[1], entry[2], entry[3]};
}

constexpr int kSoundCooldownFrames = 4, kRepeatsToRestart = 10;

int max_press_frames(int step) {
    constexpr int kMaxSlideDistance = 360;  // pixels
    return kMaxSlideDistance / step;
}

void restart_slide_press(GameLib& app, std::int64_t key, int frames) {
    app.chr_ptn_lock_wait.fill(-1);
    app.ply_spd_chg.fill(0);
    SlidePress press = slide_press(app);
    press.key = press.last_key = key;
    press.frames = frames;
    press.repeats = 0;
}

/// Extends the stored press because the same direction has been pressed again. Plays a sound if the
/// press has reached its maximum length.
void extend_slide_press(GameLib& app, int step) {
    SlidePress press = slide_press(app);
    press.frames += kCellSize / step;
    if (press.frames > max_press_frames(step)) {
        std::int8_t& sound_cooldown = app.first_suberi_flg;  // in frames
        if (sound_cooldown == 0) snd_req_sub(app, sound::confirm, kChannelEffect);
        sound_cooldown = kSoundCooldownFrames;
        press.frames = max_press_frames(step);
    }
    press.repeats = 0;
}

/// Lets the player continue at its previous pace, running or walking, if it stands on the grid of
/// that pace. Returns false if it doesn't.
bool keep_previous_pace(GameLib& app, int num) {
    int& cell_frames = app.sys->cel_move_cnt;
    const int previous_cell_frames = cell_frames == frames_per_cell::running
                                         ? frames_per_cell::walking
                                         : frames_per_cell::running;
    const int step = kCellSize / previous_cell_frames;
    const bool fits = app.gchr_x[num] % step == 0 && app.gchr_y[num] % step == 0;
    if (!fits || !on_foot(app) || is_carried_by_floor(app, num)) return false;
    cell_frames = previous_cell_frames;
    return true;
}

}  // namespace

int walking_direction(GameLib& app, std::int64_t pressed) {
    const std::int64_t held_keys = app.joy & kDirections;
    const bool is_unchanged = !pressed && held_keys == (app.mov_joy_old & kDirections);
    if (held_keys && is_unchanged) {
        return app.mov_vec != -1 ? app.mov_vec : key_vect_get(app, app.joy);
    }
    const auto facing_of = [&](std::int64_t keys) { return keys ? key_vect_get(app, keys) : -1; };
    const int combined = facing_of((held_keys & app.mov_joy_old) | pressed);
    // Unless the two make a diagonal, the new key replaces the one that was already held.
    const int direction = is_diagonal(combined) ? combined : facing_of(pressed & kDirections);
    app.mov_joy_old = app.joy;
    app.mov_vec = direction;
    return direction;
}

bool stop_automatic_walk(GameLib& app) {
    if (app.joy & kDirections || app.ply_next_pos_key || app.jidou_muki == -1) return false;
    app.jidou_muki = -1;
    return true;
}

bool can_stand(GameLib& app, int num, PixelPosition at) {
    const PixelRect to = body_at(app, num, at.x, at.y);
    const int mx = (to.x + to.w / 2) / kCellSize, my = (to.y + to.h * 3 / 4) / kCellSize;
    return !is_hole(app, map_hit_get(app, num, mx, my)) &&
           !is_blocked(app,
                       mov_hit_chk(app, num, at.x, at.y, facing::up, CollisionTest::check_only)) &&
           !is_blocked(app,
                       mov_hit_chk(app, num, at.x, at.y, facing::down, CollisionTest::check_only));
}

int chr_mov_spd_get(GameLib& app) {
    const int step = step_length(app);
    if (!on_foot(app)) return in_airship(app) ? step * 2 : step;
    const bool is_free = app.worpWalk == 0 && app.pshChr == -1 && !Scr_lock_chk(app);
    return is_free && get(app, saved::double_walk_speed) ? step * 2 : step;
}

void ply_pos_correct(GameLib& app, int num, int speed) {
    speed = std::min(speed, step_length(app));
    if (speed < 1) return;
    const int off_grid_x = app.gchr_x[num] % speed, off_grid_y = app.gchr_y[num] % speed;
    if (!off_grid_x && !off_grid_y) return;
    const PixelPosition previous_position = {
        off_grid_x ? app.gchr_object_x[num] - off_grid_x : app.gchr_x[num],
        off_grid_y ? app.gchr_object_y[num] - off_grid_y : app.gchr_y[num]};
    // Try all positions on the grid around the player. The previous one alone isn't enough: on the
    // grid for running, the player has to keep further away from beds and fences, and could be
    // trapped between two of them permanently. At the edge of a hole, the previous position may be
    // the hole.
    const int right = off_grid_x ? speed : 0, down = off_grid_y ? speed : 0;
    for (const PixelPosition offset : {PixelPosition{0, 0}, PixelPosition{right, 0},
                                       PixelPosition{0, down}, PixelPosition{right, down}}) {
        const PixelPosition at = {previous_position.x + offset.x, previous_position.y + offset.y};
        if (can_stand(app, num, at)) return set_character_position(app, num, at.x, at.y);
    }
    // Between a wall and a character, there may only be room on the grid of the previous pace.
    if (!keep_previous_pace(app, num))
        set_character_position(app, num, previous_position.x, previous_position.y);
}

void spc_key_set(GameLib& app, std::int64_t key, int frames) {
    const int step = step_length(app);
    if (step == 0) return spc_key_init(app);
    SlidePress press = slide_press(app);
    if (press.frames <= 0) return restart_slide_press(app, key, frames);
    if (!(key & kDirections)) return;
    // The player slides at half speed, and at full speed once the press has almost its maximum
    // length.
    const int speed = get(app, saved::slide_fast) > 0 ? step * 2 : step;
    const bool is_almost_longest = press.frames >= max_press_frames(step) - 2;
    app.ply_spd_chg[app.plyIdx] = static_cast<std::int16_t>(is_almost_longest ? speed : speed / 2);
    if (key == press.key) return extend_slide_press(app, step);
    // Another key slows the player down. If it is repeated often enough, it replaces the stored
    // one.
    app.chr_ptn_lock_wait.fill(-1);
    app.ply_spd_chg[app.plyIdx] = static_cast<std::int16_t>(step / 2);
    if (key != press.last_key) {
        press.repeats = 0;
        press.last_key = key;
        return;
    }
    ++press.repeats;
    if (press.repeats >= kRepeatsToRestart) restart_slide_press(app, key, frames / 2);
}

void shorten_slide_press(GameLib& app) {
    SlidePress press = slide_press(app);
    press.frames = std::min<std::int64_t>(press.frames, 1);
}

void spc_key_init(GameLib& app) {
    app.ply_spd_chg.fill(0);
    app.sys->spc_key_buff[0].fill(0);
}

int talk_dir_chk(const GameLib& app, int num, int other) {
    const int image = app.gchr_image_num[num];
    const bool never_turns = has_flags(app, num, character_flag::keeps_facing) ||
                             has_flags2(app, num, character_flag2::never_turns) ||
                             (image != 0 && IsReigaiTalkChr(image));
    if (never_turns) return -1;
    const bool one_cell =
        app.gchr_atr_size_x[num] == kCellSize && app.gchr_atr_size_y[num] == kCellSize;
    if (!one_cell) return app.gchr_muki[num];
    const int dx = app.gchr_x[num] - app.gchr_x[other], dy = app.gchr_y[num] - app.gchr_y[other];
    if (std::abs(dx) > std::abs(dy)) return dx > 0 ? facing::left : facing::right;
    if (dy == 0) return -1;
    return dy > 0 ? facing::up : facing::down;
}

}  // namespace seirinki
