#include "field/map/special_areas.h"

#include <vector>

#include "data/engine/world.h"
#include "effects/map_lights.h"
#include "effects/map_overrides.h"
#include "effects/map_weather.h"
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

struct SpotRecord {
    spot_kind::Kind kind;
    int x, y, width, height, to_x, to_y, a, b;
    int from, until;  ///< quest numbers plus 1; 0 = no limit
    int flag;
};

SpotRecord read_spot(MapFile& file) {
    SpotRecord spot{static_cast<spot_kind::Kind>(file.u8())};
    for (int* value : {&spot.x, &spot.y, &spot.width, &spot.height, &spot.to_x, &spot.to_y, &spot.a,
                       &spot.b, &spot.from, &spot.until}) {
        *value = file.u8();
    }
    spot.flag = file.u16();
    return spot;
}

/// Whether a spot exists at this point of the story. Some spots appear when one quest starts and
/// disappear when another one starts.
bool exists_now(const GameLib& app, const SpotRecord& spot) {
    const auto begun = [&](int quest) { return get(app, saved::quest_states[quest - 1]) != 0; };
    return (spot.from == 0 || begun(spot.from)) && (spot.until == 0 || !begun(spot.until));
}

MapLightCtrl::Zone pixel_area(const SpotRecord& spot) {
    return {0, spot.x * kCellSize, spot.y * kCellSize, spot.width * kCellSize,
            spot.height * kCellSize};
}

/// Adds a tint. Its colour is stored in the fields that contain a destination for other kinds of
/// spots.
void add_tint(GameLib& app, const SpotRecord& spot) {
    const Colour colour(static_cast<float>(spot.to_x) / 255, static_cast<float>(spot.to_y) / 255,
                        static_cast<float>(spot.a) / 255, static_cast<float>(spot.b) / 100);
    MapAtmosphere::add_tint(app, pixel_area(spot), colour, spot.flag != 0);
}

constexpr int kHalf = kCellSize / 2;

void add_light(GameLib& app, const SpotRecord& spot) {
    // With `flag`, the spot is the dark area around a floor, which no light crosses. The walls to
    // its left and right are drawn a little narrower than half a cell, so the dark area is this
    // many pixels wider on both sides.
    constexpr int kWallInset = 7;
    const int margin = spot.flag ? kWallInset : 0;
    MapLightCtrl::Create(app, {spot.a, (spot.x + 256 * spot.to_x) * kHalf - margin,
                               (spot.y + 256 * spot.to_y) * kHalf, spot.width * kHalf + 2 * margin,
                               spot.height * kHalf, spot.b != 0});
}

void add_spot(GameLib& app, const SpotRecord& spot) {
    auto& rails = app.sys->RailMoveDataTbl;
    switch (spot.kind) {
        case spot_kind::light:
            return add_light(app, spot);
        case spot_kind::rail:
            rails.emplace_back(static_cast<int>(rails.size()), spot.x, spot.y, spot.to_x,
                               spot.to_y);
            return;
        case spot_kind::floor:
            app.flo_thk_tbl.push_back(
                {spot.x, spot.y, spot.to_x, spot.to_y, spot.a, spot.b, spot.flag});
            return;
        case spot_kind::fall:
            app.pits.push_back({spot.x, spot.y, spot.width, spot.height, spot.to_x, spot.to_y});
            return;
        case spot_kind::tint:
            return add_tint(app, spot);
        case spot_kind::weather:
            if (spot.a < std::ssize(MapAtmosphere::kWeatherNames))
                MapAtmosphere::add_weather(app, pixel_area(spot),
                                           static_cast<MapAtmosphere::Weather>(spot.a));
            return;
        case spot_kind::edges:
            return MapAtmosphere::add_vignette(app, pixel_area(spot), spot.a);
        case spot_kind::reflecting:
        case spot_kind::soft:
            return add_surface(
                app, {spot.x, spot.y, spot.width, spot.height, spot.b, spot.a, spot.flag != 0});
        case spot_kind::opening:
            app.sys->route.doorways.push_back({(spot.x + 256 * spot.to_x) * kHalf,
                                               (spot.y + 256 * spot.to_y) * kHalf,
                                               spot.width * kHalf, spot.height * kHalf});
            return;
        case spot_kind::hidden:
        case spot_kind::secret:
        case spot_kind::floating:
            static_assert(spot_kind::floating - spot_kind::hidden ==
                          MapOverrides::Override::floating);
            MapOverrides::add(
                app, {static_cast<MapOverrides::Override::Kind>(spot.kind - spot_kind::hidden),
                      {0, spot.x, spot.y, spot.width, spot.height},
                      spot.to_x,
                      spot.to_y,
                      spot.flag});
    }
}

/// Returns the spots of a map that exist at this point of the story.
std::vector<SpotRecord> spots_of(const GameLib& app, MapId map) {
    MapFile file = map_data_read(app, kSpots, map);
    if (!file.exists()) return {};
    const int count = file.u16();
    if (static_cast<std::size_t>(count) * kRecordBytes > file.bytes_left()) {
        rt::log("the lights, weather and other effects of map " + std::to_string(map) +
                " are damaged");
        return {};
    }
    std::vector<SpotRecord> spots;
    for (int i = 0; i < count; ++i) {
        const SpotRecord spot = read_spot(file);
        if (exists_now(app, spot)) spots.push_back(spot);
    }
    return spots;
}

/// Adds the evening or night tint of each town to the world map around it, fading with distance.
/// Otherwise the party would step out of a dark town into bright daylight.
void add_town_tints(GameLib& app) {
    constexpr int kEvening = 25;  // percent; weaker tints aren't added to the world map
    constexpr int kNear = 9, kSteps = 8, kStep = 2;  // cells
    for (int i = 0; i < SYSDAT::map_escape_tbl.size(); ++i) {
        const WorldPointData& town = SYSDAT::world_point_table[i];
        const WarpDestination& way_in = SYSDAT::map_escape_tbl[i];
        if (way_in.map <= 0 || town.Type != 0 || town.Hide != 0) continue;
        SpotRecord light{};
        for (const SpotRecord& spot : spots_of(app, MapId(way_in.map))) {
            const int x = way_in.cell.x - spot.x, y = way_in.cell.y - spot.y;
            if (spot.kind == spot_kind::tint && x >= 0 && y >= 0 && x < spot.width &&
                y < spot.height)
                light = spot;
        }
        if (light.b < kEvening || light.flag) continue;
        const int strength = light.b;
        for (int step = 1; step <= kSteps; ++step) {  // where tints overlap, the last one is used
            const int radius = kNear + kStep * (kSteps - step);
            light.x = town.PosX - radius;
            light.y = town.PosY - radius;
            light.width = light.height = 2 * radius + 1;
            light.b = strength * step / kSteps;
            add_tint(app, light);
        }
    }
}

}  // namespace

void read_spots(GameLib& app, MapId map) {
    MapLightCtrl::Clear(app);
    MapAtmosphere::clear(app);
    MapOverrides::clear(app);
    clear_surfaces(app);
    app.sys->route.doorways.clear();
    app.sys->RailMoveDataTbl.clear();
    for (const SpotRecord& spot : spots_of(app, map)) add_spot(app, spot);
    if (on_world_map(app)) add_town_tints(app);
}

void reload_tints_and_weather(GameLib& app) {
    // Tints and weather change gradually, but a lamp would disappear suddenly. So the lamps only
    // change while the screen is covered.
    const bool lamps_too = is_screen_covered(app);
    if (lamps_too) MapLightCtrl::Clear(app);
    MapAtmosphere::clear_for_change(app);
    for (const SpotRecord& spot : spots_of(app, get(app, saved::map))) {
        const bool is_tint_or_weather = spot.kind == spot_kind::tint ||
                                        spot.kind == spot_kind::weather ||
                                        spot.kind == spot_kind::edges;
        if (is_tint_or_weather || (lamps_too && spot.kind == spot_kind::light)) add_spot(app, spot);
    }
    if (on_world_map(app)) add_town_tints(app);
}

}  // namespace seirinki
