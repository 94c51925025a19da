#pragma once

#include "data/table.h"

// Tile sets: 0 = world, 1 = gates, 2 = caves, 3 = wild paths, 4 = laboratories, 5 = villages,
// 6 = towns in the snow, 7 = halls of stone. Each set has a lower and an upper sheet with patterns.
// Some tables number the patterns of all images together. In these tables, the lower sheet starts
// at 136 and the upper sheet at 1292.
namespace seirinki {

/// The patterns from `first` to `last` of a map layer.
struct PatternRange {
    int layer;
    int first;
    int last;
};

/// An animated pattern: the number of frames for which each picture is shown, and the pictures
/// after the first.
struct AnimatedTile {
    int pattern;
    int frames;
    Cells<int> images;
};

struct TileSetAnimations {
    Cells<AnimatedTile> lower;
    Cells<AnimatedTile> upper;
};

namespace SYSDAT {

/// By layer: the number of its first pattern among all patterns.
extern const List<int> map_layer_ptn_ofs_tbl;

// By tile set: the patterns that are ladders, numbered as on the sheets of this set.
extern const Table<int> ladderTbl;
/// Moving floors. The first pattern carries characters to the right, the next ones up, left and
/// down.
extern const Table<PatternRange> MyukaTbl;
/// Ice, including all edges of a patch of ice.
extern const Table<PatternRange> KyukaTbl;
/// By tile set: ground that causes damage, -1 = none.
extern const List<PatternRange> map_dmg_ptn_tbl;

/// Animated patterns by tile set. Unless `pictures` lists them, the pictures are next to each other
/// in the last rows of the sheet.
extern const List<TileSetAnimations> map_ani_ofs_tbl;

/// Patterns on which the airship can land.
extern const List<PatternRange> airship_trw_ptn_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
