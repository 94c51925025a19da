#pragma once

#include <string_view>

#include "battle/motions.h"
#include "common/numbers.h"

namespace seirinki {
struct GameLib;

/// The number of a motion in the party's or the enemies' table; `absent` if it isn't there.
int BtlPlyAniNameIdxGet(std::string_view name, int absent);  ///< nobody calls it yet
int BtlEmyAniNameIdxGet(std::string_view name, int absent);  ///< nobody calls it yet

// These start or end a motion at once. `slot` is the place of a model, `battler` the number of a
// battler, `enemy` a number among the enemies.

void BtlObjAnimationSet(GameLib& app, int slot, std::string_view name);
/// Also plays motions that aren't in the tables but only in some models.
void play_motion(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationSet(GameLib& app, BattlerNo battler, int motion);
void BtlEmyAnimationSet(GameLib& app, int enemy, int motion);

/// Ends a motion that lasts (a state), or cancels one that hasn't begun.
void BtlObjAnimationStop(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationStop(GameLib& app, BattlerNo battler, int motion);
/// Ends all lasting motions of the party's table, except number `kept`.
void BtlObjAnimationStopAll(GameLib& app, int slot, int kept = -1);

// These start a motion after `wait` frames, at any battle speed. There is room for 36 requests;
// further ones are dropped.

/// Nobody calls it yet.
void BtlObjAnimationReq(GameLib& app, int slot, std::string_view name, int wait);
/// Nobody calls it yet.
void BtlPlyAnimationReq(GameLib& app, BattlerNo battler, int motion, int wait);
void BtlEmyAnimationReq(GameLib& app, int enemy, int motion, int wait);  ///< nobody calls it yet
void BtlObjAnimationReqReset(GameLib& app, int slot);                    ///< nobody calls it yet

void reset_animations(GameLib& app);

/// Once a frame: starts and ends the motions that are due.
void run_animations(GameLib& app);

/// Gives all battlers the pose of automatic battle, or takes it away again.
void pose_for_auto(GameLib& app, bool on);
/// Sets the motions of all battlers to the battle's speed. Battlers turned to rock stand still.
void BtlChrAutoMotionSpdReset(GameLib& app);

/// Restarts a model with its first motion, at the battle's speed. It begins at a random moment, so
/// that battlers don't all breathe in step.
void restart_animation(GameLib& app, int slot);

// Nobody calls these yet; each says what it is for.

/// Ends a motion after `wait` frames. `motion` is a number of the party's table, also for enemies.
void BtlObjAnimationStopReq(GameLib& app, int motion, int slot, int wait);

}  // namespace seirinki
