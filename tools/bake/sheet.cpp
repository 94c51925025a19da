#include "bake/sheet.h"

#include <algorithm>
#include <charconv>
#include <fstream>
#include <iomanip>
#include <sstream>
#include <stdexcept>

namespace bake {
namespace {

constexpr int kGap = 2;  // between patterns: each may draw one pixel beyond its box

bool touch(const Box& a, const Box& b) {
    return a.x < b.x + b.width + kGap && b.x < a.x + a.width + kGap &&
           a.y < b.y + b.height + kGap && b.y < a.y + a.height + kGap;
}

/// Places boxes on a sheet: each as high, then as far left, as it fits beside those before it.
class Places {
  public:
    Places(int width, int height) : width_(width), height_(height) { corners_.emplace_back(1, 1); }

    void take(const Box& box) { taken_.push_back(box); }

    void place(Box& box) {
        Box best;
        for (const auto& [x, y] : corners_) {
            const Box here{x, y, box.width, box.height};
            const bool better = best.width == 0 || y < best.y || (y == best.y && x < best.x);
            if (better && fits(here)) best = here;
        }
        if (best.width == 0) throw std::runtime_error("the sheet is full");
        box = best;
        take(box);
        corners_.emplace_back(box.x + box.width + kGap, box.y);
        corners_.emplace_back(box.x, box.y + box.height + kGap);
        corners_.emplace_back(1, box.y + box.height + kGap);
        std::erase_if(corners_, [&](const auto& corner) {
            return touch(box, {corner.first, corner.second, 1, 1});
        });
    }

  private:
    bool fits(const Box& box) const {
        return box.x + box.width < width_ && (height_ == 0 || box.y + box.height < height_) &&
               std::ranges::none_of(taken_, [&](const Box& other) { return touch(box, other); });
    }

    int width_, height_;  // height 0: as much as needed
    std::vector<Box> taken_;
    std::vector<std::pair<int, int>> corners_;
};

/// Two numbers with a mark between them, such as `30x20`; false when the word is something else.
bool pair_of(const std::string& word, char mark, int& first, int& second) {
    const std::size_t middle = word.find(mark);
    if (middle == word.npos) return false;
    const char* begin = word.data();
    const char* end = begin + word.size();
    const auto a = std::from_chars(begin, begin + middle, first);
    const auto b = std::from_chars(begin + middle + 1, end, second);
    return a.ec == std::errc{} && a.ptr == begin + middle && b.ec == std::errc{} && b.ptr == end;
}

/// `NUMBER [WIDTHxHEIGHT] [@X,Y] DRAWING [NAME=VALUE …]`; `3-7` repeats with --n from 0 on.
void read_patterns(std::istringstream& words, const std::string& numbers, Box box, Sheet& sheet,
                   Places& places) {
    int first = 0, last = 0;
    if (!pair_of(numbers, '-', first, last)) first = last = std::stoi(numbers);
    std::string word;
    bool fixed = false;
    while (words >> word) {
        if (pair_of(word, 'x', box.width, box.height)) continue;
        if (word[0] != '@') break;
        fixed = pair_of(word.substr(1), ',', box.x, box.y);
    }
    Pattern pattern{first, box, word, {}};
    for (std::string name; std::getline(words >> std::ws, name, '=');) {
        words >> std::quoted(pattern.look[name]);
    }
    for (; pattern.number <= last; ++pattern.number) {
        pattern.look["n"] = std::to_string(pattern.number - first);
        if (!fixed) places.place(pattern.box);
        sheet.patterns.push_back(pattern);
        if (fixed) places.take(pattern.box);
        if (fixed) pattern.box.x += box.width + kGap;
    }
}

}  // namespace

Sheet read_sheet(const std::filesystem::path& file) {
    Sheet sheet;
    sheet.name = file.stem().string();
    std::ifstream lines(file);
    Places places(0, 0);
    Box cell;
    int line_number = 0;
    try {
        for (std::string line; ++line_number, std::getline(lines, line);) {
            std::istringstream words(line);
            std::string word;
            if (!(words >> word) || word[0] == '#') continue;
            if (word == "size") {
                words >> sheet.width >> sheet.height;
                places = Places(sheet.width, sheet.height);
            } else if (word == "density") {
                words >> sheet.density;
            } else if (word == "from") {
                while (words >> word) sheet.drawings.push_back(file.parent_path() / word);
            } else if (word == "table") {
                words >> sheet.table >> sheet.table_size;
            } else if (word == "cell") {
                words >> cell.width >> cell.height;
            } else if (word == "keep") {  // an area that stays empty
                Box box;
                words >> box.x >> box.y >> box.width >> box.height;
                places.take(box);
            } else {
                read_patterns(words, word, cell, sheet, places);
            }
        }
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ':' + std::to_string(line_number) + ": " +
                                 error.what());
    }
    if (sheet.height > 0) return sheet;
    for (const Pattern& pattern : sheet.patterns) {
        sheet.height = std::max(sheet.height, pattern.box.y + pattern.box.height + 1);
    }
    return sheet;
}

std::string draw_sheet(const Sheet& sheet) {
    Drawings drawings;
    for (const std::filesystem::path& file : sheet.drawings) drawings.read(file);
    const std::string size = std::to_string(sheet.width) + ' ' + std::to_string(sheet.height);
    std::string body;
    for (const Pattern& pattern : sheet.patterns) {
        try {
            body += drawings.put(pattern.drawing, pattern.look, pattern.box);
        } catch (const std::exception& error) {
            throw std::runtime_error("pattern " + std::to_string(pattern.number) + ": " +
                                     error.what());
        }
    }
    return render_png("<svg xmlns=\"http://www.w3.org/2000/svg\" viewBox=\"0 0 " + size +
                          "\"><defs>" + drawings.shared() + "</defs>" + body + "</svg>",
                      sheet.width * sheet.density, sheet.height * sheet.density);
}

std::string table_of(const Sheet& sheet) {
    std::ostringstream text;
    text << "sheet " << sheet.name << ' ' << sheet.width << ' ' << sheet.height << '\n';
    if (sheet.table.empty()) return text.str();
    std::vector<Box> boxes(sheet.table_size, Box{0, 0, 1, 1});  // unused patterns show nothing
    for (const Pattern& pattern : sheet.patterns) boxes.at(pattern.number) = pattern.box;
    text << "table " << sheet.table << ' ' << sheet.table_size << " 4\n";
    for (const Box& box : boxes) {
        text << box.x << ' ' << box.y << ' ' << box.width << ' ' << box.height << '\n';
    }
    return text.str();
}

}  // namespace bake
