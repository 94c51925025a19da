#pragma once

namespace seirinki {
struct GameLib;

// Effects with which events twist and tint the picture of the field. They sit on the camera of
// layer 1 (effects/picture_effects.h); the functions here change them gradually to what an event
// wants.

/// Puts the effects on layer 1's camera, switched off. Call it once, after `g2d_init`.
void screen_effects_init(GameLib& app);

enum class ScreenEffect { twirl, vortex, vignette, heat, trail, sepia, invert };

namespace ImageEffect {

/// Changes an effect to the strength `target` within `frames` drawn field frames. With `mode` 0 an
/// effect that is off stays off. Targets are degrees, or percent for vignette, heat and trail;
/// sepia and inversion can only be switched on or, with `mode` 0, off.
void Request(GameLib& app, ScreenEffect effect, int mode, int target, int frames);

/// Moves all effects on by a frame, and fades people in and out who appear or vanish in a scene.
void Draw(GameLib& app);

/// Call it before a scene puts a character at another place, in dots. If that is in view, the
/// picture fades over, as if some time had passed, and the character doesn't jump.
void FadeOver(GameLib& app, int num, int x, int y);

/// Returns gradually to the plain picture; sepia stays, as other tints do.
void End(GameLib& app);

/// Stops all gradual changes; the effects stay as they are.
void ResetImageEfeList(GameLib& app);

}  // namespace ImageEffect

/// Switches every effect of layer 1's camera off, fogs and fades included.
void ResetVortex(GameLib& app);

}  // namespace seirinki
