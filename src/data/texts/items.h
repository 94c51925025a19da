#pragma once

#include "data/texts/fixed_text.h"

namespace seirinki {

/// The texts about an item that the player can read.
struct ItemText {
    FixedText name;
    Lines<3> setumei;  ///< what it does
    Lines<2> flavor;   ///< a remark about it
};

namespace ISTR {

/// All items, indexed by item id 0-386.
extern const List<ItemText> item_tbl;

inline constexpr Names item_nam_tbl{item_tbl};
inline constexpr Column item_setumei_tbl{item_tbl, &ItemText::setumei};
inline constexpr Column item_flavor_tbl{item_tbl, &ItemText::flavor};

}  // namespace ISTR
}  // namespace seirinki
