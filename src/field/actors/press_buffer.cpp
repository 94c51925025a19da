#include "field/actors/press_buffer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "field/actors/field_menu.h"
#include "field/actors/tap_walk.h"
#include "input/buttons.h"
#include "input/keys.h"
#include "input/touches.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

// All times are in frames.
constexpr int kClickBufferFrames = 30,
              kConfirmBufferFrames = 12;  ///< how long an early press still counts
/// After reading, clicks in the same place are ignored for this long.
constexpr int kReadingCooldownFrames = 60;
constexpr int kClickCooldownFrames = 30;  ///< further clicks extend the wait to at least this long
/// Clicks later than this after reading no longer extend the wait.
constexpr int kDeliberateClickFrames = 90;
/// How long the confirm key starts no conversation after reading.
constexpr int kConfirmCooldownFrames = 24;

/// Ignores clicks in the same place as the last one for this number of frames.
void ignore_taps(GameLib& app, int frames) {
    app.ply_next_pos_wait = static_cast<std::int16_t>(std::max<int>(app.ply_next_pos_wait, frames));
    app.sys->buffered_input.overlay_press = {app.sys->last_tap_x, app.sys->last_tap_y};
    app.sys->buffered_input.overlay_press_frame = app.sysTim;
}

}  // namespace

void buffer_click(GameLib& app) {
    BufferedInput::Click& click = app.sys->buffered_input.click;
    if (click.frames > 0) --click.frames;
    const Point touch_point = app.sys->touch_start();
    if (!touch_point.is_set() || has_second_finger(app)) return;
    if (is_finger_on_button(app) || is_over_button(app, touch_point)) return;
    accept_taps_elsewhere(app);
    if (app.ply_next_pos_wait > 0) return;
    const PixelPosition at = map_position(app, touch_point.x, touch_point.y);
    click = {at.x, at.y, kClickBufferFrames};
}

std::int64_t bar_and_map_keys(const GameLib& app) {
    constexpr int kWorldMapKey = static_cast<int>(FieldButton::world_map);
    const auto pressed = [&](int button, std::int64_t key) {
        return IsButtonDownSoftKey(app, button) ? key : 0;
    };
    return pressed(soft_key::toggle_bar, kBufferedBarKey) |
           pressed(soft_key::world_map, key_bits(KEY_DIR_0 + kWorldMapKey)) |
           pressed(soft_key::mini_map, key_bits(KEY_DIR_0 + kMiniMapKey));
}

void buffer_buttons(GameLib& app) {
    app.sys->buffered_input.buttons |=
        (app.joyTrg & ~(kSelect | kDirections)) | bar_and_map_keys(app);
}

void buffer_pace_key(GameLib& app) {
    if (IsButtonDownSoftKey(app, soft_key::change_pace))
        app.sys->buffered_input.buttons |= kBufferedPaceKey;
}

void buffer_early_input(GameLib& app) {
    // Only count down the last part of a wait here. A longer wait, as after reading a text, doesn't
    // start to run down until the map is visible.
    if (app.ply_next_pos_wait > 0 && app.ply_next_pos_wait <= kClickCooldownFrames)
        --app.ply_next_pos_wait;
    buffer_click(app);
    buffer_buttons(app);
}

void apply_buffered_buttons(GameLib& app) {
    app.joyTrg |= std::exchange(app.sys->buffered_input.buttons, 0);
}

std::optional<PixelPosition> buffered_click(const GameLib& app) {
    const BufferedInput::Click& click = app.sys->buffered_input.click;
    if (click.frames == 0) return std::nullopt;
    return PixelPosition{click.x, click.y};
}

std::optional<PixelPosition> current_click(const GameLib& app) {
    const Point touch_point = app.sys->touch_start();
    return touch_point.is_set() ? map_position(app, touch_point.x, touch_point.y)
                                : buffered_click(app);
}

void buffer_confirm_key(GameLib& app) {
    const bool pressed = app.joyNowTrg & kSelect;
    if (app.confirm_cooldown > 0) --app.confirm_cooldown;
    const bool is_reading = app.confirm_cooldown > 0;
    if (pressed && is_reading) {
        ignore_confirm_key(app);
        app.jidou_muki = -1;  // the key starts no conversation, but stops an automatic walk
    }
    if (pressed && !is_reading && !has_menu_bar_cursor(app)) {
        app.magTrg = kConfirmBufferFrames;
    } else if (app.magTrg > 0) {
        --app.magTrg;
    }
}

void ignore_taps_after_reading(GameLib& app) {
    if (touch_posi_ctrl(app)) ignore_taps(app, kReadingCooldownFrames);
}

void ignore_taps_on_entry(GameLib& app) {
    const bool is_pressed = app.sys->tracked_position[app.sys->steering_finger].is_set();
    ignore_taps(app, is_pressed ? kReadingCooldownFrames : kClickCooldownFrames);
}

void ignore_taps_after_warp(GameLib& app) {
    const int held_frames = app.sysTim - app.sys->tracked_since_frame[app.sys->steering_finger];
    if (held_frames < kClickCooldownFrames) ignore_taps(app, kClickCooldownFrames - held_frames);
}

void accept_taps_elsewhere(GameLib& app) {
    constexpr int kSamePlaceDistance = 60;  // pixels on the screen
    if (app.ply_next_pos_wait == 0) return;
    const gameSystem& sys = *app.sys;
    const Point previous_press = sys.buffered_input.overlay_press;
    const bool is_elsewhere = std::abs(sys.last_tap_x - previous_press.x) > kSamePlaceDistance ||
                              std::abs(sys.last_tap_y - previous_press.y) > kSamePlaceDistance;
    if (is_elsewhere)
        app.ply_next_pos_wait = 0;
    else if (sys.touch_start().is_set() &&
             app.sysTim - sys.buffered_input.overlay_press_frame < kDeliberateClickFrames)
        app.ply_next_pos_wait = std::max<std::int16_t>(app.ply_next_pos_wait, kClickCooldownFrames);
}

bool ignores_taps(const GameLib& app) {
    return app.ply_next_pos_wait > 0 || app.sys->route_key_wait > 0;
}

void ignore_confirm_key(GameLib& app) { app.confirm_cooldown = kConfirmCooldownFrames; }

}  // namespace seirinki
