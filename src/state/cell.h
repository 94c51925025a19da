#pragma once

namespace seirinki {

inline constexpr int kCell = 60;  ///< dots of a cell, on maps and on the screen

}  // namespace seirinki
