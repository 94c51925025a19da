#include "battle/view/frame.h"

#include <algorithm>

#include "battle/flow/defeat.h"
#include "battle/flow/phases.h"
#include "battle/view/background.h"
#include "battle/view/battlers.h"
#include "battle/view/caption.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/dropped_items.h"
#include "battle/view/ground_markers.h"
#include "battle/view/hp_bars.h"
#include "battle/view/overlay.h"
#include "battle/view/target_panel.h"
#include "battle/view/victory.h"
#include "effects/battle_view.h"
#include "effects/bloom.h"
#include "effects/map_weather.h"
#include "effects/requests.h"
#include "menu/menu_background.h"
#include "render/model_layers.h"
#include "render/models.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "runtime/scene.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kNoSkippedLayers = 0;  ///< passed to `req_flush`

/// Starts the layer that the battle's camera shows. Everything drawn earlier is below it.
void begin_scene(GameLib& app) {
    constexpr Vec3 kVictoryFocus{0, 1.2f, 12};
    constexpr float kVictoryZoom = 1.25f;
    constexpr bool kIsForced = false, kIsOrthographic = false;
    if (is_victory(app) && !is_quiet_battle(app)) zoom_camera(app, kVictoryFocus, kVictoryZoom);
    const BattleCamera view = update_battle_camera(app);
    req_flush(app, kIsForced, kNoSkippedLayers);
    g3d_req_init(app, kIsOrthographic);
    draw3d_camera(app, view.position, view.rotation, view.field_of_view);
}

/// Continues on a new layer above the scene, for everything that is drawn later.
void end_scene(GameLib& app) {
    // `req_flush` keeps the layer if no draw requests are queued, even if it shows models.
    constexpr bool kIsForced = true;
    constexpr float kZoom = 1;
    req_flush(app, kIsForced, kNoSkippedLayers);
    g2d_req_init(app, kZoom, kCurrentLayer);
}

/// Returns the brightness of the background, which is normally 1. It becomes darker while a skill
/// shows its effects, and brighter again afterwards. Call once per frame.
float BtlAmbientLightControl(GameLib& app) {
    constexpr int kFrames = 20;
    const bool is_low_quality = graphics_quality(app) == GraphicsQuality::low;
    const float step = is_low_quality ? 0.035f : 0.0175f;
    const int remaining_frames = app.ambient_light_chg_tim;
    if (remaining_frames == 0 && !app.skl_effect_on) return 1;
    if (remaining_frames > 0) --app.ambient_light_chg_tim;
    const float min_brightness = 1 - step * kFrames;
    const float change = step * static_cast<float>(kFrames - remaining_frames);
    return app.skl_effect_on ? 1 - change : min_brightness + change;
}

/// Draws the background. Its image already contains the lighting of the place. So the colour of the
/// stage's light is divided out here, and this light affects only the battlers. White fog is made
/// thinner, because it would hide the background. Snow becomes especially dark during skills, so
/// that effects of light and ice are visible in front of it.
void BtlMapDraw(GameLib& app) {
    constexpr float kFogFactor = 0.3f, kMinSnowDarkness = 0.7f, kMinLight = 0.3f;
    rt::Object* background = model_object(app, model_slot::background);
    if (!background) return;
    const bool is_snowy = is_snowy_background(app);
    const float dimming =
        is_snowy ? std::max(stage_darkness(app), kMinSnowDarkness) : stage_darkness(app);
    float light = 1 - dimming * (1 - BtlAmbientLightControl(app));
    if (is_snowy) light = std::max(light * light, kMinLight);
    set_white_fog_factor(app, kFogFactor * light * light);
    const rt::Colour ambient = background->scene().ambient;
    const Colour tint = background_light(*background);
    g3d_col_set(
        app, model_slot::background,
        {tint.r * light / ambient.r, tint.g * light / ambient.g, tint.b * light / ambient.b, 1});
    g3d_req(app, model_slot::background);
}

/// Draws the rain or snow at the party's location.
void draw_rain_and_snow(GameLib& app) {
    const MapAtmosphere::Weather weather = MapAtmosphere::current_weather(app);
    if (weather == MapAtmosphere::Weather::rain || weather == MapAtmosphere::Weather::snow)
        MapAtmosphere::draw_weather(app, Vec2(0));
}

/// Fills the screen with the colour of a flash, on every fourth frame.
void FlashEffectDraw(GameLib& app) {
    constexpr int kInterval = 4;
    gameSystem& sys = *app.sys;
    for (std::size_t i = 0; i < sys.cam_flush_flg.size(); ++i) {
        if (!sys.cam_flush_flg[i]) continue;
        if (sys.cam_flush_tim[i] % kInterval == 0) {
            const Colour& c = sys.cam_flush_col[i];
            const auto x_margin = static_cast<float>(sys.screen_ofx + 5),
                       y_margin = static_cast<float>(sys.screen_ofy);
            fillRect(app, -x_margin, -y_margin, kCanvasWidth + 2 * x_margin,
                     kCanvasHeight + 2 * y_margin, {c, c, c, c});
            --sys.cam_flush_num[i];
        }
        ++sys.cam_flush_tim[i];
        sys.cam_flush_flg[i] = sys.cam_flush_num[i] > 0;
    }
}

}  // namespace

void btl_main_draw(GameLib& app) {
    if (app.gamPha == kPhaseBattleEnd) return fill_screen(app, 0xff000000u);
    if (app.btl_pha == battle_phase::result && app.selView) {  // item details cover the scene
        set_draw_ofs(app, static_cast<float>(app.sys->screen_ofx),
                     static_cast<float>(app.sys->screen_ofy));
        return draw_menu_back(app, 100);
    }
    set_draw_ofs(app, 0, 0);
    begin_scene(app);
    const int scene_layer = app.sys->cam_layer;
    BtlMapDraw(app);
    draw_ground_markers(app);
    BtlChrObjDraw(app);
    efe_control(app);
    draw_req_effect(app);
    end_scene(app);
    draw_target_frames(app);
    BtlScreenStatusDraw(app);
    set_draw_ofs(app, static_cast<float>(app.sys->screen_ofx),
                 static_cast<float>(app.sys->screen_ofy));
    draw_rain_and_snow(app);
    animate_dropped_items(app, scene_layer);
    BtlDamageDraw(app);
    FlashEffectDraw(app);
    constexpr float kMaxWhite = 0.6f * 255;  // not fully white, as it follows a black screen
    if (const int alpha = static_cast<int>(kMaxWhite * opening_whiteness(app))) {
        fill_screen(app, static_cast<unsigned>(alpha) << 24 | 0xffffffu);
    }
    BtlMenuDraw(app);
    if (is_transition_running(app)) efe_draw(app);
    BtlMojiDraw(app);
}

}  // namespace seirinki
