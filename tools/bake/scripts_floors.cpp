#include <deque>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_tiles.h"
#include "bake/scripts.h"
#include "field/actors/shapes.h"
#include "field/map/views.h"

namespace bake {
namespace {

using namespace seirinki;

/// The length of the header in a file of land kinds. It is followed by the kind of land of every
/// pattern: first those of the ground, then those of the upper layers.
constexpr std::size_t kLandsHead = 140;
constexpr char kNoFloor = '\xff';  ///< the level of cells without a floor

int number_at(std::string_view file, std::size_t at) {
    return static_cast<unsigned char>(file[at]) | static_cast<unsigned char>(file[at + 1]) << 8;
}

}  // namespace

const Floors::Map& Floors::map(int number) {
    const auto [found, fresh] = maps_.try_emplace(number);
    if (!fresh) return found->second;
    const std::string& stem = stems_.maps.at(static_cast<std::size_t>(number)).stem;
    const std::string ending = number == 0 ? "_mp.bin" : "_cnv_mp.bin";
    const std::string cells = stem + ending, lands = stem + "_cel" + ending,
                      levels = stem + "_3" + ending;
    asked_.insert({cells, lands, levels});
    if (std::filesystem::exists(data_ / cells))
        found->second = {read_file(data_ / cells), read_file(data_ / lands),
                         read_file(data_ / levels)};
    return found->second;
}

/// Returns the index of a cell, or nothing if it is outside the map.
std::optional<std::size_t> Floors::Map::cell(int x, int y) const {
    const int width = number_at(cells, 0), height = number_at(cells, 2);
    if (x < 0 || y < 0 || x >= width || y >= height) return std::nullopt;
    return static_cast<std::size_t>(y * width + x);
}

int Floors::Map::land(std::size_t cell) const {
    const std::size_t land = kLandsHead + static_cast<std::size_t>(number_at(cells, 4 + 2 * cell));
    return land < lands.size() ? lands[land] : int{kWall};
}

Floors::Ground Floors::at(int number, int x, int y) {
    const Map& floor = map(number);
    if (floor.cells.empty()) return unknown;
    const std::optional<std::size_t> cell = floor.cell(x, y);
    if (!cell) return outside;
    const int kind = floor.land(*cell);
    if (low_walls(kind)) return in_thing;
    return kind == kWall || kind == kSea ? blocked : open;
}

namespace {

/// Whether a wall that fills part of a cell stops one corner of a character, by the same rules as
/// field/actors/obstacles.cpp.
bool stops(int land, const CornerWay& way, const Body& body, Dot cell, int step) {
    if (land == kWall) return true;
    if (land < kHalfWalls || land > kWall) return false;
    const int kind = land - kHalfWalls;
    if (kind < 4) return wall_blocks(static_cast<Side>(kind), way, cell, step);
    if (kind >= 8) return piece_blocks(kind - 8, body, cell, step);
    return wall_blocks(kind < 6 ? Side::top : Side::bottom, way, cell, step) ||
           wall_blocks(kind % 2 ? Side::right : Side::left, way, cell, step);
}

/// Simulates walking from a place, step by step. The longer steps of a running party needn't be
/// simulated: if the party can walk away, it can also run away, because the game corrects its
/// position (`ply_pos_correct`).
class Walk {
  public:
    using Land = std::function<int(int x, int y)>;
    Walk(Land land, int height) : land_(std::move(land)), height_(height) {}

    /// Whether the party can walk around after starting at `from`.
    bool leads_on(Dot from) {
        // The number of cells that the party must be able to reach. With fewer, it is stuck in a
        // corner. Closed rooms of this size are allowed, because scenes may lock the party up.
        constexpr std::size_t kRoom = 4;
        begin(from);
        std::set<std::pair<int, int>> cells;
        for (; !next_.empty() && cells.size() < kRoom; next_.pop_front()) {
            const Dot at = next_.front();
            cells.emplace(at.x / kCell, at.y / kCell);
            for (int facing = 0; facing < 4; ++facing) {
                const Step way = step_towards(facing);
                const Dot to{at.x + way.x * kStep, at.y + way.y * kStep};
                free(at, to, facing) ? go(to) : slide(at, way);
            }
        }
        return cells.size() == kRoom;
    }

    static constexpr int kStep = kCell / pace::walks;

  private:
    void go(Dot at) {
        if (seen_.emplace(at.x, at.y).second) next_.push_back(at);
    }
    /// First moves the party onto the grid of its steps, wherever there is room.
    void begin(Dot from) {
        constexpr int kUp = 1, kDown = 3;
        const int x = on_grid(from.x, kStep), y = on_grid(from.y, kStep);
        const int right = from.x == x ? 0 : kStep, down = from.y == y ? 0 : kStep;
        for (const Dot at :
             {Dot{x, y}, Dot{x + right, y}, Dot{x, y + down}, Dot{x + right, y + down}})
            if (free(from, at, kUp) && free(from, at, kDown)) go(at);
        if (next_.empty()) go(from);
    }
    /// Slides around the corner of a wall to where the path continues.
    void slide(Dot from, Step way) {
        constexpr int kFurthest = 48;
        for (const int side : {1, -1}) {
            for (int far = kStep; far <= kFurthest; far += kStep) {
                const int x = std::abs(way.y) * side * far, y = std::abs(way.x) * side * far;
                const Dot beside{on_grid(from.x + x, kStep), on_grid(from.y + y, kStep)};
                const Dot ahead{beside.x + way.x * kStep, beside.y + way.y * kStep};
                if (fits(from, ahead, {0, 1, 2, 3})) return go(beside);
            }
        }
    }
    bool free(Dot from, Dot to, int facing) const {
        constexpr std::array<int, 2> kLeading[] = {{1, 3}, {0, 1}, {2, 0}, {3, 2}};
        return fits(from, to, {kLeading[facing][0], kLeading[facing][1]});
    }
    /// Whether a wall stops none of these corners when a character moves from `from` to `to`.
    bool fits(Dot from, Dot to, std::initializer_list<int> corners) const {
        const Body before{from.x, from.y, kCell, height_}, body{to.x, to.y, kCell, height_};
        return std::ranges::none_of(corners, [&](int corner) {
            const Dot at = body.corner(corner), cell{at.x / kCell, at.y / kCell};
            return at.x < 0 || at.y < 0 ||
                   stops(land_(cell.x, cell.y), {corner, before.corner(corner), at}, body,
                         {cell.x * kCell, cell.y * kCell}, kStep);
        });
    }

    Land land_;
    int height_;  ///< height of the party, see `ResetAtrSizePlayer`
    std::set<std::pair<int, int>> seen_;
    std::deque<Dot> next_;
};

}  // namespace

bool Floors::leads_on(int number, int x, int y) {
    const Map& floor = map(number);
    const auto land_at = [&](int mx, int my) {
        const std::optional<std::size_t> cell = floor.cell(mx, my);
        const bool there = cell && floor.levels[4 + *cell] != kNoFloor;
        return there ? floor.land(*cell) : int{kWall};
    };
    constexpr int kHeights[] = {kCell, kCell - Walk::kStep};  // differs between walking and running
    return floor.cells.empty() || std::ranges::all_of(kHeights, [&](int height) {
               return Walk(land_at, height).leads_on({x, y});
           });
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
    if (ground == Floors::outside) script_error(line, place + " is outside the map");
    if (ground == Floors::blocked && needs_room) script_error(line, "nobody can stand at " + place);
    if (ground == Floors::in_thing && feet_free)
        script_error(line, "a person at " + place + " would stand inside a thing of the map");
}

void Local::check_way_on(const ScriptLine& line, int on, int x, int y) const {
    if (!names.floors || on < 0 || names.floors->leads_on(on, x, y)) return;
    std::ostringstream place;
    place << 1.0 * x / kCell << ' ' << 1.0 * y / kCell;
    script_error(line, "this leaves the party at " + place.str() + ", where it is stuck");
}

}  // namespace bake
