#include <algorithm>
#include <span>
#include <utility>

#include "bake/map_compiler.h"

// Adds lights for things that burn or glow where the map's tint is dark. Also handles bobbing boats
// and reflecting ground.

namespace bake {
namespace {

enum Light { kLamp = 1, kCandle = 3, kBlue = 4, kFire = 5, kRose = 6, kSky = 7 };

/// The part of a thing that glows: its middle, the top of its post or the mouth of an oven.
enum class At { middle, top, foot };

struct Shining {
    std::string_view thing;
    Light light;
    At at = At::middle;
};

/// Whether a light slowly pulsates, as that of crystals does. Flames only flicker.
bool breathes(std::string_view thing) {
    return thing.ends_with("-crystals") || thing.ends_with("-vein") || thing == "glow-worm";
}

// A fire that heats a room has the range of a lamp. Windows of a room let in light from the sky,
// also at night.
constexpr Shining kShining[]{{"lamp", kLamp, At::top},
                             {"hook-lamp", kLamp, At::top},
                             {"wall-lamp", kLamp, At::top},
                             {"sea-lamp", kBlue, At::top},
                             {"sea-wall-lamp", kBlue, At::top},
                             {"lamp-tree", kLamp},
                             {"brazier", kFire, At::top},
                             {"fire-stand", kFire, At::top},
                             {"dark-flame", kRose, At::top},
                             {"camp-fire", kFire},
                             {"candle-stand", kCandle, At::top},
                             {"hearth", kLamp, At::foot},
                             {"clay-oven", kLamp, At::foot},
                             {"stove", kFire},
                             {"tile-stove", kFire},
                             {"room-window", kSky},
                             {"boiler", kFire},
                             {"thread-window", kCandle},
                             {"fire-altar", kFire},
                             {"torch", kFire, At::top},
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
    constexpr int kLowestHouse = 8;
    constexpr std::string_view kHouses[]{"house", "-inn", "-tools", "-arms", "shop", "-row"};
    if (height < kLowestHouse || name.starts_with("chrom") || name.starts_with("dark"))
        return false;
    return std::ranges::any_of(kHouses,
                               [&](std::string_view kind) { return name.find(kind) != name.npos; });
}

/// Returns the tints that darken a cell: the last permanent one, and those that only apply during
/// some quests.
std::vector<const Spot*> darkness_at(const MapText& map, int x, int y) {
    constexpr int kDark = 20;  // percent
    std::vector<const Spot*> dark;
    for (const Spot& spot : map.spots) {
        const Box& place = spot.place;
        if (spot.kind != Spot::tint || x < place.x || x >= place.x + place.width || y < place.y ||
            y >= place.y + place.height)
            continue;
        if (spot.from == 0 && spot.until == 0) dark.clear();
        if (!spot.flag && spot.b >= kDark) dark.push_back(&spot);
    }
    return dark;
}

/// Finds the half cells where light must not fall: the sky, and the dark around a floor and its
/// walls. The walls are half a cell wide at the sides and a whole cell high in front.
class Emptiness {
  public:
    explicit Emptiness(const MapText& map) : map_(map) {}

    bool at(int x, int y) const {
        if (is_sky(x, y)) return true;
        for (int beside = -1; beside <= 1; ++beside) {
            for (int above = 0; above <= 2; ++above) {
                if (!is_dark(x + beside, y - above) && !is_sky(x + beside, y - above)) return false;
            }
        }
        return true;
    }

    bool is_sky(int x, int y) const { return tile(x, y).ends_with("sky"); }

  private:
    const std::string& tile(int x, int y) const {
        return map_.letters.at(letter_at(map_, x / 2, y / 2)).tile;
    }
    /// Whether a half cell is dark: empty, or the doorway of a door that leads down out of a floor,
    /// because it has no wall around it.
    bool is_dark(int x, int y) const {
        return tile(x, y) == "void" || (map_.leads_down(x / 2, y / 2) && tile(x - 2, y) == "void" &&
                                        tile(x + 2, y) == "void");
    }

    const MapText& map_;
};

/// Returns the part of its area that a light can reach, in half cells.
Box lit_by(const MapText& map, const Spot& light) {
    constexpr int kReach = 11;
    const Box& lamp = light.place;
    const auto area = std::ranges::find_if(
        map.areas, [&](const Box& each) { return each.holds(lamp.x / 2, lamp.y / 2); });
    const Box seen = area != map.areas.end() ? *area : Box{0, 0, map.width(), map.height()};
    const int left = std::max(lamp.x - kReach, 2 * seen.x);
    const int top = std::max(lamp.y - kReach, 2 * seen.y);
    const int right = std::min(lamp.x + lamp.width + kReach, 2 * (seen.x + seen.width));
    const int bottom = std::min(lamp.y + lamp.height + kReach, 2 * (seen.y + seen.height));
    return {left, top, right - left, bottom - top};
}

using Cells = std::vector<std::vector<char>>;

/// Combines cells into rectangles, so that fewer have to be stored. Each rectangle extends down
/// from its first row as far as it can.
std::vector<Box> rectangles_of(Cells cells) {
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

}  // namespace

void keep_light_in(MapText& map, const Tiles& ground) {
    constexpr int kWall = 0, kDepth = 255;  // the same values as in MapLightCtrl::Spot
    const Emptiness empty(map);
    const auto is_deep = [&](int x, int y) {
        return ground.contains(map.letters.at(letter_at(map, x / 2, y / 2)).tile + "-depth");
    };
    Cells dark(2 * std::size_t(map.height()), std::vector<char>(2 * std::size_t(map.width())));
    Cells sky = dark, deep = dark;
    for (const Spot& light : map.spots) {
        if (light.kind != Spot::light || light.a == kWall) continue;
        const Box lit = lit_by(map, light);
        for (int y = lit.y; y < lit.y + lit.height; ++y) {
            for (int x = lit.x; x < lit.x + lit.width; ++x) {
                sky[y][x] = empty.is_sky(x, y);
                dark[y][x] = !sky[y][x] && empty.at(x, y);
                deep[y][x] = !sky[y][x] && !dark[y][x] && is_deep(x, y);
            }
        }
    }
    const auto keep = [&](Cells& cells, int kind, int beside_walls) {
        for (const Box& place : rectangles_of(std::move(cells)))
            map.spots.push_back(
                {.kind = Spot::light, .place = place, .a = kind, .flag = beside_walls});
    };
    keep(dark, kWall, 1);
    keep(sky, kWall, 0);
    keep(deep, kDepth, 0);
}

void light_lamps(MapText& map, const Tiles& things) {
    std::vector<Spot> lights;
    for (const Thing& thing : map.things) {
        const auto* shining = std::ranges::find(kShining, thing.name, &Shining::thing);
        const auto tile = things.find(thing.name);
        if (tile == things.end()) continue;
        Spot spot{Spot::light, {thing.x, thing.y, tile->second.width, tile->second.height}};
        if (shining != std::end(kShining)) {
            if (shining->at == At::foot) spot.place.y += spot.place.height - 2;
            if (shining->at != At::middle) spot.place.height = 2;
            spot.a = shining->light;
            spot.b = breathes(thing.name);
        } else if (has_lit_windows(thing.name, tile->second.height)) {
            spot.place.y += spot.place.height - 4;
            spot.place.height = 4;
            spot.a = kCandle;
        } else {
            continue;
        }
        spot.line = thing.line;
        for (const Spot* dark : darkness_at(map, thing.x / 2, thing.y / 2)) {
            spot.from = dark->from;
            spot.until = dark->until;
            lights.push_back(spot);
        }
    }
    map.spots.insert(map.spots.end(), lights.begin(), lights.end());
}

void lay_surfaces(MapText& map, const Tiles& ground) {
    const std::vector<Spot> spots = std::exchange(map.spots, {});
    for (Spot spot : spots) {
        if (spot.kind != Spot::mirrors && spot.kind != Spot::soft) {
            map.spots.push_back(spot);
            continue;
        }
        const Box asked = spot.place;
        const auto letter = static_cast<char>(spot.a);
        spot.flag = ground.at(map.letters.at(letter).tile).land != kOpen;
        Cells cells(static_cast<std::size_t>(map.height()),
                    std::vector<char>(static_cast<std::size_t>(map.width())));
        for (int y = asked.y; y < asked.y + asked.height; ++y) {
            for (int x = asked.x; x < asked.x + asked.width; ++x)
                cells[y][x] = map.rows[y][x] == letter;
        }
        for (const Box& place : rectangles_of(std::move(cells))) {
            spot.place = place;
            map.spots.push_back(spot);
        }
    }
}

void float_boats(MapText& map, const Tiles& things) {
    for (const Thing& thing : map.things) {
        const auto tile = things.find(thing.name);
        if (!thing.name.ends_with("boat") || tile == things.end()) continue;
        // Boats may be placed at half cells, but only whole cells can bob. So use all cells that
        // the boat touches.
        const int x = thing.x / 2, y = thing.y / 2;
        Spot spot{Spot::bobs,
                  {x, y, (thing.x + tile->second.width + 1) / 2 - x,
                   (thing.y + tile->second.height + 1) / 2 - y}};
        spot.line = thing.line;
        map.spots.push_back(spot);
    }
}

}  // namespace bake
