#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki {

/// The condition for opening a region of the monster book.
struct BookUnlock {
    enum : int {
        always_open = -1,
        saved_short,  ///< has reached `value`
        saved_byte,   ///< has reached `value`
        warp_point,   ///< is open
    };
    int kind;
    int index;
    int value;
};

namespace GDAT {

/// The monster book from top to bottom: monster ids, and -2 to -49 for the headings of habitats
/// 0-47.
extern const List<int> mon_zukan_narabi_tbl2;
/// Returns the habitat of a heading in `mon_zukan_narabi_tbl2`.
constexpr int habitat_of_heading(int row) { return -row - 2; }
/// Indexed by habitat 0-47.
extern const List<BookUnlock> mon_zukan_kaihou_tbl;
extern const List<CameraView> zukan_cam_tbl;
// Indexed by enemy model.
extern const List<Point2> mon_zukan_scale_tbl;
/// By encounter area: the position of its region's heading in the book, 0 = none.
extern const List<int> monsterGroupZukanIdxTbl;
/// Monsters that only appear in arenas.
extern const List<int> tougijyou_senyou_monster;

// Not used yet: everything below.
/// The first row of each page of the book, for jumping to pages.
extern const List<int> mon_zukan_atama_tbl2;
extern const List<Point2> zukan_mon_cam_tbl;  ///< by model: position for a camera of the book

}  // namespace GDAT
}  // namespace seirinki
