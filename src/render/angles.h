#pragma once

namespace seirinki {

/// Direction from one point to another in whole degrees: 0 right, 90 up, 180 left, 270 down; 0 when
/// both points are the same. y grows downwards.
int sub_deg_get(int x1, int y1, int x2, int y2);

}  // namespace seirinki
