#include "bake/map_text.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"

namespace bake {
namespace {

class Reader {
  public:
    explicit Reader(const fs::path& file) : file_(file) {}

    MapText read() {
        std::istringstream text(read_file(file_));
        for (std::string line; std::getline(text, line);) {
            ++line_;
            if (drawing_ && !line.empty()) {
                draw(line);
            } else if (drawing_ || (!line.empty() && line[0] != '#')) {
                drawing_ = false;
                if (!line.empty()) understand(line);
            }
        }
        if (map_.rows.empty()) fail("the map has no size");
        return map_;
    }

  private:
    [[noreturn]] void fail(const std::string& why) const {
        throw std::runtime_error(file_.string() + ":" + std::to_string(line_) + ": " + why);
    }

    void understand(const std::string& line) {
        words_ = std::istringstream(line);
        const auto what = word("a word");
        if (what == "size") {
            const int width = number("a width"), height = number("a height");
            if (width < 1 || height < 1 || width > 300 || height > 300) fail("1 to 300 cells");
            map_.rows.assign(height, std::string(width, letter()));
        } else if (what == "mini-map") {
            map_.mini_map = word("a picture");
        } else if (what == "letter") {
            const char c = letter();
            auto& ground = map_.letters[c];
            ground.tile = word("a tile");
            words_ >> ground.middle;
        } else if (what == "area") {
            area_ = {};
            area_ = box();
            map_.areas.push_back(area_);
        } else if (what == "at") {
            area_ = {number("x"), number("y"), 0, 0};
        } else if (what == "ground") {
            drawing_ = true;
            row_ = area_.y;
        } else if (what == "door") {
            Door door;
            door.name = word("a name");
            door.place = {area_.x + number("x"), area_.y + number("y"), 1, 1};
            door.facing = facing();
            map_.doors.push_back(door);
        } else if (what == "exit") {
            map_.exits.push_back(box());
        } else if (what == "road") {
            road();
        } else if (what == "level") {
            map_.levels.push_back(marked());
        } else if (what == "monsters") {
            map_.monsters.push_back(marked());
        } else if (what == "icon") {
            map_.icons.push_back(marked());
        } else {
            const double x = fraction("x"), y = fraction("y");
            map_.things.push_back({what, static_cast<int>(std::lround(x * 2)) + 2 * area_.x,
                                   static_cast<int>(std::lround(y * 2)) + 2 * area_.y});
        }
        if (std::string more; words_ >> more) fail("what is " + more + "?");
    }

    /// `road X Y X Y ...` goes straight from corner to corner.
    void road() {
        int x = area_.x + number("x"), y = area_.y + number("y");
        map_.roads.emplace(x, y);
        while (words_ >> std::ws && !words_.eof()) {
            const int to_x = area_.x + number("x"), to_y = area_.y + number("y");
            if (x != to_x && y != to_y) fail("a road turns at its corners only");
            while (x != to_x || y != to_y) {
                x += (to_x > x) - (to_x < x);
                y += (to_y > y) - (to_y < y);
                map_.roads.emplace(x, y);
            }
        }
    }

    /// One row of ground. A blank leaves what is there.
    void draw(const std::string& line) {
        if (row_ >= static_cast<int>(map_.rows.size())) fail("the ground is higher than the map");
        std::string& row = map_.rows[row_++];
        if (area_.x + line.size() > row.size()) fail("the ground is wider than the map");
        for (std::size_t x = 0; x < line.size(); ++x) {
            if (line[x] != ' ') row[area_.x + x] = line[x];
        }
    }

    std::string word(const std::string& wanted) {
        std::string word;
        if (!(words_ >> word)) fail("here stands " + wanted);
        return word;
    }
    char letter() {
        const std::string text = word("a letter");
        if (text.size() != 1) fail("a letter is one sign, not " + text);
        return text[0];
    }
    int number(const std::string& wanted) {
        int number = 0;
        if (!(words_ >> number)) fail("here stands " + wanted + ", a whole number");
        return number;
    }
    double fraction(const std::string& wanted) {
        double number = 0;
        if (!(words_ >> number)) fail("here stands " + wanted + ", in cells");
        return number;
    }
    int facing() {
        static constexpr std::array<std::string_view, 4> kWays{"right", "up", "left", "down"};
        const auto way = std::ranges::find(kWays, word("right, up, left or down"));
        if (way == kWays.end()) fail("one goes right, up, left or down");
        return static_cast<int>(way - kWays.begin());
    }
    /// `X Y WIDTH HEIGHT` from the corner of the area, somewhere on the map.
    Box box() {
        Box box{number("x"), number("y"), number("a width"), number("a height")};
        box.x += area_.x;
        box.y += area_.y;
        const bool inside = box.x >= 0 && box.y >= 0 && box.width > 0 && box.height > 0 &&
                            !map_.rows.empty() && box.x + box.width <= map_.width() &&
                            box.y + box.height <= map_.height();
        if (!inside) fail("that isn't on the map");
        return box;
    }
    Marked marked() {
        const int value = number("a number");
        return {value, box()};
    }

    fs::path file_;
    int line_ = 0;
    std::istringstream words_;
    MapText map_;
    Box area_;
    bool drawing_ = false;
    int row_ = 0;
};

}  // namespace

MapText read_map(const fs::path& file) { return Reader(file).read(); }

}  // namespace bake
