#pragma once

// Angles and products in fixed-point arithmetic, which gives the same results on every machine.

namespace seirinki {

/// Sine of whole degrees, times 65,536. Degrees from -360 to 720.
int sin_get(int degrees);

/// Product of two fixed-point numbers (4,096 for 1).
int fix_mul(int x, int y);

/// Angle whose tangent is `ratio` (4,096 for 1), in radians times 4,096.
int fix_atan(int ratio);
/// Angle of the point (x, y), in radians times 4,096: -12,867 to 12,867.
int fix_atan2(int y, int x);

/// Direction from point 1 to point 2, with 4,096 steps to a full turn: 0 points along x, 1,024
/// along y.
int search_deg4096(int x1, int y1, int x2, int y2);

// Nobody calls these yet; each says what it is for.

/// Direction to face from point 1 to point 2: 0 right, 1 up, 2 left, 3 down. Returns `facing` when
/// the way is exactly diagonal or the points are the same.
int pos_vec_get(int x1, int y1, int x2, int y2, int facing);

}  // namespace seirinki
