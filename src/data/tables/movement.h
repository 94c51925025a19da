#pragma once

#include "data/table.h"

namespace seirinki {

// Directions: 0 = right, 1 = up, 2 = left, 3 = down, 4 = up-right, 5 = up-left, 6 = down-left, 7 =
// down-right. Corners: 0 = top-left, 1 = top-right, 2 = bottom-left, 3 = bottom-right. A cell is 60
// pixels wide and high.

/// A position next to the character that is checked when it slides along a wall. Three special
/// entries separate the groups of a list: (-1, -2), (-1, 0) and (-1, -1).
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

// A fixed list of moving floors, which is empty.
extern const Table<int> flo_thk_tbl;

extern const List<DotOffset> shake_pos_tbl;

// Not used yet.
extern const Table<int> make_flg_tbl;  ///< marks that a map editor could set on cells
extern const List<int> mapTypeTable;   ///< by map: another map whose rules apply there
/// {place + 4 x map, other map}: the place is drawn with the pictures of the other map. Ends with
/// -1.
extern const Table<int> map_png_chg_tbl;
extern const Table<int> writeMapScrlStopTbl;  ///< {map, part} drawn beyond the window
/// By two blocked corners: the edge to which a character slides, 127 = none.
extern const Table<int> chr_ver_chk_tbl;
extern const List<DotOffset> jmp_chk_hosei_tbl;  ///< by direction: the corner that a jump tests
/// By length of a jump - 4: the downward offset in pixels for each frame.
extern const Table<int> ply_act_ach_tbl;
/// The highest floor of a map with pits. Currently maps define where a fall ends.
extern const Table<int> map_flo_max_tbl;
extern const Table<int> fall_area_tbl;  ///< areas where characters fall
extern const Table<int> fall_worp_tbl;  ///< where these falls end

}  // namespace GDAT
}  // namespace seirinki
