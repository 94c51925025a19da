/*
 * Prepares the fade of the field's buttons, splits a running number into an option and its value,
 * and compares the screen's side margin with a limit. The three functions don't depend on each
 * other.
 */
#include "menu/cockpit.h"

#include <algorithm>

#include "state/game_system.h"

namespace seirinki {

void cock_half_wait_init(GameLib& app) {
    constexpr int kDirections = 4, kWaitFrames = 40, kFullAlpha = 100;
    const auto& buttons = app.sys->gpad_button_selected;  // the four directions come first
    const bool is_stick_moved = app.sys->shared_data.key_deg != -1;
    const bool is_direction_held =
        std::count(buttons.begin(), buttons.begin() + kDirections, true) > 0;
    const bool is_moving = is_stick_moved || is_direction_held;
    app.cock_half_wait = is_moving ? 0 : kWaitFrames;
    if (!is_moving) app.cock_draw_alpha = kFullAlpha;
}

void selOpt_selOptNum_set(GameLib& app, int number, int first_byte, std::span<const int> values,
                          std::span<const int> bytes) {
    // Subtract the values of the options before the selected one.
    std::size_t option = 0;
    int remaining = number;
    // With `values` {3, 2, 4}, number 4 gives option 1 and value 1. The search stops at the last
    // option, which keeps any excess in `selOptNum`. Both spans need at least one entry, and
    // `bytes` an entry for each option.
    while (option + 1 < values.size() && remaining >= values[option]) {
        remaining -= values[option];
        ++option;
    }
    app.selOptIdx = static_cast<int>(option);
    app.selOptNum = remaining;
    app.selOpt = bytes[option] - first_byte;
}

bool ScreenWidth1386verChk(const GameLib& app) {
    constexpr int kMaxMargin = 125;
    return app.sys->screen_ofx > kMaxMargin;
}

}  // namespace seirinki
