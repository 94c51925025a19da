#pragma once

#include "data/table.h"
#include "data/tables/points.h"

namespace seirinki {

// A battle has 27 areas: 0-17 = the party (3 rows of 6, front row first), 18-26 = the enemies (3
// rows of 3).

/// An area, as an offset in rows and columns from the chosen area.
struct AreaOffset {
    int row;
    int column;
};

/// The position of an enemy. Narrow screens (3:2 and less) use `narrow_x` instead of `x`.
struct EnemyPosition {
    float x;
    float y;
    float z;
    float narrow_x;
};

namespace GDAT {

/// By party area: the adjacent areas beside, in front of and behind it.
extern const Table<int> areaRinsetuChkTbl;
/// Like the table above, but by enemy area - 18.
extern const Table<int> emyAreaRinsetuChkTbl;

/// By shape 0-15: the areas that the shape covers.
extern const Table<AreaOffset> skillTargetCheckAreaTbl;
/// By range code: the area from which a preview draws the shape; 99 = none.
extern const List<int> targetRangeKijyunAreaIdxTbl;

/// Indexed by enemy area - 18, plus an offset for the enemy's size: 0 = one area (+0), 1 = two by
/// two (+9), 4 = column (+18), 3 = row (+27), 2 = whole side (+36), 9 = giant (+45), 7 = one behind
/// the other (+54), 6 = side by side (+63).
extern const List<EnemyPosition> btl_emy_pos_dat;
/// By enemy model: an offset that is added to its position.
extern const List<Point3> emy_pos_hosei;

// Not used yet: the table below.
/// By enemy area: its column, for cursors that count columns.
extern const List<int> emyAreaValueX;

}  // namespace GDAT

}  // namespace seirinki
