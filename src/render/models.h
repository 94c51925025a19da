#pragma once

#include <memory>
#include <string_view>

#include "state/model_places.h"
#include "state/types.h"

namespace rt {
class Animator;
class Object;
}  // namespace rt

namespace seirinki {
struct GameLib;

// Models stand in 69 numbered places, the party by character number from 0, others from
// `model_place` on. A model's file is loaded once for all who show it. An empty place ignores
// whatever is done to it.

/// Puts a new copy of a model ("chr/cha000") into a place; what stood there is gone. `isCobj3dLoad`
/// tells whether there was such a model.
void model_data_read(GameLib& app, int slot, std::string_view name);

/// Frees a place when the next pass begins, or at once.
void deleteSceneObjectRec(GameLib& app, int slot);
void ObjKeepDataDestroy(GameLib& app, int slot);

/// Frees the places and texture slots that were marked. Once, as a pass begins.
void release_marked_objects(GameLib& app);

/// None for an empty place.
rt::Object* model_object(const GameLib& app, int slot);
rt::Animator* model_animator(const GameLib& app, int slot);
/// A part of the model by its exact name ("shadow", "body"); or none.
rt::Object* ObjBoneTransGet(const GameLib& app, int slot, std::string_view name);

/// Draws the whole model with a material of its own, made from "chr/Materials/cha_000".
void set_model_material(GameLib& app, int slot, std::string_view name);
/// Draws an enemy with its own material and the picture "mon/texture/mon04p1", which goes into
/// texture slot `tex_idx` unless some slot has it already.
void makeTexture_png_sub(GameLib& app, int slot, int tex_idx, std::string_view tex_name);

// Where it stands. Angles are degrees; the second form turns it further.
void M_postTranslate2(GameLib& app, int slot, float x, float y, float z);
void M_postRotate(GameLib& app, int slot, float x, float y, float z);
void M_postRotate2(GameLib& app, int slot, float x, float y, float z);
void M_postScale(GameLib& app, int slot, float x, float y, float z);

/// Multiplies the model's colours and opacity.
void g3d_col_set(GameLib& app, int slot, const Colour& col);

}  // namespace seirinki
