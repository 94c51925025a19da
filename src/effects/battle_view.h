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

/// Moves on by a frame; once for each drawn one.
BattleView battle_view(GameLib& app);

/// Leans towards a place for this frame, `closer` times as near. It glides there, and back as soon
/// as nobody asks any more. Nothing comes into view that isn't seen without it.
void lean(GameLib& app, const Vec3& towards, float closer);
/// Lays the picture on its side for this frame, by some degrees to the left or, below 0, to the
/// right: no farther than it leans closer.
void tilt(GameLib& app, float degrees);
/// How much larger everybody is seen now, 1 as a rule.
float closeness(const GameLib& app);
/// A battle begins: out of the light, close to the enemies, and from there back to see everybody.
void open_view(GameLib& app, const Vec3& enemies);
/// How white the picture still is, from 0 to 1.
float opening_light(const GameLib& app);
/// Shows the negative of the picture for some frames.
void flash_negative(GameLib& app, int frames);
/// How much of a skill's darkness falls on the stage, from 0 to 1: all of it only for great ones.
void set_darkness(GameLib& app, float share);
float darkness(const GameLib& app);
/// The picture jumps back a little, as it does when a blow lands.
void HitCameraReq(GameLib& app);

/// Everything is as the camera itself sees it.
void end_battle_view(GameLib& app);

}  // namespace seirinki
