#include "menu/menu_background.h"

#include "render/images.h"
#include "render/sprites.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

constexpr int kFadeFrames = 8;
constexpr int kLeftHalf = 9, kRightHalf = 17, kListPanel = 33;  // image slots
constexpr int kLeftIce = 46, kRightIce = 47;
constexpr int kHalfWidth = 693;
constexpr int kSkyOpacity = 78;  ///< opacity of the night sky in percent; the map shows through

/// `zoom_x`, `zoom_y` and `alpha` are in percent.
void draw_image(GameLib& app, int slot, float x, float y, float zoom_x, float zoom_y, int alpha) {
    SprReqSub(app, app.sys->shared_data.all_img[slot], x, y, kWholePicture,
              {.zoom = {zoom_x, zoom_y}, .alpha = alpha});
}

/// Draws both halves of a background. Stretches them if the screen is wider than both together.
void draw_halves(GameLib& app, int left, int right, int alpha) {
    constexpr int kMinStretchedMargin = 126, kOverlap = 30;
    const int margin = app.sys->screen_ofx, needed_width = kCanvasWidth + 2 * margin + kOverlap;
    const int zoom = margin < kMinStretchedMargin ? 100 : needed_width * 100 / (2 * kHalfWidth);
    const auto width_zoom = static_cast<float>(zoom);
    constexpr float kTop = -50, kHeightZoom = 100;
    const float left_x = kCentreX - width_zoom * kHalfWidth / 100;
    draw_image(app, left, left_x, kTop, width_zoom, kHeightZoom, alpha);
    draw_image(app, right, kCentreX, kTop, width_zoom, kHeightZoom, alpha);
    app.menuBackDrawFlg = true;
}

}  // namespace

int menu_sky_alpha(int time) {
    const bool is_fading_out = time < 0;
    const int visible_steps = is_fading_out ? -time : kFadeFrames - time;
    return visible_steps * 100 / kFadeFrames;
}

void draw_menu_back(GameLib& app, int alpha, bool with_list_panel) {
    draw_halves(app, kLeftHalf, kRightHalf, alpha * kSkyOpacity / 100);
    if (with_list_panel && !app.IsBackMenuWakuHide) {
        constexpr int kPanelY = 54, kPanelZoom = 111, kPanelOpacity = 80;
        draw_image(app, kListPanel, 0, kPanelY, kPanelZoom, kPanelZoom,
                   alpha * kPanelOpacity / 100);
    }
}

void draw_ice_background(GameLib& app) {
    const bool is_loaded = app.sys->shared_data.all_img[kLeftIce] != -1;
    if (!is_loaded) {
        constexpr int kLeftIceFile = 36, kRightIceFile = 37, kNoPatterns = -1;
        image_ptn_set_name_png(app, "set", kLeftIce, "", kNoPatterns, kLeftIceFile);
        image_ptn_set_name_png(app, "set", kRightIce, "", kNoPatterns, kRightIceFile);
    }
    draw_halves(app, kLeftIce, kRightIce, 100);
}

void free_ice_background(GameLib& app) {
    for (const int slot : {kLeftIce, kRightIce}) image_delete(app, slot);
}

bool menu_fade_update(GameLib& app) {
    std::int16_t& panel = app.menuFadeTime;
    std::int16_t& sky = app.menuFadeTime2;
    if (panel == 0 && sky == 0) return false;
    // The counters are positive while the menu opens, and negative while it closes. The sky appears
    // before the panel in front of it, and disappears after it.
    const bool is_opening = sky > 0 || panel > 0;
    if (is_opening) {
        std::int16_t& counter = sky > 0 ? sky : panel;
        --counter;
    } else {
        std::int16_t& counter = panel < 0 ? panel : sky;
        ++counter;
    }
    return true;
}

}  // namespace seirinki
