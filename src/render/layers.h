#pragma once

namespace rt {
class Object;
class Resources;
class Scene;
}  // namespace rt

namespace seirinki {
struct GameLib;

/// Sets up 2D drawing. Call once. Creates eleven layers. Layer N has the objects "camera N" and
/// "mesh N" on scene layer N. If the scene already has these cameras, they are reused with their
/// components.
void g2d_init(GameLib& app, rt::Scene& scene, rt::Resources& resources, int w, int h);

/// Makes each layer's camera adapt to the screen again the next time the layer is selected.
void cameraReset(GameLib& app);
/// Immediately adapts the cameras of all visible layers to the window. Call after the size of the
/// window (and so of the virtual screen) has changed.
void fit_layers(GameLib& app);

/// Switch the cameras of the layers off and on again. The camera of layer 1 always stays on.
void g2d_camera_disable(GameLib& app);  ///< not called yet
void g2d_camera_enable(GameLib& app);   ///< not called yet

/// Returns the camera object of a layer (1 to 11), or null before `g2d_init`. "camera 1" has the
/// screen effects as components: `layer_camera(app, 1)->get<Twirl>()`.
rt::Object* layer_camera(GameLib& app, int layer);

}  // namespace seirinki
