#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "bake/map_line.h"
#include "bake/map_text.h"

namespace bake {

/// A map while its text is read. The words of the text draw on it. Positions in the text are
/// relative to a corner, which areas, rooms and blocks change.
class Canvas {
  public:
    Canvas(const Tiles& ground_tiles, const Tiles& object_tiles)
        : ground_tiles(ground_tiles), object_tiles(object_tiles) {}

    MapText map;
    const Tiles &ground_tiles, &object_tiles;
    int origin_x = 0, origin_y = 0;  ///< in half cells
    Box area;  ///< the current area in cells; a width of 0 means the whole map
    /// Functions that run after everything else has been placed. For example, woods need to know
    /// the free places.
    std::vector<std::function<void()>> deferred_actions;
    /// The half cells that are covered by the people of the map, including their heads.
    std::vector<Box> people;

    // Read a position from a line. Fail if it is outside the map.
    Cell read_cell(Line& line);
    Box read_box(Line& line);
    /// Reads a box if the line contains one, else returns the whole area.
    Box read_box_or_area(Line& line);
    Box current_area() const;

    bool is_inside(int x, int y) const {
        return x >= 0 && y >= 0 && y < map.height() && x < map.width();
    }
    char letter_at(int x, int y) const { return map.rows[y][x]; }
    /// Returns the tile of a cell, or null outside the map and for an unknown letter.
    const Tile* ground_at(int x, int y) const;
    void set_letter(char letter, int x, int y) {
        if (is_inside(x, y)) map.rows[y][x] = letter;
    }
    /// Reads a letter. Fails if it doesn't stand for a tile.
    char read_ground_letter(Line& line);
    void check_letter(char letter) const;

    const Tile& find_object(const std::string& name) const;
    void add_object(const std::string& name, int half_x, int half_y, int line);

  private:
    /// Reads the position of a whole cell. It may still be outside the map.
    Cell read_position(Line& line) const;
    void check_inside(const Box& box) const;
};

/// Fails if there is no tile with this name. `kind` is the word for it in the error, such as
/// "ground tile".
void check_tile_name(const Tiles& tiles, const std::string& name, const std::string& kind);

using ReadFunction = void (*)(Canvas&, Line&);
struct Keyword {
    std::string_view name;
    ReadFunction read;
};

// The words that a line can begin with, by subject.
std::vector<Keyword> ground_keywords();        ///< letters and the areas that they cover
std::vector<Keyword> random_shape_keywords();  ///< woods, caves and other random shapes
std::vector<Keyword> place_keywords();         ///< areas, rooms, doors, and properties of places
std::vector<Keyword> object_keywords();        ///< rows of things
/// Adds walls where floors border on empty cells.
void add_walls(Canvas& canvas);
/// Reads the position of a thing and places it there.
void read_object(Canvas& canvas, const std::string& name, Line& line);

}  // namespace bake
