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
    std::size_t row = 0;
    while (row + 1 < values.size() && number >= values[row]) {
        number -= values[row];
        ++row;
    }
    app.selOptIdx = static_cast<int>(row);
    app.selOptNum = number;
    app.selOpt = bytes[row] - first_byte;
}

bool ScreenWidth1386verChk(const GameLib& app) {
    constexpr int kMaxMargin = 125;
    return app.sys->screen_ofx > kMaxMargin;
}

}  // namespace seirinki
