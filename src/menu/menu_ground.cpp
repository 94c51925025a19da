#include "menu/menu_ground.h"

#include "render/images.h"
#include "render/sprites.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFadeFrames = 8;
constexpr int kLeftHalf = 9, kRightHalf = 17, kListGround = 33;  // image slots
constexpr int kLeftIce = 46, kRightIce = 47;
constexpr int kHalfWidth = 693;
constexpr int kDense = 78;  ///< opacity of the night sky in percent; the map shows through

void draw_part(GameLib& app, int slot, float x, float y, float zoom_x, float zoom_y, int alpha) {
    SprReqSub(app, app.sys->shared_data.all_img[slot], x, y, kWhole,
              {.zoom = {zoom_x, zoom_y}, .alpha = alpha});
}

/// Draws both halves of a background. Stretches them if the screen is wider than both together.
void draw_halves(GameLib& app, int left, int right, int alpha) {
    constexpr int kFitsUnstretched = 126;
    const int margin = app.sys->screen_ofx;
    const int zoom = margin < kFitsUnstretched ? 100 : (2 * margin + 1166) * 100 / 1386;
    const auto wide = static_cast<float>(zoom);
    draw_part(app, left, kMiddleX - wide * kHalfWidth / 100, -50, wide, 100, alpha);
    draw_part(app, right, kMiddleX, -50, wide, 100, alpha);
    app.menuBackDrawFlg = true;
}

}  // namespace

int menu_ground_alpha(int time) {
    if (time == 0) return 100;
    return (time > 0 ? kFadeFrames - time : -time) * 100 / kFadeFrames;
}

void draw_menu_back(GameLib& app, int alpha, bool with_list_ground) {
    draw_halves(app, kLeftHalf, kRightHalf, alpha * kDense / 100);
    if (with_list_ground && !app.IsBackMenuWakuHide) {
        draw_part(app, kListGround, 0, 54, 111, 111, alpha * 80 / 100);
    }
}

void draw_ice_back(GameLib& app) {
    if (app.sys->shared_data.all_img[kLeftIce] == -1) {
        image_ptn_set_name_png(app, "set", kLeftIce, "", -1, 36);
        image_ptn_set_name_png(app, "set", kRightIce, "", -1, 37);
    }
    draw_halves(app, kLeftIce, kRightIce, 100);
}

void forget_ice_back(GameLib& app) {
    for (const int slot : {kLeftIce, kRightIce}) image_delete(app, slot);
}

bool menu_fade_update(GameLib& app) {
    std::int16_t& panel = app.menuFadeTime;
    std::int16_t& ground = app.menuFadeTime2;
    if (panel == 0 && ground == 0) return false;
    // The sky appears before the panel in front of it, and disappears after it.
    if (ground > 0)
        --ground;
    else if (panel != 0)
        panel > 0 ? --panel : ++panel;
    else
        ++ground;
    return true;
}

}  // namespace seirinki
