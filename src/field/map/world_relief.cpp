#include "field/map/world_relief.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>
#include <vector>

#include "field/map/map_file.h"
#include "render/colours.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Tile numbers from content/pictures/w0_map_png.sheet. Some sprites, such as the large mountains,
// exist once for each land type. Those of the next land type are `kLandStride` tiles further.
enum Tile {
    kSeaTile = 60,
    kReef = 61,
    kLastSea = 65,
    kShore = 136,
    kLastShore = 339,
    kFirstSeaFrame = 1116
};
constexpr int kShoreCount = 68, kLandStride = 6;
constexpr int kCapes = 544, kTrees = 612, kPlains = 688, kPlainStride = 82, kPlants = 1006;
constexpr int kHills = 19, kSnowHills = 20, kPetals = 31, kOasis = 7, kDunes = 54, kLastCacti = 57,
              kCrag = 59;

/// A range of tiles of the same kind.
struct TileRange {
    int first, last;
    constexpr bool contains(int tile) const { return tile >= first && tile <= last; }
};
constexpr TileRange kFirs{1, 3}, kBroadLeavedTrees{4, 6}, kSnowyTrees{8, 10};
constexpr TileRange kGreenMountains{11, 14}, kDesertMountains{15, 16}, kSnowyMountains{17, 18};
constexpr TileRange kSnowTiles{20, 29}, kSnowEdges{70, kShore - 1}, kDesertTiles{41, 58};
constexpr TileRange kGreenPlains{30, 38}, kSingleTrees{35, 38}, kDunesAndCacti{kDunes, kLastCacti};
constexpr int kPlainSnow = 25, kPlainSand = 45;

enum Climate { kGreen, kDesert, kSnow, kNoLand };

int tile_at(const GameLib& app, int x, int y) {
    if (x < 0 || y < 0 || x >= app.map_size_x || y >= app.map_size_y) return kSeaTile;
    return app.map_data_put[x][y];
}

bool is_shore(int tile) { return tile >= kShore && tile <= kLastShore; }
bool is_sea(int tile) {
    return (tile >= kSeaTile && tile <= kLastSea) || is_shore(tile) || tile >= kFirstSeaFrame;
}

bool is_hill(int tile) { return tile == kHills || tile == kSnowHills; }

Climate mountain_climate(int tile) {
    if (kGreenMountains.contains(tile)) return kGreen;
    if (kDesertMountains.contains(tile)) return kDesert;
    return kSnowyMountains.contains(tile) ? kSnow : kNoLand;
}

/// Returns the climate of a land tile, based on the same tile numbers that select the battle
/// background (`world_ptn_btl_btbg_tbl`).
Climate ground_climate(int tile) {
    if (kDesertTiles.contains(tile) || kDesertMountains.contains(tile) || tile == kOasis)
        return kDesert;
    const bool is_snowy =
        std::ranges::any_of(std::array{kSnowyTrees, kSnowyMountains, kSnowTiles, kSnowEdges},
                            [&](const TileRange& range) { return range.contains(tile); });
    return is_snowy ? kSnow : kGreen;
}

enum WoodType : int { kNoWood = -1, kFirWood, kBroadLeavedWood, kSnowyWood };

WoodType wood_type(int tile) {
    if (kFirs.contains(tile)) return kFirWood;
    if (kBroadLeavedTrees.contains(tile)) return kBroadLeavedWood;
    return kSnowyTrees.contains(tile) ? kSnowyWood : kNoWood;
}
bool is_wood(int tile) { return wood_type(tile) != kNoWood; }

/// Returns the climate of a tile that has no border between two land types, or `kNoLand` for other
/// tiles. Cells with a climate get plain ground, and trees and mountains are drawn over it.
Climate plain_climate(int tile) {
    if (is_wood(tile)) return ground_climate(tile);
    if (kGreenPlains.contains(tile) || tile == kHills) return kGreen;
    if (kDunesAndCacti.contains(tile) || tile == kPlainSand || tile == kOasis) return kDesert;
    if (tile == kPlainSnow || tile == kSnowHills) return kSnow;
    return mountain_climate(tile);
}

/// Like `plain_climate`, but for a cell. Steep shores have the climate of the land behind them.
Climate land_climate(const GameLib& app, int x, int y) {
    const int tile = tile_at(app, x, y);
    if (tile != kCrag) return plain_climate(tile);
    constexpr std::array<std::array<int, 2>, 8> kAround{
        {{0, -1}, {0, 1}, {-1, 0}, {1, 0}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}}};
    for (const int away : {1, 2}) {
        for (const auto& [dx, dy] : kAround) {
            const int beside = tile_at(app, x + away * dx, y + away * dy);
            if (beside != kCrag && !is_sea(beside)) return ground_climate(beside);
        }
    }
    return kGreen;
}

/// Returns the climate of a cell's ground, or `kNoLand` for the sea.
Climate cell_climate(const GameLib& app, int x, int y) {
    const int tile = tile_at(app, x, y);
    if (is_sea(tile)) return kNoLand;
    return tile == kCrag ? land_climate(app, x, y) : ground_climate(tile);
}

/// Returns the sprite for a cell with a single sprite (trees at the edge of a wood, or a hill), or
/// -1 if there is none.
int single_sprite(int tile, unsigned bits) {
    constexpr int kLoneTrees = 680, kGreenHill = 684, kWhiteHill = 686, kLowHill = 982,
                  kVariantCount = 3;
    if (kSingleTrees.contains(tile)) return kLoneTrees + tile - kSingleTrees.first;
    if (!is_hill(tile)) return -1;
    const int variant = static_cast<int>(bits / 3 % kVariantCount);
    const bool white = tile == kSnowHills;
    if (variant == kVariantCount - 1) return kLowHill + white;
    return (white ? kWhiteHill : kGreenHill) + variant;
}

/// Returns a pseudo-random number that is the same for a cell in every frame.
unsigned cell_random(int x, int y) {
    const unsigned bits =
        (static_cast<unsigned>(x) * 73856093U ^ static_cast<unsigned>(y) * 19349663U) * 2654435761U;
    return bits >> 16;
}

/// Returns a number from 0 to 1 that is made of three bits of a random number.
float random_fraction(unsigned bits, int first_bit) {
    return static_cast<float>(bits >> first_bit & 7) / 7;
}
/// Returns an offset from -16 to 15 pixels that is made of five bits of a random number.
float random_offset(unsigned bits, int first_bit) {
    return static_cast<float>(bits >> first_bit & 31) - 16;
}

/// Returns what `find` computes for a cell, and caches it in `cache`.
template <class Look, class Find>
Look cached_value(const GameLib& app, std::vector<Look>& cache, int x, int y, const Find& find) {
    const int width = app.map_size_x, height = app.map_size_y;
    if (x < 0 || y < 0 || x >= width || y >= height) return find();
    if (cache.empty()) cache.assign(static_cast<std::size_t>(width * height), Look{-1});
    Look& value = cache[static_cast<std::size_t>(y * width + x)];
    if (value < 0) value = find();
    return value;
}

float smooth_step(float fraction) {
    fraction = std::clamp(fraction, 0.0F, 1.0F);
    return fraction * fraction * (3 - 2 * fraction);
}

/// Returns how dark the shade pattern of the plains is at a cell corner, from 0 to 1. Three
/// overlapping waves create round patches of different sizes, and two finer waves make their edges
/// irregular. The ground inside woods is always shaded.
float shade_pattern(const GameLib& app, int x, int y) {
    constexpr float kThreshold = 0.05F, kTransition = 0.5F;
    const bool is_inside_wood = is_wood(tile_at(app, x, y)) && is_wood(tile_at(app, x - 1, y)) &&
                                is_wood(tile_at(app, x, y - 1)) &&
                                is_wood(tile_at(app, x - 1, y - 1));
    if (is_inside_wood) return 1;
    const auto fx = static_cast<float>(x), fy = static_cast<float>(y);
    const float wave = (std::sin(fx * 0.52F + fy * 0.14F) + std::sin(fy * 0.55F - fx * 0.17F + 2) +
                        std::sin(fx * 0.31F - fy * 0.37F + 4)) /
                       3;
    const float irregularity =
        std::sin(fx * 1.31F + fy * 0.83F + 1) + std::sin(fy * 1.17F - fx * 0.93F + 5);
    return smooth_step((wave + 0.16F * irregularity - kThreshold) / kTransition);
}

/// Returns how dark the corner between four cells is: 0 where sea and land or two land types meet,
/// and gradually more with the distance from there.
float corner_shade(const GameLib& app, int x, int y) {
    const Climate climate = cell_climate(app, x, y);
    // The sea darkens over a longer distance. Otherwise bays would have a dark square in the
    // middle.
    const int radius = climate == kNoLand ? 5 : 3;
    const float max_distance = climate == kNoLand ? 4.6F : 2.8F;
    int nearest = radius * radius;  // the square of the distance to another climate
    for (int dy = -radius; dy < radius; ++dy) {
        for (int dx = -radius; dx < radius; ++dx) {
            // Measured from the corner to the nearest point of the cell.
            const int column = dx < 0 ? -dx - 1 : dx, row = dy < 0 ? -dy - 1 : dy;
            const int squared_distance = column * column + row * row;
            if (squared_distance < nearest && cell_climate(app, x + dx, y + dy) != climate)
                nearest = squared_distance;
        }
    }
    // A cell of sand or snow that touches green land only at a corner has an edge tile, which has
    // no shade. So the opposite corner of that cell must not be shaded either.
    constexpr int kDiagonalNeighbour = 2, kStraightNeighbour = 1;
    if (climate != kNoLand && nearest == kDiagonalNeighbour) nearest = kStraightNeighbour;
    const float open = smooth_step(std::sqrt(static_cast<float>(nearest)) / max_distance);
    return climate == kNoLand ? open : open * shade_pattern(app, x, y);
}

class Relief {
  public:
    /// A part of the screen.
    struct Window {
        Vec2 from, until;
    };
    Relief(GameLib& app, Vec2 scroll) : app_(app), scroll_(scroll) {}
    Relief(GameLib& app, Vec2 scroll, const Window& clip)
        : app_(app), scroll_(scroll), clip_(clip) {}

    /// How dark the two corners at the left side of a cell are.
    using SideShades = std::array<float, 2>;
    SideShades left_corner_shades(int x, int y) const {
        const auto shade_at = [&](int row) {
            return cached_value(app_, app_.sys->world_cells.darkness, x, row,
                                [&] { return corner_shade(app_, x, row); });
        };
        return {shade_at(y), shade_at(y + 1)};
    }

    /// Shades a cell of water: the nearer the land, the lighter it is.
    void shade_water(int x, int y, const SideShades& left, const SideShades& right) const {
        // Shore tiles have light water and open-sea tiles have dark water. Blend some of the other
        // colour into each.
        constexpr int kLight = 0x55a0dc, kDark = 0x3f7fca;
        const int tile = tile_at(app_, x, y);
        if (!is_sea(tile)) return;
        const auto corner = [&](float darkness) {
            return is_shore(tile) ? colour_of(kDark, darkness) : colour_of(kLight, 1 - darkness);
        };
        const CornerColours colours{corner(left[0]), corner(right[0]), corner(right[1]),
                                    corner(left[1])};
        if (std::ranges::all_of(colours, [](const Colour& colour) { return colour.a < 0.02F; }))
            return;
        const Vec2 at = cell_position(x, y) - scroll_, side(kCellSize, 0), down(0, kCellSize);
        fill_quad(app_, {at, at + side, at + side + down, at + down}, colours, false);
    }

    /// Rounds a corner of land if it is the only land among the four cells that meet at the upper
    /// left corner of cell (`x`, `y`).
    void draw_cape(int x, int y) const {
        constexpr int kNone = -1;
        int land_corner = kNone, shore = kShore;
        for (int corner = 0; corner < 4; ++corner) {
            const auto [dx, dy] = kAround[corner];
            const int tile = tile_at(app_, x + dx, y + dy);
            if (is_shore(tile)) shore = tile;
            if (is_sea(tile)) continue;
            if (land_corner != kNone) return;
            land_corner = corner;
        }
        if (land_corner == kNone) return;
        const int land_type = (shore - kShore) / kShoreCount;
        const int first_cape = kCapes + kLandStride * land_type;  // there is one for each corner
        draw(first_cape + land_corner, kOneTile,
             cell_position(x, y) - Vec2(kCellSize, kCellSize) * 0.5F);
    }

    /// Like `draw_cape`, but rounds a corner of green land in sand or snow, unless the edge of the
    /// green land continues diagonally there.
    void draw_land_cape(int x, int y) const {
        constexpr int kLandCapes = 974;
        constexpr int kNone = -1, kLandCapesInSnow = kLandCapes + 4;
        int green_corner = kNone;
        Climate beyond = kGreen;
        for (int corner = 0; corner < 4; ++corner) {
            const auto [dx, dy] = kAround[corner];
            const int tile = tile_at(app_, x + dx, y + dy);
            if (is_sea(tile) || tile == kCrag) return;
            if (ground_climate(tile) != kGreen) {
                beyond = ground_climate(tile);
            } else if (green_corner != kNone) {
                return;
            } else {
                green_corner = corner;
            }
        }
        if (green_corner == kNone || beyond == kGreen) return;
        const auto is_green = [&](int dx, int dy) {
            return cell_climate(app_, x + dx, y + dy) == kGreen;
        };
        // Outside the four cells, whose columns and rows are -1 and 0, two more cells touch the
        // green one diagonally.
        const auto [column, row] = kAround[green_corner];
        const int other_column = -1 - column, other_row = -1 - row;
        const int outer_column = column < 0 ? -2 : 1, outer_row = row < 0 ? -2 : 1;
        if (is_green(other_column, outer_row) || is_green(outer_column, other_row)) return;
        draw((beyond == kSnow ? kLandCapesInSnow : kLandCapes) + green_corner, kOneTile,
             cell_position(x, y) - Vec2(kCellSize, kCellSize) * 0.5F);
    }

    /// Draws stones where two land types meet at the sea, to hide the seam between their beaches.
    void add_beach_stones(int x, int y) {
        constexpr int kStones = 972;
        constexpr float kSeawardOffset = 5;
        Vec2 seaward(0, 0);
        bool has_shore = false, has_green = false, has_sand = false, has_snow = false;
        for (const auto& [dx, dy] : kAround) {
            const int tile = tile_at(app_, x + dx, y + dy);
            if (tile == kCrag) return;
            has_shore |= is_sea(tile);
            if (is_sea(tile)) seaward = seaward + Vec2(2 * dx + 1, 2 * dy + 1) * kSeawardOffset;
            has_green |= !is_sea(tile) && ground_climate(tile) == kGreen;
            has_sand |= !is_sea(tile) && ground_climate(tile) == kDesert;
            has_snow |= !is_sea(tile) && ground_climate(tile) == kSnow;
        }
        const int land_types = has_green + has_sand + has_snow;
        if (!has_shore || land_types < 2) return;
        add_sprite(kStones + (has_snow ? 1 : 0), 1,
                   cell_position(x, y) + seaward - Vec2(kCellSize, kCellSize) * 0.5F);
    }

    /// Adds a mountain to a cell of a mountain range. Inside the range, high mountains are only
    /// placed in every other cell, in a chessboard pattern. If they were closer together, their
    /// slopes would look like double outlines.
    void add_mountain(int x, int y) {
        const Climate land = mountain_climate(tile_at(app_, x, y));
        if (land == kNoLand) return;
        const unsigned bits = cell_random(x, y);
        if (is_high_mountain(x, y)) return add_high_mountain(land, x, y, bits);
        const bool front = mountain_climate(tile_at(app_, x, y + 1)) != land;
        if (is_high_mountain(x, y + 1) || (is_inner_mountain(x, y) && !front)) return;
        add_small_mountain(land, x, y, bits);
    }

    /// Whether a mountain has mountains of the same climate on both sides and behind it.
    bool is_inner_mountain(int x, int y) const {
        const Climate land = mountain_climate(tile_at(app_, x, y));
        const auto same = [&](int dx, int dy) {
            return mountain_climate(tile_at(app_, x + dx, y + dy)) == land;
        };
        return land != kNoLand && same(-1, 0) && same(1, 0) && same(0, -1) && same(-1, -1) &&
               same(1, -1);
    }
    bool is_high_mountain(int x, int y) const {
        return (x + y) % 2 == 0 && is_inner_mountain(x, y);
    }

    void add_high_mountain(Climate land, int x, int y, unsigned bits) {
        // The sprites, with the position of the peak and the smallest zoom of each. Sprites with
        // two peaks aren't used, because they would look duplicated behind other mountains.
        struct Look {
            int first, size;
            float peak, zoom;
        };
        constexpr std::array<Look, 2> kLooks{{{476, 2, 60, 1.05F}, {374, 3, 97, 0.74F}}};
        constexpr float kMaxGrowth = 0.18F, kMinDistanceToSea = 16;
        const Look& look = kLooks[bits >> 3 & 1];
        const float zoom = look.zoom * (1 + kMaxGrowth * static_cast<float>(bits >> 5 & 7) / 7);
        const float random_shift = static_cast<float>(bits >> 8 & 7) - 3.5F;
        const Vec2 offset =
            keep_behind_edge(land, x, y, keep_inland(x, y, {random_shift, 0}, kMinDistanceToSea));
        const auto height = static_cast<float>(look.size * kCellSize);
        // The peak is above the middle of the cell, and the foot at its lower edge.
        const Vec2 corner(kCellSize / 2 - look.peak * zoom, kCellSize - height * zoom);
        add_sprite(look.first + kLandStride * land, look.size,
                   cell_position(x, y) + offset + corner, zoom);
    }

    /// The sides on which a mountain range ends at a cell.
    struct RangeEdges {
        bool left, right, behind, front;
        bool is_narrow;  ///< the range is only one or two cells wide
    };
    bool has_mountain(int x, int y) const {
        return mountain_climate(tile_at(app_, x, y)) != kNoLand;
    }
    RangeEdges range_edges(int x, int y) const {
        const bool left = !has_mountain(x - 1, y), right = !has_mountain(x + 1, y);
        const bool is_two_wide = left != right && !has_mountain(left ? x + 2 : x - 2, y);
        return {.left = left,
                .right = right,
                .behind = !has_mountain(x, y - 1),
                .front = !has_mountain(x, y + 1),
                .is_narrow = (left && right) || is_two_wide};
    }

    float small_mountain_size(const RangeEdges& edges, int x, int y, unsigned bits) const {
        const bool is_row = edges.behind && edges.front;
        const bool is_single = is_row && edges.left && edges.right;
        float size = 1;
        if (is_single && !has_beach_behind(x, y)) {
            size = 1.05F;
        } else if (edges.behind) {
            size = 0.7F;
        } else if (edges.is_narrow) {
            size = 0.85F;
        }
        const float variation = random_fraction(bits, 7);
        if (edges.left || edges.right)
            size *= 0.85F + (edges.is_narrow ? 0.35F : 0.15F) * variation;
        if (is_row) size *= 0.85F + 0.35F * variation;
        return size;
    }

    /// Returns by how many pixels a small mountain is shifted to the right. `edge_offset` is the
    /// shift that keeps it within its cell at the left edge of a range.
    float small_mountain_shift(const RangeEdges& edges, int x, int y, float edge_offset,
                               unsigned bits) const {
        if (edges.is_narrow) {
            // A narrow range is a ridge. Its mountains overlap, and each row is shifted the other
            // way, so that they don't look stacked.
            const float shift = static_cast<float>(cell_random(0, y) % 5) + 5;
            return y % 2 ? -shift : shift;
        }
        const float shift = random_offset(bits, 5);
        if (edges.left) return edge_offset + std::abs(shift) / 2;
        if (edges.right) return -edge_offset - std::abs(shift) / 2;
        // Make room for the mountains at the edge, which are shifted into the range.
        const bool is_near_left = !has_mountain(x - 2, y), is_near_right = !has_mountain(x + 2, y);
        if (is_near_left && is_near_right) return 0;
        if (is_near_left) return std::abs(shift);
        return is_near_right ? -std::abs(shift) : shift;
    }

    /// Adds a small mountain to a cell. At the edge of a range it stays within its cell. Otherwise
    /// characters walking beside the range would seem to walk over the mountain.
    void add_small_mountain(Climate land, int x, int y, unsigned bits) {
        constexpr int kPeaks = 952, kLookCount = 2, kSpriteSize = 2;  // sizes are in tiles
        constexpr float kHalfWidth = 50, kRoom = 32;
        const RangeEdges edges = range_edges(x, y);
        const float size = small_mountain_size(edges, x, y, bits);
        const float overhang = size * kHalfWidth - kRoom;
        // Mountains in a single row are shifted back by different distances.
        const bool is_row = edges.behind && edges.front;
        const float forward = static_cast<float>(bits >> 10 & 3),
                    back = is_row ? static_cast<float>(bits >> 1 & 15) : 0;
        const Vec2 offset(small_mountain_shift(edges, x, y, std::max(0.0F, overhang), bits),
                          forward - back);
        const Vec2 moved = keep_inland(x, y, offset, std::max(16.0F, overhang + 6));
        const Vec2 foot = Vec2(kCellSize / 2, kCellSize) + keep_behind_edge(land, x, y, moved);
        const int look = static_cast<int>(bits >> 4 & 1);
        add_sprite(kPeaks + kSpriteSize * (kLookCount * land + look), kSpriteSize,
                   cell_position(x, y) + foot - kLargeSpriteFoot * size, size);
    }

    /// Draws all sprites of a row of cells, from back to front. Otherwise the ground of one sprite
    /// would cover the foot of a sprite in front of it.
    void draw_row(int left, int right, int y) {
        row_.clear();
        for (int x = left; x < right; ++x) {
            add_beach_stones(x, y);
            add_trees_or_hill(x, y);
            add_mountain(x, y);
            add_rocks(x, y);
        }
        std::ranges::sort(row_, {}, [](const UprightSprite& sprite) {
            return std::pair(sprite.foot, sprite.at.x);
        });
        for (const UprightSprite& sprite : row_) {
            draw(sprite.tile, sprite.size, sprite.at, sprite.zoom);
            if (!clip_) continue;
            // `trim` clips a sprite at whole pixels of the sheet, so the sprite can extend slightly
            // beyond the window. Enlarge the window after each sprite, so that the next sprites,
            // which are further in front, cover these edges.
            const Vec2 more(1.25F, 1.25F);
            clip_->from = clip_->from - more;
            clip_->until = clip_->until + more;
        }
    }

    /// Adds a rock to a cell with a steep shore, where ships can't land.
    void add_rocks(int x, int y) {
        constexpr std::array<int, 3> kRocks{964, 1014, 968};
        const int tile = tile_at(app_, x, y);
        const unsigned bits = cell_random(x, y);
        const int look = static_cast<int>(bits >> 4 & 1);
        if (tile == kCrag) add_rock(kRocks[land_climate(app_, x, y)] + 2 * look, x, y, bits);
    }
    /// Draws flowers, palms, dunes and cacti.
    void draw_flat_objects(int x, int y) const {
        constexpr int kBlossoms = 942, kHeaps = 946, kPalms = 984, kPlantCount = 6;
        const int tile = tile_at(app_, x, y);
        const unsigned bits = cell_random(x, y);
        constexpr float kHalfHeap = 12;
        const Vec2 offset =
            keep_inland(x, y, {random_offset(bits, 0), random_offset(bits, 5)}, kHalfHeap);
        const auto peak = [&](int dx, int dy) {
            const int beside = tile_at(app_, x + dx, y + dy);
            return beside == kCrag || mountain_climate(beside) != kNoLand;
        };
        if (tile == kPetals && bits % 5)
            draw(kBlossoms + static_cast<int>(bits >> 10 & 3), kOneTile,
                 cell_position(x, y) + offset);
        if (tile == kOasis) draw(kPalms, kOneTile, cell_position(x, y));
        // A dune directly behind a peak would look like smoke, and a dune beside a peak would be
        // half hidden.
        if (peak(0, 1) || peak(-1, 0) || peak(1, 0)) return;
        if (tile == kDunes) draw(kHeaps, kOneTile, cell_position(x, y) + offset);
        if (tile > kDunes && tile <= kLastCacti)
            draw(kPlants + static_cast<int>(bits % kPlantCount), kOneTile,
                 cell_position(x, y) + offset);
    }

    /// Whether single trees stand in a cell beside a wood in snow. At the edges of other woods, the
    /// map has tiles with single trees, but there are no such tiles for snow.
    bool has_single_trees(int x, int y, unsigned bits) const {
        constexpr int kNothing = -1;
        const auto snowy = [&](int dx, int dy) {
            return wood_type(tile_at(app_, x + dx, y + dy)) == kSnowyWood;
        };
        const bool is_chosen = bits % 5 < 3;  // three out of five cells, at random
        return is_chosen && tile_at(app_, x, y) == kPlainSnow &&
               app_.map_ex_data[x][y] == kNothing &&
               (snowy(-1, 0) || snowy(1, 0) || snowy(0, -1) || snowy(0, 1));
    }

    void add_trees_or_hill(int x, int y) {
        constexpr int kSnowTrees = 1012;
        const unsigned bits = cell_random(x, y);
        const int tile = tile_at(app_, x, y);
        if (is_hill(tile)) return add_hill(x, y, bits);
        if (is_wood(tile)) return add_wood(x, y, bits);
        const int trees = has_single_trees(x, y, bits)
                              ? kSnowTrees + static_cast<int>(bits >> 4 & 1)
                              : single_sprite(tile, bits);
        if (trees >= 0) add_single_trees(trees, x, y, bits);
    }

    void add_hill(int x, int y, unsigned bits) {
        // Where hills are close together, leave some cells between them empty.
        const auto hill = [&](int dx, int dy) { return is_hill(tile_at(app_, x + dx, y + dy)); };
        const int neighbours = hill(-1, 0) + hill(1, 0) + hill(0, -1) + hill(0, 1);
        if (neighbours >= 2 && bits % 2 == 0) return;
        // Skip hills behind a wood or a mountain, because only their tops would be visible.
        for (const int column : {x - 1, x, x + 1}) {
            if (is_wood(tile_at(app_, column, y + 1)) || has_mountain(column, y + 1)) return;
        }
        // Shift every other row, because hills in a regular grid would look artificial.
        const float row_shift = y % 2 ? 12 : -12;
        const Vec2 offset(random_offset(bits, 0) + row_shift, 2 * random_depth(bits));
        add_small_sprite(single_sprite(tile_at(app_, x, y), bits), x, y,
                         keep_inland(x, y, offset, 8), 0.8F + 0.45F * random_fraction(bits, 9));
    }

    void add_single_trees(int sprite, int x, int y, unsigned bits) {
        const auto sea = [&](int dx, int dy) { return is_sea(tile_at(app_, x + dx, y + dy)); };
        const bool beach = sea(-1, 0) || sea(1, 0) || sea(0, 1);
        // The trees are at the back of their cell, so that a character in the cell appears in front
        // of them and not on top of them.
        const float depth = random_depth(bits);
        const Vec2 offset(random_offset(bits, 0), sea(0, -1) ? depth : 0.7F * depth - 13);
        const float variation = random_fraction(bits, 9);
        add_small_sprite(sprite, x, y, keep_inland(x, y, offset, beach ? 14 : 8),
                         beach ? 0.72F + 0.2F * variation : 0.8F + 0.45F * variation);
    }

    /// Adds a clump of trees to a cell of a wood.
    void add_wood(int x, int y, unsigned bits) {
        constexpr int kLookCount = 2, kSpriteSize = 2;  // sizes are in tiles
        constexpr float kHalfWood = 22;
        const Vec2 random_shift(static_cast<float>(bits >> 2 & 15) - 8,
                                static_cast<float>(bits >> 6 & 7) - 4);
        Vec2 offset = keep_inland(x, y, random_shift, kHalfWood);
        // Clumps of trees at the sea are smaller, so that they don't cover the beach. At other
        // edges of a wood their size varies, because equal clumps would form a straight line.
        const bool left = !is_wood(tile_at(app_, x - 1, y)),
                   right = !is_wood(tile_at(app_, x + 1, y));
        float size = 1;
        if (has_beach_behind(x, y)) {
            size = 0.68F;
        } else if (left != right) {
            size -= 0.07F * static_cast<float>(bits >> 9 & 3);
            offset.x += (left ? 1 - size : size - 1) * kCellSize;
        }
        const int look = static_cast<int>(bits & 1), type = wood_type(tile_at(app_, x, y));
        add_sprite(
            kTrees + kSpriteSize * (kLookCount * type + look), kSpriteSize,
            cell_position(x, y) + offset + Vec2(kCellSize / 2, kCellSize) - kLargeSpriteFoot * size,
            size);
    }

  private:
    /// The four cells that meet at the upper left corner of a cell.
    static constexpr std::array<std::array<int, 2>, 4> kAround{
        {{-1, -1}, {0, -1}, {0, 0}, {-1, 0}}};

    static constexpr int kOneTile = 1;  ///< the size of small sprites

    /// The middle of the lower edge of a sprite of 2 x 2 tiles.
    static constexpr Vec2 kLargeSpriteFoot{kCellSize, 2 * kCellSize};

    /// An upright sprite. Its position is in map pixels, so that the sprites of a row keep their
    /// order while the map scrolls.
    struct UprightSprite {
        float foot;
        int tile, size;
        Vec2 at;
        float zoom;
    };
    void add_sprite(int tile, int size, Vec2 at, float zoom = 1) {
        row_.push_back({at.y + static_cast<float>(size * kCellSize) * zoom, tile, size, at, zoom});
    }
    /// Adds a sprite of one tile. It stands on the lower edge of its cell, moved by `offset`.
    void add_small_sprite(int tile, int x, int y, Vec2 offset, float size) {
        const Vec2 foot(kCellSize / 2, kCellSize);
        add_sprite(tile, 1, cell_position(x, y) + offset + foot * (1 - size), size);
    }
    static float random_depth(unsigned bits) { return static_cast<float>(bits >> 5 & 15) - 8; }
    static Vec2 cell_position(int x, int y) { return {x * kCellSize, y * kCellSize}; }

    /// Whether a high and wide sprite in this cell would cover a beach beside or behind it.
    bool has_beach_behind(int x, int y) const {
        const auto sea = [&](int dx, int dy) { return is_sea(tile_at(app_, x + dx, y + dy)); };
        return sea(-1, 0) || sea(1, 0) || sea(-1, -1) || sea(0, -1) || sea(1, -1);
    }

    /// Corrects the offset `offset` of a sprite so that the sprite stays `min_distance` pixels from
    /// water beside it.
    Vec2 keep_inland(int x, int y, Vec2 offset, float min_distance) const {
        const auto sea = [&](int dx, int dy) { return is_sea(tile_at(app_, x + dx, y + dy)); };
        const bool left = sea(-1, 0), right = sea(1, 0);
        // With water on both sides, the sprite stays in the middle.
        const float side_distance = left && right ? 0 : min_distance;
        if (left) offset.x = std::max(offset.x, side_distance);
        if (right) offset.x = std::min(offset.x, -side_distance);
        if (sea(0, 1)) offset.y = std::min(offset.y, -min_distance / 2);
        return offset;
    }

    /// Corrects the offset `offset` of a mountain on sand or snow above green land. The edge
    /// between the two land types is in the mountain's cell and has to stay visible.
    Vec2 keep_behind_edge(Climate land, int x, int y, Vec2 offset) const {
        constexpr float kEdge = 13;
        const auto green = [&](int dx) { return cell_climate(app_, x + dx, y + 1) == kGreen; };
        if (land != kGreen && (green(-1) || green(0) || green(1)))
            offset.y = std::min(offset.y, -kEdge);
        return offset;
    }

    /// Adds a rock to a cell. Rocks are about two cells high and wide. Their size varies, because
    /// equal rocks along a shore would look like a fence. They don't cover beaches: rocks in front
    /// of a beach are low and further forward, and rocks beside a beach are further inland.
    void add_rock(int tile, int x, int y, unsigned bits) {
        constexpr float kHalfWidth = 48, kBeachMargin = 4, kMaxForwardShift = 16, kRockHeight = 84;
        const auto sea = [&](int dx, int dy) { return is_sea(tile_at(app_, x + dx, y + dy)); };
        const bool left = sea(-1, 0), right = sea(1, 0);
        const bool low = sea(0, -1) || (sea(-1, -1) && !left) || (sea(1, -1) && !right);
        // The size is random, but every second rock tends to be larger.
        const float varied =
            0.6F * static_cast<float>(bits >> 6 & 7) / 7 + 0.4F * static_cast<float>((x + y) % 2);
        const float step = low && !sea(0, 1)
                               ? kMaxForwardShift * static_cast<float>(bits >> 9 & 3) / 3
                               : -static_cast<float>(bits >> 10 & 7);
        const auto rock_size = [&] {
            if (left && right) return 0.6F;
            if (low) return 0.44F + 0.28F * varied + std::max(0.0F, step) / kRockHeight;
            return left || right ? 0.52F + 0.42F * varied : 0.8F + 0.4F * varied;
        };
        const float size = rock_size();
        // Neighbouring rocks are shifted less, so that they don't overlap.
        const bool beside = tile_at(app_, x - 1, y) == kCrag || tile_at(app_, x + 1, y) == kCrag;
        const float offset = random_offset(bits, 5) * (beside ? 0.5F : 1);
        const Vec2 moved =
            keep_inland(x, y, {offset, 0}, kHalfWidth * size - kCellSize / 2 + kBeachMargin);
        const Vec2 foot(kCellSize / 2 + moved.x, kCellSize + step);
        add_sprite(tile, 2, cell_position(x, y) + foot - kLargeSpriteFoot * size, size);
    }

    void draw(int tile, int size, Vec2 at, float zoom = 1) const {
        constexpr int kEdge = 1;
        at += Vec2(kEdge, kEdge) - scroll_;
        Cut cut = landscape_cut(tile, size, size, kEdge);
        if (clip_) {
            trim(at.x, cut.x, cut.w, clip_->from.x, clip_->until.x, zoom);
            trim(at.y, cut.y, cut.h, clip_->from.y, clip_->until.y, zoom);
            if (cut.w <= 0 || cut.h <= 0) return;
        }
        SprReqSubZoomF(app_, app_.sys->shared_data.all_img[kWorldSheet], at.x, at.y, cut, zoom,
                       zoom);
    }

    /// Clips a sprite along one axis to the range from `from` to `until` on the screen.
    static void trim(float& at, int& first, int& length, float from, float until, float zoom) {
        const int before = std::max(0, static_cast<int>(std::floor((from - at) / zoom)));
        length = std::min(length, static_cast<int>(std::ceil((until - at) / zoom))) - before;
        first += before;
        at += static_cast<float>(before) * zoom;
    }

    GameLib& app_;
    Vec2 scroll_;
    std::optional<Window> clip_;
    std::vector<UprightSprite> row_;
};

/// Returns the tile with the edge of the sand or snow for a cell below a mountain, or 0 if the sand
/// or snow doesn't end there.
int land_edge(const GameLib& app, Climate land, int x, int y) {
    if (land == kGreen) return 0;
    // The first of the 3 x 3 tiles for a region with its edges, and of the 4 for inner corners.
    struct EdgeTiles {
        int region, inner_corners;
    };
    constexpr EdgeTiles kSandRegion{41, 50}, kSnowRegion{21, 70};
    const auto [region, inner_corners] = land == kDesert ? kSandRegion : kSnowRegion;
    const auto same = [&](int dx, int dy) {
        const int tile = tile_at(app, x + dx, y + dy);
        return tile == kCrag || is_sea(tile) || ground_climate(tile) == land;
    };
    enum Part : int { kStart, kMiddle, kEnd };
    const auto part = [](bool continues_before, bool continues_after) {
        if (!continues_before) return kStart;
        return continues_after ? kMiddle : kEnd;
    };
    const Part column = part(same(-1, 0), same(1, 0)), row = part(same(0, -1), same(0, 1));
    if (column != kMiddle || row != kMiddle) return region + 3 * row + column;
    for (int corner = 0; corner < 4; ++corner) {
        const bool is_right = corner % 2 != 0, is_lower = corner / 2 != 0;
        if (!same(is_right ? 1 : -1, is_lower ? 1 : -1)) return inner_corners + corner;
    }
    return 0;
}

/// Returns the tile of a cell's ground. On plains, it depends on how dark the corners of the cell
/// are.
int ground_tile(const GameLib& app, int x, int y) {
    // The variants of plain ground without shade, by climate: green, sand and snow.
    constexpr std::array<std::array<int, 4>, 3> kUnshadedTiles{
        {{30, 32, 33, 34}, {934, 935, 936, 937}, {938, 939, 940, 941}}};
    const Climate land = land_climate(app, x, y);
    if (land == kNoLand) return tile_at(app, x, y);
    if (const int edge = land_edge(app, land, x, y)) return edge;
    // The shade is part of the tiles, in two levels, because blending it over them would double the
    // frame time. Every other corner needs to be darker to reach a level, which softens the edges
    // of the patches.
    constexpr float kLightShade = 0.3F, kDarkShade = 0.74F, kAlternateShift = 0.26F;
    // There is a tile for each combination of the levels of the four corners.
    enum Level : int { kUnshaded, kLight, kDark, kLevelCount };
    int combination = 0;
    for (int i = 0; i < 4; ++i) {
        const int column = x + i % 2, row = y + i / 2;
        const float dark =
            corner_shade(app, column, row) - ((column + row) % 2 ? kAlternateShift : 0);
        Level level = kUnshaded;
        if (dark > kLightShade) level = kLight;
        if (dark > kDarkShade) level = kDark;
        combination = kLevelCount * combination + level;
    }
    if (combination == 0) return kUnshadedTiles[land][cell_random(x, y) >> 7 & 3];
    return kPlains + kPlainStride * land + combination;
}

}  // namespace

Cut landscape_cut(int tile, int width, int height, int edge) {
    constexpr int kColumns = 34;
    return {tile % kColumns * kCellSize + edge, tile / kColumns * kCellSize + edge,
            width * kCellSize - 2 * edge, height * kCellSize - 2 * edge};
}

int world_ground(const GameLib& app, int x, int y) {
    return cached_value(app, app.sys->world_cells.tiles, x, y,
                        [&] { return ground_tile(app, x, y); });
}

int wave_offset(int x, int y) { return static_cast<int>(cell_random(x, y) >> 4 & 127); }

void draw_world_coasts(GameLib& app, const CellRange& visible, Vec2 scroll) {
    const Relief relief(app, scroll);
    for (int y = visible.top; y < visible.bottom + 1; ++y) {
        for (int x = visible.left - 1; x < visible.right + 1; ++x) {
            relief.draw_cape(x, y);
            relief.draw_land_cape(x, y);
            relief.draw_flat_objects(x, y);
        }
    }
    for (int y = visible.top; y < visible.bottom; ++y) {
        auto left = relief.left_corner_shades(visible.left, y);
        for (int x = visible.left; x < visible.right; ++x) {
            const auto right = relief.left_corner_shades(x + 1, y);
            relief.shade_water(x, y, left, right);
            left = right;
        }
    }
}

void draw_world_relief(GameLib& app, const CellRange& visible, Vec2 scroll) {
    constexpr int kReach = 2;
    Relief relief(app, scroll);
    for (int y = visible.top; y < visible.bottom + kReach; ++y) {
        relief.draw_row(visible.left - kReach, visible.right + kReach, y);
    }
}

namespace {

/// Draws trees in front of the feet of a character in a wood, who would otherwise seem to stand on
/// the treetops. The trees have fixed positions on the map, so the character walks past them.
void draw_undergrowth(GameLib& app, Vec2 feet, Vec2 scroll) {
    constexpr int kSingleTrees = 624, kColumnWidth = 19, kRowHeight = 7, kReach = 26,
                  kMaxDepth = 17;
    const Vec2 kFoot(30, 51);
    const int first = static_cast<int>(feet.y) / kRowHeight,
              column = static_cast<int>(feet.x) / kColumnWidth;
    for (int row = first; row <= first + kMaxDepth / kRowHeight + 1; ++row) {
        for (int i = column - 2; i <= column + 2; ++i) {
            const unsigned bits = cell_random(i, row);
            if (bits % 3 == 0) continue;
            const Vec2 at(
                i * kColumnWidth + static_cast<int>(bits >> 3 & 7) + row % 2 * kColumnWidth / 2,
                row * kRowHeight);
            const Vec2 offset = at - feet;
            const WoodType wood = wood_type(tile_at(app, static_cast<int>(at.x) / kCellSize,
                                                    static_cast<int>(at.y - 1) / kCellSize));
            if (wood == kNoWood || offset.y < 0 || offset.y > kMaxDepth ||
                std::abs(offset.x) > kReach)
                continue;
            const Vec2 corner = at - kFoot - scroll;
            SprReqSubZoomF(app, app.sys->shared_data.all_img[kWorldSheet], corner.x, corner.y,
                           landscape_cut(kSingleTrees + wood, 1, 1, 0), 1, 1);
        }
    }
}

}  // namespace

void draw_world_foreground(GameLib& app, Vec2 feet, Vec2 scroll) {
    // Draw the rows of cells below the character again, but only where they hide the character.
    // They look exactly as they did the first time.
    constexpr int kReach = 2, kHeightAboveFeet = 80, kHeightBelowFeet = 6;
    const Vec2 kUpperLeft(-kCellSize / 2, -kHeightAboveFeet),
        kLowerRight(kCellSize / 2, kHeightBelowFeet);
    const Vec2 feet_on_screen = feet - scroll;
    Relief relief(app, scroll, {feet_on_screen + kUpperLeft, feet_on_screen + kLowerRight});
    const int column = static_cast<int>(feet.x) / kCellSize,
              row = static_cast<int>(feet.y) / kCellSize;
    for (int y = row + 1; y <= row + kReach; ++y) {
        relief.draw_row(column - kReach, column + kReach + 1, y);
    }
    draw_undergrowth(app, feet, scroll);
}

}  // namespace seirinki
