#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

// Models change colour, place, turn and size over time: each change waits for some frames and then
// takes some more, fewer in a fast battle. A full list leaves further changes out.

// A target is a battler; moves also take the battle's camera.
inline constexpr int kCameraTarget = 25;

/// How a move runs.
enum class Ease : int { soft = 0, out = 1, in = 2 };

/// Opacity in percent.
void BtlObjAlphaChangeReq(GameLib& app, int target, int opacity, int time, int wait);
/// Takes away the model of a called companion.
void BtlObjDestroyReq(GameLib& app, int target, int time, int wait);
/// The camera also changes its field of view, in degrees.
void BtlObjPositionChgReq(GameLib& app, int target, const Vec3& to, int time, int wait = 0,
                          Ease ease = Ease::soft, float field_of_view = 0);
/// Lets the last move of somebody that still waits begin no sooner than after `wait` frames; false
/// when none waits.
bool put_off_last_move(GameLib& app, int target, int wait);
/// Angles in degrees.
/// Nobody calls it yet.
void BtlObjRotationChgReq(GameLib& app, int target, const Vec3& angles, int time, int wait);
/// Nobody calls it yet.
void BtlObjRotationChgReq(GameLib& app, int target, const Quat& to, int time, int wait);
void BtlObjScaleChgReq(GameLib& app, int target, const Vec3& scale, int time, int wait);

/// Forgets all changes, or moves and turns alone.
void reset_object_changes(GameLib& app);
void BtlTransformChangeReqInit(GameLib& app);
/// Lets everybody who stands be seen again.
void BtlChrAlphaReset(GameLib& app);

/// Goes on with all changes. Once a battle frame; `chr_move_flg` tells whether somebody moves.
void run_object_changes(GameLib& app);

/// Shows them. Once a drawn frame.
void draw_short_time_objects(GameLib& app);

// Nobody calls these yet; each says what it is for.

/// Colour parts from 0 to 255.
void BtlObjColorChangeReq(GameLib& app, int target, int red, int green, int blue, int time,
                          int wait);
/// Keeps an object in the picture for so many frames. Four have room.
void ShortTimeDrawObjectReq(GameLib& app, ObjectRef object, int frames);

}  // namespace seirinki
