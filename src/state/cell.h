#pragma once

namespace seirinki {

inline constexpr int kCell = 60;  ///< width and height of a cell in dots, on maps and on the screen

}  // namespace seirinki
