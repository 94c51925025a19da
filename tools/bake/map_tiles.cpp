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

/// Returns a number from a drawing's variables, or 0 if it isn't set.
int number_or_zero(const CssVariables& look, std::string_view name) {
    const std::string value = value_or_empty(look, name);
    return value.empty() ? 0 : std::stoi(value);
}

/// Returns the kind of land for a word that follows `walk=` in a sheet.
int terrain_named(const std::string& word) {
    if (word == "land") return kOpen;
    if (word == "stairs") return kStairs;
    if (word == "sea") return kSea;
    return word == "hole" ? kHole : kWall;
}

/// Returns the key of a drawing in `Tile::series`.
std::string series_key_of(const CssVariables& look) {
    std::string key;
    for (const char* name : {"a", "b", "c", "d"}) key += value_or_empty(look, name);
    return key.empty() ? series_key(value_or_empty(look, "x"), value_or_empty(look, "y")) : key;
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
    tile.foreground_rows = number_or_zero(pattern.look, "over");
    tile.lintel_rows = number_or_zero(pattern.look, "head");
    tile.terrain = terrain_named(value_or_empty(pattern.look, "walk"));
    tile.is_patch = pattern.drawing == "patch";
    tile.has_battlements = pattern.drawing == "town-wall" || pattern.drawing == "wall-side";
    tile.is_flat = !value_or_empty(pattern.look, "flat").empty();
    tile.has_verge = !value_or_empty(pattern.look, "verge").empty();
    tile.is_closed = tile.has_verge || !value_or_empty(pattern.look, "closed").empty();
    tile.ground = value_or_empty(pattern.look, "ground");
    tile.outer_ground = outer_ground_of(pattern);
}

/// Returns the numbers of a drawing's tiles, row by row. `first` is the one in its upper left
/// corner.
std::vector<int> tile_ids_from(int first, int width, int height) {
    std::vector<int> tile_ids;
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column)
            tile_ids.push_back(first + row * kTilesPerRow + column);
    }
    return tile_ids;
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
        // Maps contain the first frame of an animation.
        const bool is_animated = !value_or_empty(pattern.look, "frames").empty();
        if (is_animated && value_or_empty(pattern.look, "n") != "0") continue;
        const std::string name = value_or_empty(pattern.look, "tile");
        Tile& tile = tiles[name.empty() ? pattern.drawing : name];
        tile.series.emplace(series_key_of(pattern.look), pattern.number);
        const bool is_first_pattern = tile.tile_ids.empty();
        if (is_first_pattern) read_properties(tile, pattern, size);
        // An animated drawing has a pattern for each of its tiles, others have one for all.
        if (is_animated)
            tile.tile_ids.push_back(pattern.number);
        else if (is_first_pattern)
            tile.tile_ids = tile_ids_from(pattern.number, tile.width, tile.height);
    }
    for (const auto& [name, pieces] : sheet.groups) tiles[name] = make_group(name, pieces, tiles);
    return tiles;
}

}  // namespace bake
