#include "bake/map_ground.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace bake {
namespace {

/// Returns a pseudo-random number for each cell. The bits have to be mixed well, otherwise the
/// results would form visible diagonal lines.
unsigned cell_hash(int x, int y) {
    unsigned chance = static_cast<unsigned>(x) * 73856093U ^ static_cast<unsigned>(y) * 19349663U;
    chance = (chance ^ chance >> 15) * 0x2c1b3c6dU;
    chance = (chance ^ chance >> 12) * 0x297a2d39U;
    return chance ^ chance >> 15;
}

/// Returns a cell and all cells up to this distance from it.
Box cells_around(int x, int y, int distance) {
    return {x - distance, y - distance, 2 * distance + 1, 2 * distance + 1};
}

/// Whether a condition is true for all cells of a box.
template <typename Condition>
bool is_true_for_all(const Box& cells, const Condition& condition) {
    for (int y = cells.y; y < cells.y + cells.height; ++y) {
        for (int x = cells.x; x < cells.x + cells.width; ++x) {
            if (!condition(x, y)) return false;
        }
    }
    return true;
}

/// Checks a condition for each neighbouring cell that a quarter of the cell (x, y) touches.
template <typename Condition>
Neighbours check_neighbours(int x, int y, Quarter quarter, const Condition& condition) {
    const int next_x = x + quarter.dx(), next_y = y + quarter.dy();
    return {condition(next_x, y), condition(x, next_y), condition(next_x, next_y)};
}

/// Returns the piece of a patch for a quarter of a cell. A patch is ground with its own edges, such
/// as a path. It has no edge towards neighbours into which it continues.
int patch_piece(const Tile& patch, Quarter quarter, Neighbours continues) {
    // The lowest two cells of the tile are for quarters without an edge on their sides: the left
    // one shows the corner of other ground diagonal to the quarter, the right one only the patch.
    constexpr int kInnerRow = 2;
    if (continues.beside && continues.vertical)
        return patch.id_at(continues.diagonal ? 1 : 0, kInnerRow, quarter);
    // The four cells above them show a whole patch. Its left cells have an edge on the left but not
    // on the right, and so on.
    const int column = continues.beside ? 1 - quarter.right : quarter.right;
    const int row = continues.vertical ? 1 - quarter.low : quarter.low;
    return patch.id_at(column, row, quarter);
}

/// Removes the group of adjacent cells to which a cell belongs, and returns these cells.
std::vector<Cell> take_group(CellFlags& cells, int x, int y) {
    std::vector<Cell> group;
    const auto take = [&](int nx, int ny) {
        if (nx < 0 || ny < 0 || ny >= std::ssize(cells) || nx >= std::ssize(cells[ny])) return;
        if (std::exchange(cells[ny][nx], 0)) group.push_back({nx, ny});
    };
    take(x, y);
    for (std::size_t i = 0; i < group.size(); ++i) {
        const Cell cell = group[i];
        take(cell.x - 1, cell.y);
        take(cell.x + 1, cell.y);
        take(cell.x, cell.y - 1);
        take(cell.x, cell.y + 1);
    }
    return group;
}

/// Clears all groups of adjacent cells that have fewer than `min_size` cells.
void remove_small_groups(CellFlags& cells, std::size_t min_size) {
    CellFlags remaining = cells;  // cells that aren't in any group yet
    for (int y = 0; y < std::ssize(cells); ++y) {
        for (int x = 0; x < std::ssize(cells[y]); ++x) {
            const std::vector<Cell> group = take_group(remaining, x, y);
            if (group.size() >= min_size) continue;
            for (const Cell& cell : group) cells[cell.y][cell.x] = 0;
        }
    }
}

}  // namespace

/// Returns the number of the tile that a quarter of a cell shows.
int GroundTiler::tile_id_at(int x, int y, Quarter quarter) const {
    const Tile& base = tile(x, y);
    if (base.is_patch) return patch_tile_id(base, x, y, quarter);
    if (base.is_wall_front()) return wall_tile_id(base, x, y, quarter);
    constexpr bool kIsPatchCorner = false;
    if (const auto bend = bend_tile_id(x, y, quarter, kIsPatchCorner)) return *bend;
    if (const Tile* rim = tile_with_suffix(x, y, "-rim"); rim && is_harmful(x, y))
        return harmful_tile_id(*rim, x, y, quarter);
    if (const auto sill = sill_tile_id(x, y, quarter)) return *sill;
    if (const auto shadow_end = shadow_end_tile_id(x, y, quarter)) return *shadow_end;
    if (const Tile* lights = tile_with_suffix(x, y, "-lights"); lights && !is_shaded(x, y))
        return light_tile_id(*lights, x, y, quarter);
    const Tile& tile = floor_variant(base, x, y);
    // The drawing of open ground is repeated across the whole map. That of other ground, such as
    // stairs, starts at its upper edge.
    const int first_row = tile.terrain == kOpen ? 0 : y - rows_above(x, y);
    return tile.repeated_id_at(quarter.half_x(x), quarter.half_y(y - first_row));
}

const Tile* GroundTiler::tile_with_suffix(int x, int y, const char* suffix) const {
    const auto found = ground_.find(map_.letters.at(letter_at(map_, x, y)).tile + suffix);
    return found == ground_.end() ? nullptr : &found->second;
}

/// Returns the second tile that the map's text gives for this ground, or null if there is none. It
/// is used inside a patch, or at the ends of a wall.
const Tile* GroundTiler::second_tile(int x, int y) const {
    const std::string& name = map_.letters.at(letter_at(map_, x, y)).second_tile;
    return name.empty() ? nullptr : &ground_.at(name);
}

/// Returns the letter of the ground that is visible here. A secret passage looks like other ground,
/// so its neighbours have no edge towards it.
char GroundTiler::visible_letter_at(int x, int y) const {
    for (const MapEffect& effect : map_.effects) {
        if (effect.kind == MapEffect::secret && effect.bounds.contains(x, y))
            return letter_at(map_, effect.to_x + x - effect.bounds.x,
                             effect.to_y + y - effect.bounds.y);
    }
    return letter_at(map_, x, y);
}

bool GroundTiler::are_in_separate_areas(int x, int y, int nx, int ny) const {
    return map_.areas.size() > 1 && std::ranges::none_of(map_.areas, [&](const Box& area) {
               return area.contains(x, y) && area.contains(nx, ny);
           });
}

bool GroundTiler::is_same_ground(int x, int y, int nx, int ny) const {
    return visible_letter_at(nx, ny) == letter_at(map_, x, y) ||
           are_in_separate_areas(x, y, nx, ny);
}

/// Whether all these cells have the same ground as the cell (x, y). Cells that are never on the
/// screen together with it don't matter.
bool GroundTiler::is_same_ground_in(const Box& cells, int x, int y) const {
    return is_true_for_all(cells, [&](int nx, int ny) { return is_same_ground(x, y, nx, ny); });
}

/// Returns how many cells of the same ground follow above (-1) or below (1).
int GroundTiler::run_length(int x, int y, int direction) const {
    int cells = 0;
    for (int next = y + direction; next >= 0 && next < map_.height(); next += direction, ++cells) {
        if (visible_letter_at(x, next) != visible_letter_at(x, y)) break;
    }
    return cells;
}

/// Whether the front of a wall is directly above this cell. Most walls cast a shadow there.
bool GroundTiler::is_below_wall(int x, int y) const {
    return y > 0 && tile(x, y - 1).is_wall_front();
}

/// Whether a wall casts its shadow on this cell and the ground has tiles for that.
bool GroundTiler::is_shaded(int x, int y) const {
    return is_below_wall(x, y) &&
           (tile_with_suffix(x, y, "-shaded") || tile_with_suffix(x, y, "-below-wall"));
}

/// Whether this cell casts no shadow, so that the shadow of a wall beside it ends here. Floors and
/// ledges cast none.
bool GroundTiler::casts_no_shadow(int x, int y) const {
    const Tile& tile = this->tile(x, y);
    return tile.terrain != kWall || (!tile.is_patch && !tile.is_wall_front());
}

/// Returns the tile for a cell of floor: shaded below a wall, and occasionally worn or cracked, if
/// there are tiles for that.
const Tile& GroundTiler::floor_variant(const Tile& floor, int x, int y) const {
    if (floor.terrain != kOpen) return floor;
    const Tile* variant =
        is_below_wall(x, y) ? tile_with_suffix(x, y, "-shaded") : damaged_floor(x, y);
    return variant ? *variant : floor;
}

/// Returns the worn or cracked variant of a floor for a few random cells, or null for the others.
const Tile* GroundTiler::damaged_floor(int x, int y) const {
    // One cell in each block of cells is damaged. It is never in the last row or column of the
    // block, so that two damaged cells are never next to each other.
    constexpr int kBlockWidth = 7, kBlockHeight = 4;
    const int row = y / kBlockHeight;
    const int shifted_x = x + (row % 2 ? 2 : 0);  // every other row of blocks is shifted
    const int column = shifted_x / kBlockWidth;
    const unsigned chance = cell_hash(column, row);
    const int at_x = static_cast<int>(chance % (kBlockWidth - 1));
    const int at_y = static_cast<int>(chance / kBlockWidth % (kBlockHeight - 1));
    if (shifted_x % kBlockWidth != at_x || y % kBlockHeight != at_y) return nullptr;
    // A thing or a sill would hide only a part of the crack.
    const bool has_sill = std::ranges::any_of(
        kQuarters, [&](Quarter quarter) { return sill_tile_id(x, y, quarter).has_value(); });
    if (covered_[y][x] || has_sill) return nullptr;
    // Neighbouring blocks alternate between the two tiles, so that the same crack isn't visible
    // twice.
    return tile_with_suffix(x, y, (column + row) % 2 ? "-worn" : "-cracked");
}

/// Returns the piece of a floor on which the shadow of the wall above ends, or nothing.
std::optional<int> GroundTiler::shadow_end_tile_id(int x, int y, Quarter quarter) const {
    const Tile* ends = is_below_wall(x, y) ? tile_with_suffix(x, y, "-shaded-ends") : nullptr;
    if (!ends || !casts_no_shadow(x + quarter.dx(), y - 1)) return std::nullopt;
    return ends->id_at(0, 0, quarter);
}

/// Whether the ground damages characters.
bool GroundTiler::is_harmful(int x, int y) const {
    return map_.letters.at(letter_at(map_, x, y)).tile.ends_with("-harm");
}

/// Returns the piece of a floor that has a sill towards damaging ground beside, above or below it,
/// or nothing.
std::optional<int> GroundTiler::sill_tile_id(int x, int y, Quarter quarter) const {
    const Tile* sill = tile_with_suffix(x, y, "-sill");
    if (!sill) return std::nullopt;
    const Neighbours has_sill = check_neighbours(x, y, quarter, [&](int nx, int ny) {
        return is_harmful(nx, ny) && !are_in_separate_areas(x, y, nx, ny);
    });
    enum SillCell { kBeside, kAboveOrBelow, kBoth };  // the cells of the tile `-sill`
    if (has_sill.beside) return sill->id_at(has_sill.vertical ? kBoth : kBeside, 0, quarter);
    if (has_sill.vertical) return sill->id_at(kAboveOrBelow, 0, quarter);
    return std::nullopt;
}

/// Returns the piece for a cell with damaging ground. Such ground has a rim, and the game doesn't
/// recognise a cell that only shows pieces of the rim. At least one quarter has to show the inside
/// of the ground, or the variant `-above-edge` that is used at its lower edge. If none does, the
/// first quarter shows the inside.
int GroundTiler::harmful_tile_id(const Tile& rim, int x, int y, Quarter quarter) const {
    const int inside = tile(x, y).tile_ids[0];
    const int above_edge = tile_with_suffix(x, y, "-above-edge")->tile_ids[0];
    const auto piece_for = [&](Quarter part) {
        const Neighbours continues = check_neighbours(
            x, y, part, [&](int nx, int ny) { return is_same_ground(x, y, nx, ny); });
        if (continues.beside && continues.vertical && continues.diagonal) return inside;
        if (continues.beside && !continues.vertical && part.low) return above_edge;
        return patch_piece(rim, part, continues);
    };
    const bool is_recognised = std::ranges::any_of(kQuarters, [&](Quarter part) {
        const int piece = piece_for(part);
        return piece == inside || piece == above_edge;
    });
    const bool is_first = quarter.index() == 0;
    return !is_recognised && is_first ? inside : piece_for(quarter);
}

/// Returns how the upper left corner of a cell is lit. Open ground has large patches of light and
/// shade. They run diagonally, because along rows and columns of cells they would have straight
/// edges. There are none next to other kinds of ground.
GroundTiler::Light GroundTiler::light_at(int x, int y) const {
    // Positive values are shade, negative ones are sunlight.
    const auto shade_at = [](int at_x, int at_y) {
        return std::sin(at_x * 0.37 + at_y * 0.23 + 1.3 * std::sin(at_y * 0.29)) *
               std::sin(at_y * 0.39 - at_x * 0.25 + 1.3 * std::sin(at_x * 0.23));
    };
    constexpr double kThreshold = 0.25;
    if (std::abs(shade_at(x, y)) < kThreshold) return kNormalLight;
    const std::string& ground = map_.letters.at(letter_at(map_, x, y)).tile;
    // The other three cells that share this corner.
    for (const auto& [nx, ny] : {std::pair{x - 1, y}, {x, y - 1}, {x - 1, y - 1}}) {
        const bool is_same =
            nx >= 0 && ny >= 0 && map_.letters.at(visible_letter_at(nx, ny)).tile == ground;
        if (!is_same || is_shaded(nx, ny)) return kNormalLight;
    }
    if (shade_at(x, y) > 0) return kShade;
    // No cell has both lit and shaded corners.
    const bool is_far_from_shade = is_true_for_all(
        cells_around(x, y, 1), [&](int nx, int ny) { return shade_at(nx, ny) < kThreshold; });
    return is_far_from_shade ? kSunlight : kNormalLight;
}

/// Returns the piece that shows the light on a cell. `lights` has one cell for each combination of
/// shaded corners, followed by one for each combination of sunlit corners.
int GroundTiler::light_tile_id(const Tile& lights, int x, int y, Quarter quarter) const {
    constexpr int kColumns = 8;        // cells in a row of `lights`
    constexpr int kCombinations = 16;  // of shaded corners
    std::array<int, 3> corners{};      // a bit mask of the corners for each kind of light
    for (const Quarter& corner : kQuarters) {
        // This corner of the cell is the upper left corner of another cell.
        const int corner_x = x + corner.right, corner_y = y + corner.low;
        const bool is_inside = corner_x < map_.width() && corner_y < map_.height();
        corners[is_inside ? light_at(corner_x, corner_y) : kNormalLight] |= 1 << corner.index();
    }
    const int cell = corners[kShade] ? corners[kShade] : kCombinations + corners[kSunlight];
    return lights.id_at(cell % kColumns, cell / kColumns, quarter);
}

/// Returns the piece of a wall's front. There are other pieces for its ends and its upper edge.
int GroundTiler::wall_tile_id(const Tile& wall, int x, int y, Quarter quarter) const {
    const int next = x + quarter.dx();
    const int row = wall_row(wall, x, y, quarter);
    const bool ends_here = visible_letter_at(next, y) != letter_at(map_, x, y);
    if (ends_here) {
        // Steps have a stone border on each side.
        const Tile* end =
            tile(next, y).terrain == kStairs ? tile_with_suffix(x, y, "-by-steps") : nullptr;
        if (!end) end = second_tile(x, y);
        if (end) return end->repeated_id_at(quarter.right, row);
    }
    if (const auto capped = capped_tile_id(x, y, quarter)) return *capped;
    if (const auto rim = wall_rim_tile_id(x, y, quarter)) return *rim;
    if (const auto corner = wall_end_tile_id(x, y, quarter)) return *corner;
    return wall.repeated_id_at(quarter.half_x(x), row);
}

/// Returns the row of the wall's tile for a quarter of a cell.
int GroundTiler::wall_row(const Tile& wall, int x, int y, Quarter quarter) const {
    if (is_single_row(x, y)) return quarter.low ? wall.height - 1 : 0;
    const int above = rows_above(x, y);
    // The front of high rock has a top edge and a foot, and between them always the same row,
    // without repeating bands. Only rock has the tile `-meets`.
    constexpr int kMiddle = 2, kFoot = 3;
    const bool is_rock = tile_with_suffix(x, y, "-meets");
    if (is_rock && above > 0) return quarter.low && rows_below(x, y) == 0 ? kFoot : kMiddle;
    return quarter.half_y(above) % wall.height;
}

/// Returns the piece for the front of a wall directly below the wall's visible top, or nothing.
std::optional<int> GroundTiler::capped_tile_id(int x, int y, Quarter quarter) const {
    const Tile* capped = tile_with_suffix(x, y, "-capped");
    if (!capped || y == 0 || rows_above(x, y) > 0) return std::nullopt;
    const Tile& above = tile(x, y - 1);
    const bool is_below_top =
        above.is_patch && above.terrain == kWall && !are_in_separate_areas(x, y, x, y - 1);
    const bool is_foot = quarter.low && rows_below(x, y) == 0;
    if (!is_below_top || is_foot) return std::nullopt;
    return capped->repeated_id_at(quarter.half_x(x), quarter.low);
}

/// Returns the piece for the upper edge of a wall, which also shows the floor above it, or nothing.
std::optional<int> GroundTiler::wall_rim_tile_id(int x, int y, Quarter quarter) const {
    const Tile* rim = !quarter.low && y > 0 ? tile_with_suffix(x, y, "-rim") : nullptr;
    if (!rim) return std::nullopt;
    const std::optional<int> column = rim_column(x, y, quarter);
    if (!column || *column >= rim->width) return std::nullopt;
    return rim->id_at(*column, 0);
}

/// Returns the column of the tile `-rim` for an upper quarter of a cell, or nothing if no upper
/// edge is visible there.
std::optional<int> GroundTiler::rim_column(int x, int y, Quarter quarter) const {
    // Columns of the tile `-rim`. Those in the second line are followed by the one for the right
    // half of the cell.
    constexpr int kLeftEnd = 0, kRightEnd = 3;
    constexpr int kMiddle = 1, kFloorCorner = 4, kRimInFront = 6, kLowerNeighbour = 8;
    const int next = x + quarter.dx();
    const auto is_floor_above = [&](int column) {
        return tile(column, y - 1).terrain != kWall && !are_in_separate_areas(x, y, column, y - 1);
    };
    const bool is_same_beside = visible_letter_at(next, y) == letter_at(map_, x, y);
    const bool is_wall_beside = tile(next, y).terrain == kWall;
    const bool is_top_row = rows_above(x, y) == 0;
    if (is_top_row && is_floor_above(x)) {
        // This part of the wall stands in front of the neighbouring one, so its side is visible.
        if (is_same_beside && rows_below(next, y) < rows_below(x, y) &&
            !are_in_separate_areas(x, y, next, y))
            return kRimInFront + quarter.right;
        if (is_wall_beside) return kMiddle + quarter.right;
        return quarter.right ? kRightEnd : kLeftEnd;
    }
    // If there is only floor diagonally above this cell, show the corner of that floor.
    if (!is_floor_above(next)) return std::nullopt;
    if (is_top_row && is_wall_beside) return kFloorCorner + quarter.right;
    // This part of the wall is higher than the neighbouring one, which begins in this row.
    if (!is_top_row && is_same_beside) return kLowerNeighbour + quarter.right;
    return std::nullopt;
}

/// Returns the piece for the corner where a wall ends or stands in front of the neighbouring piece,
/// or nothing.
std::optional<int> GroundTiler::wall_end_tile_id(int x, int y, Quarter quarter) const {
    const int next = x + quarter.dx();
    const Tile* ends = tile_with_suffix(x, y, "-ends");
    if (!ends || are_in_separate_areas(x, y, next, y)) return std::nullopt;
    std::optional<WallEnd> end = wall_end(x, y, next);
    // Not all tiles have cells for the other kinds of ends.
    const int cell_count = to_cell(ends->width);
    if (end == kBesideShadow && cell_count <= kBesideShadow) end = kFreeEnd;
    if (!end || *end >= cell_count) return std::nullopt;
    return ends->id_at(quarter.half_x(*end), wall_row(tile(x, y), x, y, quarter));
}

/// Returns how a wall ends towards the cell beside it, in column `next`, or nothing if the wall
/// continues there.
std::optional<GroundTiler::WallEnd> GroundTiler::wall_end(int x, int y, int next) const {
    const bool is_same_beside = visible_letter_at(next, y) == letter_at(map_, x, y);
    if (is_same_beside && rows_below(next, y) < rows_below(x, y)) return kInFront;
    const Tile& beside = tile(next, y);
    if (beside.terrain == kOpen && is_shaded(next, y)) return kBesideShadow;
    if (beside.terrain != kWall) return kFreeEnd;
    const bool is_ledge = !beside.is_patch && !beside.is_wall_front();
    if (!is_ledge) return std::nullopt;
    // High rock may be beside floors at several heights, with ledges between them. It has the same
    // edge beside all of them.
    const bool is_middle_of_high_rock = rows_above(x, y) > 0 && rows_below(x, y) > 0;
    return is_middle_of_high_rock ? kFreeEnd : kInFront;
}

/// Returns the piece of a patch for a quarter of a cell. Special pieces come first. The others only
/// depend on the neighbours into which the patch continues.
int GroundTiler::patch_tile_id(const Tile& patch, int x, int y, Quarter quarter) const {
    const Neighbours continues = check_neighbours(
        x, y, quarter, [&](int nx, int ny) { return continues_into(x, y, nx, ny); });
    if (const auto rock = rock_beside_front(x, y, quarter)) return *rock;
    if (const auto side_end = pit_side_end_tile_id(x, y, quarter, continues)) return *side_end;
    if (const auto kerb = kerb_tile_id(x, y, quarter, continues)) return *kerb;
    if (const auto side = pit_side_tile_id(x, y, quarter, continues)) return *side;
    const bool is_patch_corner = !continues.beside && !continues.vertical;
    if (const auto bend = bend_tile_id(x, y, quarter, is_patch_corner)) return *bend;
    if (const auto inner = inner_tile_id(patch, x, y, quarter, continues)) return *inner;
    return patch_piece(edge_variant(patch, x, y, quarter, continues), quarter, continues);
}

/// Whether a patch has no edge towards another cell, because it continues there or because the two
/// are never on the screen together.
bool GroundTiler::continues_into(int x, int y, int nx, int ny) const {
    if (is_same_ground(x, y, nx, ny)) return true;
    return tile(x, y).terrain == kOpen ? path_continues_into(x, y, nx, ny)
                                       : obstacle_continues_into(x, y, nx, ny);
}

/// Whether rock, water or a pit has no edge towards another kind of ground.
bool GroundTiler::obstacle_continues_into(int x, int y, int nx, int ny) const {
    const Tile &tile = this->tile(x, y), &next = this->tile(nx, ny);
    if (tile.terrain == kWall && next.is_wall_front()) {
        // The top of a rock has no edge towards the rock's own front, if there are tiles for that.
        // Above and beside a front with the tile `-meets`, `rock_beside_front` draws the edge.
        const bool is_own_front = ny > y || !tile_with_suffix(nx, ny, "-meets");
        return is_own_front && tile_with_suffix(x, y, "-faced");
    }
    // A wall within a room continues into the walls around the room.
    if (tile.ground == "wall-top" && next.ground == "hall-top") return next.is_patch || ny > y;
    // Water continues below a pier.
    if (tile.ground == "water" && next.is_patch && next.outer_ground == tile.ground) return true;
    // A pond has no edge towards sand, because the pond's tiles show the shore.
    return has_shore(x, y, next);
}

/// Whether a path or other open ground has no edge towards another kind of ground.
bool GroundTiler::path_continues_into(int x, int y, int nx, int ny) const {
    const Tile &tile = this->tile(x, y), &next = this->tile(nx, ny);
    // The rim of an iron floor doesn't cross the exit.
    if (tile.ground == "iron" && map_.has_door_down(nx, ny)) return true;
    // Sand has no edge towards a pond, because the pond's tiles show the shore.
    if (next.terrain != kOpen && has_shore(nx, ny, tile)) return true;
    if (next.terrain == kStairs) return true;
    if (tile.is_closed) return false;
    // Grass in a hall reaches its walls.
    if (tile.ground == "grass" && next.ground == "hall-top") return true;
    if (next.has_battlements) return true;
    if (ny < y && next.is_wall_front() && reaches_walls(x, y)) return true;
    // The tiles for the corners of a rock also show the ground beside it.
    const Tile* ends = tile_with_suffix(nx, ny, "-ends");
    if (ends && ends->ground == tile.ground) return true;
    // Some ground is drawn on top of the path.
    if (next.outer_ground == tile.ground) return true;
    const bool is_path = next.terrain == kOpen && next.is_patch;
    return is_path && !next.is_raised() && !next.has_verge && next.ground != tile.outer_ground;
}

/// Whether a pond has a shore that replaces the edge of this sand.
bool GroundTiler::has_shore(int x, int y, const Tile& sand) const {
    const Tile* shore = tile_with_suffix(x, y, "-on-way");
    return shore && sand.is_patch && shore->outer_ground == sand.ground;
}

/// Whether a patch has no edge towards the front of a wall above it. This is true for paving, for
/// narrow paths, which lead to a door, and for ground with variants for a wall's shadow.
bool GroundTiler::reaches_walls(int x, int y) const {
    constexpr std::array<std::string_view, 3> kPaved{"paving", "marble", "cobble"};
    const std::string& ground = tile(x, y).ground;
    const char self = letter_at(map_, x, y);
    const bool is_narrow_path = ground == "earth" && visible_letter_at(x - 1, y) != self &&
                                visible_letter_at(x + 1, y) != self;
    return std::ranges::count(kPaved, ground) || is_narrow_path ||
           tile_with_suffix(x, y, "-shade-ends");
}

/// Returns the piece for the top of a rock next to a cell that shows the front of a wall, or
/// nothing.
std::optional<int> GroundTiler::rock_beside_front(int x, int y, Quarter quarter) const {
    const int next = x + quarter.dx();
    const Tile& front = tile(next, y);
    const Tile* meets = front.is_wall_front() ? tile_with_suffix(next, y, "-meets") : nullptr;
    if (tile(x, y).terrain != kWall || !meets || are_in_separate_areas(x, y, next, y))
        return std::nullopt;
    const auto is_floor = [&](int nx, int ny) {
        return ny >= 0 && ny < map_.height() && tile(nx, ny).terrain != kWall &&
               !are_in_separate_areas(x, y, nx, ny);
    };
    const bool is_at_floor = is_floor(x, y + quarter.dy());
    const int row = wall_row(front, next, y, quarter);
    const bool is_upper_end = row == 0;
    if (!is_upper_end && is_at_floor) return std::nullopt;  // the rock shows its own edge instead
    // Rows of the tile `-meets` for the upper end of the front, if there is floor above it.
    constexpr int kBesideFloor = 4, kBelowFloor = 5;
    if (is_upper_end && is_at_floor) return meets->id_at(quarter.right, kBelowFloor);
    if (is_upper_end && is_floor(next, y - 1)) return meets->id_at(quarter.right, kBesideFloor);
    return meets->id_at(quarter.right, row);
}

/// Returns the kerb where paving meets an earth path, or nothing.
std::optional<int> GroundTiler::kerb_tile_id(int x, int y, Quarter quarter,
                                             Neighbours continues) const {
    const Tile* kerb = tile_with_suffix(x, y, "-on-way");
    if (!kerb) return std::nullopt;
    const Neighbours is_path = check_neighbours(x, y, quarter, [&](int nx, int ny) {
        const Tile& next = tile(nx, ny);
        return next.is_patch && next.ground == kerb->outer_ground &&
               !are_in_separate_areas(x, y, nx, ny);
    });
    const bool is_inner = continues.beside && continues.vertical;
    if (is_path.beside || is_path.vertical) {
        // The cells of the tiles `-on-way-ends` and `-on-way-joins`.
        enum KerbCell { kPathBeside, kPathAboveOrBelow };
        const KerbCell cell = is_path.vertical ? kPathAboveOrBelow : kPathBeside;
        // The kerb ends if neither the paving nor the path continues along it.
        const bool is_end =
            is_path.beside ? !continues.vertical && !is_path.vertical : !continues.beside;
        const Tile* ends = tile_with_suffix(x, y, "-on-way-ends");
        if (is_end && ends) return ends->id_at(cell, 0, quarter);
        // Where the edge of the path meets the paving, the kerb has different tiles.
        const bool is_at_path_edge =
            is_inner && is_path.beside != is_path.vertical && !continues.diagonal;
        const Tile* joins = tile_with_suffix(x, y, "-on-way-joins");
        if (is_at_path_edge && joins) return joins->id_at(cell, 0, quarter);
    } else if (!is_inner || !is_path.diagonal) {
        return std::nullopt;
    }
    // The kerb is the edge of the paving towards the path.
    return patch_piece(*kerb, quarter,
                       {.beside = continues.beside && !is_path.beside,
                        .vertical = continues.vertical && !is_path.vertical,
                        .diagonal = false});
}

/// Returns the piece for the side of a pit, which is visible below the pit's upper edge and gets
/// darker further down, or nothing.
std::optional<int> GroundTiler::pit_side_tile_id(int x, int y, Quarter quarter,
                                                 Neighbours continues) const {
    // If the pit ends directly below this cell, the variant `-depth-foot` is used, which also shows
    // the edge of what is there.
    const Tile* side = tile_with_suffix(x, y, continues.vertical ? "-depth" : "-depth-foot");
    const int above = rows_above(x, y), half_cells_down = quarter.half_y(above);
    const bool is_below_edge =
        half_cells_down > 0 && !are_in_separate_areas(x, y, x, y - above - 1);
    if (!side || !is_below_edge || half_cells_down > side->height) return std::nullopt;
    // The columns of the tile: the corners of the pit, and pairs for the left and the right half of
    // a cell. `kSideEnd` is used where the pit reaches further up in the neighbouring column.
    constexpr int kLeftCorner = 0, kRightCorner = 3;
    constexpr int kMiddle = 1, kSideEnd = 4, kFloorCorner = 6;
    int column = quarter.right ? kRightCorner : kLeftCorner;
    if (continues.beside) {
        const bool is_side_end = rows_above(x + quarter.dx(), y) > above;
        column = (is_side_end ? kSideEnd : kMiddle) + quarter.right;
        if (!continues.diagonal) column = kFloorCorner + quarter.right;
    }
    // The side begins half a cell below the edge. A pit with a single row is dark immediately,
    // otherwise it would look like a slab on the floor.
    constexpr int kDarkRow = 2;
    return side->id_at(column, is_single_row(x, y) ? kDarkRow : half_cells_down - 1);
}

/// Where the upper edge of a pit has a step, the side below the lower part of the edge ends beside
/// a column that is already dark. Returns the piece for this dark column, on which the end of the
/// side is visible as a narrow strip, or nothing.
std::optional<int> GroundTiler::pit_side_end_tile_id(int x, int y, Quarter quarter,
                                                     Neighbours continues) const {
    const int next = x + quarter.dx();
    if (!continues.beside || are_in_separate_areas(x, y, next, y) ||
        visible_letter_at(next, y) != letter_at(map_, x, y))
        return std::nullopt;
    // Above a corner of the floor, the piece also shows the floor's edge.
    const bool is_above_floor = quarter.low && !continues.diagonal;
    const Tile* end = is_above_floor ? tile_with_suffix(x, y, "-cross-foot") : nullptr;
    if (!end) end = tile_with_suffix(x, y, "-cross");
    if (!end) return std::nullopt;
    const int above = rows_above(next, y), row = quarter.half_y(above);
    // If the pit reaches only a little further up in this column, its own side is still visible
    // here.
    const bool is_dark = to_half_cells(rows_above(x, y) - above) > end->height;
    const bool reaches_map_edge = y == above;
    if (!is_dark || row >= end->height || reaches_map_edge) return std::nullopt;
    if (are_in_separate_areas(next, y, next, y - above - 1)) return std::nullopt;
    constexpr int kDarkRow = 3;  // as dark as the neighbouring side, see `pit_side_tile_id`
    return end->id_at(quarter.right, quarter.low && is_single_row(next, y) ? kDarkRow : row);
}

/// Returns the name of the tile for a path that surrounds this corner of the cell, or nothing. The
/// path then covers the corner, so that it looks less angular. Terraces keep their corners.
std::optional<std::string> GroundTiler::path_around_corner(int x, int y, Quarter corner) const {
    const int nx = x + corner.dx(), ny = y + corner.dy();
    const Box cells{std::min(x, nx), std::min(y, ny), 2, 2};  // the four cells around the corner
    // The cells above these four are needed as well, because they may cast a shadow.
    const bool is_inside = cells.x >= 0 && cells.y - 1 >= 0 &&
                           cells.x + cells.width <= map_.width() &&
                           cells.y + cells.height <= map_.height();
    if (!is_inside) return std::nullopt;
    const char path = visible_letter_at(nx, ny);
    if (visible_letter_at(nx, y) != path || visible_letter_at(x, ny) != path) return std::nullopt;
    const Tile* bends = tile_with_suffix(nx, ny, "-bends");
    const Tile& plain = tile(x, y);
    if (!bends || plain.is_raised()) return std::nullopt;
    // The tile `-bends` also shows the ground around the path. Ice floes are surrounded by water.
    // Water has no `ground`, so the name of its tile is compared.
    const std::string& around =
        plain.terrain == kOpen ? plain.ground : map_.letters.at(visible_letter_at(x, y)).tile;
    if (around != bends->outer_ground) return std::nullopt;
    const bool has_shaded_bends = tile_with_suffix(nx, ny, "-bends-below-wall");
    const bool can_bend = is_true_for_all(cells, [&](int cell_x, int cell_y) {
        return !are_in_separate_areas(x, y, cell_x, cell_y) &&
               (has_shaded_bends || !is_below_wall(cell_x, cell_y));
    });
    if (!can_bend) return std::nullopt;
    return map_.letters.at(path).tile;
}

/// Returns the piece that smooths a diagonal path, or nothing. Without these pieces, the path would
/// look like stairs. They cut its outer corners and fill its inner ones. `is_patch_corner` is true
/// for an outer corner of a path or of another patch.
std::optional<int> GroundTiler::bend_tile_id(int x, int y, Quarter quarter,
                                             bool is_patch_corner) const {
    const int next_x = x + quarter.dx(), next_y = y + quarter.dy();
    const Quarter opposite = quarter.beside().above_or_below();
    // The cells of the tile `-bends`, two in each row.
    enum BendCell { kFilled, kCut, kBesideFilled, kAboveOrBelowFilled, kDiagonalToFilled };
    // A corner of a cell that a path may surround, and the piece that this quarter shows then.
    struct BendingCorner {
        int x, y;
        Quarter corner;
        BendCell piece;
    };
    std::vector<BendingCorner> corners{{x, y, quarter, kFilled}};
    if (is_patch_corner) {
        // The path is only cut if it continues diagonally, around one of the cells beside it.
        corners.push_back({next_x, y, opposite, kCut});
        corners.push_back({x, next_y, opposite, kCut});
    } else {
        // The path fills a corner of one of the three cells that this quarter touches.
        corners.push_back({next_x, y, quarter.beside(), kBesideFilled});
        corners.push_back({x, next_y, quarter.above_or_below(), kAboveOrBelowFilled});
        corners.push_back({next_x, next_y, opposite, kDiagonalToFilled});
    }
    for (const auto& [corner_x, corner_y, corner, piece] : corners) {
        const std::optional<std::string> path = path_around_corner(corner_x, corner_y, corner);
        if (!path) continue;
        std::string suffix = "-bends";
        if (is_below_wall(x, y))
            suffix += casts_no_shadow(next_x, y - 1) ? "-shade-ends" : "-below-wall";
        return ground_.at(*path + suffix).id_at(piece % 2, piece / 2, quarter);
    }
    return std::nullopt;
}

/// Returns the piece for a quarter without an edge on its sides, if there is a special one: the
/// middle of the patch, a cloud, or worn or deep ground.
std::optional<int> GroundTiler::inner_tile_id(const Tile& patch, int x, int y, Quarter quarter,
                                              Neighbours continues) const {
    if (!continues.beside || !continues.vertical) return std::nullopt;
    const Tile* middle = continues.diagonal ? second_tile(x, y) : nullptr;
    if (middle) return middle->repeated_id_at(quarter.right, quarter.low);
    if (patch.ground == "open-sky") {
        if (const auto cloud = cloud_tile_id(x, y, quarter)) return *cloud;
    }
    const Tile& variant = floor_variant(patch, x, y);
    const bool has_variant = &variant != &patch;
    if (has_variant && is_true_for_all(cells_around(x, y, 1), [&](int nx, int ny) {
            return continues_into(x, y, nx, ny);
        }))
        return variant.id_at(0, 0, quarter);
    const Tile* deep = continues.diagonal ? tile_with_suffix(x, y, "-deep") : nullptr;
    if (deep) return deep_tile_id(patch, *deep, x, y, quarter);
    return std::nullopt;
}

/// Returns the piece of a cloud at this place in the sky, or nothing. Each block of cells has one
/// cloud at a random position, if there is room for all of it.
std::optional<int> GroundTiler::cloud_tile_id(int x, int y, Quarter quarter) const {
    const auto clouds = ground_.find("clouds-apart");
    if (clouds == ground_.end()) return std::nullopt;
    constexpr int kBlockWidth = 4, kBlockHeight = 2, kCloudWidth = 2;
    const int row = y / kBlockHeight;
    // Each row of blocks is shifted to the left by another distance.
    const int shift = static_cast<int>(cell_hash(0, row) % kBlockWidth);
    const int column = (x + shift) / kBlockWidth;
    // The position of the cloud in its block. `top` uses other bits of `chance`, so that it doesn't
    // depend on `left`.
    const unsigned chance = cell_hash(column, row);
    const int left = static_cast<int>(chance % (kBlockWidth - kCloudWidth + 1));
    const int top = static_cast<int>(chance / 8 % kBlockHeight);
    const Box cloud{column * kBlockWidth - shift + left, row * kBlockHeight + top, kCloudWidth, 1};
    // Keep clouds at least one cell away from floors. The side of a floor is visible in the two
    // cells of sky below it.
    constexpr int kFloorSide = 2;
    const Box sky{cloud.x - 1, cloud.y - 1 - kFloorSide, cloud.width + 2,
                  cloud.height + 2 + kFloorSide};
    if (!cloud.contains(x, y) || !is_same_ground_in(sky, x, y)) return std::nullopt;
    const Tile& tile = clouds->second;
    const int form = (3 * column + 2 * row) % to_cell(tile.height);  // never two alike side by side
    return tile.id_at(x - cloud.x, form, quarter);
}

/// Returns the piece for rock that gets darker away from walkable ground, or for the dark middle of
/// a pit: a patch within the patch.
int GroundTiler::deep_tile_id(const Tile& patch, const Tile& deep, int x, int y,
                              Quarter quarter) const {
    const auto is_deep = [&](int nx, int ny) {
        // The deep ground has no edge towards other ground that is never visible together with it.
        if (visible_letter_at(nx, ny) != letter_at(map_, x, y))
            return are_in_separate_areas(x, y, nx, ny);
        // The ground continues beyond the map's edge.
        const int inside_x = std::clamp(nx, 0, map_.width() - 1);
        const int inside_y = std::clamp(ny, 0, map_.height() - 1);
        return deep_[inside_y][inside_x] != 0;
    };
    constexpr Neighbours kNoEdges{.beside = true, .vertical = true, .diagonal = true};
    if (!is_deep(x, y)) return patch_piece(patch, quarter, kNoEdges);
    return patch_piece(deep, quarter, check_neighbours(x, y, quarter, is_deep));
}

/// Returns the tile whose pieces a patch shows at its edge. They also show some of the ground
/// beside the patch.
const Tile& GroundTiler::edge_variant(const Tile& patch, int x, int y, Quarter quarter,
                                      Neighbours continues) const {
    const int next_x = x + quarter.dx(), next_y = y + quarter.dy();
    // If the front of another rock is visible beside or diagonal to this cell, show it instead of
    // floor.
    const auto is_rock_front = [&](int ny) {
        return tile(next_x, ny).is_wall_front() && tile_with_suffix(next_x, ny, "-ends");
    };
    const bool has_floor_edge = !continues.vertical && tile(x, next_y).terrain != kWall;
    const Tile* beside_front = tile_with_suffix(x, y, "-faced");
    if (beside_front &&
        (is_rock_front(y) || (continues.beside && !has_floor_edge && is_rock_front(next_y))))
        return *beside_front;
    // A pit or path directly below a wall is in the wall's shadow.
    const bool is_in_shadow = patch.terrain != kWall && is_below_wall(x, y);
    const Tile* shadow_end = is_in_shadow && casts_no_shadow(next_x, y - 1)
                                 ? tile_with_suffix(x, y, "-shade-ends")
                                 : nullptr;
    if (shadow_end) return *shadow_end;
    // If the floor beside the patch is in a shadow, use tiles that show it shaded.
    const bool is_beside_shadow =
        !continues.beside && patch.terrain != kOpen && is_shaded(next_x, y);
    const Tile* shaded =
        is_in_shadow || is_beside_shadow ? tile_with_suffix(x, y, "-below-wall") : nullptr;
    return shaded ? *shaded : patch;
}

/// Marks the cells that are covered by things and boxes.
void GroundTiler::find_covered(const Tiles& objects) {
    covered_ = no_cells(map_.width(), map_.height());
    const auto cover = [&](int x, int y) {
        if (x >= 0 && y >= 0 && x < map_.width() && y < map_.height()) covered_[y][x] = 1;
    };
    for (const MapObject& object : map_.objects) {
        const Tile& tile = objects.at(object.name);
        if (tile.is_flat || object.is_added_wall()) continue;
        const Box cells = touched_cells({object.x, object.y, tile.width, tile.height});
        for (int y = cells.y; y < cells.y + cells.height; ++y) {
            for (int x = cells.x; x < cells.x + cells.width; ++x) cover(x, y);
        }
    }
    for (const TreasureBox& box : map_.boxes) cover(box.x, box.y);
}

/// Marks the cells of rock and pits that are at least two cells from the edge of their patch, if
/// there are darker tiles for them (`-deep`). Small groups are left out, because they would look
/// like holes.
void GroundTiler::find_deep_ground() {
    constexpr int kMinDistance = 2, kMinCells = 24;
    const auto is_deep = [&](int x, int y) {
        if (!tile_with_suffix(x, y, "-deep")) return false;
        // The side of a pit (`-depth`) is still visible in the first of these rows.
        const bool shows_side =
            tile_with_suffix(x, y, "-depth") && rows_above(x, y) == kMinDistance;
        return !shows_side && is_same_ground_in(cells_around(x, y, kMinDistance), x, y);
    };
    // Only squares of 2 × 2 cells count, because a narrow strip would look like a stain.
    deep_ = no_cells(map_.width(), map_.height());
    for (int y = 0; y + 1 < map_.height(); ++y) {
        for (int x = 0; x + 1 < map_.width(); ++x) {
            if (is_true_for_all({x, y, 2, 2}, is_deep))
                deep_[y][x] = deep_[y][x + 1] = deep_[y + 1][x] = deep_[y + 1][x + 1] = 1;
        }
    }
    remove_small_groups(deep_, kMinCells);
}

}  // namespace bake
