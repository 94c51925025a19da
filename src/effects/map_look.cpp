/*
 * Chooses the bloom and vignette of the current place or battle and hands them, with two kinds of
 * fog, to the effect components on the camera of layer 1. `ImageEffectSet` runs in each field
 * frame and compares the wanted table rows with the records in `app.sys->effects`, so that the
 * components change only when a row or the quality does. Battles clear the bloom record, which
 * makes the next field frame apply the map's look again. The fogs work from values in `place`,
 * from which `forget_map_effects` can restore them.
 */
#include "effects/map_look.h"

#include <algorithm>

#include "data/engine/scripts.h"
#include "data/table.h"
#include "data/tables/battle_stage.h"
#include "effects/auras.h"
#include "effects/effect_work.h"
#include "effects/fogs.h"
#include "effects/map_air.h"
#include "effects/picture_effects.h"
#include "effects/screen_effects.h"
#include "render/layers.h"
#include "runtime/scene.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

struct Look {
    float strength = 0;  ///< negative values darken
    int tint = 0xffffff;
    float colours = 0;  ///< how much the colours of the image are intensified
};

// clang-format off

constexpr List<Look> bloomDataTbl{"bloomDataTbl", {
    {0.32f, 0xffffff}, {0.38f, 0xffffff}, {0.38f, 0x58585b}, {0.38f, 0x13ffb9},
    {0.38f, 0xffffff}, {0.38f, 0x0007ff}, {0.38f, 0xffffff}, {0.38f, 0xd4b695},
    {0.38f, 0xffffff}, {0.38f, 0xffffff}, {0.38f, 0xff1c00}, {0.38f, 0xffffff},
    {0.38f, 0xffffff}, {0.38f, 0xffffff}, {0.38f, 0xff00d9}, {0.38f, 0xffffff},
    {0.38f, 0xffffff}, {0.38f, 0xffffff}, {0.38f, 0xffffff}, {0.38f, 0xffffff},
    {0.38f, 0xffffff}, {0.38f, 0xffffff}, {0.38f, 0xf8ba30}, {0.38f, 0xf830ae},
    {0.38f, 0xffffff}, {0.38f, 0xff6100}, {0.3f, 0xeedfb7, 0.2f}, {-0.38f, 0xc0c5ca, 0.7f},
    {-0.25f, 0xaac0c5, 0.95f}, {0.3f, 0xe8fae6, 0.3f}, {0.3f, 0xc0bcca, 0.1f},
    {0.3f, 0xffffff, -0.1f}, {-0.15f, 0xffffff, -0.03f}, {0, 0xffffff},
}};

// clang-format on

/// How dark and how blurred the corners of the screen are. Map files select a row for each place
/// (`edges`).
struct Edges {
    float intensity, blur;
};
// Row 0 must stay without a vignette: `MapVignetteIdxGet` falls back to it, and `MapVignetteSet`
// switches the effect off for it.
constexpr List<Edges> vignetteDataTbl{"vignetteDataTbl",
                                      {{0, 0}, {0.35F, 0}, {0.25F, 0.3F}, {0.3F, 0}, {0.25F, 0}}};

constexpr int kLow = 0, kStandard = 1;  // values of the graphics quality option
constexpr int kEvening = 1;             // row of `bloomDataTbl` with an additional violet light

constexpr float hundredths(int number) { return static_cast<float>(number) / 100; }

// Returns a valid row of `bloomDataTbl`. The stored number counts from 1, so 27 selects row 26,
// and 0 means that the place has no choice of its own. Then, as for numbers beyond the table, the
// map decides: maps 0, 8 and 10 to 12 get the last row, whose strength is 0, and others get row 0.
// A row added at the end of the table doesn't move `kPlain`.
int MapBloomTblIdxGet(const GameLib& app) {
    constexpr int kPlain = 33, kGlowing = 0;
    const int wanted = get(app, place::bloom_row);
    if (wanted > 0 && wanted <= bloomDataTbl.size()) return wanted - 1;
    const int map = get(app, place::map);
    return map == 0 || map == 8 || (map >= 10 && map <= 12) ? kPlain : kGlowing;
}

// Returns null if there is no camera or if it lacks the effect, so callers must check the result.
template <class Effect>
Effect* effect_of(GameLib& app) {
    rt::Object* camera = layer_camera(app, 1);
    return camera ? camera->get<Effect>() : nullptr;
}
Bloom* bloom(GameLib& app) { return effect_of<Bloom>(app); }

// Brings the fog in line with the stored values. The colour is stored plus 1, so 0 means no fog
// and 3 selects entry 2 of `col_tbl`. The last value is in thousandths: 25 becomes 0.025.
void show_wave_fog(GameLib& app) {
    WaveFog* fog = effect_of<WaveFog>(app);
    const int colour = get(app, place::wave_fog[0]) - 1;
    if (!fog) return;
    fog->set_on(colour >= 0);
    if (colour < 0) return;
    fog->SetParamater(SYSDAT::col_tbl[colour], hundredths(get(app, place::wave_fog[1])),
                      static_cast<float>(get(app, place::wave_fog[2])),
                      hundredths(get(app, place::wave_fog[3])) / 10);
}

// Returns row 0 below high quality and for rows outside the table, so the result is always a valid
// index.
int MapVignetteIdxGet(const GameLib& app) {
    const int row = MapAir::edges_now(app);
    const bool shown = picture_quality(app) == PictureQuality::high;
    return shown && row > 0 && row < vignetteDataTbl.size() ? row : 0;
}

/// Applies the vignette (dark screen edges) of the place in view. Battles at this place keep the
/// vignette. If a scene has set its own vignette, that one is shown instead.
void MapVignetteSet(GameLib& app) {
    Vignette* effect = effect_of<Vignette>(app);
    if (!effect || !app.sys->effects) return;
    EdgesShown& shown = app.sys->effects->edges;
    const int row = MapVignetteIdxGet(app);
    if (shown.row == row) return;
    const Edges edges = vignetteDataTbl[row];
    // The row and intensity are recorded even while a scene's vignette is shown. The intensity
    // isn't applied then, and later calls return early as long as the row stays the same.
    shown.row = row;
    shown.intensity = edges.intensity;
    effect->blur = edges.blur;
    if (shown.of_scene) return;
    // The vignette of a previous scene may still be fading out.
    std::erase_if(app.sys->effects->moving,
                  [](const MovingEffect& one) { return one.effect == ScreenEffect::vignette; });
    effect->intensity = edges.intensity;
    effect->set_on(row > 0);
}

void show_bloom(Bloom& bloom, const Look& look, int quality) {
    bloom.strength = quality == kStandard ? std::min(look.strength, 1.0f) : look.strength;
    bloom.tint = rt::colour_of_argb(0xff000000u | static_cast<unsigned>(look.tint));
    // The table holds the difference from unchanged colours: 0.7 becomes 1.7, and -0.1 becomes
    // 0.9.
    bloom.colours = 1 + look.colours;
    // Removes the light that `BtlBloomOn` may have added for an evening battle.
    bloom.extra = {0, 0, 0, 0};
    bloom.set_on(true);
}

}  // namespace

void ImageEffectSet(GameLib& app) {
    if (WhiteFog* fog = effect_of<WhiteFog>(app)) fog->scroll = {app.scr_x, app.scr_y};
    MapVignetteSet(app);
    Bloom* effect = bloom(app);
    if (!effect || !app.sys->effects) return;
    const int quality = get(app, place::option_quality), row = MapBloomTblIdxGet(app);
    // The record keeps its old values at low quality. If the option then returns to the earlier
    // quality on the same row, the comparison below finds no change, and `MapBloomOn` has to show
    // the bloom again.
    if (quality == kLow) return effect->set_on(false);
    // If `MapBloomOff` has hidden the bloom, it stays hidden until the row or the quality changes.
    BloomShown& shown = app.sys->effects->bloom;
    if (shown.row == row && shown.quality == quality) return;
    shown = {row, quality};
    show_bloom(*effect, bloomDataTbl[row], quality);
}

void ImageEffectRset(GameLib& app) { MapBloomOn(app); }
void ImageEffectOff(GameLib& app) { MapBloomOff(app); }

void BtlBloomOn(GameLib& app, int background) {
    Bloom* effect = bloom(app);
    if (!effect || !app.sys->effects) return;
    const int quality = get(app, place::option_quality), row = GDAT::btbgBloomTbl[background];
    app.sys->effects->bloom = {};
    if (quality == kLow) return effect->set_on(false);
    Look look = bloomDataTbl[row];
    // A negative strength darkens white ground, but would turn explosions grey.
    look.strength = std::max(look.strength, 0.0F);
    show_bloom(*effect, look, quality);
    const Colour& evening = app.sys->yugata_color;
    // This must follow `show_bloom`, which clears `extra`.
    if (row == kEvening) effect->extra = {evening.r, evening.g, evening.b, 1};
}

void BtlLightInit(GameLib& app, int background) {
    constexpr float kShare = 0.6f;  // how much of the background's colour the light takes on
    rt::Object* camera = layer_camera(app, 1);
    if (!camera) return;
    const StageLight light = GDAT::btl_d_light_tbl[background];
    // Dividing by the brightest channel keeps the hue but limits each channel to 1: a light of 2,
    // 1, 1 becomes 1, 0.5, 0.5. The lower bound of 1 leaves dim lights as they are and prevents a
    // division by zero.
    const float most = std::max({light.red, light.green, light.blue, 1.0f});
    const rt::Colour tint{light.red / most, light.green / most, light.blue / most, 1};
    const bool low = get(app, place::option_quality) == kLow;
    camera->scene().ambient = low ? rt::Colour{} : rt::mix(rt::Colour{}, tint, kShare);
}

void end_stage_light(GameLib& app) {
    if (rt::Object* camera = layer_camera(app, 1)) camera->scene().ambient = {};
}

void forget_bloom(GameLib& app) {
    if (app.sys->effects) app.sys->effects->bloom = {};
    MapBloomOff(app);
}

void MapBloomOff(GameLib& app) {
    if (Bloom* effect = bloom(app)) effect->set_on(false);
}

void begin_wave_fog(GameLib& app, int colour, int blend, int speed, int width) {
    // The order must match the indices that `show_wave_fog` reads.
    const int values[] = {colour + 1, blend, speed, width};
    for (int i = 0; i < 4; ++i) set(app, place::wave_fog[i], values[i]);
    show_wave_fog(app);
}

void end_wave_fog(GameLib& app) {
    set(app, place::wave_fog[0], 0);
    show_wave_fog(app);
}

void set_white_fog(GameLib& app, int percent, int frames) {
    set(app, place::white_fog, percent);
    // The percentage is already stored here, so `forget_map_effects` can show the fog later even
    // if there is no camera now.
    WhiteFog* fog = effect_of<WhiteFog>(app);
    if (!fog) return;
    if (percent > 0) {
        fog->FadeIn(frames, hundredths(percent));
    } else {
        fog->FadeOut(frames);
    }
}

void thin_white_fog(GameLib& app, float share) {
    if (WhiteFog* fog = effect_of<WhiteFog>(app)) fog->share = share;
}

void forget_map_effects(GameLib& app, bool continues) {
    rt::Object* camera = layer_camera(app, 1);
    for (ObjectRef& effect : app.tefe_lock_tbl) {
        rt::Object* object = camera ? camera->scene().find(effect) : nullptr;
        if (object) object->destroy();
        // Cleared even if the object no longer exists, so that no old reference remains in the
        // table.
        effect = {};
    }
    app.tefe_chr_chase.fill(-1);
    remove_auras(app);
    ImageEffect::ResetImageEfeList(app);
    ResetVortex(app);
    if (!continues) {
        set(app, place::wave_fog[0], 0);
        set(app, place::white_fog, 0);
    }
    // Without `continues`, both values are 0 by now and neither fog is started again.
    if (get(app, place::wave_fog[0])) show_wave_fog(app);
    if (const int percent = get(app, place::white_fog)) set_white_fog(app, percent, 0);
}

// Only switches the effect on, with the strength and tint that `show_bloom` set last. A different
// row is applied by the next `ImageEffectSet`.
void MapBloomOn(GameLib& app) {
    if (Bloom* effect = bloom(app)) effect->set_on(get(app, place::option_quality) != kLow);
}

}  // namespace seirinki
