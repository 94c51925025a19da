#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The battle's camera with all that effects do to it.
struct BattleView {
    Vec3 place;
    Quat turn;
    float lens;  ///< degrees from bottom to top
};

/// Moves the camera on by a frame and returns it. Call it once for each frame that is drawn.
BattleView battle_view(GameLib& app);

/// Brings the camera `closer` times as near to a place. Call it in every frame: the camera glides
/// there, and back when the calls stop. It never shows anything outside of the usual picture.
void lean(GameLib& app, const Vec3& towards, float closer);
/// Tilts the picture by some degrees to the left or, below 0, to the right. Call it in every frame.
/// Only a camera that `lean` has brought closer can tilt, and the closer it is, the further.
void tilt(GameLib& app, float degrees);
/// How much larger the fighters appear because the camera is closer; usually 1.
float closeness(const GameLib& app);
/// Starts the opening of a battle: out of white light, the camera shows the enemies from close by
/// and then moves back until everybody is in view.
void open_view(GameLib& app, const Vec3& enemies);
/// How white the picture still is during the opening, from 0 to 1.
float opening_light(const GameLib& app);
/// Shows the negative of the picture for some frames.
void flash_negative(GameLib& app, int frames);
/// Sets how much the current skill darkens the stage, from 0 to 1, which is only for great skills.
void set_darkness(GameLib& app, float share);
float darkness(const GameLib& app);
/// Jolts the picture as when a blow lands.
void HitCameraReq(GameLib& app);

/// Ends all of this: the picture is as the camera itself sees it.
void end_battle_view(GameLib& app);

}  // namespace seirinki
