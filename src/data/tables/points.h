#pragma once

namespace seirinki {

/// A point or an offset on a picture, a model or the screen.
struct Point2 {
    float x;
    float y;
};

/// A point or an offset in a scene.
struct Point3 {
    float x;
    float y;
    float z;
};

/// A camera's position, direction (angles in degrees) and field of view.
struct CameraView {
    Point3 position;
    Point3 angles;
    float field_of_view;
};

}  // namespace seirinki
