#pragma once

#include <map>
#include <string>
#include <vector>

#include "bake/map_text.h"
#include "bake/map_tiles.h"

namespace bake {

/// A map's data files: the end of a file's name -> its bytes.
using MapFiles = std::map<std::string, std::string>;

using CellMarks = std::vector<std::vector<char>>;  ///< by row and column

/// The half cells where nobody can stand.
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
    /// Whether somebody, who needs a whole cell, has no room here.
    bool for_person(int x, int y) const {
        return at(x, y) || at(x + 1, y) || at(x, y + 1) || at(x + 1, y + 1);
    }

  private:
    int width_, height_;
    std::vector<char> cells_;
};

// The following functions add the mistakes that they find to the map's `troubles`.

/// Maps whose cells are put together from four quarter tiles: all but the world.
MapFiles compile_land(MapText& map, const Tiles& ground, const Tiles& things);
/// The map of the world: whole tiles, with shores between sea and land.
MapFiles compile_world(const MapText& map, const Tiles& ground, const Tiles& things);

/// Checks that doors lead somewhere, and that everybody can reach them, all boxes and all ways out.
/// If a person keeps the party from something, their `shuts` says from what.
void check_ways(MapText& map, Blocked blocked, const CellMarks& stairs, const CellMarks& holes);

/// Adds a light for every lamp, fire and crystal that stands under a dark tint.
void light_lamps(MapText& map, const Tiles& things);
/// Keeps light on the floors where its lamps stand, and on their walls, so that it doesn't tint
/// pits.
void keep_light_in(MapText& map, const Tiles& ground);
/// Makes boats bob on the water.
void float_boats(MapText& map, const Tiles& things);
/// Turns ground that mirrors or is soft into rectangles of its cells.
void lay_surfaces(MapText& map, const Tiles& ground);

/// The tile that a letter of the ground stands for.
const Tile& ground_tile(const MapText& map, const Tiles& ground, int x, int y);
/// The letter at a place; beyond the map's edges that of the nearest cell.
char letter_at(const MapText& map, int x, int y);

void add16(std::string& file, int value);
/// A file with a number for each cell: those of the areas, and `elsewhere` in all other cells.
/// Later areas lie over earlier ones.
std::string grid_file(const MapText& map, const std::vector<Marked>& areas, int elsewhere = 0);
[[noreturn]] void fail_at(int x, int y, const std::string& why);

}  // namespace bake
