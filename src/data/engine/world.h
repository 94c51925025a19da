#pragma once

#include "data/engine/position.h"
#include "data/table.h"

namespace seirinki {

/// A place on the world map. Its index is the destination number for warps.
struct WorldPointData {
    int PosX;
    int PosY;
    int Type;  ///< 0 = town, 1 = other place
    int ListIcon;
    int Hide = 0;  ///< -1 = hidden
};

/// The destination of a warp: a cell inside the place, or a cell next to the place on the world
/// map. The ship and the airship are placed nearby.
struct WarpDestination {
    int map;
    Position cell;
    Position jump_pos;
    Position ship_jump_pos;
    Position air_ship_jump_pos;
};

/// The world map marks the shrine at `point` while the saved short `variable` is at least 0 and
/// below `limit`.
struct ShrineMark {
    int point;
    int variable;
    int limit;
};

/// The saved shorts with a vehicle's position in pixels, and the saved byte with its direction.
struct VehicleVariables {
    int x;
    int y;
    int direction;
};

/// A value that oscillates between `from` and `to`.
struct Oscillation {
    int from;
    int to;
    int period;
};

/// A cloud: its start position, and the first of its three pictures.
struct CloudStart {
    int x;
    int pattern;
};

struct CloudSpeed {
    float x;
    float y;
};

/// A fog bank whose opacity and size oscillate.
struct FogBank {
    Oscillation alpha;
    Oscillation height;
    Oscillation width;
};

namespace SYSDAT {

// Indexed by destination 0-42.
extern const List<WorldPointData> world_point_table;
extern const List<WarpDestination> map_escape_tbl;

/// The warp list from top to bottom: destinations, and -1 and -2 for the headings.
extern const List<int> mini_map_draw_narabi_tbl;
extern const List<int> map_button_icon_tbl;  ///< by destination; not used yet

extern const List<int> map_ptn_tbl;

// Markers for the next destinations of the story: the saved shorts that contain a destination, and
// the first icon of each marker.
extern const List<int> mokutekiChkHensuuTbl;
extern const List<int> mokutekiChkIconTbl;
extern const List<ShrineMark> mokutekiChkHensuuTbl2;

extern const List<int> mini_map_sisetu_icon_tbl;  ///< icons of facilities on the mini map

// Vehicles.
/// By `Vehicle` (1 = ship, 2 = airship, 3 = third vehicle): the saved byte that tells whether it is
/// parked on the world map. Entry 0 isn't a vehicle.
extern const List<int> world_ride_map_flg_idx_tbl;
extern const List<VehicleVariables> world_ride_pos_idx_tbl;  ///< indexed by `Vehicle` - 1

// Clouds over the land.
/// Indexed by map - 1: what drifts over the map (0 = clouds, 2 = fog banks), then the areas in
/// which it appears.
extern const Table<int> top_obj_make_area_tbl;
extern const List<CloudStart> top_obj_make_tbl;  ///< eight rows for clouds, eight for fog banks
extern const List<CloudSpeed> top_obj_spd_tbl;   ///< speed of each cloud or fog bank
extern const List<FogBank> kumo2_ctrl_tbl;

// Not used yet: everything below.
extern const List<int> escape_idx_tbl;  ///< by destination: its own number, but 0 for 13 and 19
extern const List<int> mapImageTbl;     ///< the three pictures of the world map

}  // namespace SYSDAT
}  // namespace seirinki
