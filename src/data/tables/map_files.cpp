/*
 * Builds the names of a map's files from its stem in `map_stems`. Data files add an ending chosen
 * by kind, while tile sheets use only the first two characters of the stem, so maps of one family
 * share them. Only `map_ptn_file` checks the map number and returns an empty name if it is out of
 * range; the other functions index `map_stems` directly and need a valid one.
 */
#include "data/tables/map_files.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<std::string_view> map_png_name_tbl{"map_png_name_tbl", {
    "w0_map_png", "a0_map_png", "d0_map_png", "j0_map_png", "k0_map_png", "m0_map_png",
    "m1_map_png", "s0_map_png",
}};

constexpr Table<int> mapLoadFileChgTbl{"mapLoadFileChgTbl", {}};

constexpr List<int> map_null_parts_idx_tbl{"map_null_parts_idx_tbl", {
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
    0, 0, 0, 0, 0, 0, 0, 0,
}};

constexpr List<int> scrFileNumTable{"scrFileNumTable", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25,
    26, 27, 28, 29, 30, 31, 32, 33, 34, 35, 36, 37, 38, 39, 40, 41, 42, 43,
}};

constexpr List<ScriptFileChange> scrChgData{"scrChgData", {}};

// clang-format on

}  // namespace seirinki::GDAT

namespace seirinki {
namespace {

// Endings of file names by kind of file, "" if there is no such file.
// clang-format off
constexpr List<std::string_view> kFieldEndings{"endings of field map files", {
    "_cnv_mp", "_1_cnv_mp", "_2_cnv_mp", "_st_mp", "_wp_cnv_mp", "_ms_cnv_mp", "_3_cnv_mp", "",
    "_4_cnv_mp", "_MLC_cnv_mp", "_5_cnv_mp", "_6_cnv_mp", "",
    "_cnv_parts_mp", "_1_cnv_parts_mp", "_2_cnv_parts_mp",
    "_4_cnv_parts_mp", "_5_cnv_parts_mp", "_6_cnv_parts_mp", "_box_cnv_mp", "_spots_cnv_mp",
}};
// The kind is the index here too, so the empty entries must stay to keep later endings in place.
constexpr List<std::string_view> kWorldEndings{"endings of world map files", {
    "_mp", "_1_mp", "_2_mp", "_st_mp", "", "_ms_mp", "_3_mp", "", "_4_mp",
}};
// clang-format on

/// Whether a map has no file of this kind. Towns, for example, have no encounters.
bool is_missing(int map, std::string_view family, int kind) {
    constexpr int kEncounters = 5, kFirstCrossingFile = 9, kLastCrossingFile = 11,
                  kMapWithoutCrossings = 24;
    // Towns in green land, towns in snow, and forts.
    const bool has_no_monsters = family == "m0" || family == "m1" || family == "a0";
    if (has_no_monsters) return kind == kEncounters;
    // In `kFieldEndings`, kinds 9 to 11 are "_MLC_cnv_mp", "_5_cnv_mp" and "_6_cnv_mp".
    return map == kMapWithoutCrossings && kind >= kFirstCrossingFile && kind <= kLastCrossingFile;
}

std::string family(int map) { return std::string(GDAT::map_stems[map].stem).substr(0, 2); }

}  // namespace

// For a map other than 0 with the stem "k0_map03", kind 1 gives "k0_map03_1_cnv_mp".
std::string map_ptn_file(int map, int kind) {
    if (map < 0 || map >= GDAT::map_stems.size()) return "";
    const List<std::string_view>& endings = map == 0 ? kWorldEndings : kFieldEndings;
    // The range test comes first because it guards the index. Kind 9 of the world map ends here,
    // as its list stops at 8.
    if (kind < 0 || kind >= endings.size() || endings[kind].empty()) return "";
    // The string from `family` lives until the whole condition is evaluated, so the view of it
    // stays valid during the call.
    if (is_missing(map, family(map), kind)) return "";
    return GDAT::map_stems[map].stem + std::string(endings[kind]);
}

std::string map_cell_file(int map) {
    return GDAT::map_stems[map].stem + std::string(map == 0 ? "_cel_mp" : "_cel_cnv_mp");
}

std::string map_tiles(int map) { return family(map) + "_map_png"; }

std::string map_tiles2(int map) { return family(map) + "_mapk_png"; }

std::string map_mini_map(int map) { return GDAT::map_stems[map].mini_map; }

}  // namespace seirinki
