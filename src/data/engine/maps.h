#pragma once

#include "data/table.h"

// Two numbers are easily mixed up: a map (0-34, saved short 460) is what is loaded, a place (0-43,
// saved short 421) is what has a name. Some maps hold two places; number 0 is the world in both.
namespace seirinki {

/// Music that replaces the map's own once a saved byte is set, until another one is, if any.
struct MusicChange {
    int map;
    int flag;
    int music;
    int until;
};

/// Music or sound of one part of a map, a scroll-stop area; -1 is the whole map.
struct AreaMusic {
    int map;
    int area;
    int music;
};

/// The floor that a scroll-stop area of a place belongs to.
struct AreaFloor {
    int place;
    int area;
    int floor;
};

/// What lies beyond the edge of an area: a pattern, or from 500 on a row of the loops.
struct AreaEdge {
    int map;
    int area;
    int pattern;
};

namespace SYSDAT {

// Made from the first lines of `content/maps/*.map`, but for what lies beyond the edge.
extern const List<int> map_bgm_tbl;  ///< by map: its music, -1 lets the music play on
extern const List<MusicChange> map_bgm_chg_tbl;
extern const List<AreaMusic> map_bgm_area_chg_tbl;
extern const List<AreaMusic> map_air_tbl;  ///< loops beside the music, such as the sea

extern const List<int> map_png_tbl;                   ///< by place: its tile set
extern const List<AreaFloor> map_scroll_stop_kaisou;  ///< other places have one floor

extern const List<AreaEdge> map_over_ptn_tbl;
extern const Table<int> map_over_loop_ptn_tbl;  ///< frames a picture stays, then the pictures

}  // namespace SYSDAT
}  // namespace seirinki
