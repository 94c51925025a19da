/*
 * Fixed data of the options: where each is stored, how many values it has and where it appears on
 * the screen. The first two tables run parallel by option number, so a new option needs an entry
 * in both.
 */
#include "data/tables/options.h"

namespace seirinki::GDAT {

// clang-format off

constexpr List<int> sys_sav_tbl{"sys_sav_tbl", {
     -1,   2,  26,  27,  28,  -1,  29,  -1,   3,  -1,  // 0
     41,  25,  43,  22,  45,  46,  51,  67,  53,  54,  // 10
     55,  56,  63,  64,  65,  66,  72,   6,  88,  61,  // 20
    144, 145,  21, 147, 263, 264, 267, 259, 349,  // 30
}};

constexpr List<int> opt_idx_cnt{"opt_idx_cnt", {
      1, 101, 101, 101,   5,   1,   2,   2,   2,   1,  // 0
      2,   4,   5,   3,   2,   2,   2,   2,   2,   5,  // 10
      2,   2,   2,   2,   4,   2,   2,   3,   2,   2,  // 20
      3,   3,   2,   2,   2,   2,   2,   2,  10,  // 30
}};

// Option 3 has 101 values and a stored byte but isn't listed here.
constexpr List<int> opt_dat_idx{"opt_dat_idx", {
    -1, 1, 2, 0,                 // sound
    -2, 31, 13, 32, 15, 36,      // pictures
    -3, 11, 30, 14, 28, 23, 37,  // battle
    -4, 4, 5,                    // controls
    -5, 27, 24, 38, 34, 8, 26,   // others
}};

constexpr Table<int> vol_tbl{"vol_tbl", {{20, 40, 60}, {20, 40, 60}}};

// clang-format on

}  // namespace seirinki::GDAT
