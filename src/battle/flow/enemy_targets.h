#pragma once

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// How an enemy picks whom to aim at (`btl_emy_tag_thk`).
namespace targeting {
enum : int {
    lowest1 = 1,  ///< the first member that lives
    lowest2 = 2,
    next_to_act = 3,
    lowest4 = 4,
    front_row = 5,
    first_slot = 6,
    back_row = 7,
    first_character = 9,  ///< from here on: the character with this number - 9
};
}

/// Draws the way in which an enemy picks its targets, as its behaviour script has them.
void choose_targeting(GameLib& app, int number);

/// Aims at somebody: `Attack_Target`, and the area for skills.
void BtlEmyFastTargetSet(GameLib& app, int idx);
/// Whom an enemy must aim at, -1 for nobody.
int BtlEmyKyouseiTargetChk(GameLib& app, int idx);
/// Anybody of the party who lives.
int GetBtlEmyFastRandomTarget(GameLib& app);

/// Aims an enemy's skill at an area, as far as its range lets it choose.
void BtlEmySkillTargetSet(GameLib& app, int idx, AreaNo area);

}  // namespace seirinki
