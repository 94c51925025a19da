#include <algorithm>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_compiler.h"
#include "bake/maps_mini.h"

// Maps, as text that people draw (see docs/maps.md), become the data files that the game reads.

namespace bake {

char letter_at(const MapText& map, int x, int y) {
    return map.rows[std::clamp(y, 0, map.height() - 1)][std::clamp(x, 0, map.width() - 1)];
}

const Tile& ground_tile(const MapText& map, const Tiles& ground, int x, int y) {
    const char c = letter_at(map, x, y);
    const auto letter = map.letters.find(c);
    if (letter == map.letters.end()) fail_at(x, y, std::string("no tile for the letter ") + c);
    const auto tile = ground.find(letter->second.tile);
    if (tile == ground.end()) fail_at(x, y, "the ground has no tile " + letter->second.tile);
    return tile->second;
}

void fail_at(int x, int y, const std::string& why) {
    throw std::runtime_error("at " + std::to_string(x) + ", " + std::to_string(y) + ": " + why);
}

void add16(std::string& file, int value) {
    file += static_cast<char>(value & 255);
    file += static_cast<char>(value >> 8 & 255);
}

std::string grid_file(const MapText& map, const std::vector<Marked>& areas) {
    std::string file;
    add16(file, map.width());
    add16(file, map.height());
    file.resize(4 + std::size_t(map.width()) * map.height());
    for (const auto& [number, place] : areas) {
        for (int y = place.y; y < place.y + place.height; ++y) {
            const std::size_t row = 4 + std::size_t(y) * map.width() + place.x;
            std::fill_n(file.begin() + static_cast<long>(row), place.width,
                        static_cast<char>(number));
        }
    }
    return file;
}

namespace {

/// Levels, and the marks of the small map in the same file.
std::string levels_file(const MapText& map) {
    constexpr int kFirstIcon = 16;
    std::vector<Marked> all = map.levels;
    for (const Marked& icon : map.icons) all.push_back({kFirstIcon + icon.number, icon.place});
    return grid_file(map, all);
}

MapFiles compile(const fs::path& file, const Tiles& ground, const Tiles& things, bool world) {
    const MapText map = read_map(file);
    try {
        MapFiles files = (world ? compile_world : compile_land)(map, ground, things);
        files[world ? "_3_mp" : "_3_cnv_mp"] = levels_file(map);
        files[world ? "_ms_mp" : "_ms_cnv_mp"] = grid_file(map, map.monsters);
        return files;
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(file.string() + " " + error.what());
    }
}

/// What the map says of its small picture. Whether the map is sound is the business of its own job.
std::string mini_map_of(const fs::path& file) {
    try {
        return read_map(file).mini_map;
    } catch (const std::runtime_error&) {
        return "";
    }
}

}  // namespace

std::vector<Job> map_jobs(const Folders& folders) {
    static const std::vector<std::string> kWorld{"_mp", "_1_mp", "_cel_mp", "_3_mp", "_ms_mp"};
    static const std::vector<std::string> kLand{
        "_cnv_mp",         "_cnv_parts_mp", "_1_cnv_mp",       "_1_cnv_parts_mp", "_2_cnv_mp",
        "_2_cnv_parts_mp", "_4_cnv_mp",     "_4_cnv_parts_mp", "_cel_cnv_mp",     "_st_mp",
        "_wp_cnv_mp",      "_3_cnv_mp",     "_ms_cnv_mp"};
    std::vector<Job> jobs;
    const fs::path pictures = folders.content / "pictures";
    for (const fs::path& file : files_below(folders.content / "maps", {".map"})) {
        // A map is drawn with the sheets of its family: "m0_map03" belongs to "m0".
        const std::string name = file.stem().string(), family = name.substr(0, 2);
        const fs::path ground = pictures / (family + "_map_png.sheet");
        const fs::path things = pictures / (family + "_mapk_png.sheet");
        const std::string stem = (folders.assets / "data" / name).string();
        const bool world = family == "w0";
        Job job;
        job.name = "map " + name;
        job.inputs = {file, ground, things};
        for (const fs::path& shared : files_below(pictures, {".tiles", ".cast"})) {
            job.inputs.push_back(shared);
        }
        for (const std::string& ending : world ? kWorld : kLand) {
            job.outputs.push_back(stem + ending + ".bin");
        }
        job.code = code_files({"maps.cpp", "map_text.cpp", "map_tiles.cpp", "map_land.cpp",
                               "map_world.cpp", "map_ways.cpp", "map_compiler.h", "sheet.cpp"});
        job.make = [=] {
            for (const auto& [ending, bytes] :
                 compile(file, read_tiles(ground), read_tiles(things), world)) {
                write_file(stem + ending + ".bin", bytes);
            }
        };
        jobs.push_back(std::move(job));
        if (const std::string picture = mini_map_of(file); !picture.empty()) {
            jobs.push_back(
                mini_map_job(folders, picture, stem, family + "_map_png", family + "_mapk_png"));
        }
    }
    return jobs;
}

}  // namespace bake
