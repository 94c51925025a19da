#include "bake/sheet.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <ranges>
#include <set>
#include <sstream>
#include <stdexcept>

#include "bake/rectangle_packer.h"
#include "render/sprite_tables.h"

namespace bake {
namespace {

constexpr int kUnnumbered = -1;  // part of the image, but not in the pattern table

/// Patterns are drawn one unit beyond their box, so that stretched pieces join without gaps.
Box with_margin(const Box& box) { return {box.x - 1, box.y - 1, box.width + 2, box.height + 2}; }

/// Reads two numbers with a separator, such as `30x20`. Returns false if the word has a different
/// form.
bool read_pair(std::string_view word, char separator, int& first, int& second) {
    const std::size_t middle = word.find(separator);
    if (middle == word.npos) return false;
    const char* begin = word.data();
    const char* end = begin + word.size();
    const auto a = std::from_chars(begin, begin + middle, first);
    const auto b = std::from_chars(begin + middle + 1, end, second);
    return a.ec == std::errc{} && a.ptr == begin + middle && b.ec == std::errc{} && b.ptr == end;
}

/// Reads a number such as `3`, or a range such as `3-7`. Returns the first and the last number.
std::pair<int, int> read_range(const std::string& word) {
    int first = 0, last = 0;
    if (read_pair(word, '-', first, last)) return {first, last};
    const int number = std::stoi(word);
    return {number, number};
}

/// Reads the rest of a value in quotes, which may contain spaces. `start` is its first word.
std::string read_quoted(std::string start, std::istringstream& words) {
    start.erase(0, 1);  // the opening quote
    if (start.ends_with('"')) {
        start.pop_back();
        return start;
    }
    std::string rest;
    std::getline(words, rest, '"');
    return start + rest;
}

/// Calls `on_line` for every line of a file, with its first word. Skips comments and empty lines.
template <class Line>
void for_each_line(const std::filesystem::path& file, const Line& on_line) {
    std::ifstream lines(file);
    if (!lines) throw std::runtime_error("cannot read " + file.string());
    int number = 0;
    for (std::string line, word; std::getline(lines, line);) {
        ++number;
        std::istringstream words(line);
        if (!(words >> word) || word[0] == '#') continue;
        try {
            on_line(word, words);
        } catch (const std::exception& error) {
            throw std::runtime_error(file.string() + ':' + std::to_string(number) + ": " +
                                     error.what());
        }
    }
}

/// Reads a `.sheet` file line by line, and the `.cast` files that it refers to.
class SheetReader {
  public:
    explicit SheetReader(const std::filesystem::path& file) : folder_(file.parent_path()) {
        sheet_.name = file.stem().string();
        for_each_line(file, [this](const std::string& word, std::istringstream& words) {
            read_sheet_line(word, words);
        });
    }

    Sheet finish() {
        for (const auto& [area, frame] : unplaced_tiles_)
            add_tile_drawing(find_free_tiles(area), area, frame);
        if (!has_fixed_height_) {
            for (const Pattern& pattern : sheet_.patterns) {
                const Box drawn_area = with_margin(pattern.box);
                sheet_.height = std::max(sheet_.height, drawn_area.y + drawn_area.height);
            }
        }
        return std::move(sheet_);
    }

  private:
    struct Frame {
        std::string drawing;
        CssVariables look;
    };
    /// The size of a drawing on a sheet of tiles, in tiles.
    struct TileArea {
        int columns = 1, rows = 1;
    };

    void read_sheet_line(const std::string& word, std::istringstream& words) {
        if (word == "size") {
            words >> sheet_.width >> sheet_.height;
            has_fixed_height_ = sheet_.height > 0;
            packer_ = BoxPacker(sheet_.width, sheet_.height);
        } else if (word == "pages") {
            words >> sheet_.page_height;
            packer_.set_page_height(sheet_.page_height);
        } else if (word == "density") {
            words >> sheet_.density;
        } else if (word == "from") {
            for (std::string name; words >> name;) add_source(folder_ / name);
        } else if (word == "with") {
            std::string name;
            words >> name;
            sheet_.sources.push_back(folder_ / name);
            for_each_line(folder_ / name,
                          [this](const std::string& first, std::istringstream& rest) {
                              read_sheet_line(first, rest);
                          });
        } else if (word == "table") {
            words >> sheet_.table >> sheet_.table_size;
        } else if (word == "anchor") {
            words >> anchor_x_ >> anchor_y_;
            sheet_.columns = 6;  // the anchors are part of the table
        } else if (word == "cell") {
            words >> cell_.width >> cell_.height;
        } else if (word == "tiles") {
            words >> tile_size_;
        } else if (word == "start") {
            int x = 0, y = 0;
            words >> x >> y;
            packer_.set_origin(x, y);
            if (tile_size_ > 0) first_free_tile_ = y / tile_size_ * (sheet_.width / tile_size_);
        } else if (word == "keep" && tile_size_ > 0) {
            int first = 0, count = 0;
            words >> first >> count;
            for (int tile = first; tile < first + count; ++tile) reserved_tiles_.insert(tile);
        } else if (word == "keep") {
            Box box;
            words >> box.x >> box.y >> box.width >> box.height;
            packer_.reserve(box);
        } else if (word == "group") {
            add_group(words);
        } else if (word == "thing") {
            add_scene_thing(words);
        } else if (word == "face") {
            read_face(words);
        } else if (tile_size_ > 0) {
            add_tiles(word, words);
        } else {
            add_patterns(word, words);
        }
    }

    void add_source(const std::filesystem::path& file) {
        sheet_.sources.push_back(file);
        if (file.extension() != ".cast") return;
        for_each_line(file, [this](const std::string& word, std::istringstream& words) {
            read_cast_line(word, words);
        });
    }

    /// Reads a line of a `.cast` file: `look NAME VALUES`, or `series NAME` followed by its frames,
    /// each starting with a dash.
    void read_cast_line(const std::string& word, std::istringstream& words) {
        if (word == "look") {
            std::string name;
            words >> name;
            sheet_.looks[name] = read_look(words);
        } else if (word == "series") {
            words >> series_name_;
        } else if (word == "-") {
            Frame frame;
            words >> frame.drawing;
            frame.look = read_look(words);
            series_[series_name_].push_back(std::move(frame));
        } else {
            throw std::runtime_error("a line can't begin with " + word +
                                     "; expected look, series or -");
        }
    }

    /// Reads `NAME=VALUE` pairs and names of looks from the cast. Later ones override earlier ones.
    CssVariables read_look(std::istringstream& words) {
        CssVariables all;
        for (std::string word; words >> word;) {
            const std::size_t equals = word.find('=');
            if (equals == word.npos) {
                const auto named_look = sheet_.looks.find(word);
                if (named_look == sheet_.looks.end())
                    throw std::runtime_error("there is no look " + word);
                for (const auto& [name, value] : named_look->second) all[name] = value;
                continue;
            }
            const std::string value = word.substr(equals + 1);
            all[word.substr(0, equals)] =
                value.starts_with('"') ? read_quoted(value, words) : value;
        }
        return all;
    }

    /// Returns the frames of a series, or `count` times the same drawing if it isn't a series.
    std::vector<Frame> frames_of(const std::string& drawing, int count) const {
        const auto series = series_.find(drawing);
        if (series != series_.end()) return series->second;
        return std::vector<Frame>(count, {drawing, {}});
    }

    /// Reads `NUMBER [WIDTHxHEIGHT] [@X,Y[+X,Y]] DRAWING VALUES`. A range such as `3-7` repeats the
    /// drawing. Each repetition is moved by `+X,Y`, and its number, from 0 on, is available in the
    /// drawing as the variable `--n`. A series uses as many numbers as it has frames. With
    /// `picture` instead of a number, the drawing isn't listed in the table. `file NAME` draws it
    /// into a separate image file.
    void add_patterns(const std::string& numbers, std::istringstream& words) {
        const bool has_own_file = numbers == "file",
                   is_unnumbered = has_own_file || numbers == "picture";
        const auto [first, last] =
            is_unnumbered ? std::pair(kUnnumbered, kUnnumbered) : read_range(numbers);
        Pattern pattern{.number = first, .anchor_x = anchor_x_, .anchor_y = anchor_y_};
        if (has_own_file) words >> pattern.file;
        const Placement placement = read_placement(words);
        const CssVariables values = read_look(words);
        pattern.box = placement.box;
        for (const Frame& frame : frames_of(placement.drawing, last - first + 1)) {
            pattern.drawing = frame.drawing;
            pattern.look = values;
            pattern.look.insert(frame.look.begin(), frame.look.end());
            pattern.look.emplace("n", std::to_string(pattern.number - first));
            if (placement.is_fixed) {
                packer_.reserve(pattern.box);
            } else if (!has_own_file) {
                packer_.place(pattern.box);
            }
            pattern.clip_area = with_margin(pattern.box);
            sheet_.patterns.push_back(pattern);
            ++pattern.number;
            pattern.box.x += placement.step_x;
            pattern.box.y += placement.step_y;
        }
        if (has_own_file && !face_template_.drawing.empty()) add_face(values);
    }

    struct Placement {
        Box box;
        bool is_fixed = false;       ///< else the packer finds a position
        int step_x = 0, step_y = 0;  ///< from one repetition to the next
        std::string drawing;
    };

    /// Reads `[WIDTHxHEIGHT] [@X,Y[+X,Y]] DRAWING`.
    Placement read_placement(std::istringstream& words) const {
        Placement placement{.box = cell_};
        Box& box = placement.box;
        while (words >> placement.drawing) {
            const std::string_view word = placement.drawing;
            if (read_pair(word, 'x', box.width, box.height)) continue;
            if (word[0] != '@') break;
            const std::size_t plus = std::min(word.find('+'), word.size());
            placement.is_fixed = read_pair(word.substr(1, plus - 1), ',', box.x, box.y);
            if (plus < word.size())
                read_pair(word.substr(plus + 1), ',', placement.step_x, placement.step_y);
        }
        return placement;
    }

    /// Reads `[WIDTHxHEIGHT] DRAWING` and returns the drawing. Leaves the size unchanged if there
    /// is none.
    static std::string read_drawing(std::istringstream& words, int& width, int& height) {
        std::string word;
        words >> word;
        if (read_pair(word, 'x', width, height)) words >> word;
        return word;
    }

    /// Reads `face FIRST [WIDTHxHEIGHT] DRAWING VALUES`. Each `file` line below it then also adds
    /// this face to the sheet, in the colours of the `file` line. The faces are numbered from FIRST
    /// on.
    void read_face(std::istringstream& words) {
        Pattern face{.box = cell_, .anchor_x = anchor_x_, .anchor_y = anchor_y_};
        words >> face.number;
        face.drawing = read_drawing(words, face.box.width, face.box.height);
        face.look = read_look(words);
        face_template_ = face;
    }

    /// Adds the face for a `file` line with these colours.
    void add_face(const CssVariables& colours) {
        Pattern face = face_template_;
        face.look.insert(colours.begin(), colours.end());
        packer_.place(face.box);
        face.clip_area = with_margin(face.box);
        sheet_.patterns.push_back(std::move(face));
        ++face_template_.number;
    }

    /// Reads `thing NAME NUMBER`, followed by the options of a pattern: a thing that scripts call
    /// by this name.
    void add_scene_thing(std::istringstream& words) {
        std::string name;
        int number = 0;
        if (!(words >> name >> number) || number < seirinki::kFirstSceneProp ||
            number > seirinki::kLastSceneProp)
            throw std::runtime_error("expected \"thing NAME NUMBER DRAWING\", with a number from " +
                                     std::to_string(seirinki::kFirstSceneProp) + " to " +
                                     std::to_string(seirinki::kLastSceneProp));
        if (!sheet_.scene_things.emplace(name, number).second)
            throw std::runtime_error("there is already a thing " + name);
        add_patterns(std::to_string(number + seirinki::kPropPatternOffset), words);
    }

    /// Reads `NUMBER [COLUMNSxROWS] DRAWING VALUES` on a sheet of tiles, which are numbered row by
    /// row. The drawing covers this many tiles, starting at NUMBER. With a dash instead of the
    /// number, it is placed where there is room. The frames of a series follow each other.
    void add_tiles(const std::string& place, std::istringstream& words) {
        TileArea area;
        const std::string drawing = read_drawing(words, area.columns, area.rows);
        const CssVariables values = read_look(words);
        if (place == "-") return unplaced_tiles_.push_back({area, {drawing, values}});
        int first_tile = std::stoi(place);
        for (Frame frame : frames_of(drawing, 1)) {
            frame.look.insert(values.begin(), values.end());
            add_tile_drawing(first_tile, area, frame);
            first_tile += area.columns;
        }
    }

    int tile_columns() const { return sheet_.width / tile_size_; }

    Box tile_box(int tile) const {
        return {tile % tile_columns() * tile_size_, tile / tile_columns() * tile_size_, tile_size_,
                tile_size_};
    }

    /// Returns the tiles of an area that starts at `first`, row by row.
    auto tiles_of(int first, const TileArea& area) const {
        const auto tile_at = [=, sheet_columns = tile_columns()](int i) {
            return first + i / area.columns * sheet_columns + i % area.columns;
        };
        return std::views::iota(0, area.columns * area.rows) | std::views::transform(tile_at);
    }

    void reserve_tile(int tile) {
        if (!reserved_tiles_.insert(tile).second)
            throw std::runtime_error("tile " + std::to_string(tile) +
                                     " is already used by another drawing");
    }

    /// Returns the first tile at which there is room for a drawing of this size.
    int find_free_tiles(const TileArea& area) const {
        if (area.columns > tile_columns())
            throw std::runtime_error("a drawing is wider than the sheet");
        const auto has_room = [&](int first) {
            if (first % tile_columns() + area.columns > tile_columns()) return false;
            return std::ranges::none_of(tiles_of(first, area),
                                        [&](int tile) { return reserved_tiles_.contains(tile); });
        };
        int first = first_free_tile_;
        while (!has_room(first)) ++first;
        return first;
    }

    /// Reads `group NAME PIECE X Y ...`: tiles that are placed together, with their offsets from
    /// the corner.
    void add_group(std::istringstream& words) {
        std::string name;
        words >> name;
        std::vector<Sheet::Piece>& pieces = sheet_.groups[name];
        if (!pieces.empty()) throw std::runtime_error("there is already a group " + name);
        for (Sheet::Piece piece; words >> piece.tile >> piece.x >> piece.y;) {
            pieces.push_back(piece);
        }
        if (pieces.empty())
            throw std::runtime_error("the group " + name +
                                     " has no pieces; expected \"group NAME PIECE X Y …\"");
    }

    /// Adds a drawing that covers several tiles, starting at `first`.
    void add_tile_drawing(int first, const TileArea& area, const Frame& frame) {
        Pattern pattern{
            .number = first, .box = tile_box(first), .drawing = frame.drawing, .look = frame.look};
        pattern.box.width *= area.columns;
        pattern.box.height *= area.rows;
        if (frame.look.contains("frames")) return add_animated_tiles(pattern, area);
        pattern.clip_area = pattern.box;
        for (const int tile : tiles_of(first, area)) reserve_tile(tile);
        sheet_.patterns.push_back(pattern);
    }

    /// Adds the tiles of a drawing with `frames=N`. The N frames of each tile are next to each
    /// other in the same row of the sheet. The drawing gets the number of the frame, from 0 on, as
    /// the variable `--n`.
    void add_animated_tiles(Pattern pattern, const TileArea& area) {
        const int frames = std::stoi(pattern.look["frames"]);
        int tile = pattern.number;
        for (int row = 0; row < area.rows; ++row) {
            for (int column = 0; column < area.columns; ++column) {
                const int room_in_row = tile_columns() - tile % tile_columns();
                if (room_in_row < frames) tile += room_in_row;  // continue in the next row
                for (int frame = 0; frame < frames; ++frame, ++tile) {
                    reserve_tile(tile);
                    pattern.number = tile;
                    pattern.clip_area = tile_box(tile);
                    // Move the drawing so that this part of it is on the tile.
                    pattern.box.x = pattern.clip_area.x - column * tile_size_;
                    pattern.box.y = pattern.clip_area.y - row * tile_size_;
                    pattern.look["n"] = std::to_string(frame);
                    sheet_.patterns.push_back(pattern);
                }
            }
        }
    }

    Sheet sheet_;
    std::filesystem::path folder_;
    BoxPacker packer_{0, 0};
    bool has_fixed_height_ = false;
    Box cell_;           // the size of patterns without a size of their own
    int tile_size_ = 0;  // on sheets that are cut into tiles, else 0
    std::set<int> reserved_tiles_;
    int first_free_tile_ = 0;  // the first tile for drawings without a number
    std::vector<std::pair<TileArea, Frame>> unplaced_tiles_;  // without a number, placed last
    int anchor_x_ = 0, anchor_y_ = 0;
    std::map<std::string, std::vector<Frame>> series_;
    std::string series_name_;  // of the series that is being read
    Pattern face_template_;    // the face that each of the following files adds
};

}  // namespace

Sheet read_sheet(const std::filesystem::path& file) { return SheetReader(file).finish(); }

namespace {

/// Returns the page on which a pattern is drawn, from 0 on.
int page_of(const Sheet& sheet, const Pattern& pattern) {
    return sheet.page_height > 0 && pattern.file.empty() ? pattern.box.y / sheet.page_height : 0;
}

/// Returns the name of a pattern's file: the sheet's name for the first page, then NAME-1 and so
/// on.
std::string file_of(const Sheet& sheet, const Pattern& pattern) {
    if (!pattern.file.empty()) return pattern.file;
    const int page = page_of(sheet, pattern);
    return page == 0 ? sheet.name : sheet.name + '-' + std::to_string(page);
}

/// Returns the part of the sheet that the file of a pattern shows.
Box file_area(const Sheet& sheet, const Pattern& pattern) {
    if (!pattern.file.empty()) return {0, 0, pattern.box.width, pattern.box.height};
    return {0, page_of(sheet, pattern) * sheet.page_height, sheet.width, sheet.file_height()};
}

}  // namespace

std::vector<std::string> files_of(const Sheet& sheet) {
    std::set<std::string> files;
    for (const Pattern& pattern : sheet.patterns) files.insert(file_of(sheet, pattern));
    return {files.begin(), files.end()};
}

Drawings drawings_of(const Sheet& sheet) {
    Drawings drawings;
    for (const std::filesystem::path& file : sheet.sources) {
        if (file.extension() == ".svg") drawings.read(file);
    }
    for (const auto& [name, look] : sheet.looks) drawings.name_look(name, look);
    return drawings;
}

std::string draw_file(const Sheet& sheet, const Drawings& drawings, const std::string& file) {
    Box area;
    std::string body;
    for (const Pattern& pattern : sheet.patterns) {
        if (file_of(sheet, pattern) != file) continue;
        area = file_area(sheet, pattern);  // the same for all patterns of a file
        try {
            body += drawings.to_svg(pattern.drawing, pattern.look, pattern.box, pattern.clip_area);
        } catch (const std::exception& error) {
            throw std::runtime_error(pattern.drawing + " as pattern " +
                                     std::to_string(pattern.number) + ": " + error.what());
        }
    }
    return render_png("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 " +
                          std::to_string(area.y) + ' ' + std::to_string(area.width) + ' ' +
                          std::to_string(area.height) + "\"><defs>" +
                          drawings.shared_definitions() + "</defs>" + body + "</svg>",
                      area.width * sheet.density, area.height * sheet.density, sheet.density > 1);
}

namespace {

/// Returns the sizes of the image files that are created from a sheet, for the game.
std::string sizes_of(const Sheet& sheet) {
    std::ostringstream text;
    if (sheet.width > 0) {
        const int height = sheet.file_height();
        for (int page = 0; page * height < sheet.height; ++page) {
            text << "sheet " << sheet.name << (page > 0 ? '-' + std::to_string(page) : "") << ' '
                 << sheet.width << ' ' << height << '\n';
        }
    }
    for (const Pattern& pattern : sheet.patterns) {
        if (pattern.file.empty() || pattern.file.find('/') != pattern.file.npos) continue;
        text << "sheet " << pattern.file << ' ' << pattern.box.width << ' ' << pattern.box.height
             << '\n';
    }
    return text.str();
}

struct PatternTable {
    int columns;
    std::vector<std::vector<int>> rows;
};

/// Adds a sheet's patterns to the table that it uses.
void add_to_table(const Sheet& sheet, PatternTable& table) {
    table.columns = sheet.columns;
    table.rows.resize(std::max<std::size_t>(table.rows.size(), sheet.table_size));
    for (const Pattern& pattern : sheet.patterns) {
        if (pattern.number == kUnnumbered) continue;
        const std::string location = sheet.name + ": pattern " + std::to_string(pattern.number);
        if (std::ssize(table.rows) <= pattern.number) {
            if (sheet.table_size > 0)
                throw std::runtime_error(location + " is beyond the end of the table " +
                                         sheet.table);
            table.rows.resize(pattern.number + 1);
        }
        const Box& box = pattern.box;
        std::vector<int> row{box.x,           box.y, box.width, box.height, pattern.anchor_x,
                             pattern.anchor_y};
        row.resize(sheet.columns);
        std::vector<int>& existing = table.rows[pattern.number];
        if (!existing.empty() && existing != row)
            throw std::runtime_error(location + " of " + sheet.table +
                                     " is already defined with another position or size");
        existing = row;
    }
}

}  // namespace

std::string tables_of(const std::vector<Sheet>& sheets) {
    std::map<std::string, PatternTable> tables;
    std::ostringstream text;
    for (const Sheet& sheet : sheets) {
        text << sizes_of(sheet);
        if (!sheet.table.empty()) add_to_table(sheet, tables[sheet.table]);
    }
    for (auto& [name, table] : tables) {
        text << "table " << name << ' ' << table.rows.size() << ' ' << table.columns << '\n';
        for (std::vector<int>& row : table.rows) {
            if (row.empty()) row = {0, 0, 1, 1};  // an unused pattern shows nothing
            row.resize(table.columns);
            for (int i = 0; i < table.columns; ++i)
                text << row[i] << (i + 1 < table.columns ? ' ' : '\n');
        }
    }
    return text.str();
}

std::string sequence_table(const std::filesystem::path& file) {
    int columns = 0, size = 0;
    std::map<int, std::string> rows;
    for_each_line(file, [&](const std::string& word, std::istringstream& words) {
        if (word == "columns") {
            words >> columns;
            return;
        }
        if (word == "size") {
            words >> size;
            return;
        }
        // `ROWS FIRST STEP OFFSET …`: the first row begins at the pattern FIRST, and each following
        // row STEP patterns later.
        const auto [first_row, last_row] = read_range(word);
        int first_pattern = 0, step = 0;
        words >> first_pattern >> step;
        std::vector<int> offsets(columns);
        for (int& offset : offsets) words >> offset;
        if (!words)
            throw std::runtime_error("a row needs " + std::to_string(columns + 2) +
                                     " numbers after the first");
        for (int row = first_row; row <= last_row; ++row, first_pattern += step) {
            for (const int offset : offsets)
                rows[row] += std::to_string(first_pattern + offset) + ' ';
        }
    });
    std::string unused_row;
    for (int i = 0; i < columns; ++i) unused_row += "-1 ";
    std::string text = "table " + file.stem().string() + ' ' + std::to_string(size) + ' ' +
                       std::to_string(columns) + '\n';
    for (int row = 0; row < size; ++row)
        text += (rows.contains(row) ? rows[row] : unused_row) + '\n';
    return text;
}

}  // namespace bake
