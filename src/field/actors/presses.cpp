#include "field/actors/presses.h"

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
constexpr int kClickWaits = 30, kConfirmWaits = 12;  ///< how long an early press still counts
constexpr int kReadsOn = 60;  ///< after reading, clicks in the same place are ignored for this long
constexpr int kClicksOn = 30;   ///< further clicks extend the wait to at least this long
constexpr int kMeansIt = 90;    ///< clicks later than this after reading no longer extend the wait
constexpr int kPressesOn = 24;  ///< how long the confirm key starts no conversation after reading

/// Ignores clicks in the same place as the last one for this number of frames.
void refuse_taps(GameLib& app, int frames) {
    app.ply_next_pos_wait = static_cast<std::int16_t>(std::max<int>(app.ply_next_pos_wait, frames));
    app.sys->presses.read_at = {app.sys->last_tap_x, app.sys->last_tap_y};
    app.sys->presses.read_when = app.sysTim;
}

}  // namespace

void keep_click(GameLib& app) {
    FieldPresses::Click& click = app.sys->presses.click;
    if (click.frames > 0) --click.frames;
    const Point there = app.sys->came_down();
    if (!there.there() || fingers_together(app)) return;
    if (presses_button(app) || on_a_button(app, there)) return;
    hear_click_elsewhere(app);
    if (app.ply_next_pos_wait > 0) return;
    const Dot at = dot_of_map(app, there.x, there.y);
    click = {at.x, at.y, kClickWaits};
}

std::int64_t bar_and_map_keys(const GameLib& app) {
    constexpr int kWorldMapKey = static_cast<int>(FieldButton::world_map);
    const auto pressed = [&](int button, std::int64_t key) {
        return IsButtonDownSoftKey(app, button) ? key : 0;
    };
    return pressed(soft_key::toggle_bar, kEarlyBarKey) |
           pressed(soft_key::world_map, key_bits(KEY_DIR_0 + kWorldMapKey)) |
           pressed(soft_key::mini_map, key_bits(KEY_DIR_0 + kMiniMapKey));
}

void keep_buttons(GameLib& app) {
    app.sys->presses.buttons |= (app.joyTrg & ~(kSelect | kDirections)) | bar_and_map_keys(app);
}

void keep_pace_key(GameLib& app) {
    if (IsButtonDownSoftKey(app, soft_key::change_pace)) app.sys->presses.buttons |= kEarlyPaceKey;
}

void hear_early(GameLib& app) {
    // Only count down the last part of a wait here. A longer wait, as after reading a text, doesn't
    // start to run down until the map is visible.
    if (app.ply_next_pos_wait > 0 && app.ply_next_pos_wait <= kClicksOn) --app.ply_next_pos_wait;
    keep_click(app);
    keep_buttons(app);
}

void press_kept_buttons(GameLib& app) { app.joyTrg |= std::exchange(app.sys->presses.buttons, 0); }

std::optional<Dot> kept_click(const GameLib& app) {
    const FieldPresses::Click& click = app.sys->presses.click;
    if (click.frames == 0) return std::nullopt;
    return Dot{click.x, click.y};
}

std::optional<Dot> clicked_now(const GameLib& app) {
    const Point there = app.sys->came_down();
    return there.there() ? dot_of_map(app, there.x, there.y) : kept_click(app);
}

void note_confirm_key(GameLib& app) {
    const bool pressed = app.joyNowTrg & kSelect;
    if (app.read_rest > 0) --app.read_rest;
    const bool reads = app.read_rest > 0;
    if (pressed && reads) {
        let_press_on(app);
        app.jidou_muki = -1;  // the key starts no conversation, but stops an automatic walk
    }
    if (pressed && !reads && !bar_has_cursor(app)) {
        app.magTrg = kConfirmWaits;
    } else if (app.magTrg > 0) {
        --app.magTrg;
    }
}

void refuse_reading_taps(GameLib& app) {
    if (touch_posi_ctrl(app)) refuse_taps(app, kReadsOn);
}

void refuse_taps_on_way_in(GameLib& app) {
    const bool holds = app.sys->tracked_at[app.sys->guide].there();
    refuse_taps(app, holds ? kReadsOn : kClicksOn);
}

void refuse_taps_on_way_out(GameLib& app) {
    const int since = app.sysTim - app.sys->tracked_since[app.sys->guide];
    if (since < kClicksOn) refuse_taps(app, kClicksOn - since);
}

void hear_click_elsewhere(GameLib& app) {
    constexpr int kSamePlace = 60;  // pixels on the screen
    if (app.ply_next_pos_wait == 0) return;
    const gameSystem& sys = *app.sys;
    const Point read = sys.presses.read_at;
    const bool away = std::abs(sys.last_tap_x - read.x) > kSamePlace ||
                      std::abs(sys.last_tap_y - read.y) > kSamePlace;
    if (away)
        app.ply_next_pos_wait = 0;
    else if (sys.came_down().there() && app.sysTim - sys.presses.read_when < kMeansIt)
        app.ply_next_pos_wait = std::max<std::int16_t>(app.ply_next_pos_wait, kClicksOn);
}

bool refuses_taps(const GameLib& app) {
    return app.ply_next_pos_wait > 0 || app.sys->route_key_wait > 0;
}

void let_press_on(GameLib& app) { app.read_rest = kPressesOn; }

}  // namespace seirinki
