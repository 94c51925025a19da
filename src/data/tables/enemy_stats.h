#pragma once

#include <string_view>
#include <vector>

namespace seirinki {

/// How strong a monster is and what it leaves behind. The first seven but `ep`, and `exp` and
/// `gold`, are percentages of an average enemy of its level (`emy_stat_tbl`).
struct EnemyStats {
    int hp;
    int ep;  ///< absolute
    int atk;
    int def;  ///< -1 hardly to be hurt; `hp` is then absolute
    int mnd;
    int mdef;
    int agl;
    int exp;
    int gold;
    int drop;  ///< item, -1 none
    int rare_drop;
    int best_drop;
    int script;  ///< row of `btl_emy_thk_tbl`
    int skills;  ///< row of `monster_skill_tbl` + 1, 0 none
    int flags;   ///< traits: 0x200 treasure box, 0x800 ... resistances (`mon_taisei_set`)
};

/// The packed statistics file "set1_023", by monster id. A damaged file has no rows.
std::vector<EnemyStats> unpack_enemy_stats(std::string_view bytes);

}  // namespace seirinki
