#pragma once

#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// How an enemy picks its target (`btl_emy_tag_thk`).
namespace targeting_mode {
enum : int {
    first_alive1 = 1,  ///< the first living member
    first_alive2 = 2,
    next_to_act = 3,
    first_alive4 = 4,
    front_row = 5,
    first_slot = 6,
    back_row = 7,
    first_character = 9,  ///< 9 and higher: the character with the number (value - 9)
};
}

/// Picks at random how an enemy chooses its targets, with the probabilities from its behaviour
/// script.
void choose_targeting_mode(GameLib& app, int enemy_index);

/// Chooses the enemy's target (`Attack_Target`), and aims its skill at the target's area.
void BtlEmyFastTargetSet(GameLib& app, int idx);
/// Returns the battler that an enemy is forced to target, or -1 for none.
int BtlEmyKyouseiTargetChk(GameLib& app, int idx);
/// Returns a random living battler of the party.
int GetBtlEmyFastRandomTarget(GameLib& app);

/// Aims an enemy's skill at an area. Skills that cover fixed areas are aimed at those instead.
void BtlEmySkillTargetSet(GameLib& app, int idx, BattleArea area);

}  // namespace seirinki
