#include <algorithm>
#include <array>

#include "bake/map_canvas.h"

// Things on a map, placed individually or in rows.

namespace bake {
namespace {

constexpr std::array<std::string_view, 6> kIcons{"inn",  "tools", "armour",
                                                 "arms", "coins", "elements"};

/// Returns the door of a house, in the middle of its lowest row.
Box door_of(const Tile& house, int x, int y) {
    const int left = x + (house.width - 2) / 2, top = y + house.height - 2;
    if (left % 2)
        throw LineError("its door would be between two cells; move the house left or right by .5");
    if (top % 2)
        throw LineError("its door would be between two cells; move the house up or down by .5");
    return {left / 2, top / 2, 1, 1};
}

/// Reads `icon NAME`: the icon of a house on the small map.
void read_icon_of(Canvas& canvas, Line& line, const Box& door) {
    const std::string name = line.read_word("an icon");
    const auto icon = std::ranges::find(kIcons, name);
    if (icon == kIcons.end())
        throw LineError("unknown icon " + name +
                        "; expected inn, tools, armour, arms, coins or elements");
    canvas.map.icons.push_back(
        {static_cast<int>(icon - kIcons.begin()), {door.x - 1, door.y - 1, 1, 1}, line.number()});
}

/// Returns the distance between things in a row. By default they are side by side.
int read_spacing(Line& line, int size) {
    return line.accept("every") ? line.read_half_cells("a distance") : size;
}

void read_row(Canvas& canvas, Line& line, bool is_column) {
    const std::string name = line.read_word("a thing");
    const Tile& tile = canvas.find_object(name);
    const int x = line.read_half_cells("x") + canvas.origin_x,
              y = line.read_half_cells("y") + canvas.origin_y;
    const int spacing =
        read_spacing(line, is_column ? tile.height - tile.foreground_rows : tile.width);
    line.expect("times");
    const int count = line.read_integer("a quantity");
    if (count < 1 || count > 300)
        throw LineError("a row must have 1 to 300 things, not " + std::to_string(count));
    for (int i = 0; i < count; ++i) {
        canvas.add_object(name, x + (is_column ? 0 : i * spacing),
                          y + (is_column ? i * spacing : 0), line.number());
    }
}

}  // namespace

void read_object(Canvas& canvas, const std::string& name, Line& line) {
    const Tile& tile = canvas.find_object(name);
    do {
        const int x = line.read_half_cells("x") + canvas.origin_x,
                  y = line.read_half_cells("y") + canvas.origin_y;
        canvas.add_object(name, x, y, line.number());
        if (line.accept("to")) {
            const Box door = door_of(tile, x, y);
            canvas.map.doors.push_back({line.read_word("the room or door to which it leads"), door,
                                        kFacesUp, line.number()});
        }
        if (line.accept("icon")) read_icon_of(canvas, line, door_of(tile, x, y));
    } while (line.accept(","));
}

std::vector<Keyword> object_keywords() {
    return {{"row", [](Canvas& canvas, Line& line) { read_row(canvas, line, false); }},
            {"column", [](Canvas& canvas, Line& line) { read_row(canvas, line, true); }}};
}

}  // namespace bake
