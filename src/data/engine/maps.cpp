#include "data/engine/maps.h"

namespace seirinki::SYSDAT {

// clang-format off

constexpr List<AreaEdge> map_over_ptn_tbl{"map_over_ptn_tbl", {{0, 0, 500}}};

constexpr Table<int> map_over_loop_ptn_tbl{"map_over_loop_ptn_tbl", {{20, 196, 1252, 1253, 1254}}};

// clang-format on

}  // namespace seirinki::SYSDAT
