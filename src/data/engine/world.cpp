/*
 * Holds the constant data for icons and story markers on the world map, for the saved state of
 * vehicles, and for the clouds and fog banks that drift over maps. Several tables belong together
 * by row, so a row that is added or moved in one must be matched in the others.
 */
#include "data/engine/world.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<int> map_button_icon_tbl{"map_button_icon_tbl", {
    69, 63, 63, 63, 64, 65, 65, 66, 65, 66, 66, 66, 0, 72, 71, 71, 68, 73, 72, 67, 72, 67, 68, 67,
    68, 68, 68, 67, 70, 70, 70, 70, 73, 73,
}};

constexpr List<int> map_ptn_tbl{"map_ptn_tbl", {124, 125, 252}};

constexpr List<int> mokutekiChkHensuuTbl{"mokutekiChkHensuuTbl", {420}};
constexpr List<int> mokutekiChkIconTbl{"mokutekiChkIconTbl", {121, 118}};

// The first row marks point 28 while short 159 is 0 to 9; at 10 or a negative value the mark is
// gone.
constexpr List<ShrineMark> mokutekiChkHensuuTbl2{"mokutekiChkHensuuTbl2", {
    {28, 159, 10}, {29, 160, 10}, {30, 161, 10}, {27, 162, 10}, {20, 163, 10},
}};

constexpr List<int> mini_map_sisetu_icon_tbl{"mini_map_sisetu_icon_tbl", {
    130, 129, 128, 127, 131, 246,
}};

constexpr List<int> world_ride_map_flg_idx_tbl{"world_ride_map_flg_idx_tbl", {138, 54, 58, 146}};

// One entry shorter than `world_ride_map_flg_idx_tbl`, which has an entry 0: the ship (1) has its
// parked byte at index 1 (54) but its position in row 0.
constexpr List<VehicleVariables> world_ride_pos_idx_tbl{"world_ride_pos_idx_tbl", {
    {414, 415, 1567}, {405, 406, 40}, {28, 30, 1570},
}};

// Map 1 has clouds in areas 0, 5 and 6. An empty row means that nothing drifts; check its size
// first, because reading its first cell returns the fallback 0, which also stands for clouds.
constexpr Table<int> top_obj_make_area_tbl{"top_obj_make_area_tbl", {
    {0, 0, 5, 6}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0}, {0, 0, 8}, {0, 0}, {0, 0}, {0, 0}, {0, 0},
    {0, 0}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {},
    {2, 0}, {}, {}, {}, {}, {}, {}, {0, 0}, {},
}};

// The fog banks start at 1053 because the clouds' three pictures take up 1050 to 1052.
constexpr List<CloudStart> top_obj_make_tbl{"top_obj_make_tbl", {
    {100, 1050}, {200, 1050}, {300, 1050}, {400, 1050}, {500, 1050}, {600, 1050}, {700, 1050},
    {800, 1050}, {100, 1053}, {200, 1053}, {300, 1053}, {400, 1053}, {500, 1053}, {600, 1053},
    {700, 1053}, {800, 1053},
}};

constexpr List<CloudSpeed> top_obj_spd_tbl{"top_obj_spd_tbl", {
    {-0.25f, 0.25f}, {-0.25f, 0.5f}, {-0.25f, 0.5f}, {-0.25f, 0.25f}, {-0.25f, 0.25f},
    {-0.25f, 0.5f}, {-0.25f, 0.5f}, {-0.25f, 0.25f}, {-0.25f, 0.25f}, {-0.25f, 0.5f},
    {-0.25f, 0.5f}, {-0.25f, 0.25f}, {-0.25f, 0.25f}, {-0.25f, 0.5f}, {-0.25f, 0.5f},
    {-0.25f, 0.25f},
}};

// `from` can be the larger value: the first bank's opacity starts at 40 and goes to 15.
constexpr List<FogBank> kumo2_ctrl_tbl{"kumo2_ctrl_tbl", {
    {{40, 15, 250}, {150, 200, 400}, {200, 250, 350}},
    {{30, 20, 300}, {210, 250, 350}, {150, 180, 420}},
    {{20, 35, 330}, {160, 180, 510}, {120, 130, 320}},
    {{45, 25, 410}, {180, 200, 420}, {200, 220, 340}},
    {{30, 40, 370}, {200, 170, 435}, {180, 190, 515}},
    {{10, 40, 330}, {170, 210, 440}, {160, 190, 320}},
    {{20, 35, 350}, {180, 200, 750}, {120, 150, 400}},
    {{5, 30, 750}, {175, 200, 315}, {220, 180, 650}},
}};

// Ends at destination 35, so 36 to 42 are logged and return 0, like 13 and 19.
constexpr List<int> escape_idx_tbl{"escape_idx_tbl", {
    0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 0, 14, 15, 16, 17, 18, 0, 20, 21, 22, 23, 24, 25, 26,
    27, 28, 29, 30, 31, 32, 33, 34, 35,
}};

constexpr List<int> mapImageTbl{"mapImageTbl", {2, 15, 16}};

// clang-format on

}  // namespace seirinki::SYSDAT
