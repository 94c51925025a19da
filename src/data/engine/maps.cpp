#include "data/engine/maps.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<int> map_bgm_tbl{"map_bgm_tbl", {
    4, 4, 4, 4, 4, 7, 4, 4, 122, 122, 129, 122,
    122, 6, 5, 6, 5, 4, 123, 6, 124, 5, 123, 123,
    123, 123, 123, 126, 124, 124, 125, 6, 6, 128, 0, 4,
}, -1};

// While the lights are gone, from quest 51 on, the world walks to another tune, and the towns until
// quest 61.
constexpr List<MusicChange> map_bgm_chg_tbl{"map_bgm_chg_tbl", {
    {17, 211, 4, 0},
    {0, 451, 126, 468},
    {1, 451, 8, 461}, {2, 451, 8, 461}, {3, 451, 8, 461},
    {4, 451, 8, 461}, {6, 451, 8, 461}, {7, 451, 8, 461},
}};

// A laboratory, and behind it a cave.
constexpr List<AreaMusic> map_bgm_area_chg_tbl{"map_bgm_area_chg_tbl", {
    {31, 7, 5}, {31, 8, 5}, {31, 9, 5},
}};

// 200 rain, 201 sea, 202 running water, 203 mills, 204 drops in a cave, 205 furnaces, 206 wind. It
// rains by the weather of the map.
constexpr List<AreaMusic> map_air_tbl{"map_air_tbl", {
    {2, 0, 203}, {3, 0, 201}, {4, 0, 202}, {4, 1, 202}, {4, 2, 202}, {6, 0, 202}, {7, 0, 201},
    {8, 0, 206}, {9, 0, 206}, {10, 0, 205}, {10, 1, 205}, {11, 0, 206}, {12, 0, 206},
    {14, -1, 204}, {16, -1, 204}, {18, 1, 205}, {18, 2, 205}, {19, -1, 204}, {21, -1, 206},
    {22, 0, 201}, {22, 1, 202}, {22, 2, 202}, {24, -1, 206}, {27, -1, 206},
    {31, 7, 204}, {31, 8, 204}, {31, 9, 204}, {33, 0, 201},
}};

constexpr List<int> map_png_tbl{"map_png_tbl", {
    0, 5, 5, 5, 5, 5, 5, 5, 6, 5, 6, 6, 6, 4, 2, 2, 7, 3, 3, 1, 1, 7,
    3, 3, 4, 2, 2, 7, 7, 7, 7, 7, 3, 3, 3, 7, 4, 7, 2, 2, 4, 4, 3, 5,
}};

constexpr List<AreaFloor> map_scroll_stop_kaisou{"map_scroll_stop_kaisou", {
    {1, 9, 1},  // the roadside, where one camps
    {39, 0, 0}, {39, 1, 0}, {39, 2, 0}, {39, 3, 0}, {39, 4, 0}, {39, 5, 0}, {39, 6, 1},
}};

constexpr List<AreaEdge> map_over_ptn_tbl{"map_over_ptn_tbl", {{0, 0, 500}}};

constexpr Table<int> map_over_loop_ptn_tbl{"map_over_loop_ptn_tbl", {{20, 196, 1252, 1253, 1254}}};

// clang-format on

}  // namespace seirinki::SYSDAT
