/*
 * Turns 0xRRGGBB colours into the current drawing colour `req_col2`, dimmed by the percentage in
 * `set_col_per`. That percentage is read when a colour is set, so changing it leaves the current
 * colour as it is until the next `setColor`.
 */
#include "render/colours.h"

#include <cmath>

#include "state/game_system.h"

namespace seirinki {
namespace {

int dimmed(int col, int per) {
    const auto channel = [&](int shift) { return (col >> shift & 255) * per / 100 << shift; };
    return channel(16) | channel(8) | channel(0);
}

}  // namespace

void setColor(GameLib& app, int col) { setColor(app, col, 255); }

void setColor(GameLib& app, int col, int alpha) {
    gameSystem& sys = *app.sys;
    sys.shared_data.now_col = col;
    sys.shared_data.now_alpha = alpha;
    // `now_col` keeps the undimmed value, so setting it again later doesn't dim it twice.
    const int displayed_colour = sys.set_col_per == 100 ? col : dimmed(col, sys.set_col_per);
    sys.req_col2 = colour_of(displayed_colour, static_cast<float>(alpha) / 255);
}

void setColorPer(GameLib& app, int per) { app.sys->set_col_per = per; }

// The top byte passes through unchanged, and results are truncated: a channel of 128 becomes 55.
std::uint32_t GammaToLinear(std::uint32_t gammaColorHex) {
    std::uint32_t linear = gammaColorHex & 0xff000000u;
    for (int shift = 0; shift <= 16; shift += 8) {
        const double channel = (gammaColorHex >> shift & 255u) / 255.0;
        linear |= static_cast<std::uint32_t>(std::pow(channel, 2.2) * 255) << shift;
    }
    return linear;
}

}  // namespace seirinki
