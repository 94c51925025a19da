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
    Canvas(const Tiles& ground, const Tiles& things) : ground(ground), things(things) {}

    MapText map;
    const Tiles &ground, &things;
    int corner_x = 0, corner_y = 0;  ///< in half cells
    Box area;  ///< the current area in cells; a width of 0 means the whole map
    /// Functions that run after everything else has been placed. For example, woods need to know
    /// the free places.
    std::vector<std::function<void()>> later;
    /// The half cells that are covered by the people of the map, including their heads.
    std::vector<Box> people;

    // Reads a position from a line. Fails if it is outside the map.
    Box cell(Line& line);
    Box box(Line& line);
    /// Reads a box if the line contains one, else returns the whole area.
    Box box_or_area(Line& line);
    Box whole_area() const;

    bool inside(int x, int y) const {
        return x >= 0 && y >= 0 && y < map.height() && x < map.width();
    }
    char at(int x, int y) const { return map.rows[y][x]; }
    /// Returns the tile of a cell, or null outside the map and for an unknown letter.
    const Tile* ground_at(int x, int y) const;
    void put(char letter, int x, int y) {
        if (inside(x, y)) map.rows[y][x] = letter;
    }
    /// Reads a letter. Fails if it doesn't stand for a tile.
    char known_letter(Line& line);
    void check_letter(char letter) const;

    const Tile& thing(const std::string& name) const;
    void add_thing(const std::string& name, int x, int y, int line);

  private:
    int whole_cell(int halves, int corner) const;
    void check_inside(const Box& box) const;
};

using Word = void (*)(Canvas&, Line&);
struct NamedWord {
    std::string_view name;
    Word read;
};

// The words that a line can begin with, by subject.
std::vector<NamedWord> ground_words();   ///< letters and the areas that they cover
std::vector<NamedWord> growing_words();  ///< woods, caves and other random shapes
std::vector<NamedWord> place_words();    ///< areas, rooms, doors, and properties of places
std::vector<NamedWord> thing_words();    ///< rows of things
/// Adds walls where floors border on empty cells.
void put_up_walls(Canvas& canvas);
/// Reads the position of a thing and places it there.
void read_thing(Canvas& canvas, const std::string& name, Line& line);

}  // namespace bake
