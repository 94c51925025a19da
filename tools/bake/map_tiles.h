#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "bake/map_units.h"
#include "bake/sheet.h"
#include "field/actors/terrain.h"

namespace bake {

/// Kinds of land, with the numbers that the game uses.
enum Terrain : int {
    kOpen = seirinki::kGround,
    kSea = seirinki::kSea,
    kHole = kSea,  ///< in the game, holes are the same kind of land as deep water
    kHalfWalls = seirinki::kFirstPartialWall,
    kWall = seirinki::kWall,
    kStairs = seirinki::kStairs
};

/// Whether both lower quarters of a cell with this kind of land, where a character's feet would be,
/// are walls. False for cells that consist only of walls (`kWall`).
inline bool has_low_walls(int terrain) {
    return terrain == seirinki::kBottomWall || terrain == seirinki::kBottomLeftWall ||
           terrain == seirinki::kBottomRightWall;
}

/// A drawing on a sheet of tiles.
struct Tile {
    int width = 0, height = 0;  ///< in tiles
    std::vector<int> tile_ids;  ///< tile numbers on the sheet, row by row
    int foreground_rows = 0;    ///< upper rows that are drawn in front of characters
    int lintel_rows = 0;        ///< upper rows of an opening that show the wall above it
    int terrain = kWall;
    bool is_patch = false;         ///< has drawings for all its edges
    bool has_battlements = false;  ///< a wall with battlements
    bool is_flat = false;          ///< part of the floor: other things can be placed on it
    bool is_closed = false;        ///< a patch with an edge towards all other kinds of ground
    bool has_verge = false;  ///< paths keep their edge next to this ground, for example a field
    /// The kind of ground that the tile shows. On the world map, the kind of land to which the tile
    /// belongs, such as "far-sand" for an oasis.
    std::string ground;
    std::string
        outer_ground;  ///< for a patch: the ground around it; for a wall: the ground on top of it
    /// On the world map: the tile numbers of drawings with the same name. The key is a
    /// `series_key`, or the values of `a=` to `d=` if the drawing has these, such as "0010".
    std::map<std::string, int> series;
    /// Whether it is a terrace: a patch on the same kind of ground, with a rim.
    bool is_raised() const { return is_patch && ground == outer_ground; }
    /// Whether it is the front of a wall or cliff, two cells high.
    bool is_wall_front() const { return terrain == kWall && !is_patch && height == 4; }
    std::vector<Sheet::Piece> pieces;  ///< the parts of a group, which has no drawing itself

    /// Returns the tile number of a piece of the drawing.
    int id_at(int column, int row) const { return tile_ids[row * width + column]; }
    /// Returns the tile number for a quarter of one of the drawing's cells.
    int id_at(int cell_column, int cell_row, Quarter quarter) const {
        return id_at(quarter.half_x(cell_column), quarter.half_y(cell_row));
    }
    /// Like `id_at`, but the drawing is repeated to the right and down.
    int repeated_id_at(int column, int row) const { return id_at(column % width, row % height); }
};
using Tiles = std::map<std::string, Tile, std::less<>>;

/// Returns the key in `Tile::series` for the drawing with these values of `x=` and `y=`, which may
/// be empty.
inline std::string series_key(const std::string& x, const std::string& y) { return x + ' ' + y; }

/// The tile sheets of a map, which depend on its family: "m0_map03" belongs to "m0".
struct Sheets {
    std::filesystem::path ground, objects;
};
Sheets sheets_of(const std::filesystem::path& pictures, const std::string& map);

/// Returns the tiles of a sheet by name.
Tiles read_tiles(const std::filesystem::path& sheet);

}  // namespace bake
