#pragma once

#include "data/table.h"

namespace seirinki {

/// Box contents that are no item.
namespace box_content {
enum {
    money = 2000,
    nothing = 3000,
    energy_elements = 4000,
    monsters = 4001,  ///< `count` is their group
};
}  // namespace box_content

struct TreasureBox {
    int map;
    int content;
    int count;
};

/// Boxes of a map from `first` on keep in this saved short whether they are open.
struct BoxFlags {
    int map;
    int first;
    int variable;
};

/// Pictures of a box with contents from `first` to below `end`.
struct BoxPicture {
    int closed;
    int open;
    int first;
    int end;
};

namespace SYSDAT {

/// Every treasure box, map by map, from the maps' own texts.
extern const List<TreasureBox> tbox_data;
extern const List<BoxFlags> tboxHensuChgTbl;
extern const List<BoxPicture> itemTbxPicChangeTbl;

}  // namespace SYSDAT
}  // namespace seirinki
