#include <algorithm>
#include <array>

#include "bake/map_canvas.h"
#include "bake/map_units.h"

// Things on a map, placed individually or in rows.

namespace bake {
namespace {

constexpr std::array<std::string_view, 6> kIcons{"inn",  "tools", "armour",
                                                 "arms", "coins", "elements"};

/// Returns the cell of a house's door, in the middle of the lowest row. The position of the house
/// is in half cells.
Box door_of(const Tile& house, int x, int y) {
    constexpr int kDoorSize = to_half_cells(1);
    const int door_x = x + (house.width - kDoorSize) / 2, door_y = y + house.height - kDoorSize;
    if (door_x % 2)
        throw LineError("its door would be between two cells; move the house left or right by .5");
    if (door_y % 2)
        throw LineError("its door would be between two cells; move the house up or down by .5");
    return {to_cell(door_x), to_cell(door_y), 1, 1};
}

/// Reads `icon NAME`: the icon of a house on the small map.
void read_icon_of(Canvas& canvas, Line& line, const Box& door) {
    const std::string name = line.read_word("an icon");
    const auto icon = std::ranges::find(kIcons, name);
    if (icon == kIcons.end())
        throw LineError("unknown icon " + name +
                        "; expected inn, tools, armour, arms, coins or elements");
    // The map's file stores an icon instead of the level of its cell. So put the icon on the wall
    // of the house, where nobody walks.
    const Box wall{door.x - 1, door.y - 1, 1, 1};
    canvas.map.icons.push_back({static_cast<int>(icon - kIcons.begin()), wall, line.number()});
}

/// Reads `NAME X Y [every D] times N`: things side by side or, in a column, below each other. By
/// default, there are no gaps between them.
void read_repeated_object(Canvas& canvas, Line& line, bool is_column) {
    const std::string name = line.read_word("a thing");
    const Tile& tile = canvas.find_object(name);
    const int x = line.read_half_cells("x") + canvas.origin_x,
              y = line.read_half_cells("y") + canvas.origin_y;
    const int size = is_column ? tile.height - tile.foreground_rows : tile.width;
    const int distance = line.accept("every") ? line.read_half_cells("a distance") : size;
    line.expect("times");
    const int count = line.read_integer("a quantity");
    if (count < 1 || count > 300)
        throw LineError("a row must have 1 to 300 things, not " + std::to_string(count));
    for (int i = 0; i < count; ++i) {
        canvas.add_object(name, is_column ? x : x + i * distance, is_column ? y + i * distance : y,
                          line.number());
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
    return {
        {"row", [](Canvas& canvas, Line& line) { read_repeated_object(canvas, line, false); }},
        {"column", [](Canvas& canvas, Line& line) { read_repeated_object(canvas, line, true); }}};
}

}  // namespace bake
