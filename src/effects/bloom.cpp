/*
 * Controls the image effects of the map camera (bloom, vignette, wave fog and white fog) and the
 * ambient light of battle stages. `ImageEffectSet` compares the wanted bloom and vignette with the
 * records in `sys->effects`, and skips values that are already applied. Battles write their own
 * bloom and clear its record, so that the map's bloom is applied again afterwards. The settings of
 * the fogs are kept in the saved values, from which `clear_scene_effects` can restore them. An
 * effect that the camera doesn't have is skipped.
 */
#include "effects/bloom.h"

#include <algorithm>
#include <array>

#include "data/engine/scripts.h"
#include "data/table.h"
#include "data/tables/battle_backgrounds.h"
#include "effects/auras.h"
#include "effects/effect_state.h"
#include "effects/fogs.h"
#include "effects/map_weather.h"
#include "effects/picture_effects.h"
#include "effects/screen_effects.h"
#include "render/layers.h"
#include "runtime/scene.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

struct BloomSettings {
    float strength = 0;  ///< negative values darken
    // Red, green and blue with one byte each; `apply_bloom` adds the full alpha.
    int tint = 0xffffff;
    // Relative to the normal saturation of 1: 0.2 gives 1.2, and negative values make the image
    // paler.
    float saturation = 0;  ///< how much the colours of the image are intensified
};

// clang-format off

constexpr List<BloomSettings> bloomDataTbl{"bloomDataTbl", {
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
struct VignetteSettings {
    float intensity, blur;
};
// Row 0 stands for no vignette, and `MapVignetteSet` disables the effect for it.
constexpr List<VignetteSettings> vignetteDataTbl{
    "vignetteDataTbl", {{0, 0}, {0.35F, 0}, {0.25F, 0.3F}, {0.3F, 0}, {0.25F, 0}}};

constexpr int kLowQuality = 0, kStandardQuality = 1;  // values of the graphics quality option
constexpr int kEveningRow = 1;  // row of `bloomDataTbl` with an additional violet light

/// Indices of `saved::wave_fog`.
enum WaveFogValue : int {
    // The offset of 1 leaves 0 free for "no fog", although row 0 of `col_tbl` is a valid colour.
    kFogColour,  ///< row of `col_tbl` plus 1, or 0 if there is no fog
    kFogBlend,   ///< in hundredths
    kFogSpeed,
    kFogWidth,  ///< in thousandths
};

constexpr float hundredths(int number) { return static_cast<float>(number) / 100; }
constexpr float thousandths(int number) { return static_cast<float>(number) / 1000; }

// A valid request from a scene takes precedence over the map. The table has 34 rows, so requests
// from 1 to 34 select rows 0 to 33, and other values fall back to the map's choice.
int MapBloomTblIdxGet(const GameLib& app) {
    // The last row of the table, with a strength of 0. If rows are added or removed, this index
    // and the requests of scenes must still match.
    constexpr int kNoBloomRow = 33, kDefaultRow = 0;
    constexpr std::array kMapsWithoutBloom{0, 8, 10, 11, 12};
    const int requested = get(app, saved::bloom_row);
    // Scenes request row n as n + 1. 0 = the map's own bloom.
    if (requested > 0 && requested <= bloomDataTbl.size()) return requested - 1;
    const int map = get(app, saved::map);
    return std::ranges::count(kMapsWithoutBloom, map) ? kNoBloomRow : kDefaultRow;
}

// Looks the effect up anew in each call. The result is null without a camera or without that
// component, so callers have to check it.
template <class Effect>
Effect* camera_effect(GameLib& app) {
    rt::Object* camera = layer_camera(app, kMapLayer);
    return camera ? camera->get<Effect>() : nullptr;
}
Bloom* bloom_effect(GameLib& app) { return camera_effect<Bloom>(app); }

// Takes its input from the saved values alone, so the same code serves to start, end and restore
// the fog.
void apply_wave_fog(GameLib& app) {
    WaveFog* fog = camera_effect<WaveFog>(app);
    if (!fog) return;
    const int colour_plus_one = get(app, saved::wave_fog[kFogColour]);
    const bool has_fog = colour_plus_one > 0;
    fog->set_enabled(has_fog);
    if (!has_fog) return;
    const float blend = hundredths(get(app, saved::wave_fog[kFogBlend])),
                speed = static_cast<float>(get(app, saved::wave_fog[kFogSpeed])),
                width = thousandths(get(app, saved::wave_fog[kFogWidth]));
    // Reverses the offset of the stored colour: 5 selects row 4. A blend of 50 arrives as 0.5 and
    // a width of 50 as 0.05, while the speed isn't scaled.
    fog->SetParamater(SYSDAT::col_tbl[colour_plus_one - 1], blend, speed, width);
}

// Turns unknown rows and graphics qualities below high into row 0, so the result is a valid index
// for `vignetteDataTbl`.
int MapVignetteIdxGet(const GameLib& app) {
    const int row = MapAtmosphere::current_vignette(app);
    const bool is_enabled = graphics_quality(app) == GraphicsQuality::high;
    return is_enabled && row > 0 && row < vignetteDataTbl.size() ? row : 0;
}

/// Applies the vignette (dark screen edges) of the place in view. Battles at this place keep the
/// vignette. If a scene has set its own vignette, that one is shown instead.
void MapVignetteSet(GameLib& app) {
    Vignette* effect = camera_effect<Vignette>(app);
    if (!effect || !app.sys->effects) return;
    AppliedVignette& applied = app.sys->effects->vignette;
    const int row = MapVignetteIdxGet(app);
    // The row already takes the quality into account, so a change of quality that affects the
    // vignette gets past this test too.
    if (applied.row == row) return;
    const VignetteSettings settings = vignetteDataTbl[row];
    // The record and the blur follow the place even while a scene shows its own vignette. Just the
    // intensity and the enabled state are left to the scene.
    applied.row = row;
    applied.intensity = settings.intensity;
    effect->blur = settings.blur;
    if (applied.is_set_by_scene) return;
    // The vignette of a previous scene may still be fading out.
    std::erase_if(app.sys->effects->screen_effect_changes, [](const ScreenEffectChange& change) {
        // Changes to other screen effects continue.
        return change.effect == ScreenEffect::vignette;
    });
    effect->intensity = settings.intensity;
    effect->set_enabled(row > 0);
}

void apply_bloom(Bloom& bloom, const BloomSettings& settings, int quality) {
    // The limit of 1 applies to the standard quality; negative strengths pass unchanged.
    bloom.strength =
        quality == kStandardQuality ? std::min(settings.strength, 1.0f) : settings.strength;
    bloom.tint = rt::colour_of_argb(0xff000000u | static_cast<unsigned>(settings.tint));
    bloom.saturation = 1 + settings.saturation;
    // Removes the evening light of an earlier battle. `BtlBloomOn` therefore has to set its light
    // after this call.
    bloom.added_light = {0, 0, 0, 0};
    bloom.set_enabled(true);
}

}  // namespace

void ImageEffectSet(GameLib& app) {
    // The fog has to follow the map's scrolling in each call, so this comes before the early
    // returns for the bloom.
    if (WhiteFog* fog = camera_effect<WhiteFog>(app)) fog->scroll = {app.scr_x, app.scr_y};
    MapVignetteSet(app);
    Bloom* effect = bloom_effect(app);
    if (!effect || !app.sys->effects) return;
    const int quality = get(app, saved::option_quality), row = MapBloomTblIdxGet(app);
    if (quality == kLowQuality) return effect->set_enabled(false);
    // If `MapBloomOff` has hidden the bloom, it stays hidden until the row or the quality changes.
    AppliedBloom& applied = app.sys->effects->bloom;
    if (applied.row == row && applied.quality == quality) return;
    // Recorded together, so that a change of either the row or the quality applies the settings
    // again.
    applied = {row, quality};
    apply_bloom(*effect, bloomDataTbl[row], quality);
}

void ImageEffectRset(GameLib& app) { MapBloomOn(app); }
void ImageEffectOff(GameLib& app) { MapBloomOff(app); }

void BtlBloomOn(GameLib& app, int background) {
    Bloom* effect = bloom_effect(app);
    if (!effect || !app.sys->effects) return;
    const int quality = get(app, saved::option_quality), row = GDAT::btbgBloomTbl[background];
    // The battle overwrites the values of the effect. With the old record, `ImageEffectSet` could
    // take the map's bloom for already applied and leave the battle's bloom in place.
    app.sys->effects->bloom = {};
    if (quality == kLowQuality) return effect->set_enabled(false);
    // A copy, as the strength is adjusted for battles. Row 27, for example, goes from -0.38 to 0
    // but keeps its tint and its saturation of 0.7.
    BloomSettings settings = bloomDataTbl[row];
    // A negative strength darkens white ground, but would turn explosions grey.
    settings.strength = std::max(settings.strength, 0.0F);
    apply_bloom(*effect, settings, quality);
    const Colour& evening = app.sys->yugata_color;
    if (row == kEveningRow) effect->added_light = {evening.r, evening.g, evening.b, 1};
}

void BtlLightInit(GameLib& app, int background) {
    constexpr float kTintStrength = 0.6f;  // how much of the background's colour the light takes on
    rt::Object* camera = layer_camera(app, kMapLayer);
    if (!camera) return;
    const BackgroundLight light = GDAT::btl_d_light_tbl[background];
    // Dividing by the largest component keeps the hue and limits the tint to 1: a light of 2, 1,
    // 0.5 becomes 1, 0.5, 0.25. The minimum of 1 leaves dim lights as they are and prevents a
    // division by 0.
    const float max_component = std::max({light.red, light.green, light.blue, 1.0f});
    const rt::Colour tint{light.red / max_component, light.green / max_component,
                          light.blue / max_component, 1};
    const bool is_low_quality = get(app, saved::option_quality) == kLowQuality;
    // In low quality, the stage gets the same default light that `end_stage_light` restores.
    camera->scene().ambient =
        is_low_quality ? rt::Colour{} : rt::mix(rt::Colour{}, tint, kTintStrength);
}

void end_stage_light(GameLib& app) {
    if (rt::Object* camera = layer_camera(app, kMapLayer)) camera->scene().ambient = {};
}

// Clears the record as well as hiding the effect, so that `ImageEffectSet` can apply the map's
// bloom again.
void end_battle_bloom(GameLib& app) {
    if (app.sys->effects) app.sys->effects->bloom = {};
    MapBloomOff(app);
}

// Keeps the record, which is why `ImageEffectSet` doesn't show the bloom again in the next frame.
void MapBloomOff(GameLib& app) {
    if (Bloom* effect = bloom_effect(app)) effect->set_enabled(false);
}

void start_wave_fog(GameLib& app, int colour, int blend, int speed, int width) {
    set(app, saved::wave_fog[kFogColour], colour + 1);  // 0 = no fog
    set(app, saved::wave_fog[kFogBlend], blend);
    set(app, saved::wave_fog[kFogSpeed], speed);
    set(app, saved::wave_fog[kFogWidth], width);
    // Must follow the assignments, because the values are read back from there.
    apply_wave_fog(app);
}

void end_wave_fog(GameLib& app) {
    set(app, saved::wave_fog[kFogColour], 0);
    apply_wave_fog(app);
}

void set_white_fog(GameLib& app, int percent, int frames) {
    set(app, saved::white_fog_opacity, percent);
    // The percentage is stored before this lookup, so it is kept for a later restoration even if
    // the camera has no fog effect now.
    WhiteFog* fog = camera_effect<WhiteFog>(app);
    if (!fog) return;
    if (percent > 0) {
        // The fog expects a fraction: 40 percent becomes 0.4.
        fog->FadeIn(frames, hundredths(percent));
    } else {
        fog->FadeOut(frames);
    }
}

void set_white_fog_factor(GameLib& app, float factor) {
    // Unlike the percentage, the factor isn't stored among the saved values.
    if (WhiteFog* fog = camera_effect<WhiteFog>(app)) fog->opacity_factor = factor;
}

// Removes locked effects, auras, image effects and the vortex. The fogs are then applied again
// from the saved values, unless `restore_fogs` is false and those have been cleared.
void clear_scene_effects(GameLib& app, bool restore_fogs) {
    rt::Object* camera = layer_camera(app, kMapLayer);
    for (ObjectRef& effect : app.tefe_lock_tbl) {
        rt::Object* object = camera ? camera->scene().find(effect) : nullptr;
        if (object) object->destroy();
        // Cleared even without a camera or an object, so that the slot is free in either case.
        effect = {};
    }
    app.tefe_chr_chase.fill(-1);
    remove_auras(app);
    ImageEffect::ResetImageEfeList(app);
    ResetVortex(app);
    // The colour and the opacity decide whether there is a fog, so the other values of the wave
    // fog can stay.
    if (!restore_fogs) {
        set(app, saved::wave_fog[kFogColour], 0);
        set(app, saved::white_fog_opacity, 0);
    }
    if (get(app, saved::wave_fog[kFogColour])) apply_wave_fog(app);
    constexpr int kFadeFrames = 0;  // restores the fog immediately
    const int percent = get(app, saved::white_fog_opacity);
    if (percent != 0) set_white_fog(app, percent, kFadeFrames);
}

// Shows the bloom with the values it had last and doesn't select a row. In low quality it stays
// off.
void MapBloomOn(GameLib& app) {
    if (Bloom* effect = bloom_effect(app))
        effect->set_enabled(get(app, saved::option_quality) != kLowQuality);
}

}  // namespace seirinki
