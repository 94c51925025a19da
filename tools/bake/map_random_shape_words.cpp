#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>
#include <span>

#include "bake/map_canvas.h"
#include "bake/map_units.h"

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
    std::vector<Box> cells{canvas.read_cell(line)};  // the ends and the corners between them
    while (line.accept("to")) cells.push_back(canvas.read_cell(line));
    const int width = line.accept("width") ? line.read_integer("a width") : 3;
    if (cells.size() < 2)
        throw LineError("a tunnel needs at least two points, such as \"tunnel . 4 5 to 20 9\"");
    RandomSource random(read_seed(line, cells[0]));
    for (std::size_t i = 1; i < cells.size(); ++i)
        draw_tunnel(canvas, letter, cells[i - 1], cells[i], width, random);
}

/// Replaces the lower end of high ground in a column by its front, which is `height` rows high and
/// ends at row `y`. `high_letter` and `front_letter` are the letters of both.
void draw_front(Canvas& canvas, const Box& area, int x, int y, char high_letter, char front_letter,
                int height) {
    int rows = 0;
    for (; rows < height && y >= area.y && canvas.letter_at(x, y) == high_letter; ++rows, --y)
        canvas.set_letter(front_letter, x, y);
    // If the high ground has fewer rows than its front needs, the front also replaces rows of the
    // floor above, as long as at least one row of this floor is left.
    const auto is_floor = [&](int at) {
        return at >= area.y && canvas.letter_at(x, at) != high_letter &&
               canvas.letter_at(x, at) != front_letter;
    };
    for (; rows < height && is_floor(y) && is_floor(y - 1); ++rows, --y)
        canvas.set_letter(front_letter, x, y);
}

/// Reads `faces HIGH-GROUND FRONT [HEIGHT]`, with two letters: gives high ground a visible front
/// along its lower edge, such as a rock wall above the floor of a cave.
void read_faces(Canvas& canvas, Line& line) {
    const char high_letter = canvas.read_ground_letter(line);
    const char front_letter = canvas.read_ground_letter(line);
    const int height = line.is_number_next() ? line.read_integer("a height") : 2;
    const Box area = canvas.current_area();
    for (int x = area.x; x < area.x + area.width; ++x) {
        for (int y = area.y; y < area.y + area.height - 1; ++y) {
            const bool is_lower_edge =
                canvas.letter_at(x, y) == high_letter && canvas.letter_at(x, y + 1) != high_letter;
            if (is_lower_edge) draw_front(canvas, area, x, y, high_letter, front_letter, height);
        }
    }
}

/// The half cells that are occupied or have to stay free.
class OccupiedCells {
  public:
    explicit OccupiedCells(const Canvas& canvas)
        : canvas_(canvas),
          width_(to_half_cells(canvas.map.width())),
          height_(to_half_cells(canvas.map.height())),
          is_occupied_(std::size_t(width_) * height_) {
        const MapText& map = canvas.map;
        for (const MapObject& object : map.objects) {
            const Tile& tile = canvas.find_object(object.name);
            occupy({object.x, object.y, tile.width, tile.height});
        }
        for (const Door& door : map.doors) occupy_with_border(to_half_cells(door.bounds));
        for (const NumberedArea& exit : map.exits) occupy_with_border(to_half_cells(exit.bounds));
        for (const TreasureBox& box : map.boxes)
            occupy_with_border(to_half_cells({box.x, box.y, 1, 1}));
        for (const auto& [name, place] : map.named_places) {
            const bool is_single_cell = place.width * place.height == 1;  // not an area or room
            if (is_single_cell) occupy_with_border(to_half_cells(place));
        }
    }

    void occupy(const Box& box) {
        for_each_half_cell(box, [&](int x, int y) { is_occupied_[index(x, y)] = true; });
    }
    /// Keeps a box free, with a border around it that is wide enough for a character.
    void occupy_with_border(const Box& box) {
        constexpr int kBorder = to_half_cells(1);
        occupy(
            {box.x - kBorder, box.y - kBorder, box.width + 2 * kBorder, box.height + 2 * kBorder});
    }
    bool is_free(const Box& box) const {
        bool result = true;
        for_each_half_cell(box, [&](int x, int y) { result &= !is_occupied_[index(x, y)]; });
        return result;
    }
    /// Whether the part of a box that is on the map consists only of these letters.
    bool is_on_letters(const Box& box, const std::string& letters) const {
        bool result = true;
        for_each_half_cell(box, [&](int x, int y) {
            result &= letters.find(canvas_.letter_at(to_cell(x), to_cell(y))) != letters.npos;
        });
        return result;
    }

  private:
    std::size_t index(int x, int y) const { return std::size_t(y) * width_ + x; }
    /// Calls `action(x, y)` for the part of a box that is on the map.
    template <class Action>
    void for_each_half_cell(const Box& box, Action action) const {
        for (int y = std::max(0, box.y); y < std::min(height_, box.y + box.height); ++y) {
            for (int x = std::max(0, box.x); x < std::min(width_, box.x + box.width); ++x)
                action(x, y);
        }
    }

    const Canvas& canvas_;
    int width_, height_;
    std::vector<char> is_occupied_;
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
    const auto is_floor_without_edges = [&](char letter) {
        const auto ground = canvas.map.letters.find(letter);
        if (ground == canvas.map.letters.end()) return false;
        const Tile& tile = canvas.ground_tiles.find(ground->second.tile)->second;
        return tile.terrain == kOpen && !tile.is_patch;
    };
    std::string letters(1, most_frequent->first);
    if (!is_floor_without_edges(most_frequent->first)) return letters;
    for (const auto& [letter, count] : counts) {
        if (is_floor_without_edges(letter)) letters += letter;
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
    if (options.area.width == 0) throw LineError("the map has no size yet");
    if (options.seed == 0) options.seed = default_seed(options);
    return options;
}

/// The half cells of a thing. Characters can walk behind its upper part.
struct ObjectBoxes {
    Box all, upper_part, foot;

    ObjectBoxes(const Tile& tile, int x, int foot_y)
        : all{x, foot_y - tile.foreground_rows, tile.width, tile.height},
          upper_part{all.x, all.y, tile.width, tile.foreground_rows},
          foot{x, foot_y, tile.width, tile.height - tile.foreground_rows} {}
};

using GroundKinds = std::span<const std::string_view>;
constexpr std::string_view kWater[]{"water", "ice"},
    kWaterAndRoads[]{"water", "ice", "earth", "paving", "cobble"};

/// Whether the upper part of a thing hides ground whose edges players should see, such as the shore
/// of a pond. Ground with the letters on which the things are scattered doesn't count.
bool hides_ground(const Canvas& canvas, const Box& upper_part, const std::string& scatter_letters,
                  GroundKinds visible_kinds) {
    const int right = upper_part.x + upper_part.width, bottom = upper_part.y + upper_part.height;
    for (int y = to_cell(upper_part.y); to_half_cells(y) < bottom; ++y) {
        for (int x = to_cell(upper_part.x); to_half_cells(x) < right; ++x) {
            const Tile* ground = canvas.ground_at(x, y);
            if (!ground || !ground->is_patch) continue;
            const bool is_scatter_ground =
                scatter_letters.find(canvas.letter_at(x, y)) != scatter_letters.npos;
            if (!is_scatter_ground && std::ranges::count(visible_kinds, ground->ground) > 0)
                return true;
        }
    }
    return false;
}

/// Returns the ground that a thing needs around its foot. On rock it needs two more cells on each
/// side, and half a cell more below it, because the thing and its shadow have to be on the inner
/// part of the rock, which may be covered with snow.
Box needed_ground(const Canvas& canvas, const Box& foot) {
    const auto letter = canvas.map.letters.find(canvas.letter_at(to_cell(foot.x), to_cell(foot.y)));
    const bool is_rock = letter != canvas.map.letters.end() &&
                         canvas.ground_tiles.contains(letter->second.tile + "-deep");
    if (!is_rock) return foot;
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
    const Box area = to_half_cells(options.area);
    const ObjectBoxes object(canvas.find_object(name), x, y);
    const Box& foot = object.foot;
    const bool fits = foot.x + foot.width <= area.x + area.width &&
                      foot.y + foot.height <= area.y + area.height && object.all.y >= 0;
    if (!fits || !occupied.is_free(object.all) ||
        !occupied.is_on_letters(needed_ground(canvas, foot), options.letters))
        return false;
    // Nothing grows where a person stands or where it would hide the edge of a road, but the place
    // counts as taken, so that all other things keep their positions.
    const bool is_on_person = std::ranges::any_of(
        canvas.people, [&](const Box& person) { return overlap(person, object.all); });
    if (!is_on_person && !hides_ground(canvas, object.upper_part, options.letters, kWaterAndRoads))
        canvas.map.objects.push_back({name, object.all.x, object.all.y, options.line});
    occupied.occupy_with_border(object.all);
    return true;
}

void scatter_objects(Canvas& canvas, ScatterOptions options, int count) {
    constexpr int kTries = 40;
    OccupiedCells occupied(canvas);
    RandomSource random(options.seed);
    const Box area = to_half_cells(options.area);
    if (options.letters.empty()) options.letters = default_letters(canvas, options.area);
    for (int tries = count * kTries; count > 0 && tries > 0; --tries) {
        const std::string& name =
            options.names[random.random_below(static_cast<int>(options.names.size()))];
        const int x = area.x + random.random_below(area.width);
        const int y = area.y + random.random_below(area.height);
        const bool has_room =
            is_letter(name) ? try_to_place_letter(canvas, options, name[0], to_cell(x), to_cell(y))
                            : try_to_place_object(canvas, occupied, options, name, x, y);
        if (has_room) --count;
    }
}

void read_scatter(Canvas& canvas, Line& line) {
    const int count = line.read_integer("a quantity");
    const ScatterOptions options = read_scatter_options(canvas, line);
    canvas.deferred_actions.push_back(
        [&canvas, options, count] { scatter_objects(canvas, options, count); });
}

/// Plants a tree with its foot at this half cell if there is room. Returns whether there is.
/// `taken` is what the trees have to leave free, and `feet` are the feet of the other trees.
bool try_to_plant_tree(Canvas& canvas, const OccupiedCells& taken, OccupiedCells& feet,
                       const ScatterOptions& options, const std::string& name, int x, int y) {
    const Box area = to_half_cells(options.area);
    const int area_right = area.x + area.width, map_right = to_half_cells(canvas.map.width());
    const ObjectBoxes tree(canvas.find_object(name), x, y);
    // Trees may only reach over the sides of the area where these are the edges of the map.
    const bool is_outside = (tree.foot.x < area.x && area.x > 0) ||
                            (tree.foot.x + tree.foot.width > area_right && area_right < map_right);
    if (is_outside || !taken.is_free(tree.all) || !feet.is_free(tree.foot) ||
        !taken.is_on_letters(tree.foot, options.letters))
        return false;
    feet.occupy(tree.foot);
    // Where the tree would hide the shore of a pond, its place stays empty.
    if (!hides_ground(canvas, tree.upper_part, options.letters, kWater))
        canvas.map.objects.push_back({name, tree.all.x, tree.all.y, options.line});
    return true;
}

/// Plants trees so densely that they can't be passed. Their feet stay within the area, their crowns
/// may reach above it.
void plant_trees(Canvas& canvas, ScatterOptions options) {
    const OccupiedCells taken(canvas);
    OccupiedCells feet(canvas);
    RandomSource random(options.seed);
    if (options.letters.empty()) options.letters = default_letters(canvas, options.area);
    const Box area = to_half_cells(options.area);
    const Tile& first = canvas.find_object(options.names[0]);
    const int foot_height = first.height - first.foreground_rows;
    bool is_shifted_row = false;  // every second row is shifted to the left by half a tree
    for (int y = area.y; y + foot_height <= area.y + area.height; y += foot_height + 1) {
        int x = is_shifted_row ? area.x - first.width / 2 : area.x;
        while (x < area.x + area.width) {
            const std::string& name =
                options.names[random.random_below(static_cast<int>(options.names.size()))];
            // Shift some trees up by half a cell and vary the gaps, because trees in a regular grid
            // would look planted.
            const int lift = y > area.y ? random.random_below(2) : 0;
            const int gap = random.random_below(4) == 0 ? 1 : 0;
            const auto try_to_plant_at = [&](int foot_y) {
                return try_to_plant_tree(canvas, taken, feet, options, name, x, foot_y);
            };
            if (!try_to_plant_at(y - lift) && lift > 0) try_to_plant_at(y);
            x += first.width + gap;
        }
        is_shifted_row = !is_shifted_row;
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
