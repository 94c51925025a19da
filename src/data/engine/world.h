#pragma once

#include "data/engine/spot.h"
#include "data/table.h"

namespace seirinki {

/// A place on the world map. Its index is the destination number for warps.
struct WorldPointData {
    int PosX;
    int PosY;
    int Type;  ///< 0 a town, 1 another place
    int ListIcon;
    int Hide = 0;  ///< -1 hidden
};

/// Where a warp leads: to a cell inside the place, or beside the place on the world map. The ship
/// and the airship are put near by.
struct WarpDestination {
    int map;
    Spot cell;
    Spot jump_pos;
    Spot ship_jump_pos;
    Spot air_ship_jump_pos;
};

/// A shrine is marked as long as its saved short lies between 0 and `limit`.
struct ShrineMark {
    int point;
    int variable;
    int limit;
};

/// Saved shorts of a vehicle's place in dots, and the saved byte of its direction.
struct VehiclePlace {
    int x;
    int y;
    int direction;
};

/// A value that swings between `from` and `to`.
struct Swing {
    int from;
    int to;
    int period;
};

/// A cloud: where it starts, and its first picture of three.
struct CloudStart {
    int x;
    int pattern;
};

struct Drift {
    float x;
    float y;
};

/// A fog bank whose opacity and size swing.
struct FogBank {
    Swing alpha;
    Swing height;
    Swing width;
};

namespace SYSDAT {

// By destination 0-42.
extern const List<WorldPointData> world_point_table;
extern const List<WarpDestination> map_escape_tbl;

/// The warp list from top to bottom: destinations, with -1 and -2 for its headings.
extern const List<int> mini_map_draw_narabi_tbl;
extern const List<int> map_button_icon_tbl;  ///< by destination; nobody reads it yet

extern const List<int> map_ptn_tbl;

// Marks for the story's next destinations: saved shorts that hold a destination, and the first icon
// of each mark.
extern const List<int> mokutekiChkHensuuTbl;
extern const List<int> mokutekiChkIconTbl;
extern const List<ShrineMark> mokutekiChkHensuuTbl2;

extern const List<int> mini_map_sisetu_icon_tbl;  ///< by facility

// Vehicles.
/// Saved bytes that tell whether a vehicle stands on the map.
extern const List<int> world_ride_map_flg_idx_tbl;
extern const List<VehiclePlace> world_ride_pos_idx_tbl;  ///< 0 the ship, 1 the airship

// Clouds over the land.
extern const Table<int> top_obj_make_area_tbl;  ///< by map - 1: kind, then the areas that have them
extern const List<CloudStart> top_obj_make_tbl;  ///< eight rows for clouds, eight for fog banks
extern const List<Drift> top_obj_spd_tbl;        ///< speed of each row
extern const List<FogBank> kumo2_ctrl_tbl;

// Nobody reads these yet; each comment says what the table is for.
extern const List<int> escape_idx_tbl;  ///< by destination: a number stored beside its row
extern const List<int> mapImageTbl;     ///< the three pictures of the world map

}  // namespace SYSDAT
}  // namespace seirinki
