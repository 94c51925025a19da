#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

/// Grids in which the cursor moves between the buttons of a screen, by layout, row and column.
/// Cells: -1 = no button; 0-79 = a button; 80-89 = move on by this many columns; 100-199 = a party
/// member; from 200 on = a link to another cell, stored as 200 x row + column + 200; from 3000 on =
/// a link that is skipped when the cursor moves up or down.
extern const Book<int> hard_key_tbl;

}  // namespace seirinki::GDAT
