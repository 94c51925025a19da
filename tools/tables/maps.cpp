#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "data/engine/treasure.h"
#include "tables/cpp_file.h"
#include "tables/tables.h"

// The properties of a map as a whole: its name and music, the places where the party arrives, and
// its treasure boxes.

namespace tables {
namespace {

constexpr int kBoxFlagCount = 480;  // bits in saves, one for each box
// The game expects the `beside` cell of a warp relative to this column and row.
constexpr int kWarpOrigin = 12;

using Rows = std::vector<const Entry*>;

/// The lines of a map's text that describe the map as a whole.
struct MapText {
    Entry properties;
    std::vector<Entry> warps, boxes;
    std::string stem;
    std::set<int> fire_areas{};  ///< area numbers of the rooms with a fireplace
};

/// Returns the number of the place to which a warp leads. Places count from 1, because 0 is the
/// world map.
int place_id(const Entry& warp) { return warp.id + 1; }

/// Splits a line such as "warp 13 ルントの洞窟 東口" into the number after the word and the rest,
/// which is the name.
Entry read_numbered_line(const Entry& line, std::string_view word) {
    Entry entry = line;
    const std::string text = line.name.substr(word.size());
    const auto end = std::min(text.find(' '), text.size());
    entry.id = to_number(line, text.substr(0, end));
    entry.name = text.substr(std::min(end + 1, text.size()));
    return entry;
}

bool is_fireplace(std::string_view object) {
    constexpr std::string_view kFires[]{"hearth",    "stove",  "tile-stove", "drying-stove",
                                        "clay-oven", "boiler", "camp-fire"};
    return std::ranges::find(kFires, object) != std::end(kFires);
}

MapText read_map_text(const std::filesystem::path& file) {
    MapText map{{}, {}, {}, file.stem().string()};
    // Areas are numbered in the order of the file. Area 0 is the map itself. The first "area"
    // describes it; parts and rooms always follow it, even if the file has no such line.
    int area = -1;
    for (const Entry& line : read_entries(file)) {
        const std::string_view word = std::string_view(line.name).substr(0, line.name.find(' '));
        if (word == "area") ++area;
        if (word == "part" || word == "room") area = std::max(area, 0) + 1;
        if (area > 0 && is_fireplace(word)) map.fire_areas.insert(area);
        if (line.name.starts_with("map ")) map.properties = read_numbered_line(line, "map ");
        if (line.name.starts_with("warp ")) map.warps.push_back(read_numbered_line(line, "warp "));
        if (!line.name.starts_with("box ")) continue;
        if (split(line.name, " at ").size() != 2)
            line.fail("a box needs a number, because saves refer to it: write \"box " +
                      std::to_string(map.boxes.size()) + " at X Y THING\"");
        map.boxes.push_back(read_numbered_line(line, "box "));
    }
    if (map.properties.id < 0)
        throw std::runtime_error(
            file.filename().string() +
            ": the map has no number and name; begin the file with \"map NUMBER NAME\"");
    for (Entry& warp : map.warps) {
        if (warp.name.empty()) warp.name = map.properties.name;
    }
    return map;
}

std::vector<MapText> read_map_texts(const std::filesystem::path& content) {
    std::vector<MapText> maps;
    for (const auto& file : std::filesystem::directory_iterator(content / "maps"))
        if (file.path().extension() == ".map") maps.push_back(read_map_text(file.path()));
    std::ranges::sort(maps, {}, [](const MapText& map) { return map.properties.id; });
    Rows heads;
    for (const MapText& map : maps) heads.push_back(&map.properties);
    sorted_by_id(heads);  // only to report missing and duplicate numbers
    return maps;
}

/// Returns the image of the small map. It has the name of the map's first place, unless the text
/// specifies another one.
std::string small_map_image(const MapText& map) {
    const std::string own = map.properties.text("small-map");
    if (!own.empty()) return own;
    return "map_mini" +
           (map.warps.empty() ? "_" + map.stem : std::to_string(place_id(map.warps.front())));
}

/// Returns the name that players see on arrival: "ルントの洞窟" for "ルントの洞窟 東口".
std::string displayed_name(const Entry& warp) {
    return warp.has("called") ? warp.text("called") : warp.name.substr(0, warp.name.find(' '));
}

Names music_names(const std::filesystem::path& content) {
    Names names;
    for (const Entry& line : read_entries(content / "scripts/names.txt")) {
        const auto words = split(line.name, " ");
        if (words.size() != 3 || words[0] != "music") continue;
        const auto number = static_cast<std::size_t>(to_number(line, words[2]));
        names.resize(std::max(names.size(), number + 1));
        names[number] = words[1];
    }
    return names;
}

/// Returns all numbers in ranges such as "0-3 7".
std::vector<int> read_ranges(const Entry& entry, std::string_view text) {
    std::vector<int> all;
    for (const std::string& range : split(text, " ")) {
        const auto ends = split(range, "-");
        for (int area = to_number(entry, ends.front()); area <= to_number(entry, ends.back());
             ++area)
            all.push_back(area);
    }
    return all;
}

/// Writes the music of each map, such as "village, cave in 7-9, sorrow once flag 211 until 461".
void write_music(CppFile& out, const std::vector<MapText>& maps, const Names& music_names) {
    std::vector<std::string> flag_rows, area_rows;
    out.begin_array("SYSDAT", "List<int>", "map_bgm_tbl");
    for (const MapText& text : maps) {
        const Entry& map = text.properties;
        const auto rules = map.comma_separated("music");
        out.add_row(std::to_string(rules.empty() ? -1 : index_of(map, rules[0], music_names)),
                    map.name);
        for (std::size_t i = 1; i < rules.size(); ++i) {
            const auto by_flag = split(rules[i], " once flag "), by_area = split(rules[i], " in ");
            if (by_flag.size() == 2) {
                const auto flags = split(by_flag[1], " until ");
                flag_rows.push_back(braced_list({map.id, to_number(map, flags[0]),
                                                 index_of(map, by_flag[0], music_names),
                                                 flags.size() > 1 ? to_number(map, flags[1]) : 0}));
            } else if (by_area.size() == 2) {
                const int music = index_of(map, by_area[0], music_names);
                for (const int area : read_ranges(map, by_area[1]))
                    area_rows.push_back(braced_list({map.id, area, music}));
            } else {
                map.fail("can't read \"" + rules[i] +
                         "\" after \"music\"; an example is \"music village, cave in 7-9, sorrow "
                         "once flag 211 until 461\"");
            }
        }
    }
    out.end_array("-1");
    out.begin_array("SYSDAT", "List<MusicChange>", "map_bgm_chg_tbl");
    for (const std::string& row : flag_rows) out.add_row(row);
    out.end_array();
    out.begin_array("SYSDAT", "List<AreaMusic>", "map_bgm_area_chg_tbl");
    for (const std::string& row : area_rows) out.add_row(row);
    out.end_array();
}

/// Writes the background sounds of each map: "wind", or "sea in 0, water in 1 2". Rooms with a
/// fireplace get their sound automatically.
void write_background_sounds(CppFile& out, const std::vector<MapText>& maps) {
    // The number of air_01. The others follow in the same order as in places.sounds.
    constexpr int kFirstSound = 200, kEverywhere = -1;
    const Names sounds{"rain", "sea",        "water", "mills", "drops", "furnaces",
                       "wind", "laboratory", "night", "fire",  "chimes"};
    const int fireplace_sound =
        kFirstSound + static_cast<int>(std::ranges::find(sounds, "fire") - sounds.begin());
    out.begin_array("SYSDAT", "List<AreaMusic>", "map_air_tbl");
    for (const MapText& map : maps) {
        std::map<int, int> sound_by_area;
        int default_sound = 0;
        for (const int room : map.fire_areas) sound_by_area[room] = fireplace_sound;
        for (const std::string& rule : map.properties.comma_separated("air")) {
            const auto in = split(rule, " in ");
            const int sound = kFirstSound + index_of(map.properties, in[0], sounds);
            if (in.size() == 1) {
                default_sound = sound;
                continue;
            }
            for (const int area : read_ranges(map.properties, in[1])) sound_by_area[area] = sound;
        }
        for (const auto& [area, sound] : sound_by_area)
            out.add_row(braced_list({map.properties.id, area, sound}), map.properties.name);
        if (default_sound)
            out.add_row(braced_list({map.properties.id, kEverywhere, default_sound}),
                        map.properties.name);
    }
    out.end_array();
}

int content_id(const Entry& box, const std::string& name, const Names& items) {
    using namespace seirinki::box_content;
    constexpr std::array<std::pair<std::string_view, int>, 4> kSpecialContents{
        {{"ＧＯＬＤ", money},
         {"空", nothing},
         {"エナジエレメント", energy_elements},
         {"魔物", monsters}}};
    const auto* special =
        std::ranges::find(kSpecialContents, name, &std::pair<std::string_view, int>::first);
    return special == kSpecialContents.end() ? index_of(box, name, items) : special->second;
}

int round_up_to_byte(int bit) { return (bit + 7) / 8 * 8; }

/// Checks the bits that saves store for boxes. A map's bits start at a multiple of eight and must
/// never move.
void check_box_flags(const std::vector<MapText>& maps) {
    int next = 0;
    const Entry* previous = nullptr;
    for (const MapText& map : maps) {
        if (map.boxes.empty()) continue;
        const int first = round_up_to_byte(next);
        const auto numbers = map.properties.matched_numbers("boxes", "from N");
        if (numbers.empty())
            map.properties.fail(
                "this map has boxes, so saves need a place for them: add \"boxes from " +
                std::to_string(first) + "\"");
        const int reserved_first = numbers[0];
        if (previous && reserved_first < first)
            previous->fail(
                "saves have no room for another box on this map; change an existing one instead");
        if (reserved_first > first)
            (previous ? *previous : map.properties)
                .fail(
                    "saves refer to more boxes than this map has; instead of deleting a box, write "
                    "空 (empty) as its content");
        next = first + static_cast<int>(map.boxes.size());
        previous = &map.properties;
    }
    if (next > kBoxFlagCount)
        previous->fail("all maps together have more boxes than saves have room for (480)");
}

/// Returns the rows of the table of boxes, each with a comment.
std::vector<std::pair<std::string, std::string>> box_rows(const std::vector<MapText>& maps,
                                                          const Names& items) {
    check_box_flags(maps);
    std::vector<std::pair<std::string, std::string>> rows;
    for (const MapText& map : maps) {
        const Rows boxes = sorted_by_id(map.boxes);
        if (!boxes.empty() && boxes[0]->id != 0)
            boxes[0]->fail("the first box of a map must have number 0, not " +
                           std::to_string(boxes[0]->id));
        for (const Entry* box : boxes) {
            const auto words = split(box->name, " ");  // at X Y THING [COUNT]
            if (words.size() < 4 || words.size() > 5)
                box->fail("expected \"box NUMBER at X Y THING [COUNT]\"");
            const std::string& thing = words[3];
            const int count = words.size() > 4 ? to_number(*box, words[4]) : 1;
            rows.emplace_back(
                braced_list({map.properties.id, content_id(*box, thing, items), count}),
                map.properties.name + " " + std::to_string(box->id) + " " + thing);
        }
    }
    return rows;
}

struct Marker {
    const char* name;
    int icon;
    bool is_town;
};
constexpr std::array<Marker, 6> kMarkers{{{"village", 63, true},
                                          {"town", 64, true},
                                          {"castle", 73, true},
                                          {"cave", 67, false},
                                          {"hall", 68, false},
                                          {"tower", 69, false}}};

const Marker& warp_marker(const Entry& warp) {
    Names names;
    for (const Marker& marker : kMarkers) names.emplace_back(marker.name);
    return kMarkers[static_cast<std::size_t>(index_of(warp, warp.text("marked"), names))];
}

bool is_town(const Entry& warp) { return warp.text("as") == "town" || warp_marker(warp).is_town; }

/// Returns the cell after a word as C++, or {0, 0} if the warp doesn't have the word.
std::string cell_initialiser(const Entry& warp, std::string_view word, int origin = 0) {
    const auto cell = warp.matched_numbers(word, "N N");
    return cell.empty() ? "{0, 0}" : braced_list({cell[0] - origin, cell[1] - origin});
}

/// Writes the order in which the warps on the world map are listed: towns first, then other places.
/// "after 13" puts a warp behind number 13 of the same list.
void write_warp_order(CppFile& out, const Rows& warps) {
    out.begin_array("SYSDAT", "List<int>", "mini_map_draw_narabi_tbl");
    for (const bool towns : {true, false}) {
        Rows listed;
        for (const Entry* warp : warps) {
            const bool is_visible = warp->has("at") && !warp->has("hidden");
            if (is_visible && is_town(*warp) == towns) listed.push_back(warp);
        }
        for (const Entry* warp : Rows(listed)) {  // a copy, because the loop changes `listed`
            if (!warp->has("after")) continue;
            std::erase(listed, warp);
            const auto before = std::ranges::find(listed, warp->number("after", 0), &Entry::id);
            if (before == listed.end())
                warp->fail(
                    "\"after\" refers to a warp that isn't in the same list (towns or other "
                    "places)");
            listed.insert(before + 1, warp);
        }
        out.add_row(towns ? "-1" : "-2", towns ? "towns" : "other places");
        for (const Entry* warp : listed) out.add_row(std::to_string(warp->id), warp->name);
    }
    out.end_array();
}

/// Writes the names of each place's floors and the areas that belong to them.
void write_floors(CppFile& out, const Rows& warps) {
    std::vector<std::string> rows;
    out.begin_array("GDAT", "Table<std::string_view>", "map_str_sub");
    out.add_row("{}", "the world");
    for (const Entry* warp : warps) {
        Names names;
        for (const std::string& part : warp->comma_separated("parts")) {
            const auto end = std::min(part.find(' '), part.size());
            const std::string floor = part.substr(0, end);
            // The first name is always that of the place.
            if (names.empty() && floor != displayed_name(*warp))
                names.push_back(displayed_name(*warp));
            for (const int area : read_ranges(*warp, part.substr(end)))
                rows.push_back(
                    braced_list({place_id(*warp), area, static_cast<int>(names.size())}));
            names.push_back(floor);
        }
        out.add_row(braced_text_list(names), warp->name);
    }
    out.end_array();
    out.begin_array("SYSDAT", "List<AreaFloor>", "map_scroll_stop_kaisou");
    for (const std::string& row : rows) out.add_row(row);
    out.end_array();
}

/// Returns the row for a place on the world map. Warps that aren't on it are hidden.
std::string world_point_row(const Entry& warp) {
    constexpr int kTown = 0, kOtherPlace = 1, kNoIcon = 0, kHidden = -1;
    const auto cell = warp.matched_numbers("at", "N N");
    if (cell.empty()) return braced_list({0, 0, kOtherPlace, kNoIcon, kHidden});
    const int type = is_town(warp) ? kTown : kOtherPlace;
    std::vector<int> row{cell[0], cell[1], type, warp_marker(warp).icon};
    if (warp.has("hidden")) row.push_back(kHidden);
    return braced_list(row);
}

/// Returns the row with the cells where the party and its vehicles arrive. `map` is null for names
/// that aren't places.
std::string destination_row(const Entry& warp, const MapText* map) {
    return "{" + std::to_string(map ? map->properties.id : -1) + ", " +
           cell_initialiser(warp, "inside") + ", " + cell_initialiser(warp, "beside", kWarpOrigin) +
           ", " + cell_initialiser(warp, "ship") + ", " + cell_initialiser(warp, "airship") + "}";
}

/// Writes the names of all places, and of the two numbers that aren't places.
void write_place_names(CppFile& out, const std::string& world_name, const Rows& all) {
    out.begin_array("GDAT", "List<std::string_view>", "map_str");
    out.add_row(literal(world_name), "0");
    for (const Entry* warp : all)
        out.add_row(literal(displayed_name(*warp)), std::to_string(place_id(*warp)));
    out.end_array();
}

/// Writes the tile set of each place: the index of its name in `tile_sets`. Each map's file name
/// begins with the name of the tile set.
void write_tile_sets(CppFile& out, const Rows& warps, const std::vector<const MapText*>& maps) {
    const Names tile_sets{"w0", "a0", "d0", "j0", "k0", "m0", "m1", "s0"};
    out.begin_array("SYSDAT", "List<int>", "map_png_tbl");
    out.add_row("0", "the world");
    for (std::size_t i = 0; i < warps.size(); ++i) {
        const int tile_set =
            maps[i] ? index_of(*warps[i], maps[i]->stem.substr(0, 2), tile_sets) : 0;
        out.add_row(std::to_string(tile_set), warps[i]->name);
    }
    out.end_array();
}

void write_warps(CppFile& out, const std::vector<MapText>& maps) {
    // Two numbers belong to names that aren't places. New warps get the numbers after them.
    std::array<Entry, 2> placeholders;
    placeholders[0].id = 43;
    placeholders[0].name = "－－－－－－－－－";
    placeholders[1].id = 44;
    placeholders[1].name = "はじめから";
    Rows all{&placeholders[0], &placeholders[1]};
    std::vector<const MapText*> map_by_warp;
    for (const MapText& map : maps) {
        for (const Entry& warp : map.warps) {
            all.push_back(&warp);
            const auto id = static_cast<std::size_t>(warp.id);
            map_by_warp.resize(std::max(map_by_warp.size(), id + 1));
            map_by_warp[id] = &map;
        }
    }
    all = sorted_by_id(all);
    const Rows warps(all.begin(), all.begin() + static_cast<long>(map_by_warp.size()));

    out.add_array("SYSDAT", "List<WorldPointData>", "world_point_table", warps, world_point_row);
    out.add_array("SYSDAT", "List<WarpDestination>", "map_escape_tbl", warps,
                  [&](const Entry& warp) {
                      return destination_row(warp, map_by_warp[static_cast<std::size_t>(warp.id)]);
                  });
    write_warp_order(out, warps);
    write_floors(out, warps);
    write_place_names(out, maps.front().properties.name, all);
    out.add_array("MSTR", "List<std::string_view>", "mini_map_str", warps,
                  [](const Entry& warp) { return literal(warp.name); });
    write_tile_sets(out, warps, map_by_warp);
}

}  // namespace

int Maps::map_of(int location) const {
    if (location == 0) return 0;
    const auto found = std::ranges::find(locations, location, &Location::id);
    return found == locations.end() ? -1 : found->map;
}

int Maps::map_with_stem(std::string_view stem) const {
    const auto found = std::ranges::find(maps, stem, &Map::stem);
    return found == maps.end() ? -1 : static_cast<int>(found - maps.begin());
}

Maps read_maps(const std::filesystem::path& content) {
    const std::vector<MapText> texts = read_map_texts(content);
    box_rows(texts, item_names(content));  // only to report errors
    Maps maps;
    for (const MapText& map : texts) {
        maps.maps.push_back(
            {map.properties.name, map.stem, small_map_image(map), map.boxes.size()});
        for (const Entry& warp : map.warps)
            maps.locations.push_back({place_id(warp), map.properties.id, warp.name});
    }
    std::ranges::sort(maps.locations, {}, &Maps::Location::id);
    return maps;
}

void write_maps(const Folders& folders) {
    const std::vector<MapText> maps = read_map_texts(folders.content);
    CppFile out(folders.generated / "maps.cpp",
                {"data/engine/maps.h", "data/engine/treasure.h", "data/engine/world.h",
                 "data/tables/map_files.h", "data/texts/names.h"});
    out.begin_array("GDAT", "List<MapStem>", "map_stems");
    for (const MapText& map : maps)
        out.add_row("{" + literal(map.stem) + ", " + literal(small_map_image(map)) + "}",
                    std::to_string(map.properties.id) + " " + map.properties.name);
    out.end_array();
    write_music(out, maps, music_names(folders.content));
    write_background_sounds(out, maps);
    out.begin_array("SYSDAT", "List<TreasureBox>", "tbox_data");
    for (const auto& [row, comment] : box_rows(maps, item_names(folders.content)))
        out.add_row(row, comment);
    out.end_array();
    write_warps(out, maps);
    for (const MapText& map : maps) {
        map.properties.check_all_read();
        for (const Entry& warp : map.warps) warp.check_all_read();
        for (const Entry& box : map.boxes) box.check_all_read();
    }
    out.write();
}

}  // namespace tables
