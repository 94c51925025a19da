#pragma once

#include "data/table.h"

namespace seirinki {

// Directions: 0 right, 1 up, 2 left, 3 down, 4 up-right, 5 up-left, 6 down-left, 7 down-right.
// Corners: 0 top-left, 1 top-right, 2 bottom-left, 3 bottom-right. 60 dots are a cell.

/// A place beside the character that is tried when it slides along a wall. Three marks part the
/// groups of a list: (-1, -2), (-1, 0) and (-1, -1).
struct SlideProbe {
    int x;
    int y;
    int direction;
};

struct DotOffset {
    int x;
    int y;
};

namespace GDAT {

// By direction.
extern const Table<SlideProbe> nuru_chk_tbl_base;
extern const Table<SlideProbe> nuru_chk_tbl_world;
extern const Table<SlideProbe> nuru_chk_tbl_dash;

extern const Table<int> move_point_tbl;   ///< by direction: the leading corners
extern const Table<int> move_point_tbl2;  ///< by straight direction: all corners, leading first

// Moving floors and falls; no map has any.
extern const Table<int> flo_thk_tbl;

extern const List<DotOffset> shake_pos_tbl;

// Nobody asks for these yet; each says what it is for.
extern const Table<int> make_flg_tbl;  ///< marks of cells that a map maker could set
extern const List<int> mapTypeTable;   ///< by map: another one whose rules hold there
/// {place + 4 x map, other map} whose pictures are shown instead, ends with -1.
extern const Table<int> map_png_chg_tbl;
extern const Table<int> writeMapScrlStopTbl;  ///< {map, part} drawn beyond the window
/// By two blocked corners: the edge that somebody slides to, 127 none.
extern const Table<int> chr_ver_chk_tbl;
extern const List<DotOffset> jmp_chk_hosei_tbl;  ///< which corner a jump looks at, by direction
extern const Table<int> ply_act_ach_tbl;  ///< by length of a jump - 4: dots down in each frame
/// Highest floor of a map with pits; maps say themselves where one lands.
extern const Table<int> map_flo_max_tbl;
extern const Table<int> fall_area_tbl;  ///< where one falls
extern const Table<int> fall_worp_tbl;  ///< and where to

}  // namespace GDAT
}  // namespace seirinki
