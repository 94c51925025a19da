#pragma once

#include "data/table.h"

namespace seirinki {

// Directions: 0 = right, 1 = up, 2 = left, 3 = down, 4 = up-right, 5 = up-left, 6 = down-left, 7 =
// down-right. Corners: 0 = top-left, 1 = top-right, 2 = bottom-left, 3 = bottom-right. A cell is 60
// pixels wide and high.

/// A position next to the character that is checked when it slides along a wall. Each list consists
/// of groups of positions. After each group, there is a special entry: (-1, -2) after the first
/// group, which only fast characters use, (-1, -1) after the last group, and (-1, 0) after all
/// others.
struct SlideProbe {
    int x;
    int y;
    int direction;
};

struct PixelOffset {
    int x;
    int y;
};

namespace GDAT {

// Indexed by direction.
extern const Table<SlideProbe> nuru_chk_tbl_base;
extern const Table<SlideProbe> nuru_chk_tbl_world;
extern const Table<SlideProbe> nuru_chk_tbl_dash;

extern const Table<int> move_point_tbl;  ///< by direction: a character's front corners
/// By straight direction: all corners of a character, the front ones first.
extern const Table<int> move_point_tbl2;

// A fixed list of moving floors, which is empty.
extern const Table<int> flo_thk_tbl;

extern const List<PixelOffset> shake_pos_tbl;

// Not used yet: everything below.
extern const Table<int> make_flg_tbl;  ///< flags that a map editor could set on cells
extern const List<int> mapTypeTable;   ///< by map: the map whose rules it uses
/// {part + 4 x map, other map}: this part of a map is drawn with the images of the other map. Ends
/// with -1.
extern const Table<int> map_png_chg_tbl;
/// {map, area in which the view scrolls}: the additional layers of the map are also drawn outside
/// this area.
extern const Table<int> writeMapScrlStopTbl;
/// Indexed by two blocked corners: the edge to which a character slides, 127 = none.
extern const Table<int> chr_ver_chk_tbl;
/// By direction: the offset in pixels from a character's upper left corner to the corner that a
/// jump tests.
extern const List<PixelOffset> jmp_chk_hosei_tbl;
/// Indexed by the length of a jump - 4: the downward offset in pixels for each frame.
extern const Table<int> ply_act_ach_tbl;
/// The highest floor of a map with pits. Unused, because the maps define where a fall ends.
extern const Table<int> map_flo_max_tbl;
extern const Table<int> fall_area_tbl;  ///< areas where characters fall
extern const Table<int> fall_worp_tbl;  ///< where these falls end

}  // namespace GDAT
}  // namespace seirinki
