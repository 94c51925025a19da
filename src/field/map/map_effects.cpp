#include "field/map/map_effects.h"

#include <vector>

#include "data/engine/world.h"
#include "effects/map_lights.h"
#include "effects/map_overrides.h"
#include "effects/map_weather.h"
#include "field/actors/character_flags.h"
#include "field/actors/current_ride.h"
#include "field/map/map_file.h"
#include "render/water.h"
#include "runtime/log.h"
#include "script/transitions.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kRecordBytes = 13;  ///< bytes

/// An effect in a map's file. What the fields from `to_x` to `b` and `flag` contain depends on the
/// kind of effect.
struct MapEffectRecord {
    map_effect_kind::Kind kind;
    int x, y, width, height, to_x, to_y, a, b;
    int from, until;  ///< quest numbers plus 1; 0 = no limit
    int flag;

    Colour tint() const {
        return {static_cast<float>(to_x) / 255, static_cast<float>(to_y) / 255,
                static_cast<float>(a) / 255, static_cast<float>(tint_opacity()) / 100};
    }
    int tint_opacity() const { return b; }  ///< in percent
    void set_tint_opacity(int percent) { b = percent; }
    bool is_additive_tint() const { return flag != 0; }

    /// The area of a light or a doorway, in pixels. It is stored in half cells. On a large map, the
    /// position doesn't fit into single bytes, so `to_x` and `to_y` are its high bytes.
    PixelRect half_cell_area() const {
        constexpr int kHalfCell = kCellSize / 2;
        const int column = to_x << 8 | x, row = to_y << 8 | y;
        return {column * kHalfCell, row * kHalfCell, width * kHalfCell, height * kHalfCell};
    }
};

MapEffectRecord read_map_effect(MapFile& file) {
    MapEffectRecord effect{static_cast<map_effect_kind::Kind>(file.u8())};
    for (int* value : {&effect.x, &effect.y, &effect.width, &effect.height, &effect.to_x,
                       &effect.to_y, &effect.a, &effect.b, &effect.from, &effect.until}) {
        *value = file.u8();
    }
    effect.flag = file.u16();
    return effect;
}

/// Whether an effect exists at this point of the story. Some effects appear when one quest starts
/// and disappear when another one starts.
bool is_active(const GameLib& app, const MapEffectRecord& effect) {
    const auto has_begun = [&](int quest) { return get(app, saved::quest_states[quest - 1]) != 0; };
    return (effect.from == 0 || has_begun(effect.from)) &&
           (effect.until == 0 || !has_begun(effect.until));
}

MapLightCtrl::Zone pixel_area(const MapEffectRecord& effect) {
    return {.x = effect.x * kCellSize,
            .y = effect.y * kCellSize,
            .w = effect.width * kCellSize,
            .h = effect.height * kCellSize};
}

void add_tint(GameLib& app, const MapEffectRecord& effect) {
    MapAtmosphere::add_tint(app, pixel_area(effect), effect.tint(), effect.is_additive_tint());
}

void add_light(GameLib& app, const MapEffectRecord& effect) {
    // With `flag`, the effect is the dark area around a floor, which no light crosses. The walls to
    // its left and right are drawn a little narrower than half a cell, so the dark area is this
    // many pixels wider on both sides.
    constexpr int kWallInset = 7;
    const int margin = effect.flag ? kWallInset : 0;
    const PixelRect area = effect.half_cell_area();
    MapLightCtrl::Create(app, {.type = effect.a,
                               .x = area.x - margin,
                               .y = area.y,
                               .w = area.w + 2 * margin,
                               .h = area.h,
                               .is_pulsing = effect.b != 0});
}

void add_map_effect(GameLib& app, const MapEffectRecord& effect) {
    auto& rails = app.sys->RailMoveDataTbl;
    switch (effect.kind) {
        case map_effect_kind::light:
            return add_light(app, effect);
        case map_effect_kind::rail:
            rails.emplace_back(static_cast<int>(rails.size()), effect.x, effect.y, effect.to_x,
                               effect.to_y);
            return;
        case map_effect_kind::floor:
            app.flo_thk_tbl.push_back({.x = effect.x,
                                       .y = effect.y,
                                       .to_x = effect.to_x,
                                       .to_y = effect.to_y,
                                       .speed = effect.a,
                                       .pause = effect.b,
                                       .flag = effect.flag});
            return;
        case map_effect_kind::fall:
            app.pits.push_back(
                {effect.x, effect.y, effect.width, effect.height, effect.to_x, effect.to_y});
            return;
        case map_effect_kind::tint:
            return add_tint(app, effect);
        case map_effect_kind::weather:
            if (effect.a < std::ssize(MapAtmosphere::kWeatherNames))
                MapAtmosphere::add_weather(app, pixel_area(effect),
                                           static_cast<MapAtmosphere::Weather>(effect.a));
            return;
        case map_effect_kind::vignette:
            return MapAtmosphere::add_vignette(app, pixel_area(effect), effect.a);
        case map_effect_kind::reflecting:
        case map_effect_kind::soft:
            return add_surface(app, {.x = effect.x,
                                     .y = effect.y,
                                     .width = effect.width,
                                     .height = effect.height,
                                     .depth = effect.b,
                                     .ground_type = effect.a,
                                     .is_water = effect.flag != 0});
        case map_effect_kind::doorway: {
            const auto [x, y, width, height] = effect.half_cell_area();
            app.sys->route.doorways.push_back({x, y, width, height});
            return;
        }
        case map_effect_kind::hidden:
        case map_effect_kind::secret:
        case map_effect_kind::floating:
            static_assert(map_effect_kind::floating - map_effect_kind::hidden ==
                          MapOverrides::Override::floating);
            MapOverrides::add(
                app,
                {.kind = static_cast<MapOverrides::Override::Kind>(effect.kind -
                                                                   map_effect_kind::hidden),
                 .cells = {.x = effect.x, .y = effect.y, .w = effect.width, .h = effect.height},
                 .source_x = effect.to_x,
                 .source_y = effect.to_y,
                 .flag = effect.flag});
    }
}

/// Reads the effects of a map that exist at this point of the story.
std::vector<MapEffectRecord> load_map_effects(const GameLib& app, MapId map) {
    MapFile file = map_data_read(app, kMapEffects, map);
    if (!file.exists()) return {};
    const int count = file.u16();
    if (static_cast<std::size_t>(count) * kRecordBytes > file.bytes_left()) {
        rt::log("the lights, weather and other effects of map " + std::to_string(map) +
                " are damaged");
        return {};
    }
    std::vector<MapEffectRecord> effects;
    for (int i = 0; i < count; ++i) {
        const MapEffectRecord effect = read_map_effect(file);
        if (is_active(app, effect)) effects.push_back(effect);
    }
    return effects;
}

/// Returns the tint of a map at a cell, or an effect without a tint if there is none.
MapEffectRecord tint_at(const GameLib& app, MapId map, int cell_x, int cell_y) {
    MapEffectRecord found{};
    for (const MapEffectRecord& effect : load_map_effects(app, map)) {
        const int x = cell_x - effect.x, y = cell_y - effect.y;
        const bool is_inside = x >= 0 && y >= 0 && x < effect.width && y < effect.height;
        if (effect.kind == map_effect_kind::tint && is_inside) found = effect;
    }
    return found;
}

/// Adds the evening or night tint of each town to the world map around it, fading with distance.
/// Otherwise the party would step out of a dark town into bright daylight.
void add_town_tints(GameLib& app) {
    constexpr int kMinOpacity = 25;  // percent; weaker tints aren't added to the world map
    constexpr int kInnerRadius = 9, kRingCount = 8, kRingWidth = 2;  // cells
    for (int i = 0; i < SYSDAT::map_escape_tbl.size(); ++i) {
        const WorldPointData& town = SYSDAT::world_point_table[i];
        const WarpDestination& entrance = SYSDAT::map_escape_tbl[i];
        constexpr int kTown = 0;
        const bool is_visible_town = town.Type == kTown && town.Hide == 0;
        if (entrance.map <= 0 || !is_visible_town) continue;
        MapEffectRecord town_tint =
            tint_at(app, MapId(entrance.map), entrance.cell.x, entrance.cell.y);
        const int opacity = town_tint.tint_opacity();
        if (opacity < kMinOpacity || town_tint.is_additive_tint()) continue;
        // From the outermost ring inwards, because the last tint is used where several overlap.
        for (int ring = 1; ring <= kRingCount; ++ring) {
            const int radius = kInnerRadius + kRingWidth * (kRingCount - ring);
            town_tint.x = town.PosX - radius;
            town_tint.y = town.PosY - radius;
            town_tint.width = town_tint.height = 2 * radius + 1;
            town_tint.set_tint_opacity(opacity * ring / kRingCount);
            add_tint(app, town_tint);
        }
    }
}

}  // namespace

void set_up_map_effects(GameLib& app, MapId map) {
    MapLightCtrl::Clear(app);
    MapAtmosphere::clear(app);
    MapOverrides::clear(app);
    clear_surfaces(app);
    app.sys->route.doorways.clear();
    app.sys->RailMoveDataTbl.clear();
    for (const MapEffectRecord& effect : load_map_effects(app, map)) add_map_effect(app, effect);
    if (on_world_map(app)) add_town_tints(app);
}

void reload_tints_and_weather(GameLib& app) {
    // Tints and weather change gradually, but a lamp would disappear suddenly. So the lamps only
    // change while the screen is covered.
    const bool include_lights = is_screen_covered(app);
    if (include_lights) MapLightCtrl::Clear(app);
    MapAtmosphere::clear_areas(app);
    for (const MapEffectRecord& effect : load_map_effects(app, get(app, saved::map))) {
        const bool is_tint_or_weather = effect.kind == map_effect_kind::tint ||
                                        effect.kind == map_effect_kind::weather ||
                                        effect.kind == map_effect_kind::vignette;
        if (is_tint_or_weather || (include_lights && effect.kind == map_effect_kind::light))
            add_map_effect(app, effect);
    }
    if (on_world_map(app)) add_town_tints(app);
}

}  // namespace seirinki
