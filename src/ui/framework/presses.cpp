#include "ui/framework/presses.h"

#include <algorithm>

#include "input/keys.h"
#include "runtime/ui/pointer.h"
#include "state/game_lib.h"
#include "ui/framework/bridge.h"
#include "ui/framework/key_input.h"
#include "ui/framework/screen_work.h"

namespace seirinki::XdGUI {
namespace {

constexpr int kEarlyFrames = 40;  ///< frames for which early keys are stored
/// If the back key is pressed twice within this many seconds, the second press is ignored. The
/// longer time applies only if a new screen has appeared since the first press.
constexpr double kBackTwice = 0.24, kBackTwiceUnhurried = 0.5;

}  // namespace

void keep_early_keys(GameLib& app) {
    FocusState& state = screen_work(app).focus;
    const bool for_us = state.slides_in || !state.infos.empty();
    // The press with which the player switches to keys only shows where the cursor is.
    if (!for_us || Driver::state(app).isKeyInputFlagChange) return;
    const std::int64_t keys = Bridge::KeyInput::new_keys(app);
    // Arrow keys are always stored. Another key, such as the confirm key, was probably meant for
    // the previous screen. It is only stored after an arrow key, while a new tab is being built, or
    // while a menu slides in that wasn't opened with the confirm key.
    const bool on_the_way =
        state.builds_tab || !state.early_keys.empty() || (state.slides_in && !state.by_confirm);
    if (!(keys & kDirections) && !(keys && on_the_way)) return;
    state.early_keys.push_back(keys);
    state.early_frames = kEarlyFrames;
}

std::int64_t next_keys(GameLib& app) {
    FocusState& state = screen_work(app).focus;
    const std::int64_t now = Bridge::KeyInput::keys_now(app),
                       fresh = Bridge::KeyInput::new_keys(app);
    state.builds_tab = false;
    state.held = state.early_keys.empty() && now & ~fresh & kDirections;
    if (state.early_keys.empty()) return now;
    if (fresh) state.early_keys.push_back(fresh);
    const std::int64_t first = state.early_keys.front();
    state.early_keys.erase(state.early_keys.begin());
    return first;
}

void age_early_keys(GameLib& app) {
    FocusState& state = screen_work(app).focus;
    if (state.early_frames > 0 && --state.early_frames == 0) state.early_keys.clear();
}

bool is_unread(GameLib& app, int layer) {
    const Driver::LayerInfo* info = Driver::layer(app, layer);
    return info && info->Controller && info->Controller->wants_reading &&
           info->Controller->scene().clock.real_now - info->since <= rt::ui::kTimeToRead;
}

bool repeats_decision(GameLib& app, int layer) {
    FocusState& state = screen_work(app).focus;
    const double now = screen_work(app).scene->clock.real_now;
    const bool just_decided = now - state.decided_at <= rt::ui::kTimeToRead;
    // Battles are an exception, because the player quickly confirms commands for one party member
    // after another.
    if (layer < state.decided_on && just_decided && !Bridge::IsBattle(app)) return true;
    state.decided_on = layer;
    state.decided_at = now;
    return false;
}

bool repeats_way_back(GameLib& app) {
    ScreenWork& work = screen_work(app);
    const double now = work.scene->clock.real_now, since = now - work.went_back_at;
    const bool leads_on = std::ranges::any_of(
        Driver::state(app).layers,
        [&](const Driver::LayerInfo& info) { return info.Obj && info.since > work.went_back_at; });
    const bool unhurried = since < kBackTwiceUnhurried && leads_on && !Bridge::IsBattle(app);
    if (since < kBackTwice || unhurried) return true;
    work.went_back_at = now;
    return false;
}

}  // namespace seirinki::XdGUI
