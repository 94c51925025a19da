#pragma once

namespace seirinki {

inline constexpr int kCellSize = 60;  ///< width and height of a map cell in pixels

}  // namespace seirinki
