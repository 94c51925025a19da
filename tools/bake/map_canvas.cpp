#include "bake/map_canvas.h"

#include <algorithm>

namespace bake {
namespace {

std::vector<std::string_view> names_of(const Tiles& tiles) {
    std::vector<std::string_view> names;
    for (const auto& [name, tile] : tiles) names.push_back(name);
    return names;
}

}  // namespace

int Canvas::to_whole_cell(int half_cells, int origin) const {
    if ((half_cells + origin) % 2)
        throw LineError(
            "this must start at a whole cell; move it, or the block that it belongs to, by .5");
    return (half_cells + origin) / 2;
}

void Canvas::check_inside(const Box& box) const {
    if (map.rows.empty())
        throw LineError(
            "the map has no size yet; add a line such as \"size 44 30 .\" at its beginning");
    const bool fits = is_inside(box.x, box.y) && box.width > 0 && box.height > 0 &&
                      is_inside(box.x + box.width - 1, box.y + box.height - 1);
    if (fits) return;
    const auto text = [](int n) { return std::to_string(n); };
    throw LineError("this reaches from " + text(box.x) + " " + text(box.y) + " to " +
                    text(box.x + box.width - 1) + " " + text(box.y + box.height - 1) +
                    ", but the map has " + text(map.width()) + " x " + text(map.height()) +
                    " cells");
}

Box Canvas::read_cell(Line& line) {
    const int x = line.read_half_cells("x"), y = line.read_half_cells("y");
    const Box cell{to_whole_cell(x, origin_x), to_whole_cell(y, origin_y), 1, 1};
    check_inside(cell);
    return cell;
}

Box Canvas::read_box(Line& line) {
    const int x = line.read_half_cells("x"), y = line.read_half_cells("y");
    const int width = line.read_integer("a width"), height = line.read_integer("a height");
    const Box box{to_whole_cell(x, origin_x), to_whole_cell(y, origin_y), width, height};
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
    if (!map.letters.contains(letter))
        throw LineError(std::string("the letter ") + letter + " has no tile; add \"letter " +
                        letter + " TILE\" above this line");
}

const Tile* Canvas::ground_at(int x, int y) const {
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
    const auto tile = object_tiles.find(name);
    if (tile == object_tiles.end())
        throw LineError("there is no thing " + name + similar_names(name, names_of(object_tiles)));
    return tile->second;
}

void Canvas::add_object(const std::string& name, int x, int y, int line) {
    const Tile& tile = find_object(name);
    if (x + tile.width <= 0 || y + tile.height <= 0 || x >= 2 * map.width() ||
        y >= 2 * map.height())
        throw LineError(name + " would be completely outside the map");
    map.objects.push_back({name, x, y, line});
}

}  // namespace bake
