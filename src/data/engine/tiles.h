#pragma once

#include "data/table.h"

// Tile sets: 0 the world, 1 gates, 2 caves, 3 wild paths, 4 laboratories, 5 villages, 6 towns in
// the snow, 7 halls of stone. Patterns are numbered among all pictures: a pattern of a set's lower
// sheet stands 136 further on there, one of its upper sheet 1292.
namespace seirinki {

/// Patterns first ... last of a map layer.
struct PatternRange {
    int layer;
    int first;
    int last;
};

/// A pattern that moves: the frames that each picture stays, and the pictures after the first.
struct MovingTile {
    int pattern;
    int frames;
    Cells<int> pictures;
};

struct TileSetMotion {
    Cells<MovingTile> lower;
    Cells<MovingTile> upper;
};

namespace SYSDAT {

/// By layer: its first pattern among all patterns.
extern const List<int> map_layer_ptn_ofs_tbl;

// By tile set, in patterns of its own sheets.
extern const Table<int> ladderTbl;
/// Moving floors: the first pattern carries to the right, the next ones up, left and down.
extern const Table<PatternRange> MyukaTbl;
/// Ice, with all edges of its patch.
extern const Table<PatternRange> KyukaTbl;
/// Ground that hurts; -1 for none.
extern const List<PatternRange> map_dmg_ptn_tbl;

/// By tile set. Where nothing else is said, the pictures lie side by side in the sheet's last rows.
extern const List<TileSetMotion> map_ani_ofs_tbl;

/// Where the airship can land.
extern const List<PatternRange> airship_trw_ptn_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
