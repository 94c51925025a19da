#include <deque>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "bake/baker.h"
#include "bake/map_tiles.h"
#include "bake/scripts.h"
#include "field/actors/partial_walls.h"
#include "field/map/views.h"

namespace bake {
namespace {

using namespace seirinki;

/// The length of the header in a file of land kinds. It is followed by the kind of land of every
/// pattern: first those of the ground, then those of the upper layers.
constexpr std::size_t kLandFileHeader = 140;
constexpr std::size_t kCellsHeader = 4;  ///< bytes of the width and height before a map's cells
constexpr char kNoFloor = '\xff';        ///< the level of cells without a floor

int int16_at(std::string_view file, std::size_t at) {
    return static_cast<unsigned char>(file[at]) | static_cast<unsigned char>(file[at + 1]) << 8;
}

}  // namespace

const Floors::Map& Floors::map(int number) {
    const auto [found, is_new] = maps_.try_emplace(number);
    if (!is_new) return found->second;
    const std::string& stem = map_info_.maps.at(static_cast<std::size_t>(number)).stem;
    const std::string ending = number == 0 ? "_mp.bin" : "_cnv_mp.bin";
    const std::string cells = stem + ending, lands = stem + "_cel" + ending,
                      levels = stem + "_3" + ending;
    used_files_.insert({cells, lands, levels});
    if (std::filesystem::exists(data_ / cells))
        found->second = {read_file(data_ / cells), read_file(data_ / lands),
                         read_file(data_ / levels)};
    return found->second;
}

/// Returns the index of a cell, or nothing if it is outside the map.
std::optional<std::size_t> Floors::Map::cell(int x, int y) const {
    const int width = int16_at(cells, 0), height = int16_at(cells, 2);
    if (x < 0 || y < 0 || x >= width || y >= height) return std::nullopt;
    return static_cast<std::size_t>(y * width + x);
}

int Floors::Map::terrain(std::size_t cell) const {
    const std::size_t land =
        kLandFileHeader + static_cast<std::size_t>(int16_at(cells, kCellsHeader + 2 * cell));
    return land < terrains.size() ? terrains[land] : int{kWall};
}

Floors::Ground Floors::ground_at(int number, int x, int y) {
    const Map& floor = map(number);
    if (floor.cells.empty()) return unknown;
    const std::optional<std::size_t> cell = floor.cell(x, y);
    if (!cell) return outside;
    const int kind = floor.terrain(*cell);
    if (has_low_walls(kind)) return in_thing;
    return kind == kWall || kind == kSea ? blocked : open;
}

namespace {

/// Whether a wall that fills part of a cell stops one corner of a character, by the same rules as
/// field/actors/obstacles.cpp.
bool blocks_corner(int land, const CornerMove& way, const PixelRect& body, PixelPosition cell,
                   int step) {
    if (land == kWall) return true;
    if (land < kHalfWalls || land > kWall) return false;
    // Walls along one side of a cell are followed by those along two sides and in one corner.
    constexpr int kFirstAngle = kHalfWalls + 4, kFirstQuarter = kHalfWalls + 8;
    if (land < kFirstAngle)
        return wall_blocks(static_cast<Side>(land - kHalfWalls), way, cell, step);
    if (land >= kFirstQuarter) return quarter_wall_blocks(land - kFirstQuarter, body, cell, step);
    const int corner = land - kFirstAngle;
    return wall_blocks(corner < 2 ? Side::top : Side::bottom, way, cell, step) ||
           wall_blocks(corner % 2 ? Side::right : Side::left, way, cell, step);
}

/// Simulates walking from a place, step by step. The longer steps of a running party needn't be
/// simulated: if the party can walk away, it can also run away, because the game corrects its
/// position (`ply_pos_correct`).
class WalkSimulation {
  public:
    using Land = std::function<int(int x, int y)>;
    WalkSimulation(Land land, int height) : land_(std::move(land)), height_(height) {}

    /// Whether the party can walk around after starting at `from`.
    bool can_walk_away(PixelPosition from) {
        // The number of cells that the party must be able to reach. With fewer, it is stuck in a
        // corner. Closed rooms of this size are allowed, because scenes may lock the party up.
        constexpr std::size_t kMinCells = 4;
        snap_to_grid(from);
        std::set<std::pair<int, int>> cells;
        for (; !queue_.empty() && cells.size() < kMinCells; queue_.pop_front()) {
            const PixelPosition at = queue_.front();
            cells.emplace(at.x / kCellSize, at.y / kCellSize);
            for (int facing = 0; facing < 4; ++facing) {
                const Direction direction = direction_of(facing);
                const PixelPosition to{at.x + direction.x * kStep, at.y + direction.y * kStep};
                if (is_free(at, to, facing))
                    visit(to);
                else
                    slide_around_corner(at, direction);
            }
        }
        return cells.size() == kMinCells;
    }

    static constexpr int kStep = kCellSize / frames_per_cell::walking;

  private:
    void visit(PixelPosition at) {
        if (visited_.emplace(at.x, at.y).second) queue_.push_back(at);
    }
    /// First moves the party onto the grid of its steps, wherever there is room.
    void snap_to_grid(PixelPosition from) {
        constexpr int kUp = 1, kDown = 3;
        const int x = round_down(from.x, kStep), y = round_down(from.y, kStep);
        const int right = from.x == x ? 0 : kStep, down = from.y == y ? 0 : kStep;
        for (const PixelPosition at :
             {PixelPosition{x, y}, PixelPosition{x + right, y}, PixelPosition{x, y + down},
              PixelPosition{x + right, y + down}})
            if (is_free(from, at, kUp) && is_free(from, at, kDown)) visit(at);
        if (queue_.empty()) visit(from);
    }
    /// Slides around the corner of a wall to where the path continues.
    void slide_around_corner(PixelPosition from, Direction direction) {
        constexpr int kMaxSlide = 48;
        for (const int side : {1, -1}) {
            for (int distance = kStep; distance <= kMaxSlide; distance += kStep) {
                const int x = std::abs(direction.y) * side * distance,
                          y = std::abs(direction.x) * side * distance;
                const PixelPosition candidate{round_down(from.x + x, kStep),
                                              round_down(from.y + y, kStep)};
                const PixelPosition ahead{candidate.x + direction.x * kStep,
                                          candidate.y + direction.y * kStep};
                if (can_stand(from, ahead, {0, 1, 2, 3})) return visit(candidate);
            }
        }
    }
    /// Whether a character can walk from `from` to `to`. Only its two front corners count.
    bool is_free(PixelPosition from, PixelPosition to, int facing) const {
        // By facing. 0 = upper left, 1 = upper right, 2 = lower left, 3 = lower right corner.
        constexpr std::array<int, 2> kLeading[] = {{1, 3}, {0, 1}, {2, 0}, {3, 2}};
        return can_stand(from, to, {kLeading[facing][0], kLeading[facing][1]});
    }
    /// Whether a wall stops none of these corners when a character moves from `from` to `to`.
    bool can_stand(PixelPosition from, PixelPosition to, std::initializer_list<int> corners) const {
        const PixelRect before{from.x, from.y, kCellSize, height_},
            body{to.x, to.y, kCellSize, height_};
        return std::ranges::none_of(corners, [&](int corner) {
            const PixelPosition at = body.corner(corner), cell{at.x / kCellSize, at.y / kCellSize};
            return at.x < 0 || at.y < 0 ||
                   blocks_corner(land_(cell.x, cell.y), {corner, before.corner(corner), at}, body,
                                 {cell.x * kCellSize, cell.y * kCellSize}, kStep);
        });
    }

    Land land_;
    int height_;  ///< height of the party, see `ResetAtrSizePlayer`
    std::set<std::pair<int, int>> visited_;
    std::deque<PixelPosition> queue_;
};

}  // namespace

bool Floors::can_walk_away(int number, int x, int y) {
    const Map& floor = map(number);
    const auto terrain_at = [&](int mx, int my) {
        const std::optional<std::size_t> cell = floor.cell(mx, my);
        const bool has_floor = cell && floor.levels[kCellsHeader + *cell] != kNoFloor;
        return has_floor ? floor.terrain(*cell) : int{kWall};
    };
    constexpr int kHeights[] = {
        kCellSize, kCellSize - WalkSimulation::kStep};  // differs between walking and running
    return floor.cells.empty() || std::ranges::all_of(kHeights, [&](int height) {
               return WalkSimulation(terrain_at, height).can_walk_away({x, y});
           });
}

RoomCorners Floors::corners(int number) {
    RoomCorners all;
    if (number < 0) return all;
    const std::string file_name =
        map_info_.maps.at(static_cast<std::size_t>(number)).stem + "_places.txt";
    used_files_.insert(file_name);
    std::ifstream in(data_ / file_name);
    std::string name;
    for (int x, y; in >> x >> y && std::getline(in >> std::ws, name);) all[name] = {x, y};
    return all;
}

std::string Floors::used_files() const {
    std::string all;
    for (const std::string& file : used_files_) all += "ground 0 " + file + "\n";
    return all;
}

void LocalNames::check_position(const ScriptLine& line, int map_id, int x, int y,
                                Footing footing) const {
    if (!names.floors || map_id < 0) return;
    const Floors::Ground ground = names.floors->ground_at(map_id, x, y);
    const std::string position = std::to_string(x) + " " + std::to_string(y);
    if (ground == Floors::outside) script_error(line, position + " is outside the map");
    if (ground == Floors::blocked && footing != Footing::none)
        script_error(line, "nobody can stand at " + position);
    if (ground == Floors::in_thing && footing == Footing::free_feet)
        script_error(line, "a person at " + position + " would stand inside a thing of the map");
}

void LocalNames::check_not_stuck(const ScriptLine& line, int map_id, int x, int y) const {
    if (!names.floors || map_id < 0 || names.floors->can_walk_away(map_id, x, y)) return;
    std::ostringstream position;
    position << 1.0 * x / kCellSize << ' ' << 1.0 * y / kCellSize;
    script_error(line, "this leaves the party at " + position.str() + ", where it is stuck");
}

}  // namespace bake
