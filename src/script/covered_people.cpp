#include "script/covered_people.h"

#include "field/map/views.h"
#include "state/cell_size.h"
#include "state/game_system.h"

namespace seirinki {

int count_covered_people(const GameLib& app, const PixelRect& window) {
    // If the view is still following the party, people are counted at the positions they will have
    // when it stops.
    const bool is_view_moving = app.next_sroll_init < 0;
    const PixelPosition view = is_view_moving ? PixelPosition{app.scr_now_x, app.scr_now_y}
                                              : PixelPosition{app.scr_x, app.scr_y};
    constexpr int kHeroWeight = 3, kHeadHeight = 40;
    // Images from 97 on show people who sit, lie or kneel. The images from 41 to 80 aren't people.
    const auto is_person = [](int image) {
        return (image >= 1 && image <= 40) || (image >= 81 && image <= 139);
    };
    const int middle_x = app.scr_put_dot_size_x / 2, middle_y = app.scr_put_dot_size_y / 2;
    const auto zoomed = [&](int pixels) {
        return static_cast<int>(static_cast<float>(pixels) * app.sys->layer_zoom[kMapLayer]);
    };
    int count = 0;
    for (int num = 0; num < app.eveChrCnt; ++num) {
        if (!is_person(app.gchr_image_num[num]) || app.gchr_alpha[num] <= 0) continue;
        const int x = middle_x + zoomed(app.gchr_x[num] - view.x - middle_x) - app.sys->screen_ofx;
        const int y = middle_y + zoomed(app.gchr_y[num] - view.y - middle_y) - app.sys->screen_ofy;
        const bool covered = x + zoomed(kCellSize) > window.x && x < window.x + window.w &&
                             y + zoomed(kCellSize) > window.y &&
                             y - zoomed(kHeadHeight) < window.y + window.h;
        if (covered) count += num == app.plyIdx ? kHeroWeight : 1;
    }
    return count;
}

}  // namespace seirinki
