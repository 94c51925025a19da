#pragma once

#include "data/table.h"

namespace seirinki {

/// Contents of a treasure box that aren't items.
namespace box_content {
enum {
    money = 2000,
    nothing = 3000,
    energy_elements = 4000,
    monsters = 4001,  ///< `count` is the monster group
};
}  // namespace box_content

struct TreasureBox {
    int map;
    int content;
    int count;
};

/// The saved short that stores which boxes of a map are open, starting with box number `first`.
struct BoxFlags {
    int map;
    int first;
    int variable;
};

/// The images of a treasure box whose content has a number from `first` to `end` - 1, or exactly
/// `first` if `end` is 0.
struct BoxImages {
    int closed;
    int open;
    int first;
    int end;
};

namespace SYSDAT {

/// Every treasure box, map by map, generated from the texts of the maps.
extern const List<TreasureBox> tbox_data;
extern const List<BoxFlags> tboxHensuChgTbl;
extern const List<BoxImages> itemTbxPicChangeTbl;

}  // namespace SYSDAT
}  // namespace seirinki
