#pragma once

#include "data/table.h"

namespace seirinki::GDAT {

/// Grids that the cursor walks over the buttons of a screen: layout, row, column. -1 no button,
/// 0-79 a button, 80-89 so many columns on, 100-199 the party, from 200 on a link to
/// 200 x row + column + 200, from 3000 on a link that moves up and down pass over.
extern const Book<int> hard_key_tbl;

}  // namespace seirinki::GDAT
