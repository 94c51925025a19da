#pragma once

#include <string_view>

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// A layer can show 3D models instead of 2D pictures. To draw models, call `req_flush`,
// `g3d_req_init` and `draw3d_camera`, then `g3d_req` for each model, then `req_flush` again. A
// model stays on its layer in later passes, even if it isn't requested again. It is then visible
// whenever a pass uses this layer, until `g3d_del_req` hides it.

/// Prepares the current layer for 3D models, with a perspective or an orthographic camera.
void g3d_req_init(GameLib& app, bool orthographic);

/// Places the layer's camera; `fov` is its vertical field of view in degrees. The camera shakes
/// while `cam_shake_flg` is set.
void draw3d_camera(GameLib& app, Vec3 cam, const Quat& rot, float fov);

/// Shows a model, or any object including its children, on the current layer.
void g3d_req(GameLib& app, int slot);
void g3d_req(GameLib& app, rt::Object* obj);

/// Whether the graphics chip with this name renders hard-edged shadows well.
bool hard_shadow_chk(std::string_view chip);

/// Hide one model, or all models, until `g3d_req` is called for them again.
void g3d_del_req(GameLib& app, int slot);
void hide_models(GameLib& app);

}  // namespace seirinki
