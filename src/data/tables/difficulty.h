#pragma once

#include "data/table.h"

namespace seirinki {

/// Chances in percent.
struct DropChance {
    int rare;
    int super_rare;
};

/// After a lost battle, `count` more hints can appear once the saved short reaches `threshold`.
struct HintCount {
    int element;
    int threshold;
    int count;
};

namespace GDAT {

// By difficulty: easy, normal, hard, very hard.
extern const List<DropChance> btl_drop_rnd_tbl;
extern const List<int> lv_rate_tbl;      ///< level of rare drops, in percent of the enemy's
extern const List<float> lv_nanido_bai;  ///< factor of an enemy's stat levels
extern const List<int> tbox_nanido_bai;  ///< percent added to the level of treasure

/// By break skill level: the number of uses needed to reach it.
extern const List<int> break_skill_lv_tbl;
extern const List<HintCount> zenmetuHintMsgMaxTbl;

// Not used yet.
/// By difficulty, in percent: defence of enemies, in case it is ever to depend on it.
extern const List<int> game_lv_def_late;
extern const List<int> game_lv_spd_late;  ///< the same for their speed

}  // namespace GDAT
}  // namespace seirinki
