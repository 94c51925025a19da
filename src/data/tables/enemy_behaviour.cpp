/*
 * Decides by chance which kind of target an enemy picks.
 */
#include "data/tables/enemy_behaviour.h"

namespace seirinki::GDAT {

// clang-format off

using namespace behaviour;

// Row 2 gives code 0 in 60 % of cases, code 3 in 20 % (half of the remaining 40) and code 1 in the
// last 20 %. The final 100 always matches, so every row yields a code.
constexpr Table<ChanceCode> btl_emy_tag_thk_tbl{"btl_emy_tag_thk_tbl", {
    {{100, 0}},  // 0
    {{60, 0}, {100, 5}},  // 1
    {{60, 0}, {50, 3}, {100, 1}},  // 2
    {{50, 0}, {100, 1}},  // 3
    {{50, 0}, {100, 2}},  // 4
    {{50, 0}, {100, 4}},  // 5
    {{50, 0}, {40, 2}, {50, 1}, {100, 3}},  // 6
    {{50, 0}, {100, 9}},  // 7
    {{50, 3}, {100, 1}},  // 8
    {{50, 0}, {100, 15}},  // 9
}};

// clang-format on

}  // namespace seirinki::GDAT
