#pragma once

namespace rt {
class Object;
class Resources;
class Scene;
}  // namespace rt

namespace seirinki {
struct GameLib;

/// Sets up 2D drawing; called once. Creates eleven layers, each with a camera "camera N" and a mesh
/// "mesh N" on scene layer N. Cameras that the scene already has are reused, with their components.
void g2d_init(GameLib& app, rt::Scene& scene, rt::Resources& resources, int w, int h);

/// Has every layer's camera fitted to the screen again when the layer is next selected.
void cameraReset(GameLib& app);
/// Fits the cameras of all visible layers to the window at once. Call it after the window, and with
/// it the virtual screen, has changed its size.
void fit_layers(GameLib& app);

/// Switch the cameras of the layers off and on again. The camera of layer 1 always stays on.
void g2d_camera_disable(GameLib& app);  ///< nobody calls it yet
void g2d_camera_enable(GameLib& app);   ///< nobody calls it yet

/// Returns the camera object of a layer from 1 to 11; null before `g2d_init`. "camera 1" carries
/// the screen effects: `layer_camera(app, 1)->get<Twirl>()`.
rt::Object* layer_camera(GameLib& app, int layer);

}  // namespace seirinki
