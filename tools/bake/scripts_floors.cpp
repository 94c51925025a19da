#include <deque>
#include <fstream>
#include <span>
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

/// The length of the header in a file of terrains. It is followed by the terrain of every tile:
/// first the tiles of the ground, then those of the upper layers.
constexpr std::size_t kTerrainsHeader = 140;
constexpr std::size_t kSizeHeader = 4;  ///< the width and height of the map, before its cells
constexpr char kNoFloor = '\xff';       ///< the level of cells without a floor

int int16_at(std::string_view file, std::size_t at) {
    return static_cast<unsigned char>(file[at]) | static_cast<unsigned char>(file[at + 1]) << 8;
}

}  // namespace

const Floors::Map& Floors::map(int map_id) {
    const auto [found, is_new] = maps_.try_emplace(map_id);
    if (!is_new) return found->second;
    const std::string& stem = map_info_.maps.at(static_cast<std::size_t>(map_id)).stem;
    const bool is_world_map = map_id == 0;
    const std::string ending = is_world_map ? "_mp.bin" : "_cnv_mp.bin";
    const std::string tiles = stem + ending, terrains = stem + "_cel" + ending,
                      levels = stem + "_3" + ending;
    used_files_.insert({tiles, terrains, levels});
    if (std::filesystem::exists(data_ / tiles))
        found->second = {read_file(data_ / tiles), read_file(data_ / terrains),
                         read_file(data_ / levels)};
    return found->second;
}

std::optional<std::size_t> Floors::Map::cell_at(int x, int y) const {
    const int width = int16_at(tiles, 0), height = int16_at(tiles, 2);
    if (x < 0 || y < 0 || x >= width || y >= height) return std::nullopt;
    return static_cast<std::size_t>(y * width + x);
}

int Floors::Map::terrain(std::size_t cell) const {
    const auto tile = static_cast<std::size_t>(int16_at(tiles, kSizeHeader + 2 * cell));
    const std::size_t at = kTerrainsHeader + tile;
    return at < terrains.size() ? terrains[at] : int{kWall};
}

bool Floors::Map::has_floor(std::size_t cell) const {
    return levels[kSizeHeader + cell] != kNoFloor;
}

Floors::Ground Floors::ground_at(int map_id, int x, int y) {
    const Map& floor = map(map_id);
    if (floor.tiles.empty()) return unknown;
    const std::optional<std::size_t> cell = floor.cell_at(x, y);
    if (!cell) return outside;
    const int terrain = floor.terrain(*cell);
    if (has_low_walls(terrain)) return covers_feet;
    return terrain == kWall || terrain == kSea ? blocked : open;
}

namespace {

/// Whether a wall stops one corner of a character, by the same rules as field/actors/obstacles.cpp.
/// `cell` is the top left pixel of the wall's cell.
bool blocks_corner(int terrain, const CornerMove& move, const PixelRect& body, PixelPosition cell,
                   int step) {
    if (terrain == kWall) return true;
    if (terrain < kHalfWalls || terrain > kWall) return false;
    // The terrains from `kHalfWalls` on have walls along these sides of the cell.
    static const std::vector<Side> kSides[] = {{Side::top},
                                               {Side::bottom},
                                               {Side::left},
                                               {Side::right},
                                               {Side::top, Side::left},
                                               {Side::top, Side::right},
                                               {Side::bottom, Side::left},
                                               {Side::bottom, Side::right}};
    constexpr int kFirstQuarter = kHalfWalls + std::size(kSides);
    // The others fill one quarter of the cell.
    if (terrain >= kFirstQuarter)
        return quarter_wall_blocks(terrain - kFirstQuarter, body, cell, step);
    return std::ranges::any_of(kSides[terrain - kHalfWalls],
                               [&](Side side) { return wall_blocks(side, move, cell, step); });
}

/// Simulates walking from a place, step by step. The longer steps of a running party needn't be
/// simulated: if the party can walk away, it can also run away, because the game corrects its
/// position (`ply_pos_correct`).
class WalkSimulation {
  public:
    using TerrainAt = std::function<int(int x, int y)>;
    WalkSimulation(TerrainAt terrain_at, int party_height)
        : terrain_at_(std::move(terrain_at)), party_height_(party_height) {}

    /// Whether the party can walk around after starting at `from`.
    bool can_walk_away(PixelPosition from) {
        // The number of cells that the party must be able to reach. With fewer, it is stuck in a
        // corner. Closed rooms of this size are allowed, because scenes may lock the party up.
        constexpr std::size_t kMinCells = 4;
        visit_start(from);
        std::set<std::pair<int, int>> cells;
        for (; !queue_.empty() && cells.size() < kMinCells; queue_.pop_front()) {
            const PixelPosition at = queue_.front();
            cells.emplace(at.x / kCellSize, at.y / kCellSize);
            for (const int facing : kStraightFacings) {
                const Direction direction = direction_of(facing);
                const PixelPosition next = at + kStep * direction;
                if (can_move(at, next, kFrontCorners[facing]))
                    visit(next);
                else
                    slide_around_corner(at, direction);
            }
        }
        return cells.size() == kMinCells;
    }

    static constexpr int kStep = kCellSize / frames_per_cell::walking;

  private:
    using Corners = std::span<const int>;  ///< numbers of the corners, see `PixelRect::corner`
    static constexpr int kTopLeft = 0, kTopRight = 1, kBottomLeft = 2, kBottomRight = 3;
    static constexpr int kAllCorners[] = {kTopLeft, kTopRight, kBottomLeft, kBottomRight};
    /// By facing: right, up, left, down.
    static constexpr int kFrontCorners[][2] = {{kTopRight, kBottomRight},
                                               {kTopLeft, kTopRight},
                                               {kTopLeft, kBottomLeft},
                                               {kBottomLeft, kBottomRight}};

    void visit(PixelPosition at) {
        if (visited_.emplace(at.x, at.y).second) queue_.push_back(at);
    }
    /// Visits the positions around `from` that are on the grid of the party's steps, if there is
    /// room. Otherwise visits `from` itself.
    void visit_start(PixelPosition from) {
        const int left = round_down(from.x, kStep), top = round_down(from.y, kStep);
        const int right = from.x == left ? left : left + kStep,
                  bottom = from.y == top ? top : top + kStep;
        for (const PixelPosition at : {PixelPosition{left, top}, PixelPosition{right, top},
                                       PixelPosition{left, bottom}, PixelPosition{right, bottom}})
            if (can_move(from, at, kAllCorners)) visit(at);
        if (queue_.empty()) visit(from);
    }
    /// Slides around the corner of a wall to where the path continues.
    void slide_around_corner(PixelPosition from, Direction ahead) {
        constexpr int kMaxSlide = 48;
        const Direction sideways{std::abs(ahead.y), std::abs(ahead.x)};
        for (const int side : {1, -1}) {
            for (int distance = kStep; distance <= kMaxSlide; distance += kStep) {
                const PixelPosition beside = from + side * distance * sideways;
                const PixelPosition on_grid{round_down(beside.x, kStep),
                                            round_down(beside.y, kStep)};
                if (can_move(from, on_grid + kStep * ahead, kAllCorners)) return visit(on_grid);
            }
        }
    }
    /// Whether a wall stops none of these corners when the party moves from `from` to `to`.
    bool can_move(PixelPosition from, PixelPosition to, Corners corners) const {
        const PixelRect old_body{from.x, from.y, kCellSize, party_height_},
            new_body{to.x, to.y, kCellSize, party_height_};
        return std::ranges::none_of(corners, [&](int corner) {
            const CornerMove move{corner, old_body.corner(corner), new_body.corner(corner)};
            if (move.to.x < 0 || move.to.y < 0) return true;
            const int terrain = terrain_at_(move.to.x / kCellSize, move.to.y / kCellSize);
            const PixelPosition cell{round_down(move.to.x, kCellSize),
                                     round_down(move.to.y, kCellSize)};
            return blocks_corner(terrain, move, new_body, cell, kStep);
        });
    }

    TerrainAt terrain_at_;
    int party_height_;
    std::set<std::pair<int, int>> visited_;
    std::deque<PixelPosition> queue_;
};

}  // namespace

bool Floors::can_walk_away(int map_id, int x, int y) {
    const Map& floor = map(map_id);
    if (floor.tiles.empty()) return true;
    const auto terrain_at = [&](int column, int row) {
        const std::optional<std::size_t> cell = floor.cell_at(column, row);
        return cell && floor.has_floor(*cell) ? floor.terrain(*cell) : int{kWall};
    };
    // The height of the party depends on the player's options, see `ResetAtrSizePlayer`.
    constexpr int kHeights[] = {kCellSize, kCellSize - WalkSimulation::kStep};
    return std::ranges::all_of(kHeights, [&](int height) {
        return WalkSimulation(terrain_at, height).can_walk_away({x, y});
    });
}

RoomCorners Floors::room_corners(int map_id) {
    RoomCorners corners;
    if (map_id < 0) return corners;
    const std::string file_name =
        map_info_.maps.at(static_cast<std::size_t>(map_id)).stem + "_places.txt";
    used_files_.insert(file_name);
    std::ifstream in(data_ / file_name);
    std::string room;
    for (int x, y; in >> x >> y && std::getline(in >> std::ws, room);) corners[room] = {x, y};
    return corners;
}

void LocalNames::check_position(const ScriptLine& line, int map_id, int x, int y,
                                Footing footing) const {
    if (!names.floors || map_id < 0) return;
    const Floors::Ground ground = names.floors->ground_at(map_id, x, y);
    const std::string position = std::to_string(x) + " " + std::to_string(y);
    if (ground == Floors::outside) script_error(line, position + " is outside the map");
    if (ground == Floors::blocked && footing != Footing::none)
        script_error(line, "nobody can stand at " + position);
    if (ground == Floors::covers_feet && footing == Footing::free_feet)
        script_error(line, "a person at " + position + " would stand inside a thing of the map");
}

void LocalNames::check_not_stuck(const ScriptLine& line, int map_id, int x, int y) const {
    if (!names.floors || map_id < 0 || names.floors->can_walk_away(map_id, x, y)) return;
    std::ostringstream position;
    position << 1.0 * x / kCellSize << ' ' << 1.0 * y / kCellSize;
    script_error(line, "this leaves the party at " + position.str() + ", where it is stuck");
}

}  // namespace bake
