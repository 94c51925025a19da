#pragma once

namespace seirinki {

/// A point or an offset on a picture, a model or the screen.
struct Place2 {
    float x;
    float y;
};

/// A point or an offset in a scene.
struct Place3 {
    float x;
    float y;
    float z;
};

/// A camera's position, direction (angles in degrees) and field of view.
struct CameraView {
    Place3 position;
    Place3 angles;
    float field_of_view;
};

}  // namespace seirinki
