#include <algorithm>
#include <array>
#include <iterator>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_compiler.h"
#include "bake/map_pictures.h"
#include "bake/map_units.h"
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

void fail_at(int x, int y, const std::string& message) {
    throw std::runtime_error("at " + std::to_string(x) + ", " + std::to_string(y) + ": " + message);
}

void append_int16(std::string& file, int value) {
    file += static_cast<char>(value & 255);
    file += static_cast<char>(value >> 8 & 255);
}

std::string grid_file(const MapText& map, const std::vector<NumberedArea>& areas,
                      int default_value) {
    std::string file;
    append_int16(file, map.width());
    append_int16(file, map.height());
    const std::size_t header_size = file.size();
    file.resize(header_size + std::size_t(map.width()) * map.height(),
                static_cast<char>(default_value));
    for (const auto& [number, place, line] : areas) {
        for (int y = place.y; y < place.y + place.height; ++y) {
            const std::size_t row = header_size + std::size_t(y) * map.width() + place.x;
            std::fill_n(file.begin() + static_cast<long>(row), place.width,
                        static_cast<char>(number));
        }
    }
    return file;
}

int MapText::level_at(int x, int y) const {
    int level = 1;
    for (const auto& [number, place, line] : levels) {
        if (place.contains(x, y)) level = number;
    }
    return level;
}

bool MapText::is_crossing(int x, int y) const {
    return std::ranges::any_of(crossings, [&](const Box& bridge) { return bridge.contains(x, y); });
}

bool MapText::is_empty(int x, int y) const {
    const bool inside = x >= 0 && y >= 0 && x < width() && y < height();
    return !inside || letters.at(rows[y][x]).tile == "void";
}

bool MapText::has_door_down(int x, int y) const {
    return std::ranges::any_of(doors, [&](const Door& door) {
        return door.facing == kFacesDown && door.bounds.contains(x, y);
    });
}

bool MapText::is_gap_in_front_wall(int x, int y) const {
    // The wall at the lower edge of a floor is drawn on the empty cells below the floor.
    const auto has_wall_beside = [&](int direction) {
        int column = x + direction;
        while (has_door_down(column, y)) column += direction;
        return is_empty(column, y) && !is_empty(column, y - 1);
    };
    return has_wall_beside(-1) && has_wall_beside(1);
}

namespace {

bool is_world_map(const std::string& name) { return name.starts_with("w0"); }

constexpr const char* kPlacesSuffix = "_places.txt";    // read by scripts_floors.cpp
constexpr const char* kReachedSuffix = "_reached.txt";  // read by tools/capture-maps

/// Returns the file with the map's levels and the icons of the small map. Bridges are stored as
/// their level plus ten.
std::string levels_file(const MapText& map) {
    constexpr int kFirstIcon = 16, kBridge = 10;
    std::vector<NumberedArea> all{{1, {0, 0, map.width(), map.height()}, 0}};
    all.insert(all.end(), map.levels.begin(), map.levels.end());
    for (const Box& bridge : map.crossings)
        all.push_back({kBridge + map.level_at(bridge.x, bridge.y), bridge, 0});
    for (const NumberedArea& icon : map.icons)
        all.push_back({kFirstIcon + icon.number, icon.bounds, icon.line});
    return grid_file(map, all);
}

/// Makes doorways and gates clickable in their full drawn size.
void add_clickable_openings(MapText& map, const Tiles& objects) {
    constexpr std::string_view kOpenings[] = {
        "doorway", "cave-doorway", "gate",    "stairs",
        "arch",    "ladder",       "wardrobe"};  // wardrobes are used as doors in a castle
    for (const MapObject& object : map.objects) {
        const auto tile = objects.find(object.name);
        if (std::ranges::count(kOpenings, object.name) == 0 || tile == objects.end()) continue;
        map.effects.push_back(
            {.kind = MapEffect::doorway,
             .bounds = {object.x, object.y, tile->second.width, tile->second.height}});
    }
}

/// The part of an effect in the map's file whose meaning depends on the kind of effect. The game
/// reads it in field/map/map_effects.cpp.
struct EffectValues {
    std::array<int, 4> bytes{};  ///< only the lowest byte of each number is stored
    int flag = 0;                ///< 16 bits
};

EffectValues values_of(const MapEffect& effect) {
    switch (effect.kind) {
        case MapEffect::light:  // positions in half cells don't fit into a byte
            return {{effect.bounds.x >> 8, effect.bounds.y >> 8, effect.type, effect.is_pulsating},
                    effect.is_dark_edge};
        case MapEffect::doorway:
            return {{effect.bounds.x >> 8, effect.bounds.y >> 8}};
        case MapEffect::tint:
            return {{effect.tint_colour >> 16, effect.tint_colour >> 8, effect.tint_colour,
                     effect.tint_percent},
                    effect.is_tint_additive};
        case MapEffect::weather:
        case MapEffect::vignette:
            return {{0, 0, effect.type}};
        case MapEffect::reflecting:
        case MapEffect::soft:
            return {{0, 0, effect.letter, effect.depth}, effect.is_water};
        case MapEffect::hidden:
            return {{}, effect.flag};
        case MapEffect::floating:
            return {};
        case MapEffect::floor:
            return {{effect.to_x, effect.to_y, effect.speed, effect.wait_frames}, effect.flag};
        case MapEffect::rail:
        case MapEffect::fall:
        case MapEffect::secret:
            return {{effect.to_x, effect.to_y}};
    }
    return {};
}

/// Returns the file with the map's places that have an effect: the number of places, followed by 13
/// bytes for each.
std::string map_effects_file(const MapText& map) {
    std::string file;
    append_int16(file, static_cast<int>(map.effects.size()));
    for (const MapEffect& effect : map.effects) {
        const auto& [x, y, width, height] = effect.bounds;
        const auto [bytes, flag] = values_of(effect);
        for (const int value : {int{effect.kind}, x, y, width, height, bytes[0], bytes[1], bytes[2],
                                bytes[3], effect.from_quest, effect.until_quest})
            file += static_cast<char>(value);
        append_int16(file, flag);
    }
    return file;
}

/// Returns the cells of the map's treasure boxes, by box number, with two bytes each.
std::string boxes_file(const MapText& map) {
    std::string file;
    for (const TreasureBox& box : map.boxes) {
        const auto at = 2 * static_cast<std::size_t>(std::clamp(box.number, 0, 255));
        file.resize(std::max(file.size(), at + 2));
        file[at] = static_cast<char>(box.x);
        file[at + 1] = static_cast<char>(box.y);
    }
    return file;
}

/// Returns the names of rooms and other places with their upper left corners, for the map's script.
std::string places_file(const MapText& map) {
    std::string text;
    for (const auto& [name, place] : map.named_places)
        text += std::to_string(place.x) + " " + std::to_string(place.y) + " " + name + "\n";
    return text;
}

/// Returns all land cells of the world map, because ships and the airship take the party to every
/// shore.
std::set<std::pair<int, int>> open_cells(const MapText& map, const Tiles& ground,
                                         const Tiles& objects) {
    std::set<std::pair<int, int>> cells;
    for (int y = 0; y < map.height(); ++y) {
        for (int x = 0; x < map.width(); ++x) {
            const int land = ground_tile(map, ground, x, y).terrain;
            if (land != kSea && land != kWall) cells.emplace(x, y);
        }
    }
    for (const MapObject& object : map.objects) {
        const auto tile = objects.find(object.name);
        if (tile == objects.end() || tile->second.terrain != kWall) continue;
        for (int i = 0; i < tile->second.width * tile->second.height; ++i)
            cells.erase({to_cell(object.x) + i % tile->second.width,
                         to_cell(object.y) + i / tile->second.width});
    }
    return cells;
}

/// Returns the cells where the party can stand. Cells of doors are left out, because stepping into
/// a door takes the party elsewhere.
std::string reachable_cells_file(const MapText& map) {
    std::string text;
    for (const auto& [x, y] : map.reachable_cells) {
        const auto leads_away = [&](const Door& door) { return door.bounds.contains(x, y); };
        if (std::ranges::none_of(map.doors, leads_away))
            text += std::to_string(x) + " " + std::to_string(y) + "\n";
    }
    return text;
}

std::string error_text(const fs::path& file, const std::vector<MapError>& errors) {
    std::string text;
    for (const MapError& error : errors) {
        text += (text.empty() ? "" : "\n") + file.string();
        if (error.line) text += ":" + std::to_string(error.line);
        text += ": " + error.message;
        if (error.bounds.width)
            text += " (cell " + std::to_string(error.bounds.x) + " " +
                    std::to_string(error.bounds.y) + ")";
    }
    return text;
}

/// Writes all files that can be written, so that there is an image even of a map with errors, and
/// then reports the errors.
void bake_map(const Folders& folders, const fs::path& file, const std::string& file_prefix) {
    const std::string name = file.stem().string();
    const Sheets sheets = sheets_of(folders.content / "pictures", name);
    const Tiles ground = read_tiles(sheets.ground), objects = read_tiles(sheets.objects);
    MapText map = read_map(file, ground, objects);
    const bool is_world = is_world_map(name);
    MapFiles files;
    try {
        files = is_world ? compile_world(map, ground, objects) : compile_land(map, ground, objects);
    } catch (const std::runtime_error& error) {
        map.errors.push_back({0, error.what(), {}});
    }
    if (is_world) map.reachable_cells = open_cells(map, ground, objects);
    constexpr int kNoMonsters = -1;
    const std::string ending = is_world ? "_mp" : "_cnv_mp";
    files["_3" + ending] = levels_file(map);
    files["_ms" + ending] = grid_file(map, map.monsters, kNoMonsters);
    if (!is_world) {
        files["_box_cnv_mp"] = boxes_file(map);
        add_lamp_lights(map, objects);
        limit_lights(map, ground);
        make_boats_bob(map, objects);
        split_surfaces(map, ground);
        add_clickable_openings(map, objects);
        files["_spots_cnv_mp"] = map_effects_file(map);
    }
    for (const auto& [suffix, bytes] : files) write_file(file_prefix + suffix + ".bin", bytes);
    write_file(file_prefix + kPlacesSuffix, places_file(map));
    write_file(file_prefix + kReachedSuffix, reachable_cells_file(map));
    if (!map.errors.empty()) throw std::runtime_error(error_text(file, map.errors));
}

/// Creates the job that converts a map to its data files, whose paths begin with `file_prefix`.
Job map_job(const Folders& folders, const fs::path& file, const std::string& file_prefix) {
    static const std::vector<std::string> kWorldFiles{"_mp",      // ground
                                                      "_1_mp",    // things
                                                      "_cel_mp",  // kinds of land
                                                      "_3_mp",    // levels
                                                      "_ms_mp"};  // monsters
    static const std::vector<std::string> kMapFiles{
        "_cnv_mp",      "_cnv_parts_mp",    // ground
        "_1_cnv_mp",    "_1_cnv_parts_mp",  // things
        "_4_cnv_mp",    "_4_cnv_parts_mp",  // things in front of others
        "_2_cnv_mp",    "_2_cnv_parts_mp",  // roofs
        "_MLC_cnv_mp",                      // bridges that characters can also walk under
        "_5_cnv_mp",    "_5_cnv_parts_mp",  // ground of these bridges
        "_6_cnv_mp",    "_6_cnv_parts_mp",  // things on these bridges
        "_cel_cnv_mp",                      // kinds of land
        "_3_cnv_mp",                        // levels
        "_st_mp",                           // areas
        "_wp_cnv_mp",                       // doors
        "_ms_cnv_mp",                       // monsters
        "_box_cnv_mp",                      // treasure boxes
        "_spots_cnv_mp"};                   // places with an effect
    const std::string name = file.stem().string();
    const fs::path pictures = folders.content / "pictures";
    const Sheets sheets = sheets_of(pictures, name);
    Job job;
    job.name = "map " + name;
    job.inputs = map_source_files(file);
    job.inputs.insert(job.inputs.end(), {sheets.ground, sheets.objects});
    std::ranges::copy(files_below(pictures, {".tiles", ".cast"}), std::back_inserter(job.inputs));
    for (const std::string& ending : is_world_map(name) ? kWorldFiles : kMapFiles)
        job.outputs.push_back(file_prefix + ending + ".bin");
    job.outputs.push_back(file_prefix + kPlacesSuffix);
    job.outputs.push_back(file_prefix + kReachedSuffix);
    job.code = code_files_with_prefix("map");
    std::ranges::copy(
        code_files({"sheet.cpp", "sheet.h", "drawings.h", "../../src/field/actors/terrain.h",
                    "../../src/field/map/map_effects.h", "../../src/effects/map_lights.h",
                    "../../src/effects/map_weather.h"}),
        std::back_inserter(job.code));
    job.run = [=] { bake_map(folders, file, file_prefix); };
    return job;
}

}  // namespace

void check_map_paths(const fs::path& content, const std::string& name,
                     std::vector<Obstacle>& people, std::vector<Gate>& gates) {
    const Sheets sheets = sheets_of(content / "pictures", name);
    const Tiles ground = read_tiles(sheets.ground), objects = read_tiles(sheets.objects);
    MapText map = read_map(content / "maps" / (name + ".map"), ground, objects);
    map.people = std::move(people);
    map.gates = std::move(gates);
    try {
        compile_land(map, ground, objects);  // stores the results in `people` and `gates`
    } catch (const std::runtime_error&) {
        // This error is reported when the map itself is baked.
    }
    people = std::move(map.people);
    gates = std::move(map.gates);
}

std::vector<Job> map_jobs(const Folders& folders) {
    std::vector<Job> jobs;
    std::vector<std::string> names;
    const tables::Maps maps = tables::read_maps(folders.content);
    for (const fs::path& file : files_below(folders.content / "maps", {".map"})) {
        const std::string name = file.stem().string();
        const int number = maps.map_with_stem(name);
        const std::string file_prefix = (folders.assets / "data" / name).string();
        jobs.push_back(map_job(folders, file, file_prefix));
        const std::string family = name.substr(0, 2);
        const fs::path baked = folders.assets / "pictures";
        const MapPainter painted{baked / (family + "_map_png.png"),
                                 baked / (family + "_mapk_png.png"), file_prefix,
                                 is_world_map(name)};
        jobs.push_back(
            mini_map_job(folders, maps.maps[static_cast<std::size_t>(number)].small_map, painted));
        jobs.push_back(map_picture_job(folders, name, painted));
        jobs.push_back(marked_map_job(folders, file, number, painted));
        names.push_back(name);
    }
    for (const char* family : {"m0", "m1", "a0", "d0", "j0", "k0", "s0"}) {
        if (fs::exists(sheets_of(folders.content / "pictures", family).ground))
            jobs.push_back(tile_list_job(folders, family));
    }
    if (!names.empty()) jobs.push_back(contact_sheet_job(folders, names));
    return jobs;
}

}  // namespace bake
