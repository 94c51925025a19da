#pragma once

namespace rt {
class Object;
class Resources;
class Scene;
}  // namespace rt

namespace seirinki {
struct GameLib;

/// Sets up drawing, once: eleven layers, each a camera "camera N" and a mesh "mesh N" on scene
/// layer N. Cameras that the scene already has are taken over with their components.
void g2d_init(GameLib& app, rt::Scene& scene, rt::Resources& resources, int w, int h);

/// Fits every layer's camera anew when it is next chosen.
void cameraReset(GameLib& app);
/// Fits the layers that are shown to the window at once. Call it when the window has changed and
/// the virtual screen with it.
void fit_layers(GameLib& app);

/// Stop and resume the cameras of the layers. Layer 1 stays on.
void g2d_camera_disable(GameLib& app);  ///< nobody calls it yet
void g2d_camera_enable(GameLib& app);   ///< nobody calls it yet

/// The camera object of a layer from 1 to 11; none before `g2d_init`. "camera 1" carries the
/// screen effects: `layer_camera(app, 1)->get<Twirl>()`.
rt::Object* layer_camera(GameLib& app, int layer);

}  // namespace seirinki
