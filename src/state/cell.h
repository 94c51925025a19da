#pragma once

namespace seirinki {

inline constexpr int kCell = 60;  ///< width and height of a map cell in pixels

}  // namespace seirinki
