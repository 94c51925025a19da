#pragma once

#include <string_view>

#include "battle/motions.h"
#include "common/number_types.h"

namespace seirinki {
struct GameLib;

/// Return the number of a motion in the party's or the enemies' table, or `absent` if it isn't
/// there.
int BtlPlyAniNameIdxGet(std::string_view name, int absent);  ///< not called yet
int BtlEmyAniNameIdxGet(std::string_view name, int absent);  ///< not called yet

// The functions below start or end a motion immediately. `slot` is the place of a model, `battler`
// the number of a battler, and `enemy_index` an index among the enemies.

void BtlObjAnimationSet(GameLib& app, int slot, std::string_view name);
/// Like `BtlObjAnimationSet`, but also plays motions that aren't in the tables and exist only in
/// some models.
void play_motion(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationSet(GameLib& app, BattlerIndex battler, int motion);
void BtlEmyAnimationSet(GameLib& app, int enemy_index, int motion);

/// Ends a lasting motion (a state), or cancels a motion that hasn't started yet.
void BtlObjAnimationStop(GameLib& app, int slot, std::string_view name);
void BtlPlyAnimationStop(GameLib& app, BattlerIndex battler, int motion);
/// Ends all lasting motions of the party's table, except number `except`.
void BtlObjAnimationStopAll(GameLib& app, int slot, int except = -1);

// The functions below start a motion after `wait` frames, regardless of the battle speed. There is
// room for 36 requests. Any further ones are dropped.

/// Not called yet by the game, only by the next two functions.
void BtlObjAnimationReq(GameLib& app, int slot, std::string_view name, int wait);
/// Not called yet by the game, only by a test.
void BtlPlyAnimationReq(GameLib& app, BattlerIndex battler, int motion, int wait);
void BtlEmyAnimationReq(GameLib& app, int enemy_index, int motion, int wait);  ///< not called yet
void BtlObjAnimationReqReset(GameLib& app, int slot);                          ///< not called yet

void reset_animations(GameLib& app);

/// Starts and ends the motions that are due. Call once per frame.
void update_battle_animations(GameLib& app);

/// Puts all battlers into the pose of automatic battle, or ends that pose.
void set_auto_pose(GameLib& app, bool on);
/// Sets the motions of all battlers to the battle speed. Battlers turned to rock don't move.
void BtlChrAutoMotionSpdReset(GameLib& app);

/// Restarts a model with its first motion, at the battle speed. The motion starts at a random
/// point, so that battlers don't all breathe in sync.
void restart_animation(GameLib& app, int slot);

// Not called yet: the function below.

/// Ends a motion after `wait` frames. `motion` is a number from the party's table, even for
/// enemies.
void BtlObjAnimationStopReq(GameLib& app, int motion, int slot, int wait);

}  // namespace seirinki
