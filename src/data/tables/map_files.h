#pragma once

#include "data/table.h"

namespace seirinki {

/// Pictures and cell file of one map.
struct MapSheets {
    const char* cells = "";
    const char* tiles = "";
    const char* tiles2 = "";
    const char* mini_map = "";
    const char* spare = "";
};

namespace GDAT {

/// By map 0-34 and kind of file 0-18; "" = the map has none.
extern const Table<std::string_view> map_ptn_file_tbl;
/// By map.
extern const List<MapSheets> map_atr_file_table;
/// Tile sheet families.
extern const Table<std::string_view> map_png_name_tbl;
extern const Table<int> map_png_chg_tbl;        ///< {place + 4 x map, other map}, ends with -1
extern const Table<int> mapLoadFileChgTbl;      ///< {map, saved short, threshold, other map}
extern const List<int> map_null_parts_idx_tbl;  ///< by map: pattern of an empty cell
extern const Table<int> writeMapScrlStopTbl;    ///< {map, scroll stop} drawn beyond the window

/// By map: number of its script file.
extern const List<int> scrFileNumTable;

}  // namespace GDAT

/// A later script file of a map, once a saved short reaches `threshold`.
struct ScriptFileChange {
    int file;
    int element;
    int threshold;
    const char* suffix = "";
};

namespace GDAT {
extern const List<ScriptFileChange> scrChgData;
}  // namespace GDAT

}  // namespace seirinki
