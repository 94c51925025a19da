#pragma once

#include "data/table.h"

namespace seirinki {

struct ArenaCap {
    int cleared;  ///< saved byte that is set once the rank is won
    int level_cap;
};

/// Angles in degrees; a first angle below 0 wraps.
struct WheelPanel {
    int stop;
    int first;
    int last;
};

namespace GDAT {

extern const List<ArenaCap> tougijyou_lv_cap;
// Coins won, three ranks a cup.
extern const List<int> tougijyou_syouhin_coin_num;
extern const List<int> tougijyou_syouhin_coin_num2;  ///< nobody asks for it yet
/// By cup: saved byte of the wins in its first rank.
extern const List<int> ArenaWinNumHensuTbl;  ///< nobody asks for it yet

/// The roulette's eight panels.
extern const List<WheelPanel> rlt_stop_arrow_tbl;

struct ArenaRank {
    int level;
    int gold;
};

// Nobody asks for these yet; each says what it is for.
/// By rank: its level and gold; scripts ask for the fee.
extern const List<ArenaRank> tougijyou_info_tbl;
extern const List<std::string_view> tougijyou_jyouken_list;  ///< rules by rank; there are none

}  // namespace GDAT

}  // namespace seirinki
