#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Tweens of models: colour, position, rotation and size. A tween starts after `wait`
// frames and then takes `duration` frames, or fewer in a fast battle. If the list for its kind is
// full, a new tween is dropped.

// The target of a tween is a battler. Moves can also have the battle's camera as their target.
inline constexpr int kCameraTarget = 25;

/// How the speed of a move changes over time.
enum class Ease : int { quick_start = 0, out = 1, in = 2 };

/// Fades a battler to an opacity in percent.
void BtlObjAlphaChangeReq(GameLib& app, int target, int opacity, int duration, int wait);
/// Removes the model of a called companion.
void BtlObjDestroyReq(GameLib& app, int target, int duration, int wait);
/// Moves a battler or the camera. The camera also changes its field of view, in degrees.
void BtlObjPositionChgReq(GameLib& app, int target, const Vec3& to, int duration, int wait = 0,
                          Ease ease = Ease::quick_start, float field_of_view = 0);
/// Delays the last pending move of a target, so that it starts after `wait` frames at the earliest.
/// Returns false if no move is pending.
bool delay_last_move(GameLib& app, int target, int wait);
/// Rotates a battler to these angles, in degrees. Not called yet.
void BtlObjRotationChgReq(GameLib& app, int target, const Vec3& angles, int duration, int wait);
/// Not called yet.
void BtlObjRotationChgReq(GameLib& app, int target, const Quat& to, int duration, int wait);
void BtlObjScaleChgReq(GameLib& app, int target, const Vec3& scale, int duration, int wait);

/// Cancel all tweens, or only moves and rotations.
void cancel_model_tweens(GameLib& app);
void BtlTransformChangeReqInit(GameLib& app);
/// Makes all battlers fully visible again, except for fallen enemies and companions.
void BtlChrAlphaReset(GameLib& app);

/// Advances all tweens. Call once per battle frame. `chr_move_flg` shows whether any battler is
/// still moving.
void update_model_tweens(GameLib& app);

/// Draws the objects of `ShortTimeDrawObjectReq`. Call once per drawn frame.
void draw_short_time_objects(GameLib& app);

// Not called yet: all functions below.

/// Tints a battler. The colour components range from 0 to 255.
void BtlObjColorChangeReq(GameLib& app, int target, int red, int green, int blue, int duration,
                          int wait);
/// Keeps drawing an object for `frames` frames. There is room for four objects.
void ShortTimeDrawObjectReq(GameLib& app, ObjectRef object, int frames);

}  // namespace seirinki
