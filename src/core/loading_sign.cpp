/*
 * Draws one frame of the loading sign at fixed places on the screen: the style is picked once and
 * then kept in `now_loading_type` while it isn't 0, and `time` alone moves the figure.
 */
#include "core/loading_sign.h"

#include <iterator>

#include "core/host_state.h"
#include "render/patterns.h"
#include "render/requests.h"
#include "state/game_system.h"

namespace seirinki {

void draw_now_loading(GameLib& app, int time, int alpha) {
    app.sys->host->is_loading = true;
    constexpr int kTextPattern = 152, kFigurePattern = 170, kSecondsPerStyle = 10;
    enum Style : std::uint8_t { none, shake, hop, spin };
    auto& style = app.now_loading_type;
    if (style == none) {
        constexpr Style kStyles[] = {shake, hop, spin};
        const auto seconds = static_cast<std::size_t>(running_seconds(app));
        // Each style lasts ten seconds of running time before the next one's turn: 25 seconds give
        // 25 / 10 % 3 = 2, so `spin`.
        style = kStyles[seconds / kSecondsPerStyle % std::size(kStyles)];
    }
    const int bottom = app.sys->screen_ofy;
    // The sign is drawn without the map's zoom.
    req_flush(app, false, 0);
    g2d_req_init(app, 1, -1);
    draw_ptn_sub2(app, kTextPattern, 861, static_cast<float>(bottom + 588), {.alpha = alpha});
    float x = 745, y = static_cast<float>(bottom + 546);
    int turn = 0;
    if (style == shake) {
        x = time / 2 % 2 ? 755 : 760;
        y += 10;
    } else if (style == hop) {
        y += static_cast<float>(10 - 5 * (time % 2));
    } else {
        turn = 30 * (time % 12);
    }
    draw_ptn_sub2(app, kFigurePattern, x, y, {.turn = turn, .alpha = alpha});
}

}  // namespace seirinki
