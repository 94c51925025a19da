#pragma once

#include <memory>
#include <string_view>

#include "state/model_slots.h"
#include "state/types.h"

namespace rt {
class Animator;
class Object;
}  // namespace rt

namespace seirinki {
struct GameLib;

// 3D models are stored in 69 numbered slots. Party members use their character number, starting at
// 0; `model_slot` lists the first slots of other models. A model's file is loaded only once, even
// if several slots use it. Calls for an empty slot do nothing.

/// Loads a new copy of a model, such as "chr/cha000", into a slot and removes the slot's previous
/// model. Afterwards `isCobj3dLoad` is true if the model exists.
void model_data_read(GameLib& app, int slot, std::string_view name);

/// Free a slot: `deleteSceneObjectRec` at the start of the next drawing pass, `ObjKeepDataDestroy`
/// immediately.
void deleteSceneObjectRec(GameLib& app, int slot);
void ObjKeepDataDestroy(GameLib& app, int slot);

/// Frees the model and texture slots that were marked for deletion. Call at the start of each
/// drawing pass.
void release_marked_objects(GameLib& app);

/// Return the model's object and its animator, or null for an empty slot.
rt::Object* model_object(const GameLib& app, int slot);
rt::Animator* model_animator(const GameLib& app, int slot);
/// Returns the part of the model with exactly this name, such as "shadow" or "body", or null.
rt::Object* ObjBoneTransGet(const GameLib& app, int slot, std::string_view name);

/// Gives the whole model its own copy of a material, such as "chr/Materials/cha_000".
void set_model_material(GameLib& app, int slot, std::string_view name);
/// Gives an enemy's model its material and a picture such as "mon/texture/mon04p1". The picture is
/// loaded into texture slot `tex_idx`, unless another slot already contains it.
void makeTexture_png_sub(GameLib& app, int slot, int tex_idx, std::string_view tex_name);

// Set a model's position, rotation and size. Angles are in degrees. `M_postRotate2` rotates the
// model relative to its current rotation.
void M_postTranslate2(GameLib& app, int slot, float x, float y, float z);
void M_postRotate(GameLib& app, int slot, float x, float y, float z);
void M_postRotate2(GameLib& app, int slot, float x, float y, float z);
void M_postScale(GameLib& app, int slot, float x, float y, float z);

/// Multiplies the model's colours and opacity by `col`.
void g3d_col_set(GameLib& app, int slot, const Colour& col);

}  // namespace seirinki
