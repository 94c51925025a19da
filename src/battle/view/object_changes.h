#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Changes of models over time: of colour, place, rotation and size. A change begins after `wait`
// frames and then takes `time` frames, fewer in a fast battle. When the list for its kind is full,
// a further change is dropped.

// The target of a change is a battler. For moves it can also be the battle's camera.
inline constexpr int kCameraTarget = 25;

/// How the speed of a move changes on its way.
enum class Ease : int { soft = 0, out = 1, in = 2 };

/// Fades a battler to an opacity in percent.
void BtlObjAlphaChangeReq(GameLib& app, int target, int opacity, int time, int wait);
/// Takes away the model of a called companion.
void BtlObjDestroyReq(GameLib& app, int target, int time, int wait);
/// Moves a battler or the camera. The camera also changes its field of view, in degrees.
void BtlObjPositionChgReq(GameLib& app, int target, const Vec3& to, int time, int wait = 0,
                          Ease ease = Ease::soft, float field_of_view = 0);
/// Delays the last move of a target that hasn't begun yet, so that it begins after `wait` frames at
/// the earliest; false when there is no such move.
bool put_off_last_move(GameLib& app, int target, int wait);
/// Turns a battler to these angles, in degrees.
/// Nobody calls it yet.
void BtlObjRotationChgReq(GameLib& app, int target, const Vec3& angles, int time, int wait);
/// Nobody calls it yet.
void BtlObjRotationChgReq(GameLib& app, int target, const Quat& to, int time, int wait);
void BtlObjScaleChgReq(GameLib& app, int target, const Vec3& scale, int time, int wait);

/// Cancels all changes, or only moves and rotations.
void reset_object_changes(GameLib& app);
void BtlTransformChangeReqInit(GameLib& app);
/// Makes all battlers who haven't fallen fully visible again.
void BtlChrAlphaReset(GameLib& app);

/// Advances all changes. Once a battle frame; `chr_move_flg` tells whether any battler still moves.
void run_object_changes(GameLib& app);

/// Draws the objects of `ShortTimeDrawObjectReq`. Once a drawn frame.
void draw_short_time_objects(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Tints a battler. The parts of the colour go from 0 to 255.
void BtlObjColorChangeReq(GameLib& app, int target, int red, int green, int blue, int time,
                          int wait);
/// Keeps drawing an object for so many frames. There is room for four.
void ShortTimeDrawObjectReq(GameLib& app, ObjectRef object, int frames);

}  // namespace seirinki
