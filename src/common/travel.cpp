#include "common/travel.h"

#include "state/cell.h"
#include "state/game_lib.h"
#include "state/save_map.h"

namespace seirinki {

void arrive_at(GameLib& app, Spot dots, int facing, Entry entry) {
    app.worpPosX = dots.x;
    app.worpPosY = dots.y;
    app.worpMuki = static_cast<std::int8_t>(facing);
    app.worpFlg = static_cast<std::int8_t>(entry);
}

void travel_to(GameLib& app, MapNo map, Spot cell, int facing, Entry entry) {
    travel_to_code(app, 4 * map, {cell.x * kCell, cell.y * kCell}, facing, entry);
}

void travel_to_code(GameLib& app, int code, Spot dots, int facing, Entry entry) {
    app.worpMap = code;
    arrive_at(app, dots, facing, entry);
    set(app, place::map_change_request, map_request::other_map);
}

}  // namespace seirinki
