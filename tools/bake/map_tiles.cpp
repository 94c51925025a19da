#include "bake/map_tiles.h"

#include <algorithm>
#include <stdexcept>

namespace bake {
namespace {

constexpr int kTilesPerRow = 34;  ///< tiles in a row of a sheet

std::string value_or_empty(const CssVariables& look, std::string_view name) {
    const auto found = look.find(name);
    return found == look.end() ? "" : found->second;
}

int terrain_named(const std::string& walk) {
    if (walk == "land") return kOpen;
    if (walk == "stairs") return kStairs;
    return walk == "sea" || walk == "hole" ? kSea : kWall;
}

/// Returns the key that distinguishes the drawings of a series: the four corners of a shore (`a` to
/// `d`), or the part of a region that the drawing shows (`x` and `y`).
std::string series_key(const CssVariables& look) {
    if (value_or_empty(look, "a").empty())
        return value_or_empty(look, "x") + ' ' + value_or_empty(look, "y");
    return value_or_empty(look, "a") + value_or_empty(look, "b") + value_or_empty(look, "c") +
           value_or_empty(look, "d");
}

/// Returns the ground around a patch, or on top of a wall.
std::string outer_ground_of(const Pattern& pattern) {
    if (pattern.drawing == "floor") return "";
    for (const char* name : {"under", "top"}) {
        if (const std::string ground = value_or_empty(pattern.look, name); !ground.empty())
            return ground;
    }
    return "grass";
}

/// Reads the properties of a tile from its first pattern. `tile_size` is in pixels.
void read_properties(Tile& tile, const Pattern& pattern, int tile_size) {
    tile.width = pattern.box.width / tile_size;
    tile.height = pattern.box.height / tile_size;
    const std::string over = value_or_empty(pattern.look, "over");
    if (!over.empty()) tile.foreground_rows = std::stoi(over);
    const std::string head = value_or_empty(pattern.look, "head");
    if (!head.empty()) tile.lintel_rows = std::stoi(head);
    tile.terrain = terrain_named(value_or_empty(pattern.look, "walk"));
    tile.is_patch = pattern.drawing == "patch";
    tile.has_battlements = pattern.drawing == "town-wall" || pattern.drawing == "wall-side";
    tile.is_flat = !value_or_empty(pattern.look, "flat").empty();
    tile.is_verge = !value_or_empty(pattern.look, "verge").empty();
    tile.is_closed = tile.is_verge || !value_or_empty(pattern.look, "closed").empty();
    tile.ground = value_or_empty(pattern.look, "ground");
    tile.outer_ground = outer_ground_of(pattern);
}

Tile make_group(const std::string& name, const std::vector<Sheet::Piece>& pieces,
                const Tiles& tiles) {
    Tile group;
    group.pieces = pieces;
    for (const Sheet::Piece& piece : pieces) {
        const auto part = tiles.find(piece.tile);
        if (part == tiles.end())
            throw std::runtime_error("the group " + name + " contains " + piece.tile +
                                     ", but the sheet has no such tile");
        group.width = std::max(group.width, piece.x + part->second.width);
        group.height = std::max(group.height, piece.y + part->second.height);
    }
    return group;
}

}  // namespace

Sheets sheets_of(const std::filesystem::path& pictures, const std::string& map) {
    const std::string stem = (pictures / map.substr(0, 2)).string();
    return {stem + "_map_png.sheet", stem + "_mapk_png.sheet"};
}

Tiles read_tiles(const std::filesystem::path& file) {
    const Sheet sheet = read_sheet(file);
    const int size = sheet.width / kTilesPerRow;
    Tiles tiles;
    for (const Pattern& pattern : sheet.patterns) {
        // Each tile of an animated drawing has several frames, of which maps contain the first.
        const bool is_animated = !value_or_empty(pattern.look, "frames").empty();
        if (is_animated && value_or_empty(pattern.look, "n") != "0") continue;
        const std::string name = value_or_empty(pattern.look, "tile");
        Tile& tile = tiles[name.empty() ? pattern.drawing : name];
        tile.series.emplace(series_key(pattern.look), pattern.number);
        const bool is_first_pattern = tile.tile_ids.empty();
        if (is_first_pattern) read_properties(tile, pattern, size);
        if (is_animated) tile.tile_ids.push_back(pattern.number);  // one pattern for each tile
        if (is_animated || !is_first_pattern) continue;
        for (int i = 0; i < tile.width * tile.height; ++i) {
            tile.tile_ids.push_back(pattern.number + i / tile.width * kTilesPerRow +
                                    i % tile.width);
        }
    }
    for (const auto& [name, pieces] : sheet.groups) tiles[name] = make_group(name, pieces, tiles);
    return tiles;
}

}  // namespace bake
