#include "data/engine/maps.h"

namespace seirinki::SYSDAT {

// clang-format off

// 200 rain, 201 sea, 202 running water, 203 mills, 204 drops in a cave, 205 furnaces, 206 wind. It
// rains by the weather of the map.
constexpr List<AreaMusic> map_air_tbl{"map_air_tbl", {
    {2, 0, 203}, {3, 0, 201}, {4, 0, 202}, {4, 1, 202}, {4, 2, 202}, {6, 0, 202}, {7, 0, 201},
    {8, 0, 206}, {9, 0, 206}, {10, 0, 205}, {10, 1, 205}, {11, 0, 206}, {12, 0, 206},
    {14, -1, 204}, {16, -1, 204}, {18, 1, 205}, {18, 2, 205}, {19, -1, 204}, {21, -1, 206},
    {22, 0, 201}, {22, 1, 202}, {22, 2, 202}, {24, -1, 206}, {27, -1, 206},
    {31, 7, 204}, {31, 8, 204}, {31, 9, 204}, {33, 0, 201},
}};

constexpr List<AreaEdge> map_over_ptn_tbl{"map_over_ptn_tbl", {{0, 0, 500}}};

constexpr Table<int> map_over_loop_ptn_tbl{"map_over_loop_ptn_tbl", {{20, 196, 1252, 1253, 1254}}};

// clang-format on

}  // namespace seirinki::SYSDAT
