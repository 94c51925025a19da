#pragma once

#include <string_view>

#include "common/numbers.h"

namespace seirinki {
struct GameLib;

// Motions of battlers, by their names in `GDAT::anime_name_tbl` (party) and `emy_anime_name_tbl`.
// A motion either runs once, or is a state that lasts until it is stopped.

/// Motions that battles ask for by number.
namespace party_motion {
enum : int {
    reset = 4,
    automatic = 5,
    damage = 6,
    dying = 7,
    death = 8,
    attack = 9,
    magic = 10,
    win = 11,
    start = 19,
    pose_off = 25
};
}
namespace enemy_motion {
enum : int {
    reset = 0,
    damage = 1,
    death = 2,
    attack = 3,
    magic = 4,
    automatic = 5,
    chest = 8,
    chest_opens = 9
};
}

/// A motion's number in the party's or the enemies' table, or `absent`.
int BtlPlyAniNameIdxGet(std::string_view name, int absent);
int BtlEmyAniNameIdxGet(std::string_view name, int absent);

// At once. `slot` is the place of the model; `battler` and `enemy` are numbers of the battle.

void BtlObjAnimationSet(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationSet(GameLib& app, BattlerNo battler, int motion);
void BtlEmyAnimationSet(GameLib& app, int enemy, int motion);

/// Ends a state, or takes back a motion that hasn't begun.
void BtlObjAnimationStop(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationStop(GameLib& app, BattlerNo battler, int motion);
/// Ends all states of the party's table but one.
void BtlObjAnimationStopAll(GameLib& app, int slot, int kept = -1);

// After so many frames, at any battle speed. 36 have room; more are left out.

void BtlObjAnimationReq(GameLib& app, int slot, std::string_view name, int wait);
void BtlPlyAnimationReq(GameLib& app, BattlerNo battler, int motion, int wait);
void BtlEmyAnimationReq(GameLib& app, int enemy, int motion, int wait);
void BtlObjAnimationReqReset(GameLib& app, int slot);
/// `motion` is a number of the party's table, also for enemies.
void BtlObjAnimationStopReq(GameLib& app, int motion, int slot, int wait);

void reset_animations(GameLib& app);

/// Once a frame: begins and ends what is due.
void run_animations(GameLib& app);

/// Follows the player's switch of the automatic battle; true when it has changed.
bool BtlAutoChangeChk(GameLib& app);
/// Has everybody move at the battle's speed; whoever is turned to rock stands still.
void BtlChrAutoMotionSpdReset(GameLib& app);

/// Puts a model into its first state at the battle's speed, at a random moment: nobody breathes in
/// step.
void restart_animation(GameLib& app, int slot);

}  // namespace seirinki
