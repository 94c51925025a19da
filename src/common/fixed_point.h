#pragma once

// Angles and products in fixed-point arithmetic, which gives the same results on every machine.

namespace seirinki {

/// Returns the sine of an angle from -360 to 720 whole degrees, times 65,536.
int sin_get(int degrees);

/// Returns the product of two fixed-point numbers (4,096 stands for 1).
int fix_mul(int x, int y);

/// Returns the angle whose tangent is `ratio` (4,096 stands for 1), in radians times 4,096.
int fix_atan(int ratio);
/// Returns the angle of the point (x, y), in radians times 4,096: -12,867 to 12,867.
int fix_atan2(int y, int x);

/// Returns the direction from point 1 to point 2. A full turn has 4,096 steps: 0 = along x, 1,024 =
/// along y.
int search_deg4096(int x1, int y1, int x2, int y2);

// Not called yet: the function below.

/// Returns the direction from point 1 to point 2: 0 = right, 1 = up, 2 = left, 3 = down. Returns
/// `facing` if the direction is exactly diagonal or the points are the same.
int pos_vec_get(int x1, int y1, int x2, int y2, int facing);

}  // namespace seirinki
