#include "render/water.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "common/clear.h"
#include "data/engine/maps.h"
#include "render/clip.h"
#include "render/draw_work.h"
#include "render/picture_quad.h"
#include "state/cell.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kHalf = kCell / 2;
constexpr int kMiddleOfFeet = 42;  ///< pixels from a character's y down to the middle of the feet

/// Returns the entry of a list for a tile of the current map, or null.
template <class Tile>
const Tile* find_tile(const GameLib& app, const List<Tile>& tiles, int tile) {
    const int tile_set = SYSDAT::map_png_tbl[get(app, place::map)];
    for (const Tile& known : tiles) {
        if (known.tile_set == tile_set && known.tile == tile) return &known;
    }
    return nullptr;
}

bool is_cell(const GameLib& app, int x, int y) {
    return x >= 0 && y >= 0 && x < app.map_size_x && y < app.map_size_y &&
           x < static_cast<int>(app.map_data_put.size()) &&
           y < static_cast<int>(app.map_data_put[0].size());
}

const Surface* surface_at(const std::vector<Surface>& surfaces, int x, int y) {
    const auto here = std::ranges::find_if(surfaces, [&](const auto& s) { return s.holds(x, y); });
    return here == surfaces.end() ? nullptr : &*here;
}

/// Whether an object on the map covers a quarter of a cell. Flat objects that characters walk over,
/// such as a crack in the floor, don't count.
bool is_covered(const GameLib& app, int x, int y, int quarter) {
    constexpr int kPassable = 1, kRankBits = 0xfff;  // see field/actors/land.h
    const auto walked_on = [&](int rank) { return (rank & kRankBits) < app.atrWlk[kPassable]; };
    const auto lies = [&](int tile, int rank, const auto& parts) {
        if (tile == -1 || !app.map_convert_flg) return tile != -1;
        if (walked_on(app.map_data[x][y]) && walked_on(rank)) return false;
        return tile < std::ssize(parts) && parts[tile][quarter] >= 0;
    };
    return lies(app.map_ex_data[x][y], app.map_ex_data_hit[x][y], app.map_dat_put_k_parts) ||
           lies(app.map_ex_data2[x][y], app.map_ex_data2_hit[x][y], app.map_dat_put_k3_parts);
}

/// Returns the reflecting part of a quarter cell, in pixels from its upper left corner. Shores
/// don't reflect, and their corners are round.
std::optional<Area> mirror_at(const GameLib& app, const List<SYSDAT::MirroringTile>& waters,
                              int column, int row) {
    constexpr float kBank = 22, kShore = 9, kRound = 8;
    const int x = column / 2, y = row / 2;
    const bool right = column % 2 == 1, low = row % 2 == 1;
    if (column < 0 || row < 0 || !is_cell(app, x, y)) return std::nullopt;
    if (const auto* water = find_tile(app, waters, app.map_data_put[x][y])) {
        const int top = std::clamp(water->edge - (low ? kHalf : 0), 0, kHalf);
        return Area(0, top, kHalf, kHalf - top);
    }
    const std::vector<Surface>& mirrors = app.sys->draw->mirrors;
    const Surface* here = surface_at(mirrors, x, y);
    if (!here) return std::nullopt;
    const auto ends = [&](int to_x, int to_y) {
        const Surface* beside = surface_at(mirrors, to_x, to_y);
        return !beside || beside->ground != here->ground;
    };
    const float side = ends(right ? x + 1 : x - 1, y) ? kShore : 0;
    float top = 0, foot = 0;
    if (low) {
        if (ends(x, y + 1)) foot = kShore;
    } else if (ends(x, y - 1)) {
        top = (here->water ? kBank : kShore) + (side > 0 ? kRound : 0);
    }
    return Area(right ? 0 : side, top, kHalf - side, kHalf - top - foot);
}

/// Returns the distance in pixels from a character's feet down to the water. For a character on a
/// shore, the reflection is moved down by this distance. Otherwise the shore would hide everything
/// except the hair.
int shore_below(const GameLib& app, const List<SYSDAT::MirroringTile>& waters, int x, int feet) {
    constexpr int kMost = 32;
    for (int row = feet / kHalf; row <= feet / kHalf + 2; ++row) {
        const auto mirror = mirror_at(app, waters, x / kHalf, row);
        if (mirror) return std::clamp(row * kHalf + static_cast<int>(mirror->y) - feet, 0, kMost);
    }
    return 0;
}

/// Returns how deep characters sink into soft ground, in pixels. The depth decreases towards the
/// edges, so that characters sink in gradually.
int depth_of_soft_ground(const GameLib& app, int x, int y) {
    constexpr int kSlope = 24;
    const int column = x / kCell, row = y / kCell;
    if (!app.sys->draw) return 0;
    const std::vector<Surface>& soft = app.sys->draw->soft_grounds;
    const Surface* here = surface_at(soft, column, row);
    if (!here) return 0;
    int inside = kSlope;
    const auto edge = [&](int to_x, int to_y, int distance) {
        if (!surface_at(soft, to_x, to_y)) inside = std::min(inside, distance);
    };
    edge(column - 1, row, x % kCell);
    edge(column, row - 1, y % kCell);
    edge(column + 1, row, kCell - x % kCell);
    edge(column, row + 1, kCell - y % kCell);
    return here->depth * inside / kSlope;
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
    if (map_x < 0 || map_y < 0 || !is_cell(app, map_x / kCell, map_y / kCell)) return 0;
    const auto* floor = find_tile(app, floors, app.map_ex2_data[map_x / kCell][map_y / kCell]);
    if (floor) return floor->top + (floor->bottom - floor->top) * (map_y % kCell) / kCell;
    return depth_of_soft_ground(app, map_x + kCell / 2, map_y + kMiddleOfFeet);
}

void CharaShadowDraw(GameLib& app, int num, int x, int y, const Cut& cut, Vec2 scale,
                     const List<SYSDAT::MirroringTile>& waters, float opacity) {
    gameSystem& sys = *app.sys;
    if (!sys.draw || sys.draw->unseen || num < 0 || num >= kImageSlots) return;
    if (waters.size() == 0 && sys.draw->mirrors.empty()) return;
    const int turns = app.trans_mode & 3;
    int w = cut.w, h = cut.h;
    if (turns % 2 == 1) std::swap(w, h);

    PictureQuad reflection;
    reflection.texture = sys.shared_data.all_img[num];
    reflection.at = Vec2(x, y + kStandsAbove);
    reflection.cut = Area(cut.x, cut.y, w, h);
    reflection.scale = scale;
    reflection.colour = {1, 1, 1, 0.5f * opacity};
    reflection.hanten = 2 + 2 * turns + (sys.shared_data.sprite_hanten_flg == 1 ? 1 : 0);

    const int to_map_x = app.scr_x - app.scr_ofs_x + sys.screen_ofx;
    const int to_map_y = app.scr_y - app.scr_ofs_y + sys.screen_ofy;
    const int left = x + to_map_x;
    int top = y + kStandsAbove + to_map_y;
    if (waters.size() == 0) {
        const int shore =
            std::max(shore_below(app, waters, left, top), shore_below(app, waters, left + w, top));
        reflection.at.y += static_cast<float>(shore);
        top += shore;
    }
    const Area shown = clip_area(sys);
    // Clipping is off while the map is zoomed, so turn it on until the end of this function.
    const UnchangedFields kept(sys.clip_enable_flg);
    sys.clip_enable_flg = true;
    setClipPush(app);
    for (int column = left / kHalf; column <= (left + w) / kHalf; ++column) {
        for (int row = top / kHalf; row <= (top + h) / kHalf; ++row) {
            const auto mirror = mirror_at(app, waters, column, row);
            if (!mirror || is_covered(app, column / 2, row / 2, row % 2 * 2 + column % 2)) continue;
            const Area water(static_cast<float>(column * kHalf - to_map_x) + mirror->x,
                             static_cast<float>(row * kHalf - to_map_y) + mirror->y, mirror->w,
                             mirror->h);
            const Area piece = clipped(water, shown);
            if (piece.empty()) continue;
            setClip(app, piece);
            drawImage(sys, reflection);
        }
    }
    setClipPop(app);
}

}  // namespace seirinki
