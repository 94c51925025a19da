#pragma once

#include "data/table.h"

namespace seirinki {

struct ArenaCap {
    int cleared_flag;  ///< saved byte that is set once the trial is won
    int level_cap;
};

/// The angles of a panel of the wheel, in degrees. If `first` is negative, the panel extends across
/// 0.
struct WheelPanel {
    int stop;
    int first;
    int last;
};

namespace GDAT {

extern const List<ArenaCap> tougijyou_lv_cap;
// By trial level (`activities/arena.h`): the arena coins for winning the trial.
extern const List<int> tougijyou_syouhin_coin_num;
extern const List<int> tougijyou_syouhin_coin_num2;  ///< not used yet
/// By cup: the saved byte that counts the wins in its first rank.
extern const List<int> ArenaWinNumHensuTbl;  ///< not used yet

/// The roulette's eight panels.
extern const List<WheelPanel> rlt_stop_arrow_tbl;

struct ArenaRank {
    int level;
    int gold;
};

// Not used yet: everything below.
/// By arena rank: its level, and its fee in gold. Unused, because scripts charge the fee.
extern const List<ArenaRank> tougijyou_info_tbl;
extern const List<std::string_view> tougijyou_jyouken_list;  ///< rules by rank; no rank has any

}  // namespace GDAT

}  // namespace seirinki
