#pragma once

#include <string_view>

#include "battle/motions.h"
#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// A motion's number in the party's or the enemies' table, or `absent`.
int BtlPlyAniNameIdxGet(std::string_view name, int absent);  ///< nobody calls it yet
int BtlEmyAniNameIdxGet(std::string_view name, int absent);  ///< nobody calls it yet

// At once. `slot` is the place of the model; `battler` and `enemy` are numbers of the battle.

void BtlObjAnimationSet(GameLib& app, int slot, std::string_view name);
/// Also plays motions that the tables don't know: those that only models have.
void play_motion(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationSet(GameLib& app, BattlerNo battler, int motion);
void BtlEmyAnimationSet(GameLib& app, int enemy, int motion);

/// Ends a state, or takes back a motion that hasn't begun.
void BtlObjAnimationStop(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationStop(GameLib& app, BattlerNo battler, int motion);
/// Ends all states of the party's table but one.
void BtlObjAnimationStopAll(GameLib& app, int slot, int kept = -1);

// After so many frames, at any battle speed. 36 have room; more are left out.

/// Nobody calls it yet.
void BtlObjAnimationReq(GameLib& app, int slot, std::string_view name, int wait);
/// Nobody calls it yet.
void BtlPlyAnimationReq(GameLib& app, BattlerNo battler, int motion, int wait);
void BtlEmyAnimationReq(GameLib& app, int enemy, int motion, int wait);  ///< nobody calls it yet
void BtlObjAnimationReqReset(GameLib& app, int slot);                    ///< nobody calls it yet

void reset_animations(GameLib& app);

/// Once a frame: begins and ends what is due.
void run_animations(GameLib& app);

/// Everybody stands as in a battle that fights itself, or no longer.
void pose_for_auto(GameLib& app, bool on);
/// Has everybody move at the battle's speed; whoever is turned to rock stands still.
void BtlChrAutoMotionSpdReset(GameLib& app);

/// Puts a model into its first state at the battle's speed, at a random moment: nobody breathes in
/// step.
void restart_animation(GameLib& app, int slot);

// Nobody calls these yet; each says what it is for.

/// `motion` is a number of the party's table, also for enemies.
void BtlObjAnimationStopReq(GameLib& app, int motion, int slot, int wait);

}  // namespace seirinki
