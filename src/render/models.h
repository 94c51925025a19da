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

// 3D models stand in 69 numbered places: the party by character number from 0, the others from the
// numbers in `model_place` on. A model's file is loaded once for all places that show it. Calls for
// an empty place do nothing.

/// Puts a new copy of a model ("chr/cha000") into a place and removes the one that stood there.
/// `isCobj3dLoad` then tells whether there was such a model.
void model_data_read(GameLib& app, int slot, std::string_view name);

/// Free a place: `deleteSceneObjectRec` when the next drawing pass begins, `ObjKeepDataDestroy` at
/// once.
void deleteSceneObjectRec(GameLib& app, int slot);
void ObjKeepDataDestroy(GameLib& app, int slot);

/// Frees the places and texture slots that were marked for it. Called at the start of each drawing
/// pass.
void release_marked_objects(GameLib& app);

/// The model's object and its animator; null for an empty place.
rt::Object* model_object(const GameLib& app, int slot);
rt::Animator* model_animator(const GameLib& app, int slot);
/// Returns a part of the model by its exact name ("shadow", "body"), or null.
rt::Object* ObjBoneTransGet(const GameLib& app, int slot, std::string_view name);

/// Gives the whole model its own copy of a material, such as "chr/Materials/cha_000".
void set_model_material(GameLib& app, int slot, std::string_view name);
/// Gives an enemy's model its material and a picture such as "mon/texture/mon04p1". The picture is
/// loaded into texture slot `tex_idx` unless some slot has it already.
void makeTexture_png_sub(GameLib& app, int slot, int tex_idx, std::string_view tex_name);

// Set a model's position, rotation and size. Angles are degrees; `M_postRotate2` turns the model
// further from where it is.
void M_postTranslate2(GameLib& app, int slot, float x, float y, float z);
void M_postRotate(GameLib& app, int slot, float x, float y, float z);
void M_postRotate2(GameLib& app, int slot, float x, float y, float z);
void M_postScale(GameLib& app, int slot, float x, float y, float z);

/// Multiplies the model's colours and opacity by `col`.
void g3d_col_set(GameLib& app, int slot, const Colour& col);

}  // namespace seirinki
