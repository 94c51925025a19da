#pragma once

#include <string_view>

#include "state/types.h"

namespace rt {
class Object;
}

namespace seirinki {
struct GameLib;

// A layer can show models in place of 2D pictures: flush what was drawn before, call `g3d_req_init`
// and `draw3d_camera`, ask for the models, flush again. A model that nobody asks for in a pass
// stays on its layer, which is hidden unless it is used.

/// Makes the current layer a stage for models, seen in perspective or `orthographic`.
void g3d_req_init(GameLib& app, bool orthographic);

/// Places the camera; `fov` is the angle from bottom to top. While `cam_shake_flg` is set it
/// trembles.
void draw3d_camera(GameLib& app, Vec3 cam, const Quat& rot, float fov);

/// Shows a model, or any object with all its parts, on the current layer.
void g3d_req(GameLib& app, int slot);
void g3d_req(GameLib& app, rt::Object* obj);

/// Whether a graphics chip of this name draws shadows with hard edges well.
bool hard_shadow_chk(std::string_view chip);

/// Hides a model, or all, until it is asked for again.
void g3d_del_req(GameLib& app, int slot);
void hide_models(GameLib& app);

}  // namespace seirinki
