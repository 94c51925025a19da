/*
 * Turns single lines of a map description into changes to the shared canvas. The table at the end
 * pairs each keyword with a handler, which takes its arguments from the line in order and throws a
 * LineError for input that it rejects. Fills, frames and roads with a letter write cells through
 * `set_letter`, while roads that start with a number are collected in `map.roads` and leave the
 * letters alone.
 */
#include <algorithm>
#include <cstdlib>

#include "bake/map_canvas.h"

// The letters of the ground and the straight shapes that they cover.

namespace bake {
namespace {

void read_size(Canvas& canvas, Line& line) {
    const int width = line.read_integer("a width"), height = line.read_integer("a height");
    if (!canvas.map.rows.empty()) throw LineError("the map already has a size");
    if (width < 1 || height < 1 || width > 300 || height > 300)
        throw LineError("the width and height of a map must be 1 to 300 cells");
    canvas.map.rows.assign(height, std::string(width, line.read_letter()));
}

/// Reads the name of a ground tile. Fails if there is no such tile.
std::string read_ground_tile(const Canvas& canvas, Line& line) {
    const std::string name = line.read_word("a tile");
    check_tile_name(canvas.ground_tiles, name, "ground tile");
    return name;
}

/// Reads `letter C TILE [TILE]`.
void read_letter(Canvas& canvas, Line& line) {
    MapText::Ground& ground = canvas.map.letters[line.read_letter()];
    ground.tile = read_ground_tile(canvas, line);
    // Both names are assigned each time, so repeating a letter without a second tile clears the
    // one set before.
    ground.second_tile = line.at_end() ? "" : read_ground_tile(canvas, line);
}

void fill(Canvas& canvas, char letter, const Box& box) {
    for (int y = box.y; y < box.y + box.height; ++y) {
        for (int x = box.x; x < box.x + box.width; ++x) canvas.set_letter(letter, x, y);
    }
}

void read_fill(Canvas& canvas, Line& line) {
    const char letter = canvas.read_ground_letter(line);
    fill(canvas, letter, canvas.read_box_or_area(line));
}

void read_frame(Canvas& canvas, Line& line) {
    const char letter = canvas.read_ground_letter(line);
    const Box box = canvas.read_box_or_area(line);
    const int thickness = line.accept("width") ? line.read_integer("a width") : 1;
    for (int y = 0; y < box.height; ++y) {
        for (int x = 0; x < box.width; ++x) {
            // Distance to the nearest side of the box, 0 on the border. In a box of 5 by 4 cells,
            // cell (1, 1) has distance 1: a frame of width 1 skips it, and one of width 2 fills
            // the whole box.
            const int edge = std::min({x, y, box.width - 1 - x, box.height - 1 - y});
            if (edge < thickness) canvas.set_letter(letter, box.x + x, box.y + y);
        }
    }
}

/// Reads `road X Y X Y …`: a road on the world map, as a line from corner to corner.
void read_world_road(Canvas& canvas, Line& line) {
    auto& roads = canvas.map.roads;
    Cell corner = canvas.read_cell(line);
    roads.emplace(corner.x, corner.y);
    while (line.is_number_next()) {
        const Cell next = canvas.read_cell(line);
        // Without this check, the loops below would fill the whole rectangle between two diagonal
        // corners.
        if (corner.x != next.x && corner.y != next.y)
            throw LineError("each section of a road must be horizontal or vertical");
        const auto [left, right] = std::minmax(corner.x, next.x);
        const auto [top, bottom] = std::minmax(corner.y, next.y);
        for (int y = top; y <= bottom; ++y) {
            for (int x = left; x <= right; ++x) roads.emplace(x, y);
        }
        // This has to follow the loops, because `std::minmax` returns references to the
        // coordinates of `corner` and `next`.
        corner = next;
    }
}

/// Reads a road of constant width, from corner to corner. Diagonal sections are drawn as steps.
void read_road(Canvas& canvas, Line& line) {
    if (line.is_number_next()) return read_world_road(canvas, line);
    const char letter = canvas.read_ground_letter(line);
    std::vector<Cell> corners{canvas.read_cell(line)};
    while (line.accept("to")) corners.push_back(canvas.read_cell(line));
    const int width = line.accept("width") ? line.read_integer("a width") : 2;
    if (corners.size() < 2)
        throw LineError("a road needs at least two corners, such as \"road = 4 5 to 20 5\"");
    for (std::size_t i = 1; i < corners.size(); ++i) {
        const Cell &from = corners[i - 1], &to = corners[i];
        const int dx = to.x - from.x, dy = to.y - from.y;
        // At least one step, so that a repeated corner doesn't cause a division by zero.
        const int steps = std::max({std::abs(dx), std::abs(dy), 1});
        for (int step = 0; step <= steps; ++step) {
            // Integer division makes the steps: from (0, 0) to (4, 2), y becomes 0, 0, 1, 1, 2.
            const int x = from.x + dx * step / steps, y = from.y + dy * step / steps;
            // The point is the upper left cell of the square, so a road of width 2 along y = 5
            // covers rows 5 and 6.
            fill(canvas, letter, {x, y, width, width});
        }
    }
}

}  // namespace

std::vector<Keyword> ground_keywords() {
    return {{"size", read_size},
            {"letter", read_letter},
            {"fill", read_fill},
            {"frame", read_frame},
            {"road", read_road}};
}

}  // namespace bake
