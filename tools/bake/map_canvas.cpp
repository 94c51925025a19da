/*
 * Turns positions and names in a map's text into checked cells, letters and things on the canvas.
 * Positions are read relative to the current origin, converted to cells of the map and then
 * checked against its size. Mistakes are thrown as `LineError`, before the faulty thing is stored.
 */
#include "bake/map_canvas.h"

#include <algorithm>

namespace bake {

void check_tile_name(const Tiles& tiles, const std::string& name, const std::string& kind) {
    if (tiles.contains(name)) return;
    std::vector<std::string_view> names;
    for (const auto& [other, tile] : tiles) names.push_back(other);
    throw LineError("there is no " + kind + " " + name + similar_names(name, names));
}

Cell Canvas::read_position(Line& line) const {
    // The sum is checked rather than the number in the text, because a block may itself start at
    // half a cell: 3 + 1 = 4 half cells is a whole cell, though neither part is.
    const int half_x = line.read_half_cells("x") + origin_x;
    const int half_y = line.read_half_cells("y") + origin_y;
    if (half_x % 2 || half_y % 2)
        throw LineError(
            "this must start at a whole cell; move it, or the block that it belongs to, by .5");
    return {to_cell(half_x), to_cell(half_y)};
}

void Canvas::check_inside(const Box& box) const {
    // Comes first, since without rows any position would be reported as outside.
    if (map.rows.empty())
        throw LineError(
            "the map has no size yet; add a line such as \"size 44 30 .\" at its beginning");
    // With a positive size, it's enough to check two opposite corners. The last cell is at x +
    // width - 1: a box at 40 with a width of 4 ends at 43 and fits into 44 cells.
    const bool fits = is_inside(box.x, box.y) && box.width > 0 && box.height > 0 &&
                      is_inside(box.x + box.width - 1, box.y + box.height - 1);
    if (fits) return;
    const auto text = [](int n) { return std::to_string(n); };
    throw LineError("this reaches from " + text(box.x) + " " + text(box.y) + " to " +
                    text(box.x + box.width - 1) + " " + text(box.y + box.height - 1) +
                    ", but the map has " + text(map.width()) + " x " + text(map.height()) +
                    " cells");
}

Cell Canvas::read_cell(Line& line) {
    const Cell cell = read_position(line);
    check_inside(cell);
    return cell;
}

Box Canvas::read_box(Line& line) {
    const Cell corner = read_position(line);
    // The width must be read before the height, as reading advances the line. Unlike the corner,
    // the size doesn't depend on the origin.
    const int width = line.read_integer("a width"), height = line.read_integer("a height");
    const Box box{corner.x, corner.y, width, height};
    check_inside(box);
    return box;
}

Box Canvas::current_area() const {
    return area.width ? area : Box{0, 0, map.width(), map.height()};
}

Box Canvas::read_box_or_area(Line& line) {
    return line.is_number_next() ? read_box(line) : current_area();
}

void Canvas::check_letter(char letter) const {
    // Letters are looked up while the text is read, so a letter has to be defined before the line
    // that uses it.
    if (!map.letters.contains(letter))
        throw LineError(std::string("the letter ") + letter + " has no tile; add \"letter " +
                        letter + " TILE\" above this line");
}

const Tile* Canvas::ground_at(int x, int y) const {
    // `letter_at` doesn't check its position, so this has to come first.
    if (!is_inside(x, y)) return nullptr;
    const auto letter = map.letters.find(letter_at(x, y));
    if (letter == map.letters.end()) return nullptr;
    const auto tile = ground_tiles.find(letter->second.tile);
    return tile == ground_tiles.end() ? nullptr : &tile->second;
}

char Canvas::read_ground_letter(Line& line) {
    const char letter = line.read_letter();
    check_letter(letter);
    return letter;
}

const Tile& Canvas::find_object(const std::string& name) const {
    // Reports an unknown name as an error in the text, so that `at` below always finds the tile.
    check_tile_name(object_tiles, name, "thing");
    return object_tiles.at(name);
}

void Canvas::add_object(const std::string& name, int half_x, int half_y, int line) {
    const Tile& tile = find_object(name);
    // Things may stick out of the map as long as a part is inside. Sizes are in half cells here: a
    // thing of width 2 is accepted at -1, but not at -2, where its right edge only touches the
    // map.
    if (half_x + tile.width <= 0 || half_y + tile.height <= 0 ||
        half_x >= to_half_cells(map.width()) || half_y >= to_half_cells(map.height()))
        throw LineError(name + " would be completely outside the map");
    map.objects.push_back({name, half_x, half_y, line});
}

}  // namespace bake
