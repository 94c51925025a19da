#include "field/map/map_drawing.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

#include "data/engine/maps.h"
#include "data/engine/tiles.h"
#include "data/tables/movement.h"
#include "effects/map_lights.h"
#include "effects/map_overrides.h"
#include "effects/map_weather.h"
#include "effects/screen_effects.h"
#include "effects/world_clouds.h"
#include "field/actors/balloons.h"
#include "field/actors/crossings.h"
#include "field/actors/current_ride.h"
#include "field/actors/drawing.h"
#include "field/actors/tap_walk.h"
#include "field/map/clouds.h"
#include "field/map/map_file.h"
#include "field/map/tile_sheets.h"
#include "field/map/tiles.h"
#include "field/map/views.h"
#include "field/map/world_relief.h"
#include "render/clip.h"
#include "render/colours.h"
#include "render/patterns.h"
#include "render/render_state.h"
#include "render/requests.h"
#include "render/shapes.h"
#include "render/textures.h"
#include "runtime/texture.h"
#include "script/scene_tint.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kHalfCell = kCellSize / 2;
constexpr int kNoTile = -1, kEmptyBase = 0xffff;
constexpr int kTapMarkerPattern = 133;

using TilePatterns = std::vector<Array<int16_t, 4>>;

/// A layer of the map, as `gctrl_map_write` draws it.
struct MapLayer {
    enum Source { base, roads, extra, extra2, upper, crossing, crossing2 } source;
    int sheet;
    const TilePatterns*
        patterns;  ///< the quarter tiles of its patterns; null if its cells are whole tiles

    bool is_lower() const { return sheet == kLowerSheet; }
};

int layer_tile(const GameLib& app, MapLayer::Source source, int x, int y) {
    const auto plain = [&](const auto& cells) { return static_cast<int>(cells[x][y]); };
    switch (source) {
        case MapLayer::base:
            return plain(app.map_data_put);
        case MapLayer::roads:
        case MapLayer::extra:
            return plain(app.map_ex_data);
        case MapLayer::extra2:
            return plain(app.map_ex_data2);
        case MapLayer::upper:
            return plain(app.map_ex2_data);
        case MapLayer::crossing:
            return plain(app.sys->map_data_MLC1);
        default:
            return plain(app.sys->map_data_MLC2);
    }
}

/// Whether a tile belongs to the layer that is being drawn. On the world map, roads are stored in
/// the same layer as towns and other places, but they are drawn earlier, so that trees can cover
/// them.
bool belongs_to_layer(const MapLayer& layer, int tile) {
    constexpr int kFirstPlace = 340;  // a tile of content/pictures/w0_mapk_png.sheet
    if (layer.source == MapLayer::roads) return tile < kFirstPlace;
    return layer.source != MapLayer::extra || tile >= kFirstPlace;
}

/// Returns the tile that an animated tile shows in frame `clock`. Returns other tiles unchanged.
int animated_tile(const GameLib& app, const MapLayer& layer, int tile, int clock) {
    if (app.map_png_idx < 0 || get(app, saved::tile_animation_off) || GetAnimationStopFlag(app))
        return tile;
    const int offset = SYSDAT::map_layer_ptn_ofs_tbl[layer.is_lower() ? 0 : 1];
    const TileSetAnimations motion = SYSDAT::map_ani_ofs_tbl[app.map_png_idx];
    for (const AnimatedTile& moving : layer.is_lower() ? motion.lower : motion.upper) {
        if (moving.pattern - offset != tile) continue;
        const int pictures = static_cast<int>(moving.images.size()) + 1;
        const int picture = clock / moving.frames % pictures;
        return picture == 0 ? tile : moving.images.begin()[picture - 1] - offset;
    }
    return tile;
}

/// Returns the pattern that an animation outside the map shows in this frame.
int current_loop_pattern(const GameLib& app, int loop) {
    // The first number of a loop is its speed, the others are its patterns.
    const List<int> row = SYSDAT::map_over_loop_ptn_tbl[loop];
    const int frames_per_pattern = row[0], pattern_count = row.size() - 1;
    return row[1 + app.mapTim / frames_per_pattern % pattern_count];
}

/// Returns the tile that is drawn outside the map, such as the sea around the world.
int outside_tile(const GameLib& app) {
    const int area = GetMapStopAreaView(app);
    for (const AreaEdge& edge : SYSDAT::map_over_ptn_tbl) {
        if (edge.map != get(app, saved::map) || edge.area != area) continue;
        constexpr int kFirstLoop = 500;  // from here on, the numbers are animations
        const bool is_animated = edge.pattern >= kFirstLoop;
        const int pattern =
            is_animated ? current_loop_pattern(app, edge.pattern - kFirstLoop) : edge.pattern;
        return pattern - SYSDAT::map_layer_ptn_ofs_tbl[0];
    }
    return kEmptyBase;
}

/// Draws a piece of a tile sheet, `w` x `h` pixels large. `size` is the size of the sheet's tiles:
/// a whole cell for the world map, half a cell elsewhere.
void draw_tile_piece(GameLib& app, int sheet, int tile, float x, float y, int size, int w, int h) {
    const int texture = app.sys->shared_data.all_img[sheet];
    const int index = loaded_tile(app, sheet, tile);
    drawAtPointMapBuff_Write(app, texture, x, y,
                             {size * (index % app.map_haba), size * (index / app.map_haba), w, h});
}

/// Draws a cell that consists of four quarter tiles: at once if the sheet contains the cell in one
/// piece, else its left and its right half. Only divides a half into quarters if necessary. Each
/// piece is trimmed slightly at its edges (see `edge_trim`), so lines across neighbouring cells
/// would be broken if the cells were drawn in pieces of different heights.
void draw_quarter_tiles(GameLib& app, const MapLayer& layer, const Array<int16_t, 4>& quarters,
                        float x, float y) {
    const auto is_still = [&](int quarter) {
        return animated_tile(app, layer, quarter, app.sysTim) == quarter;
    };
    if (is_whole_on_sheet(quarters) && std::ranges::all_of(quarters, is_still)) {
        return draw_tile_piece(app, layer.sheet, quarters[0], x, y, kHalfCell, kCellSize,
                               kCellSize);
    }
    for (const int column : {0, 1}) {
        const int upper = quarters[column], lower = quarters[column + 2];
        const float left = x + static_cast<float>(column * kHalfCell);
        const auto draw = [&](int quarter, float top, int height) {
            if (quarter < 0) return;
            draw_tile_piece(app, layer.sheet, animated_tile(app, layer, quarter, app.sysTim), left,
                            top, kHalfCell, kHalfCell, height);
        };
        if (is_column_on_sheet(quarters, column) && is_still(upper) && is_still(lower)) {
            draw(upper, y, kCellSize);
        } else {
            draw(upper, y, kHalfCell);
            draw(lower, y + kHalfCell, kHalfCell);
        }
    }
}

/// Draws a cell of a layer. On the world map its animation runs `frame_offset` frames early.
void drawImageMap(GameLib& app, const MapLayer& layer, int tile, float x, float y,
                  int frame_offset) {
    if (!layer.patterns) {
        if (tile == kEmptyBase) tile = 0;
        const int displayed_tile = animated_tile(app, layer, tile, app.mapTim + frame_offset);
        draw_tile_piece(app, layer.sheet, displayed_tile, x, y, kCellSize, kCellSize, kCellSize);
        return;
    }
    const int rows = static_cast<int>(layer.patterns->size());
    const int row = tile == kEmptyBase ? rows - 1 : tile;
    if (row >= 0 && row < rows) draw_quarter_tiles(app, layer, (*layer.patterns)[row], x, y);
}

/// Whether the map is zoomed in or out.
bool is_zoomed(const gameSystem& sys) {
    return sys.layer_zoom[kMapLayer] != 1 || sys.zoom_normal_flg;
}

/// A rectangle of cells. `right` and `bottom` are one past the last cell.
struct CellRect {
    int left, top, right, bottom;
    bool contains(int x, int y) const { return x >= left && x < right && y >= top && y < bottom; }
};
/// Returns the cells that the view shows. A view that is zoomed out shows more of them.
CellRect visible_cells(const GameLib& app) {
    const auto to_cell = [](int pixels) {
        return static_cast<int>(std::floor(pixels / double{kCellSize}));
    };
    const bool more = is_zoomed(*app.sys);
    const int extra_width = more ? app.scr_put_dot_size_x / 2 : 0;
    const int extra_height = more ? app.scr_put_dot_size_y / 2 : 0;
    return {to_cell(app.scr_x - extra_width), to_cell(app.scr_y - extra_height),
            to_cell(app.scr_x + app.scr_put_dot_size_x + extra_width) + 1,
            to_cell(app.scr_y + app.scr_put_dot_size_y + extra_height) + 1};
}

/// Returns the cells of the map that the current scroll area contains.
CellRect scroll_area_cells(const GameLib& app) {
    return {std::max(0, app.scr_min_x / kCellSize), std::max(0, app.scr_min_y / kCellSize),
            std::min(app.scr_max_x / kCellSize, int{app.map_size_x}),
            std::min(app.scr_max_y / kCellSize, int{app.map_size_y})};
}

/// Returns the offset of the ground in this frame of an earthquake, or no offset if there is none.
PixelOffset quake_offset(const GameLib& app) {
    constexpr int kQuake = 7, kOffsetCount = 6;
    if (app.efe_draw_flg != kQuake || app.efe_draw_time < 2) return {};
    return GDAT::shake_pos_tbl[(app.efe_draw_st_time - app.efe_draw_time) % kOffsetCount];
}

/// Returns how many pixels to trim off each edge of a tile: half a texel of the mipmap level that
/// is drawn, which is coarser the further the map is zoomed out. Without this, colours of the
/// neighbouring tile on the sheet would bleed into the edge of a scaled tile.
float edge_trim(const GameLib& app, const MapLayer& layer) {
    constexpr float kMinTexelSize = 0.7F;
    const gameSystem& sys = *app.sys;
    if (sys.view_scale == 1 && !is_zoomed(sys)) return 0;
    const float scale = sys.view_scale * sys.layer_zoom[kMapLayer];
    const auto sheet = texture_of(app, layer.sheet);
    float texel = on_world_map(app) || (sheet && sheet->is_halved()) ? 1 : 0.5F;
    while (texel * scale < kMinTexelSize && texel < kCellSize) texel *= 2;
    return texel / 2;
}

/// Draws the visible cells of a layer. Around the current scroll area, the ground is filled with
/// the `outside_tile`.
void gctrl_map_write(GameLib& app, const MapLayer& layer) {
    const gameSystem& sys = *app.sys;
    if (sys.draw && sys.draw->is_frame_hidden) return;
    set_pofs(app, edge_trim(app, layer));
    const PixelOffset quake = quake_offset(app);
    const int from_x = app.scr_x + quake.x - app.scr_ofs_x + sys.screen_ofx;
    const int from_y = app.scr_y + quake.y - app.scr_ofs_y + sys.screen_ofy;
    const CellRect visible = visible_cells(app), area = scroll_area_cells(app);
    const bool is_ground = layer.source == MapLayer::base, is_world = on_world_map(app);
    const bool is_world_ground = is_ground && is_world,
               has_overrides = MapOverrides::has_overrides(app);
    const int outside = is_ground ? outside_tile(app) : kNoTile;
    const auto tile_of = [&](int x, int y) {
        return is_world_ground ? world_ground(app, x, y) : layer_tile(app, layer.source, x, y);
    };
    for (int y = visible.top; y < visible.bottom; ++y) {
        for (int x = visible.left; x < visible.right; ++x) {
            const bool is_in_area = area.contains(x, y);
            MapOverrides::DisplayedCell cell{x, y};
            if (has_overrides && is_in_area) cell = MapOverrides::displayed_cell(app, x, y);
            const int tile = is_in_area ? tile_of(cell.x, cell.y) : outside;
            const bool is_hidden = !is_ground && !cell.has_objects;
            if (tile == kNoTile || is_hidden) continue;
            if (is_world && !belongs_to_layer(layer, tile)) continue;
            drawImageMap(app, layer, tile, static_cast<float>(x * kCellSize - from_x),
                         static_cast<float>(y * kCellSize - from_y) +
                             (is_ground ? 0 : cell.objects_y_offset),
                         is_world_ground ? wave_offset(x, y) : 0);
        }
    }
    set_pofs(app, 0);
}

/// The visible part of the map. Zooming out shows more on all sides.
struct WorldView {
    Vec2 from, until;  ///< in map pixels
    Vec2 scroll;       ///< the map position at the upper left corner of the screen
};
WorldView world_view(const GameLib& app) {
    const float more = std::max(0.0F, 1 / app.sys->layer_zoom[kMapLayer] - 1) / 2;
    const Vec2 corner(app.scr_x, app.scr_y);
    const Vec2 size(app.scr_put_dot_size_x, app.scr_put_dot_size_y);
    return {corner - more * size, corner + (1 + more) * size,
            Vec2(app.scr_x - app.scr_ofs_x + app.sys->screen_ofx,
                 app.scr_y - app.scr_ofs_y + app.sys->screen_ofy)};
}

void draw_relief(GameLib& app) {
    const auto cell = [](float pixels) { return static_cast<int>(std::floor(pixels / kCellSize)); };
    const auto [from, until, scroll] = world_view(app);
    const CellRange cells{cell(from.x), cell(from.y), cell(until.x) + 1, cell(until.y) + 1};
    if (!app.sys->draw || !app.sys->draw->is_frame_hidden) {
        draw_world_coasts(app, cells, scroll);
        gctrl_map_write(app, {MapLayer::roads, kUpperSheet, nullptr});
        draw_world_relief(app, cells, scroll);
    }
    draw_wake(app, scroll);
}

void draw_land_in_front_of_party(GameLib& app) {
    if (!on_foot(app) || (app.sys->draw && app.sys->draw->is_frame_hidden)) return;
    constexpr int kFeetHeight = 6;  // above the lower edge of the cell
    const Vec2 feet(app.gchr_x[app.plyIdx] + kCellSize / 2,
                    app.gchr_y[app.plyIdx] + kCellSize - kFeetHeight);
    draw_world_foreground(app, feet, world_view(app).scroll);
}

void draw_sky(GameLib& app) {
    if (app.sys->draw && app.sys->draw->is_frame_hidden) return;
    const auto [from, until, scroll] = world_view(app);
    draw_clouds(app, from, until, scroll);
}

/// Draws a cross at a tapped position that the party can't reach.
void draw_unreachable_marker(GameLib& app) {
    const RouteWork& route = app.sys->route;
    if (route.unreachable_marker_frames <= 0) return;
    constexpr float kArmLength = 13, kLineWidth = 5, kFadeFrames = 15;
    const auto x = static_cast<float>(route.unreachable_x - app.scr_x - app.sys->screen_ofx);
    const auto y = static_cast<float>(route.unreachable_y - app.scr_y - app.sys->screen_ofy);
    const float opacity =
        std::min(1.0F, static_cast<float>(route.unreachable_marker_frames) / kFadeFrames);
    for (const float side : {-1.0F, 1.0F}) {
        const float left = x - kArmLength, right = x + kArmLength, up = y - side * kArmLength,
                    low = y + side * kArmLength;
        drawLine(app, left, up, right, low, colour_of(0x1b2148, opacity), kLineWidth + 3);
        drawLine(app, left, up, right, low, colour_of(0xff7a6a, opacity), kLineWidth);
    }
}

void draw_tap_marker(GameLib& app) {
    draw_unreachable_marker(app);
    if (app.ply_next_pos_disp_x < 0 || app.ply_next_pos_disp_y < 0 ||
        walk_target(app) == kTappedWall)
        return;
    // The marker pulses: its opacity follows half a sine wave.
    constexpr int kPulseFrames = 90, kMinAlpha = 40, kAlphaRange = 61;
    const float angle = static_cast<float>(app.sysTim % (kPulseFrames + 1)) *
                        std::numbers::pi_v<float> / kPulseFrames;
    draw_ptn_sub2(
        app, kTapMarkerPattern,
        static_cast<float>(app.ply_next_pos_disp_x - app.scr_x - app.sys->screen_ofx + 4),
        static_cast<float>(app.ply_next_pos_disp_y - app.scr_y - app.sys->screen_ofy + 32),
        {.alpha = static_cast<int>(kAlphaRange * std::sin(angle)) + kMinAlpha});
}

void draw_view(GameLib& app, int view) {
    const bool is_single = !get(app, saved::split_view);
    v2_scr_push(app, view);
    // The clip rectangle is in unzoomed pixels and would cut off parts of a zoomed map.
    app.sys->clip_enable_flg = !is_zoomed(*app.sys);
    if (!is_single) {
        setClipPush(app);
        setClip(app, app.scr_ofs_x - app.sys->screen_ofx, -app.sys->screen_ofy,
                app.scr_put_dot_size_x, app.scr_put_dot_size_y);
    }
    gctrl_scroll_map(app, app.gchr_x[app.v2_scr_chr], app.gchr_y[app.v2_scr_chr],
                     app.scr_put_dot_size_x, app.scr_put_dot_size_y);
    // Apply the current zoom. It may just have changed, for example if a scene moves the view from
    // a small room to a large area with a different zoom.
    g2d_req_init(app, app.sys->layer_zoom[app.sys->cam_layer], kCurrentLayer);
    gctrl_scr_map_write(app, MapPass::ground);
    char_disp_sub2(app);
    gctrl_scr_map_write(app, MapPass::objects);
    char_disp(app);
    if (on_world_map(app)) {
        draw_land_in_front_of_party(app);
        if (!in_airship(app)) draw_sky(app);
    }
    gctrl_scr_map_write(app, MapPass::crossings);
    gctrl_scr_map_write(app, MapPass::roofs);
    if (!app.sys->m_IsDrawMapMLC) char_disp_sub(app);
    redraw_covered_people(app);
    draw_tap_marker(app);
    fukidasi_draw(app);
    map_top_obj_chk(app);
    map_top_obj_draw(app);
    top_draw_chr_disp(app);
    if (!is_single) setClipPop(app);
    app.sys->clip_enable_flg = true;
    v2_scr_pop(app, view);
}

/// Whether a layer above the ground shows a tile at a position in pixels. Some cells consist of
/// quarter tiles, and some of these may be empty.
bool has_tile_at(const GameLib& app, MapLayer::Source source, const TilePatterns& patterns, int x,
                 int y) {
    if (x < 0 || y < 0 || x / kCellSize >= app.map_size_x || y / kCellSize >= app.map_size_y)
        return false;
    MapOverrides::DisplayedCell cell{x / kCellSize, y / kCellSize};
    if (MapOverrides::has_overrides(app)) cell = MapOverrides::displayed_cell(app, cell.x, cell.y);
    const int tile = cell.has_objects ? layer_tile(app, source, cell.x, cell.y) : kNoTile;
    if (tile == kNoTile) return false;
    const bool is_whole_tile = !app.map_convert_flg;
    if (is_whole_tile) return tile > 0;
    const int half_row = y / kHalfCell % 2, half_column = x / kHalfCell % 2;
    const int quarter = 2 * half_row + half_column;
    return tile < std::ssize(patterns) && patterns[tile][quarter] >= 0;
}

}  // namespace

Cover cover_at(const GameLib& app, int x, int y, int feet) {
    const auto covers = [&](int row) {
        return has_tile_at(app, MapLayer::upper, app.map_dat_put_k2_parts, x, row);
    };
    const auto has_object = [&](int row) {
        return has_tile_at(app, MapLayer::extra, app.map_dat_put_k_parts, x, row) ||
               has_tile_at(app, MapLayer::extra2, app.map_dat_put_k3_parts, x, row);
    };
    if (!covers(y)) return Cover::none;
    // Search downwards for the lower part of the covering object, which is where the object touches
    // the ground. Skip tiles that the object itself covers, such as the back of a cage behind its
    // bars.
    bool covered = has_object(y);
    for (int row = (y / kHalfCell + 1) * kHalfCell; row < feet; row += kHalfCell) {
        covered = covered && has_object(row) && covers(row);
        if (has_object(row) && !covered) return Cover::behind;
    }
    return Cover::in_front;
}

void gctrl_scr_map_write(GameLib& app, MapPass pass) {
    if (app.map_size_x == 0) return;
    gameSystem& sys = *app.sys;
    const auto draw = [&](MapLayer::Source source, int sheet, const TilePatterns& patterns) {
        gctrl_map_write(app, {source, sheet, app.map_convert_flg ? &patterns : nullptr});
    };
    constexpr bool kBelowBridges = false;
    switch (pass) {
        case MapPass::ground:
            glide_to_target(app);
            draw(MapLayer::base, kLowerSheet, app.map_dat_put_parts);
            if (on_world_map(app)) draw_relief(app);
            return;
        case MapPass::objects:
            draw(MapLayer::extra, kUpperSheet, app.map_dat_put_k_parts);
            draw(MapLayer::extra2, kUpperSheet, app.map_dat_put_k3_parts);
            if (in_airship(app)) draw_sky(app);
            return;
        case MapPass::crossings:
            sys.m_IsDrawMapMLC = !sys.MLCDataTbl.empty() && IsDrawMLCData(app, kBelowBridges);
            if (!sys.m_IsDrawMapMLC) return;
            draw(MapLayer::crossing, kLowerSheet, app.map_dat_put_mlc1_parts);
            char_disp_sub(app);
            draw(MapLayer::crossing2, kUpperSheet, app.map_dat_put_mlc2_parts);
            return;
        case MapPass::roofs:
            draw(MapLayer::upper, kUpperSheet, app.map_dat_put_k2_parts);
    }
}

namespace {

/// The visible part of the map, and the map position at the upper left corner of the screen.
struct VisibleArea {
    MapLightCtrl::Zone area;
    Vec2 scroll;
};
VisibleArea visible_area(const GameLib& app) {
    return {.area = {.x = app.scr_x,
                     .y = app.scr_y,
                     .w = app.scr_put_dot_size_x,
                     .h = app.scr_put_dot_size_y},
            .scroll = {app.scr_x - app.scr_ofs_x + app.sys->screen_ofx,
                       app.scr_y - app.scr_ofs_y + app.sys->screen_ofy}};
}

/// The visible part of the map, including what a zoomed-out view shows around it.
MapLightCtrl::Zone zoomed_out_area(const GameLib& app) {
    const WorldView view = world_view(app);
    const glm::ivec2 corner(glm::floor(view.from)), end(glm::ceil(view.until));
    return {.x = corner.x, .y = corner.y, .w = end.x - corner.x, .h = end.y - corner.y};
}

/// Ends the current layer of drawing requests, so that the next ones are drawn above it.
void finish_layer(GameLib& app) {
    constexpr bool kEvenIfEmpty = false;
    constexpr int kSkippedLayers = 0;
    req_flush(app, kEvenIfEmpty, kSkippedLayers);
}

/// Calls `draw` with the map's zoom, so that the result stays aligned with the map.
void draw_with_map_zoom(GameLib& app, const std::function<void()>& draw) {
    const gameSystem& sys = *app.sys;
    if (sys.layer_zoom[kMapLayer] == 1) return draw();
    finish_layer(app);
    g2d_req_init(app, sys.layer_zoom[kMapLayer], kCurrentLayer);
    draw();
    finish_layer(app);
    g2d_req_init(app, sys.layer_zoom[sys.cam_layer], kCurrentLayer);
    raise_ui_screens(app);
}

/// Calls `draw` once or, while a scene has split the screen, once for each view. The current view
/// is drawn last, so that it stays the current one.
void for_each_view(GameLib& app, const std::function<void()>& draw) {
    if (!get(app, saved::split_view)) return draw();
    const int last = app.scr_ofs_x == app.v2_scr_ofs_x[1] ? 1 : 0;
    for (const int view : {1 - last, last}) {
        v2_scr_push(app, view);
        draw();
        v2_scr_pop(app, view);
    }
}

/// Covers the current view with a colour, except where the map's lights shine. Returns false and
/// draws nothing if the map has no lights.
bool darken_view(GameLib& app, const Colour& colour) {
    if (on_world_map(app) || !MapLightCtrl::IsActive(app)) return false;
    const VisibleArea visible = visible_area(app);
    draw_with_map_zoom(app, [&] {
        MapLightCtrl::DrawDarkness(app, visible.scroll, visible.area, zoomed_out_area(app), colour);
    });
    return true;
}

void draw_tint(GameLib& app, const MapAtmosphere::Tint& tint) {
    constexpr float kMinOpacity =
        0.19F;  // lights are only visible if the tint is at least this opaque
    const float fraction = map_tint_fraction(app);
    if (tint.colour.a <= 0 || fraction <= 0) return;
    Colour colour = tint.colour;
    colour.a *= fraction;
    if (!tint.is_additive && tint.colour.a >= kMinOpacity && darken_view(app, colour)) return;
    const float left = static_cast<float>(app.scr_ofs_x - app.sys->screen_ofx);
    const float top = static_cast<float>(app.scr_ofs_y - app.sys->screen_ofy);
    fillRect(app, left, top, static_cast<float>(app.scr_put_dot_size_x),
             static_cast<float>(app.scr_put_dot_size_y), {colour, colour, colour, colour},
             tint.is_additive);
}

/// Draws the map's tint, unless a scene has replaced it, and the weather. If there are two views,
/// both use the tint and weather at the player's position. The world map has clouds instead of
/// weather.
void draw_tint_and_weather(GameLib& app, int views) {
    const int player_view = views > 1 && get(app, saved::view_characters[1]) == app.plyIdx ? 1 : 0;
    v2_scr_push(app, player_view);
    const VisibleArea visible = visible_area(app);
    const MapAtmosphere::Tint tint = MapAtmosphere::update(app, visible.area);
    v2_scr_pop(app, player_view);
    for (int view = 0; view < views; ++view) {
        v2_scr_push(app, view);
        draw_tint(app, tint);
        v2_scr_pop(app, view);
    }
    if (on_world_map(app)) return;
    MapAtmosphere::draw_weather(app, visible.scroll);
    MapAtmosphere::draw_sun_and_shade(app, visible.area);
}

}  // namespace

bool draw_map_darkness(GameLib& app, const Colour& colour) {
    bool covers = false;
    for_each_view(app, [&] { covers = darken_view(app, colour); });
    return covers;
}

void draw_map_lights(GameLib& app) {
    if (on_world_map(app) || get(app, saved::screen_fill)) return;
    for_each_view(app, [&] {
        const VisibleArea visible = visible_area(app);
        draw_with_map_zoom(app, [&] { MapLightCtrl::Draw(app, visible.scroll, visible.area); });
    });
}

void gctrl_v2_ctrl_draw(GameLib& app) {
    app.top_draw_cnt = 0;
    const int views = get(app, saved::split_view) ? 2 : 1;
    const bool hidden = get(app, saved::screen_fill) != 0 || app.menuBackDrawFlg;
    constexpr std::uint32_t kBlack = 0xff000000;
    if (hidden) {
        fill_screen(app, kBlack);
    } else {
        for (int view = 0; view < views; ++view) draw_view(app, view);
        ImageEffect::Draw(app);
    }
    finish_layer(app);
    g2d_req_init(app, app.sys->layer_zoom[app.sys->cam_layer], kCurrentLayer);
    if (!hidden) draw_tint_and_weather(app, views);
    if (views < 2) return;
    constexpr int kLineWidth = 2;
    constexpr std::uint32_t kWhite = 0xffffffff;
    const int middle = app.v2_scr_ofs_x[1] - app.sys->screen_ofx;
    fillRectRGB(app, middle - kLineWidth / 2, 0, kLineWidth, kCanvasHeight, kWhite);
}

void OutAreaFillRect(GameLib& app) {
    const VirtualScreen& screen = *app.sys;
    constexpr int kBarSize = 15;
    const int left = -screen.screen_ofx, top = -screen.screen_ofy;
    const int right = screen.screen_ofx + kCanvasWidth, bottom = screen.screen_ofy + kCanvasHeight;
    app.sys->clip_enable_flg = false;
    setColor(app, 0);
    for (const int y : {top - kBarSize, bottom})
        _fillRect(app, left - kBarSize, y, right - left + 2 * kBarSize, kBarSize);
    for (const int x : {left - kBarSize, right}) _fillRect(app, x, top, kBarSize, bottom - top);
    app.sys->clip_enable_flg = true;
}

}  // namespace seirinki
