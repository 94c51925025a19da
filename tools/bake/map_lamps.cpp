#include <algorithm>
#include <optional>
#include <span>
#include <utility>

#include "bake/map_compiler.h"

// Adds lights for things that burn or glow where the map's tint is dark. Also handles bobbing boats
// and reflecting ground.

namespace bake {
namespace {

/// The types of lights, with their numbers in map files. Areas that stop light, and pits, whose
/// darkness isn't tinted by lights, are stored like lights (see `MapLightCtrl::Zone`).
enum LightType {
    kLightWall = 0,
    kLamp = 1,
    kCandle = 3,
    kBlue = 4,
    kFire = 5,
    kRose = 6,
    kSky = 7,
    kPit = 255
};

/// The part of a thing that glows: its middle, the top of its post or the mouth of an oven.
enum class LightPosition { middle, top, foot };

struct LightSource {
    std::string_view object;
    LightType type;
    LightPosition position = LightPosition::middle;
};

/// Whether a light slowly pulsates, as that of crystals does. Flames only flicker.
bool is_pulsating(std::string_view object) {
    return object.ends_with("-crystals") || object.ends_with("-vein") || object == "glow-worm";
}

// A fire that heats a room has the range of a lamp. Windows of a room let in light from the sky,
// also at night.
constexpr LightSource kLightSources[]{{"lamp", kLamp, LightPosition::top},
                                      {"hook-lamp", kLamp, LightPosition::top},
                                      {"wall-lamp", kLamp, LightPosition::top},
                                      {"sea-lamp", kBlue, LightPosition::top},
                                      {"sea-wall-lamp", kBlue, LightPosition::top},
                                      {"lamp-tree", kLamp},
                                      {"brazier", kFire, LightPosition::top},
                                      {"fire-stand", kFire, LightPosition::top},
                                      {"dark-flame", kRose, LightPosition::top},
                                      {"camp-fire", kFire},
                                      {"candle-stand", kCandle, LightPosition::top},
                                      {"hearth", kLamp, LightPosition::foot},
                                      {"clay-oven", kLamp, LightPosition::foot},
                                      {"stove", kFire},
                                      {"tile-stove", kFire},
                                      {"room-window", kSky},
                                      {"boiler", kFire},
                                      {"thread-window", kCandle},
                                      {"fire-altar", kFire},
                                      {"torch", kFire, LightPosition::top},
                                      {"blue-crystals", kBlue},
                                      {"blue-vein", kBlue},
                                      {"glow-worm", kBlue},
                                      {"pink-crystals", kRose},
                                      {"pink-vein", kRose},
                                      {"yellow-vein", kCandle},
                                      {"yellow-crystals", kCandle},
                                      {"fire-bowl", kFire},
                                      {"blast-furnace", kFire},
                                      {"light-pump", kCandle},
                                      {"great-lens", kBlue},
                                      {"dark-moon", kBlue},
                                      {"dig-frame", kBlue},
                                      {"dig-frame-in-use", kBlue}};

/// Whether a thing is an inhabited house with lit windows. The houses in クロム have none, and a
/// shop's counter isn't a house.
bool has_lit_windows(std::string_view name, int height) {
    constexpr int kMinHouseHeight = 8;
    constexpr std::string_view kHouses[]{"house", "-inn", "-tools", "-arms", "shop", "-row"};
    if (height < kMinHouseHeight || name.starts_with("chrom") || name.starts_with("dark"))
        return false;
    return std::ranges::any_of(kHouses,
                               [&](std::string_view kind) { return name.find(kind) != name.npos; });
}

/// Returns the tints that darken a cell: the last permanent one, and those that only apply during
/// some quests.
std::vector<const MapEffect*> dark_tints_at(const MapText& map, int x, int y) {
    constexpr int kMinDarkPercent = 20;
    std::vector<const MapEffect*> dark_tints;
    for (const MapEffect& effect : map.effects) {
        if (effect.kind != MapEffect::tint || !effect.bounds.contains(x, y)) continue;
        if (effect.from_quest == 0 && effect.until_quest == 0) dark_tints.clear();
        if (!effect.is_tint_additive && effect.tint_percent >= kMinDarkPercent)
            dark_tints.push_back(&effect);
    }
    return dark_tints;
}

/// Finds the half cells where light must not fall: the sky, and the dark around floors and their
/// walls.
class UnlitCells {
  public:
    explicit UnlitCells(const MapText& map) : map_(map) {}

    /// Whether a half cell is in the dark around floors and their walls, or in the sky.
    bool is_unlit(int half_x, int half_y) const {
        if (is_sky(half_x, half_y)) return true;
        // A floor within these distances, in half cells, has its wall here: at its left or right
        // side, or below it.
        constexpr int kSideWallWidth = 1, kFrontWallHeight = 2;
        for (int x = half_x - kSideWallWidth; x <= half_x + kSideWallWidth; ++x) {
            for (int y = half_y - kFrontWallHeight; y <= half_y; ++y) {
                if (!has_no_floor(x, y) && !is_sky(x, y)) return false;
            }
        }
        return true;
    }

    bool is_sky(int half_x, int half_y) const { return tile(half_x, half_y).ends_with("sky"); }

  private:
    const std::string& tile(int half_x, int half_y) const {
        return map_.letters.at(letter_at(map_, to_cell(half_x), to_cell(half_y))).tile;
    }
    /// Whether a half cell is empty, or the doorway of a door that leads down out of a floor,
    /// because it has no wall around it.
    bool has_no_floor(int half_x, int half_y) const {
        constexpr int kCell = to_half_cells(1);
        return tile(half_x, half_y) == "void" ||
               (map_.has_door_down(to_cell(half_x), to_cell(half_y)) &&
                tile(half_x - kCell, half_y) == "void" && tile(half_x + kCell, half_y) == "void");
    }

    const MapText& map_;
};

/// Returns the part of its area that a light can reach, in half cells.
Box lit_area(const MapText& map, const MapEffect& light) {
    constexpr int kLightRange = 11;
    const Box& lamp = light.bounds;
    const auto area = std::ranges::find_if(map.areas, [&](const Box& candidate) {
        return candidate.contains(to_cell(lamp.x), to_cell(lamp.y));
    });
    const Box visible =
        to_half_cells(area != map.areas.end() ? *area : Box{0, 0, map.width(), map.height()});
    const int left = std::max(lamp.x - kLightRange, visible.x);
    const int top = std::max(lamp.y - kLightRange, visible.y);
    const int right = std::min(lamp.x + lamp.width + kLightRange, visible.x + visible.width);
    const int bottom = std::min(lamp.y + lamp.height + kLightRange, visible.y + visible.height);
    return {left, top, right - left, bottom - top};
}

/// Combines cells into rectangles, so that fewer have to be stored. Each rectangle extends down
/// from its first row as far as it can.
std::vector<Box> rectangles_of(CellFlags cells) {
    std::vector<Box> all;
    const int height = static_cast<int>(cells.size());
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < std::ssize(cells[y]); ++x) {
            if (!cells[y][x]) continue;
            const auto end = std::find(cells[y].begin() + x, cells[y].end(), 0);
            const auto width = end - cells[y].begin() - x;
            int bottom = y;
            for (; bottom < height; ++bottom) {
                const auto row = std::span(cells[bottom]).subspan(x, width);
                if (std::ranges::count(row, 0) > 0) break;
                std::ranges::fill(row, 0);
            }
            all.push_back({x, y, static_cast<int>(width), bottom - y});
        }
    }
    return all;
}

/// Returns the light of a lamp, another glowing thing or a house with lit windows, or nothing for
/// other things.
std::optional<MapEffect> light_of(const MapObject& object, const Tile& tile) {
    constexpr int kFlameHeight = 2, kWindowHeight = 4;  // half cells
    MapEffect light{MapEffect::light, {object.x, object.y, tile.width, tile.height}};
    light.line = object.line;
    const auto* source = std::ranges::find(kLightSources, object.name, &LightSource::object);
    if (source != std::end(kLightSources)) {
        if (source->position == LightPosition::foot)
            light.bounds.y += light.bounds.height - kFlameHeight;
        if (source->position != LightPosition::middle) light.bounds.height = kFlameHeight;
        light.type = source->type;
        light.is_pulsating = is_pulsating(object.name);
        return light;
    }
    if (!has_lit_windows(object.name, tile.height)) return std::nullopt;
    light.bounds.y += light.bounds.height - kWindowHeight;
    light.bounds.height = kWindowHeight;
    light.type = kCandle;
    return light;
}

}  // namespace

void limit_lights(MapText& map, const Tiles& ground) {
    const UnlitCells cells(map);
    const auto is_pit = [&](int half_x, int half_y) {
        const char letter = letter_at(map, to_cell(half_x), to_cell(half_y));
        return ground.contains(map.letters.at(letter).tile + "-depth");
    };
    CellFlags sky = no_cells(to_half_cells(map.width()), to_half_cells(map.height()));
    CellFlags dark = sky, pits = sky;
    for (const MapEffect& light : map.effects) {
        if (light.kind != MapEffect::light || light.type == kLightWall) continue;
        const Box lit = lit_area(map, light);
        for (int y = lit.y; y < lit.y + lit.height; ++y) {
            for (int x = lit.x; x < lit.x + lit.width; ++x) {
                sky[y][x] = cells.is_sky(x, y);
                dark[y][x] = !sky[y][x] && cells.is_unlit(x, y);
                pits[y][x] = !sky[y][x] && !dark[y][x] && is_pit(x, y);
            }
        }
    }
    const auto add_zones = [&](const CellFlags& zone_cells, const MapEffect& zone) {
        for (const Box& rectangle : rectangles_of(zone_cells)) {
            map.effects.push_back(zone);
            map.effects.back().bounds = rectangle;
        }
    };
    add_zones(dark, {.kind = MapEffect::light, .type = kLightWall, .is_dark_edge = true});
    add_zones(sky, {.kind = MapEffect::light, .type = kLightWall});
    add_zones(pits, {.kind = MapEffect::light, .type = kPit});
}

void add_lamp_lights(MapText& map, const Tiles& objects) {
    std::vector<MapEffect> lights;
    for (const MapObject& object : map.objects) {
        const auto tile = objects.find(object.name);
        if (tile == objects.end()) continue;
        std::optional<MapEffect> light = light_of(object, tile->second);
        if (!light) continue;
        // The lamp is only lit while it is dark.
        for (const MapEffect* dark : dark_tints_at(map, to_cell(object.x), to_cell(object.y))) {
            light->from_quest = dark->from_quest;
            light->until_quest = dark->until_quest;
            lights.push_back(*light);
        }
    }
    map.effects.insert(map.effects.end(), lights.begin(), lights.end());
}

void split_surfaces(MapText& map, const Tiles& ground) {
    const std::vector<MapEffect> effects = std::exchange(map.effects, {});
    for (MapEffect effect : effects) {
        // The map's text names these two kinds of ground by their letter.
        const bool is_ground =
            effect.kind == MapEffect::reflecting || effect.kind == MapEffect::soft;
        if (!is_ground) {
            map.effects.push_back(effect);
            continue;
        }
        const Box bounds = effect.bounds;
        effect.is_water = ground.at(map.letters.at(effect.letter).tile).terrain != kOpen;
        CellFlags cells = no_cells(map.width(), map.height());
        for (int y = bounds.y; y < bounds.y + bounds.height; ++y) {
            for (int x = bounds.x; x < bounds.x + bounds.width; ++x)
                cells[y][x] = map.rows[y][x] == effect.letter;
        }
        for (const Box& rectangle : rectangles_of(std::move(cells))) {
            effect.bounds = rectangle;
            map.effects.push_back(effect);
        }
    }
}

void make_boats_bob(MapText& map, const Tiles& objects) {
    for (const MapObject& object : map.objects) {
        const auto tile = objects.find(object.name);
        if (!object.name.ends_with("boat") || tile == objects.end()) continue;
        // Boats may be placed at half cells, but only whole cells can bob.
        MapEffect effect{MapEffect::floating, touched_cells({object.x, object.y, tile->second.width,
                                                             tile->second.height})};
        effect.line = object.line;
        map.effects.push_back(effect);
    }
}

}  // namespace bake
