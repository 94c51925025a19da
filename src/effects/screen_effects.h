#pragma once

namespace seirinki {
struct GameLib;

// Effects that events use to distort and tint the field. They are components of the camera of layer
// 1 (see effects/picture_effects.h). These functions change them gradually to the values that an
// event requests.

/// Adds the effects to the camera of layer 1, switched off. Call once, after `g2d_init`.
void screen_effects_init(GameLib& app);

enum class ScreenEffect { twirl, vortex, vignette, heat, trail, sepia, invert };

namespace ImageEffect {

/// Gradually changes the strength of an effect to `target`, within `frames` drawn field frames.
/// Also switches the effect on unless `mode` is 0. `target` is in degrees, or in percent for
/// vignette, heat and trail. Sepia and inversion have no strength: they are switched off if `mode`
/// is 0, otherwise on.
void Request(GameLib& app, ScreenEffect effect, int mode, int target, int frames);

/// Advances all effects by one frame, and fades characters in and out when they appear or disappear
/// in a scene.
void Draw(GameLib& app);

/// Call before a scene moves a character to another position (`x`, `y`), in pixels. If the old or
/// the new position is in view, the image cross-fades, as if some time had passed, so that the
/// character doesn't visibly jump.
void FadeOver(GameLib& app, int num, int x, int y);

/// Gradually removes all effects except sepia, which stays until it is switched off.
void End(GameLib& app);

/// Stops all gradual changes; the effects stay as they are.
void ResetImageEfeList(GameLib& app);

}  // namespace ImageEffect

/// Switches off all effects of the camera that shows the map or the battle (layer 1), including
/// fogs and fades, but not the bloom.
void ResetVortex(GameLib& app);

}  // namespace seirinki
