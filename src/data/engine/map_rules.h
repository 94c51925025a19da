#pragma once

#include "data/table.h"

// Rules that a map can set. None does so far; each table gives its columns for whoever adds a row.
// Some have no reader yet: look for one first.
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
/// Map, then the map whose sub-quest restriction counts for it.
inline constexpr Table<int> sub_quest_rura_chk_map{"sub_quest_rura_chk_map", {}};
/// Place, then rows of `map_escape_chg_ex_tbl` that hold there.
inline constexpr Table<int> map_escape_chg_tbl{"map_escape_chg_tbl", {}};
/// Place, then the marks of its doors to other maps on the world map.
inline constexpr Table<int> mokuteki_map_in_map_tbl{"mokuteki_map_in_map_tbl", {}};
/// Map, cell x, cell y where the airship comes down after a warp.
inline constexpr Table<int> air_ship_worp_pos_tbl{"air_ship_worp_pos_tbl", {}};

// Treasure boxes.
/// Place, then the scroll-stop areas whose boxes count for it.
inline constexpr Table<int> map_scroll_no_tbl{"map_scroll_no_tbl", {}};
/// Map, area before, area after, saved short, threshold, cells right, cells down.
inline constexpr Table<int> tbox_move_tbl{"tbox_move_tbl", {}};
/// Flag, count, kind (0 a saved short): boxes that count only once the flag is set.
inline constexpr Table<int> takara_sousuu_minus_chk{"takara_sousuu_minus_chk", {}};

// What entering a map means.
/// Map, type of entry: the first type that a new game gives it.
inline constexpr Table<int> MapInEveTypTbl{"MapInEveTypTbl", {}};
/// Place and floor, frame of its name when it isn't the usual one.
inline constexpr Table<int> mapNameEfeTbl{"mapNameEfeTbl", {}};
/// Place, picture with people of its own.
inline constexpr Table<int> map_use_npc_img{"map_use_npc_img", {}};

// Looks.
/// Place, then the scroll-stop areas in the rain.
inline constexpr Table<int> rainMapTbl{"rainMapTbl", {}};
/// Place, saved short and least value, saved short and limit: when its facilities have icons.
inline constexpr Table<int> mini_map_sisetu_icon_jyouken{"mini_map_sisetu_icon_jyouken", {}};
/// Picture of a person, colour, alpha, radius, x, y: the light that they carry.
inline constexpr Table<int> MapLightCharTbl{"MapLightCharTbl", {}};
/// Frames of each step, then the dots that a bobbing part is off its place.
inline constexpr Table<int> moveAnimationTbl{"moveAnimationTbl",
                                             {{10, -3, -2, -1, 0, 1, 2, 3, 2, 1, 0, -1, -2}}};
/// Rows of the sheet between the pictures of a moving sea.
inline constexpr Table<int> map_sea_ofs_tbl{"map_sea_ofs_tbl", {{0, 22, 34, 22}}};
/// Tile set, pattern, depth at the top and at the bottom of the cell.
inline constexpr Table<int> map_sink_tbl{"map_sink_tbl", {}};
/// Tile set, pattern that mirrors, dots from its top to the water.
inline constexpr Table<int> map_ref_tbl{"map_ref_tbl", {}};

}  // namespace seirinki::SYSDAT
