#include "battle/view/background.h"

#include <algorithm>
#include <string>

#include "battle/flow/start.h"
#include "common/random.h"
#include "data/tables/battle_backgrounds.h"
#include "effects/map_weather.h"
#include "field/actors/current_ride.h"
#include "field/map/map_file.h"
#include "field/map/views.h"
#include "render/colours.h"
#include "render/models.h"
#include "runtime/scene.h"
#include "state/features.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

std::string background_name(int background_id) {
    return (background_id < 10 ? "btbg0" : "btbg") + std::to_string(background_id);
}

/// Places that have their own background image. `background` is the background that would otherwise
/// be used, because it shows the same kind of landscape.
struct LocationImage {
    int map, background, image;
    int group = -1;  ///< applies only to this group of monsters; -1 for all groups
};
constexpr LocationImage kLocationImages[]{
    {0, 1, 45, 0},     {0, 1, 45, 1},    {0, 1, 45, 302},  // the first road, in spring
    {24, 14, 24},                                          // the wind shrine
    {25, 5, 25},                                           // the earth shrine
    {22, 18, 26},      {19, 18, 26},                       // the water shrine, and ハイム海峡
    {26, 10, 27},                                          // the light shrine
    {29, 19, 28},      {29, 9, 28},                        // the mithril tower
    {20, 9, 29},                                           // the energy tower
    {13, 9, 40, 151},                                      // a passage of glass
    {28, 18, 41, 178},                                     // a mirror on a tower
    {28, 18, 42},                                          // the tower's halls below the mirror
    {7, 5, 30},                                            // a cellar of カシュナ
    {15, 5, 43},                                           // below a fort
    {3, 3, 31},        {7, 3, 31, 162},  {7, 3, 31, 163},  // quays
    {15, 4, 34, 154},                                      // the captain's room
    {15, 4, 32},                                           // a fort's yard
    {13, 4, 44},                                           // a yard by night, with spectators
    {5, 4, 33, 301},   {30, 4, 33, 174},                   // paved yards
    {30, 22, 35},      {30, 7, 38},                        // the throne room, the halls before it
    {3, 0, 36, 289},                                       // rocks by the sea
    {7, 0, 37, 284},                                       // a ploughed field
};

int background_image(const GameLib& app, int background) {
    const int map = get(app, saved::map);
    for (const LocationImage& entry : kLocationImages) {
        if (entry.map != map || entry.background != background) continue;
        if (entry.group < 0 || entry.group == get(app, saved::monster_group)) return entry.image;
    }
    return background;
}

/// Whether the story has chosen a background for this battle. `requested_feature` alone doesn't
/// show this, because it stays set after that battle.
bool has_story_background(const GameLib& app) {
    constexpr int kCurrentLocationGroup = 300;  // is fought at the party's current location
    if (app.scr_btl_field < 0 || get(app, saved::monster_group) == kCurrentLocationGroup)
        return false;
    return is_story_battle(app, feature::battle) || is_story_battle(app, feature::losable_battle);
}

/// Tiles of the world map that show woods, mountains or hills covered with snow, and the background
/// of battles for each.
constexpr GroundBackground kSnowBackgrounds[] = {{8, 10, 8}, {17, 18, 15}, {20, 20, 15}};

/// Returns the first background whose range contains one of these patterns, or -1.
int find_background(const auto& ranges, std::initializer_list<int> patterns) {
    for (const GroundBackground& range : ranges) {
        for (const int pattern : patterns) {
            if (range.first_pattern <= pattern && pattern <= range.last_pattern)
                return range.background;
        }
    }
    return -1;
}

int world_map_background(const GameLib& app) {
    constexpr int kSea = 3, kLastCell = 299;
    constexpr int kPatternBits = 0xffff;
    if (in_ship(app)) return kSea;
    const int x = std::clamp(app.gchr_x[app.plyIdx] / kCellSize, 0, kLastCell);
    const int y = std::clamp(app.gchr_y[app.plyIdx] / kCellSize, 0, kLastCell);
    const int object_background = find_background(GDAT::world_ptn_btl_btbg_tbl2[kWorldMap],
                                                  {app.map_ex_data[x][y], app.map_ex_data2[x][y]});
    if (object_background >= 0) return object_background;
    const int pattern = app.map_data_put[x][y] & kPatternBits;
    const int snow_background = find_background(kSnowBackgrounds, {pattern});
    if (snow_background >= 0) return snow_background;
    const int ground_background =
        find_background(GDAT::world_ptn_btl_btbg_tbl[kWorldMap], {pattern});
    return ground_background >= 0 ? ground_background : GDAT::world_default_btl_btbg_tbl[kWorldMap];
}

/// Applies one of the background's two images, which differ in their decorations.
void apply_background_image(GameLib& app, int background_id, int variant) {
    constexpr int kVariants = 2;
    const bool is_high_quality = graphics_quality(app) == GraphicsQuality::high;
    const int shown_variant = variant == kRandomVariant ? srnd(app) % kVariants : variant;
    std::string name = background_name(background_image(app, background_id));
    if (shown_variant) name += "b";
    if (!is_high_quality) name += "_low";
    set_model_material(app, model_slot::background, "bg_map/Materials/" + name);
}

/// Returns the background for the part of the map where the party is, or `default_background` if
/// that part has none of its own.
int area_background(const GameLib& app, const List<AreaBackground>& areas, int default_background) {
    constexpr int kAnyArea = 99;
    if (areas.size() == 0) return default_background;
    const int area = GetMapStopAreaView(app);
    for (const AreaBackground& area_entry : areas) {
        if (area_entry.area == area || area_entry.area == kAnyArea) return area_entry.background;
    }
    return default_background;
}

}  // namespace

int BtlMapIdxGet(const GameLib& app) {
    constexpr int kArena = 20;
    if (has_story_background(app)) return app.scr_btl_field;
    if (get(app, saved::arena_battle)) return kArena;
    const int map = get(app, saved::map);
    return map > 0 ? GetBtlDungeonMapIdx(app, map - 1) : world_map_background(app);
}

int GetBtlDungeonMapIdx(const GameLib& app, int map) {
    return area_background(app, GDAT::btl_btbg_chg_tbl[map], GDAT::btl_btbg_tbl[map]);
}

int lighting_background(const GameLib& app) {
    const auto& maps = GDAT::btlLightUseScrollStopTbl;
    const int map = get(app, saved::map);
    return map < maps.size() ? area_background(app, maps[map], app.keep_btl_field)
                             : app.keep_btl_field;
}

namespace {

/// Stores how much of the background's light remains (see `background_light`). This is calculated
/// once per battle, because the party stays in the same place.
struct LocationLight : rt::Component {
    Colour colour{1, 1, 1, 1};
};

/// Returns the tint of the party's location: the one that the story has chosen, or that of the map.
MapAtmosphere::Tint current_tint(const GameLib& app) {
    constexpr int kCoveringTint = 1;
    const int mode = get(app, saved::tint_mode);
    if (!mode) return MapAtmosphere::tint_at(app, app.gchr_x[app.plyIdx], app.gchr_y[app.plyIdx]);
    return {colour_of(get(app, saved::tint_colour) & 0xffffff,
                      static_cast<float>(get(app, saved::tint_opacity)) / 100),
            mode != kCoveringTint};
}

Colour location_light(const GameLib& app) {
    constexpr float kMaxDarkening = 0.6f, kIndoorFactor = 0.5f, kOutdoorFactor = 1.15f;
    constexpr int kLitImages[]{40, 44};  // images of places at night, already lit by lamps
    const int image = background_image(app, app.keep_btl_field);
    if (std::ranges::count(kLitImages, image)) return {1, 1, 1, 1};
    constexpr int kOutdoorImages[]{0,  1,  2,  3,  8,  11, 13, 14, 15, 20,
                                   21, 24, 31, 32, 33, 36, 37, 41, 45};
    const bool is_outdoors = std::ranges::count(kOutdoorImages, image) > 0;
    const MapAtmosphere::Tint tint = current_tint(app);

    const bool is_raining =
        is_outdoors && MapAtmosphere::current_weather(app) == MapAtmosphere::Weather::rain;
    const Colour weather_light = is_raining ? Colour{0.74f, 0.74f, 0.7f, 1} : Colour{1, 1, 1, 1};
    if (tint.is_additive) return weather_light;
    const float darkening =
        std::min(tint.colour.a, kMaxDarkening) * (is_outdoors ? kOutdoorFactor : kIndoorFactor);
    const auto remaining = [&](float colour) { return 1 - darkening * (1 - colour); };
    return {weather_light.r * remaining(tint.colour.r), weather_light.g * remaining(tint.colour.g),
            weather_light.b * remaining(tint.colour.b), 1};
}

void update_location_light(GameLib& app) {
    rt::Object* background = model_object(app, model_slot::background);
    if (!background) return;
    auto* light = background->get<LocationLight>();
    if (!light) light = &background->add<LocationLight>();
    light->colour = location_light(app);
}

}  // namespace

Colour background_light(const rt::Object& background) {
    const auto* light = background.get<LocationLight>();
    return light ? light->colour : Colour{1, 1, 1, 1};
}

bool is_snowy_background(const GameLib& app) {
    constexpr int kSnowyBackgrounds[]{8, 11, 15};
    return std::ranges::count(kSnowyBackgrounds, app.keep_btl_field) > 0;
}

void Btl3DMapLoad(GameLib& app, int background_id, int variant) {
    model_data_read(app, model_slot::background, "bg_map/" + background_name(background_id));
    app.keep_btl_field = static_cast<std::int16_t>(background_id);
    apply_background_image(app, background_id, variant);
    update_location_light(app);
}

void prepare_background(GameLib& app) {
    const int background_id = BtlMapIdxGet(app);
    if (background_id != app.keep_btl_field || !model_object(app, model_slot::background)) {
        return Btl3DMapLoad(app, background_id, kRandomVariant);
    }
    const bool is_continued = app.btl_retry_flg || app.btl_mayose_next_btl_flg;
    if (is_continued) return;
    apply_background_image(app, background_id, kRandomVariant);
    update_location_light(app);
}

}  // namespace seirinki
