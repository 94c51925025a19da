#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;

/// The battle's camera, including all changes made by effects.
struct BattleCamera {
    Vec3 position;
    Quat rotation;
    float field_of_view;  ///< vertical field of view in degrees
};

/// Advances the camera by one frame and returns it. Call once per drawn frame.
BattleCamera update_battle_camera(GameLib& app);

/// Zooms the camera in on a position by the factor `zoom`. Call in every frame: the camera moves
/// there gradually, and returns when the calls stop. It never shows anything outside its normal
/// view.
void zoom_camera(GameLib& app, const Vec3& target, float zoom);
/// Tilts the view to the left or, for negative values, to the right. Call in every frame. Only
/// works while `zoom_camera` has zoomed the camera in; the closer the camera is, the further it can
/// tilt.
void tilt_camera(GameLib& app, float degrees);
/// Returns how much larger the fighters appear because the camera has zoomed in; 1 = normal size.
float camera_zoom(const GameLib& app);
/// Starts the opening shot of a battle. It fades in from white with a close-up of the enemies, then
/// the camera moves back until all fighters are in view.
void start_opening_shot(GameLib& app, const Vec3& enemies_centre);
/// Returns how white the screen is during the opening shot, from 0 to 1.
float opening_whiteness(const GameLib& app);
/// Inverts the colours of the screen in this frame and the next `frames` frames.
void invert_colours(GameLib& app, int frames);
/// Sets how much the current skill darkens the stage, from 0 to 1. 1 is only for the most powerful
/// skills.
void set_stage_darkness(GameLib& app, float amount);
float stage_darkness(const GameLib& app);
/// Jolts the camera, as when an attack hits.
void HitCameraReq(GameLib& app);

/// Ends everything that the functions above have started, and restores the normal camera.
void reset_battle_camera(GameLib& app);

}  // namespace seirinki
