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

}  // namespace GDAT
}  // namespace seirinki
