#pragma once

#include <string_view>
#include <vector>

namespace seirinki {

/// The statistics of a monster and the items that it drops. `hp`, `atk`, `def`, `mnd`, `mdef`,
/// `agl`, `exp` and `gold` are percentages of an average enemy of its level (`emy_stat_tbl`).
struct EnemyStats {
    int hp;
    int ep;  ///< an absolute value, not a percentage
    int atk;
    int def;  ///< -1 = takes hardly any damage, and `hp` is absolute
    int mnd;
    int mdef;
    int agl;
    int exp;
    int gold;
    int drop;  ///< item, -1 = none
    int rare_drop;
    int best_drop;
    int script;  ///< row of `btl_emy_thk_tbl`
    int skills;  ///< row of `monster_skill_tbl` + 1, 0 = none
    int flags;   ///< traits, see `enemy_traits.inc`
};

/// Returns the contents of the packed statistics file "set1_023", by monster id. Returns no rows if
/// the file is corrupted.
std::vector<EnemyStats> unpack_enemy_stats(std::string_view bytes);

}  // namespace seirinki
