/*
 * Gives the background number of a battle from the map, the area or the ground on the world map,
 * and holds the light that belongs to each background. The rest sets up the scene: camera,
 * positions and sizes of the party, and layer names. Maps count from 1 but rows from 0, so map 15
 * is at index 14. The background numbers here go up to 20, and each one needs its row in the light
 * tables.
 */
#include "data/tables/battle_backgrounds.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> btl_btbg_tbl{"btl_btbg_tbl", {
    0, 0, 0, 0, 0, 0, 0, 11, 11, 11,    // maps 1-10
    11, 11, 9, 5, 4, 5, 4, 16, 18, 9,   // 11-20
    18, 18, 17, 14, 5, 10, 15, 18, 19,  // 21-29
    7, 9, 5, 20, 3, 8,
}};

// Exceptions to `btl_btbg_tbl`, as area and background. Map 15 normally has background 4, but its
// areas 1, 2, 4, 5 and 6 have 5. An empty row means that the map has no exceptions.
constexpr Table<AreaBackground> btl_btbg_chg_tbl{"btl_btbg_chg_tbl", {
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {},  // maps 1-10
    {}, {}, {}, {},
    {{1, 5}, {2, 5}, {4, 5}, {5, 5}, {6, 5}},  // 15: barracks, cages, drain and stores of a fort
    {}, {}, {}, {}, {},
    {}, {},
    {}, {}, {}, {}, {}, {}, {},
    {{0, 4}, {5, 4}, {6, 10}},   // 30: courtyard, cells and the area below the throne
    {{7, 5}, {8, 16}, {9, 5}},   // 31: cave behind the laboratory
    {}, {}, {}, {},
}};

// The extra braces make a table with a single row, so the ranges are read through row 0. Each
// range has its first pattern, its last pattern and the background: pattern 15 lies in {11, 20,
// 14} and gives 14.
constexpr Table<GroundBackground> world_ptn_btl_btbg_tbl{"world_ptn_btl_btbg_tbl", {{
    {1, 10, 13}, {30, 38, 1}, {41, 59, 2}, {1073, 1115, 2}, {11, 20, 14}, {21, 29, 8}, {60, 29, 3},
    {1116, 1119, 3},
}}};

// Both ends belong to a range, as {283, 283, 13} covers one pattern. The ranges aren't sorted by
// pattern (21 comes after 83), so a search has to go through them one by one.
constexpr Table<GroundBackground> world_ptn_btl_btbg_tbl2{"world_ptn_btl_btbg_tbl2", {{
    {1, 5, 13}, {8, 12, 13}, {34, 39, 13}, {42, 50, 13}, {55, 58, 13}, {68, 73, 13}, {81, 83, 13},
    {21, 24, 13}, {89, 92, 2}, {105, 110, 2}, {139, 144, 2}, {173, 178, 2}, {123, 126, 2},
    {157, 160, 2}, {204, 215, 14}, {238, 249, 14}, {272, 280, 14}, {191, 194, 8}, {283, 283, 13},
    {306, 317, 13}, {340, 351, 13}, {374, 383, 13},
}}};

constexpr List<int> world_default_btl_btbg_tbl{"world_default_btl_btbg_tbl", {1, 8}};

// The row number is the background number. Row 6 differs from the others in its angles, with 20
// instead of 45.
constexpr List<BackgroundLight> btl_d_light_tbl{"btl_d_light_tbl", {
    {{135, 45, 180}, 1.0f, 255, 253, 235},  // 0
    {{135, 45, 180}, 1.0f, 255, 253, 235},  // 1
    {{135, 45, 180}, 1.0f, 255, 253, 235},  // 2
    {{135, 45, 180}, 1.4f, 180, 174, 174},  // 3
    {{135, 45, 180}, 0.8f, 185, 200, 235},  // 4
    {{135, 45, 180}, 1.2f, 185, 180, 150},  // 5
    {{135, 20, 180}, 1.0f, 180, 174, 174},  // 6
    {{135, 45, 180}, 1.0f, 180, 174, 174},  // 7
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 8
    {{135, 45, 180}, 1.2f, 180, 174, 174},  // 9
    {{135, 45, 180}, 1.4f, 180, 174, 174},  // 10
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 11
    {{135, 45, 180}, 1.2f, 180, 174, 174},  // 12
    {{135, 45, 180}, 1.0f, 180, 174, 174},  // 13
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 14
    {{135, 45, 180}, 0.8f, 185, 200, 235},  // 15
    {{135, 45, 180}, 1.2f, 185, 180, 150},  // 16
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 17
    {{135, 45, 180}, 1.0f, 180, 174, 174},  // 18
    {{135, 45, 180}, 1.0f, 180, 174, 174},  // 19
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 20
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 21
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 22
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 23
    {{135, 45, 180}, 1.0f, 255, 255, 255},  // 24
    {{135, 45, 180}, 0.0f, 180, 174, 174},  // 25
}};

// One entry shorter than `btl_d_light_tbl`: index 25 is logged and returns 0, the value that most
// backgrounds have here anyway.
constexpr List<int> btbgBloomTbl{"btbgBloomTbl", {
    0, 0, 0, 26, 27, 30, 0, 0, 32, 0, 0, 32, 28, 29, 32, 0, 30, 0, 0, 0, 0, 0, 0, 0, 0,
}};

// Both views are equal, so a change to the camera has to be made twice to apply to either index.
constexpr List<CameraView> btl_cam_dat{"btl_cam_dat", {
    {{0, 11.9f, 46.3f}, {18, -180, 0}, 6},
    {{0, 11.9f, 46.3f}, {18, -180, 0}, 6},
}};

// By party area, in three rows of six. Each column adds 3 to z and takes 0.1 from x, and each row
// further back takes 1 from x. Area 8 is row 1, column 2: x = -2.8 - 1 - 0.2 = -4.0 and z = 9. The
// slight shift in x makes the rows slant.
constexpr List<MemberPosition> btl_chr_pos_dat_sub{"btl_chr_pos_dat_sub", {
    { {-2.8f, 0, 3}, {-14, 5, 0}},  // 0
    { {-2.9f, 0, 6}, {-14, 5, 0}},  // 1
    { {-3.0f, 0, 9}, {-14, 5, 0}},  // 2
    {{-3.1f, 0, 12}, {-14, 5, 0}},  // 3
    {{-3.2f, 0, 15}, {-14, 5, 0}},  // 4
    {{-3.3f, 0, 18}, {-14, 5, 0}},  // 5
    { {-3.8f, 0, 3}, {-14, 5, 0}},  // 6
    { {-3.9f, 0, 6}, {-14, 5, 0}},  // 7
    { {-4.0f, 0, 9}, {-14, 5, 0}},  // 8
    {{-4.1f, 0, 12}, {-14, 5, 0}},  // 9
    {{-4.2f, 0, 15}, {-14, 5, 0}},  // 10
    {{-4.3f, 0, 18}, {-14, 5, 0}},  // 11
    { {-4.8f, 0, 3}, {-14, 5, 0}},  // 12
    { {-4.9f, 0, 6}, {-14, 5, 0}},  // 13
    { {-5.0f, 0, 9}, {-14, 5, 0}},  // 14
    {{-5.1f, 0, 12}, {-14, 5, 0}},  // 15
    {{-5.2f, 0, 15}, {-14, 5, 0}},  // 16
    {{-5.3f, 0, 18}, {-14, 5, 0}},  // 17
}};

constexpr List<Point2> btl_chr_scale_data{"btl_chr_scale_data", {
    {   4,    4},
    {   4,    4},
    {   4,    4},
    {   4,    4},
    {3.8f, 3.8f},
    {   4,    4},
}};

// The pattern repeats after nine entries, not after six as the rows of the party would suggest:
// entries 3 and 12 are both 0.2.
constexpr List<Point2> cpos_tbl{"cpos_tbl", {
    {0.8f, 0.3f}, {0.6f, 0.3f}, {0.4f, 0.3f}, {0.2f, 0.3f}, {0.8f, 0.3f}, {0.6f, 0.3f},
    {0.4f, 0.3f}, {0.4f, 0.3f}, {0.4f, 0.3f}, {0.8f, 0.3f}, {0.6f, 0.3f}, {0.4f, 0.3f},
    {0.2f, 0.3f}, {0.8f, 0.3f}, {0.6f, 0.3f}, {0.4f, 0.3f}, {0.4f, 0.3f}, {0.4f, 0.3f},
}};

constexpr List<float> sortingLineData{"sortingLineData", {1.5f, 3.0f}};

constexpr List<int> layerKoteiBtlTbl{"layerKoteiBtlTbl", {999, 25}};

// Has as many rows as `btl_d_light_tbl`, and a new background needs one in both. For a missing
// row, the lookup returns an empty list whose cells read as 0, which would be black instead of
// this grey.
constexpr Table<float> btlAmbientLightTbl{"btlAmbientLightTbl", {
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212}, {212, 212, 212},
    {212, 212, 212}, {212, 212, 212},
}};

// All entries equal the fallback, so an index past the end gives the same type and only adds a log
// entry.
constexpr List<int> btbgLightType{"btbgLightType", {
    0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0,
}};

// The rows are empty but present, so that looking up a map gives an empty list without logging a
// bad index.
constexpr Table<AreaBackground> btlLightUseScrollStopTbl{"btlLightUseScrollStopTbl", {
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
    {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
}};

// Empty, so `contains` returns false for any value.
constexpr List<int> btbgLightTypeException{"btbgLightTypeException", {}};

// The three cells are one rotation, not one value per character. They equal the angles in every
// row of `btl_chr_pos_dat_sub`.
constexpr List<float> btl_chr_angle_data{"btl_chr_angle_data", {-14, 5, 0}};

constexpr List<std::string_view> sortLayerNameTbl{"sortLayerNameTbl", {
    "AllLowLayer", "Default", "MiddleLayer", "TopLayer", "AllTopLayer", "AllTopLayer2",
    "AllTopLayer3",
}};

// The names count from 1 and the indices from 0: "Layer25" is at index 24. Index 36 is already
// outside and returns an empty text.
constexpr List<std::string_view> layerNameTbl{"layerNameTbl", {
    "Layer1", "Layer2", "Layer3", "Layer4", "Layer5", "Layer6", "Layer7", "Layer8", "Layer9",
    "Layer10", "Layer11", "Layer12", "Layer13", "Layer14", "Layer15", "Layer16", "Layer17",
    "Layer18", "Layer19", "Layer20", "Layer21", "Layer22", "Layer23", "Layer24", "Layer25",
    "Layer26", "Layer27", "Layer28", "Layer29", "Layer30", "Layer31", "Layer32", "Layer33",
    "Layer34", "Layer35", "Layer36",
}};

// clang-format on

}  // namespace seirinki::GDAT
