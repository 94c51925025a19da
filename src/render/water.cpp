#include "render/water.h"

#include <algorithm>
#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "common/clear.h"
#include "data/engine/maps.h"
#include "render/clip.h"
#include "render/picture_quad.h"
#include "render/render_state.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kHalfCell = kCellSize / 2;
/// Pixels from a character's y down to the middle of the feet.
constexpr int kFeetCentreOffset = 42;

/// Returns the entry of a list for a tile of the current map, or null.
template <class Tile>
const Tile* find_tile(const GameLib& app, const List<Tile>& tiles, int tile) {
    const int tile_set = SYSDAT::map_png_tbl[get(app, saved::map)];
    for (const Tile& entry : tiles) {
        if (entry.tile_set == tile_set && entry.tile == tile) return &entry;
    }
    return nullptr;
}

bool is_cell(const GameLib& app, int x, int y) {
    return x >= 0 && y >= 0 && x < app.map_size_x && y < app.map_size_y &&
           x < static_cast<int>(app.map_data_put.size()) &&
           y < static_cast<int>(app.map_data_put[0].size());
}

const Surface* surface_at(const std::vector<Surface>& surfaces, int x, int y) {
    const auto surface =
        std::ranges::find_if(surfaces, [&](const auto& s) { return s.contains(x, y); });
    return surface == surfaces.end() ? nullptr : &*surface;
}

/// Whether an object on the map covers a quarter of a cell. Flat objects that characters walk over,
/// such as a crack in the floor, don't count.
bool is_covered(const GameLib& app, int x, int y, int quarter) {
    constexpr int kPassable = 1, kTerrainBits = 0xfff;  // see field/actors/terrain.h
    const auto is_walkable = [&](int terrain) {
        return (terrain & kTerrainBits) < app.atrWlk[kPassable];
    };
    const auto covers = [&](int tile, int terrain, const auto& quarters) {
        if (tile == -1) return false;
        if (!app.map_convert_flg) return true;  // tiles that aren't split into quarters
        const bool is_flat = is_walkable(app.map_data[x][y]) && is_walkable(terrain);
        if (is_flat) return false;
        return tile < std::ssize(quarters) && quarters[tile][quarter] >= 0;
    };
    return covers(app.map_ex_data[x][y], app.map_ex_data_hit[x][y], app.map_dat_put_k_parts) ||
           covers(app.map_ex_data2[x][y], app.map_ex_data2_hit[x][y], app.map_dat_put_k3_parts);
}

/// Returns the reflecting part of a quarter cell, in pixels from its upper left corner. Shores
/// don't reflect, and their corners are round.
std::optional<Area> reflecting_area(const GameLib& app, const List<SYSDAT::MirroringTile>& waters,
                                    int column, int row) {
    constexpr float kBankHeight = 22, kShoreWidth = 9, kCornerRadius = 8;
    const int x = column / 2, y = row / 2;
    const bool is_right = column % 2 == 1, is_lower = row % 2 == 1;
    if (column < 0 || row < 0 || !is_cell(app, x, y)) return std::nullopt;
    if (const auto* water = find_tile(app, waters, app.map_data_put[x][y])) {
        const int top = std::clamp(water->edge - (is_lower ? kHalfCell : 0), 0, kHalfCell);
        return Area(0, top, kHalfCell, kHalfCell - top);
    }
    const std::vector<Surface>& mirrors = app.sys->draw->mirrors;
    const Surface* surface = surface_at(mirrors, x, y);
    if (!surface) return std::nullopt;
    const auto is_edge = [&](int to_x, int to_y) {
        const Surface* neighbour = surface_at(mirrors, to_x, to_y);
        return !neighbour || neighbour->ground_type != surface->ground_type;
    };
    const float side = is_edge(is_right ? x + 1 : x - 1, y) ? kShoreWidth : 0;
    float top = 0, bottom = 0;
    if (is_lower) {
        if (is_edge(x, y + 1)) bottom = kShoreWidth;
    } else if (is_edge(x, y - 1)) {
        top = (surface->is_water ? kBankHeight : kShoreWidth) + (side > 0 ? kCornerRadius : 0);
    }
    return Area(is_right ? 0 : side, top, kHalfCell - side, kHalfCell - top - bottom);
}

/// Returns the distance in pixels from a character's feet down to the water. For a character on a
/// shore, the reflection is moved down by this distance. Otherwise the shore would hide everything
/// except the hair.
int distance_to_water(const GameLib& app, const List<SYSDAT::MirroringTile>& waters, int x,
                      int feet) {
    constexpr int kMaxDistance = 32;
    for (int row = feet / kHalfCell; row <= feet / kHalfCell + 2; ++row) {
        const auto mirror = reflecting_area(app, waters, x / kHalfCell, row);
        if (mirror)
            return std::clamp(row * kHalfCell + static_cast<int>(mirror->y) - feet, 0,
                              kMaxDistance);
    }
    return 0;
}

/// Returns how deep characters sink into soft ground, in pixels. The depth decreases towards the
/// edges, so that characters sink in gradually.
int soft_ground_depth(const GameLib& app, int x, int y) {
    constexpr int kSlopeWidth = 24;
    const int column = x / kCellSize, row = y / kCellSize;
    if (!app.sys->draw) return 0;
    const std::vector<Surface>& soft = app.sys->draw->soft_grounds;
    const Surface* surface = surface_at(soft, column, row);
    if (!surface) return 0;
    int edge_distance = kSlopeWidth;
    const auto check_neighbour = [&](int to_x, int to_y, int distance) {
        if (!surface_at(soft, to_x, to_y)) edge_distance = std::min(edge_distance, distance);
    };
    check_neighbour(column - 1, row, x % kCellSize);
    check_neighbour(column, row - 1, y % kCellSize);
    check_neighbour(column + 1, row, kCellSize - x % kCellSize);
    check_neighbour(column, row + 1, kCellSize - y % kCellSize);
    return surface->depth * edge_distance / kSlopeWidth;
}

/// Returns the value of `hanten` for the reflection of a sprite that is turned and possibly
/// mirrored.
int reflected_flip(int quarter_turns, bool is_mirrored) {
    constexpr std::array kReflected{flip::top_to_bottom, flip::clockwise_mirrored, flip::none,
                                    flip::counterclockwise_mirrored};
    constexpr std::array kMirroredAndReflected{flip::both, flip::clockwise, flip::left_to_right,
                                               flip::counterclockwise};
    return (is_mirrored ? kMirroredAndReflected : kReflected)[quarter_turns];
}

/// Returns the mirrored picture of a character, placed below the character's feet.
PictureQuad make_reflection(const GameLib& app, int image, int x, int y, const Cut& cut) {
    const SHARED_DATA& shared = app.sys->shared_data;
    const int quarter_turns = app.trans_mode & 3;
    const bool is_sideways = quarter_turns % 2 == 1;
    PictureQuad reflection;
    reflection.texture = shared.all_img[image];
    reflection.position = Vec2(x, y + kFeetOffset);
    reflection.cut =
        is_sideways ? Area(cut.x, cut.y, cut.h, cut.w) : Area(cut.x, cut.y, cut.w, cut.h);
    reflection.hanten =
        reflected_flip(quarter_turns, shared.sprite_hanten_flg == flip::left_to_right);
    return reflection;
}

/// Draws the parts of a reflection that are on reflecting ground. Adding (`to_map_x`, `to_map_y`)
/// to a position on the screen gives the position on the map.
void draw_on_water(GameLib& app, const PictureQuad& reflection, int to_map_x, int to_map_y,
                   const List<SYSDAT::MirroringTile>& waters) {
    gameSystem& sys = *app.sys;
    const int left = static_cast<int>(reflection.position.x) + to_map_x,
              top = static_cast<int>(reflection.position.y) + to_map_y;
    const int right = left + static_cast<int>(reflection.cut.w),
              bottom = top + static_cast<int>(reflection.cut.h);
    const Area visible_area = clip_area(sys);
    // Clipping is off while the map is zoomed, so turn it on until the end of this function.
    const FieldRestorer restore_clipping(sys.clip_enable_flg);
    sys.clip_enable_flg = true;
    setClipPush(app);
    for (int column = left / kHalfCell; column <= right / kHalfCell; ++column) {
        for (int row = top / kHalfCell; row <= bottom / kHalfCell; ++row) {
            const auto mirror = reflecting_area(app, waters, column, row);
            const int quarter = row % 2 * 2 + column % 2;  // of the cell
            if (!mirror || is_covered(app, column / 2, row / 2, quarter)) continue;
            const Area water(static_cast<float>(column * kHalfCell - to_map_x) + mirror->x,
                             static_cast<float>(row * kHalfCell - to_map_y) + mirror->y, mirror->w,
                             mirror->h);
            const Area visible_water = intersection(water, visible_area);
            if (visible_water.empty()) continue;
            setClip(app, visible_water);
            drawImage(sys, reflection);
        }
    }
    setClipPop(app);
}

}  // namespace

void add_surface(GameLib& app, const Surface& surface) {
    if (!app.sys->draw) return;
    (surface.depth ? app.sys->draw->soft_grounds : app.sys->draw->mirrors).push_back(surface);
}

void clear_surfaces(GameLib& app) {
    if (!app.sys->draw) return;
    app.sys->draw->mirrors.clear();
    app.sys->draw->soft_grounds.clear();
}

int GetSink(const GameLib& app, int x, int y, const List<SYSDAT::SinkingTile>& floors) {
    const int map_x = x + app.scr_x + app.sys->screen_ofx;
    const int map_y = y + app.scr_y + app.sys->screen_ofy;
    if (map_x < 0 || map_y < 0 || !is_cell(app, map_x / kCellSize, map_y / kCellSize)) return 0;
    const auto* floor =
        find_tile(app, floors, app.map_ex2_data[map_x / kCellSize][map_y / kCellSize]);
    if (floor) return floor->top + (floor->bottom - floor->top) * (map_y % kCellSize) / kCellSize;
    return soft_ground_depth(app, map_x + kCellSize / 2, map_y + kFeetCentreOffset);
}

void CharaShadowDraw(GameLib& app, int num, int x, int y, const Cut& cut, Vec2 scale,
                     const List<SYSDAT::MirroringTile>& waters, float opacity) {
    gameSystem& sys = *app.sys;
    if (!sys.draw || sys.draw->is_frame_hidden || num < 0 || num >= kImageSlots) return;
    if (waters.size() == 0 && sys.draw->mirrors.empty()) return;
    PictureQuad reflection = make_reflection(app, num, x, y, cut);
    reflection.scale = scale;
    reflection.colour = {1, 1, 1, 0.5f * opacity};

    const int to_map_x = app.scr_x - app.scr_ofs_x + sys.screen_ofx;
    const int to_map_y = app.scr_y - app.scr_ofs_y + sys.screen_ofy;
    const bool has_shores = waters.size() == 0;  // the tiles in `waters` have none
    if (has_shores) {
        const int left = x + to_map_x, right = left + static_cast<int>(reflection.cut.w),
                  feet = y + kFeetOffset + to_map_y;
        const int shore_distance = std::max(distance_to_water(app, waters, left, feet),
                                            distance_to_water(app, waters, right, feet));
        reflection.position.y += static_cast<float>(shore_distance);
    }
    draw_on_water(app, reflection, to_map_x, to_map_y, waters);
}

}  // namespace seirinki
