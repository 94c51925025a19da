#include "bake/map_text.h"

#include <algorithm>
#include <cstdlib>
#include <set>
#include <sstream>
#include <tuple>

#include "bake/baker.h"
#include "bake/map_canvas.h"
#include "bake/map_units.h"

namespace bake {
namespace {

constexpr int kCellSize = to_half_cells(1);  ///< half cells

struct SourceLine {
    std::string text;
    int number;
};
using SourceLines = std::vector<SourceLine>;

SourceLines lines_of(const fs::path& file) {
    SourceLines lines;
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
fs::path script_of_map(const fs::path& map, const SourceLines& lines) {
    for (const SourceLine& line : lines) {
        std::string word;
        int number = 0;
        if (std::istringstream(line.text) >> word >> number && word == "map")
            return map_script_file(map.parent_path().parent_path(), number);
    }
    return {};
}

/// Returns all places where people stand at some time, in half cells. People whose position is
/// relative to a room are left out, because nothing is scattered there.
std::vector<Box> people_of(const fs::path& script) {
    constexpr std::string_view kAt = " at ";
    std::vector<Box> people;
    if (script.empty()) return people;
    for (const SourceLine& line : lines_of(script)) {
        if (first_word(line.text) != "person") continue;
        for (std::size_t at = 0; (at = line.text.find(kAt, at)) != std::string::npos; ++at) {
            double x = 0, y = 0;
            if (!(std::istringstream(line.text.substr(at + kAt.size())) >> x >> y)) continue;
            // The body fills a cell. The head reaches half a cell above it.
            people.push_back(
                {static_cast<int>(2 * x), static_cast<int>(2 * y) - 1, kCellSize, kCellSize + 1});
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

/// Returns the suffix of the drawing for a piece of a fence or track, which shows its open ends.
const char* end_suffix(bool continues_before, bool continues_after) {
    if (continues_before && continues_after) return "";
    if (continues_before) return "-ends";
    return continues_after ? "-begins" : "-alone";
}

/// The places where another fence may follow at one end of a fence, relative to the fence and in
/// half cells.
struct FenceEnd {
    struct Offset {
        int x, y;
    };
    Offset continuations[2];  ///< of fences in the same direction
    Offset turns[2];          ///< of fences in the other direction
    const char* link;         ///< thing that connects the rails at a turn, at the first of `turns`
};
struct FenceKind {
    const char* name;
    const char* crossing_fence;  ///< the fence in the other direction
    FenceEnd begin, end;
};
constexpr FenceKind kFenceKinds[]{{"fence",
                                   "fence-down",
                                   {{{-1, 0}, {-2, 0}}, {{-1, 0}, {-1, -1}}, "fence-link-right"},
                                   {{{1, 0}, {2, 0}}, {{2, 0}, {2, -1}}, "fence-link-left"}},
                                  {"fence-down",
                                   "fence",
                                   {{{0, -1}, {0, -2}}, {{0, -2}, {-1, -2}}, "fence-link-down"},
                                   {{{0, 1}, {0, 2}}, {{0, 2}, {-1, 2}}, "fence-link-up"}}};

class MapReader {
  public:
    MapReader(const fs::path& file, const Tiles& ground, const Tiles& objects)
        : file_(file), canvas_(ground, objects) {
        for (const auto& list :
             {ground_keywords(), random_shape_keywords(), place_keywords(), object_keywords()}) {
            for (const Keyword& word : list) words_.emplace(word.name, word.read);
        }
    }

    MapText read() {
        const SourceLines lines = lines_of(file_);
        canvas_.people = people_of(script_of_map(file_, lines));
        read_lines(lines);
        for (const auto& action : canvas_.deferred_actions) action();
        add_missing_data();
        lead_paths_to_doors();
        end_rugs_at_doorways();
        add_walls(canvas_);
        keep_paths_out_of_shadow();
        place_shop_goods();
        turn_chairs();
        hang_lamps();
        join_fences();
        end_tracks();
        return std::move(canvas_.map);
    }

  private:
    void add_error(int line, const std::string& message) {
        canvas_.map.errors.push_back({line, message, {}});
    }

    /// Extends paths that end in front of a house up to its doorstep.
    void lead_paths_to_doors() {
        for (const Door& door : canvas_.map.doors) {
            if (door.facing == kFacesUp) lead_path_to(door.bounds.x, door.bounds.y);
        }
        // Houses that can't be entered have painted doors, in the middle of their lowest row.
        for (const MapObject& house : canvas_.map.objects) {
            const bool is_row_house = house.name.ends_with("-row");  // such as "red-row"
            if (!is_row_house && house.name.find("house") == house.name.npos) continue;
            const Tile& tile = canvas_.object_tiles.at(house.name);
            const int door_x = house.x + (tile.width - kCellSize) / 2,
                      door_y = house.y + tile.height - kCellSize;
            const bool is_whole_cell = door_x % 2 == 0 && door_y % 2 == 0;
            if (is_whole_cell) lead_path_to(to_cell(door_x), to_cell(door_y));
        }
    }

    /// Extends the path below this cell to the cell, if its ground is the same as around the path.
    void lead_path_to(int x, int y) {
        const Tile *doorstep = canvas_.ground_at(x, y), *below = canvas_.ground_at(x, y + 1);
        if (!doorstep || !below) return;
        const bool is_path_below =
            below->is_patch && below->terrain == kOpen && !below->is_raised();
        if (is_path_below && doorstep->terrain == kOpen && doorstep->ground == below->outer_ground)
            canvas_.set_letter(canvas_.letter_at(x, y + 1), x, y);
    }

    /// If a rug reaches down to a doorway, shows the floor beside the rug in the doorway, instead
    /// of a mat.
    void end_rugs_at_doorways() {
        MapText& map = canvas_.map;
        const auto has_tile = [&](int x, int y, std::string_view ending) {
            return canvas_.is_inside(x, y) && map.letters.at(map.rows[y][x]).tile.ends_with(ending);
        };
        for (int y = 1; y < map.height(); ++y) {
            for (int x = 0; x < map.width(); ++x) {
                if (!has_tile(x, y, "doormat") || !has_tile(x, y - 1, "carpet")) continue;
                int floor_x = x;
                while (has_tile(floor_x, y - 1, "carpet")) ++floor_x;
                if (canvas_.is_inside(floor_x, y - 1) && !map.is_empty(floor_x, y - 1))
                    canvas_.set_letter(canvas_.letter_at(floor_x, y - 1), x, y);
            }
        }
    }

    /// Keeps a dirt path away from the foot of a wall, where the wall's shadow is, unless the path
    /// has tiles for that.
    void keep_paths_out_of_shadow() {
        MapText& map = canvas_.map;
        const auto path = canvas_.ground_tiles.find("trodden");
        if (path == canvas_.ground_tiles.end() ||
            canvas_.ground_tiles.contains("trodden-below-wall"))
            return;
        const auto floor = std::ranges::find_if(map.letters, [&](const auto& letter) {
            return letter.second.tile == path->second.outer_ground;
        });
        if (floor == map.letters.end()) return;
        for (int y = 1; y < map.height(); ++y) {
            for (int x = 0; x < map.width(); ++x) {
                if (map.letters.at(map.rows[y][x]).tile != "trodden") continue;
                const Tile* above = canvas_.ground_at(x, y - 1);
                if (above && above->is_wall_front()) map.rows[y][x] = floor->first;
            }
        }
    }

    /// Puts the goods of the shop, such as weapons or cakes, on the side part of its counter.
    void place_shop_goods() {
        constexpr std::pair<std::string_view, const char*> kGoodsByShop[]{
            {"-weapons", "-arms"}, {"cake-case", "-cakes"}, {"inn-counter", "-inn"}};
        constexpr int kMaxXDistance = 10, kMaxYDistance = 6;  // half cells
        const std::vector<MapObject> all = canvas_.map.objects;
        for (MapObject& counter : canvas_.map.objects) {
            if (counter.name != "counter-side") continue;
            for (const auto& [shop, goods] : kGoodsByShop) {
                const bool is_near_shop = std::ranges::any_of(all, [&](const MapObject& object) {
                    return object.name.ends_with(shop) &&
                           std::abs(object.x - counter.x) <= kMaxXDistance &&
                           std::abs(object.y - counter.y) <= kMaxYDistance;
                });
                if (!is_near_shop || !canvas_.object_tiles.contains(counter.name + goods)) continue;
                counter.name += goods;
                break;
            }
        }
    }

    /// Turns chairs below and beside a table towards it.
    void turn_chairs() {
        if (!canvas_.object_tiles.contains("chair-from-behind")) return;
        const std::vector<MapObject>& all = canvas_.map.objects;
        for (MapObject& chair : canvas_.map.objects) {
            if (chair.name != "chair") continue;
            for (const MapObject& table : all) {
                if (table.name != "desk" && !table.name.ends_with("table")) continue;
                const std::string turned_chair = chair_facing(table, chair);
                if (turned_chair.empty()) continue;
                chair.name = turned_chair;
                break;
            }
        }
    }

    /// Returns the name of the chair that faces the table from this chair's position, or an empty
    /// string if the chair is behind the table or not next to it.
    std::string chair_facing(const MapObject& table, const MapObject& chair) const {
        const Tile& tile = canvas_.object_tiles.at(table.name);
        const auto is_adjacent = [](int distance) { return distance >= -1 && distance <= 1; };
        const int table_right = table.x + tile.width, table_foot = table.y + tile.height;
        const int chair_right = chair.x + kCellSize, chair_foot = chair.y + kCellSize;
        const bool is_in_same_columns = chair.x + 1 >= table.x && chair.x < table_right;
        if (is_adjacent(chair.y - table_foot) && is_in_same_columns) return "chair-from-behind";
        const bool is_in_same_rows = chair_foot > table.y + 1 && chair.y < table_foot;
        if (!is_in_same_rows) return "";
        if (is_adjacent(chair_right - table.x)) return "chair-from-left";
        if (is_adjacent(chair.x - table_right)) return "chair-from-right";
        return "";
    }

    /// Hangs a lamp on the wall if its foot would be inside the wall.
    void hang_lamps() {
        for (MapObject& lamp : canvas_.map.objects) {
            if (lamp.name != "hook-lamp" && lamp.name != "sea-lamp") continue;
            const std::string wall_lamp = lamp.name == "sea-lamp" ? "sea-wall-lamp" : "wall-lamp";
            if (!canvas_.object_tiles.contains(wall_lamp)) continue;
            const Tile* foot = canvas_.ground_at(to_cell(lamp.x + 1), to_cell(lamp.y + 2));
            if (foot && foot->terrain == kWall) lamp.name = wall_lamp;
        }
    }

    /// Fades out the track of a sledge where neither the sledge nor more track follows.
    void end_tracks() {
        if (!canvas_.object_tiles.contains("sledge-track-alone")) return;
        const std::vector<MapObject> all = canvas_.map.objects;
        for (MapObject& track : canvas_.map.objects) {
            if (track.name != "sledge-track") continue;
            const int end = track.x + canvas_.object_tiles.at(track.name).width;
            // At the edge of the map, the track is cut off instead of fading out.
            bool continues_before = track.x <= 0,
                 continues_after = end >= to_half_cells(canvas_.map.width());
            for (const MapObject& other : all) {
                if (!other.name.starts_with("sledge") || std::abs(other.y - track.y) > kCellSize)
                    continue;
                const int other_end = other.x + canvas_.object_tiles.at(other.name).width;
                continues_before |= other.x < track.x && other_end >= track.x;
                continues_after |= other_end > end && other.x <= end;
            }
            track.name += end_suffix(continues_before, continues_after);
        }
    }

    /// Adds posts at the ends of fences. Where two fences meet, their rails are connected.
    void join_fences() {
        if (!canvas_.object_tiles.contains("fence-link-up")) return;
        std::vector<MapObject>& all = canvas_.map.objects;
        std::set<std::tuple<std::string, int, int>> fences;
        for (const MapObject& object : all) fences.emplace(object.name, object.x, object.y);
        std::vector<MapObject> links;  // drawn before the fences, so that the fences cover them
        for (MapObject& fence : all) {
            const auto* kind = std::ranges::find(kFenceKinds, fence.name, &FenceKind::name);
            if (kind == std::end(kFenceKinds)) continue;
            const auto has_fence = [&](const char* name, const auto& offsets) {
                return std::ranges::any_of(offsets, [&](const auto& offset) {
                    return fences.contains({name, fence.x + offset.x, fence.y + offset.y});
                });
            };
            const auto continues_at = [&](const FenceEnd& end) {
                if (!has_fence(kind->crossing_fence, end.turns))
                    return has_fence(kind->name, end.continuations);
                links.push_back({end.link, fence.x + end.turns[0].x, fence.y + end.turns[0].y});
                return true;
            };
            const bool continues_before = continues_at(kind->begin);
            const bool continues_after = continues_at(kind->end);
            fence.name += end_suffix(continues_before, continues_after);
        }
        all.insert(all.begin(), links.begin(), links.end());
    }

    /// Adds missing data, so that callers get a complete map in spite of any errors.
    void add_missing_data() {
        MapText& map = canvas_.map;
        if (map.rows.empty()) {
            add_error(0,
                      "the map has no size; add a line such as \"size 44 30 .\" at its beginning");
            map.rows.assign(1, ".");
        }
        if (map.areas.empty()) map.areas.push_back({0, 0, map.width(), map.height()});
        for (const std::string& row : map.rows) {
            for (const char letter : row) {
                if (map.letters.contains(letter)) continue;
                const std::string name(1, letter);
                add_error(0,
                          "the letter " + name + " has no tile; add \"letter " + name + " TILE\"");
                map.letters[letter] = {canvas_.ground_tiles.begin()->first, ""};
            }
        }
    }

    void read_lines(const SourceLines& lines) {
        for (std::size_t i = 0; i < lines.size();) {
            const SourceLine& line = lines[i++];
            const std::string word = first_word(line.text);
            if (word.empty() || word[0] == '#') continue;
            try {
                if (word == "ground") {
                    const std::size_t first = i;
                    while (i < lines.size() && !lines[i].text.empty()) ++i;
                    draw_rows({lines.begin() + first, lines.begin() + i});
                } else if (word == "block") {
                    const std::size_t first = i;
                    while (i < lines.size() && lines[i].text.starts_with("  ")) ++i;
                    define_block(line, {lines.begin() + first, lines.begin() + i});
                } else if (word == "map" || word == "warp") {
                    // Descriptions of the map as a whole become tables of the game, see
                    // tables/maps.cpp. Here, only the places where warps arrive are checked.
                    add_warp_arrival(line);
                    for (; i < lines.size() && lines[i].text.starts_with("  "); ++i)
                        add_warp_arrival(lines[i]);
                } else if (word == "with") {
                    read_lines(lines_of(shared_file(file_, line.text)));
                } else {
                    read_line(word, line);
                }
            } catch (const std::runtime_error& error) {
                add_error(line.number, error.what());
            }
        }
    }

    /// Adds the place where a warp takes the party, if the line contains one: "warp 45 · inside 1
    /// 10".
    void add_warp_arrival(const SourceLine& line) {
        constexpr std::string_view kInside = " inside ";
        const std::size_t inside = line.text.find(kInside);
        Box cell{0, 0, 1, 1};
        if (inside != std::string::npos &&
            std::istringstream(line.text.substr(inside + kInside.size())) >> cell.x >> cell.y)
            canvas_.map.warp_arrivals.push_back({cell, line.number});
    }

    void read_line(const std::string& word, const SourceLine& source) {
        Line line(source.text, source.number);
        line.read_word("a word");
        if (const auto keyword = words_.find(word); keyword != words_.end()) {
            keyword->second(canvas_, line);
        } else if (const auto block = blocks_.find(word); block != blocks_.end()) {
            draw_block(block->second, line);
        } else if (canvas_.object_tiles.contains(word) || line.is_number_next()) {
            read_object(canvas_, word, line);
        } else {
            std::vector<std::string_view> names;
            for (const auto& [name, read] : words_) names.push_back(name);
            for (const auto& [name, lines] : blocks_) names.push_back(name);
            throw LineError("unknown word " + word + similar_names(word, names));
        }
        line.expect_end();
    }

    /// Draws rows of ground. A space leaves the cell unchanged.
    void draw_rows(const SourceLines& rows) {
        const int left = to_cell(canvas_.origin_x);
        int y = to_cell(canvas_.origin_y);
        for (const SourceLine& row : rows) {
            for (std::size_t i = 0; i < row.text.size(); ++i) {
                const int x = left + static_cast<int>(i);
                if (row.text[i] == ' ') continue;
                if (!canvas_.is_inside(x, y)) {
                    add_error(row.number, "this row reaches beyond the edge of the map");
                    break;
                }
                try {
                    canvas_.check_letter(row.text[i]);
                } catch (const LineError& error) {
                    add_error(row.number, error.what());
                    break;
                }
                canvas_.set_letter(row.text[i], x, y);
            }
            ++y;
        }
    }

    /// Reads `block NAME` and its contents, the indented lines below it.
    void define_block(const SourceLine& source, SourceLines body) {
        Line line(source.text, source.number);
        line.read_word("block");
        const std::string name = line.read_word("a name");
        line.expect_end();
        if (body.empty())
            throw LineError(
                "the block is empty; its lines must be below it, indented by two spaces");
        for (SourceLine& row : body) row.text.erase(0, 2);
        if (!blocks_.emplace(name, std::move(body)).second)
            throw LineError("there is already a block " + name);
    }

    void draw_block(const SourceLines& body, Line& line) {
        constexpr int kMaxDepth = 8;
        if (depth_ == kMaxDepth) throw LineError("this block contains itself");
        const int x = canvas_.origin_x, y = canvas_.origin_y;
        ++depth_;
        do {
            canvas_.origin_x = x + line.read_half_cells("x");
            canvas_.origin_y = y + line.read_half_cells("y");
            read_lines(body);
        } while (line.accept(","));
        --depth_;
        canvas_.origin_x = x;
        canvas_.origin_y = y;
    }

    fs::path file_;
    Canvas canvas_;
    std::map<std::string, ReadFunction, std::less<>> words_;
    std::map<std::string, SourceLines> blocks_;
    int depth_ = 0;
};

}  // namespace

MapText read_map(const fs::path& file, const Tiles& ground, const Tiles& objects) {
    return MapReader(file, ground, objects).read();
}

fs::path map_script_file(const fs::path& content, int map) {
    const std::string begin = std::to_string(1001 + map).substr(1) + "_";  // "003_" for map 2
    if (!fs::exists(content / "scripts")) return {};
    for (const fs::path& file : files_below(content / "scripts", {".script"})) {
        if (file.filename().string().starts_with(begin)) return file;
    }
    return {};
}

std::vector<fs::path> map_source_files(const fs::path& file) {
    std::vector<fs::path> files{file};
    const SourceLines lines = lines_of(file);
    for (const SourceLine& line : lines) {
        if (first_word(line.text) != "with") continue;
        // A missing file is reported with its line when the map itself is read.
        const fs::path shared = shared_file(file, line.text);
        if (fs::exists(shared)) files.push_back(shared);
    }
    if (const fs::path script = script_of_map(file, lines); !script.empty())
        files.push_back(script);
    return files;
}

}  // namespace bake
