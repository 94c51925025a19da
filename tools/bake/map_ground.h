#pragma once

#include <optional>
#include <string>
#include <vector>

#include "bake/map_compiler.h"

namespace bake {

/// Whether something is true for each of the three neighbouring cells that a quarter of a cell
/// touches.
struct Neighbours {
    bool beside;    ///< the cell on the left or right
    bool vertical;  ///< the cell above or below
    bool diagonal;
};

/// Chooses the tile that each quarter of a ground cell shows, which depends on the surrounding
/// cells.
class GroundTiler {
  public:
    GroundTiler(const MapText& map, const Tiles& ground, const Tiles& objects)
        : map_(map), ground_(ground) {
        find_deep_ground();
        find_covered(objects);
    }

    int tile_id_at(int x, int y, Quarter quarter) const;
    /// Whether the second cell is never on the screen together with the first one. In that case,
    /// the ground has no edge between them.
    bool are_in_separate_areas(int x, int y, int nx, int ny) const;

  private:
    const Tile& tile(int x, int y) const { return ground_tile(map_, ground_, x, y); }
    /// Returns the tile with the name of the cell's tile followed by `suffix`, such as
    /// "planks-shaded", or null if there is none.
    const Tile* tile_with_suffix(int x, int y, const char* suffix) const;
    char visible_letter_at(int x, int y) const;
    /// Whether the second cell shows the same ground, or is never on the screen together with the
    /// first one.
    bool is_same_ground(int x, int y, int nx, int ny) const;
    bool is_same_ground_in(const Box& cells, int x, int y) const;
    /// Return how many cells of the same ground follow directly above or below a cell.
    int rows_above(int x, int y) const { return run_length(x, y, -1); }
    int rows_below(int x, int y) const { return run_length(x, y, 1); }
    int run_length(int x, int y, int direction) const;
    bool is_single_row(int x, int y) const {
        return rows_above(x, y) == 0 && rows_below(x, y) == 0;
    }

    // Floors
    bool is_below_wall(int x, int y) const;
    bool is_shaded(int x, int y) const;
    bool casts_no_shadow(int x, int y) const;
    const Tile& floor_variant(const Tile& floor, int x, int y) const;
    const Tile* damaged_floor(int x, int y) const;
    std::optional<int> shadow_end_tile_id(int x, int y, Quarter quarter) const;
    bool is_harmful(int x, int y) const;
    int harmful_tile_id(const Tile& rim, int x, int y, Quarter quarter) const;
    std::optional<int> sill_tile_id(int x, int y, Quarter quarter) const;
    /// How a corner of open ground is lit.
    enum Light { kNormalLight, kShade, kSunlight };
    Light light_at(int x, int y) const;
    int light_tile_id(const Tile& lights, int x, int y, Quarter quarter) const;

    // Fronts of walls
    int wall_tile_id(const Tile& wall, int x, int y, Quarter quarter) const;
    int wall_row(const Tile& wall, int x, int y, Quarter quarter) const;
    std::optional<int> capped_tile_id(int x, int y, Quarter quarter) const;
    std::optional<int> wall_rim_tile_id(int x, int y, Quarter quarter) const;
    std::optional<int> rim_column(int x, int y, Quarter quarter) const;
    /// How a wall ends towards the cell beside it. These are the cells of the tile `-ends`.
    enum WallEnd { kFreeEnd, kInFront, kBesideShadow };
    std::optional<WallEnd> wall_end(int x, int y, int next) const;
    std::optional<int> wall_end_tile_id(int x, int y, Quarter quarter) const;

    // Patches
    int patch_tile_id(const Tile& patch, int x, int y, Quarter quarter) const;
    bool continues_into(int x, int y, int nx, int ny) const;
    bool path_continues_into(int x, int y, int nx, int ny) const;
    bool obstacle_continues_into(int x, int y, int nx, int ny) const;
    bool has_shore(int x, int y, const Tile& sand) const;
    bool reaches_walls(int x, int y) const;
    std::optional<int> rock_beside_front(int x, int y, Quarter quarter) const;
    std::optional<int> kerb_tile_id(int x, int y, Quarter quarter, Neighbours continues) const;
    std::optional<int> pit_side_tile_id(int x, int y, Quarter quarter, Neighbours continues) const;
    std::optional<int> pit_side_end_tile_id(int x, int y, Quarter quarter,
                                            Neighbours continues) const;
    std::optional<std::string> path_around_corner(int x, int y, Quarter corner) const;
    std::optional<int> bend_tile_id(int x, int y, Quarter quarter, bool is_patch_corner) const;
    std::optional<int> inner_tile_id(const Tile& patch, int x, int y, Quarter quarter,
                                     Neighbours continues) const;
    std::optional<int> cloud_tile_id(int x, int y, Quarter quarter) const;
    int deep_tile_id(const Tile& patch, const Tile& deep, int x, int y, Quarter quarter) const;
    const Tile& edge_variant(const Tile& patch, int x, int y, Quarter quarter,
                             Neighbours continues) const;

    void find_deep_ground();
    void find_covered(const Tiles& objects);
    const Tile* second_tile(int x, int y) const;

    const MapText& map_;
    const Tiles& ground_;
    CellFlags deep_;     ///< cells far from the edge of their patch
    CellFlags covered_;  ///< cells that are covered by things
};

}  // namespace bake
