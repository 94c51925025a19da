#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "bake/map_text.h"
#include "bake/map_tiles.h"

namespace bake {

/// A map's data files: file name suffix -> contents.
using MapFiles = std::map<std::string, std::string>;

using CellFlags = std::vector<std::vector<char>>;  ///< by row and column
inline CellFlags no_cells(int width, int height) {
    return CellFlags(std::size_t(height), std::vector<char>(std::size_t(width)));
}

/// The half cells that characters can't stand on.
class BlockedCells {
  public:
    BlockedCells(int width, int height)
        : cells_(no_cells(to_half_cells(width), to_half_cells(height))) {}

    /// Sets the half cells of a whole cell, which may begin in the middle of a cell of the map.
    void set_cell(int half_x, int half_y, bool blocked) {
        for (const Quarter& quarter : kQuarters)
            set(half_x + quarter.right, half_y + quarter.low, blocked);
    }
    void set(int half_x, int half_y, bool blocked) {
        if (is_inside(half_x, half_y)) cells_[half_y][half_x] = blocked;
    }
    bool is_blocked(int half_x, int half_y) const {
        return !is_inside(half_x, half_y) || cells_[half_y][half_x];
    }
    /// Whether this position is blocked for a character, who needs a whole cell.
    bool is_blocked_for_character(int half_x, int half_y) const {
        return std::ranges::any_of(kQuarters, [&](const Quarter& quarter) {
            return is_blocked(half_x + quarter.right, half_y + quarter.low);
        });
    }

  private:
    bool is_inside(int half_x, int half_y) const {
        return half_x >= 0 && half_y >= 0 && half_y < std::ssize(cells_) &&
               half_x < std::ssize(cells_[half_y]);
    }

    CellFlags cells_;
};

// The following functions add the errors that they find to the map's `errors`.

/// Compiles maps whose cells consist of four quarter tiles: all maps except the world map.
MapFiles compile_land(MapText& map, const Tiles& ground, const Tiles& objects);
/// Compiles the world map, which uses whole tiles and has shores between sea and land.
MapFiles compile_world(const MapText& map, const Tiles& ground, const Tiles& objects);

/// Checks that doors lead somewhere, and that the party can reach all doors, boxes and exits. If a
/// person blocks the way to something, stores its name in `Obstacle::blocked_place` of this person.
void check_reachability(MapText& map, BlockedCells blocked, const CellFlags& stairs,
                        const CellFlags& holes);

/// Adds a light for every lamp, fire and crystal in an area with a dark tint.
void add_lamp_lights(MapText& map, const Tiles& objects);
/// Limits lights to the floors of their lamps and the walls around them, so that they don't tint
/// pits.
void limit_lights(MapText& map, const Tiles& ground);
/// Makes boats bob on the water.
void make_boats_bob(MapText& map, const Tiles& objects);
/// Converts reflecting ground, and soft ground into which people sink, into rectangles of cells.
void split_surfaces(MapText& map, const Tiles& ground);

/// Returns the ground tile for the letter at this position.
const Tile& ground_tile(const MapText& map, const Tiles& ground, int x, int y);
/// Returns the letter at this position. Outside the map, returns the letter of the nearest cell.
char letter_at(const MapText& map, int x, int y);

void append_int16(std::string& file, int value);
/// Returns a file with one number per cell: the number given for its area, or `default_value`
/// outside all areas. Where areas overlap, the last one counts.
std::string grid_file(const MapText& map, const std::vector<NumberedArea>& areas,
                      int default_value = 0);
[[noreturn]] void fail_at(int x, int y, const std::string& message);

}  // namespace bake
