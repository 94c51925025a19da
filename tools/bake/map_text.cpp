#include "bake/map_text.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <sstream>
#include <tuple>

#include "bake/baker.h"
#include "bake/map_canvas.h"

namespace bake {
namespace {

struct Source {
    std::string text;
    int number;
};
using Sources = std::vector<Source>;

Sources lines_of(const fs::path& file) {
    Sources lines;
    std::istringstream text(read_file(file));
    for (std::string line; std::getline(text, line);) {
        lines.push_back({line, static_cast<int>(lines.size()) + 1});
    }
    return lines;
}

std::string first_word(const std::string& text) {
    std::string word;
    std::istringstream(text) >> word;
    return word;
}

/// Returns the script of the map that these lines describe.
fs::path script_beside(const fs::path& map, const Sources& lines) {
    for (const Source& line : lines) {
        std::string word;
        int number = 0;
        if (std::istringstream(line.text) >> word >> number && word == "map")
            return script_of(map.parent_path().parent_path(), number);
    }
    return {};
}

/// Returns all places where people stand at some time, in half cells. People whose position is
/// relative to a room are left out, because nothing is scattered there.
std::vector<Box> people_of(const fs::path& script) {
    std::vector<Box> people;
    if (script.empty()) return people;
    for (const Source& line : lines_of(script)) {
        if (first_word(line.text) != "person") continue;
        for (std::size_t at = 0; (at = line.text.find(" at ", at)) != std::string::npos; ++at) {
            double x = 0, y = 0;
            if (!(std::istringstream(line.text.substr(at + 4)) >> x >> y)) continue;
            people.push_back({static_cast<int>(2 * x), static_cast<int>(2 * y) - 1, 2, 3});
        }
    }
    return people;
}

/// Returns the file with a map's shared definitions: "with town" refers to "town.words" in the same
/// folder.
fs::path shared_file(const fs::path& map, const std::string& line) {
    std::istringstream words(line);
    std::string with, name;
    words >> with >> name;
    return map.parent_path() / (name + ".words");
}

class Reader {
  public:
    Reader(const fs::path& file, const Tiles& ground, const Tiles& things)
        : file_(file), canvas_(ground, things) {
        for (const auto& list : {ground_words(), growing_words(), place_words(), thing_words()}) {
            for (const NamedWord& word : list) words_.emplace(word.name, word.read);
        }
    }

    MapText read() {
        const Sources lines = lines_of(file_);
        canvas_.people = people_of(script_beside(file_, lines));
        run(lines);
        for (const auto& later : canvas_.later) later();
        finish();
        lead_ways_to_doors();
        end_rugs_at_sills();
        put_up_walls(canvas_);
        keep_shade_clear();
        lay_out_wares();
        turn_chairs();
        hang_lamps();
        join_fences();
        end_tracks();
        return std::move(canvas_.map);
    }

  private:
    void complain(int line, const std::string& what) {
        canvas_.map.troubles.push_back({line, what, {}});
    }

    /// Extends paths that end in front of a house up to its doorstep.
    void lead_ways_to_doors() {
        constexpr int kUp = 1;
        for (const Door& door : canvas_.map.doors) {
            if (door.facing == kUp) lead_way_to(door.place.x, door.place.y);
        }
        // Houses that can't be entered have painted doors.
        for (const Thing& house : canvas_.map.things) {
            if (!house.name.ends_with("-row") && house.name.find("house") == house.name.npos)
                continue;
            const Tile& tile = canvas_.things.at(house.name);
            const int left = house.x + (tile.width - 2) / 2, top = house.y + tile.height - 2;
            if (left % 2 == 0 && top % 2 == 0) lead_way_to(left / 2, top / 2);
        }
    }

    void lead_way_to(int x, int y) {
        const Tile *here = canvas_.ground_at(x, y), *way = canvas_.ground_at(x, y + 1);
        if (!here || !way) return;
        if (way->patch && way->land == kOpen && !way->raised() && here->land == kOpen &&
            here->ground == way->under)
            canvas_.put(canvas_.at(x, y + 1), x, y);
    }

    /// If a rug reaches down to a doorway, shows the floor beside the rug in the doorway, instead
    /// of a mat.
    void end_rugs_at_sills() {
        MapText& map = canvas_.map;
        const auto shows = [&](int x, int y, std::string_view what) {
            return canvas_.inside(x, y) && map.letters.at(map.rows[y][x]).tile.ends_with(what);
        };
        for (int y = 1; y < map.height(); ++y) {
            for (int x = 0; x < map.width(); ++x) {
                if (!shows(x, y, "doormat") || !shows(x, y - 1, "carpet")) continue;
                int beside = x;
                while (shows(beside, y - 1, "carpet")) ++beside;
                if (canvas_.inside(beside, y - 1) && !map.empty(beside, y - 1))
                    canvas_.put(canvas_.at(beside, y - 1), x, y);
            }
        }
    }

    /// Keeps a dirt path away from the foot of a wall, where the wall's shadow is, unless the path
    /// has tiles for that.
    void keep_shade_clear() {
        MapText& map = canvas_.map;
        const auto way = canvas_.ground.find("trodden");
        if (way == canvas_.ground.end() || canvas_.ground.contains("trodden-below-wall")) return;
        const auto floor = std::ranges::find_if(map.letters, [&](const auto& letter) {
            return letter.second.tile == way->second.under;
        });
        if (floor == map.letters.end()) return;
        for (int y = 1; y < map.height(); ++y) {
            for (int x = 0; x < map.width(); ++x) {
                if (map.letters.at(map.rows[y][x]).tile != "trodden") continue;
                const Tile* above = canvas_.ground_at(x, y - 1);
                if (above && above->is_face()) map.rows[y][x] = floor->first;
            }
        }
    }

    /// Puts the goods of the shop, such as weapons or cakes, on the side part of its counter.
    void lay_out_wares() {
        constexpr std::pair<std::string_view, const char*> kWares[]{
            {"-weapons", "-arms"}, {"cake-case", "-cakes"}, {"inn-counter", "-inn"}};
        constexpr int kAside = 10, kBehind = 6;
        const std::vector<Thing> all = canvas_.map.things;
        for (Thing& side : canvas_.map.things) {
            if (side.name != "counter-side") continue;
            for (const auto& [shop, wares] : kWares) {
                const bool here = std::ranges::any_of(all, [&](const Thing& thing) {
                    return thing.name.ends_with(shop) && std::abs(thing.x - side.x) <= kAside &&
                           std::abs(thing.y - side.y) <= kBehind;
                });
                if (!here || !canvas_.things.contains(side.name + wares)) continue;
                side.name += wares;
                break;
            }
        }
    }

    /// Turns chairs below and beside a table towards it.
    void turn_chairs() {
        if (!canvas_.things.contains("chair-from-behind")) return;
        const std::vector<Thing>& all = canvas_.map.things;
        for (Thing& chair : canvas_.map.things) {
            if (chair.name != "chair") continue;
            for (const Thing& table : all) {
                if (table.name != "desk" && !table.name.ends_with("table")) continue;
                const std::string turned = turned_to(table, chair);
                if (turned.empty()) continue;
                chair.name = turned;
                break;
            }
        }
    }

    /// Returns the chair's image for its position at this table, or an empty string if it is
    /// elsewhere or behind the table.
    std::string turned_to(const Thing& table, const Thing& chair) const {
        constexpr int kChair = 2;
        const Tile& tile = canvas_.things.at(table.name);
        const auto near = [](int apart) { return apart >= -1 && apart <= 1; };
        const int right = table.x + tile.width, foot = table.y + tile.height;
        if (near(chair.y - foot) && chair.x + 1 >= table.x && chair.x < right)
            return "chair-from-behind";
        if (chair.y + kChair <= table.y + 1 || chair.y >= foot) return "";
        if (near(chair.x + kChair - table.x)) return "chair-from-left";
        if (near(chair.x - right)) return "chair-from-right";
        return "";
    }

    /// Hangs a lamp on the wall if its foot would be inside the wall.
    void hang_lamps() {
        for (Thing& lamp : canvas_.map.things) {
            if (lamp.name != "hook-lamp" && lamp.name != "sea-lamp") continue;
            const std::string hung = lamp.name == "sea-lamp" ? "sea-wall-lamp" : "wall-lamp";
            if (!canvas_.things.contains(hung)) continue;
            const Tile* foot = canvas_.ground_at((lamp.x + 1) / 2, (lamp.y + 2) / 2);
            if (foot && foot->land == kWall) lamp.name = hung;
        }
    }

    /// Fades out the track of a sledge where neither the sledge nor more track follows.
    void end_tracks() {
        if (!canvas_.things.contains("sledge-track-alone")) return;
        const std::vector<Thing> all = canvas_.map.things;
        for (Thing& track : canvas_.map.things) {
            if (track.name != "sledge-track") continue;
            const int end = track.x + canvas_.things.at(track.name).width;
            bool before = track.x <= 0, after = end >= 2 * canvas_.map.width();
            for (const Thing& other : all) {
                if (!other.name.starts_with("sledge") || std::abs(other.y - track.y) > 2) continue;
                const int other_end = other.x + canvas_.things.at(other.name).width;
                before |= other.x < track.x && other_end >= track.x;
                after |= other_end > end && other.x <= end;
            }
            if (!before) track.name += after ? "-begins" : "-alone";
            if (before && !after) track.name += "-ends";
        }
    }

    /// Adds posts at the ends of fences. Where two fences meet, their rails are connected.
    void join_fences() {
        if (!canvas_.things.contains("fence-link-up")) return;
        std::vector<Thing>& all = canvas_.map.things;
        std::set<std::tuple<std::string, int, int>> fences;
        for (const Thing& thing : all) {
            if (thing.name == "fence" || thing.name == "fence-down")
                fences.emplace(thing.name, thing.x, thing.y);
        }
        const auto any = [&](const char* name, std::initializer_list<std::pair<int, int>> places) {
            return std::ranges::any_of(places, [&](const auto& place) {
                return fences.contains({name, place.first, place.second});
            });
        };
        std::vector<Thing> links;  // drawn before the fences, so that the fences cover them
        const auto joined = [&](const char* link, int x, int y) {
            links.push_back({link, x, y, 0});
            return true;
        };
        for (Thing& fence : all) {
            if (!fences.contains({fence.name, fence.x, fence.y})) continue;
            const int x = fence.x, y = fence.y;
            bool before = false, after = false;
            if (fence.name == "fence") {
                before = any("fence-down", {{x - 1, y}, {x - 1, y - 1}})
                             ? joined("fence-link-right", x - 1, y)
                             : any("fence", {{x - 1, y}, {x - 2, y}});
                after = any("fence-down", {{x + 2, y}, {x + 2, y - 1}})
                            ? joined("fence-link-left", x + 2, y)
                            : any("fence", {{x + 1, y}, {x + 2, y}});
            } else {
                before = any("fence", {{x, y - 2}, {x - 1, y - 2}})
                             ? joined("fence-link-down", x, y - 2)
                             : any("fence-down", {{x, y - 1}, {x, y - 2}});
                after = any("fence", {{x, y + 2}, {x - 1, y + 2}})
                            ? joined("fence-link-up", x, y + 2)
                            : any("fence-down", {{x, y + 1}, {x, y + 2}});
            }
            if (!before) fence.name += after ? "-begins" : "-alone";
            if (before && !after) fence.name += "-ends";
        }
        all.insert(all.begin(), links.begin(), links.end());
    }

    /// Adds missing data, so that callers get a complete map in spite of any errors.
    void finish() {
        MapText& map = canvas_.map;
        if (map.rows.empty()) {
            complain(0,
                     "the map has no size; add a line such as \"size 44 30 .\" at its beginning");
            map.rows.assign(1, ".");
        }
        if (map.areas.empty()) map.areas.push_back({0, 0, map.width(), map.height()});
        for (const std::string& row : map.rows) {
            for (const char letter : row) {
                if (map.letters.contains(letter)) continue;
                const std::string name(1, letter);
                complain(0,
                         "the letter " + name + " has no tile; add \"letter " + name + " TILE\"");
                map.letters[letter] = {canvas_.ground.begin()->first, ""};
            }
        }
    }

    void run(const Sources& lines) {
        for (std::size_t i = 0; i < lines.size();) {
            const Source& line = lines[i++];
            const std::string word = first_word(line.text);
            if (word.empty() || word[0] == '#') continue;
            try {
                if (word == "ground") {
                    const std::size_t first = i;
                    while (i < lines.size() && !lines[i].text.empty()) ++i;
                    draw({lines.begin() + first, lines.begin() + i});
                } else if (word == "block") {
                    const std::size_t first = i;
                    while (i < lines.size() && lines[i].text.starts_with("  ")) ++i;
                    define(line, {lines.begin() + first, lines.begin() + i});
                } else if (word == "map" || word == "warp") {
                    // Descriptions of the map as a whole become tables of the game, see
                    // tables/maps.cpp.
                    note_arrival(line);
                    while (i < lines.size() && lines[i].text.starts_with("  "))
                        note_arrival(lines[i++]);
                } else if (word == "with") {
                    run(lines_of(shared_file(file_, line.text)));
                } else {
                    understand(word, line);
                }
            } catch (const std::runtime_error& error) {
                complain(line.number, error.what());
            }
        }
    }

    /// Stores the place where a warp arrives: "warp 45 · inside 1 10".
    void note_arrival(const Source& line) {
        constexpr std::string_view kInside = " inside ";
        const std::size_t inside = line.text.find(kInside);
        Box cell{0, 0, 1, 1};
        if (inside != std::string::npos &&
            std::istringstream(line.text.substr(inside + kInside.size())) >> cell.x >> cell.y)
            canvas_.map.arrivals.push_back({0, cell, line.number});
    }

    void understand(const std::string& word, const Source& source) {
        Line line(source.text, source.number);
        line.word("a word");
        if (const auto known = words_.find(word); known != words_.end()) {
            known->second(canvas_, line);
        } else if (const auto block = blocks_.find(word); block != blocks_.end()) {
            place_block(block->second, line);
        } else if (canvas_.things.contains(word) || line.number_ahead()) {
            read_thing(canvas_, word, line);
        } else {
            std::vector<std::string_view> names;
            for (const auto& [name, read] : words_) names.push_back(name);
            for (const auto& [name, lines] : blocks_) names.push_back(name);
            throw LineError("unknown word " + word + nearest_names(word, names));
        }
        line.expect_end();
    }

    /// Draws rows of ground. A space leaves the cell unchanged.
    void draw(const Sources& rows) {
        const int left = canvas_.corner_x / 2;
        int y = canvas_.corner_y / 2;
        for (const Source& row : rows) {
            for (std::size_t i = 0; i < row.text.size(); ++i) {
                const int x = left + static_cast<int>(i);
                if (row.text[i] == ' ') continue;
                if (!canvas_.inside(x, y)) {
                    complain(row.number, "this row reaches beyond the edge of the map");
                    break;
                }
                try {
                    canvas_.check_letter(row.text[i]);
                } catch (const LineError& error) {
                    complain(row.number, error.what());
                    break;
                }
                canvas_.put(row.text[i], x, y);
            }
            ++y;
        }
    }

    /// Reads `block NAME` and its contents, the indented lines below it.
    void define(const Source& source, Sources body) {
        Line line(source.text, source.number);
        line.word("block");
        const std::string name = line.word("a name");
        line.expect_end();
        if (body.empty())
            throw LineError(
                "the block is empty; its lines must be below it, indented by two spaces");
        for (Source& row : body) row.text.erase(0, 2);
        if (!blocks_.emplace(name, std::move(body)).second)
            throw LineError("there is already a block " + name);
    }

    void place_block(const Sources& body, Line& line) {
        constexpr int kDeepest = 8;
        if (depth_ == kDeepest) throw LineError("this block contains itself");
        const int x = canvas_.corner_x, y = canvas_.corner_y;
        ++depth_;
        do {
            canvas_.corner_x = x + line.halves("x");
            canvas_.corner_y = y + line.halves("y");
            run(body);
        } while (line.take(","));
        --depth_;
        canvas_.corner_x = x;
        canvas_.corner_y = y;
    }

    fs::path file_;
    Canvas canvas_;
    std::map<std::string, Word, std::less<>> words_;
    std::map<std::string, Sources> blocks_;
    int depth_ = 0;
};

}  // namespace

MapText read_map(const fs::path& file, const Tiles& ground, const Tiles& things) {
    return Reader(file, ground, things).read();
}

fs::path script_of(const fs::path& content, int map) {
    const std::string begin = std::to_string(1001 + map).substr(1) + "_";  // "003_" for map 2
    if (!fs::exists(content / "scripts")) return {};
    for (const fs::path& file : files_below(content / "scripts", {".script"})) {
        if (file.filename().string().starts_with(begin)) return file;
    }
    return {};
}

std::vector<fs::path> files_of_map(const fs::path& file) {
    std::vector<fs::path> files{file};
    const Sources lines = lines_of(file);
    for (const Source& line : lines) {
        if (first_word(line.text) != "with") continue;
        // A missing file is reported with its line when the map itself is read.
        const fs::path shared = shared_file(file, line.text);
        if (fs::exists(shared)) files.push_back(shared);
    }
    if (const fs::path script = script_beside(file, lines); !script.empty())
        files.push_back(script);
    return files;
}

}  // namespace bake
