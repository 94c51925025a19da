#include "script/covered_people.h"

#include "field/map/views.h"
#include "state/cell_size.h"
#include "state/game_system.h"

namespace seirinki {

namespace {

/// Whether a character's image shows a person. The images from 97 on show people who sit, lie or
/// kneel.
bool is_person(int image) { return (image >= 1 && image <= 40) || (image >= 81 && image <= 139); }

/// Returns the position of the view. If it is still following the party, returns the position at
/// which it will stop.
PixelPosition final_view_position(const GameLib& app) {
    const bool is_moving = app.next_sroll_init < 0;  // minus the number of frames that are left
    if (is_moving) return {app.scr_now_x, app.scr_now_y};
    return {app.scr_x, app.scr_y};
}

/// Returns the part of the screen that a character takes up.
PixelRect screen_area(const GameLib& app, int character) {
    constexpr int kHeadHeight = 40;  // above the character's cell
    const auto zoomed = [&](int pixels) {
        return static_cast<int>(static_cast<float>(pixels) * app.sys->layer_zoom[kMapLayer]);
    };
    const PixelPosition view = final_view_position(app);
    const int middle_x = app.scr_put_dot_size_x / 2, middle_y = app.scr_put_dot_size_y / 2;
    const int x = zoomed(app.gchr_x[character] - view.x - middle_x) + middle_x,
              y = zoomed(app.gchr_y[character] - view.y - middle_y) + middle_y;
    const int width = zoomed(kCellSize), head_height = zoomed(kHeadHeight);
    return {x - app.sys->screen_ofx, y - app.sys->screen_ofy - head_height, width,
            width + head_height};
}

}  // namespace

int count_covered_people(const GameLib& app, const PixelRect& window) {
    constexpr int kHeroWeight = 3;
    int count = 0;
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const bool is_visible_person =
            is_person(app.gchr_image_num[num]) && app.gchr_alpha[num] > 0;
        if (!is_visible_person || !screen_area(app, num).overlaps(window)) continue;
        count += num == app.plyIdx ? kHeroWeight : 1;
    }
    return count;
}

}  // namespace seirinki
