#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "bake/sheet.h"

namespace bake {

/// Kinds of land, as the game knows them.
enum Land : int { kOpen = 0, kSea = 3, kHalfWalls = 8, kWall = 20, kStairs = 23 };

/// Whether both lower quarters of such a cell are walls, where feet would be.
inline bool low_walls(int land) { return land == 9 || land == 14 || land == 15; }

/// A drawing on a sheet of tiles.
struct Tile {
    int width = 0, height = 0;  ///< in tiles
    std::vector<int> parts;     ///< tile numbers on the sheet, row by row
    int over = 0;               ///< upper rows that people pass behind
    int head = 0;               ///< upper rows of an opening that are wall above it
    int land = kWall;
    bool patch = false;        ///< it has drawings for all its edges
    bool battlements = false;  ///< a wall that has them at its top
    bool flat = false;         ///< part of the floor: whatever else is there stands on it
    bool closed = false;       ///< a patch with an edge towards every other ground
    bool verge = false;  ///< the other grounds also have an edge towards it, as ways beside fields
    std::string ground;  ///< the ground that it shows or, on the world map, stands on
    std::string under;   ///< what is around it, or on top of a wall
    /// Tile numbers of a series, by what tells its drawings apart.
    std::map<std::string, int> forms;
    /// Whether it is a terrace: ground of its own, with a rim.
    bool raised() const { return patch && ground == under; }
    /// Whether it is a wall or cliff that is seen from the front, two cells high.
    bool is_face() const { return land == kWall && !patch && height == 4; }
    std::vector<Sheet::Piece> pieces;  ///< the parts of a group, which has no drawing of its own
};
using Tiles = std::map<std::string, Tile, std::less<>>;

/// The sheets that a map is drawn with, by its family: "m0_map03" belongs to "m0".
struct Sheets {
    std::filesystem::path ground, things;
};
Sheets sheets_of(const std::filesystem::path& pictures, const std::string& map);

/// The tiles of a sheet by name.
Tiles read_tiles(const std::filesystem::path& sheet);

}  // namespace bake
