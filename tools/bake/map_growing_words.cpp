#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

#include "bake/map_canvas.h"

// Random shapes: woods, ponds, caves. The same line always gives the same result.

namespace bake {
namespace {

class Chance {
  public:
    explicit Chance(int seed) : random_(static_cast<unsigned>(seed)) {}
    int below(int end) { return static_cast<int>(random_() % static_cast<unsigned>(end)); }
    double part() { return random_() / 4294967296.0; }

  private:
    std::mt19937 random_;
};

int seed_of(Line& line, const Box& box) {
    if (line.take("seed")) return line.whole("a seed");
    return box.x * 7919 + box.y * 104729 + box.width * 31 + box.height;
}

/// Fills a round shape with an uneven edge, without single cells that stick out.
void grow(Canvas& canvas, char letter, const Box& box, Chance& chance) {
    const double turn = 2 * std::numbers::pi, first = turn * chance.part();
    const double second = turn * chance.part(), third = turn * chance.part();
    const auto within = [&](int x, int y) {
        const double right = (2 * x + 1.0) / box.width - 1, down = (2 * y + 1.0) / box.height - 1;
        const double angle = std::atan2(down, right);
        const double edge = .94 + .07 * std::sin(2 * angle + first) +
                            .06 * std::sin(3 * angle + second) + .05 * std::sin(5 * angle + third);
        return x >= 0 && y >= 0 && x < box.width && y < box.height &&
               std::hypot(right, down) < edge;
    };
    for (int y = 0; y < box.height; ++y) {
        for (int x = 0; x < box.width; ++x) {
            const bool wide = within(x - 1, y) || within(x + 1, y);
            const bool high = within(x, y - 1) || within(x, y + 1);
            if (within(x, y) && wide && high) canvas.put(letter, box.x + x, box.y + y);
        }
    }
}

void read_blob(Canvas& canvas, Line& line) {
    const char letter = canvas.known_letter(line);
    const Box box = canvas.box(line);
    Chance chance(seed_of(line, box));
    grow(canvas, letter, box, chance);
}

/// Reads a tunnel or a stream: its sides vary, but it is never narrower than the width in the line.
void read_tunnel(Canvas& canvas, Line& line) {
    const char letter = canvas.known_letter(line);
    std::vector<Box> corners{canvas.cell(line)};
    while (line.take("to")) corners.push_back(canvas.cell(line));
    const int width = line.take("width") ? line.whole("a width") : 3;
    if (corners.size() < 2)
        throw LineError("a tunnel needs at least two points, such as \"tunnel . 4 5 to 20 9\"");
    Chance chance(seed_of(line, corners[0]));
    for (std::size_t i = 1; i < corners.size(); ++i) {
        const Box &from = corners[i - 1], &to = corners[i];
        const double dx = to.x - from.x, dy = to.y - from.y, length = std::hypot(dx, dy);
        const double bend = (chance.part() - .5) * length / 4;
        for (double at = 0; at <= length; at += .5) {
            const double along = length ? at / length : 0, aside = bend * std::sin(along * 3.1416);
            const double x = from.x + dx * along - (length ? dy / length * aside : 0);
            const double y = from.y + dy * along + (length ? dx / length * aside : 0);
            const int wide = width + (chance.below(4) == 0);
            const int left = static_cast<int>(std::lround(x - (wide - 1) / 2.0));
            const int top = static_cast<int>(std::lround(y - (wide - 1) / 2.0));
            for (int j = 0; j < wide; ++j) {
                for (int k = 0; k < wide; ++k) canvas.put(letter, left + k, top + j);
            }
        }
    }
}

/// Reads `faces TOP FACE [HEIGHT]`: gives high ground a visible front along its lower edge, such as
/// a rock wall above the floor of a cave.
void read_faces(Canvas& canvas, Line& line) {
    const char top = canvas.known_letter(line), face = canvas.known_letter(line);
    const int height = line.number_ahead() ? line.whole("a height") : 2;
    const Box area = canvas.whole_area();
    for (int x = area.x; x < area.x + area.width; ++x) {
        for (int y = area.y + area.height - 2; y >= area.y; --y) {
            if (canvas.at(x, y) != top || canvas.at(x, y + 1) == top) continue;
            int high = 0;
            for (; high < height && y >= area.y && canvas.at(x, y) == top; ++high, --y) {
                canvas.put(face, x, y);
            }
            // If the high ground has fewer rows than its front needs, the front also replaces rows
            // of the floor above, as long as at least one row of this floor is left.
            const auto floor = [&](int at) {
                return at >= area.y && canvas.at(x, at) != top && canvas.at(x, at) != face;
            };
            for (; high < height && floor(y) && floor(y - 1); ++high, --y) {
                canvas.put(face, x, y);
            }
        }
    }
}

/// The half cells that are occupied or have to stay free.
class Taken {
  public:
    explicit Taken(const Canvas& canvas)
        : canvas_(canvas), width_(2 * canvas.map.width()), height_(2 * canvas.map.height()) {
        cells_.resize(std::size_t(width_) * height_);
        const MapText& map = canvas.map;
        for (const Thing& thing : map.things) {
            const Tile& tile = canvas.thing(thing.name);
            take({thing.x, thing.y, tile.width, tile.height});
        }
        for (const Door& door : map.doors) keep_free(door.place);
        for (const Marked& exit : map.exits) keep_free(exit.place);
        for (const BoxText& box : map.boxes) keep_free({box.x, box.y, 1, 1});
        for (const auto& [name, place] : map.names) {
            if (place.width * place.height == 1) keep_free(place);
        }
    }

    void take(const Box& box) {
        each(box, [&](std::size_t cell) { cells_[cell] = true; });
    }
    bool free(const Box& box) const {
        bool free = true;
        each(box, [&](std::size_t cell) { free &= !cells_[cell]; });
        return free;
    }
    /// Whether the part of a box that is on the map consists only of these letters.
    bool on(const Box& box, const std::string& letters) const {
        bool on = true;
        each(box, [&](std::size_t cell) {
            const int x = static_cast<int>(cell) % width_ / 2;
            const int y = static_cast<int>(cell) / width_ / 2;
            on &= letters.find(canvas_.at(x, y)) != letters.npos;
        });
        return on;
    }

  private:
    /// Keeps an area free, with a border of one cell around it.
    void keep_free(const Box& cells) {
        take({2 * cells.x - 2, 2 * cells.y - 2, 2 * cells.width + 4, 2 * cells.height + 4});
    }
    template <class Do>
    void each(const Box& box, Do act) const {
        for (int y = std::max(0, box.y); y < std::min(height_, box.y + box.height); ++y) {
            for (int x = std::max(0, box.x); x < std::min(width_, box.x + box.width); ++x) {
                act(std::size_t(y) * width_ + x);
            }
        }
    }
    const Canvas& canvas_;
    int width_, height_;
    std::vector<char> cells_;
};

/// The things that a line `NAME ... [in X Y W H] [on LETTERS] [seed N]` scatters, and where.
struct Growth {
    std::vector<std::string> names;
    Box area;
    std::string letters;
    int seed = 0;
    int line = 0;
};

/// Returns the most frequent letter of an area. For a floor without edges, such as grass, returns
/// the letters of all such floors.
std::string usual_letters(const Canvas& canvas, const Box& area) {
    std::map<char, int> counts;
    for (int y = area.y; y < area.y + area.height; ++y) {
        for (int x = area.x; x < area.x + area.width; ++x) ++counts[canvas.at(x, y)];
    }
    const auto most = std::ranges::max_element(counts, {}, &std::pair<const char, int>::second);
    const auto plain = [&](char letter) {
        const auto ground = canvas.map.letters.find(letter);
        if (ground == canvas.map.letters.end()) return false;
        const Tile& tile = canvas.ground.find(ground->second.tile)->second;
        return tile.land == kOpen && !tile.patch;
    };
    std::string letters(1, most->first);
    for (const auto& [letter, count] : counts) {
        if (plain(most->first) && plain(letter)) letters += letter;
    }
    return letters;
}

Growth read_growth(Canvas& canvas, Line& line) {
    Growth growth;
    growth.line = line.number();
    while (!line.done()) {
        if (line.take("in")) {
            growth.area = canvas.box(line);
        } else if (line.take("on")) {
            growth.letters = line.word("letters");
        } else if (line.take("seed")) {
            growth.seed = line.whole("a seed");
        } else {
            growth.names.push_back(line.word("a thing"));
            const std::string& name = growth.names.back();
            if (name.size() == 1) {
                canvas.check_letter(name[0]);
            } else {
                canvas.thing(name);
            }
        }
    }
    if (growth.names.empty())
        throw LineError("expected the names of the things or letters that grow here");
    if (growth.area.width == 0) growth.area = canvas.whole_area();
    if (growth.seed == 0) {
        // The default seed depends only on this line, not on the lines above it.
        unsigned seed = static_cast<unsigned>(growth.area.x * 7919 + growth.area.y * 104729);
        for (const std::string& name : growth.names) {
            for (const char letter : name) seed = seed * 31 + static_cast<unsigned char>(letter);
        }
        growth.seed = static_cast<int>(seed);
    }
    return growth;
}

using Kinds = std::vector<std::string_view>;

/// Whether the upper part of a thing, behind which characters can walk, hides the shore of a pond
/// or the road next to it.
bool hides_ground(const Canvas& canvas, const Box& all, int over, const std::string& letters,
                  const Kinds& seen) {
    for (int y = all.y / 2; 2 * y < all.y + over; ++y) {
        for (int x = all.x / 2; 2 * x < all.x + all.width; ++x) {
            if (!canvas.inside(x, y) || letters.find(canvas.at(x, y)) != letters.npos) continue;
            const auto letter = canvas.map.letters.find(canvas.at(x, y));
            if (letter == canvas.map.letters.end()) continue;
            const Tile& ground = canvas.ground.find(letter->second.tile)->second;
            if (ground.patch && std::ranges::find(seen, ground.ground) != seen.end()) return true;
        }
    }
    return false;
}

/// Returns the ground that a thing needs around its foot. On rock it needs two more cells on each
/// side, because the thing and its shadow have to be on the inner part of the rock, which may be
/// covered with snow.
Box with_edge(const Canvas& canvas, const Box& foot) {
    const auto letter = canvas.map.letters.find(canvas.at(foot.x / 2, foot.y / 2));
    const bool rock =
        letter != canvas.map.letters.end() && canvas.ground.contains(letter->second.tile + "-deep");
    const int edge = rock ? 4 : 0;
    return {foot.x - edge, foot.y - edge, foot.width + 2 * edge, foot.height + 2 * edge + rock};
}

bool meet(const Box& a, const Box& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height &&
           b.y < a.y + a.height;
}

void scatter(Canvas& canvas, const Growth& growth, int count) {
    constexpr int kTries = 40;
    Taken taken(canvas);
    Chance chance(growth.seed);
    const Box& area = growth.area;
    const std::string letters =
        growth.letters.empty() ? usual_letters(canvas, area) : growth.letters;
    for (int tries = count * kTries; count > 0 && tries > 0; --tries) {
        const std::string& name = growth.names[chance.below(static_cast<int>(growth.names.size()))];
        const int x = 2 * area.x + chance.below(2 * area.width);
        const int y = 2 * area.y + chance.below(2 * area.height);
        if (name.size() == 1) {
            if (letters.find(canvas.at(x / 2, y / 2)) == letters.npos) continue;
            canvas.put(name[0], x / 2, y / 2);
            --count;
            continue;
        }
        const Tile& tile = canvas.thing(name);
        const Box foot{x, y, tile.width, tile.height - tile.over};
        const Box all{x, y - tile.over, tile.width, tile.height};
        const bool fits = foot.x + foot.width <= 2 * (area.x + area.width) &&
                          foot.y + foot.height <= 2 * (area.y + area.height) && all.y >= 0;
        if (!fits || !taken.free(all) || !taken.on(with_edge(canvas, foot), letters)) continue;
        // Nothing grows where a person stands, but the place counts as taken, so that all other
        // things keep their positions.
        const bool in_the_way = std::ranges::any_of(
            canvas.people, [&](const Box& person) { return meet(person, all); });
        if (!in_the_way && !hides_ground(canvas, all, tile.over, letters,
                                         {"water", "ice", "earth", "paving", "cobble"}))
            canvas.map.things.push_back({name, all.x, all.y, growth.line});
        // Leave enough room for a character to pass.
        taken.take({all.x - 2, all.y - 2, all.width + 4, all.height + 4});
        --count;
    }
}

void read_scatter(Canvas& canvas, Line& line) {
    const int count = line.whole("a quantity");
    const Growth growth = read_growth(canvas, line);
    canvas.later.push_back([&canvas, growth, count] { scatter(canvas, growth, count); });
}

/// Plants trees so densely that they can't be passed. Their feet stay within the area, their crowns
/// may reach above it.
void plant(Canvas& canvas, const Growth& growth) {
    const Taken taken(canvas);
    Taken feet(canvas);
    Chance chance(growth.seed);
    const Box area{2 * growth.area.x, 2 * growth.area.y, 2 * growth.area.width,
                   2 * growth.area.height};
    const Tile& first = canvas.thing(growth.names[0]);
    const int foot = first.height - first.over;
    const std::string letters =
        growth.letters.empty() ? usual_letters(canvas, growth.area) : growth.letters;
    int row = 0;
    for (int y = area.y; y + foot <= area.y + area.height; y += foot + 1, ++row) {
        const int start = area.x - (row % 2 ? first.width / 2 : 0);
        for (int x = start; x < area.x + area.width;) {
            const std::string& name =
                growth.names[chance.below(static_cast<int>(growth.names.size()))];
            const Tile& tile = canvas.thing(name);
            // Shift some trees up by half a cell and vary the gaps, because trees in a regular grid
            // would look planted.
            const int lift = y > area.y ? chance.below(2) : 0;
            const int gap = chance.below(4) == 0 ? 1 : 0;
            const auto grows = [&](int up) {
                const Box stands{x, y - up, tile.width, tile.height - tile.over};
                const Box all{x, y - up - tile.over, tile.width, tile.height};
                const bool beyond =
                    (x < area.x && area.x > 0) || (x + tile.width > area.x + area.width &&
                                                   area.x + area.width < 2 * canvas.map.width());
                if (beyond || !taken.free(all) || !feet.free(stands) || !taken.on(stands, letters))
                    return false;
                feet.take(stands);
                if (!hides_ground(canvas, all, tile.over, letters, {"water", "ice"}))
                    canvas.map.things.push_back({name, all.x, all.y, growth.line});
                return true;
            };
            if (!grows(lift) && lift > 0) grows(0);
            x += first.width + gap;
        }
    }
}

void read_woods(Canvas& canvas, Line& line) {
    const Growth growth = read_growth(canvas, line);
    for (const std::string& name : growth.names) {
        if (name.size() == 1) throw LineError("woods can only consist of things, not of letters");
    }
    canvas.later.push_back([&canvas, growth] { plant(canvas, growth); });
}

}  // namespace

std::vector<NamedWord> growing_words() {
    return {{"blob", read_blob},
            {"tunnel", read_tunnel},
            {"faces", read_faces},
            {"scatter", read_scatter},
            {"woods", read_woods}};
}

}  // namespace bake
