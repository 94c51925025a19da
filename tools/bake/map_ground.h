#pragma once

#include <optional>
#include <string>
#include <vector>

#include "bake/map_compiler.h"

namespace bake {

/// Chooses the tile that each quarter of a ground cell shows, which depends on the surrounding
/// cells.
class GroundTiler {
  public:
    GroundTiler(const MapText& map, const Tiles& ground, const Tiles& objects)
        : map_(map), ground_(ground) {
        find_deep_ground();
        find_covered(objects);
    }

    /// Returns the tile number for quarter `q` of a cell. 0 and 1 are the upper quarters.
    int tile_id_at(int x, int y, int q) const;
    /// Whether the second cell is never on the screen together with the first one. In that case,
    /// the ground has no edge between them.
    bool are_in_separate_areas(int x, int y, int nx, int ny) const;

  private:
    const Tile& tile(int x, int y) const { return ground_tile(map_, ground_, x, y); }
    /// Returns the tile with the name of the cell's tile followed by `suffix`, such as
    /// "planks-shaded", or null if there is none.
    const Tile* tile_with_suffix(int x, int y, const char* suffix) const;
    bool is_shaded(int x, int y) const;
    bool casts_no_shadow(int x, int y) const;
    const int* sill_tile_id(int x, int y, int q) const;
    const int* shadow_end_tile_id(int x, int y, int q) const;
    bool is_harmful(int x, int y, int dx, int dy) const;
    int harmful_tile_id(const Tile& tile, const Tile& rim, int x, int y, int q) const;
    bool is_beside_harmful(int x, int y) const;
    const Tile& floor_variant(const Tile& tile, int x, int y) const;
    /// How a corner of open ground is lit.
    enum Light { kNormalLight, kShade, kSunlight };
    Light light_at(int x, int y) const;
    int light_tile_id(const Tile& lights, int x, int y, int q) const;
    char visible_letter_at(int x, int y) const;
    int run_length(int x, int y, int direction) const;
    bool is_single_row(int x, int y) const {
        return run_length(x, y, -1) == 0 && run_length(x, y, 1) == 0;
    }
    int wall_row(const Tile& tile, int x, int y, int low) const;
    int wall_tile_id(const Tile& tile, int x, int y, int q) const;
    const int* capped_tile_id(int x, int y, int q) const;
    const int* wall_rim_tile_id(int x, int y, int q) const;
    std::optional<int> rim_column(int x, int y, int right) const;
    /// How a wall ends towards the cell beside it. The values are columns of the tile `-ends`, each
    /// followed by the one for the right half of the cell.
    enum WallEnd { kContinues = -1, kFreeEnd = 0, kInFront = 2, kBesideShadow = 4 };
    WallEnd wall_end(int x, int y, int next) const;
    const int* wall_end_tile_id(int x, int y, int q) const;
    const int* rock_beside_face(int x, int y, int q) const;
    const int* cloud_tile_id(int x, int y, int q) const;
    bool has_shore(int x, int y, const Tile& sand) const;
    bool continues_into(int x, int y, int nx, int ny) const;
    bool reaches_walls(int x, int y) const;
    int patch_tile_id(const Tile& tile, int x, int y, int q) const;
    std::optional<int> inner_tile_id(const Tile& tile, int x, int y, int q, bool diagonal) const;
    const Tile& edge_variant(const Tile& tile, int x, int y, int dx, int dy, bool horizontal,
                             bool vertical) const;
    int deep_tile_id(const Tile& tile, int x, int y, int q) const;
    const int* kerb_tile_id(int x, int y, int q, bool horizontal, bool vertical,
                            bool diagonal) const;
    char path_around_corner(int x, int y, int dx, int dy) const;
    const int* bend_tile_id(int x, int y, int q, bool is_patch_corner) const;
    const int* side_end_tile_id(int x, int y, int q, bool diagonal) const;
    int depth_tile_id(const Tile& depth, int x, int y, int q, bool horizontal, bool diagonal) const;
    void find_deep_ground();
    void find_covered(const Tiles& objects);
    int edge_distance(int x, int y, int max_distance) const;
    int middle_tile_id(const std::string& name, int x, int y, int index) const;

    const MapText& map_;
    const Tiles& ground_;
    std::vector<std::vector<char>> deep_;     ///< cells far from the edge of their patch
    std::vector<std::vector<char>> covered_;  ///< cells that are covered by things
};

}  // namespace bake
