#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/sheet.h"

// Maps of towns, as text that people draw (see docs/maps.md), become the layer files that the game
// reads. Cells are put together from four quarter tiles of the map's two sheets.

namespace bake {
namespace {

constexpr int kSheetWidth = 34;
constexpr int kEmpty = -1;
constexpr int kUpperPatterns = 1200;  ///< the first pattern of the upper layers among all lands
constexpr int kLandsHead = 140;

/// Kinds of land by the names that tiles use for them.
int land_code(const std::string& walk) {
    static const std::map<std::string, int, std::less<>> codes{
        {"land", 0}, {"wall", 20}, {"", 20}, {"water", 21}, {"sea", 3}, {"stairs", 23}};
    const auto code = codes.find(walk);
    return code == codes.end() ? 20 : code->second;
}
constexpr int kUncounted = 24;  ///< on upper layers: leaves what lies below as it is

/// A tile drawing of a sheet.
struct Tile {
    int number = 0;
    int width = 0, height = 0;  ///< in quarter tiles
    int over = 0;               ///< rows that people can pass behind
    int land = 0;
    bool patch = false;
};
using Tiles = std::map<std::string, Tile, std::less<>>;

std::string value(const Look& look, std::string_view name) {
    const auto found = look.find(name);
    return found == look.end() ? "" : found->second;
}

Tiles tiles_of(const fs::path& file) {
    Tiles tiles;
    for (const Pattern& pattern : read_sheet(file).patterns) {
        const std::string name = value(pattern.look, "tile");
        const std::string over = value(pattern.look, "over");
        tiles.emplace(name.empty() ? pattern.drawing : name,
                      Tile{pattern.number, pattern.box.width / 30, pattern.box.height / 30,
                           over.empty() ? 0 : std::stoi(over),
                           land_code(value(pattern.look, "walk")), pattern.drawing == "patch"});
    }
    return tiles;
}

using Quarters = std::array<int, 4>;

/// All cells that differ, by the number that layers know them by.
struct Patterns {
    std::map<std::pair<Quarters, int>, int> numbers;
    std::vector<std::pair<Quarters, int>> rows;  ///< quarters and kind of land
};

/// A layer of cells. Layers may share their patterns.
class Layer {
  public:
    Layer(int width, int height, Patterns& patterns)
        : width_(width), patterns_(patterns), cells_(std::size_t(width) * height, kEmpty) {}

    void put(int x, int y, const Quarters& quarters, int land) {
        const std::pair cell(quarters, land);
        const auto [pattern, fresh] =
            patterns_.numbers.emplace(cell, static_cast<int>(patterns_.rows.size()));
        if (fresh) patterns_.rows.push_back(cell);
        cells_[std::size_t(y) * width_ + x] = pattern->second;
    }
    const std::vector<int>& cells() const { return cells_; }

  private:
    int width_;
    Patterns& patterns_;
    std::vector<int> cells_;
};

struct Thing {
    std::string name;
    int x = 0, y = 0;  ///< in quarter tiles
};

/// A map as it is written down.
struct Drawn {
    std::string ground_sheet, things_sheet;
    std::map<char, std::string> letters;
    std::vector<std::string> rows;
    std::vector<Thing> things;
};

Drawn read_map(const fs::path& file) {
    Drawn map;
    std::istringstream text(read_file(file));
    int number = 0;
    const auto fail = [&](const std::string& why) {
        throw std::runtime_error(file.string() + ":" + std::to_string(number) + ": " + why);
    };
    bool drawing = false;
    for (std::string line; std::getline(text, line);) {
        ++number;
        if (drawing && line.empty()) drawing = false;
        if (drawing) {
            map.rows.push_back(line);
            continue;
        }
        if (line.empty() || line[0] == '#') continue;
        std::istringstream words(line);
        std::string what;
        words >> what;
        if (what == "tiles") {
            words >> map.ground_sheet >> map.things_sheet;
        } else if (what == "letter") {
            std::string letter, tile;
            words >> letter >> tile;
            if (letter.size() != 1 || tile.empty()) fail("letter wants a letter and a tile");
            map.letters[letter[0]] = tile;
        } else if (what == "ground") {
            drawing = true;
        } else {
            double x = 0, y = 0;
            if (!(words >> x >> y)) fail(what + " wants its place, in cells");
            map.things.push_back({what, static_cast<int>(std::lround(x * 2)),
                                  static_cast<int>(std::lround(y * 2))});
        }
    }
    if (map.rows.empty()) fail("there is no ground");
    for (const std::string& row : map.rows) {
        if (row.size() != map.rows[0].size()) fail("the rows of the ground differ in length");
    }
    return map;
}

class Compiler {
  public:
    Compiler(const fs::path& file, const Drawn& map, Tiles ground, Tiles things)
        : file_(file),
          map_(map),
          ground_(std::move(ground)),
          things_(std::move(things)),
          width_(static_cast<int>(map.rows[0].size())),
          height_(static_cast<int>(map.rows.size())) {}

    /// Data files by the end of their name.
    std::map<std::string, std::string> compile() {
        Patterns ground, things, roofs;
        Layer base(width_, height_, ground);
        for (int y = 0; y < height_; ++y) {
            for (int x = 0; x < width_; ++x) {
                const Tile& tile = ground_at(x, y);
                base.put(x, y, ground_quarters(tile, x, y), tile.land);
            }
        }
        // Of things that share a cell, the second goes onto a layer of its own.
        std::array<Layer, 3> above{Layer(width_, height_, things), Layer(width_, height_, things),
                                   Layer(width_, height_, roofs)};
        place_things(above);
        return {{"_cnv_mp", layer_file(base)},       {"_cnv_parts_mp", parts_file(ground)},
                {"_1_cnv_mp", layer_file(above[0])}, {"_1_cnv_parts_mp", parts_file(things)},
                {"_2_cnv_mp", layer_file(above[2])}, {"_2_cnv_parts_mp", parts_file(roofs)},
                {"_4_cnv_mp", layer_file(above[1])}, {"_4_cnv_parts_mp", parts_file(things)},
                {"_cel_cnv_mp", lands_file(ground, things)}};
    }

  private:
    [[noreturn]] void fail(const std::string& why) const {
        throw std::runtime_error(file_.string() + ": " + why);
    }

    char letter(int x, int y) const {
        return map_.rows[std::clamp(y, 0, height_ - 1)][std::clamp(x, 0, width_ - 1)];
    }
    const Tile& ground_at(int x, int y) const {
        const char c = letter(x, y);
        const auto name = map_.letters.find(c);
        if (name == map_.letters.end()) fail(std::string("no tile for the letter ") + c);
        const auto tile = ground_.find(name->second);
        if (tile == ground_.end()) fail("the ground has no tile " + name->second);
        return tile->second;
    }

    /// A patch has every edge: each quarter looks at the neighbours beside and above or below it,
    /// and between them.
    Quarters ground_quarters(const Tile& tile, int x, int y) const {
        Quarters quarters;
        for (int q = 0; q < 4; ++q) {
            const int right = q % 2, low = q / 2;
            int column = right, row = low;
            if (tile.patch) {
                const int dx = right ? 1 : -1, dy = low ? 1 : -1;
                const char self = letter(x, y);
                const bool beside = letter(x + dx, y) == self, along = letter(x, y + dy) == self;
                const bool between = letter(x + dx, y + dy) == self;
                column = beside ? 2 - right : 3 * right;
                row = along ? 2 - low : 3 * low;
                if (beside && along) {
                    column = between ? 2 + right : right;
                    row = 4 + low;
                }
            }
            quarters[q] = tile.number + column + kSheetWidth * row;
        }
        return quarters;
    }

    struct Cell {
        Quarters quarters{kEmpty, kEmpty, kEmpty, kEmpty};
        int land = kUncounted;
        bool fits(int q) const { return quarters[q] == kEmpty; }
    };
    using Cells = std::map<std::pair<int, int>, Cell>;

    void place_things(std::array<Layer, 3>& above) const {
        std::vector<Thing> things = map_.things;
        std::ranges::stable_sort(things, {}, &Thing::y);
        std::array<Cells, 3> cells;
        for (const Thing& thing : things) {
            const auto tile = things_.find(thing.name);
            if (tile == things_.end()) fail("nothing is called " + thing.name);
            place(cells, thing, tile->second);
        }
        for (std::size_t layer = 0; layer < cells.size(); ++layer) {
            for (const auto& [at, cell] : cells[layer]) {
                above[layer].put(at.first, at.second, cell.quarters, cell.land);
            }
        }
    }

    void place(std::array<Cells, 3>& cells, const Thing& thing, const Tile& tile) const {
        for (int row = 0; row < tile.height; ++row) {
            for (int column = 0; column < tile.width; ++column) {
                const int x = thing.x + column, y = thing.y + row;
                if (x < 0 || y < 0 || x >= 2 * width_ || y >= 2 * height_) continue;
                const bool roof = row < tile.over;
                const int q = x % 2 + 2 * (y % 2);
                const std::pair at(x / 2, y / 2);
                const int layer = roof ? 2 : cells[0][at].fits(q) ? 0 : 1;
                Cell& cell = cells[layer][at];
                cell.quarters[q] = tile.number + column + kSheetWidth * row;
                if (!roof) cell.land = tile.land;
            }
        }
    }

    static void add16(std::string& file, int value) {
        file += static_cast<char>(value & 255);
        file += static_cast<char>(value >> 8 & 255);
    }

    std::string layer_file(const Layer& layer) const {
        std::string file;
        add16(file, width_);
        add16(file, height_);
        for (const int pattern : layer.cells()) add16(file, pattern);
        return file;
    }
    static std::string parts_file(const Patterns& patterns) {
        std::string file;
        add16(file, static_cast<int>(patterns.rows.size()));
        for (const auto& [quarters, land] : patterns.rows) {
            for (const int part : quarters) add16(file, part);
        }
        return file;
    }
    std::string lands_file(const Patterns& ground, const Patterns& things) const {
        if (ground.rows.size() > kUpperPatterns) fail("too many different cells of ground");
        std::string file(kLandsHead + kUpperPatterns, '\0');
        for (std::size_t i = 0; i < ground.rows.size(); ++i) {
            file[kLandsHead + i] = static_cast<char>(ground.rows[i].second);
        }
        for (const auto& [quarters, land] : things.rows) file += static_cast<char>(land);
        return file;
    }

    fs::path file_;
    const Drawn& map_;
    Tiles ground_, things_;
    int width_, height_;
};

}  // namespace

std::vector<Job> map_jobs(const Folders& folders) {
    static constexpr std::string_view kEndings[] = {
        "_cnv_mp",   "_cnv_parts_mp",   "_1_cnv_mp", "_1_cnv_parts_mp", "_2_cnv_mp",
        "_2_cnv_parts_mp", "_4_cnv_mp", "_4_cnv_parts_mp", "_cel_cnv_mp"};
    std::vector<Job> jobs;
    for (const fs::path& file : files_below(folders.content / "maps", {".map"})) {
        const fs::path pictures = folders.content / "pictures";
        const Drawn sheets = read_map(file);
        const fs::path ground = pictures / (sheets.ground_sheet + ".sheet");
        const fs::path things = pictures / (sheets.things_sheet + ".sheet");
        const std::string stem = (folders.assets / "data" / file.stem()).string();
        Job job;
        job.name = "map " + file.stem().string();
        job.inputs = {file, ground, things, pictures / "rooms.tiles", pictures / "things.tiles"};
        for (const std::string_view ending : kEndings) {
            job.outputs.push_back(stem + std::string(ending) + ".bin");
        }
        job.make = [=] {
            const Drawn map = read_map(file);
            Compiler compiler(file, map, tiles_of(ground), tiles_of(things));
            for (const auto& [ending, bytes] : compiler.compile()) {
                write_file(stem + ending + ".bin", bytes);
            }
        };
        jobs.push_back(std::move(job));
    }
    return jobs;
}

}  // namespace bake
