#pragma once

#include <string_view>

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// A layer can show 3D models in place of 2D pictures: flush what was drawn before, call
// `g3d_req_init` and `draw3d_camera`, request the models with `g3d_req`, flush again. A model that
// isn't requested in a pass stays on its layer, which is hidden unless the pass uses it.

/// Prepares the current layer for models, seen in perspective or `orthographic`.
void g3d_req_init(GameLib& app, bool orthographic);

/// Places the layer's camera; `fov` is its angle of view from bottom to top, in degrees. The camera
/// shakes while `cam_shake_flg` is set.
void draw3d_camera(GameLib& app, Vec3 cam, const Quat& rot, float fov);

/// Shows a model, or any object with all its parts, on the current layer.
void g3d_req(GameLib& app, int slot);
void g3d_req(GameLib& app, rt::Object* obj);

/// Whether a graphics chip of this name draws shadows with hard edges well.
bool hard_shadow_chk(std::string_view chip);

/// Hide one model, or all, until `g3d_req` is called for them again.
void g3d_del_req(GameLib& app, int slot);
void hide_models(GameLib& app);

}  // namespace seirinki
