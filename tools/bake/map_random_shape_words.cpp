#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "bake/map_canvas.h"

// Random shapes: woods, ponds, caves. The same line always gives the same result.

namespace bake {
namespace {

class RandomSource {
  public:
    explicit RandomSource(int seed) : random_(static_cast<unsigned>(seed)) {}
    int random_below(int end) { return static_cast<int>(random_() % static_cast<unsigned>(end)); }
    double random_fraction() { return random_() / 4294967296.0; }  // 2 to the power of 32

  private:
    std::mt19937 random_;
};

/// Reads `[seed N]`. The default depends on the place, so that shapes differ from each other.
int read_seed(Line& line, const Box& box) {
    if (line.accept("seed")) return line.read_integer("a seed");
    return box.x * 7919 + box.y * 104729 + box.width * 31 + box.height;
}

/// Fills a round shape with an uneven edge, without single cells that stick out.
void fill_blob(Canvas& canvas, char letter, const Box& box, RandomSource& random) {
    // The edge is a circle with three waves of different lengths.
    const double full_circle = 2 * std::numbers::pi;
    const double first_phase = full_circle * random.random_fraction();
    const double second_phase = full_circle * random.random_fraction();
    const double third_phase = full_circle * random.random_fraction();
    const auto within = [&](int x, int y) {
        const double x_offset = (2 * x + 1.0) / box.width - 1,
                     y_offset = (2 * y + 1.0) / box.height - 1;
        const double angle = std::atan2(y_offset, x_offset);
        const double edge = .94 + .07 * std::sin(2 * angle + first_phase) +
                            .06 * std::sin(3 * angle + second_phase) +
                            .05 * std::sin(5 * angle + third_phase);
        return x >= 0 && y >= 0 && x < box.width && y < box.height &&
               std::hypot(x_offset, y_offset) < edge;
    };
    for (int y = 0; y < box.height; ++y) {
        for (int x = 0; x < box.width; ++x) {
            const bool has_horizontal_neighbour = within(x - 1, y) || within(x + 1, y);
            const bool has_vertical_neighbour = within(x, y - 1) || within(x, y + 1);
            if (within(x, y) && has_horizontal_neighbour && has_vertical_neighbour)
                canvas.set_letter(letter, box.x + x, box.y + y);
        }
    }
}

void read_blob(Canvas& canvas, Line& line) {
    const char letter = canvas.read_ground_letter(line);
    const Box box = canvas.read_box(line);
    RandomSource random(read_seed(line, box));
    fill_blob(canvas, letter, box, random);
}

/// Draws a section of a tunnel, which bends to one side between its ends.
void draw_tunnel(Canvas& canvas, char letter, const Box& from, const Box& to, int width,
                 RandomSource& random) {
    constexpr double kHalfCircle = 3.1416, kStep = .5;  // radians, cells
    const double dx = to.x - from.x, dy = to.y - from.y, length = std::hypot(dx, dy);
    const double forward_x = length ? dx / length : 0, forward_y = length ? dy / length : 0;
    const double max_offset = (random.random_fraction() - .5) * length / 4;
    for (double at = 0; at <= length; at += kStep) {
        const double fraction = length ? at / length : 0;
        const double side_offset = max_offset * std::sin(fraction * kHalfCircle);
        const double x = from.x + dx * fraction - forward_y * side_offset;
        const double y = from.y + dy * fraction + forward_x * side_offset;
        const int local_width = width + (random.random_below(4) == 0);
        const int left = static_cast<int>(std::lround(x - (local_width - 1) / 2.0));
        const int top = static_cast<int>(std::lround(y - (local_width - 1) / 2.0));
        for (int j = 0; j < local_width; ++j) {
            for (int k = 0; k < local_width; ++k) canvas.set_letter(letter, left + k, top + j);
        }
    }
}

/// Reads a tunnel or a stream: its sides vary, but it is never narrower than the width in the line.
void read_tunnel(Canvas& canvas, Line& line) {
    const char letter = canvas.read_ground_letter(line);
    std::vector<Box> corners{canvas.read_cell(line)};
    while (line.accept("to")) corners.push_back(canvas.read_cell(line));
    const int width = line.accept("width") ? line.read_integer("a width") : 3;
    if (corners.size() < 2)
        throw LineError("a tunnel needs at least two points, such as \"tunnel . 4 5 to 20 9\"");
    RandomSource random(read_seed(line, corners[0]));
    for (std::size_t i = 1; i < corners.size(); ++i)
        draw_tunnel(canvas, letter, corners[i - 1], corners[i], width, random);
}

/// Replaces the lower edge of high ground in a column by its front, `height` rows from `y` upwards.
/// Returns the row above the front.
int draw_face(Canvas& canvas, const Box& area, int x, int y, char top, char face, int height) {
    int rows = 0;
    for (; rows < height && y >= area.y && canvas.letter_at(x, y) == top; ++rows, --y)
        canvas.set_letter(face, x, y);
    // If the high ground has fewer rows than its front needs, the front also replaces rows of the
    // floor above, as long as at least one row of this floor is left.
    const auto is_floor = [&](int at) {
        return at >= area.y && canvas.letter_at(x, at) != top && canvas.letter_at(x, at) != face;
    };
    for (; rows < height && is_floor(y) && is_floor(y - 1); ++rows, --y)
        canvas.set_letter(face, x, y);
    return y;
}

/// Reads `faces TOP FACE [HEIGHT]`: gives high ground a visible front along its lower edge, such as
/// a rock wall above the floor of a cave.
void read_faces(Canvas& canvas, Line& line) {
    const char top = canvas.read_ground_letter(line), face = canvas.read_ground_letter(line);
    const int height = line.is_number_next() ? line.read_integer("a height") : 2;
    const Box area = canvas.current_area();
    for (int x = area.x; x < area.x + area.width; ++x) {
        for (int y = area.y + area.height - 2; y >= area.y; --y) {
            const bool is_lower_edge =
                canvas.letter_at(x, y) == top && canvas.letter_at(x, y + 1) != top;
            if (is_lower_edge) y = draw_face(canvas, area, x, y, top, face, height);
        }
    }
}

/// The half cells that are occupied or have to stay free.
class OccupiedCells {
  public:
    explicit OccupiedCells(const Canvas& canvas)
        : canvas_(canvas), width_(2 * canvas.map.width()), height_(2 * canvas.map.height()) {
        cells_.resize(std::size_t(width_) * height_);
        const MapText& map = canvas.map;
        for (const MapObject& object : map.objects) {
            const Tile& tile = canvas.find_object(object.name);
            occupy({object.x, object.y, tile.width, tile.height});
        }
        for (const Door& door : map.doors) occupy_with_border(door.bounds);
        for (const NumberedArea& exit : map.exits) occupy_with_border(exit.bounds);
        for (const TreasureBox& box : map.boxes) occupy_with_border({box.x, box.y, 1, 1});
        for (const auto& [name, place] : map.named_places) {
            const bool is_single_cell = place.width * place.height == 1;  // not an area or room
            if (is_single_cell) occupy_with_border(place);
        }
    }

    void occupy(const Box& box) {
        for_each_cell(box, [&](std::size_t cell) { cells_[cell] = true; });
    }
    bool is_free(const Box& box) const {
        bool result = true;
        for_each_cell(box, [&](std::size_t cell) { result &= !cells_[cell]; });
        return result;
    }
    /// Whether the part of a box that is on the map consists only of these letters.
    bool is_on_letters(const Box& box, const std::string& letters) const {
        bool result = true;
        for_each_cell(box, [&](std::size_t cell) {
            const int x = static_cast<int>(cell) % width_ / 2;
            const int y = static_cast<int>(cell) / width_ / 2;
            result &= letters.find(canvas_.letter_at(x, y)) != letters.npos;
        });
        return result;
    }

  private:
    /// Keeps an area free, with a border of one cell around it.
    void occupy_with_border(const Box& cells) {
        occupy({2 * cells.x - 2, 2 * cells.y - 2, 2 * cells.width + 4, 2 * cells.height + 4});
    }
    template <class Do>
    void for_each_cell(const Box& box, Do action) const {
        for (int y = std::max(0, box.y); y < std::min(height_, box.y + box.height); ++y) {
            for (int x = std::max(0, box.x); x < std::min(width_, box.x + box.width); ++x) {
                action(std::size_t(y) * width_ + x);
            }
        }
    }
    const Canvas& canvas_;
    int width_, height_;
    std::vector<char> cells_;
};

/// Whether a name in a `scatter` line is a letter of the ground, and not the name of a thing.
bool is_letter(const std::string& name) { return name.size() == 1; }

/// The things that a line `NAME ... [in X Y W H] [on LETTERS] [seed N]` scatters, and where.
struct ScatterOptions {
    std::vector<std::string> names;
    Box area;
    std::string letters;
    int seed = 0;
    int line = 0;
};

/// Returns the most frequent letter of an area. For a floor without edges, such as grass, returns
/// the letters of all such floors.
std::string default_letters(const Canvas& canvas, const Box& area) {
    std::map<char, int> counts;
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) ++counts[canvas.letter_at(x, y)];
    }
    const auto most_frequent =
        std::ranges::max_element(counts, {}, &std::pair<const char, int>::second);
    const auto is_plain_ground = [&](char letter) {
        const auto ground = canvas.map.letters.find(letter);
        if (ground == canvas.map.letters.end()) return false;
        const Tile& tile = canvas.ground_tiles.find(ground->second.tile)->second;
        return tile.terrain == kOpen && !tile.is_patch;
    };
    std::string letters(1, most_frequent->first);
    for (const auto& [letter, count] : counts) {
        if (is_plain_ground(most_frequent->first) && is_plain_ground(letter)) letters += letter;
    }
    return letters;
}

/// Returns a seed that depends only on the line itself, not on the lines above it.
int default_seed(const ScatterOptions& options) {
    unsigned seed = static_cast<unsigned>(options.area.x * 7919 + options.area.y * 104729);
    for (const std::string& name : options.names) {
        for (const char letter : name) seed = seed * 31 + static_cast<unsigned char>(letter);
    }
    return static_cast<int>(seed);
}

ScatterOptions read_scatter_options(Canvas& canvas, Line& line) {
    ScatterOptions options;
    options.line = line.number();
    while (!line.at_end()) {
        if (line.accept("in")) {
            options.area = canvas.read_box(line);
        } else if (line.accept("on")) {
            options.letters = line.read_word("letters");
        } else if (line.accept("seed")) {
            options.seed = line.read_integer("a seed");
        } else {
            options.names.push_back(line.read_word("a thing"));
            const std::string& name = options.names.back();
            if (is_letter(name)) {
                canvas.check_letter(name[0]);
            } else {
                canvas.find_object(name);
            }
        }
    }
    if (options.names.empty())
        throw LineError("expected the names of the things or letters that grow here");
    if (options.area.width == 0) options.area = canvas.current_area();
    if (options.seed == 0) options.seed = default_seed(options);
    return options;
}

using GroundNames = std::vector<std::string_view>;

/// Whether the upper part of a thing, behind which characters can walk, hides the shore of a pond
/// or the road next to it.
bool hides_ground(const Canvas& canvas, const Box& all, int foreground_rows,
                  const std::string& letters, const GroundNames& ground_kinds) {
    for (int y = all.y / 2; 2 * y < all.y + foreground_rows; ++y) {
        for (int x = all.x / 2; 2 * x < all.x + all.width; ++x) {
            if (!canvas.is_inside(x, y) || letters.find(canvas.letter_at(x, y)) != letters.npos)
                continue;
            const auto letter = canvas.map.letters.find(canvas.letter_at(x, y));
            if (letter == canvas.map.letters.end()) continue;
            const Tile& ground = canvas.ground_tiles.find(letter->second.tile)->second;
            if (ground.is_patch &&
                std::ranges::find(ground_kinds, ground.ground) != ground_kinds.end())
                return true;
        }
    }
    return false;
}

/// Returns the ground that a thing needs around its foot. On rock it needs two more cells on each
/// side, and half a cell more below it, because the thing and its shadow have to be on the inner
/// part of the rock, which may be covered with snow.
Box needed_ground(const Canvas& canvas, const Box& foot) {
    const auto letter = canvas.map.letters.find(canvas.letter_at(foot.x / 2, foot.y / 2));
    const bool rock = letter != canvas.map.letters.end() &&
                      canvas.ground_tiles.contains(letter->second.tile + "-deep");
    if (!rock) return foot;
    constexpr int kEdge = 4, kBelow = 1;  // half cells
    return {foot.x - kEdge, foot.y - kEdge, foot.width + 2 * kEdge,
            foot.height + 2 * kEdge + kBelow};
}

bool overlap(const Box& a, const Box& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height &&
           b.y < a.y + a.height;
}

/// Changes the letter of a cell if the ground there is suitable. Returns whether it is.
bool try_to_place_letter(Canvas& canvas, const ScatterOptions& options, char letter, int x, int y) {
    if (options.letters.find(canvas.letter_at(x, y)) == std::string::npos) return false;
    canvas.set_letter(letter, x, y);
    return true;
}

/// Places a thing with its foot at this half cell if there is room. Returns whether there is.
bool try_to_place_object(Canvas& canvas, OccupiedCells& occupied, const ScatterOptions& options,
                         const std::string& name, int x, int y) {
    const Box& area = options.area;
    const Tile& tile = canvas.find_object(name);
    const Box foot{x, y, tile.width, tile.height - tile.foreground_rows};
    const Box all{x, y - tile.foreground_rows, tile.width, tile.height};
    const bool fits = foot.x + foot.width <= 2 * (area.x + area.width) &&
                      foot.y + foot.height <= 2 * (area.y + area.height) && all.y >= 0;
    if (!fits || !occupied.is_free(all) ||
        !occupied.is_on_letters(needed_ground(canvas, foot), options.letters))
        return false;
    // Nothing grows where a person stands, but the place counts as taken, so that all other things
    // keep their positions.
    const bool in_the_way =
        std::ranges::any_of(canvas.people, [&](const Box& person) { return overlap(person, all); });
    if (!in_the_way && !hides_ground(canvas, all, tile.foreground_rows, options.letters,
                                     {"water", "ice", "earth", "paving", "cobble"}))
        canvas.map.objects.push_back({name, all.x, all.y, options.line});
    // Leave enough room for a character to pass.
    occupied.occupy({all.x - 2, all.y - 2, all.width + 4, all.height + 4});
    return true;
}

void scatter_objects(Canvas& canvas, ScatterOptions options, int count) {
    constexpr int kTries = 40;
    OccupiedCells occupied(canvas);
    RandomSource random(options.seed);
    const Box& area = options.area;
    if (options.letters.empty()) options.letters = default_letters(canvas, area);
    for (int tries = count * kTries; count > 0 && tries > 0; --tries) {
        const std::string& name =
            options.names[random.random_below(static_cast<int>(options.names.size()))];
        const int x = 2 * area.x + random.random_below(2 * area.width);
        const int y = 2 * area.y + random.random_below(2 * area.height);
        const bool is_placed = is_letter(name)
                                   ? try_to_place_letter(canvas, options, name[0], x / 2, y / 2)
                                   : try_to_place_object(canvas, occupied, options, name, x, y);
        if (is_placed) --count;
    }
}

void read_scatter(Canvas& canvas, Line& line) {
    const int count = line.read_integer("a quantity");
    const ScatterOptions options = read_scatter_options(canvas, line);
    canvas.deferred_actions.push_back(
        [&canvas, options, count] { scatter_objects(canvas, options, count); });
}

/// Plants trees so densely that they can't be passed. Their feet stay within the area, their crowns
/// may reach above it.
void plant_trees(Canvas& canvas, const ScatterOptions& options) {
    const OccupiedCells taken(canvas);
    OccupiedCells feet(canvas);
    RandomSource random(options.seed);
    const Box area{2 * options.area.x, 2 * options.area.y, 2 * options.area.width,
                   2 * options.area.height};
    const Tile& first = canvas.find_object(options.names[0]);
    const int foot = first.height - first.foreground_rows;
    const std::string letters =
        options.letters.empty() ? default_letters(canvas, options.area) : options.letters;
    int row = 0;
    for (int y = area.y; y + foot <= area.y + area.height; y += foot + 1, ++row) {
        const int start = area.x - (row % 2 ? first.width / 2 : 0);
        for (int x = start; x < area.x + area.width;) {
            const std::string& name =
                options.names[random.random_below(static_cast<int>(options.names.size()))];
            const Tile& tile = canvas.find_object(name);
            // Shift some trees up by half a cell and vary the gaps, because trees in a regular grid
            // would look planted.
            const int lift = y > area.y ? random.random_below(2) : 0;
            const int gap = random.random_below(4) == 0 ? 1 : 0;
            // Returns whether there was room for the tree, `up` half cells above its row.
            const auto try_to_plant = [&](int up) {
                const Box trunk{x, y - up, tile.width, tile.height - tile.foreground_rows};
                const Box all{x, y - up - tile.foreground_rows, tile.width, tile.height};
                const bool is_outside =
                    (x < area.x && area.x > 0) || (x + tile.width > area.x + area.width &&
                                                   area.x + area.width < 2 * canvas.map.width());
                if (is_outside || !taken.is_free(all) || !feet.is_free(trunk) ||
                    !taken.is_on_letters(trunk, letters))
                    return false;
                feet.occupy(trunk);
                if (!hides_ground(canvas, all, tile.foreground_rows, letters, {"water", "ice"}))
                    canvas.map.objects.push_back({name, all.x, all.y, options.line});
                return true;
            };
            if (!try_to_plant(lift) && lift > 0) try_to_plant(0);
            x += first.width + gap;
        }
    }
}

void read_woods(Canvas& canvas, Line& line) {
    const ScatterOptions options = read_scatter_options(canvas, line);
    for (const std::string& name : options.names) {
        if (is_letter(name)) throw LineError("woods can only consist of things, not of letters");
    }
    canvas.deferred_actions.push_back([&canvas, options] { plant_trees(canvas, options); });
}

}  // namespace

std::vector<Keyword> random_shape_keywords() {
    return {{"blob", read_blob},
            {"tunnel", read_tunnel},
            {"faces", read_faces},
            {"scatter", read_scatter},
            {"woods", read_woods}};
}

}  // namespace bake
