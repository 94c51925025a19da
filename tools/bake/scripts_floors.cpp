#include <fstream>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_tiles.h"
#include "bake/scripts.h"

namespace bake {
namespace {

/// The kind of land of every pattern stands behind a head, the upper layers' behind the ground's.
constexpr std::size_t kLandsHead = 140;

int number_at(std::string_view file, std::size_t at) {
    return static_cast<unsigned char>(file[at]) | static_cast<unsigned char>(file[at + 1]) << 8;
}

}  // namespace

const Floors::Map& Floors::map(int number) {
    const auto [found, fresh] = maps_.try_emplace(number);
    if (!fresh) return found->second;
    const std::string& stem = stems_.maps.at(static_cast<std::size_t>(number)).stem;
    const std::string ending = number == 0 ? "_mp.bin" : "_cnv_mp.bin";
    const std::string cells = stem + ending, lands = stem + "_cel" + ending;
    asked_.insert({cells, lands});
    if (std::filesystem::exists(data_ / cells))
        found->second = {read_file(data_ / cells), read_file(data_ / lands)};
    return found->second;
}

Floors::Ground Floors::at(int number, int x, int y) {
    const Map& floor = map(number);
    if (floor.cells.empty()) return unknown;
    const int width = number_at(floor.cells, 0), height = number_at(floor.cells, 2);
    if (x < 0 || y < 0 || x >= width || y >= height) return outside;
    const std::size_t cell =
        4 + 2 * (static_cast<std::size_t>(y) * static_cast<std::size_t>(width) +
                 static_cast<std::size_t>(x));
    const std::size_t land = kLandsHead + static_cast<std::size_t>(number_at(floor.cells, cell));
    const int kind = land < floor.lands.size() ? floor.lands[land] : int{kWall};
    if (low_walls(kind)) return in_thing;
    return kind == kWall || kind == kSea ? blocked : open;
}

Corners Floors::corners(int number) {
    Corners all;
    if (number < 0) return all;
    const std::string places =
        stems_.maps.at(static_cast<std::size_t>(number)).stem + "_places.txt";
    asked_.insert(places);
    std::ifstream in(data_ / places);
    std::string name;
    for (int x, y; in >> x >> y && std::getline(in >> std::ws, name);) all[name] = {x, y};
    return all;
}

std::string Floors::asked() const {
    std::string all;
    for (const std::string& file : asked_) all += "ground 0 " + file + "\n";
    return all;
}

void Local::check_place(const ScriptLine& line, int on, int x, int y, bool needs_room,
                        bool feet_free) const {
    if (!names.floors || on < 0) return;
    const Floors::Ground ground = names.floors->at(on, x, y);
    const std::string place = std::to_string(x) + " " + std::to_string(y);
    if (ground == Floors::outside) script_error(line, place + " lies beyond the edge of the map");
    if (ground == Floors::blocked && needs_room) script_error(line, "nobody can stand at " + place);
    if (ground == Floors::in_thing && feet_free)
        script_error(line, "whoever stands at " + place + " has their feet in a thing of the map");
}

}  // namespace bake
