/*
 * Draws the world map as a square picture with markers on top. The entry function packs position,
 * size and opacity into one frame object, which every helper uses to turn map cells into screen
 * positions. The picture has to be drawn first, because it would cover the markers. Goals come
 * last, so they lie over warp points, the party and vehicles that share their place.
 */
#include "field/map/world_picture.h"

#include <ranges>

#include "data/engine/world.h"
#include "field/actors/current_ride.h"
#include "field/actors/vehicles.h"
#include "render/patterns.h"
#include "state/cell_size.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kWorldImage = 60;
constexpr int kPartyMark = 126, kShipMark = 260, kAirshipMark = 261;

/// Position, size and opacity of the world map on the screen.
struct WorldMapFrame {
    GameLib& app;
    int x, y, size, alpha;

    /// Draws a marker centred on a cell.
    void draw_mark(int pattern, int cell_x, int cell_y) const {
        constexpr int kZoomPercent = 60;
        const int width = get_ptn_width(app, pattern) * kZoomPercent / 100;
        const int height = get_ptn_height(app, pattern) * kZoomPercent / 100;
        // Multiplying before dividing keeps the precision of the integers. With a size of 560,
        // cell 100 lies at 100 * 560 / 280 = 200 pixels from the left edge, and half the reduced
        // width is subtracted to centre the marker.
        draw_ptn_sub2(app, pattern, static_cast<float>(x + cell_x * size / kWorldSize - width / 2),
                      static_cast<float>(y + cell_y * size / kWorldSize - height / 2),
                      {.zoom = Vec2(kZoomPercent), .alpha = alpha});
    }
    void draw_mark(int pattern, const WorldPointData& point) const {
        draw_mark(pattern, point.PosX, point.PosY);
    }
    /// Draws a marker at a position in map pixels, unless a coordinate is -1.
    void draw_mark_if_set(int pattern, int map_x, int map_y) const {
        // The check has to precede the division, which would round -1 to 0 and put the marker in
        // the first cell.
        if (map_x != -1 && map_y != -1) draw_mark(pattern, map_x / kCellSize, map_y / kCellSize);
    }
};

// For a picture 400 pixels wide and a size of 560, the unscaled corner is at x + 80 and the scale
// is 1.4, so the result spans x to x + 560.
void draw_picture(const WorldMapFrame& world) {
    const gameSystem& sys = *world.app.sys;
    const int texture = sys.shared_data.all_img[kWorldImage];
    const int width = sys.tex_width[texture], height = sys.tex_height[texture];
    // Without this check, an empty texture would cause a division by zero in the scale.
    if (width <= 0 || height <= 0) return;
    // The picture is scaled around its centre, so this is the corner of the unscaled picture.
    IdrawImageNumCut(world.app, kWorldImage, static_cast<float>(world.x + (world.size - width) / 2),
                     static_cast<float>(world.y + (world.size - height) / 2), kWholePicture,
                     {.scale = Vec2(world.size) / Vec2(width, height),
                      .alpha = static_cast<float>(world.alpha) / 100});
}

void draw_warp_points(const WorldMapFrame& world) {
    // Going backwards draws the first entries of the table last, so they end up on top where
    // markers overlap.
    for (const int id : std::views::reverse(SYSDAT::mini_map_draw_narabi_tbl)) {
        // Negative entries have to be skipped before the id is used as an index.
        if (id < 0 || !get(world.app, saved::open_warp_points[id])) continue;
        const WorldPointData point = SYSDAT::world_point_table[id];
        if (point.Hide != -1) world.draw_mark(SYSDAT::map_ptn_tbl[point.Type], point);
    }
}

/// Marks the position of a parked vehicle on the world map.
void draw_vehicle(const WorldMapFrame& world, Vehicle vehicle, int pattern) {
    if (!world_flg_ride_map_get(world.app, vehicle)) return;
    const ParkingPlace place = world_ride_pos_get(world.app, vehicle);
    world.draw_mark_if_set(pattern, place.x, place.y);
}

void draw_goals(const WorldMapFrame& world) {
    const GameLib& app = world.app;
    // Each of the three pictures lasts 12 counts: 30 gives picture 2, and 36 starts again at 0.
    const int picture = app.sysTim / 12 % 3;
    for (int i = 0; i < SYSDAT::mokutekiChkHensuuTbl.size(); ++i) {
        // The saved variable holds an index into the point table; a value outside the table means
        // that no marker is drawn.
        const int goal = get(app, saved::save16(SYSDAT::mokutekiChkHensuuTbl[i]));
        if (goal < 0 || goal >= SYSDAT::world_point_table.size()) continue;
        world.draw_mark(SYSDAT::mokutekiChkIconTbl[i] + picture, SYSDAT::world_point_table[goal]);
    }
    if (get(app, saved::temple_markers_visible) != 1) return;
    for (const ShrineMark& shrine : SYSDAT::mokutekiChkHensuuTbl2) {
        const int state = get(app, saved::save16(shrine.variable));
        if (state < 0 || state >= shrine.limit) continue;
        world.draw_mark(SYSDAT::mokutekiChkIconTbl[0] + picture,
                        SYSDAT::world_point_table[shrine.point]);
    }
}

}  // namespace

void menu_world_map_draw(GameLib& app, int x, int y, int size, int alpha) {
    const WorldMapFrame world{app, x, y, size, alpha};
    draw_picture(world);
    draw_warp_points(world);
    world.draw_mark_if_set(kPartyMark, get(app, saved::map_marker_x),
                           get(app, saved::map_marker_y));
    if (!in_ship(app)) draw_vehicle(world, Vehicle::ship, kShipMark);
    if (!in_airship(app)) draw_vehicle(world, Vehicle::airship, kAirshipMark);
    draw_goals(world);
}

}  // namespace seirinki
