#pragma once

#include "data/table.h"

// Maps and places have different numbers. A map (0-34, saved short 460) is the set of files that is
// loaded. A place (0-43, saved short 421) is a location with a name. Some maps contain two places.
// Number 0 is the world in both cases.
namespace seirinki {

/// Music that replaces the map's own music once the saved byte `flag` is set, until the saved byte
/// `end_flag` is set, if there is one.
struct MusicChange {
    int map;
    int flag;
    int music;
    int end_flag;
};

/// The music or sound of a scroll-stop area, which is a part of a map. `area` -1 is the whole map.
struct AreaMusic {
    int map;
    int area;
    int music;
};

/// The floor to which a scroll-stop area of a place belongs.
struct AreaFloor {
    int place;
    int area;
    int floor;
};

/// The pattern that is drawn beyond the edge of an area. Numbers from 500 on are animated patterns:
/// row `pattern` - 500 of `map_over_loop_ptn_tbl`.
struct AreaEdge {
    int map;
    int area;
    int pattern;
};

namespace SYSDAT {

// Generated from the first lines of `content/maps/*.map`, except for `map_over_ptn_tbl` and
// `map_over_loop_ptn_tbl`.
extern const List<int> map_bgm_tbl;  ///< by map: its music, -1 = keep the current music
extern const List<MusicChange> map_bgm_chg_tbl;
extern const List<AreaMusic> map_bgm_area_chg_tbl;
/// Sounds that are looped in addition to the music, such as the sea.
extern const List<AreaMusic> map_air_tbl;

extern const List<int> map_png_tbl;                   ///< by map: its tile set
extern const List<AreaFloor> map_scroll_stop_kaisou;  ///< places that aren't listed have one floor

extern const List<AreaEdge> map_over_ptn_tbl;
/// The animated patterns for `AreaEdge`: the number of frames for which each picture is shown, then
/// the pictures.
extern const Table<int> map_over_loop_ptn_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
