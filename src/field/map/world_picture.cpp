#include "field/map/world_picture.h"

#include <ranges>

#include "data/engine/world.h"
#include "field/actors/rides.h"
#include "render/patterns.h"
#include "state/cell.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kWorldImage = 60;
constexpr int kPartyMark = 126, kShipMark = 260, kAirshipMark = 261;

/// Position, size and opacity of the world map on the screen.
struct World {
    GameLib& app;
    int x, y, size, alpha;

    /// Draws a marker centred on a cell.
    void mark(int pattern, int cell_x, int cell_y) const {
        constexpr int kZoom = 60;
        const int wide = get_ptn_width(app, pattern) * kZoom / 100;
        const int high = get_ptn_height(app, pattern) * kZoom / 100;
        draw_ptn_sub2(app, pattern, static_cast<float>(x + cell_x * size / kWorldCells - wide / 2),
                      static_cast<float>(y + cell_y * size / kWorldCells - high / 2),
                      {.zoom = Vec2(kZoom), .alpha = alpha});
    }
    void mark(int pattern, const WorldPointData& point) const {
        mark(pattern, point.PosX, point.PosY);
    }
    void mark_if_set(int pattern, Place px, Place py) const {
        const int at_x = get(app, px), at_y = get(app, py);
        if (at_x != -1 && at_y != -1) mark(pattern, at_x / kCell, at_y / kCell);
    }
};

void draw_picture(const World& world) {
    const gameSystem& sys = *world.app.sys;
    const int texture = sys.shared_data.all_img[kWorldImage];
    const int wide = sys.tex_width[texture], high = sys.tex_height[texture];
    if (wide <= 0 || high <= 0) return;
    // The picture is scaled around its centre, so this is the corner of the unscaled picture.
    IdrawImageNumCut(world.app, kWorldImage, static_cast<float>(world.x + (world.size - wide) / 2),
                     static_cast<float>(world.y + (world.size - high) / 2), kWhole,
                     {.scale = Vec2(world.size) / Vec2(wide, high),
                      .alpha = static_cast<float>(world.alpha) / 100});
}

void draw_places(const World& world) {
    for (const int id : std::views::reverse(SYSDAT::mini_map_draw_narabi_tbl)) {
        if (id < 0 || !get(world.app, place::open_warp_points[id])) continue;
        const WorldPointData point = SYSDAT::world_point_table[id];
        if (point.Hide != -1) world.mark(SYSDAT::map_ptn_tbl[point.Type], point);
    }
}

/// Marks the position of a parked vehicle on the world map.
void draw_vehicle(const World& world, int vehicle, int pattern) {
    if (!get(world.app, place::save_byte(SYSDAT::world_ride_map_flg_idx_tbl[vehicle]))) return;
    const VehiclePlace at = SYSDAT::world_ride_pos_idx_tbl[vehicle - 1];
    world.mark_if_set(pattern, place::save16(at.x), place::save16(at.y));
}

void draw_goals(const World& world) {
    const GameLib& app = world.app;
    const int picture = app.sysTim / 12 % 3;
    for (int i = 0; i < SYSDAT::mokutekiChkHensuuTbl.size(); ++i) {
        const int goal = get(app, place::save16(SYSDAT::mokutekiChkHensuuTbl[i]));
        if (goal < 0 || goal >= SYSDAT::world_point_table.size()) continue;
        world.mark(SYSDAT::mokutekiChkIconTbl[i] + picture, SYSDAT::world_point_table[goal]);
    }
    if (get(app, place::temple_marks_shown) != 1) return;
    for (const ShrineMark& shrine : SYSDAT::mokutekiChkHensuuTbl2) {
        const int state = get(app, place::save16(shrine.variable));
        if (state < 0 || state >= shrine.limit) continue;
        world.mark(SYSDAT::mokutekiChkIconTbl[0] + picture,
                   SYSDAT::world_point_table[shrine.point]);
    }
}

}  // namespace

void menu_world_map_draw(GameLib& app, int x, int y, int size, int alpha) {
    const World world{app, x, y, size, alpha};
    draw_picture(world);
    draw_places(world);
    world.mark_if_set(kPartyMark, place::map_marker_x, place::map_marker_y);
    if (!in_ship(app)) draw_vehicle(world, 1, kShipMark);
    if (!in_airship(app)) draw_vehicle(world, 2, kAirshipMark);
    draw_goals(world);
}

}  // namespace seirinki
