#pragma once

#include <map>
#include <string>
#include <vector>

#include "bake/map_text.h"
#include "bake/map_tiles.h"

namespace bake {

/// A map's data files: file name suffix -> contents.
using MapFiles = std::map<std::string, std::string>;

using CellMarks = std::vector<std::vector<char>>;  ///< by row and column

/// The half cells that characters can't stand on.
class Blocked {
  public:
    Blocked(int width, int height)
        : width_(2 * width), height_(2 * height), cells_(4 * std::size_t(width) * height) {}

    void set(int x, int y, bool blocked) {
        if (x < 0 || y < 0 || x >= width_ || y >= height_) return;
        cells_[std::size_t(y) * width_ + x] = blocked;
    }
    bool at(int x, int y) const {
        if (x < 0 || y < 0 || x >= width_ || y >= height_) return true;
        return cells_[std::size_t(y) * width_ + x];
    }
    /// Whether this position is blocked for a character, who needs a whole cell.
    bool for_person(int x, int y) const {
        return at(x, y) || at(x + 1, y) || at(x, y + 1) || at(x + 1, y + 1);
    }

  private:
    int width_, height_;
    std::vector<char> cells_;
};

// The following functions add the errors that they find to the map's `troubles`.

/// Compiles maps whose cells consist of four quarter tiles: all maps except the world map.
MapFiles compile_land(MapText& map, const Tiles& ground, const Tiles& things);
/// Compiles the world map, which uses whole tiles and has shores between sea and land.
MapFiles compile_world(const MapText& map, const Tiles& ground, const Tiles& things);

/// Checks that doors lead somewhere, and that the party can reach all doors, boxes and exits. If a
/// person blocks the way to something, stores its name in `Standing::shuts` of this person.
void check_ways(MapText& map, Blocked blocked, const CellMarks& stairs, const CellMarks& holes);

/// Adds a light for every lamp, fire and crystal in an area with a dark tint.
void light_lamps(MapText& map, const Tiles& things);
/// Limits lights to the floors of their lamps and the walls around them, so that they don't tint
/// pits.
void keep_light_in(MapText& map, const Tiles& ground);
/// Makes boats bob on the water.
void float_boats(MapText& map, const Tiles& things);
/// Converts reflecting and soft ground into rectangles of cells.
void lay_surfaces(MapText& map, const Tiles& ground);

/// Returns the ground tile for the letter at this position.
const Tile& ground_tile(const MapText& map, const Tiles& ground, int x, int y);
/// Returns the letter at this position. Outside the map, returns the letter of the nearest cell.
char letter_at(const MapText& map, int x, int y);

void add16(std::string& file, int value);
/// Returns a file with one number per cell: the number given for its area, or `elsewhere` outside
/// all areas. Where areas overlap, the last one counts.
std::string grid_file(const MapText& map, const std::vector<Marked>& areas, int elsewhere = 0);
[[noreturn]] void fail_at(int x, int y, const std::string& why);

}  // namespace bake
