#pragma once

#include "state/types.h"

namespace seirinki {
struct GameLib;
struct CharacterSprite;
struct MoveStep;

// Props: what characters wear, carry and throw during a scene, and threads that two characters hold
// between them. Props disappear when the scene ends, except for costumes that stay on until the
// party leaves the map.

/// Applies the props of a scripted step. Returns the number of frames until a thrown object has
/// landed, or 0 if nothing is thrown.
int apply_props(GameLib& app, int num, const MoveStep& step);
void clear_props(GameLib& app);
/// Removes the props of one character. Call when another character takes over its number.
void clear_props(GameLib& app, int num);

/// Returns the image that a character shows: its own, or that of its pose.
int displayed_image(const GameLib& app, int num);
bool is_kneeling(const GameLib& app, int num);

/// Draw the costume and the carried object of a figure with this facing: first the parts behind the
/// figure, then those in front of it.
void draw_props_behind(GameLib& app, int num, const CharacterSprite& sprite, int facing);
void draw_props_in_front(GameLib& app, int num, const CharacterSprite& sprite, int facing);
/// Draws thrown objects, and threads between the hands of two characters. Call once per frame,
/// above all characters.
void draw_flying_props(GameLib& app);

}  // namespace seirinki
