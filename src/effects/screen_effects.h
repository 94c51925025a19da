#pragma once

namespace seirinki {
struct GameLib;

// Events twist and tint the field's picture. The effects sit on the camera of layer 1
// (effects/picture_effects.h); here they are moved to where an event wants them.

/// Puts the effects on layer 1's camera, switched off. Once, after `g2d_init`.
void screen_effects_init(GameLib& app);

enum class ScreenEffect { twirl, vortex, vignette, heat, trail, sepia, invert };

namespace ImageEffect {

/// Moves an effect to `target` within `frames` drawn field frames; `mode` 0 leaves it off if it is.
/// Targets are degrees, or percent for vignette, heat and trail; sepia and inversion only go on or,
/// with `mode` 0, off.
void Request(GameLib& app, ScreenEffect effect, int mode, int target, int frames);

/// Moves all on by a frame.
void Draw(GameLib& app);

/// A scene is about to put somebody at another place, in dots. In sight they don't leap there, but
/// fade over, as if some time had passed.
void FadeOver(GameLib& app, int num, int x, int y);

/// Back to the plain picture, gently; sepia stays, as other tints do.
void End(GameLib& app);

/// Stops moving them; they stay as they are.
void ResetImageEfeList(GameLib& app);

}  // namespace ImageEffect

/// Switches every effect of layer 1's camera off, fogs and fades included.
void ResetVortex(GameLib& app);

}  // namespace seirinki
