#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

/// Grids in which the cursor moves between the buttons of a screen, by layout, row and column. A
/// cell contains the number of a button (below 200), -1 for no button, or a link. From a link, the
/// cursor jumps to another cell. The link is stored as 200 x row + column + 200 of that cell. If
/// 3000 is added instead of 200, the cursor passes over the link when it moves up or down.
extern const Book<int> hard_key_tbl;

}  // namespace seirinki::GDAT
