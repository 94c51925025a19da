#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "bake/map_line.h"
#include "bake/map_text.h"

namespace bake {

/// A map while its text is read: the words of the text draw on it. Places in lines count from a
/// corner that areas, rooms and blocks move.
class Canvas {
  public:
    Canvas(const Tiles& ground, const Tiles& things) : ground(ground), things(things) {}

    MapText map;
    const Tiles &ground, &things;
    int corner_x = 0, corner_y = 0;  ///< in half cells
    Box area;                        ///< the current area in cells; without a width the whole map
    /// What is done last, once everything else stands: woods look for free places.
    std::vector<std::function<void()>> later;
    /// Half cells that people of the map cover, head and all.
    std::vector<Box> people;

    // Reads a place from a line. It has to lie on the map.
    Box cell(Line& line);
    Box box(Line& line);
    /// Reads a box if one comes next, else returns the whole area.
    Box box_or_area(Line& line);
    Box whole_area() const;

    bool inside(int x, int y) const {
        return x >= 0 && y >= 0 && y < map.height() && x < map.width();
    }
    char at(int x, int y) const { return map.rows[y][x]; }
    /// The tile that covers a cell; none beyond the map or for an unknown letter.
    const Tile* ground_at(int x, int y) const;
    void put(char letter, int x, int y) {
        if (inside(x, y)) map.rows[y][x] = letter;
    }
    /// Reads a letter that has to stand for a tile.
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

// The words with which a line can begin, by subject.
std::vector<NamedWord> ground_words();   ///< letters and how they cover areas
std::vector<NamedWord> growing_words();  ///< woods, caves and other random shapes
std::vector<NamedWord> place_words();    ///< areas, rooms, doors, and properties of places
std::vector<NamedWord> thing_words();    ///< rows of things
/// Puts walls around floors that end in nothing.
void put_up_walls(Canvas& canvas);
/// Reads where a thing stands and puts it there.
void read_thing(Canvas& canvas, const std::string& name, Line& line);

}  // namespace bake
