#pragma once

#include <string>
#include <vector>

#include "bake/map_compiler.h"

namespace bake {

/// Chooses the tile that each quarter of a ground cell shows, which depends on the surrounding
/// cells.
class GroundLook {
  public:
    GroundLook(const MapText& map, const Tiles& ground, const Tiles& things)
        : map_(map), ground_(ground) {
        find_deep_ground();
        find_covered(things);
    }

    /// Returns the tile number for quarter `q` of a cell. 0 and 1 are the upper quarters.
    int part(int x, int y, int q) const;
    /// Whether the second cell is never on the screen together with the first one. In that case,
    /// the ground has no edge between them.
    bool leaves_view(int x, int y, int nx, int ny) const;

  private:
    const Tile& tile(int x, int y) const { return ground_tile(map_, ground_, x, y); }
    /// Returns the tile with the name of the cell's tile followed by `how`, such as
    /// "planks-shaded", or null if there is none.
    const Tile* sister(int x, int y, const char* how) const;
    bool in_shade(int x, int y) const;
    bool ends_shade(int x, int y) const;
    bool harm(int x, int y, int dx, int dy) const;
    int harm_part(const Tile& tile, const Tile& rim, int x, int y, int q) const;
    bool beside_harm(int x, int y) const;
    const Tile& variant(const Tile& tile, int x, int y) const;
    int light_at(int x, int y) const;
    int lit_part(const Tile& lights, int x, int y, int q) const;
    char seen_at(int x, int y) const;
    int run(int x, int y, int way) const;
    bool single_row(int x, int y) const { return run(x, y, -1) == 0 && run(x, y, 1) == 0; }
    int wall_row(const Tile& tile, int x, int y, int low) const;
    int wall_part(const Tile& tile, int x, int y, int q) const;
    const int* rock_beside_face(int x, int y, int q) const;
    const int* cloud_part(int x, int y, int q) const;
    int patch_part(const Tile& tile, int x, int y, int q) const;
    int deep_part(const Tile& tile, int x, int y, int q) const;
    const int* kerb_part(int x, int y, int q, bool beside, bool along, bool between) const;
    char bend(int x, int y, int dx, int dy) const;
    const int* bend_part(int x, int y, int q, bool corner) const;
    const int* end_of_side(int x, int y, int q, bool between) const;
    int depth_part(const Tile& depth, int x, int y, int q, bool beside, bool between) const;
    void find_deep_ground();
    void find_covered(const Tiles& things);
    int inside(int x, int y, int most) const;
    int middle_part(const std::string& name, int x, int y, int part) const;

    const MapText& map_;
    const Tiles& ground_;
    std::vector<std::vector<char>> deep_;     ///< cells far from the edge of their patch
    std::vector<std::vector<char>> covered_;  ///< cells that are covered by things
};

}  // namespace bake
