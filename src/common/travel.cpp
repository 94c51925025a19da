/*
 * Records where and how the party arrives on its next map. `set_arrival` alone starts nothing; the
 * two `travel_to` functions also set the request for a map change.
 */
#include "common/travel.h"

#include "state/cell_size.h"
#include "state/game_lib.h"
#include "state/save_layout.h"

namespace seirinki {

void set_arrival(GameLib& app, Position position, int facing, MapEntry entry) {
    app.worpPosX = position.x;
    app.worpPosY = position.y;
    app.worpMuki = static_cast<std::int8_t>(facing);
    app.worpFlg = static_cast<std::int8_t>(entry);
}

void travel_to(GameLib& app, MapId map, Position cell, int facing, MapEntry entry) {
    constexpr int kPartsPerMap = 4;
    // Selects part 0 of the map, so map 7 becomes code 28, and converts the cell to pixels.
    travel_to_map_code(app, map * kPartsPerMap, {cell.x * kCellSize, cell.y * kCellSize}, facing,
                       entry);
}

void travel_to_map_code(GameLib& app, int code, Position position, int facing, MapEntry entry) {
    app.worpMap = code;
    set_arrival(app, position, facing, entry);
    set(app, saved::map_change_request, map_request::other_map);
}

}  // namespace seirinki
