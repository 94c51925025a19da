#pragma once

#include "data/table.h"

namespace seirinki {

/// A permanent bonus bought in the secret room. All saves share it.
struct Boost {
    const char* name = "";
    int price;  ///< price of each level, in star stones
    int value;  ///< effect of each level; the texts of the levels name its unit
    Cells<const char*> level_texts;  ///< texts of the levels, "OFF" first
    int level_byte;                  ///< byte of the system record: the level in use
    int max_level_byte;              ///< byte of the system record: the highest level bought
};

namespace SYSDAT {

/// The boosts, indexed by boost number 0-11.
extern const List<Boost> himitu_tbl;
/// The boosts in the order in which the screen of the secret room lists them.
extern const List<int> himitu_item_tbl;

}  // namespace SYSDAT
}  // namespace seirinki
