#include "ui/framework/press_buffer.h"

#include <algorithm>

#include "input/keys.h"
#include "runtime/ui/pointer.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/key_input.h"
#include "ui/framework/screen_state.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kEarlyKeyFrames = 40;  ///< frames for which early keys are stored
/// If the back key is pressed twice within this many seconds, the second press is ignored. The
/// longer time applies only if a new screen has appeared since the first press.
constexpr double kDoubleBackSeconds = 0.24, kSlowDoubleBackSeconds = 0.5;

}  // namespace

void buffer_early_keys(GameLib& app) {
    FocusState& state = screen_state(app).focus;
    const bool is_for_screen = state.is_menu_sliding_in || !state.infos.empty();
    // The press with which the player switches to keys only shows where the cursor is.
    if (!is_for_screen || Driver::state(app).isKeyInputFlagChange) return;
    const std::int64_t keys = Bridge::KeyInput::newly_pressed_keys(app);
    // Arrow keys are always stored. Another key, such as the confirm key, was probably meant for
    // the previous screen. It is only stored after an arrow key, while a new tab is being built, or
    // while a menu slides in that wasn't opened with the confirm key.
    const bool is_for_new_screen = state.is_building_tab || !state.early_keys.empty() ||
                                   (state.is_menu_sliding_in && !state.opened_by_confirm);
    const bool should_store = keys & kDirections || (keys && is_for_new_screen);
    if (!should_store) return;
    state.early_keys.push_back(keys);
    state.early_key_frames = kEarlyKeyFrames;
}

std::int64_t take_next_keys(GameLib& app) {
    FocusState& state = screen_state(app).focus;
    const std::int64_t pressed = Bridge::KeyInput::pressed_keys(app),
                       newly_pressed = Bridge::KeyInput::newly_pressed_keys(app);
    state.is_building_tab = false;  // a screen takes keys, so the new tab is complete
    state.is_key_repeating = state.early_keys.empty() && pressed & ~newly_pressed & kDirections;
    if (state.early_keys.empty()) return pressed;
    if (newly_pressed) state.early_keys.push_back(newly_pressed);
    const std::int64_t next_keys = state.early_keys.front();
    state.early_keys.erase(state.early_keys.begin());
    return next_keys;
}

void expire_early_keys(GameLib& app) {
    FocusState& state = screen_state(app).focus;
    if (state.early_key_frames <= 0) return;
    --state.early_key_frames;
    if (state.early_key_frames == 0) state.early_keys.clear();
}

bool has_unread_screen(GameLib& app, int layer) {
    const Driver::LayerInfo* info = Driver::layer(app, layer);
    return info && info->Controller && info->Controller->needs_reading_time &&
           info->Controller->scene().clock.real_now - info->created_at <= rt::ui::kReadingSeconds;
}

bool reject_double_confirm(GameLib& app, int layer) {
    FocusState& state = screen_state(app).focus;
    const double now = screen_state(app).scene->clock.real_now;
    const bool is_quick_repeat = now - state.last_confirm_time <= rt::ui::kReadingSeconds;
    const bool has_closed_screen = layer < state.last_confirm_layer;
    // Battles are an exception, because the player quickly confirms commands for one party member
    // after another.
    if (has_closed_screen && is_quick_repeat && !Bridge::IsBattle(app)) return true;
    state.last_confirm_layer = layer;
    state.last_confirm_time = now;
    return false;
}

bool reject_double_back(GameLib& app) {
    ScreenState& screens = screen_state(app);
    const double now = screens.scene->clock.real_now, elapsed = now - screens.last_back_time;
    const bool has_new_screen =
        std::ranges::any_of(Driver::state(app).layers, [&](const Driver::LayerInfo& info) {
            return info.Obj && info.created_at > screens.last_back_time;
        });
    const bool is_slow_repeat =
        elapsed < kSlowDoubleBackSeconds && has_new_screen && !Bridge::IsBattle(app);
    if (elapsed < kDoubleBackSeconds || is_slow_repeat) return true;
    screens.last_back_time = now;
    return false;
}

}  // namespace seirinki::XdGUI
