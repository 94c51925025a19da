#include <algorithm>
#include <iterator>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_compiler.h"
#include "bake/map_pictures.h"
#include "tables/tables.h"

// Converts maps from text (see docs/maps.md) to the data files that the game reads.

namespace bake {

char letter_at(const MapText& map, int x, int y) {
    return map.rows[std::clamp(y, 0, map.height() - 1)][std::clamp(x, 0, map.width() - 1)];
}

const Tile& ground_tile(const MapText& map, const Tiles& ground, int x, int y) {
    const char c = letter_at(map, x, y);
    const auto letter = map.letters.find(c);
    if (letter == map.letters.end())
        fail_at(x, y, std::string("there is no tile for the letter ") + c);
    const auto tile = ground.find(letter->second.tile);
    if (tile == ground.end()) fail_at(x, y, "there is no ground tile " + letter->second.tile);
    return tile->second;
}

void fail_at(int x, int y, const std::string& why) {
    throw std::runtime_error("at " + std::to_string(x) + ", " + std::to_string(y) + ": " + why);
}

void add16(std::string& file, int value) {
    file += static_cast<char>(value & 255);
    file += static_cast<char>(value >> 8 & 255);
}

std::string grid_file(const MapText& map, const std::vector<Marked>& areas, int elsewhere) {
    std::string file;
    add16(file, map.width());
    add16(file, map.height());
    file.resize(4 + std::size_t(map.width()) * map.height(), static_cast<char>(elsewhere));
    for (const auto& [number, place, line] : areas) {
        for (int y = place.y; y < place.y + place.height; ++y) {
            const std::size_t row = 4 + std::size_t(y) * map.width() + place.x;
            std::fill_n(file.begin() + static_cast<long>(row), place.width,
                        static_cast<char>(number));
        }
    }
    return file;
}

int MapText::level(int x, int y) const {
    int level = 1;
    for (const auto& [number, place, line] : levels) {
        if (place.holds(x, y)) level = number;
    }
    return level;
}

bool MapText::crossing(int x, int y) const {
    return std::ranges::any_of(crossings, [&](const Box& bridge) { return bridge.holds(x, y); });
}

bool MapText::empty(int x, int y) const {
    const bool inside = x >= 0 && y >= 0 && x < width() && y < height();
    return !inside || letters.at(rows[y][x]).tile == "void";
}

bool MapText::leads_down(int x, int y) const {
    constexpr int kDown = 3;
    return std::ranges::any_of(
        doors, [&](const Door& door) { return door.facing == kDown && door.place.holds(x, y); });
}

bool MapText::leads_through_front(int x, int y) const {
    const auto wall = [&](int way) {
        int beside = x + way;
        while (leads_down(beside, y)) beside += way;
        return empty(beside, y) && !empty(beside, y - 1);
    };
    return wall(-1) && wall(1);
}

namespace {

constexpr const char* kPlacesEnding = "_places.txt";    // read by scripts_floors.cpp
constexpr const char* kReachedEnding = "_reached.txt";  // read by tools/places

/// Returns the file with the map's levels and the icons of the small map. Bridges are stored as
/// their level plus ten.
std::string levels_file(const MapText& map) {
    constexpr int kFirstIcon = 16, kBridge = 10;
    std::vector<Marked> all{{1, {0, 0, map.width(), map.height()}, 0}};
    all.insert(all.end(), map.levels.begin(), map.levels.end());
    for (const Box& bridge : map.crossings)
        all.push_back({kBridge + map.level(bridge.x, bridge.y), bridge, 0});
    for (const Marked& icon : map.icons)
        all.push_back({kFirstIcon + icon.number, icon.place, icon.line});
    return grid_file(map, all);
}

/// Makes doorways and gates clickable in their full drawn size.
void mark_openings(MapText& map, const Tiles& things) {
    for (const Thing& thing : map.things) {
        const auto tile = things.find(thing.name);
        const bool opening = thing.name == "doorway" || thing.name == "cave-doorway" ||
                             thing.name == "gate" || thing.name == "stairs" ||
                             thing.name == "arch" || thing.name == "ladder" ||
                             thing.name == "wardrobe";  // used as doors in a castle
        if (!opening || tile == things.end()) continue;
        map.spots.push_back({.kind = Spot::opening,
                             .place = {thing.x, thing.y, tile->second.width, tile->second.height}});
    }
}

/// Returns the file with the map's places that have an effect: the number of places, followed by 13
/// bytes for each.
std::string spots_file(const MapText& map) {
    std::string file;
    add16(file, static_cast<int>(map.spots.size()));
    for (Spot spot : map.spots) {
        if (spot.kind == Spot::light ||
            spot.kind == Spot::opening) {  // half cells don't fit into a byte
            spot.to_x = spot.place.x >> 8;
            spot.to_y = spot.place.y >> 8;
        }
        for (const int value :
             {int{spot.kind}, spot.place.x, spot.place.y, spot.place.width, spot.place.height,
              spot.to_x, spot.to_y, spot.a, spot.b, spot.from, spot.until}) {
            file += static_cast<char>(value);
        }
        add16(file, spot.flag);
    }
    return file;
}

/// Returns the cells of the map's treasure boxes, by box number, with two bytes each.
std::string boxes_file(const MapText& map) {
    std::string file;
    for (const BoxText& box : map.boxes) {
        const auto at = 2 * static_cast<std::size_t>(std::clamp(box.number, 0, 255));
        file.resize(std::max(file.size(), at + 2));
        file[at] = static_cast<char>(box.x);
        file[at + 1] = static_cast<char>(box.y);
    }
    return file;
}

/// Returns the names of rooms and other places with their upper left corners, for the map's script.
std::string named_places(const MapText& map) {
    std::string text;
    for (const auto& [name, place] : map.names)
        text += std::to_string(place.x) + " " + std::to_string(place.y) + " " + name + "\n";
    return text;
}

/// Returns all land cells of the world map, because ships and the airship take the party to every
/// shore.
std::set<std::pair<int, int>> cells_of_land(const MapText& map, const Tiles& ground,
                                            const Tiles& things) {
    std::set<std::pair<int, int>> cells;
    for (int y = 0; y < map.height(); ++y) {
        for (int x = 0; x < map.width(); ++x) {
            const int land = ground_tile(map, ground, x, y).land;
            if (land != kSea && land != kWall) cells.emplace(x, y);
        }
    }
    for (const Thing& thing : map.things) {
        const auto tile = things.find(thing.name);
        if (tile == things.end() || tile->second.land != kWall) continue;
        for (int i = 0; i < tile->second.width * tile->second.height; ++i)
            cells.erase(
                {thing.x / 2 + i % tile->second.width, thing.y / 2 + i / tile->second.width});
    }
    return cells;
}

/// Returns the cells where the party can stand. Cells of doors are left out, because stepping into
/// a door takes the party elsewhere.
std::string reached_cells(const MapText& map) {
    std::string text;
    for (const auto& [x, y] : map.reached) {
        const auto leads_away = [&](const Door& door) { return door.place.holds(x, y); };
        if (std::ranges::none_of(map.doors, leads_away))
            text += std::to_string(x) + " " + std::to_string(y) + "\n";
    }
    return text;
}

std::string told(const fs::path& file, const std::vector<Trouble>& troubles) {
    std::string text;
    for (const Trouble& trouble : troubles) {
        text += (text.empty() ? "" : "\n") + file.string();
        if (trouble.line) text += ":" + std::to_string(trouble.line);
        text += ": " + trouble.what;
        if (trouble.place.width)
            text += " (cell " + std::to_string(trouble.place.x) + " " +
                    std::to_string(trouble.place.y) + ")";
    }
    return text;
}

/// Writes all files that can be written, so that there is an image even of a map with errors, and
/// then reports the errors.
void make_map(const Folders& folders, const fs::path& file, const std::string& stem) {
    const std::string name = file.stem().string();
    const Sheets sheets = sheets_of(folders.content / "pictures", name);
    const Tiles ground = read_tiles(sheets.ground), things = read_tiles(sheets.things);
    MapText map = read_map(file, ground, things);
    const bool world = name.starts_with("w0");
    MapFiles files;
    try {
        files = world ? compile_world(map, ground, things) : compile_land(map, ground, things);
    } catch (const std::runtime_error& error) {
        map.troubles.push_back({0, error.what(), {}});
    }
    if (world) map.reached = cells_of_land(map, ground, things);
    files[world ? "_3_mp" : "_3_cnv_mp"] = levels_file(map);
    constexpr int kNobody = -1;
    files[world ? "_ms_mp" : "_ms_cnv_mp"] = grid_file(map, map.monsters, kNobody);
    if (!world) {
        files["_box_cnv_mp"] = boxes_file(map);
        light_lamps(map, things);
        keep_light_in(map, ground);
        float_boats(map, things);
        lay_surfaces(map, ground);
        mark_openings(map, things);
        files["_spots_cnv_mp"] = spots_file(map);
    }
    for (const auto& [ending, bytes] : files) write_file(stem + ending + ".bin", bytes);
    write_file(stem + kPlacesEnding, named_places(map));
    write_file(stem + kReachedEnding, reached_cells(map));
    if (!map.troubles.empty()) throw std::runtime_error(told(file, map.troubles));
}

}  // namespace

void try_ways(const fs::path& content, const std::string& name, std::vector<Standing>& people,
              std::vector<Gate>& gates) {
    const Sheets sheets = sheets_of(content / "pictures", name);
    const Tiles ground = read_tiles(sheets.ground), things = read_tiles(sheets.things);
    MapText map = read_map(content / "maps" / (name + ".map"), ground, things);
    map.people = std::move(people);
    map.gates = std::move(gates);
    try {
        compile_land(map, ground, things);
    } catch (const std::runtime_error&) {  // reported when the map itself is baked
    }
    people = std::move(map.people);
    gates = std::move(map.gates);
}

std::vector<Job> map_jobs(const Folders& folders) {
    static const std::vector<std::string> kWorld{"_mp", "_1_mp", "_cel_mp", "_3_mp", "_ms_mp"};
    static const std::vector<std::string> kLand{
        "_cnv_mp",     "_cnv_parts_mp",   "_1_cnv_mp",     "_1_cnv_parts_mp",
        "_2_cnv_mp",   "_2_cnv_parts_mp", "_4_cnv_mp",     "_4_cnv_parts_mp",
        "_cel_cnv_mp", "_st_mp",          "_wp_cnv_mp",    "_3_cnv_mp",
        "_ms_cnv_mp",  "_box_cnv_mp",     "_spots_cnv_mp", "_MLC_cnv_mp",
        "_5_cnv_mp",   "_5_cnv_parts_mp", "_6_cnv_mp",     "_6_cnv_parts_mp"};
    std::vector<Job> jobs;
    std::vector<std::string> names;
    const tables::Maps maps = tables::read_maps(folders.content);
    const fs::path pictures = folders.content / "pictures";
    for (const fs::path& file : files_below(folders.content / "maps", {".map"})) {
        const std::string name = file.stem().string();
        const int number = maps.drawn_in(name);
        const Sheets sheets = sheets_of(folders.content / "pictures", name);
        const std::string stem = (folders.assets / "data" / name).string();
        const bool world = name.starts_with("w0");
        Job job;
        job.name = "map " + name;
        job.inputs = files_of_map(file);
        job.inputs.insert(job.inputs.end(), {sheets.ground, sheets.things});
        for (const fs::path& shared : files_below(pictures, {".tiles", ".cast"})) {
            job.inputs.push_back(shared);
        }
        for (const std::string& ending : world ? kWorld : kLand) {
            job.outputs.push_back(stem + ending + ".bin");
        }
        job.outputs.push_back(stem + kPlacesEnding);
        job.outputs.push_back(stem + kReachedEnding);
        job.code = code_about("map");
        std::ranges::copy(
            code_files({"sheet.cpp", "sheet.h", "drawings.h", "../../src/field/map/spots.h",
                        "../../src/effects/map_air.h"}),
            std::back_inserter(job.code));
        job.make = [=] { make_map(folders, file, stem); };
        jobs.push_back(std::move(job));
        const std::string family = name.substr(0, 2);
        const fs::path baked = folders.assets / "pictures";
        const PaintedMap painted{baked / (family + "_map_png.png"),
                                 baked / (family + "_mapk_png.png"), stem, world};
        jobs.push_back(
            mini_map_job(folders, maps.maps[static_cast<std::size_t>(number)].small_map, painted));
        jobs.push_back(map_picture_job(folders, name, painted));
        jobs.push_back(marked_map_job(folders, file, number, painted));
        names.push_back(name);
    }
    for (const char* family : {"m0", "m1", "a0", "d0", "j0", "k0", "s0"}) {
        if (fs::exists(sheets_of(pictures, family).ground))
            jobs.push_back(tile_list_job(folders, family));
    }
    if (!names.empty()) jobs.push_back(contact_sheet_job(folders, names));
    return jobs;
}

}  // namespace bake
