#include <algorithm>

#include "bake/map_compiler.h"

// What burns or glows on a map shines where its tint is dark, and boats go up and down.

namespace bake {
namespace {

enum Light { kLamp = 1, kCandle = 3, kBlue = 4, kFire = 5, kRose = 6 };

struct Shining {
    std::string_view thing;
    Light light;
    bool on_top = false;  ///< of its post
};
constexpr Shining kShining[]{{"lamp", kLamp, true},
                             {"hook-lamp", kLamp, true},
                             {"wall-lamp", kLamp, true},
                             {"sea-lamp", kBlue, true},
                             {"sea-wall-lamp", kBlue, true},
                             {"lamp-tree", kLamp},
                             {"brazier", kFire, true},
                             {"fire-stand", kFire, true},
                             {"dark-flame", kRose, true},
                             {"camp-fire", kFire},
                             {"candle-stand", kCandle, true},
                             {"hearth", kFire},
                             {"stove", kFire},
                             {"tile-stove", kFire},
                             {"room-window", kCandle},
                             {"boiler", kFire},
                             {"thread-window", kCandle},
                             {"fire-altar", kFire},
                             {"torch", kFire, true},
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
                             {"dig-frame", kBlue}};

/// Somebody is at home. In クロム nobody shows it.
bool has_lit_windows(std::string_view name) {
    constexpr std::string_view kHouses[]{"house", "-inn", "-tools", "-arms", "shop", "-row"};
    return !name.starts_with("chrom") && std::ranges::any_of(kHouses, [&](std::string_view kind) {
        return name.find(kind) != name.npos;
    });
}

/// The dark tints of a cell: the last one that always holds, and those of some chapters.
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

}  // namespace

void light_lamps(MapText& map, const Tiles& things) {
    std::vector<Spot> lights;
    for (const Thing& thing : map.things) {
        const auto* shining = std::ranges::find(kShining, thing.name, &Shining::thing);
        const auto tile = things.find(thing.name);
        if (tile == things.end()) continue;
        Spot spot{Spot::light, {thing.x, thing.y, tile->second.width, tile->second.height}};
        if (shining != std::end(kShining)) {
            if (shining->on_top) spot.place.height = 2;
            spot.a = shining->light;
        } else if (has_lit_windows(thing.name)) {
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

void float_boats(MapText& map, const Tiles& things) {
    for (const Thing& thing : map.things) {
        const auto tile = things.find(thing.name);
        if (!thing.name.ends_with("boat") || tile == things.end()) continue;
        // Things stand on half cells, what is drawn moves by whole ones.
        const int x = thing.x / 2, y = thing.y / 2;
        Spot spot{Spot::bobs,
                  {x, y, (thing.x + tile->second.width + 1) / 2 - x,
                   (thing.y + tile->second.height + 1) / 2 - y}};
        spot.line = thing.line;
        map.spots.push_back(spot);
    }
}

}  // namespace bake
