#include "data/engine/maps.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<int> map_bgm_tbl{"map_bgm_tbl", {
    4, 4, 4, 4, 4, 7, 4, 4, 122, 122, 4, 122,
    122, 6, 5, 6, 5, 4, 123, 6, 5, 5, 123, 123,
    123, 123, 123, 6, 6, 6, 6, 6, 6, 6, 4, 4,
}, -1};

constexpr List<MusicChange> map_bgm_chg_tbl{"map_bgm_chg_tbl", {{17, 211, 4}}};

// A laboratory, and behind it a cave.
constexpr List<AreaMusic> map_bgm_area_chg_tbl{"map_bgm_area_chg_tbl", {
    {31, 7, 5}, {31, 8, 5}, {31, 9, 5},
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
