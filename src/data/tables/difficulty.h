#pragma once

#include "data/table.h"

namespace seirinki {

/// Values of `saved::difficulty`.
inline constexpr int kEasy = 0, kNormal = 1, kHard = 2, kVeryHard = 3;

/// Chances in percent.
struct DropChance {
    int rare;
    int super_rare;
};

/// After a lost battle, `count` more hints can appear once the saved short with the index
/// `variable` has reached `threshold`.
struct HintCount {
    int variable;
    int threshold;
    int count;
};

namespace GDAT {

// By difficulty: easy, normal, hard, very hard.
extern const List<DropChance> btl_drop_rnd_tbl;
extern const List<int> lv_rate_tbl;  ///< level of rare drops, in percent of the enemy's level
/// Factor for an enemy's level when its stats are calculated.
extern const List<float> lv_nanido_bai;
extern const List<int> tbox_nanido_bai;  ///< percent added to the level and effects of found gear

/// By break skill level: the experience needed to reach it (`saved::break_skill_experience`).
extern const List<int> break_skill_lv_tbl;
extern const List<HintCount> zenmetuHintMsgMaxTbl;

// Not used yet: everything below.
/// By difficulty: the defence of enemies in percent. Unused, because their defence doesn't depend
/// on the difficulty.
extern const List<int> game_lv_def_late;
extern const List<int> game_lv_spd_late;  ///< like the table above, but for their speed

}  // namespace GDAT
}  // namespace seirinki
