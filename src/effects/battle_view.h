#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The battle's camera, including all changes made by effects.
struct BattleView {
    Vec3 place;
    Quat turn;
    float lens;  ///< vertical field of view in degrees
};

/// Advances the camera by one frame and returns it. Call once per drawn frame.
BattleView battle_view(GameLib& app);

/// Zooms the camera in on a position by the factor `closer`. Call in every frame: the camera moves
/// there gradually, and returns when the calls stop. It never shows anything outside its normal
/// view.
void lean(GameLib& app, const Vec3& towards, float closer);
/// Tilts the view to the left or, for negative values, to the right. Call in every frame. Only
/// works while `lean` has zoomed the camera in; the closer the camera is, the further it can tilt.
void tilt(GameLib& app, float degrees);
/// Returns how much larger the fighters appear because the camera has zoomed in; 1 = normal size.
float closeness(const GameLib& app);
/// Starts the opening shot of a battle. It fades in from white with a close-up of the enemies, then
/// the camera moves back until all fighters are in view.
void open_view(GameLib& app, const Vec3& enemies);
/// Returns how white the screen is during the opening shot, from 0 to 1.
float opening_light(const GameLib& app);
/// Inverts the colours of the screen for `frames` frames.
void flash_negative(GameLib& app, int frames);
/// Sets how much the current skill darkens the stage, from 0 to 1. 1 is only for the most powerful
/// skills.
void set_darkness(GameLib& app, float share);
float darkness(const GameLib& app);
/// Jolts the camera, as when an attack hits.
void HitCameraReq(GameLib& app);

/// Ends everything that the functions above have started, and restores the normal camera.
void end_battle_view(GameLib& app);

}  // namespace seirinki
