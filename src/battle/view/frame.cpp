#include "battle/view/frame.h"

#include <algorithm>

#include "battle/flow/defeat.h"
#include "battle/flow/phases.h"
#include "battle/view/background.h"
#include "battle/view/bars.h"
#include "battle/view/battlers.h"
#include "battle/view/damage_numbers.h"
#include "battle/view/dropped.h"
#include "battle/view/ground_marks.h"
#include "battle/view/menus.h"
#include "battle/view/target_panel.h"
#include "battle/view/texts.h"
#include "battle/view/victory.h"
#include "effects/battle_view.h"
#include "effects/map_air.h"
#include "effects/map_look.h"
#include "effects/requests.h"
#include "menu/menu_ground.h"
#include "render/models.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/stage.h"
#include "runtime/scene.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

/// Starts the layer that the battle's camera shows. Everything drawn earlier is below it.
void begin_scene(GameLib& app) {
    if (is_victory(app) && !is_quiet_battle(app)) lean(app, {0, 1.2f, 12}, 1.25f);
    const BattleView view = battle_view(app);
    req_flush(app, false, 0);
    g3d_req_init(app, false);
    draw3d_camera(app, view.place, view.turn, view.lens);
}

void end_scene(GameLib& app) {
    req_flush(app, true, 0);
    g2d_req_init(app, 1, -1);
}

/// Returns the brightness of the background, which is normally 1. It becomes darker while a skill
/// shows its effects, and brighter again afterwards.
float BtlAmbientLightControl(GameLib& app) {
    constexpr int kFrames = 20;
    const bool low = picture_quality(app) == PictureQuality::low;
    const float step = low ? 0.035f : 0.0175f;
    const int left = app.ambient_light_chg_tim;
    if (left == 0 && !app.skl_effect_on) return 1;
    if (left > 0) --app.ambient_light_chg_tim;
    const float changed = step * static_cast<float>(kFrames - left);
    return app.skl_effect_on ? 1 - changed : 1 - step * kFrames + changed;
}

/// Draws the background. Its image already contains the lighting of the place. So the colour of the
/// stage's light is divided out here, and this light affects only the battlers. White fog is made
/// thinner, because it would hide the background.
void BtlMapDraw(GameLib& app) {
    constexpr float kMist = 0.3f, kOnSnow = 0.7f, kDarkest = 0.3f;
    rt::Object* background = model_object(app, model_place::background);
    if (!background) return;
    const bool snow = lies_in_snow(app);
    const float share = snow ? std::max(darkness(app), kOnSnow) : darkness(app);
    float light = 1 - share * (1 - BtlAmbientLightControl(app));
    if (snow) light = std::max(light * light, kDarkest);
    thin_white_fog(app, kMist * light * light);
    const rt::Colour stage = background->scene().ambient;
    const Colour place = light_of_place(*background);
    g3d_col_set(
        app, model_place::background,
        {place.r * light / stage.r, place.g * light / stage.g, place.b * light / stage.b, 1});
    g3d_req(app, model_place::background);
}

/// Draws the rain or snow at the party's location.
void draw_rain_and_snow(GameLib& app) {
    const MapAir::Weather falls = MapAir::weather_now(app);
    if (falls == MapAir::Weather::rain || falls == MapAir::Weather::snow)
        MapAir::draw_weather(app, Vec2(0));
}

/// Fills the screen with the colour of a flash, on every fourth frame.
void FlashEffectDraw(GameLib& app) {
    gameSystem& sys = *app.sys;
    for (std::size_t i = 0; i < sys.cam_flush_flg.size(); ++i) {
        if (!sys.cam_flush_flg[i]) continue;
        if (sys.cam_flush_tim[i] % 4 == 0) {
            const Colour& c = sys.cam_flush_col[i];
            const auto beside = static_cast<float>(sys.screen_ofx + 5),
                       above = static_cast<float>(sys.screen_ofy);
            fillRect(app, -beside, -above, 1136 + 2 * beside, 640 + 2 * above, {c, c, c, c});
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
    draw_ground_marks(app);
    BtlChrObjDraw(app);
    efe_control(app);
    draw_req_effect(app);
    end_scene(app);
    frame_targets(app);
    BtlScreenStatusDraw(app);
    set_draw_ofs(app, static_cast<float>(app.sys->screen_ofx),
                 static_cast<float>(app.sys->screen_ofy));
    draw_rain_and_snow(app);
    draw_dropped(app, scene_layer);
    BtlDamageDraw(app);
    FlashEffectDraw(app);
    constexpr float kMostWhite = 0.6f * 255;  // not fully white, as it follows a black screen
    if (const int white = static_cast<int>(kMostWhite * opening_light(app))) {
        fill_screen(app, static_cast<unsigned>(white) << 24 | 0xffffffu);
    }
    BtlMenuDraw(app);
    if (transition_runs(app)) efe_draw(app);
    BtlMojiDraw(app);
}

}  // namespace seirinki
