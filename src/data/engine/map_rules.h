#pragma once

#include "data/table.h"

// Rules that a map can set. None does so far; each table gives its columns for whoever adds a row.
namespace seirinki::SYSDAT {

// Warps. A condition is a saved short and its lowest and highest + 1 value.
/// Map, then conditions under which nobody can warp away from it.
inline constexpr Table<int> map_rura_kinsi_tbl{"map_rura_kinsi_tbl", {}};
/// Destination, the one that takes its place, then conditions.
inline constexpr Table<int> rura_seigen_tbl{"rura_seigen_tbl", {}};
/// Map, cell x, cell y, spare, saved short, threshold: another way out of the map.
inline constexpr Table<int> map_escape_change_tbl{"map_escape_change_tbl", {}};
/// Place, x1, y1, x2, y2 of a part of it, then map, cell x, cell y and place that it leads to.
inline constexpr Table<int> map_escape_chg_ex_tbl{"map_escape_chg_ex_tbl", {}};
/// Map, cell x, cell y where the airship comes down after a warp.
inline constexpr Table<int> air_ship_worp_pos_tbl{"air_ship_worp_pos_tbl", {}};

// Treasure boxes.
/// Place, then the scroll-stop areas whose boxes count for it.
inline constexpr Table<int> map_scroll_no_tbl{"map_scroll_no_tbl", {}};
/// Map, area before, area after, saved short, threshold, cells right, cells down.
inline constexpr Table<int> tbox_move_tbl{"tbox_move_tbl", {}};
/// Flag, count, kind (0 a saved short): boxes that count only once the flag is set.
inline constexpr Table<int> takara_sousuu_minus_chk{"takara_sousuu_minus_chk", {}};

// Looks.
/// Flag or -1, map, colour, alpha in percent, blending, then the areas under the tint.
inline constexpr Table<int> top_half_area_tbl{"top_half_area_tbl", {}};
/// Map, pass, lowest and highest pattern, then conditions (kind, index, low, high) that hide them.
inline constexpr Table<int> map_if_write_parts_tbl{"map_if_write_parts_tbl", {}};
/// Tile set, pattern, the pattern that is shown once the floor is found, layer.
inline constexpr Table<int> kakusi_yuka_tbl{"kakusi_yuka_tbl", {}};
/// Tile set, pattern, depth at the top and at the bottom of the cell.
inline constexpr Table<int> map_sink_tbl{"map_sink_tbl", {}};
/// Tile set, pattern that mirrors, dots from its top to the water.
inline constexpr Table<int> map_ref_tbl{"map_ref_tbl", {}};

}  // namespace seirinki::SYSDAT
