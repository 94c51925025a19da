#pragma once

#include "data/engine/position.h"
#include "data/table.h"

// Special rules for individual maps. `variable` is the index of a saved short (an element of
// `scr_hensu`).
namespace seirinki::SYSDAT {

/// A period of the story, in which the saved short with index `variable` is at least `first_value`
/// and below `end_value`. If `end_value` is -1, the period has no end.
struct StoryPeriod {
    int variable, first_value, end_value;
};

// Warps.

/// Temporarily replaces the destination of a warp.
struct WarpDetour {
    int destination, replacement;
    StoryPeriod when;
};
inline constexpr List<WarpDetour> rura_seigen_tbl{"rura_seigen_tbl", {}};

/// A period in which the party can't warp away from a place. Use it only for scenes in which the
/// party can't leave through the doors either. In other scenes, let the scripts set the value
/// `no-warps`, which also applies outside this place.
struct WarpBan {
    int place;
    StoryPeriod when;
};
inline constexpr List<WarpBan> map_rura_kinsi_tbl{
    "map_rura_kinsi_tbl",
    {
        {6, {110, 2, 3}},  // リン村; scripts call value 110 `raul-help`
        {6, {110, 5, 8}},
        {7, {381, 2, 3}},    // カシュナの町; scripts call value 381 `flats`
        {8, {213, 11, 20}},  // スモールタウン; scripts call value 213 `children-rule`
        {10, {385, 1, 4}},   // ガルヘルの町; scripts call value 385 `noon`
        {12, {10, 12, 13}},  // 隠れ里ノルテ; scripts call value 10 `norte`
        {12, {10, 14, 15}},
        {12, {10, 71, 73}},
        {12, {395, 20, 21}},  // 隠れ里ノルテ; scripts call value 395 `childrens-play`
        {24, {376, 5, 6}},    // エナジタワー; scripts call value 376 `kitchen-bowls`
        {27, {227, 1, 2}},    // 水の神殿; scripts call value 227 `water-guards`
    }};

/// A period in which a warp to a quest's client on this map leads to the entrance of the map
/// instead.
struct ClientDetour {
    int map;
    StoryPeriod when;
};
inline constexpr List<ClientDetour> sub_quest_rura_seigen_tbl{
    "sub_quest_rura_seigen_tbl",
    {
        {7, {6, 90, 95}},  // カシュナの町 is full of soldiers
    }};

/// Once the saved short `variable` has reached `threshold`, the exit of a map leads to another cell
/// of the world map.
struct MovedExit {
    int map;
    Position cell;
    int variable, threshold;
};
inline constexpr List<MovedExit> map_escape_change_tbl{"map_escape_change_tbl", {}};

/// A part of a place, from cell `first` to cell `last`, that has its own exit.
struct PartExit {
    int location;
    Position first, last;
    int to_map;
    Position to_cell;
    int to_place;  ///< -1 = keep the name of the place
};
inline constexpr List<PartExit> map_escape_chg_ex_tbl{"map_escape_chg_ex_tbl", {}};

/// The cell where the airship lands after a warp to a map.
struct AirshipLanding {
    int map;
    Position cell;
};
inline constexpr List<AirshipLanding> air_ship_worp_pos_tbl{"air_ship_worp_pos_tbl", {}};

// Treasure boxes. An area is a scroll-stop area: a part of the map at whose edges the view stops.

/// An area whose treasure boxes belong to `place`. Only for places that share their map with
/// another place: 黄昏の洞窟 and 忘却の研究室 are on the same map, with no path between them.
struct CountedArea {
    int place, area;
};
inline constexpr List<CountedArea> map_scroll_no_tbl{
    "map_scroll_no_tbl",
    {{38, 7}, {38, 8}, {38, 9}, {39, 0}, {39, 1}, {39, 2}, {39, 3}, {39, 4}, {39, 5}, {39, 6}}};

/// Once the saved short `variable` has reached `threshold`, the treasure boxes of `area` are in
/// `other_area` instead: at the same position within the area, plus `shift` cells.
struct MovedBoxes {
    int map, area, other_area;
    int variable, threshold;
    Position shift;
};
inline constexpr List<MovedBoxes> tbox_move_tbl{"tbox_move_tbl", {}};

/// `count` treasure boxes that are only included in the game's total once the saved value
/// `variable` isn't 0. This value is a byte if `is_flag` is set, otherwise a short.
struct LaterBoxes {
    int variable, count;
    bool is_flag;
};
inline constexpr List<LaterBoxes> takara_sousuu_minus_chk{"takara_sousuu_minus_chk", {}};

/// The period in which the mini map of a map shows its inn and shops. If a map has several rows,
/// the story has to be within the periods of all of them.
struct MapIcons {
    int map;
    StoryPeriod when;
};
inline constexpr List<MapIcons> mini_map_sisetu_icon_jyouken{
    "mini_map_sisetu_icon_jyouken",
    {
        {7, {7, 10, -1}},  // カシュナの町, once the soldiers are gone
    }};

// Floors and water.

/// How many pixels a character sinks into a tile, at the upper and at the lower edge of its cell.
struct SinkingTile {
    int tile_set, tile;
    int top, bottom;
};
inline constexpr List<SinkingTile> map_sink_tbl{"map_sink_tbl", {}};

/// A tile that reflects characters, starting `edge` pixels below its upper edge.
struct MirroringTile {
    int tile_set, tile;
    int edge;
};
inline constexpr List<MirroringTile> map_ref_tbl{"map_ref_tbl", {}};

/// For objects that bob up and down: the number of frames per step, then the offset in pixels for
/// each step.
inline constexpr Table<int> moveAnimationTbl{"moveAnimationTbl",
                                             {{10, -3, -2, -1, 0, 1, 2, 3, 2, 1, 0, -1, -2}}};

// Not used yet: everything below.

inline constexpr Table<int> map_escape_chg_tbl{"map_escape_chg_tbl", {}};
inline constexpr Table<int> mokuteki_map_in_map_tbl{"mokuteki_map_in_map_tbl", {}};
inline constexpr Table<int> MapInEveTypTbl{"MapInEveTypTbl", {}};
inline constexpr Table<int> mapNameEfeTbl{"mapNameEfeTbl", {}};
inline constexpr Table<int> map_use_npc_img{"map_use_npc_img", {}};
inline constexpr Table<int> rainMapTbl{"rainMapTbl", {}};
inline constexpr Table<int> MapLightCharTbl{"MapLightCharTbl", {}};
inline constexpr Table<int> map_sea_ofs_tbl{"map_sea_ofs_tbl", {{0, 22, 34, 22}}};

}  // namespace seirinki::SYSDAT
