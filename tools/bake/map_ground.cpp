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

/// Returns the drawing for quarter `q` (0 to 3) of a cell that belongs to a patch: ground with its
/// own edges, such as a path. `horizontal` (left or right), `vertical` (above or below) and
/// `diagonal` say which neighbours belong to the patch, too. There is an edge towards the others.
///
/// The upper four rows of the tile show a whole patch of 2 × 2 cells, so each of its quarters has a
/// different edge. Of the two cells below it, the left one is for quarters whose diagonal neighbour
/// is the only one that doesn't belong to the patch, and the right one has no edges.
const int& patch_tile(const Tile& patch, int q, bool horizontal, bool vertical, bool diagonal) {
    const int right = q % 2, low = q / 2;
    // Columns 0 and 3, and rows 0 and 3, have an edge. A left quarter without an edge is that of
    // the patch's right cell, and so on.
    int column = horizontal ? 2 - right : 3 * right, row = vertical ? 2 - low : 3 * low;
    if (horizontal && vertical) {
        column = diagonal ? 2 + right : right;
        row = 4 + low;
    }
    return patch.tile_ids[row * patch.width + column];
}

/// Removes the group of adjacent cells to which a cell belongs, and returns their positions.
std::vector<std::pair<int, int>> take_group(std::vector<std::vector<char>>& cells, int x, int y) {
    std::vector<std::pair<int, int>> group;
    const auto take = [&](int nx, int ny) {
        if (nx < 0 || ny < 0 || ny >= std::ssize(cells) || nx >= std::ssize(cells[ny])) return;
        if (std::exchange(cells[ny][nx], 0)) group.emplace_back(nx, ny);
    };
    take(x, y);
    for (std::size_t i = 0; i < group.size(); ++i) {
        const auto [group_x, group_y] = group[i];
        take(group_x - 1, group_y);
        take(group_x + 1, group_y);
        take(group_x, group_y - 1);
        take(group_x, group_y + 1);
    }
    return group;
}

/// Clears all groups of adjacent cells that have fewer than `min_size` cells.
void remove_small_groups(std::vector<std::vector<char>>& cells, std::size_t min_size) {
    std::vector<std::vector<char>> remaining = cells;  // cells that aren't in any group yet
    for (int y = 0; y < std::ssize(cells); ++y) {
        for (int x = 0; x < std::ssize(cells[y]); ++x) {
            const std::vector<std::pair<int, int>> group = take_group(remaining, x, y);
            if (group.size() >= min_size) continue;
            for (const auto& [group_x, group_y] : group) cells[group_y][group_x] = 0;
        }
    }
}

}  // namespace

int GroundTiler::tile_id_at(int x, int y, int q) const {
    const Tile& base = tile(x, y);
    if (base.is_patch) return patch_tile_id(base, x, y, q);
    if (base.is_face()) return wall_tile_id(base, x, y, q);
    constexpr bool kIsPatchCorner = false;
    if (const int* bent = bend_tile_id(x, y, q, kIsPatchCorner)) return *bent;
    if (const Tile* rim = tile_with_suffix(x, y, "-rim"); rim && is_harmful(x, y, 0, 0))
        return harmful_tile_id(base, *rim, x, y, q);
    if (const int* sill = sill_tile_id(x, y, q)) return *sill;
    if (const int* end = shadow_end_tile_id(x, y, q)) return *end;
    if (const Tile* lights = tile_with_suffix(x, y, "-lights"); lights && !is_shaded(x, y))
        return light_tile_id(*lights, x, y, q);
    const Tile& tile = floor_variant(base, x, y);
    // The pattern of open ground continues across the whole map. That of other ground, such as
    // stairs, starts at its upper edge.
    const int above = tile.terrain == kOpen ? y : run_length(x, y, -1);
    const int column = (2 * x + q % 2) % tile.width, row = (2 * above + q / 2) % tile.height;
    return tile.tile_ids[row * tile.width + column];
}

/// Returns the piece of a floor that has a sill towards damaging ground beside, above or below it,
/// or null.
const int* GroundTiler::sill_tile_id(int x, int y, int q) const {
    const Tile* sill = tile_with_suffix(x, y, "-sill");
    if (!sill) return nullptr;
    const int right = q % 2, low = q / 2;
    // 1 = beside the cell, 2 = above or below it, 3 = both
    const int edge = is_harmful(x, y, right ? 1 : -1, 0) + 2 * is_harmful(x, y, 0, low ? 1 : -1);
    if (edge == 0) return nullptr;
    const int column = 2 * (edge - 1) + right;  // two columns for each kind of edge
    return &sill->tile_ids[low * sill->width + column];
}

/// Returns the piece of a floor on which the shadow of the wall above ends, or null.
const int* GroundTiler::shadow_end_tile_id(int x, int y, int q) const {
    if (y == 0 || !tile(x, y - 1).is_face()) return nullptr;
    const Tile* ends = tile_with_suffix(x, y, "-shaded-ends");
    if (!ends || !casts_no_shadow(x + (q % 2 ? 1 : -1), y - 1)) return nullptr;
    return &ends->tile_ids[q];
}

/// Whether the cell at this offset has damaging ground and can be on the screen together with this
/// one.
bool GroundTiler::is_harmful(int x, int y, int dx, int dy) const {
    return map_.letters.at(letter_at(map_, x + dx, y + dy)).tile.ends_with("-harm") &&
           !are_in_separate_areas(x, y, x + dx, y + dy);
}

/// Returns the drawing for quarter `q` of a cell with damaging ground. Such ground has a rim, and
/// the game doesn't recognise a cell that only shows pieces of the rim. At least one quarter has to
/// show the inside of the ground, or the variant `-above-edge` that is used at its lower edge. If
/// none does, the first quarter shows the inside.
int GroundTiler::harmful_tile_id(const Tile& tile, const Tile& rim, int x, int y, int q) const {
    const int inside = tile.tile_ids[0];
    const int above_edge_part = tile_with_suffix(x, y, "-above-edge")->tile_ids[0];
    const auto part_for = [&](int quarter) {
        const int right = quarter % 2, low = quarter / 2;
        const int dx = right ? 1 : -1, dy = low ? 1 : -1;
        const auto same = [&](int nx, int ny) {
            return visible_letter_at(nx, ny) == letter_at(map_, x, y) ||
                   are_in_separate_areas(x, y, nx, ny);
        };
        const bool horizontal = same(x + dx, y), vertical = same(x, y + dy);
        if (horizontal && vertical && same(x + dx, y + dy)) return inside;
        if (horizontal && !vertical && low) return above_edge_part;
        return patch_tile(rim, quarter, horizontal, vertical, false);
    };
    const std::array parts{part_for(0), part_for(1), part_for(2), part_for(3)};
    const bool is_recognised = std::ranges::any_of(
        parts, [&](int number) { return number == inside || number == above_edge_part; });
    if (!is_recognised && q == 0) return inside;
    return parts[q];
}

bool GroundTiler::is_beside_harmful(int x, int y) const {
    return is_harmful(x, y, -1, 0) || is_harmful(x, y, 1, 0) || is_harmful(x, y, 0, -1) ||
           is_harmful(x, y, 0, 1);
}

const Tile* GroundTiler::tile_with_suffix(int x, int y, const char* suffix) const {
    const auto found = ground_.find(map_.letters.at(letter_at(map_, x, y)).tile + suffix);
    return found == ground_.end() ? nullptr : &found->second;
}

/// Whether this cell casts no shadow, so that the shadow of a wall beside it ends here. Floors and
/// ledges cast none.
bool GroundTiler::casts_no_shadow(int x, int y) const {
    const Tile& tile = this->tile(x, y);
    return tile.terrain != kWall || (!tile.is_patch && !tile.is_face());
}

/// Whether a wall casts its shadow on this cell and the ground has tiles for that.
bool GroundTiler::is_shaded(int x, int y) const {
    return y > 0 && this->tile(x, y - 1).is_face() &&
           (tile_with_suffix(x, y, "-shaded") || tile_with_suffix(x, y, "-below-wall"));
}

/// Returns the tile for a cell of floor: shaded below a wall, and occasionally worn or cracked, if
/// there are tiles for that.
const Tile& GroundTiler::floor_variant(const Tile& tile, int x, int y) const {
    if (tile.terrain != kOpen) return tile;
    const auto variant_or_default = [&](const char* suffix) -> const Tile& {
        const Tile* found = tile_with_suffix(x, y, suffix);
        return found ? *found : tile;
    };
    if (y > 0 && this->tile(x, y - 1).is_face()) return variant_or_default("-shaded");
    constexpr int kBlockWidth = 7, kBlockHeight = 4;
    // One cell in each block is worn or cracked, and two such cells are never next to each other.
    // Neighbouring blocks alternate between the two tiles, so that the same crack isn't visible
    // twice.
    const int row = y / kBlockHeight;
    const int shifted_x = x + row % 2 * 2;  // every other row of blocks is shifted by two cells
    const int column = shifted_x / kBlockWidth;
    const unsigned chance = cell_hash(column, row);
    const int at_x = static_cast<int>(chance % (kBlockWidth - 1));
    const int at_y = static_cast<int>(chance / kBlockWidth % (kBlockHeight - 1));
    if (shifted_x % kBlockWidth != at_x || y % kBlockHeight != at_y) return tile;
    if (covered_[y][x]) return tile;  // part of the crack would show next to the crate
    if (tile_with_suffix(x, y, "-sill") && is_beside_harmful(x, y)) return tile;
    return variant_or_default((column + row) % 2 ? "-worn" : "-cracked");
}

/// Returns how the upper left corner of a cell is lit. Open ground has large patches of light and
/// shade. They run diagonally, because along rows and columns of cells they would have straight
/// edges. There are none next to other kinds of ground.
GroundTiler::Light GroundTiler::light_at(int x, int y) const {
    const auto wave = [](int at_x, int at_y) {
        return std::sin(at_x * 0.37 + at_y * 0.23 + 1.3 * std::sin(at_y * 0.29)) *
               std::sin(at_y * 0.39 - at_x * 0.25 + 1.3 * std::sin(at_x * 0.23));
    };
    constexpr double kThreshold = 0.25;
    if (std::abs(wave(x, y)) < kThreshold) return kNormalLight;
    const std::string& ground = map_.letters.at(letter_at(map_, x, y)).tile;
    for (int i = 1; i < 4; ++i) {  // the other three cells that share this corner
        const int nx = x - i % 2, ny = y - i / 2;
        if (nx < 0 || ny < 0 || map_.letters.at(visible_letter_at(nx, ny)).tile != ground)
            return kNormalLight;
        if (is_shaded(nx, ny)) return kNormalLight;
    }
    if (wave(x, y) > 0) return kShade;
    for (int i = 0; i < 9; ++i) {  // no cell has both lit and shaded corners
        if (wave(x + i % 3 - 1, y + i / 3 - 1) >= kThreshold) return kNormalLight;
    }
    return kSunlight;
}

/// Returns the piece that shows the light on a cell. `lights` has one cell for each combination of
/// shaded corners, followed by one for each combination of lit corners.
int GroundTiler::light_tile_id(const Tile& lights, int x, int y, int q) const {
    constexpr int kColumns = 8;        // cells in a row of `lights`
    constexpr int kCombinations = 16;  // of shaded corners
    std::array<int, 3> corners{};      // a bit mask of the corners for each kind of light
    for (int i = 0; i < 4; ++i) {
        const int nx = x + i % 2, ny = y + i / 2;
        const bool inside = nx < map_.width() && ny < map_.height();
        corners[inside ? light_at(nx, ny) : kNormalLight] += 1 << i;
    }
    const int cell = corners[kShade] ? corners[kShade] : kCombinations + corners[kSunlight];
    const int row = 2 * (cell / kColumns) + q / 2, column = 2 * (cell % kColumns) + q % 2;
    return lights.tile_ids[row * lights.width + column];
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

/// Returns how many cells of the same ground follow above (-1) or below (1).
int GroundTiler::run_length(int x, int y, int direction) const {
    int cells = 0;
    for (int next = y + direction; next >= 0 && next < map_.height(); next += direction, ++cells) {
        if (visible_letter_at(x, next) != visible_letter_at(x, y)) break;
    }
    return cells;
}

/// Returns the row of the wall's tile for the upper or (`low`) lower half of a cell. Rows are
/// counted from the top of the wall on the map. A wall that is one cell high shows the first and
/// the last row.
int GroundTiler::wall_row(const Tile& tile, int x, int y, int low) const {
    const int above = run_length(x, y, -1), below = run_length(x, y, 1);
    if (above + below == 0) return low * (tile.height - 1);
    // High rock has a top edge and a foot, and between them always the same row, without repeating
    // bands.
    constexpr int kMiddle = 2, kFoot = 3;
    if (above > 0 && tile_with_suffix(x, y, "-meets")) return below == 0 && low ? kFoot : kMiddle;
    return (2 * above + low) % tile.height;
}

/// Returns the piece of a wall's face. Its corner is visible where the wall ends or stands in front
/// of the neighbouring piece, if there are tiles for that.
int GroundTiler::wall_tile_id(const Tile& tile, int x, int y, int q) const {
    const int right = q % 2, next = x + (right ? 1 : -1);
    const int row = wall_row(tile, x, y, q / 2);
    const char self = letter_at(map_, x, y), neighbour = visible_letter_at(next, y);
    const std::string& ends = map_.letters.at(self).inner_tile;
    // Steps have a stone border on each side.
    const Tile* side =
        this->tile(next, y).terrain == kStairs ? tile_with_suffix(x, y, "-by-steps") : nullptr;
    if (side && neighbour != self) return side->tile_ids[row * side->width + right];
    if (!ends.empty() && neighbour != self) return middle_tile_id(ends, x, y, 2 * row + right);
    if (const int* capped = capped_tile_id(x, y, q)) return *capped;
    if (const int* rim = wall_rim_tile_id(x, y, q)) return *rim;
    if (const int* end = wall_end_tile_id(x, y, q)) return *end;
    return tile.tile_ids[row * tile.width + (2 * x + right) % tile.width];
}

/// The front of a wall starts with different tiles if the wall's top is visible above it. Returns
/// their piece for this place, or null.
const int* GroundTiler::capped_tile_id(int x, int y, int q) const {
    const Tile* capped = tile_with_suffix(x, y, "-capped");
    if (!capped || y == 0) return nullptr;
    const int right = q % 2, low = q / 2;
    const Tile& above = tile(x, y - 1);
    const bool is_below_top = run_length(x, y, -1) == 0 && above.is_patch &&
                              above.terrain == kWall && !are_in_separate_areas(x, y, x, y - 1);
    const bool is_foot = low && run_length(x, y, 1) == 0;
    if (!is_below_top || is_foot) return nullptr;
    return &capped->tile_ids[low * capped->width + (2 * x + right) % capped->width];
}

/// Returns the piece for the upper edge of a wall, which also shows the floor above it, or null.
const int* GroundTiler::wall_rim_tile_id(int x, int y, int q) const {
    const int right = q % 2, low = q / 2;
    const Tile* rim = low == 0 && y > 0 ? tile_with_suffix(x, y, "-rim") : nullptr;
    if (!rim) return nullptr;
    const std::optional<int> column = rim_column(x, y, right);
    return column && *column < rim->width ? &rim->tile_ids[*column] : nullptr;
}

/// Returns the column of the tile `-rim` for the left or right half of a cell, or nothing if no
/// upper edge is visible there.
std::optional<int> GroundTiler::rim_column(int x, int y, int right) const {
    // Columns of the tile `-rim`. Those in the second line are followed by the one for the right
    // half of the cell.
    constexpr int kLeftEnd = 0, kRightEnd = 3;
    constexpr int kMiddle = 1, kFloorCorner = 4, kRimInFront = 6, kLowerNeighbour = 8;
    const int next = x + (right ? 1 : -1);
    const bool is_same_beside = visible_letter_at(next, y) == letter_at(map_, x, y);
    const bool is_floor_diagonal =
        tile(next, y - 1).terrain != kWall && !are_in_separate_areas(x, y, next, y - 1);
    if (run_length(x, y, -1) > 0) {
        if (!is_same_beside || !is_floor_diagonal) return std::nullopt;
        // The wall begins in this row in the neighbouring column, but higher up in this one: show
        // the corner of the floor above the neighbouring piece.
        return kLowerNeighbour + right;
    }
    if (are_in_separate_areas(x, y, x, y - 1)) return std::nullopt;
    const bool wall_continues = tile(next, y).terrain == kWall;
    if (tile(x, y - 1).terrain != kWall) {
        // This part of the wall stands in front of the neighbouring one, so its side is visible.
        if (is_same_beside && run_length(next, y, 1) < run_length(x, y, 1) &&
            !are_in_separate_areas(x, y, next, y))
            return kRimInFront + right;
        if (wall_continues) return kMiddle + right;
        return right ? kRightEnd : kLeftEnd;
    }
    if (!wall_continues || !is_floor_diagonal) return std::nullopt;
    // There is rock above this cell, but floor diagonally above it: show the corner of that floor.
    return kFloorCorner + right;
}

/// Returns the piece for the corner where a wall ends or stands in front of the neighbouring piece,
/// or null.
const int* GroundTiler::wall_end_tile_id(int x, int y, int q) const {
    const int right = q % 2, next = x + (right ? 1 : -1);
    const Tile* corner = tile_with_suffix(x, y, "-ends");
    if (!corner || are_in_separate_areas(x, y, next, y)) return nullptr;
    WallEnd end = wall_end(x, y, next);
    if (end == kContinues) return nullptr;
    // Not all tiles have pieces for the other kinds of ends.
    if (end == kBesideShadow && corner->width <= kBesideShadow) end = kFreeEnd;
    if (end >= corner->width) return nullptr;
    const int row = wall_row(tile(x, y), x, y, q / 2);
    return &corner->tile_ids[row * corner->width + end + right];
}

GroundTiler::WallEnd GroundTiler::wall_end(int x, int y, int next) const {
    const int above = run_length(x, y, -1), below = run_length(x, y, 1);
    const bool is_same_beside = visible_letter_at(next, y) == letter_at(map_, x, y);
    if (is_same_beside && run_length(next, y, 1) < below) return kInFront;
    const Tile& beside = tile(next, y);
    if (beside.terrain == kOpen && is_shaded(next, y)) return kBesideShadow;
    if (beside.terrain != kWall) return kFreeEnd;
    const bool is_ledge = !beside.is_patch && !beside.is_face();
    if (!is_ledge) return kContinues;
    const bool is_middle_of_high_rock = above > 0 && below > 0;
    return is_middle_of_high_rock ? kFreeEnd : kInFront;
}

/// Returns the piece for the top of a rock next to a cell that shows the front of a wall, or null.
const int* GroundTiler::rock_beside_face(int x, int y, int q) const {
    const int next = x + (q % 2 ? 1 : -1), low = q / 2;
    const Tile& face = tile(next, y);
    const Tile* meets = face.is_face() ? tile_with_suffix(next, y, "-meets") : nullptr;
    if (!meets || are_in_separate_areas(x, y, next, y)) return nullptr;
    const auto open = [&](int nx, int ny) {
        return ny >= 0 && ny < map_.height() && tile(nx, ny).terrain != kWall &&
               !are_in_separate_areas(x, y, nx, ny);
    };
    // Rows of the tile `-meets` for the upper end of the front, if there is floor above it.
    constexpr int kBelowFloor = 5, kBesideFloor = 4;
    int row = wall_row(face, next, y, low);
    if (low && open(x, y + 1)) return nullptr;  // the rock shows its own edge instead
    if (row == 0 && open(x, y - 1))
        row = kBelowFloor;
    else if (row == 0 && open(next, y - 1))
        row = kBesideFloor;
    else if (!low && open(x, y - 1))
        return nullptr;  // the same at the rock's upper edge
    return &meets->tile_ids[row * meets->width + q % 2];
}

/// Returns the piece of a cloud at this place in the sky, or null. Each block of cells has one
/// cloud at a random position, if there is room for all of it.
const int* GroundTiler::cloud_tile_id(int x, int y, int q) const {
    constexpr int kBlockWidth = 4, kBlockHeight = 2, kCloudWidth = 2;
    const auto clouds = ground_.find("clouds-apart");
    if (clouds == ground_.end()) return nullptr;
    const int row = y / kBlockHeight, shift = static_cast<int>(cell_hash(0, row) % kBlockWidth);
    const int column = (x + shift) / kBlockWidth;
    const unsigned chance = cell_hash(column, row);
    const int left =
        column * kBlockWidth - shift + static_cast<int>(chance % (kBlockWidth - kCloudWidth + 1));
    // Uses other bits of `chance`, so that it doesn't depend on `left`.
    const int top = row * kBlockHeight + static_cast<int>(chance / 8 % kBlockHeight);
    if (y != top || x < left || x >= left + kCloudWidth) return nullptr;
    // Keep clouds at least one cell away from floors. The side of a floor is visible in the two
    // cells of sky below it.
    constexpr int kFloorSide = 2;
    for (int ny = top - 1 - kFloorSide; ny <= top + 1; ++ny) {
        for (int nx = left - 1; nx <= left + kCloudWidth; ++nx) {
            const bool inside = nx >= 0 && ny >= 0 && nx < map_.width() && ny < map_.height();
            if (inside && !are_in_separate_areas(x, y, nx, ny) &&
                visible_letter_at(nx, ny) != visible_letter_at(x, y))
                return nullptr;
        }
    }
    const Tile& tile = clouds->second;
    const int form = (3 * column + 2 * row) % (tile.height / 2);  // never two alike side by side
    return &tile.tile_ids[(2 * form + q / 2) * tile.width + 2 * (x - left) + q % 2];
}

/// Whether a pond has a shore that replaces the edge of this sand.
bool GroundTiler::has_shore(int x, int y, const Tile& sand) const {
    const Tile* shore = tile_with_suffix(x, y, "-on-way");
    return shore && sand.is_patch && shore->outer_ground == sand.ground;
}

/// Whether a patch has no edge towards another cell, because it continues there or because the two
/// are never on the screen together.
bool GroundTiler::continues_into(int x, int y, int nx, int ny) const {
    const char self = letter_at(map_, x, y);
    if (visible_letter_at(nx, ny) == self || are_in_separate_areas(x, y, nx, ny)) return true;
    const Tile &tile = this->tile(x, y), &next = this->tile(nx, ny);
    // The top of a rock has no edge towards the rock's own front, if there are tiles for that.
    if (tile.terrain == kWall && next.is_face())
        return tile_with_suffix(x, y, "-faced") && (ny > y || !tile_with_suffix(nx, ny, "-meets"));
    // A wall within a room continues into the walls around the room.
    if (tile.ground == "wall-top" && next.ground == "hall-top") return next.is_patch || ny > y;
    // Water continues below a pier.
    if (tile.ground == "water" && next.is_patch && next.outer_ground == tile.ground) return true;
    // Sand has no edge towards a pond, because the pond's tiles show the shore.
    if (tile.terrain != kOpen) return has_shore(x, y, next);
    // The rim of an iron floor doesn't cross the exit.
    if (tile.ground == "iron" && map_.has_door_down(nx, ny)) return true;
    if (next.terrain != kOpen && has_shore(nx, ny, tile)) return true;
    if (tile.is_closed) return next.terrain == kStairs;
    // Grass in a hall reaches its walls.
    if (tile.ground == "grass" && next.ground == "hall-top") return true;
    if (next.has_battlements || (ny < y && next.is_face() && reaches_walls(x, y))) return true;
    // The tiles for the corners of a rock also show the ground beside it.
    const Tile* ends = tile_with_suffix(nx, ny, "-ends");
    if (ends && ends->ground == tile.ground) return true;
    // Paths continue without an edge into other paths, stairs and ground that is drawn on top of
    // them.
    return next.terrain == kStairs || next.outer_ground == tile.ground ||
           (next.terrain == kOpen && next.is_patch && !next.is_raised() && !next.is_verge &&
            next.ground != tile.outer_ground);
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

/// Returns the piece of a patch for a quarter of a cell. It depends on the neighbours beside it,
/// above or below it, and diagonal to it.
int GroundTiler::patch_tile_id(const Tile& tile, int x, int y, int q) const {
    const int right = q % 2, low = q / 2;
    const int dx = right ? 1 : -1, dy = low ? 1 : -1;
    if (tile.terrain == kWall) {
        if (const int* part = rock_beside_face(x, y, q)) return *part;
    }
    const bool horizontal = continues_into(x, y, x + dx, y),
               vertical = continues_into(x, y, x, y + dy),
               diagonal = continues_into(x, y, x + dx, y + dy);
    if (horizontal) {
        if (const int* part = side_end_tile_id(x, y, q, diagonal)) return *part;
    }
    if (const int* part = kerb_tile_id(x, y, q, horizontal, vertical, diagonal)) return *part;
    // Below the upper edge of a pit, its side is visible. If the pit ends directly below this cell,
    // the variant `-depth-foot` is used, which also shows the edge of what is there.
    const Tile* depth = tile_with_suffix(x, y, vertical ? "-depth" : "-depth-foot");
    const int above = run_length(x, y, -1), half_rows_down = 2 * above + low;
    const bool below_edge = half_rows_down > 0 && !are_in_separate_areas(x, y, x, y - above - 1);
    if (depth && below_edge && half_rows_down <= depth->height)
        return depth_tile_id(*depth, x, y, q, horizontal, diagonal);
    if (const int* part = bend_tile_id(x, y, q, !horizontal && !vertical)) return *part;
    if (horizontal && vertical) {
        if (const auto part = inner_tile_id(tile, x, y, q, diagonal)) return *part;
    }
    return patch_tile(edge_variant(tile, x, y, dx, dy, horizontal, vertical), q, horizontal,
                      vertical, diagonal);
}

/// Returns the piece for a quarter of a cell without an edge, if there is a special one: the middle
/// of the patch, a cloud, or worn or deep ground.
std::optional<int> GroundTiler::inner_tile_id(const Tile& tile, int x, int y, int q,
                                              bool diagonal) const {
    const std::string& middle = map_.letters.at(letter_at(map_, x, y)).inner_tile;
    if (diagonal && !middle.empty()) return middle_tile_id(middle, x, y, q);
    const int* cloud = tile.ground == "open-sky" ? cloud_tile_id(x, y, q) : nullptr;
    if (cloud) return *cloud;
    const Tile& worn = floor_variant(tile, x, y);
    const auto is_surrounded = [&] {
        for (int i = 0; i < 9; ++i) {
            if (!continues_into(x, y, x + i % 3 - 1, y + i / 3 - 1)) return false;
        }
        return true;
    };
    if (&worn != &tile && is_surrounded()) return worn.tile_ids.at(q);
    if (diagonal && tile_with_suffix(x, y, "-deep")) return deep_tile_id(tile, x, y, q);
    return std::nullopt;
}

/// Returns the tile whose pieces a patch shows at its edge. They also show some of the ground
/// beside the patch.
const Tile& GroundTiler::edge_variant(const Tile& tile, int x, int y, int dx, int dy,
                                      bool horizontal, bool vertical) const {
    // If the front of another rock is visible beside this cell, show it instead of floor.
    const Tile* faced = tile_with_suffix(x, y, "-faced");
    const auto is_rock_front = [&](int ny) {
        return this->tile(x + dx, ny).is_face() && tile_with_suffix(x + dx, ny, "-ends");
    };
    const bool floor_beyond = !vertical && this->tile(x, y + dy).terrain != kWall;
    if (faced && (is_rock_front(y) || (horizontal && !floor_beyond && is_rock_front(y + dy))))
        return *faced;
    // If the floor beside the patch is in the shadow of a wall, use tiles that show it shaded. A
    // pit or path directly below the wall is in the shadow itself.
    const bool is_below_face = tile.terrain != kWall && y > 0 && this->tile(x, y - 1).is_face();
    const bool is_beside_shadow = !horizontal && tile.terrain != kOpen && is_shaded(x + dx, y);
    if (!is_below_face && !is_beside_shadow) return tile;
    const Tile* shade_ends = is_below_face && casts_no_shadow(x + dx, y - 1)
                                 ? tile_with_suffix(x, y, "-shade-ends")
                                 : nullptr;
    if (shade_ends) return *shade_ends;
    const Tile* below_wall = tile_with_suffix(x, y, "-below-wall");
    return below_wall ? *below_wall : tile;
}

/// Returns the letter of the path that surrounds this corner of the cell, or 0. The path then
/// covers the corner, so that it looks less angular. Terraces keep their corners.
char GroundTiler::path_around_corner(int x, int y, int dx, int dy) const {
    const int nx = x + dx, ny = y + dy;
    // The cells above these four are needed as well, because they may cast a shadow.
    if (std::min({x, nx, y - 1, ny - 1}) < 0 || std::max(x, nx) >= map_.width() ||
        std::max(y, ny) >= map_.height())
        return 0;
    const char path = visible_letter_at(nx, ny);
    if (visible_letter_at(nx, y) != path || visible_letter_at(x, ny) != path) return 0;
    const Tile* bends = tile_with_suffix(nx, ny, "-bends");
    const Tile& plain = tile(x, y);
    if (!bends || plain.is_raised()) return 0;
    // Ice floes are surrounded by water. Water has no `ground`, so the name of its tile is
    // compared.
    const std::string& around =
        plain.terrain == kOpen ? plain.ground : map_.letters.at(visible_letter_at(x, y)).tile;
    if (around != bends->outer_ground) return 0;
    const bool knows_shade = tile_with_suffix(nx, ny, "-bends-below-wall");
    for (const auto& [cx, cy] : {std::pair{x, y}, {nx, y}, {x, ny}, {nx, ny}}) {
        if (are_in_separate_areas(x, y, cx, cy)) return 0;
        if (!knows_shade && tile(cx, cy - 1).is_face()) return 0;
    }
    return path;
}

/// Returns the piece that smooths a diagonal path, or null. Without these pieces, the path would
/// look like stairs. They cut its outer corners and fill its inner ones. `is_patch_corner` is true
/// for an outer corner of a path or of another patch.
const int* GroundTiler::bend_tile_id(int x, int y, int q, bool is_patch_corner) const {
    const int right = q % 2, low = q / 2, dx = right ? 1 : -1, dy = low ? 1 : -1;
    // The cells of the tile `-bends`: an inner corner that the path fills, an outer corner that is
    // cut, and the parts of the path beside, above or below, and diagonal to a filled corner.
    enum BendCell { kFilled, kCut, kBesideFilled, kAboveOrBelowFilled, kDiagonalToFilled };
    const auto piece = [&](char path, BendCell cell) -> const int* {
        if (!path) return nullptr;
        const char* suffix = "-bends";
        if (tile(x, y - 1).is_face())
            suffix = casts_no_shadow(x + dx, y - 1) ? "-bends-shade-ends" : "-bends-below-wall";
        const Tile& bends = ground_.at(map_.letters.at(path).tile + suffix);
        return &bends.tile_ids[(cell / 2 * 2 + low) * bends.width + cell % 2 * 2 + right];
    };
    if (const int* filled = piece(path_around_corner(x, y, dx, dy), kFilled)) return filled;
    if (is_patch_corner) {
        const char beside = path_around_corner(x + dx, y, -dx, -dy);
        return piece(beside ? beside : path_around_corner(x, y + dy, -dx, -dy), kCut);
    }
    if (const int* upright = piece(path_around_corner(x + dx, y, -dx, dy), kBesideFilled))
        return upright;
    if (const int* level = piece(path_around_corner(x, y + dy, dx, -dy), kAboveOrBelowFilled))
        return level;
    return piece(path_around_corner(x + dx, y + dy, -dx, -dy), kDiagonalToFilled);
}

/// Returns the kerb where paving meets an earth path, or null.
const int* GroundTiler::kerb_tile_id(int x, int y, int q, bool horizontal, bool vertical,
                                     bool diagonal) const {
    const Tile* kerb = tile_with_suffix(x, y, "-on-way");
    if (!kerb) return nullptr;
    const int right = q % 2, low = q / 2, dx = right ? 1 : -1, dy = low ? 1 : -1;
    const auto is_path = [&](int nx, int ny) {
        const Tile& next = tile(nx, ny);
        return next.is_patch && next.ground == kerb->outer_ground &&
               !are_in_separate_areas(x, y, nx, ny);
    };
    const bool path_horizontal = is_path(x + dx, y), path_vertical = is_path(x, y + dy);
    // Columns of the tiles below: the first two are for a path beside the cell, the next two for
    // one above or below it.
    const int column = 2 * path_vertical + right;
    const bool is_beside_path = path_horizontal || path_vertical;
    const bool is_diagonal_to_path = horizontal && vertical && is_path(x + dx, y + dy);
    if (!is_beside_path && !is_diagonal_to_path) return nullptr;
    // The kerb ends if neither the paving nor the path continues along it.
    const bool is_end = path_horizontal ? !vertical && !path_vertical : !horizontal;
    const Tile* ends = tile_with_suffix(x, y, "-on-way-ends");
    if (ends && is_beside_path && is_end) return &ends->tile_ids[low * ends->width + column];
    // Where the edge of the path meets the paving, the kerb has different tiles.
    const Tile* joins = tile_with_suffix(x, y, "-on-way-joins");
    if (joins && horizontal && vertical && path_horizontal != path_vertical && !diagonal)
        return &joins->tile_ids[low * joins->width + column];
    return &patch_tile(*kerb, q, horizontal && !path_horizontal, vertical && !path_vertical, false);
}

/// Returns the distance of a cell from the edge of its patch, up to `max_distance`.
int GroundTiler::edge_distance(int x, int y, int max_distance) const {
    const auto is_outside = [&](int nx, int ny) {
        return visible_letter_at(nx, ny) != letter_at(map_, x, y) &&
               !are_in_separate_areas(x, y, nx, ny);
    };
    for (int distance = 1; distance <= max_distance; ++distance) {
        for (int i = -distance; i <= distance; ++i) {
            // The four sides of a square around the cell.
            if (is_outside(x + i, y - distance) || is_outside(x + i, y + distance) ||
                is_outside(x - distance, y + i) || is_outside(x + distance, y + i))
                return distance - 1;
        }
    }
    return max_distance;
}

/// Marks the cells that are covered by things and boxes.
void GroundTiler::find_covered(const Tiles& objects) {
    covered_.assign(map_.height(), std::vector<char>(map_.width()));
    for (const MapObject& object : map_.objects) {
        const Tile& tile = objects.at(object.name);
        // Things without a line number are the walls of rooms.
        if (tile.is_flat || object.line == 0) continue;
        // Objects are measured in half cells. All cells that they touch count.
        const int right = std::min(map_.width(), (object.x + tile.width + 1) / 2);
        const int bottom = std::min(map_.height(), (object.y + tile.height + 1) / 2);
        for (int y = std::max(0, object.y / 2); y < bottom; ++y) {
            for (int x = std::max(0, object.x / 2); x < right; ++x) covered_[y][x] = 1;
        }
    }
    for (const TreasureBox& box : map_.boxes) {
        if (box.x < map_.width() && box.y < map_.height()) covered_[box.y][box.x] = 1;
    }
}

/// Marks the cells that are at least two cells from the edge of their patch. The first such row of
/// a pit is left out, because the pit's side is visible there. Small groups are left out as well,
/// because they would look like holes.
void GroundTiler::find_deep_ground() {
    constexpr int kMinDepth = 2, kMinCells = 24;
    const auto is_deep = [&](int x, int y) {
        if (!tile_with_suffix(x, y, "-deep") || edge_distance(x, y, kMinDepth) < kMinDepth)
            return false;
        const bool shows_side =
            tile_with_suffix(x, y, "-depth") && run_length(x, y, -1) == kMinDepth;
        return !shows_side;
    };
    std::vector<std::vector<char>> found(map_.height(), std::vector<char>(map_.width()));
    for (int y = 0; y < map_.height(); ++y) {
        for (int x = 0; x < map_.width(); ++x) found[y][x] = is_deep(x, y);
    }
    // Only squares of 2 × 2 cells count, because a narrow strip would look like a stain.
    deep_.assign(map_.height(), std::vector<char>(map_.width()));
    for (int y = 0; y + 1 < map_.height(); ++y) {
        for (int x = 0; x + 1 < map_.width(); ++x) {
            if (found[y][x] && found[y][x + 1] && found[y + 1][x] && found[y + 1][x + 1])
                deep_[y][x] = deep_[y][x + 1] = deep_[y + 1][x] = deep_[y + 1][x + 1] = 1;
        }
    }
    remove_small_groups(deep_, kMinCells);
}

/// Returns the piece for rock that gets darker away from walkable ground: a patch within the patch.
int GroundTiler::deep_tile_id(const Tile& tile, int x, int y, int q) const {
    const Tile& deep = *tile_with_suffix(x, y, "-deep");
    const int right = q % 2, low = q / 2, dx = right ? 1 : -1, dy = low ? 1 : -1;
    const auto is_deep = [&](int nx, int ny) {
        if (visible_letter_at(nx, ny) != letter_at(map_, x, y))
            return are_in_separate_areas(x, y, nx, ny);
        // The ground continues beyond the map's edge.
        return deep_[std::clamp(ny, 0, map_.height() - 1)][std::clamp(nx, 0, map_.width() - 1)] !=
               0;
    };
    if (!is_deep(x, y)) return patch_tile(tile, q, true, true, true);  // without edges
    return patch_tile(deep, q, is_deep(x + dx, y), is_deep(x, y + dy), is_deep(x + dx, y + dy));
}

/// Returns the piece for the side of a pit, which gets darker below the edge. The columns of
/// `depth` are:
/// - 0 and 3: the left and the right corner of the pit
/// - 1 and 2: two alternating pieces between them
/// - 4 and 5: the left and the right end of the side, where the pit reaches further up in the
///   neighbouring column
/// - 6 and 7: beside a corner of the floor on the left or on the right
int GroundTiler::depth_tile_id(const Tile& depth, int x, int y, int q, bool horizontal,
                               bool diagonal) const {
    const int right = q % 2, above = run_length(x, y, -1);
    const int next = x + (right ? 1 : -1);
    int column = 3 * right;
    if (horizontal && !diagonal)
        column = 6 + right;
    else if (horizontal && run_length(next, y, -1) > above)
        column = 4 + right;
    else if (horizontal)
        column = 1 + right;
    // The side begins half a cell below the edge. A pit with a single row is dark immediately,
    // otherwise it would look like a slab on the floor.
    constexpr int kDarkRow = 2;
    const int half_rows_down = 2 * above + q / 2;
    const int row = is_single_row(x, y) ? kDarkRow : half_rows_down - 1;
    return depth.tile_ids[row * depth.width + column];
}

/// In a column where the pit reaches much further up than in the neighbouring one, returns the
/// drawing for the end of the neighbouring column's side. Returns null if no side ends here.
const int* GroundTiler::side_end_tile_id(int x, int y, int q, bool diagonal) const {
    const int right = q % 2, low = q / 2, next = x + (right ? 1 : -1);
    const Tile* cross = low && !diagonal ? tile_with_suffix(x, y, "-cross-foot") : nullptr;
    if (!cross) cross = tile_with_suffix(x, y, "-cross");
    if (!cross || are_in_separate_areas(x, y, next, y) ||
        visible_letter_at(next, y) != letter_at(map_, x, y))
        return nullptr;
    const int above = run_length(next, y, -1), row = 2 * above + low;
    // If the pit reaches only a little further up in this column, the side of this column is still
    // visible here, and not the end of the neighbouring one.
    const bool is_dark = 2 * (run_length(x, y, -1) - above) > cross->height;
    const bool reaches_map_edge = y == above;
    if (!is_dark || row >= cross->height || reaches_map_edge) return nullptr;
    if (are_in_separate_areas(next, y, next, y - above - 1)) return nullptr;
    constexpr int kDarkRow = 3;  // as dark as the neighbouring side
    const int visible_row = low && is_single_row(next, y) ? kDarkRow : row;
    return &cross->tile_ids[visible_row * cross->width + right];
}

int GroundTiler::middle_tile_id(const std::string& name, int x, int y, int index) const {
    const auto tile = ground_.find(name);
    if (tile == ground_.end()) fail_at(x, y, "there is no ground tile " + name);
    const auto& parts = tile->second.tile_ids;
    return parts.at(index % parts.size());  // a single piece is the same everywhere
}

bool GroundTiler::are_in_separate_areas(int x, int y, int nx, int ny) const {
    return map_.areas.size() > 1 && std::ranges::none_of(map_.areas, [&](const Box& area) {
               return area.contains(x, y) && area.contains(nx, ny);
           });
}

}  // namespace bake
