#pragma once

#include <string>

#include "data/table.h"

namespace seirinki {

/// The names of a map's files. "k0_map03" belongs to the tile family "k0".
struct MapStem {
    const char* stem = "";
    const char* mini_map = "";
};

/// The script file that replaces a map's first script file once a saved short has reached
/// `threshold`.
struct ScriptFileChange {
    int file;
    int variable;
    int threshold;
    const char* suffix = "";
};

/// Returns the name of a map's data file, or "" if the map has no file of this kind. `kind` is a
/// `MapFileKind` (`field/map/map_file.h`).
std::string map_ptn_file(int map, int kind);

/// Return the names of a map's files: cell attributes, the two tile sheets and the mini map.
std::string map_cell_file(int map);
std::string map_tiles(int map);
std::string map_tiles2(int map);
std::string map_mini_map(int map);

namespace GDAT {

/// By map: 0 = the world, 1-34 = the others.
extern const List<MapStem> map_stems;
/// First tile sheet of each family.
extern const List<std::string_view> map_png_name_tbl;
extern const Table<int> mapLoadFileChgTbl;      ///< {map, saved short, threshold, replacement}
extern const List<int> map_null_parts_idx_tbl;  ///< by map: pattern of an empty cell

/// By map: number of its script file.
extern const List<int> scrFileNumTable;
extern const List<ScriptFileChange> scrChgData;

}  // namespace GDAT
}  // namespace seirinki
