#pragma once

namespace seirinki {

/// Returns the direction from one point to another in whole degrees: 0 = right, 90 = up, 180 =
/// left, 270 = down. Returns 0 if both points are the same. The y axis points down.
int sub_deg_get(int x1, int y1, int x2, int y2);

}  // namespace seirinki
