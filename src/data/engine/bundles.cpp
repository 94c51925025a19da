/*
 * Records which files each downloadable bundle contains and how many pieces each bundle is
 * downloaded in. The row of a name determines its bundle: the two music rows are bundles 0 and 1,
 * and the four data rows follow as bundles 2 to 5. The last table is indexed by this combined
 * number, so the three tables have to change together.
 */
#include "data/engine/bundles.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr Table<std::string_view> bgm_in_bundle_tbl{"bgm_in_bundle_tbl", {
    {
        "bgm_06", "bgm_09", "bgm_05", "bgm_03", "bgm_07", "bgm_04", "bgm_02", "bgm_08",
    },
    {
        "bgm_01",
    },
}};

// Row 0 here is bundle 2, because the two music bundles come first; another music row would shift
// all these numbers by one. Similar names are different files and can be in different bundles:
// `set1_020` is in row 1 but `set_020` in row 2, and `w0_mapk_png` is in row 1 but `w0_map_png` in
// row 3.
constexpr Table<std::string_view> data_in_bundle_tbl{"data_in_bundle_tbl", {
    {
        "m3_mapk_png", "l_mapk_png", "d2_mapk_png", "d_mapk_png", "set_013", "set_032",
        "m2_mapk_png", "w2_mapk_png", "w_mapk_png",
    },
    {
        "set_019", "a_mapk_png", "set1_020", "set1_009", "set1_001", "set1_010", "set1_004",
        "set1_124", "w0_mapk_png", "set1_040", "set_040", "set1_000", "set1_002",
    },
    {
        "set1_005", "set_020", "set1_008", "set1_006", "set1_011", "set1_013", "set1_003",
        "set_021", "set1_012", "set1_014", "set_006", "set1_007", "set_027", "set_028", "set1_123",
        "set1_039", "set1_120", "set_041", "set1_022", "set_043", "set_037", "set_026", "set_036",
        "set_031", "set_042",
    },
    {
        "set1_035", "m0_mapk_png", "m1_mapk_png", "set1_028", "h0_map_png", "s0_mapk_png",
        "set1_140", "w0_map_png", "set1_142", "set1_030", "set1_126", "set1_042", "set_022",
        "set1_128", "set1_038", "set1_129", "h0_mapk_png", "set1_127", "set1_125", "set_012",
        "set_008", "m0_map_png", "set1_037", "set1_043", "set1_137", "set1_041", "m1_map_png",
        "set1_029", "set1_032", "set1_046", "set1_130", "d0_map_png", "set1_026", "set_002",
        "set1_033", "a0_map_png", "set1_024", "set1_031", "set1_036", "set1_044", "s0_map_png",
        "set1_021", "set1_048", "set1_034", "j0_map_png", "set1_047", "k0_map_png", "set1_025",
        "k0_mapk_png", "a0_mapk_png", "set_018", "set1_122", "set1_027", "d0_mapk_png", "set_035",
        "j0_mapk_png", "set_025", "set_033", "set_034", "set_009", "set_029", "set_030", "set_044",
        "set1_132", "set1_145", "set1_121", "set1_133", "set1_136", "set1_138", "set1_139",
        "set1_141", "set1_143", "set1_144", "set_045", "set_046", "set_047", "set_048", "set_049",
        "set_050", "set_051", "d_map06_mini", "d_map01_mini", "s_map03_mini", "m3_map00_mini",
        "d_map07_mini", "d_map00_mini", "m2_map02_mini", "m3_map03_mini", "m3_map01_mini",
        "s_map04_mini", "set1_134", "set1_135", "set1_146", "set1_147", "set1_148", "set1_149",
        "set1_131", "s_map02_mini", "l_map00_mini", "set_001", "set_005", "set_017", "d_map02_mini",
        "m2_map01_mini", "d_map03_mini", "d_map05_mini", "m3_map04_mini", "m3_map02_mini",
        "m2_map00_mini", "s_map01_mini", "d_map04_mini", "s_map00_mini",
    },
}};

// One entry for each bundle, 2 with music + 4 with data = 6. Entry 2 therefore belongs to the
// first row of `data_in_bundle_tbl`. A new bundle needs its entry at the matching position, not
// simply at the end.
constexpr List<int> sub_download_file_tbl{"sub_download_file_tbl", {1, 1, 1, 1, 1, 1}};

// clang-format on

}  // namespace seirinki::SYSDAT
